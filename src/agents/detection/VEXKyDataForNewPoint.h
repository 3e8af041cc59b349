#pragma once

#include "VEXCurve.h"
#include "VEXKyPointType.h"
#include "VEXMathPoint.h"
#include "VEXSurface.h"

/// A point that doesn't exist yet: where it will stand and on what. It is the only element of its path.
class VEXKyDataForNewPoint : public VEXClass<VEXKyDataForNewPoint, VEXBaseUnknown> {
public:
  VEXKyDataForNewPoint(const VEXMathPoint& point, VEXKyPointType type) : _point(point), _type(type) {}

  const VEXMathPoint& GetMathPoint() const { return _point; }
  VEXKyPointType GetPointType() const { return _type; }

  // The geometry isn't counted; null where the point lies on none.
  void SetPointOnCurveDatas(const VEXCrvParam& param, VEXCurve* curve) { _onCurve = param, _curve = curve; }
  void GetPointOnCurveDatas(VEXCrvParam& param, VEXCurve*& curve) const { param = _onCurve, curve = _curve; }
  void SetPointOnSurfaceDatas(const VEXSurParam& param, VEXSurface* surface) { _onSurface = param, _surface = surface; }
  void GetPointOnSurfaceDatas(VEXSurParam& param, VEXSurface*& surface) const {
    param = _onSurface, surface = _surface;
  }

private:
  VEXMathPoint _point;
  VEXKyPointType _type;
  VEXCrvParam _onCurve;
  VEXCurve* _curve = nullptr;
  VEXSurParam _onSurface;
  VEXSurface* _surface = nullptr;
};
