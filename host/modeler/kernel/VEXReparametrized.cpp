/*
 * Fits a new B-spline surface over other parameters. VEXFitSurface gets functions that send each
 * new place through the caller's mapping and read the old surface there, so the shape stays and
 * only the parameters change. For a rational surface a second function gives the weight at the
 * same place, and both share a memory of the last place asked.
 */
#include "VEXReparametrized.h"

#include <algorithm>
#include <cmath>

namespace {

/// As a function of the parameters; none when there are none.
VEXSurfaceWeights WeightsOf(const Handle(Geom_BSplineSurface) & surface) {
  if (!surface->IsURational() && !surface->IsVRational())
    return {};
  TColgp_Array2OfPnt heights(1, surface->NbUPoles(), 1, surface->NbVPoles());
  for (int i = 1; i <= surface->NbUPoles(); ++i)
    for (int j = 1; j <= surface->NbVPoles(); ++j)
      heights(i, j) = gp_Pnt(0, 0, surface->Weight(i, j));
  // The weights become heights on the same knots, so the Z at (u, v) is the weighted sum that the
  // rational surface divides by.
  const Handle(Geom_BSplineSurface) weights =
      new Geom_BSplineSurface(heights, surface->UKnots(), surface->VKnots(), surface->UMultiplicities(),
                              surface->VMultiplicities(), surface->UDegree(), surface->VDegree());
  return [weights](double u, double v) { return weights->Value(u, v).Z(); };
}

} // namespace

VEXFittedSurface VEXReparametrized(const Handle(Geom_BSplineSurface) & surface,
                                   const std::function<gp_Pnt2d(double u, double v)>& place, VEXPointSurface::Range u,
                                   VEXPointSurface::Range v, double tolerance, double useless, int extraDegree) {
  // The weight and the point of a place are asked for one after the other.
  gp_Pnt2d asked(std::nan(""), 0), found;
  const auto find = [&](double atU, double atV) {
    // NaN equals nothing, so the first question always reaches place.
    if (atU != asked.X() || atV != asked.Y())
      found = place(atU, atV), asked.SetCoord(atU, atV);
    return found;
  };
  const auto points = [&](double atU, double atV) {
    const gp_Pnt2d at = find(atU, atV);
    return surface->Value(at.X(), at.Y());
  };
  VEXSurfaceWeights weights;
  if (const VEXSurfaceWeights whole = WeightsOf(surface))
    weights = [&find, whole](double atU, double atV) {
      const gp_Pnt2d at = find(atU, atV);
      return whole(at.X(), at.Y());
    };
  // A wish of 5 becomes 2, and one of -1 becomes 0.
  const int extra = std::clamp(extraDegree, 0, 2);
  return VEXFitSurface(new VEXPointSurface(points, std::move(u), std::move(v)), surface->UDegree() + extra,
                       surface->VDegree() + extra, tolerance, 2 * surface->NbUKnots() + 30,
                       2 * surface->NbVKnots() + 30, weights, useless);
}
