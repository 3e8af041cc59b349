#pragma once

#include "VEXKyConnectionLabels.h"

/// Writes what a check of a connection found into the views: gap in millimetres, angle in degrees, change of curvature
/// in percent. The rules for points, types and masks are those of VEXKyCCKLightRep.
class VEXKyCCKLightDisplay {
public:
  void SetType(VEXKyCCKLightType);
  void SetDistance(double distance, VEXMathPoint*);
  void SetAngle(double angle, VEXMathPoint*);
  void SetCurvature(double curvature, VEXMathPoint*);
  void SetDisplay(int mask);
  void SetVisibility(int visibility);

private:
  VEXKyConnectionLabels _labels;
};
