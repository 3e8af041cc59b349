#pragma once

#include "VEXBody.h"

/// Along which parameters a surface is taken apart.
enum VEXKyExplodeMode : int { VEXKyExplodeU = 0, VEXKyExplodeV = 1, VEXKyExplodeUV = 2 };

/// Takes the NURBS surface of a body of one face apart: a face for each patch, those along v one after the other.
class VEXKyExplodeMultiPatchSurfaceOper {
public:
  VEXKyExplodeMultiPatchSurfaceOper(VEXGeoFactory* factory, VEXBody* body, VEXKyExplodeMode mode)
      : _factory(factory), _body(body), _mode(mode) {}
  void Run();
  short GetResult(VEXListPtrVEXBody&) const; // 1 when there are results

private:
  VEXGeoFactory* _factory;
  VEXBody_var _body;
  VEXListPtrVEXBody _results;
  VEXKyExplodeMode _mode;
};
