#pragma once

#include <gp_Pln.hxx>

#include <memory>
#include <optional>

#include "VEXBorderMatch.h"

// What a border can be matched with: a curve on a surface, a curve in space, a plane to be mirrored at.

/// The stretch of a border and the stretch of a target curve that it is laid on, evenly. A target that runs the other
/// way has its high end first.
struct VEXBorderStretch {
  double low, high, targetLow, targetHigh;
  double ringLow = 0, ringHigh = 0; // of a closed target that begins elsewhere: beyond an end it goes on at the other
  double GetRatio(double at) const { return (at - low) / (high - low); }
  double GetTarget(double at) const {
    const double target = targetLow + GetRatio(at) * (targetHigh - targetLow), round = ringHigh - ringLow;
    return round == 0 ? target : target > ringHigh ? target - round : target < ringLow ? target + round : target;
  }
};

/// How the surface leaves the border: with tangents as long as its own, where the lines across the target arrive, but
/// for these. Ratios run from 0 to 1 along the border.
struct VEXBorderLeave {
  std::function<double(double ratio)> stretch = [](double) { return 1.0; }; // of the tangents
  std::function<double(double ratio)> turn = [](double) { return 0.0; };    // of them about the target's normal
  bool keepsDirection = false;                                              // they turn no more than they must
  std::optional<gp_Dir> planes; // they keep to their planes through this direction
  bool inverted = false;
};

/// A surface to be matched, with all that its target needs to know.
struct VEXBorderSetting {
  Handle(Geom_BSplineSurface) surface; // its border at the low end of u, from its low to its high end along v
  VEXBorderLeave leave;
  int sense = 0; // of the target: 1 along the border, -1 against it; 0: as it lies nearer
};

std::unique_ptr<VEXBorderTarget> VEXTargetOnSurface(const Handle(Adaptor2d_Curve2d) & curve,
                                                    const Handle(Adaptor3d_Surface) & surface, const VEXBorderStretch&,
                                                    const VEXBorderSetting&);
std::unique_ptr<VEXBorderTarget> VEXTargetInSpace(const Handle(Adaptor3d_Curve) & curve,
                                                  const VEXBorderStretch&); // position only
/// The surface leaves the plane along its normal, so that its mirror image goes on smoothly.
std::unique_ptr<VEXBorderTarget> VEXTargetMirror(const gp_Pln& plane, const VEXBorderSetting&);
