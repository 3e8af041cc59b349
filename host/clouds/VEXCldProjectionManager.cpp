#include "VEXCldProjectionManager.h"

#include "VEXCldTree.h"
#include "VEXMathMatrix.h"
#include "VEXMathPlane.h"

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

/// Across the points; false when they lie on a line.
bool FitNormal(const std::vector<VEXMathPoint>& points, const VEXMathPoint& middle, VEXMathVector& normal) {
  double xx = 0, xy = 0, xz = 0, yy = 0, yz = 0, zz = 0;
  for (const VEXMathPoint& point : points) {
    const VEXMathVector v = point - middle;
    xx += v.x * v.x, xy += v.x * v.y, xz += v.x * v.z, yy += v.y * v.y, yz += v.y * v.z, zz += v.z * v.z;
  }
  VEXMathVector directions[3];
  double spreads[3];
  VEXMath3x3Matrix(xx, xy, xz, xy, yy, yz, xz, yz, zz).EigenVectors(directions, spreads);
  normal = directions[0];
  return points.size() >= 3 && spreads[1] > 1e-9 * spreads[2];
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
  VEXMathVector toMiddle;
  for (const VEXMathPoint& one : near)
    toMiddle += one - near[0];
  const VEXMathPoint middle = near[0] + toMiddle / static_cast<double>(near.size());
  VEXMathVector across;
  if (!FitNormal(near, middle, across)) {
    foot = near[0];
    normal = VEXMathVector(0, 0, 1);
    return 1;
  }
  VEXMathVector& last = cloud->Keep<Side>().normal;
  last = IsTurnedAway(across, last) ? -across : across;
  foot = VEXMathPlane(middle, VEXMathDirection(last)).Project(point);
  normal = last;
  return 1;
}
