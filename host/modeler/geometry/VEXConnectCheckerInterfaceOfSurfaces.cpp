/*
 * Compares two surfaces at parameters spread evenly along their common edge curve. Run fills the
 * list of places through Measure, which asks both sides for their point, directions and curvature
 * at one parameter. The array getters copy single values out of that list, so they describe the
 * last run. The extremes start from the best place in the list and, in exact mode, call Measure
 * again between places. Run must therefore come before the getters of extremes, which throw on an
 * empty list.
 */
#include "VEXConnectCheckerInterfaceOfSurfaces.h"

#include <algorithm>
#include <math_BrentMinimum.hxx>
#include <math_Function.hxx>

#include "VEXCurvatureDeviation.h"
#include "VEXError.h"

VEXConnectCheckerInterfaceOfSurfaces::VEXConnectCheckerInterfaceOfSurfaces(
    VEXSoftwareConfiguration* configuration, VEXEdgeCurve* edge, const VEXConnectSide& first,
    const VEXConnectSide& second, const VEXCrvParam& start, const VEXCrvParam& end)
    : VEXGeoOperator(configuration), _edge(edge), _sides{first, second}, _start(start.GetParam()),
      _end(end.GetParam()) {}

// The second side is given the first one's direction along the edge, so that both work with nearly
// the same frame even where their own borders run differently, as at a corner.
VEXConnectCheckerInterfaceOfSurfaces::Joint VEXConnectCheckerInterfaceOfSurfaces::Measure(double at) const {
  const VEXConnectSide::Place first = _sides[0].At(at), second = _sides[1].At(at, &first.along);
  Joint joint{at, {first.point, second.point}, first.normal};
  joint.gap = first.point.DistanceTo(second.point);
  // Both vectors point from the border into their own surface, so one is turned round first. A
  // smooth continuation has opposite vectors and gives 0; a surface folded back onto the other
  // gives pi.
  joint.angle = (-first.into).GetAngleTo(second.into);
  // True when the two directions are less than a right angle apart. The small threshold keeps
  // rounding at exactly a right angle from counting as overlap.
  joint.overlap = first.into * second.into > 1e-9;
  // About normals that agree where one surface goes on as the other
  const VEXMathVector along = first.along, up = first.into ^ along, upThere = along ^ second.into;
  // Each curvature is about its own surface's normal, which may point either way. The sign is
  // turned where that normal opposes the common one: 0.2 about an opposed normal becomes -0.2.
  const double k1 = first.curvature * (up * first.normal < 0 ? -1 : 1),
               k2 = second.curvature * (upThere * second.normal < 0 ? -1 : 1);
  joint.curvature = VEXCurvatureDeviation(k1, k2);
  // A flat side has curvature 0, so the product is 0 and it agrees with either bend.
  joint.convexity = k1 * k2 >= 0;
  joint.combAngle = VEXCombAngle(up * k1, upThere * k2);
  return joint;
}

// The old places go first and the new ones are stored only when all are measured. If Measure
// throws, the list stays empty and IsRunOK reports 0.
int VEXConnectCheckerInterfaceOfSurfaces::Run() {
  _places.clear();
  constexpr int numbers[] = {5, 15, 30, 45};
  // Types out of range take the nearest valid one: -1 gives 5 places and 7 gives 45.
  const int n = numbers[std::clamp(_type, 0, 3)];
  std::vector<Joint> places;
  // Dividing by n - 1 puts a place on both ends: 5 places from 0 to 8 lie at 0, 2, 4, 6 and 8.
  for (int i = 0; i < n; ++i)
    places.push_back(Measure(_start + (_end - _start) * i / (n - 1)));
  _places = std::move(places);
  return 0;
}

namespace {

/// A number for each number, as the kernel's searches want it.
class Function : public math_Function {
public:
  explicit Function(std::function<double(double)> of) : _of(std::move(of)) {}
  Standard_Boolean Value(const Standard_Real x, Standard_Real& y) override {
    y = _of(x);
    // Tells the search that the value could be computed; a failure in the measuring leaves as an
    // exception instead.
    return true;
  }

private:
  std::function<double(double)> _of;
};

} // namespace

