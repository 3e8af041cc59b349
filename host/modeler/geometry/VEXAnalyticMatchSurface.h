#pragma once

#include "VEXMatchSurface.h"

/// Matches a border with a part of a curve, on a surface or in space, or with its own image at a plane.
class VEXAnalyticMatchSurface : public VEXMatchSurface {
public:
  VEXAnalyticMatchSurface(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXPLine* border, VEXCurve* target,
                          const VEXCrvLimits&);
  VEXAnalyticMatchSurface(VEXGeoFactory*, VEXPLine* border, VEXPlane* mirror, VEXLaw* ratio);

  void SetTargetLimits(const VEXCrvLimits& limits) { _limits = limits; }
  void SetTangencyVariant(int variant) {
    _keepsDirection = variant;
  }                                                  // 1: the cross tangents turn no more than they must
  void SetRatioEndMode(int end) { _ratioEnd = end; } // 1 start, 2 end: the ratio leaves that end gently

protected:
  std::unique_ptr<VEXBorderTarget> MakeTarget(const VEXBorderSetting&) const override;

private:
  VEXCurve_var _target; // one of these two
  VEXVar<VEXPlane> _mirror;
  VEXCrvLimits _limits;
};

VEXAnalyticMatchSurface* VEXPGMCreateAnalyticMatchSurface(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXPLine* border,
                                                          VEXCurve* target, const VEXCrvLimits&, VEXSkillValue);
VEXAnalyticMatchSurface* VEXPGMCreateAnalyticMirrorMatch(VEXGeoFactory*, VEXPLine* border, VEXPlane*, VEXLaw* ratio,
                                                         VEXSkillValue);
