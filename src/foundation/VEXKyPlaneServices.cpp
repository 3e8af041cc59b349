/*
 * Fits a plane to a set of points and tests planes and points against each other. The point
 * functions first copy the set into a vector, where a null set and an empty one look the same. The
 * fit and the comparison of planes take their limits from the current geometry factory, while the
 * test of points uses the tolerance it is given.
 */
#include "VEXKyPlaneServices.h"

#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXScatter.h"

namespace {

std::vector<VEXMathPoint> PointsOf(const VEXMathSetOfPointsND* set) {
  std::vector<VEXMathPoint> points(static_cast<std::size_t>(set ? set->GetNumberOfPoints() : 0));
  for (std::size_t i = 0; i < points.size(); ++i)
    set->GetPoint(static_cast<int>(i), points[i]);
  return points;
}

} // namespace

HRESULT ComputeMeanPlane(const VEXMathSetOfPointsND* set, VEXMathPlane& plane) {
  const std::vector<VEXMathPoint> points = PointsOf(set);
  if (points.empty())
    return E_FAIL;
  VEXMathPoint centre;
  const VEXMath3x3Matrix scatter = VEXScatterOf(points, centre);
  const double spread = scatter.InfiniteNorm();
  const VEXGeoFactory_var factory = GetCurrentGeoFactory();
  // Zero is refused even without a factory, because the matrix is divided by the spread below. On
  // failure the plane is left untouched.
  if (spread == 0 || (factory && factory->GetResolution() > spread))
    return E_FAIL;

  VEXMathVector directions[3]; // the one of the least spread is the normal
  (scatter / spread).EigenVectors(directions);
  plane.SetOrigin(centre);
  // Crossing the normal with the first direction keeps the frame right-handed: normal (0, 0, 1)
  // and first (1, 0, 0) give second (0, 1, 0).
  plane.SetDirections(directions[1], directions[0] ^ directions[1]);
  return S_OK;
}

unsigned char IsPlaneEqual(const VEXMathPlane& one, const VEXMathPlane& other, int mask) {
  const VEXGeoFactory_var factory = GetCurrentGeoFactory();
  if (!factory)
    return 1;
  // Squared lengths are compared with a squared tolerance, which saves the root. Opposite normals
  // differ by a vector of length 2, squared 4, so a flipped plane is not equal.
  const double tolerance = factory->GetToleranceObject().GetSquaredLengthTolerance();
  const auto equal = [tolerance](const VEXMathVector& difference) { return difference.SquareNorm() <= tolerance; };
  // Bits combine: 4 checks normals and first directions, 6 adds the origins, and 0 checks nothing
  // and gives 1.
  return (!(mask & 5) || equal(one.GetNormal() - other.GetNormal())) &&
         (!(mask & 4) || equal(one.GetFirstDirection() - other.GetFirstDirection())) &&
         (!(mask & 2) || equal(one.GetOrigin() - other.GetOrigin()));
}

unsigned char AllPointsAreInThePlane(const VEXMathSetOfPointsND* set, const VEXMathPlane& plane, double tolerance) {
  const std::vector<VEXMathPoint> points = PointsOf(set);
  // A tolerance of 0.5 is cut to 0.1, while 0.01 stays as it is. A set without points gives 0.
  const double most = std::min(tolerance, 0.1);
  return !points.empty() && std::ranges::all_of(points, [&](const VEXMathPoint& point) {
    return std::abs((point - plane.GetOrigin()) * plane.GetNormal()) <= most;
  });
}
