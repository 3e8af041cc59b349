#pragma once

#include "VEXBody.h"
#include "VEXTopData.h"

/// Orders as degrees; 0 segments: as many as it takes.
struct VEXKyApproxLimits {
  int degreeU, degreeV, segmentsU = 0, segmentsV = 0;
};

/// Makes polynomial splines of the edges or faces of a body. The result belongs to the factory and is the caller's.
class VEXKyApproxConversion {
public:
  /// A cell: that one alone. "isolate": the result shares nothing with the body.
  VEXKyApproxConversion(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXCell* cell, unsigned char isolate)
      : _factory(factory), _data(data), _body(body), _cell(cell), _isolate(isolate) {}

  /// Whether the shape has an exact form. It is the result when it is polynomial.
  bool ConvertExactly();
  /// Continuity: as many derivatives run through the joints.
  void Approximate(const VEXKyApproxLimits&, int continuity, double tolerance, bool inSpace);
  VEXBody* GetResult() const { return _result; } // null: there is none
  /// A curve counts in U.
  bool Exceeds(const VEXKyApproxLimits&) const;

private:
  VEXGeoFactory* _factory;
  VEXTopData* _data;
  VEXBody* _body;
  VEXCell* _cell;
  unsigned char _isolate;
  VEXBody* _result = nullptr;
};
