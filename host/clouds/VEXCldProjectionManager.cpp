#include "VEXCldProjectionManager.h"

#include <algorithm>

#include "VEXCldTree.h"
#include "VEXMathPlane.h"
#include "VEXScatter.h"

namespace {

constexpr std::size_t roundAbout = 12;

/// The side on which the last normal of a cloud was.
struct Side {
  VEXMathVector normal;
};

bool IsTurnedAway(const VEXMathVector& normal, const VEXMathVector& last) {
  if (last.SquareNorm() > 0)
    return normal * last < 0;
  for (const double part : {normal.z, normal.y, normal.x}) // at first upwards
    if (std::abs(part) > 1e-9)
      return part < 0;
  return false;
}

/// Across the points, through their middle; false when they lie on a line.
bool FitNormal(const std::vector<VEXMathPoint>& points, VEXMathPoint& middle, VEXMathVector& normal) {
  VEXMathVector directions[3];
  double spreads[3];
  VEXScatterOf(points, middle).EigenVectors(directions, spreads);
  normal = directions[0];
  return points.size() >= 3 && spreads[1] > 1e-9 * spreads[2];
}

/// All its neighbours lie to one side.
bool IsBeyondRim(const VEXMathPoint& foot, const std::vector<VEXMathPoint>& near, const VEXMathPoint& middle) {
  const VEXMathVector inwards = middle - foot;
  const double noise = 1e-9 * inwards.SquareNorm();
  return std::all_of(near.begin(), near.end(),
                     [&](const VEXMathPoint& point) { return (point - foot) * inwards > noise; });
}

} // namespace

void VEXCldProjectionManager::Load(VEXGeometry* cloud) {
  if (cloud)
    VEXCldTree::Of(cloud);
}

void VEXCldProjectionManager::Unload(VEXGeometry* cloud) {
  if (cloud)
    cloud->Keep<Side>() = {};
}

int VEXCldProjectionManager::Project(const VEXMathPoint& point, VEXGeometry* cloud, VEXMathPoint& foot,
                                     VEXMathVector& normal) {
  if (!cloud)
    return 0;
  const std::vector<VEXMathPoint> near = VEXCldTree::Of(cloud).FindNearest(point, roundAbout);
  if (near.empty())
    return 0;
  VEXMathPoint middle;
  VEXMathVector across;
  if (!FitNormal(near, middle, across)) {
    foot = near[0];
    normal = VEXMathVector(0, 0, 1);
    return 1;
  }
  VEXMathVector& last = cloud->Keep<Side>().normal;
  last = IsTurnedAway(across, last) ? -across : across;
  foot = VEXMathPlane(middle, VEXMathDirection(last)).Project(point);
  if (IsBeyondRim(foot, near, middle))
    foot = near[0];
  normal = last;
  return 1;
}