// Takes the best measured place, then refines it within one step to either side if exact mode is
// on. A better extreme further away, between two other places, is not looked for.
VEXConnectCheckerInterfaceOfSurfaces::Joint VEXConnectCheckerInterfaceOfSurfaces::FindExtreme(Value value,
                                                                                              bool greatest) const {
  if (_places.empty())
    throw VEXError("A joint must be measured first");
  // Orders better before worse, so the same code serves for the least and the greatest.
  const auto isBetter = [&](const Joint& a, const Joint& b) {
    return greatest ? a.*value > b.*value : a.*value < b.*value;
  };
  // With this order the first iterator is the best place and the last one the worst, even when the
  // greatest value is wanted.
  const auto [first, last] = std::minmax_element(_places.begin(), _places.end(), isBetter);
  Joint best = *first;
  // Where all values agree within 1e-9 there is nothing to search for. This also ends the case of
  // equal start and end, where the step below would be 0.
  if (!_exact || std::abs(best.*value - (*last).*value) < 1e-9)
    return best;
  const auto [low, high] = std::minmax(_start, _end);
  const double step = std::abs(_places[1].at - _places[0].at);
  // The bracket is cut off at the ends of the range. With places 0, 2, 4, 6 and 8, a best one at 4
  // is searched from 2 to 6, but one at 0 only from 0 to 2.
  const double from = std::max(best.at - step, low), to = std::min(best.at + step, high);
  // The search wants a starting point strictly within its bracket. A best place on an end cannot
  // be that, so the middle is taken, 1 in the bracket from 0 to 2.
  const bool isInside = from < best.at && best.at < to;
  // The best joint is kept here as a side effect, and the search's own result is not read. So the
  // answer is never worse than the measured place, even if the search does not converge.
  Function search([&](double at) {
    const Joint next = Measure(at);
    if (isBetter(next, best))
      best = next;
    // The search only minimises, hence the minus for a greatest value.
    return greatest ? -(next.*value) : next.*value;
  });
  // At most 12 iterations, with a tolerance tied to the step instead of to the size of the
  // parameter.
  math_BrentMinimum(0, 12, 1e-4 * step).Perform(search, from, isInside ? best.at : (from + to) / 2, to);
  return best;
}

// Before a run the array has no entries, but it still has to be released with delete[].
double* VEXConnectCheckerInterfaceOfSurfaces::Copy(Value value) const {
  auto* copy = new double[_places.size()];
  std::transform(_places.begin(), _places.end(), copy, [value](const Joint& joint) { return joint.*value; });
  return copy;
}

// Place i fills the entries from 3 * i on, so place 2 has its coordinates at 6, 7 and 8.
double* VEXConnectCheckerInterfaceOfSurfaces::Copy(const std::function<VEXMathVector(const Joint&)>& of) const {
  auto* copy = new double[3 * _places.size()];
  for (std::size_t i = 0; i < _places.size(); ++i)
    of(_places[i]).GetCoord(copy + 3 * i);
  return copy;
}

namespace {
// A template, because Joint is private to the class and a free function could not name it.
template <class Joint> VEXMathVector FirstPoint(const Joint& joint) { return joint.points[0] - VEXMathO; }
} // namespace

void VEXConnectCheckerInterfaceOfSurfaces::GetAllPoints(double*& gap, double*& onFirst, double*& onSecond) const {
  gap = Copy(&Joint::gap);
  onFirst = Copy(FirstPoint<Joint>);
  onSecond = Copy([](const Joint& joint) { return joint.points[1] - VEXMathO; });
}

void VEXConnectCheckerInterfaceOfSurfaces::GetAllTangency(double*& angle, double*& point, double*& vector) const {
  angle = Copy(&Joint::angle);
  point = Copy(FirstPoint<Joint>);
  vector = Copy([](const Joint& joint) { return joint.normal; });
}

void VEXConnectCheckerInterfaceOfSurfaces::GetAllCurvature(double*& deviation, double*& point, double*& vector) const {
  deviation = Copy(&Joint::curvature);
  point = Copy(FirstPoint<Joint>);
  vector = Copy([](const Joint& joint) { return joint.normal; });
}

void VEXConnectCheckerInterfaceOfSurfaces::GetAllCurvatureAndConvexities(double*& deviation, unsigned char*& convexity,
                                                                         double*& point, double*& vector) const {
  GetAllCurvature(deviation, point, vector);
  convexity = new unsigned char[_places.size()];
  std::transform(_places.begin(), _places.end(), convexity, [](const Joint& joint) { return joint.convexity; });
}

