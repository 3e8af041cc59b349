/*
 * Tests where a fill's handles stand: a call that takes the boundaries works out their middles,
 * GetContinuityPositions then hands these out, and a normal is found at a corner of a body.
 */
#include "VEXKyFillSpecOperator.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class FillPositions : public TopOperators {
protected:
  VEXKyFillSpecOperator handles{&factory, &data};
};

TEST_F(FillPositions, StandInTheMiddleOfEachBoundary) {
  VEXListPtrVEXBody boundaries;
  boundaries.Append(Line({0, -2, 0}, {0, 2, 0}));
  boundaries.Append(Line({2, 0, 0}, {4, 0, 0}));
  boundaries.Append(Line({0, 3, -9}, {0, 3, 9}));
  VEXMathPoint centre, places[3];
  handles.GetBarycenterPoint(centre, &boundaries);
  // The middles are (0, 0, 0), (3, 0, 0) and (0, 3, 0), with the mean (1, 1, 0).
  EXPECT_LT(centre.DistanceTo({1, 1, 0}), 1e-9);
  handles.GetContinuityPositions(places);
  EXPECT_LT(places[1].DistanceTo({3, 0, 0}), 1e-9);

  VEXListPtrVEXBody none;
  handles.GetBarycenterPoint(centre, &none), handles.GetBarycenterPoint(centre, nullptr);
  EXPECT_EQ(centre.x, 1);

  for (int i = 0; i < 60; ++i) // more than a fill takes
    boundaries.Append(Line({100, 0, 0}, {102, 0, 0}));
  std::vector<VEXMathPoint> room(51, VEXMathPoint(7, 7, 7));
  handles.CalculateManipulatorsPositions(&boundaries);
  handles.GetContinuityPositions(room.data());
  // Of 63 boundaries 50 are kept: index 49 holds a middle, index 50 its old value.
  EXPECT_EQ(room[49].x, 101);
  EXPECT_EQ(room[50].x, 7);
}

TEST_F(FillPositions, KnowTheNormalAtCornersOnly) {
  VEXBody* square = Square(0);
  VEXMathDirection normal(1, 0, 0);
  // This is the middle of a side, not a corner, so the normal stays as it was.
  handles.GetNormalDirection(normal, square, {5, 0, 0});
  handles.GetNormalDirection(normal, nullptr, {0, 0, 0});
  EXPECT_EQ(normal.x, 1);
  handles.GetNormalDirection(normal, square, {10, 0, 0});
  EXPECT_NEAR(std::abs(normal.z), 1, 1e-9);
}

} // namespace
