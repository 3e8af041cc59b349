#include "VEXSmoothBounds.h"

#include <TColStd_Array1OfReal.hxx>

std::vector<double> VEXSmoothBounds(const Adaptor3d_Curve& curve, double low, double high, GeomAbs_Shape smoothness) {
  TColStd_Array1OfReal all(1, curve.NbIntervals(smoothness) + 1);
  curve.Intervals(all, smoothness);
  std::vector<double> bounds = {low};
  const double near = 1e-12 * (high - low);
  for (const double t : all)
    if (t > low + near && t < high - near)
      bounds.push_back(t);
  bounds.push_back(high);
  return bounds;
}
