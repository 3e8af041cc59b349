#pragma once

#include "VEXKyConnectionLabels.h"

/// As VEXKyCCKLightDisplay, but gap and angle are written in the units that the user has chosen. They are given in
/// millimetres, degrees and percent.
class VEXKyConnectCheckerLightRep {
public:
  void SetType(VEXKyCCKLightType);
  void SetDistance(double distance, VEXMathPoint*);
  void SetAngle(double angle, VEXMathPoint*);
  void SetCurvature(double curvature, VEXMathPoint*);
  void SetDisplay(int mask);
  void SetVisibility(int visibility);

private:
  void Write(VEXKyCCKLightRep::Kind, const VEXUnicodeString&, const VEXMathPoint*);

  VEXKyConnectionLabels _labels;
};
