/*
 * Brings points that coincided before a move back together after it. FindPairs collects coinciding
 * places from the old grid, FindSeams merges the pairs into groups that share no place, and
 * FindPlaceOf chooses one position for each group. VEXKyCloseSeams then writes that position into
 * the moved grid.
 */
#include "VEXKyCPSeams.h"

#include <map>
#include <ranges>

namespace {

struct Place {
  int row, column;
  auto operator<=>(const Place&) const = default;
  VEXMathPoint& In(VEXMathGridOfPoints& grid) const { return grid(row, column); }
  const VEXMathPoint& In(const VEXMathGridOfPoints& grid) const { return grid(row, column); }
};
using Pairs = std::vector<std::pair<Place, Place>>;
using SeamPlaces = std::vector<Place>; // of one point

Place At(const VEXKyCPLine& line, int place) { return {line.GetRow(place), line.GetColumn(place)}; }

Pairs FindPairs(const VEXMathGridOfPoints& grid, double resolution) {
  Pairs found;
  const int lastDirection = grid.GetNbColumns() > 1 ? 2 : 1; // a curve only has ends
  for (int direction = 1; direction <= lastDirection; ++direction) {
    const VEXKyCPLine first{direction, 0}, last{direction, VEXKyCPLine::GetNumber(grid, direction) - 1};
    Pairs across, alongFirst, alongLast;
    for (int place = 0; place < first.GetLength(grid); ++place) {
      across.emplace_back(At(first, place), At(last, place));
      alongFirst.emplace_back(At(first, 0), At(first, place));
      alongLast.emplace_back(At(last, 0), At(last, place));
    }
    // A set counts as a whole or not at all: a single pair further apart than the resolution
    // rejects it. The sets along a border also pair its first place with itself.
    for (const Pairs& pairs : {across, alongFirst, alongLast})
      if (std::ranges::all_of(pairs, [&](const auto& pair) {
            return pair.first.In(grid).DistanceTo(pair.second.In(grid)) <= resolution;
          }))
        found.insert(found.end(), pairs.begin(), pairs.end());
  }
  return found;
}

/// A corner may close both ways, and end in a pole.
std::vector<SeamPlaces> FindSeams(const VEXMathGridOfPoints& grid, double resolution) {
  std::vector<SeamPlaces> seams;
  std::map<Place, std::size_t> known;
  for (const auto& [one, other] : FindPairs(grid, resolution)) {
    const auto [at, isNew] = known.try_emplace(one, seams.size());
    if (isNew)
      seams.push_back({one});
    const std::size_t seam = at->second;
    const auto [otherAt, isOtherNew] = known.try_emplace(other, seam);
    if (isOtherNew) {
      seams[seam].push_back(other);
    } else if (const std::size_t former = otherAt->second; former != seam) {
      // Joins two groups and leaves the former one empty, so that the numbers in known stay right.
      // On a 4 x 4 grid closed both ways, the rows give (0,0)-(3,0) group 0 and (0,3)-(3,3) group
      // 3; the pair (0,0)-(0,3) then moves the latter two into group 0.
      for (const Place& place : std::exchange(seams[former], {}))
        known[place] = seam, seams[seam].push_back(place);
    }
  }
  return seams;
}

VEXMathPoint FindPlaceOf(const SeamPlaces& seam, const VEXMathGridOfPoints& moved, const VEXMathGridOfPoints& before,
                         VEXKyJointLead lead, const Place& hand) {
  const auto getWay = [&](const Place& place) { return place.In(moved).DistanceTo(place.In(before)); };
  if (lead != VEXKyAllMovedLead) {
    const auto [least, most] = std::ranges::minmax(seam | std::views::transform(getWay));
    // Places within a hair of the wanted distance are tied, and the fewest rows plus columns from
    // the hand decide. With ways of 2, 2.0000005 and 0.5 and the most moved leading, the first two
    // are tied.
    const auto rank = [&, wanted = lead == VEXKyMostMovedLeads ? most : least](const Place& place) {
      constexpr double hair = 1e-6;
      return std::pair(std::abs(getWay(place) - wanted) > hair,
                       std::abs(place.row - hand.row) + std::abs(place.column - hand.column));
    };
    return std::ranges::min_element(seam, {}, rank)->In(moved);
  }
  VEXMathVector sum;
  int count = 0;
  for (const Place& place : seam)
    if (getWay(place) > 0)
      sum += place.In(moved) - seam[0].In(before), ++count;
  // Averages only what moved: from 0, points now at 3, 5 and 0 meet at 4. If none moved, the first
  // place gives the position.
  return count ? seam[0].In(before) + sum * (1. / count) : seam[0].In(moved);
}

} // namespace

bool VEXKyCloseSeams(VEXMathGridOfPoints& moved, const VEXMathGridOfPoints& before, double resolution,
                     VEXKyJointLead lead, int handRow, int handColumn) {
  // Places found in one grid are used in the other, so both must have the same size.
  if (before.IsEmpty() || moved.GetNbRows() != before.GetNbRows() || moved.GetNbColumns() != before.GetNbColumns())
    return false;
  bool hasClosed = false;
  // Looked for in the old grid, since the move may have torn the seams apart in the new one.
  for (const SeamPlaces& seam : FindSeams(before, resolution)) {
    // Groups emptied by merging and places paired only with themselves have nothing to close.
    if (seam.size() < 2)
      continue;
    const VEXMathPoint common = FindPlaceOf(seam, moved, before, lead, {handRow, handColumn});
    for (const Place& place : seam)
      if (place.In(moved) != common)
        place.In(moved) = common, hasClosed = true;
  }
  return hasClosed;
}
