/*
 * Joins loose sets of points end to end, then tidies the results, all in the caller's vector.
 * Contained sets go before chaining, or a copy could be hung on the end of its twin.
 */
#include "VEXKySectionPoints.h"

#include "VEXTolerance.h"

namespace {

VEXMathPoint PointOf(const VEXMathSetOfPointsND& set, int i) {
  VEXMathPoint point;
  set.GetPoint(i, point);
  return point;
}
VEXMathPoint First(const VEXMathSetOfPointsND& set) { return PointOf(set, 0); }
VEXMathPoint Last(const VEXMathSetOfPointsND& set) { return PointOf(set, set.GetNumberOfPoints() - 1); }

bool IsWithin(const VEXMathSetOfPointsND& set, const VEXMathSetOfPointsND& other, double tolerance) {
  for (int i = 0; i < set.GetNumberOfPoints(); ++i) {
    int index = 0;
    double xyz[3];
    set.GetPoint(i, xyz);
    if (!other.IsIncludedIn(xyz, tolerance, index, VEXGetDefaultTolerance()))
      return false;
  }
  return true;
}

// Of two sets that contain each other the earlier one stays. A dropped set is no longer compared,
// so twins cannot remove each other.
void DropContained(VEXKySectionPoints& sets, double tolerance) {
  std::vector<char> isDropped(sets.size());
  for (std::size_t i = 0; i < sets.size(); ++i)
    for (std::size_t j = 0; j < sets.size() && !isDropped[i]; ++j)
      if (i != j && !isDropped[j] && IsWithin(sets[i], sets[j], tolerance))
        isDropped[IsWithin(sets[j], sets[i], tolerance) ? j : i] = true;
  std::size_t next = 0;
  std::erase_if(sets, [&](const VEXMathSetOfPointsND&) { return isDropped[next++]; });
}

/// Puts another set that begins or ends near the end of one behind it. False when there is none.
bool Prolong(VEXKySectionPoints& sets, std::size_t& current, double reach) {
  const VEXMathPoint end = Last(sets[current]);
  for (std::size_t i = 0; i < sets.size(); ++i) {
    if (i == current)
      continue;
    const bool isTurned = First(sets[i]).DistanceTo(end) > reach;
    if (isTurned && Last(sets[i]).DistanceTo(end) > reach)
      continue;
    // Its near end must come first for the points to run on from the current end.
    if (isTurned)
      sets[i].AutoInvert();
    sets[current].AddSet(sets[i], 0);
    sets.erase(sets.begin() + static_cast<std::ptrdiff_t>(i));
    // Erasing a set in front moves this one down, from index 3 to 2 when i is 1.
    current -= i < current;
    return true;
  }
  return false;
}

} // namespace

void VEXKyChainSections(VEXKySectionPoints& sets, double tolerance) {
  DropContained(sets, tolerance);
  for (std::size_t current = 0; current < sets.size(); ++current)
    for (int end = 0; end < 2; ++end) { // then from its other end
      // Each success takes a set away, so this ends. A tolerance of 0.001 bridges gaps up to 0.1.
      while (Prolong(sets, current, 100 * tolerance)) {
      }
      if (end == 0)
        sets[current].AutoInvert();
    }
}

void VEXKyCloseSections(VEXKySectionPoints& sets, double tolerance) {
  for (VEXMathSetOfPointsND& set : sets) {
    if (set.GetNumberOfPoints() == 0)
      continue;
    const VEXMathPoint first = First(set);
    const double closed = 10 * tolerance;
    // Asked before RemoveMultiplePoints, which may take the closing point away.
    const bool isClosed = set.GetNumberOfPoints() > 2 && first.DistanceTo(Last(set)) <= closed;
    set.RemoveMultiplePoints(tolerance, 0);
    if (!isClosed || set.GetNumberOfPoints() < 3)
      continue;
    // A last point still near the first becomes exactly the first; otherwise the first is added
    // again.
    if (first.DistanceTo(Last(set)) <= closed)
      set.ReplacePoint(set.GetNumberOfPoints() - 1, first);
    else
      set.AddPoint(first);
  }
  std::erase_if(sets, [](const VEXMathSetOfPointsND& set) { return set.GetNumberOfPoints() < 2; });
}
