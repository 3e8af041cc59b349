/*
 * Supplies the target that the border of a match surface is drawn to. Each constructor fills
 * either the curve or the mirror plane, and MakeTarget picks by which one is there. The two
 * creating functions build the object and pass it through VEXReady together with the skill.
 */
#include "VEXAnalyticMatchSurface.h"

#include "VEXBorderTargets.h"
#include "VEXKernelGuard.h"

VEXAnalyticMatchSurface::VEXAnalyticMatchSurface(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                 VEXPLine* border, VEXCurve* target, const VEXCrvLimits& limits)
    : VEXMatchSurface(factory, configuration, border), _target(target), _limits(limits) {}

// A mirror match has no configuration, and its limits keep their default since only a target curve
// uses them.
VEXAnalyticMatchSurface::VEXAnalyticMatchSurface(VEXGeoFactory* factory, VEXPLine* border, VEXPlane* mirror,
                                                 VEXLaw* ratio)
    : VEXMatchSurface(factory, nullptr, border), _mirror(mirror) {
  _ratio = ratio;
}

std::unique_ptr<VEXBorderTarget> VEXAnalyticMatchSurface::MakeTarget(const VEXBorderSetting& setting) const {
  // The curve decides: the mirror is read only without one, so it must then be set.
  if (_target)
    return Follow(_target, _limits, setting);
  // The plane is read anew at each call, so a target made later follows a plane that has moved.
  // Only its origin and normal count, not its directions within the plane.
  const VEXMathPlane plane = _mirror->GetMathPlane();
  return VEXTargetMirror(gp_Pln(VEXToKernel(plane.GetOrigin()), VEXToKernel(plane.GetNormal())), setting);
}

VEXAnalyticMatchSurface* VEXPGMCreateAnalyticMatchSurface(VEXGeoFactory* factory,
                                                          VEXSoftwareConfiguration* configuration, VEXPLine* border,
                                                          VEXCurve* target, const VEXCrvLimits& limits,
                                                          VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXAnalyticMatchSurface>(factory, configuration, border, target, limits), skill);
}

VEXAnalyticMatchSurface* VEXPGMCreateAnalyticMirrorMatch(VEXGeoFactory* factory, VEXPLine* border, VEXPlane* mirror,
                                                         VEXLaw* ratio, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXAnalyticMatchSurface>(factory, border, mirror, ratio), skill);
}
