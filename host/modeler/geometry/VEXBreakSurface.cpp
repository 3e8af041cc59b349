/*
 * Turns the surface under the cut into a spline and has it parted along the trimmed cutting
 * curves. Run does all the work within VEXGuard and keeps the new surfaces and their deviation;
 * GetSurface starts it when needed. The surface is taken from the first curve alone, so all curves
 * of the cut must lie on that one.
 */
#include "VEXBreakSurface.h"

#include <Geom2d_TrimmedCurve.hxx>

#include <algorithm>

#include "VEXExactSpline.h"
#include "VEXKernel.h"
#include "VEXSurfaceBetween.h"
#include "VEXSurfaceParting.h"

VEXBreakSurface::VEXBreakSurface(VEXGeoFactory* factory, const VEXListPtrVEXPCurve& cut) : _factory(factory) {
  for (VEXPCurve* curve : cut)
    if (curve)
      _cut.emplace_back(curve);
  // Run and the choice of a factory below both rely on a first curve.
  if (_cut.empty())
    throw VEXError("A surface is parted along a curve on it");
  if (!_factory)
    _factory = _cut.front()->GetHome();
}

int VEXBreakSurface::Run() {
  _ran = true;
  VEXGuard([this] {
    const VEXSurface* surface = _cut.front()->GetSurface();
    auto spline = Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(surface));
    if (spline.IsNull()) {
      VEXSurLimits limits;
      surface->GetLimits(limits);
      double u[2], v[2];
      limits.GetExtremities(u[0], v[0], u[1], v[1]);
      // Other kinds are converted over their present limits only; a null result means that no
      // spline could be made of them.
      spline = VEXExactSpline(VEXKernelSurface(surface), u, v);
      if (spline.IsNull())
        throw VEXError("Only a NURBS surface can be parted");
    }
    std::vector<Handle(Geom2d_Curve)> curves;
    for (const VEXPCurve* curve : _cut) {
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      double low, high;
      limits.GetExtremities(low, high);
      // The kernel curve may run on beyond the limits, so it is trimmed to the part that belongs
      // to the cut.
      curves.push_back(new Geom2d_TrimmedCurve(VEXKernelCurve2d(curve), low, high));
    }
    // The sides are aimed at the resolution but accepted up to the larger value: with a resolution
    // of 0.001 and no tolerance set, a deviation of 0.01 still passes.
    const double tolerance = _factory->GetResolution(), useless = std::max(_tolerance, 10 * tolerance);
    VEXPartedSurface parted;
    if (_isClosed) {
      const VEXFittedSurface part = VEXSurfaceBetween(spline, curves, tolerance, useless, _extraDegree);
      // The part between the curves takes the low place and the high one stays null, so side 2 is
      // empty.
      parted = {part.surface, {}, part.deviation};
    } else
      parted = VEXPartSurface(spline, curves, tolerance, useless, _extraDegree);
    // Thrown before the results are stored, so sides and deviation of an earlier run stay as they
    // were.
    if (parted.deviation > useless)
      throw VEXError("The sides of this cut cannot be made exactly enough");
    _deviation = parted.deviation;
    const Handle(Geom_BSplineSurface) sides[] = {parted.low, parted.high};
    for (int i = 0; i < 2; ++i)
      _sides[i] =
          sides[i].IsNull() ? nullptr : _factory->Hold<VEXSurface>(VEXWrap(_factory, Handle(Geom_Surface)(sides[i])));
  });
  return 0;
}

VEXSurface* VEXBreakSurface::GetSurface(int side) {
  if (!_ran)
    Run();
  return side == 1 || side == 2 ? static_cast<VEXSurface*>(_sides[side - 1]) : nullptr;
}

VEXBreakSurface* CreateBreakSurface(VEXGeoFactory* factory, VEXListPtrVEXPCurve& cut, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXBreakSurface>(factory, cut), skill);
}
