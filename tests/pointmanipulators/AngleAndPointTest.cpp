/*
 * Drives a manipulator that joins a draggable point with an angle around it, using a simulated
 * hand and the list of notifications its owner hears. A scene puts the manipulator at the origin;
 * tests set values by call, by drag or by typing, then read both position and angle to see that
 * changing one leaves the other as it was. Refused input and the hidden and cleaned states are
 * covered as well.
 */
#include "Tangency.h"
#include "VEXKyAngleAndPoint.h"

namespace {

struct AngleAndPoint : PointHand {
  explicit AngleAndPoint(const VEXMathTransformation& placement = {}) : PointHand(placement) {
    // The view turns with the placement, so the same coordinates can be dragged in each round.
    hand.Look(placement * -VEXMathK, placement * VEXMathJ);
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    VEXMathPlane plane;
    point = new VEXKyAngleAndPoint(&ear, plane);
  }
  VEXMathPoint At() const { return static_cast<VEXKyPointTranslator*>(point)->GetPosition(); }
  // Both ends of the drag are offsets from the current position, so the arc is still met after the
  // point has moved. The 5 is the number of steps, which shows up as five move notifications.
  void Turn(double from, double to) {
    hand.Drag(At() + (TangencyHand::OnArc(from) - VEXMathO), At() + (TangencyHand::OnArc(to) - VEXMathO), VEXNoKey, 5);
  }
  VEXKyAngleAndPoint* point;
};

} // namespace

TEST(AngleAndPointTest, PointAndAngleAreDraggedAndLeaveEachOtherAlone) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    AngleAndPoint s(placement);
    EXPECT_EQ(s.point->GetAngle(), 0);
    s.point->SetAngle(30);
    s.hand.Drag({0, 0, 0}, {-50, 20, 0});
    ExpectAt(s.At(), {-50, 20, 0});
    EXPECT_NEAR(s.point->GetAngle(), 30, 1e-9);
    // Leaving the manipulator and emptying the list first makes the begin notification of the turn
    // the first entry.
    s.hand.Move({-250, -200, 0});
    s.Heard();
    s.Turn(15, 35);
    EXPECT_NEAR(s.point->GetAngle(), 50, 0.1);
    const auto heard = s.Heard();
    EXPECT_EQ(heard.front(), begins);
    EXPECT_EQ(std::ranges::count(heard, moves), 5);
    s.hand.Drag(s.At(), {0, 0, 0});
    EXPECT_NEAR(s.point->GetAngle(), 50, 0.1);
    ExpectAt(s.At(), {0, 0, 0});
  }
}

TEST(AngleAndPointTest, PlacedAnewItReads45UntilThePointIsDragged) {
  AngleAndPoint s;
  s.point->SetAngle(30);
  VEXMathPoint place(10, 10, 0);
  s.point->SetPoint(place);
  s.hand.Move({10, 10, 0});
  // The angle reads 45 although 30 was set; the drag below brings the 30 back.
  EXPECT_NEAR(s.point->GetAngle(), 45, 1e-9);
  s.hand.Drag({10, 10, 0}, {0, 0, 0});
  EXPECT_NEAR(s.point->GetAngle(), 30, 1e-9);
  VEXMathDirection away(0, 0, -1), up(0, 1, 0);
  VEXMathPoint same = s.At();
  s.point->SetRotation(same, away, up);
  s.point->SetAngle(30); // clockwise from above, from the vertical
  // With the axis reversed, going back along the arc from 75 to 55 adds 20 degrees: 30 becomes 50.
  s.Turn(75, 55);
  EXPECT_NEAR(s.point->GetAngle(), 50, 0.1);
  ExpectAt(s.At(), same, 1e-9);
}

TEST(AngleAndPointTest, TheAngleGoesWithATypedPoint) {
  AngleAndPoint s;
  s.point->SetAngle(30);
  s.hand.RightClick({0, 0, 0});
  s.hand.Choose("PointTranslatorItem0");
  s.hand.Type("SpinnerX", "-50");
  ExpectAt(s.At(), {-50, 0, 0}, 1e-9);
  EXPECT_NEAR(s.point->GetAngle(), 30, 1e-9);
  s.Turn(15, 35);
  EXPECT_NEAR(s.point->GetAngle(), 50, 0.1);
}

TEST(AngleAndPointTest, WhatIsNoPlaceOrAngleChangesNothing) {
  AngleAndPoint s;
  s.point->SetAngle(30);
  s.point->SetAngle(std::nan(""));
  VEXMathDirection axis(0, 0, 1), start(1, 0, 0);
  // A finite but enormous coordinate is refused just as NaN is.
  for (const double bad : {std::nan(""), 1e12}) {
    VEXMathPoint nowhere(bad, 0, 0);
    s.point->SetPoint(nowhere);
    s.point->SetRotation(nowhere, axis, start);
  }
  EXPECT_EQ(s.point->GetAngle(), 30);
  s.Turn(15, 35);
  EXPECT_NEAR(s.point->GetAngle(), 50, 0.1);
}

TEST(AngleAndPointTest, HiddenOrCleanedBothAreGone) {
  AngleAndPoint s;
  s.point->SetAngle(30);
  const auto isSeen = [&] {
    // Starting from far away with an empty list, whatever is heard next comes from reaching the
    // arc. The probe is not offset by the position, so the point has to be at the origin.
    s.hand.Move({-300, -200, 0});
    s.Heard();
    s.hand.Move(TangencyHand::OnArc(15));
    return !s.Heard().empty();
  };
  EXPECT_TRUE(isSeen());
  s.point->SetShowMode(0);
  EXPECT_FALSE(isSeen());
  s.point->SetShowMode(1);
  EXPECT_TRUE(isSeen());
  s.point->CleanDependencies();
  EXPECT_FALSE(isSeen());
  EXPECT_EQ(s.point->GetAngle(), 30);
}
