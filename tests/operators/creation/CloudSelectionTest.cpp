/*
 * Checks which points of a cloud a polygon or a pyramid picks out, and how a cloud is laid flat on
 * a plane. Set builds a point set from a flat coordinate list and Inner reads back the indices an
 * operator selected, so expectations are plain lists of zero-based indices. Null, empty and
 * one-point input must give an empty selection or no result.
 */
#include <gtest/gtest.h>

#include "VEXKyCloudPlaneOper.h"
#include "VEXKyCloudProjectOper.h"
#include "VEXKyCloudTrapOper.h"

namespace {

VEXMathSetOfPointsND Set(int dimension, const std::vector<double>& coordinates) {
  VEXMathSetOfPointsND set(dimension);
  // The division is in whole numbers, so the list must hold complete points: 14 coordinates in
  // dimension 2 make 7 points.
  set.ReplacePoints(static_cast<int>(coordinates.size()) / dimension, coordinates.data());
  return set;
}
template <class Oper> std::vector<int> Inner(const Oper& oper) {
  std::vector<int> indices(static_cast<std::size_t>(oper.GetNumberOfInnerPoints()));
  oper.GetIndicesOfInnerPoints(indices.data());
  return indices;
}

} // namespace

TEST(CloudSelection, APolygonHoldsWhatLiesInIt) {
  // The ways from many of these points to the outside run through corners or along sides.
  VEXMathSetOfPointsND corner = Set(2, {0, 0, 4, 0, 4, 2, 2, 2, 2, 4, 0, 4, 0, 0}), places(2);
  std::vector<int> expected;
  for (int i = -3; i < 10; ++i)
    for (int j = -3; j < 10; ++j) {
      // The quarter keeps the grid off the sides, which lie at 0, 2 and 4: i = 3 gives 1.75 and i
      // = 4 gives 2.25.
      const double x = i / 2.0 + 0.25, y = j / 2.0 + 0.25;
      if (x > 0 && y > 0 && x < 4 && y < 4 && (x < 2 || y < 2))
        expected.push_back(places.GetNumberOfPoints());
      places.AddPoint(std::vector{x, y}.data());
    }
  for (VEXMathPoint2D outside : {VEXMathPoint2D(9, 9), VEXMathPoint2D(-5.75, 9.25), VEXMathPoint2D(9, 0.25)})
    for (int way = 0; way < 2; ++way) {
      VEXKyCloudTrapOper trap(&corner, &places, outside);
      // The selection is ready after construction; the Run that follows must not change it.
      EXPECT_EQ(Inner(trap), expected) << outside.x << " " << way;
      trap.Run();
      EXPECT_EQ(Inner(trap), expected);
      corner.AutoInvert();
    }
  VEXMathSetOfPointsND dot = Set(2, {1, 1}), nothing(2);
  VEXMathPoint2D outside(9, 9);
  EXPECT_EQ(VEXKyCloudTrapOper(&dot, &places, outside).GetNumberOfInnerPoints(), 0);
  EXPECT_EQ(VEXKyCloudTrapOper(&nothing, &places, outside).GetNumberOfInnerPoints(), 0);
  EXPECT_EQ(VEXKyCloudTrapOper(nullptr, &places, outside).GetNumberOfInnerPoints(), 0);
  EXPECT_EQ(VEXKyCloudTrapOper(&corner, nullptr, outside).GetNumberOfInnerPoints(), 0);
}

TEST(CloudSelection, APyramidHoldsTheSamePointsWhicheverWayItsBaseRuns) {
  VEXMathSetOfPointsND cloud = Set(3, {0, 0, 5, 0, -2, 1, 3, 0, 1, 0, 0, -5}),
                       base = Set(3, {-1, -1, 1, 1, -1, 1, 1, 1, 1, -1, 1, 1, -1, -1, 1});
  const double eye[] = {0, 0, 0};
  EXPECT_EQ(Inner(VEXKyCloudPlaneOper(&cloud, eye, base.GetCoord(), 0)), std::vector{0});
  // Point 2 at (3, 0, 1) is in neither list, so mode 1 is not the complement of mode 0.
  EXPECT_EQ(Inner(VEXKyCloudPlaneOper(&cloud, eye, base.GetCoord(), 1)), (std::vector{1, 3}));
  EXPECT_EQ(VEXKyCloudPlaneOper(nullptr, eye, base.GetCoord(), 0).GetNumberOfInnerPoints(), 0);
  base.AutoInvert();
  EXPECT_EQ(Inner(VEXKyCloudPlaneOper(&cloud, eye, base.GetCoord(), 0)), std::vector{0});
}

TEST(CloudSelection, APlaneShowsTheWholeCloud) {
  VEXMathSetOfPointsND cloud = Set(3, {1, 2, 3, -4, -5, 6}), nothing(3);
  VEXKyCloudProjectOper seen(&cloud, {5, 5, 5}, {1, 0, 0}, {0, 1, 0}), empty(&nothing, {}, {1, 0, 0}, {0, 1, 0});
  double u = 0, v = 0;
  seen.GetMaxima(u, v);
  // Coordinates are taken from the origin along the two axes: (1, 2, 3) seen from (5, 5, 5) gives
  // -4 and -3. Both maxima are negative, so a search that started at zero would show.
  EXPECT_EQ(std::vector(seen.GetResult()->GetCoord(), seen.GetResult()->GetCoord() + 4),
            (std::vector<double>{-4, -3, -9, -10}));
  EXPECT_EQ(u, -4);
  EXPECT_EQ(v, -3);
  EXPECT_EQ(empty.GetResult(), nullptr);
}
