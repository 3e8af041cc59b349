#pragma once

#include "VEXBody.h"

/// Takes the NURBS curve of a body of one edge apart: a wire for each arc.
class VEXKyExplodeMultiArcCurveOper {
public:
  VEXKyExplodeMultiArcCurveOper(VEXGeoFactory* factory, VEXBody* body) : _factory(factory), _body(body) {}
  void Run();
  short GetResult(VEXListPtrVEXBody&) const; // 1 when there are results

private:
  VEXGeoFactory* _factory;
  VEXBody_var _body;
  VEXListPtrVEXBody _results;
};
