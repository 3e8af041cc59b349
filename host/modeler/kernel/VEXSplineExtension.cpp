#include "VEXSplineExtension.h"

#include <algorithm>
#include <cmath>

namespace {

/// The first arc at as many parameters at once as its degree, each used once: on knots of its own these values are its
/// control points.
std::vector<double> Blossom(const VEXSpline& spline, const std::vector<double>& flat, const double* arguments) {
  const int degree = spline.knots.degree, n = spline.dimension;
  std::vector<double> values(spline.poles.begin(), spline.poles.begin() + (degree + 1) * n);
  for (int r = 1; r <= degree; ++r)
    for (int j = degree; j >= r; --j) {
      const double from = flat[static_cast<std::size_t>(j)], to = flat[static_cast<std::size_t>(j + degree - r + 1)];
      const double ratio = (arguments[r - 1] - from) / (to - from);
      for (int k = 0; k < n; ++k) {
        double& value = values[static_cast<std::size_t>(j * n + k)];
        value = (1 - ratio) * values[static_cast<std::size_t>((j - 1) * n + k)] + ratio * value;
      }
    }
  return {values.end() - n, values.end()};
}

void ExtendStart(VEXSpline& spline, double low) {
  if (low >= spline.knots.at.front())
    return;
  const std::vector<double> flat = spline.knots.GetFlat();
  VEXSpline extended = spline;
  extended.knots.at.front() = low;
  const std::vector<double> newFlat = extended.knots.GetFlat();
  for (int i = 0; i < spline.knots.degree; ++i) {
    const std::vector<double> pole = Blossom(spline, flat, &newFlat[static_cast<std::size_t>(i + 1)]);
    std::copy(pole.begin(), pole.end(), extended.poles.begin() + i * spline.dimension);
  }
  spline = std::move(extended);
}

void Reverse(VEXSpline& spline) {
  std::reverse(spline.knots.at.begin(), spline.knots.at.end());
  std::reverse(spline.knots.times.begin(), spline.knots.times.end());
  for (double& knot : spline.knots.at)
    knot = -knot;
  const auto n = static_cast<std::size_t>(spline.dimension);
  for (std::size_t i = 0, j = spline.poles.size() - n; i < j; i += n, j -= n)
    std::swap_ranges(spline.poles.begin() + static_cast<std::ptrdiff_t>(i),
                     spline.poles.begin() + static_cast<std::ptrdiff_t>(i + n),
                     spline.poles.begin() + static_cast<std::ptrdiff_t>(j));
}

} // namespace

void VEXExtend(VEXSpline& spline, double low, double high) {
  ExtendStart(spline, low);
  Reverse(spline);
  ExtendStart(spline, -high);
  Reverse(spline);
}

bool VEXIsSound(const VEXSpline& spline, int weightEvery) {
  for (std::size_t i = 0; i < spline.poles.size(); ++i) {
    const bool isWeight = weightEvery > 0 && (static_cast<int>(i) + 1) % weightEvery == 0;
    if (!std::isfinite(spline.poles[i]) || (isWeight && spline.poles[i] <= 0))
      return false;
  }
  return true;
}
