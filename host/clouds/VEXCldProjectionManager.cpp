#include "VEXCldProjectionManager.h"

#include <algorithm>
#include <utility>

#include "VEXCldTree.h"
#include "VEXMathPlane.h"
#include "VEXScatter.h"

namespace {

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

/// The nearest points and the plane that they lie in.
struct Neighbours {
  std::vector<VEXMathPoint> points;
  VEXMathPoint middle;
  VEXMathVector normal;
  bool isRow = false; // they make no plane
};

/// Of scan lines more than one: by itself each tells only how it bends. But the plane runs through the first few, since
/// the others may lie far round a bend.
Neighbours FindNeighbours(const VEXCldTree& cloud, const VEXMathPoint& point) {
  constexpr std::size_t few = 12, most = few << 10; // a hand doesn't wait for more
  Neighbours near;
  std::size_t number = few;
  do {
    near.points = cloud.FindNearest(point, number);
    VEXMathPoint middle;
    VEXMathVector directions[3];
    double spreads[3];
    VEXScatterOf(near.points, middle).EigenVectors(directions, spreads);
    if (number == few)
      near.middle = middle;
    near.normal = directions[0];
    near.isRow = near.points.size() < 3 || spreads[1] <= 0.02 * spreads[2];
  } while (near.isRow && near.points.size() == std::exchange(number, 4 * number) && number <= most);
  return near;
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
  const Neighbours near = FindNeighbours(VEXCldTree::Of(cloud), point);
  if (near.points.empty())
    return 0;
  if (near.isRow) {
    foot = near.points[0];
    normal = VEXMathVector(0, 0, 1);
    return 1;
  }
  VEXMathVector& last = cloud->Keep<Side>().normal;
  last = IsTurnedAway(near.normal, last) ? -near.normal : near.normal;
  foot = VEXMathPlane(near.middle, VEXMathDirection(last)).Project(point);
  if (IsBeyondRim(foot, near.points, near.middle))
    foot = near.points[0];
  normal = last;
  return 1;
}
