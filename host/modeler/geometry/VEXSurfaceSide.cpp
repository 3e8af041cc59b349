/*
 * Matches a border, given by its two ends in parameters, to one of the four sides of a surface's
 * parameter rectangle, and gives the corners of a side in the border's direction. Both ways read
 * the limits from the surface anew and index U as 0 and V as 1.
 */
#include "VEXSurfaceSide.h"

#include <algorithm>
#include <cmath>

namespace {

/// The low and the high end of both parameters.
struct Range {
  explicit Range(const VEXSurface* surface) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    limits.GetExtremities(low[0], low[1], high[0], high[1]);
  }
  bool IsSame(int i, double a, double b) const { return std::abs(a - b) <= 1e-5 * (high[i] - low[i]); }
  double low[2], high[2];
};

} // namespace

std::optional<VEXSurfaceSide> VEXSurfaceSide::Find(const VEXSurface* surface, const VEXSurParam& from,
                                                   const VEXSurParam& to) {
  const Range range(surface);
  const double start[] = {from.GetU(), from.GetV()}, end[] = {to.GetU(), to.GetV()};
  for (const int along : {1, 0}) {
    const int across = 1 - along;
    // The start alone picks the high or the low end; the other end of the border must then lie at
    // the same one.
    const bool isHigh = range.IsSame(across, start[across], range.high[across]);
    const double place = isHigh ? range.high[across] : range.low[across];
    // Over a range of 200, values up to 0.002 apart are the same. A border without extent along
    // the side is passed over here.
    if (range.IsSame(along, start[along], end[along]) || !range.IsSame(across, start[across], place) ||
        !range.IsSame(across, end[across], place))
      continue;
    const auto [low, high] = std::minmax(start[along], end[along]);
    const bool isWhole = range.IsSame(along, low, range.low[along]) && range.IsSame(along, high, range.high[along]);
    return VEXSurfaceSide{{along == 0, isHigh, start[along] > end[along]}, isWhole};
  }
  return std::nullopt;
}

std::pair<VEXSurParam, VEXSurParam> VEXSurfaceSide::GetCorners(const VEXSurface* surface) const {
  const Range range(surface);
  // The flag serves as an index: along U it is 1, so the fixed parameter is V, and its negation
  // picks U.
  const double across = isHigh ? range.high[isAlongU] : range.low[isAlongU];
  double start = range.low[!isAlongU], end = range.high[!isAlongU];
  if (isReversed)
    std::swap(start, end);
  return isAlongU ? std::pair(surface->CreateParam(start, across), surface->CreateParam(end, across))
                  : std::pair(surface->CreateParam(across, start), surface->CreateParam(across, end));
}
