/*
 * Drags the compass over a sheet and checks where it stops or how it turns. DragTo puts the
 * compass back at the part's origin, drags it in the given mode and returns its axis system in
 * coordinates of the part, whatever place the part is shown at. The snap setting decides which
 * point is found under the mouse; the mode decides how much of the way there the compass follows.
 * With a sniff request set on the compass, the tests expect it to go to the found point, or take
 * its orientation, itself.
 */
#include <gtest/gtest.h>

#include "VEX3DCompass.h"
#include "VEXDriver.h"
#include "VEXKyGlobalUserSettings.h"

namespace {

constexpr int UnderMouse = 1, NearestBorder = 4;

struct CompassSniffTest : testing::Test {
  /// A sheet 50 mm above the origin of the part, which the compass stands on.
  CompassSniffTest() {
    VEXMathGridOfPoints net(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        net(i, j) = {100.0 * i, 100.0 * j, 50};
    hand.AddSurface(net);
    hand.Place(shown);
    hand.Scale(1);
    hand.Centre({50, 50, 50});
    Reset();
  }
  void Reset() { hand.Editor()->Get3DCompass()->SetPosition(shown * VEXMathAxis()); }
  /// Where a drag to that point brings it, in the part.
  VEXMathAxis DragTo(int mode, const VEXMathPoint& point) {
    // A drag begins at the same handle place, so the compass must stand as it did at first;
    // otherwise one case would start from the end of another.
    Reset();
    hand.DragCompass(mode, VEXMathPoint(0, 0, 50), point);
    VEXMathAxis axis;
    hand.Editor()->Get3DCompass()->GetPosition(axis);
    // The compass is positioned in the space the part is shown in; the inverse brings the result
    // back to the part, where the expected values are given.
    return shown.GetInverse() * axis;
  }

  VEXDriver hand;
  const VEXMathTransformation shown =
      VEXMathTransformation(VEXMathVector(30, -20, 70)) * VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathI), 25);
  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
};

} // namespace

TEST_F(CompassSniffTest, ItStopsLevelWithThePointFound) {
  // The mode picks the coordinates that follow the found point (70, 40, 50): 2 takes x, 4 takes z,
  // 5 takes x and y, 6 takes y and z, 7 takes x and z. With NearestBorder the point is first moved
  // to (100, 40, 50), as that border is 30 mm away and the one at y = 0 is 40.
  const struct {
    int snap, mode;
    VEXMathPoint at;
  } cases[] = {{UnderMouse, 2, {70, 0, 0}},  {UnderMouse, 4, {0, 0, 50}},     {UnderMouse, 5, {70, 40, 0}},
               {UnderMouse, 6, {0, 40, 50}}, {NearestBorder, 2, {100, 0, 0}}, {NearestBorder, 7, {100, 0, 50}}};
  for (const auto& row : cases) {
    SCOPED_TRACE(testing::Message() << row.snap << " " << row.mode);
    settings->SetAutoDetectSnapMode(row.snap, 1);
    EXPECT_LT(DragTo(row.mode, {70, 40, 50}).GetOrigin().DistanceTo(row.at), 0.01);
  }
}

TEST_F(CompassSniffTest, ItTurnsTowardsThePointOrAimsAtIt) {
  settings->SetAutoDetectSnapMode(UnderMouse, 1);
  const VEXMathPoint point(60, 30, 50);
  // Modes 9, 10 and 11 turn within one plane, so the part of the point's direction that leaves the
  // plane is dropped; mode 12 aims at the point in full.
  const VEXMathVector level(60, 30, 0), inYZ(0, 30, 50), inXZ(60, 0, 50), all(60, 30, 50);
  const struct {
    int mode, axis; // the one that points there
    VEXMathVector towards;
  } cases[] = {{9, 2, inYZ}, {10, 2, inXZ}, {11, 0, level}, {12, 2, all}};
  for (const auto& row : cases) {
    SCOPED_TRACE(row.mode);
    const VEXMathAxis turned = DragTo(row.mode, point);
    const VEXMathDirection directions[] = {turned.GetFirstDirection(), turned.GetSecondDirection(),
                                           turned.GetThirdDirection()};
    EXPECT_LT((directions[row.axis] - VEXMathDirection(row.towards)).Norm(), 1e-4);
    // The axes must stay a right-handed, square system: the first crossed with the second is the
    // third.
    EXPECT_LT(((directions[0] ^ directions[1]) - directions[2]).Norm(), 1e-6);
    EXPECT_LT(turned.GetOrigin().DistanceTo({}), 1e-6);
  }
}

TEST_F(CompassSniffTest, WhenItAsksItGoesThereItself) {
  hand.Editor()->Get3DCompass()->SetSniffRequest(1);
  // Mode 2 without the request would stop at (70, 0, 0); here the compass reaches the point in all
  // three coordinates.
  EXPECT_LT(DragTo(2, {70, 40, 50}).GetOrigin().DistanceTo({70, 40, 50}), 0.01);
  const VEXMathAxis oriented = DragTo(12, {70, 40, 50});
  EXPECT_LT(oriented.GetOrigin().DistanceTo({}), 1e-6);
  // The third axis is to stand square to the sheet; either sense will do, hence the absolute
  // value.
  EXPECT_NEAR(std::abs(oriented.GetThirdDirection() * VEXMathK), 1, 1e-6);
}

TEST_F(CompassSniffTest, AtATipItsAxesStaySquare) {
  // Both points with i = 0 fall on (200, 0, 50), so one side of the patch has no length. The
  // surface has no tangent along that side there, and axes built from its two derivatives alone
  // would collapse.
  VEXMathGridOfPoints net(2, 2); // pointed at (200, 0, 50)
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 2; ++j)
      net(i, j) = {200 + 100.0 * i, 100.0 * i * j, 50};
  hand.AddSurface(net);
  hand.Editor()->Get3DCompass()->SetSniffRequest(1);
  const VEXMathAxis oriented = DragTo(12, {200, 0, 50});
  const VEXMathVector third = oriented.GetFirstDirection() ^ oriented.GetSecondDirection();
  EXPECT_LT((third - oriented.GetThirdDirection()).Norm(), 1e-6);
}

TEST_F(CompassSniffTest, ADragLeavesNothingBehind) {
  settings->SetAutoDetectSnapMode(UnderMouse, 1);
  const int objects = hand.Factory()->GetNumberOfObjects();
  // Covers a move along an axis, one in a plane and a turn, so that the highlights of these kinds
  // of drag are all checked for remains.
  for (const int mode : {2, 5, 11})
    DragTo(mode, {70, 40, 50});
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), objects);
  EXPECT_TRUE(hand.Editor()->GetISO()->GetElements().empty());
}
