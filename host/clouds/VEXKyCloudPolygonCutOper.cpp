/*
 * Cuts a mesh of facets by a plane and chains the pieces into runs. The constructor merges equal
 * points, so that neighbouring facets name a common side by the same two ranks. Run measures the
 * height of each point, FindCuts lists the facets that the plane crosses, and the cuts are
 * followed from side to side. GetResult then hands out the runs until the next Run replaces them.
 */
#include "VEXKyCloudPolygonCutOper.h"

#include <algorithm>
#include <map>

#include "VEXCldPolygon.h"
#include "VEXPackedPoints.h"

/// Facets that touch share their points, however they were given.
VEXKyCloudPolygonCutOper::VEXKyCloudPolygonCutOper(const VEXCldBody* cloud) {
  VEXListPtrVEXCldCell cells;
  cloud->GetCells(cells, static_cast<int>(VEXCldPolygon::TypeCode));
  std::map<std::array<float, 3>, int> known;
  for (const VEXCldCell* cell : cells) {
    const VEXCldGenEntity::Run xyz = cell->GetRuns().front();
    std::vector<int> ranks;
    for (std::size_t i = 0; i < xyz.size(); i += 3) {
      // Only exactly equal coordinates are merged. A new place gets the next rank; ranks
      // translates the corner numbers of this cell, so corner 2 may become point 7.
      const auto [place, isNew] = known.try_emplace({xyz[i], xyz[i + 1], xyz[i + 2]}, static_cast<int>(_points.size()));
      if (isNew)
        _points.emplace_back(xyz[i], xyz[i + 1], xyz[i + 2]);
      ranks.push_back(place->second);
    }
    const std::vector<int>& corners = static_cast<const VEXCldPolygon*>(cell)->GetCorners();
    for (std::size_t i = 0; i < corners.size(); i += 3)
      _facets.push_back({ranks[static_cast<std::size_t>(corners[i])], ranks[static_cast<std::size_t>(corners[i + 1])],
                         ranks[static_cast<std::size_t>(corners[i + 2])]});
  }
}

std::vector<VEXKyCloudPolygonCutOper::Cut>
VEXKyCloudPolygonCutOper::FindCuts(const std::vector<double>& heights) const {
  std::vector<Cut> cuts;
  for (const std::array<int, 3>& facet : _facets) {
    std::vector<Side> sides; // two or none
    for (std::size_t k = 0; k < 3; ++k) {
      const int a = facet[k], b = facet[(k + 1) % 3];
      // Height zero counts as above. Going round three corners the side changes twice or not at
      // all: heights 1, 0, -2 cross from 0 to -2 and from -2 to 1.
      if ((heights[static_cast<std::size_t>(a)] >= 0) != (heights[static_cast<std::size_t>(b)] >= 0))
        sides.push_back({std::min(a, b), std::max(a, b)});
    }
    if (!sides.empty())
      cuts.push_back({sides[0], sides[1]});
  }
  return cuts;
}

void VEXKyCloudPolygonCutOper::Run(const VEXMathPlane* plane) {
  _runs.clear();
  _next = 0;
  if (!plane)
    return;
  const VEXMathPoint origin = plane->GetOrigin();
  const VEXMathVector normal = plane->GetNormal();
  std::vector<double> heights;
  for (const VEXMathPoint& point : _points)
    heights.push_back((point - origin) * normal);
  const std::vector<Cut> cuts = FindCuts(heights);

  // A side between two cut facets is entered twice, one on the border once.
  std::multimap<Side, std::size_t> atSide; // the cuts that end or begin there
  for (std::size_t i = 0; i < cuts.size(); ++i)
    for (const Side& side : {cuts[i].from, cuts[i].to})
      atSide.emplace(side, i);
  std::vector<char> isPassed(cuts.size());
  const auto pointOn = [&](const Side& side) {
    const auto a = static_cast<std::size_t>(side[0]), b = static_cast<std::size_t>(side[1]);
    // The heights lie on different sides, so they are never equal: 3 and -1 give 3 / 4 of the way.
    // The fixed order of the ranks gives both facets the very same point.
    return _points[a] + (_points[b] - _points[a]) * (heights[a] / (heights[a] - heights[b]));
  };
  const auto follow = [&](std::size_t first, Side at) { // on from the side where a cut begins
    std::vector<VEXMathPoint> run = {pointOn(at)};
    for (std::size_t cut = first; cut < cuts.size();) {
      isPassed[cut] = true;
      at = cuts[cut].from == at ? cuts[cut].to : cuts[cut].from;
      // When the plane goes through a corner, several sides give that same point, which is wanted
      // once.
      if (const VEXMathPoint next = pointOn(at); next != run.back())
        run.push_back(next);
      const auto [low, high] = atSide.equal_range(at);
      // Where more than two facets share a side, the first one not yet passed carries on; the
      // others are left for later runs.
      const auto on = std::find_if(low, high, [&](const auto& other) { return !isPassed[other.second]; });
      cut = on == high ? cuts.size() : on->second;
    }
    // A facet that only touches the plane with a corner can leave a single point, which is no run.
    if (run.size() > 1)
      _runs.push_back(std::move(run));
  };
  // Begun in its middle, an open run would fall into two. What is left after the first pass has no
  // free end and comes back to the side it began at, which repeats the first point.
  for (const bool isOpen : {true, false}) // open runs from their ends first
    for (std::size_t i = 0; i < cuts.size(); ++i)
      for (const Side& side : {cuts[i].from, cuts[i].to})
        if (!isPassed[i] && (!isOpen || atSide.count(side) == 1))
          follow(i, side);
}

float* VEXKyCloudPolygonCutOper::GetResult(int& number) {
  number = 0;
  return _next < _runs.size() ? VEXPackPoints(_runs[_next++], number) : nullptr;
}
