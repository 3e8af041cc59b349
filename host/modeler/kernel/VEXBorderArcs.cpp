#include "VEXBorderArcs.h"

#include "VEXKernelGuard.h"

namespace {

/// Places from end to end, closer at the ends, where a fit strays most, and places in each arc that the target has
/// there: it may be shorter than their steps.
std::vector<double> PlacesBetween(double low, double high, int samples, const std::vector<VEXFitBreak>& breaks) {
  std::vector<double> places;
  for (int k = 0; k <= samples; ++k)
    places.push_back(low + (high - low) * (1 - std::cos(M_PI * k / samples)) / 2);
  double last = low;
  for (const VEXFitBreak& one : breaks)
    if (one.at > low && one.at < high) {
      places.insert(places.end(), {(last + one.at) / 2, one.at});
      last = one.at;
    }
  if (last > low)
    places.push_back((last + high) / 2);
  return places;
}

/// An arc goes where the longer one beside it goes, if that is far longer than itself: then that one leads, else
/// itself.
int FindLeadingArc(const Geom_BSplineSurface& surface, int arc) {
  constexpr double far = 8;
  const auto length = [&](int one) { return surface.VKnot(one + 1) - surface.VKnot(one); };
  const int before = std::max(arc - 1, 1), after = std::min(arc + 1, surface.NbVKnots() - 1);
  const int longer = length(before) > length(after) ? before : after;
  return length(longer) > far * length(arc) ? longer : arc;
}

} // namespace

/// The ends of an arc are read a hair inside: at a corner there both surfaces may tell different sides of it.
std::vector<double> VEXMeasureBorder(const VEXBorderTarget& target, const std::vector<VEXFitBreak>& breaks,
                                     const Geom_BSplineSurface& surface, const VEXBorderMatch& match,
                                     const VEXBorderEnds& ends) {
  std::vector<double> errors;
  const VEXSideReader side(surface, {}, match.order);
  const double range = surface.UKnot(surface.NbUKnots()) - surface.UKnot(1);
  const int samples = 2 * (surface.VDegree() + 1);
  const double start = surface.VKnot(1), length = surface.VKnot(surface.NbVKnots()) - start;
  for (int arc = 1; arc < surface.NbVKnots(); ++arc) {
    double most = 0;
    const double hair = 1e-6 * (surface.VKnot(arc + 1) - surface.VKnot(arc));
    const double low = surface.VKnot(arc) + hair, high = surface.VKnot(arc + 1) - hair;
    for (const double at : PlacesBetween(low, high, samples, breaks)) {
      const int order = std::min(match.order, ends.Count((at - start) / length) - 1);
      std::size_t k = 0;
      if (order >= 0)
        for (double error : target.GetErrors(at, VEXReadBorder(side, at, order), range)) {
          if (k == 1 && match.mayFold)
            error = std::min(error, M_PI - error);
          const double parts = VEXFinite(error) / match.allowed[k++];
          most = std::max(most, k > 2 ? std::sqrt(parts) : parts);
        }
    }
    errors.push_back(most);
  }
  return errors;
}

std::vector<VEXBorderKnot> VEXSplitArc(const Geom_BSplineSurface& surface, int arc, double error, int degree,
                                       const std::vector<VEXFitBreak>& breaks) {
  const double low = surface.VKnot(arc), high = surface.VKnot(arc + 1), middle = (low + high) / 2;
  const double near = 1e-7 * (high - low);
  const int most = std::max(surface.VDegree(), degree);
  std::vector<VEXBorderKnot> joints;
  for (const VEXFitBreak& one : breaks) {
    const bool isAtLow = std::abs(one.at - low) <= near, isAtHigh = std::abs(one.at - high) <= near;
    const int there = isAtLow ? surface.VMultiplicity(arc) : isAtHigh ? surface.VMultiplicity(arc + 1) : 0;
    // Where the curvature jumps a higher degree needs more knots to follow exactly, but mostly the jump is small.
    const bool isExact = one.continuity < 1 || (one.continuity < 2 && there >= degree - one.continuity);
    const int times = std::min((isExact ? most : degree) - one.continuity, most);
    if (one.at > low - near && one.at < high + near && times > there)
      joints.push_back({isAtLow ? low : isAtHigh ? high : one.at, times});
  }
  if (joints.empty() && surface.VDegree() >= degree) {
    if (const int leading = FindLeadingArc(surface, arc); leading != arc)
      return VEXSplitArc(surface, leading, error, degree, breaks);
    joints.push_back({middle, 1});
  }
  const double halved = std::exp2(most + 1); // so many times less is a smooth arc off that gets a knot
  if (joints.size() > 1 && error <= halved)
    joints = {*std::min_element(joints.begin(), joints.end(), [&](const VEXBorderKnot& a, const VEXBorderKnot& b) {
      return std::pair(-a.times, std::abs(a.at - middle)) < std::pair(-b.times, std::abs(b.at - middle));
    })};
  return joints;
}
