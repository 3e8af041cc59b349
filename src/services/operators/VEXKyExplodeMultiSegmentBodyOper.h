#pragma once

#include "VEXKyExplodeMultiPatchSurfaceOper.h"

/// Takes the NURBS geometry of a body of one edge or one face apart.
class VEXKyExplodeMultiSegmentBodyOper {
public:
  VEXKyExplodeMultiSegmentBodyOper(VEXGeoFactory* factory, VEXBody* body, VEXKyExplodeMode mode)
      : _factory(factory), _body(body), _mode(mode) {}
  void SetMode(VEXKyExplodeMode mode) { _mode = mode; }
  void Run();
  short GetResult(VEXListPtrVEXBody&) const; // 1 when there are results

private:
  VEXGeoFactory* _factory;
  VEXBody_var _body;
  VEXListPtrVEXBody _results;
  VEXKyExplodeMode _mode;
};
