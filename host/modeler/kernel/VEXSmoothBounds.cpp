/*
 * Cuts a stretch of a curve where its smoothness breaks, and divides such arcs evenly.
 */
#include "VEXSmoothBounds.h"

#include <TColStd_Array1OfReal.hxx>

#include <algorithm>

std::vector<double> VEXSmoothBounds(const Adaptor3d_Curve& curve, double low, double high, GeomAbs_Shape smoothness) {
  TColStd_Array1OfReal all(1, curve.NbIntervals(smoothness) + 1);
  curve.Intervals(all, smoothness);
  std::vector<double> bounds = {low};
  // Breaks this near to an end are dropped, as they would leave arcs of almost no length.
  const double near = 1e-12 * (high - low);
  for (const double t : all)
    if (t > low + near && t < high - near)
      bounds.push_back(t);
  bounds.push_back(high);
  return bounds;
}

std::vector<double> VEXDivideArcs(const std::vector<double>& bounds, int parts) {
  std::vector<double> params(bounds.begin(), std::min(bounds.begin() + 1, bounds.end()));
  // Bounds 0, 3 in 3 parts give 0, 1, 2, 3. The last part takes the bound itself, free of
  // rounding.
  for (std::size_t i = 1; i < bounds.size(); ++i)
    for (int k = 1; k <= parts; ++k)
      params.push_back(k == parts ? bounds[i] : bounds[i - 1] + (bounds[i] - bounds[i - 1]) * k / parts);
  return params;
}
