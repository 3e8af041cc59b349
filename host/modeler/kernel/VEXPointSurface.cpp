/*
 * Tells at which parameters a surface has to be cut so that each piece is as smooth as a caller
 * asks; both directions share one rule in BoundsOf.
 */
#include "VEXPointSurface.h"

#include <TColStd_Array1OfReal.hxx>

#include <algorithm>

std::vector<double> VEXPointSurface::BoundsOf(const Range& range, GeomAbs_Shape shape) {
  const int needed = shape == GeomAbs_C0 ? 0 : shape == GeomAbs_C1 ? 1 : shape == GeomAbs_C2 ? 2 : 3;
  std::vector<double> inner, bounds = {range.low};
  for (const VEXFitBreak& one : range.breaks)
    if (one.continuity < needed)
      inner.push_back(one.at);
  std::sort(inner.begin(), inner.end());
  // Breaks that nearly meet each other or an end would make empty pieces and are left out.
  const double near = 1e-6 * (range.high - range.low);
  for (const double t : inner)
    if (t > bounds.back() + near && t < range.high - near)
      bounds.push_back(t);
  bounds.push_back(range.high);
  return bounds;
}

void VEXPointSurface::UIntervals(TColStd_Array1OfReal& bounds, GeomAbs_Shape shape) const {
  const std::vector<double> from = BoundsOf(_u, shape);
  // The caller's array needs one place more than NbUIntervals tells.
  std::copy(from.begin(), from.end(), &bounds.ChangeFirst());
}

void VEXPointSurface::VIntervals(TColStd_Array1OfReal& bounds, GeomAbs_Shape shape) const {
  const std::vector<double> from = BoundsOf(_v, shape);
  std::copy(from.begin(), from.end(), &bounds.ChangeFirst());
}
