/*
 * Supplies the target for a border match when that target is part of a curve. The base class gets
 * the factory, configuration and border; this class adds only the curve part, and MakeTarget turns
 * it into something to follow. The creation function runs the operator at once for skill 0.
 */
#include "VEXGeometricMatchSurface.h"

#include "VEXBorderTargets.h"

VEXGeometricMatchSurface::VEXGeometricMatchSurface(VEXSoftwareConfiguration* configuration, VEXGeoFactory* factory,
                                                   VEXPLine* border, VEXFrFCompositeCurve* target)
    : VEXMatchSurface(factory, configuration, border), _target(target) {}

std::unique_ptr<VEXBorderTarget> VEXGeometricMatchSurface::MakeTarget(const VEXBorderSetting& setting) const {
  // Curve and limits are read from the target at each call, so a target set meanwhile is the one
  // followed.
  return Follow(_target->GetCurve(), _target->GetLimits(), setting);
}

VEXGeometricMatchSurface* VEXPGMCreateGeometricMatchSurface(VEXSoftwareConfiguration* configuration,
                                                            VEXGeoFactory* factory, VEXPLine* border,
                                                            VEXFrFCompositeCurve* target, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXGeometricMatchSurface>(configuration, factory, border, target), skill);
}
