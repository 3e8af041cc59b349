/*
 * Passes lines and planes between the kernel's geometry and the program's own mathematical types,
 * and reads the limits of a revolved profile. The casts of lines and planes are unchecked, so the
 * kernel object must really be of that kind.
 */
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SurfaceOfRevolution.hxx>

#include "VEXBasisSurface.h"
#include "VEXKernel.h"
#include "VEXLine.h"
#include "VEXPlane.h"

VEXMathLine VEXLine::GetMathLine() const {
  const gp_Lin line = static_cast<const Geom_Line*>(GetKernel().Get())->Lin();
  return {VEXFromKernel(line.Location()), VEXFromKernel(line.Direction())};
}

VEXMathPlane VEXPlane::GetMathPlane() const {
  const gp_Ax3 place = static_cast<const Geom_Plane*>(GetKernel().Get())->Position();
  return {VEXFromKernel(place.Location()), VEXFromKernel(place.XDirection()), VEXFromKernel(place.YDirection())};
}

void VEXPlane::SetMathPlane(const VEXMathPlane& plane) {
  // The second direction is not passed on: the kernel derives it from the normal and the first
  // direction, as a right-handed frame.
  const gp_Ax3 place(VEXToKernel(plane.GetOrigin()), VEXToKernel(plane.GetNormal()),
                     VEXToKernel(plane.GetFirstDirection()));
  static_cast<Geom_Plane*>(GetKernel().Get())->SetPosition(place);
  // Comes after the new position is set, as the kernel object was altered in place.
  Change();
}

void VEXRevolution::GetCurveLimits(VEXCrvLimits& limits) const {
  // The limits are those of the profile's own parameter, not of the angle of revolution.
  const Handle(Geom_Curve) profile =
      Handle(Geom_SurfaceOfRevolution)::DownCast(VEXBasisOf(VEXKernelSurface(this)))->BasisCurve();
  limits = VEXCrvLimits({profile->FirstParameter(), 1, 0}, {profile->LastParameter(), 1, 0});
}
