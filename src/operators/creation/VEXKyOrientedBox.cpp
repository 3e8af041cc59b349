/*
 * Fits a plane to a choice of points, expresses the points in the plane's three directions, and
 * takes the spread along each as the size of a box. The three functions read their input through
 * Chosen, so they agree on which points count and in what order. ComputeOrientedBox runs the other
 * two in turn and needs the plane before the coordinates.
 */
#include "VEXKyOrientedBox.h"

#include "VEXKyPlaneServices.h"

namespace {

/// The points that count.
struct Chosen {
  // An index count of zero or less, or a null index array, selects the points from the first on;
  // more indices than points select none.
  Chosen(const float* xyz, int count, const int* indices, int indexCount)
      : _xyz(xyz), _indices(indexCount > 0 ? indices : nullptr),
        size(!xyz || indexCount > count ? 0 : std::max(_indices ? indexCount : count, 0)) {}
  // An index is an offset in floats: index 6 reaches the third point, just as i = 2 does through 3
  // * i.
  VEXMathPoint operator[](int i) const { return VEXMathPointf(_xyz + (_indices ? _indices[i] : 3 * i)); }

private:
  const float* _xyz;
  const int* _indices;

public:
  // Declared after _indices because its initializer reads that member, and members are initialized
  // in the order of their declaration.
  const int size;
};

} // namespace

bool FitPlaneToPoints(const float* xyz, int count, const int* indices, int indexCount, VEXMathPlane& plane) {
  const Chosen points(xyz, count, indices, indexCount);
  VEXMathSetOfPointsND set(3, points.size);
  for (int i = 0; i < points.size; ++i)
    set.AddPoint(points[i]);
  VEXMathPlane mean;
  if (FAILED(ComputeMeanPlane(&set, mean))) {
    VEXMathVector sum(0, 0, 0);
    // Summed as offsets from the first point, which keeps the numbers small far from the origin: x
    // values of 10 and 14 give 0 + 4, and 10 + 4 / 2 = 12.
    for (int i = 0; i < points.size; ++i)
      sum = sum + (points[i] - points[0]);
    if (points.size > 0)
      plane.SetOrigin(points[0] + sum / points.size);
    return false;
  }
  plane = VEXMathPlane(mean.GetOrigin(), mean.GetNormal(), mean.GetFirstDirection());
  return true;
}

bool ComputePlaneCoordinates(const float* xyz, int count, const int* indices, int indexCount, const VEXMathPlane& plane,
                             float* out) {
  const Chosen points(xyz, count, indices, indexCount);
  if (points.size == 0 || !out)
    return false;
  const VEXMathPoint origin = plane.GetOrigin();
  const VEXMathVector axes[] = {plane.GetFirstDirection(), plane.GetSecondDirection(), plane.GetNormal()};
  for (int i = 0; i < points.size; ++i)
    for (const VEXMathVector& axis : axes)
      *out++ = static_cast<float>((points[i] - origin) * axis);
  return true;
}

bool ComputeOrientedBox(const float* xyz, int count, const int* indices, int indexCount, short stride,
                        VEXKyOrientedBox& box) {
  // Checked before the plane is fitted, so on a false return the box is untouched.
  const int size = Chosen(xyz, count, indices, indexCount).size;
  if (size == 0 || stride < 1 || stride > 3)
    return false;
  VEXMathPlane plane;
  FitPlaneToPoints(xyz, count, indices, indexCount, plane); // points in one place make a box without extents
  const VEXMathVectorf axes[] = {VEXMathVectorf(plane.GetFirstDirection()), VEXMathVectorf(plane.GetSecondDirection()),
                                 VEXMathVectorf(plane.GetNormal())};
  box.SetAxes(axes, VEXMathPointf(plane.GetOrigin()));
  std::vector<float> coordinates(3 * static_cast<std::size_t>(size));
  ComputePlaneCoordinates(xyz, count, indices, indexCount, plane, coordinates.data());
  for (std::size_t axis = 0; axis < 3; ++axis) {
    float low = coordinates[axis], high = low;
    // The coordinates lie in triples, so axis 1 reads the elements 1, 4, 7 and so on.
    for (std::size_t i = axis; i < coordinates.size(); i += 3) {
      low = std::min(low, coordinates[i]);
      high = std::max(high, coordinates[i]);
    }
    box.SetExtent(static_cast<int>(axis), high - low);
  }
  return true;
}