void VEXConnectCheckerInterfaceOfSurfaces::GetAllCurvatureCombAngles(double*& angle, double*& point,
                                                                     double*& vector) const {
  angle = Copy(&Joint::combAngle);
  point = Copy(FirstPoint<Joint>);
  vector = Copy([](const Joint& joint) { return joint.normal; });
}

void VEXConnectCheckerInterfaceOfSurfaces::GetOverlap(unsigned char*& overlap) const {
  overlap = new unsigned char[_places.size()];
  std::transform(_places.begin(), _places.end(), overlap, [](const Joint& joint) { return joint.overlap; });
}

void VEXConnectCheckerInterfaceOfSurfaces::GetMinMaxGap(double& min, double& max, VEXMathPoint atMin[2],
                                                        VEXMathPoint atMax[2]) const {
  // The least and the greatest are searched separately, so each brings its own pair of points, one
  // on either surface.
  const Joint least = FindExtreme(&Joint::gap, false), most = FindExtreme(&Joint::gap, true);
  min = least.gap;
  max = most.gap;
  std::copy(least.points, least.points + 2, atMin);
  std::copy(most.points, most.points + 2, atMax);
}

void VEXConnectCheckerInterfaceOfSurfaces::GetExtremes(Value value, double& min, double& max, VEXMathPoint points[2],
                                                       VEXMathVector vectors[2]) const {
  const Joint least = FindExtreme(value, false), most = FindExtreme(value, true);
  min = least.*value;
  max = most.*value;
  // Entry 0 belongs to the least value and entry 1 to the greatest; both points lie on the first
  // surface.
  points[0] = least.points[0], points[1] = most.points[0];
  vectors[0] = least.normal, vectors[1] = most.normal;
}

void VEXConnectCheckerInterfaceOfSurfaces::GetMinMaxAngle(double& min, double& max, VEXMathPoint points[2],
                                                          VEXMathVector vectors[2]) const {
  GetExtremes(&Joint::angle, min, max, points, vectors);
}
void VEXConnectCheckerInterfaceOfSurfaces::GetMinMaxCurvature(double& min, double& max, VEXMathPoint points[2],
                                                              VEXMathVector vectors[2]) const {
  GetExtremes(&Joint::curvature, min, max, points, vectors);
}
void VEXConnectCheckerInterfaceOfSurfaces::GetMinMaxCurvatureCombAngles(double& min, double& max,
                                                                        VEXMathPoint points[2],
                                                                        VEXMathVector vectors[2]) const {
  GetExtremes(&Joint::combAngle, min, max, points, vectors);
}

VEXConnectCheckerInterfaceOfSurfaces*
VEXCreateConnectChecker(VEXGeoFactory*, VEXSoftwareConfiguration* configuration, VEXEdgeCurve* edge, VEXSurface* first,
                        VEXSurface* second, const VEXSurLimits*, const VEXSurLimits*, VEXMathBox*, VEXMathBox*,
                        VEXPointOnEdgeCurve* start, VEXPointOnEdgeCurve* end, VEXPCurve* ofFirst, VEXPCurve* ofSecond,
                        short sense1, short sense2, int, int) {
  // The limits, the boxes and the last two numbers have no effect here.
  return new VEXConnectCheckerInterfaceOfSurfaces(configuration, edge, VEXConnectSide(edge, first, ofFirst, sense1),
                                                  VEXConnectSide(edge, second, ofSecond, sense2), start->GetParam(),
                                                  end->GetParam());
}

VEXConnectCheckerInterfaceOfSurfaces* VEXCreateConnectChecker(VEXGeoFactory*, VEXSoftwareConfiguration* configuration,
                                                              VEXEdgeCurve* edge, VEXSurface* first, VEXSurface* second,
                                                              VEXPointOnEdgeCurve* start, VEXPointOnEdgeCurve* end,
                                                              VEXPCurve* ofFirst, VEXPCurve* ofSecond, int, int) {
  // With sense 0 each side evaluates its surface at the middle of the edge to find where it lies,
  // so this can already throw for a surface without a tangent plane there.
  return new VEXConnectCheckerInterfaceOfSurfaces(configuration, edge, VEXConnectSide(edge, first, ofFirst, 0),
                                                  VEXConnectSide(edge, second, ofSecond, 0), start->GetParam(),
                                                  end->GetParam());
}
