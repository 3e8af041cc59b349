/*
 * Turns a surface, or the part of it within limits, into a new NURBS surface. Run tries the exact
 * conversion first and fits an approximation only where that gives nothing. GetSurface runs the
 * operator if nobody has yet, then hands the stored result to the factory to hold.
 */
#include "VEXSurFittingToNurbsSur.h"

#include <GeomAdaptor_Surface.hxx>

#include "VEXExactSpline.h"
#include "VEXSplines.h"

namespace {
// Bounds the fit in u and in v separately, so it may have up to 100 x 100 patches.
constexpr int mostArcsEachWay = 100;
} // namespace

VEXSurFittingToNurbsSur::VEXSurFittingToNurbsSur(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                 VEXSurface* surface, const VEXSurLimits* limits, double tolerance)
    : VEXGeoOperator(configuration), _factory(VEXFactoryFor(factory, surface)), _source(surface),
      _tolerance(tolerance) {
  // Limits count only with status 0; missing or unusable ones give way to the whole range of the
  // surface.
  if (limits && limits->GetStatus() == 0)
    _limits = *limits;
  else
    surface->GetLimits(_limits);
}

int VEXSurFittingToNurbsSur::Run() {
  // Set before the work starts, so that after a failure GetSurface returns null instead of trying
  // again. An explicit Run does try again, and drops the earlier result first.
  _ran = true;
  _result = nullptr;
  double u[2], v[2];
  _limits.GetExtremities(u[0], v[0], u[1], v[1]);
  const Handle(Geom_Surface) surface = VEXKernelSurface(_source);
  Handle(Geom_BSplineSurface) made = VEXExactSpline(surface, u, v);
  if (made.IsNull()) {
    const Handle(GeomAdaptor_Surface) part = new GeomAdaptor_Surface(surface, u[0], u[1], v[0], v[1]);
    const VEXFittedSurface fit =
        VEXFitSurface(part, VEXUsualFitDegree, VEXUsualFitDegree, _tolerance, mostArcsEachWay, mostArcsEachWay);
    // The fit can use up its arcs before it is close enough; such a surface is discarded, not
    // returned as a best effort.
    if (fit.deviation > _tolerance)
      return 1;
    made = fit.surface;
  }
  _result = VEXWrap(_factory, Handle(Geom_Surface)(made));
  return 0;
}

VEXSurface* VEXSurFittingToNurbsSur::GetSurface() {
  if (!_ran)
    Run();
  return _result ? _factory->Hold<VEXSurface>(_result) : nullptr;
}

VEXSurFittingToNurbsSur* CreateSurFittingToNurbsSur(VEXGeoFactory* factory, VEXSurface* surface, double tolerance, int,
                                                    VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXSurFittingToNurbsSur>(factory, nullptr, surface, nullptr, tolerance), skill);
}

VEXSurFittingToNurbsSur* VEXCreateSurFittingToNurbsSur(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                       VEXSurface* surface, const VEXSurLimits& limits,
                                                       double tolerance, int, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXSurFittingToNurbsSur>(factory, configuration, surface, &limits, tolerance),
                  skill);
}
