#pragma once

#include "VEXNurbsSurface.h"

/// The part of a NURBS surface between two parameters, as a surface of its own.
class VEXKySurfOnSurfOper {
public:
  VEXKySurfOnSurfOper(VEXSurParam, VEXSurParam, VEXGeoFactory*, VEXSurface*);
  virtual ~VEXKySurfOnSurfOper() = default;
  void Run();
  VEXSurface* GetSurface() const { return _result; } // null before the run

private:
  double _u[2], _v[2];
  VEXGeoFactory* _factory;
  VEXSurface* _surface;
  VEXNurbsSurface* _result = nullptr;
};
