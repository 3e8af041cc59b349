#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// A border of a surface: 1 low u, 2 high u, 3 low v, 4 high v.
using VEXSurfaceSide = int;

/// A new surface that is longer than a NURBS surface by a length across one border, or across the opposite one too. The
/// old part keeps its parameters.
class VEXFrFExtrapolNurbsSur : public VEXGeoOperator {
public:
  VEXFrFExtrapolNurbsSur(VEXGeoFactory*, VEXNurbsSurface*, VEXSurfaceSide, double length);
  void Init() {} // nothing is kept from an earlier run
  void SetOneSide() { _both = false; }
  void SetBothSides() { _both = true; }
  void SetLength(double length) { _length = length; }
  int Run() override;
  VEXNurbsSurface* GetSurface() const { return _result; } // null before the run

private:
  VEXGeoFactory* _factory;
  VEXNurbsSurface_var _surface, _result;
  VEXSurfaceSide _side;
  bool _both = false;
  double _length;
};

VEXFrFExtrapolNurbsSur* VEXCreateFrFExtrapolNurbsSur(VEXGeoFactory*, VEXNurbsSurface*, const VEXSurParam& border,
                                                     VEXSurfaceSide, double length);
