/*
 * Declares a border match whose target is a limited part of a curve, supplied to the base class
 * through MakeTarget.
 */
#pragma once

#include "VEXMatchSurface.h"

/// Matches a border with a part of any curve.
class VEXGeometricMatchSurface : public VEXMatchSurface {
public:
  VEXGeometricMatchSurface(VEXSoftwareConfiguration*, VEXGeoFactory*, VEXPLine* border, VEXFrFCompositeCurve* target);
  // Only stores the new target; nothing is computed until the operator runs again.
  void SetTarget(VEXFrFCompositeCurve* target) { _target = target; }

protected:
  std::unique_ptr<VEXBorderTarget> MakeTarget(const VEXBorderSetting&) const override;

private:
  // A counted reference, so the target outlasts its removal from the factory.
  VEXFrFCompositeCurve_var _target;
};

VEXGeometricMatchSurface* VEXPGMCreateGeometricMatchSurface(VEXSoftwareConfiguration*, VEXGeoFactory*, VEXPLine* border,
                                                            VEXFrFCompositeCurve* target, VEXSkillValue);
