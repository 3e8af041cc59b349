#pragma once

#include "VEXBody.h"
#include "VEXTopData.h"

class VEXTopoFrFOffset;

/// The offset of a surface body as one polynomial patch of bounded degree. Four offsets belong to the corners.
class VEXKyOffsetOper {
public:
  VEXKyOffsetOper(VEXGeoFactory*, VEXBody*, double* offsets, double tolerance, double maxDegreeU, double maxDegreeV,
                  int option, VEXTopData*);
  VEXKyOffsetOper(const VEXKyOffsetOper&) = delete;
  VEXKyOffsetOper& operator=(const VEXKyOffsetOper&) = delete;
  ~VEXKyOffsetOper();

  void SetMaxDegree(double u, double v);
  void SetOffsetValues(double* four);
  void SetTolerance(double);

  void Run();
  void LightRun(); // a face on the whole offset surface, without the borders of the source
  /// Deviation and degrees are what was asked for until a run has measured them. Any of them may be null.
  VEXBody* GetResult(double* deviation, double* degreeU, double* degreeV);

private:
  void Measure();

  VEXTopoFrFOffset* _offset = nullptr;
  VEXGeoFactory_var _factory;
  VEXBody* _result = nullptr;
  double _tolerance, _degreeU, _degreeV;
  double _offsets[4];
};
