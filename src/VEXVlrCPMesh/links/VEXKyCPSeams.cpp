#include "VEXKyCPSeams.h"

namespace {

struct Place {
  int row, column;
  VEXMathPoint& In(VEXMathGridOfPoints& grid) const { return grid(row, column); }
  const VEXMathPoint& In(const VEXMathGridOfPoints& grid) const { return grid(row, column); }
};
using Pairs = std::vector<std::pair<Place, Place>>;

Place At(const VEXKyCPLine& line, int place) { return {line.GetRow(place), line.GetColumn(place)}; }

void AddIfOne(const Pairs& pairs, const VEXMathGridOfPoints& grid, double resolution, Pairs& all) {
  if (std::ranges::all_of(
          pairs, [&](const auto& pair) { return pair.first.In(grid).DistanceTo(pair.second.In(grid)) <= resolution; }))
    all.insert(all.end(), pairs.begin(), pairs.end());
}

Pairs FindSeams(const VEXMathGridOfPoints& grid, double resolution) {
  Pairs seams;
  const int lastDirection = grid.GetNbColumns() > 1 ? 2 : 1; // a curve only has ends
  for (int direction = 1; direction <= lastDirection; ++direction) {
    const VEXKyCPLine first{direction, 0}, last{direction, VEXKyCPLine::GetNumber(grid, direction) - 1};
    Pairs across, alongFirst, alongLast;
    for (int place = 0; place < first.GetLength(grid); ++place) {
      across.emplace_back(At(first, place), At(last, place));
      alongFirst.emplace_back(At(first, 0), At(first, place));
      alongLast.emplace_back(At(last, 0), At(last, place));
    }
    for (const Pairs& pairs : {across, alongFirst, alongLast})
      AddIfOne(pairs, grid, resolution, seams);
  }
  return seams;
}

} // namespace

bool VEXKyCloseSeams(VEXMathGridOfPoints& moved, const VEXMathGridOfPoints& before, double resolution,
                     VEXKyJointLead lead) {
  if (before.IsEmpty() || moved.GetNbRows() != before.GetNbRows() || moved.GetNbColumns() != before.GetNbColumns())
    return false;
  const Pairs seams = FindSeams(before, resolution);
  const auto close = [&](const Place& one, const Place& other) {
    VEXMathPoint &here = one.In(moved), &there = other.In(moved);
    if (here == there)
      return false;
    const double way = here.DistanceTo(one.In(before)), otherWay = there.DistanceTo(other.In(before));
    const bool leads = lead == VEXKyMostMovedLeads ? way >= otherWay : way <= otherWay;
    (leads ? there : here) = leads ? here : there;
    return true;
  };
  constexpr int mostRounds = 4; // a corner may close both ways and end in a pole
  bool hasClosed = false, isOpen = true;
  for (int i = 0; isOpen && i < mostRounds; ++i) {
    isOpen = false;
    for (const auto& [one, other] : seams)
      isOpen |= close(one, other);
    hasClosed |= isOpen;
  }
  return hasClosed;
}
