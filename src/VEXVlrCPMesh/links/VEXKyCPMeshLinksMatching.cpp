/*
 * Finds out from the points alone whether two meshes share a single border, and records it on both
 * sides. VEXKyLinkMeshes runs Compare on each pair of borders and adds links only after all pairs
 * have been counted.
 */
#include "VEXKyCPMeshLinksMatching.h"

#include "VEXKyCPLine.h"

namespace {

/// 1 when the points of both agree in their order, -1 when one is in reverse order, else 0.
int Compare(const VEXMathGridOfPoints& first, const VEXKyCPLine& border, const VEXMathGridOfPoints& second,
            const VEXKyCPLine& other, double resolution) {
  const int length = border.GetLength(first);
  if (length != other.GetLength(second))
    return 0;
  const auto agrees = [&](bool reversed) {
    for (int k = 0; k < length; ++k)
      if (border.At(first, k).DistanceTo(other.At(second, reversed ? length - 1 - k : k)) > resolution)
        return false;
    return true;
  };
  // Forwards is tried first, so a border that fits both ways counts as 1.
  return agrees(false) ? 1 : agrees(true) ? -1 : 0;
}

} // namespace

void VEXKyLinkMeshes(const VEXMathGridOfPoints& first, VEXKyCPMeshLinks& linksOfFirst,
                     const VEXMathGridOfPoints& second, VEXKyCPMeshLinks& linksOfSecond, double resolution) {
  if ((first.GetNbColumns() > 1) != (second.GetNbColumns() > 1))
    return;
  int found = 0, orientation = 0;
  VEXKyCPLine own, other;
  for (const VEXKyCPLine& border : VEXKyCPLine::GetBorders(first))
    for (const VEXKyCPLine& candidate : VEXKyCPLine::GetBorders(second))
      if (const int way = Compare(first, border, second, candidate, resolution)) {
        // The search goes on after a hit, since only the full count tells one pair from several.
        // The pair kept is the last one, which matters only when it is the sole one.
        ++found;
        own = border, other = candidate, orientation = way;
      }
  if (found != 1)
    return;
  const int a = linksOfFirst.GetMeshIndex(), b = linksOfSecond.GetMeshIndex();
  // Running the same way or not holds from either side, so both links get the same orientation.
  linksOfFirst.AddLink(a, own.direction, own.index, b, other.direction, other.index, orientation);
  linksOfSecond.AddLink(b, other.direction, other.index, a, own.direction, own.index, orientation);
}
