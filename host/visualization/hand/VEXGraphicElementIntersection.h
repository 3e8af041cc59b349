/*
 * Carries the point of a hit as an object of its own, so that VEXViewAct can hand it out as a
 * companion of a notification.
 */
#pragma once

#include "VEXClass.h"
#include "VEXMathPoint.h"

/// Where something was hit, in the scene.
class VEXGraphicElementIntersection : public VEXClass<VEXGraphicElementIntersection, VEXBaseUnknown> {
public:
  explicit VEXGraphicElementIntersection(const VEXMathPoint& point) : _point(point) {}
  const VEXMathPoint& GetIntersectionPoint() const { return _point; }

private:
  VEXMathPoint _point;
};
using VEXGraphicElementIntersection_var = VEXVar<VEXGraphicElementIntersection>;
