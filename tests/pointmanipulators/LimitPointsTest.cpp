/*
 * Tests the two end points of a range on a curve, dragged, typed or set by ratio or by point. One
 * scene uses a straight curve, the other a closed ring whose seam lies at 0 degrees. The ends have
 * to stay in order, keep an inner range covered and follow the hand across the seam. Most checks
 * drag one end, count how often the owner was told and compare both positions.
 */
#include "PointHand.h"
#include "VEXBRepAccess.h"
#include "VEXBRepFeature.h"
#include "VEXKyLimitPoints.h"

namespace {

/// The ends of a range on a curve from -200 to 200.
struct Range : PointHand {
  explicit Range(const VEXMathTransformation& placement = {}) : PointHand(placement) {
    // A ratio r lies at x = -200 + 400 r, so 0.25 is -100 and 0.75 is 100.
    support = hand.AddCurve({{-200, 0, 0}, {200, 0, 0}}, 1);
    ends = new VEXKyLimitPoints(&ear, support);
  }
  void Expect(double first, double second) const {
    VEXMathPoint a, b;
    ends->GetPosition(a, b);
    ExpectAt(a, {first, 0, 0});
    ExpectAt(b, {second, 0, 0});
  }
  /// How often the owner was told.
  int Drag(double from, double to) {
    // Empties the list, so that the count covers this drag alone. The drag has one step, so an end
    // that is taken gives 1, even if its move is refused, and 0 means there was no end to take.
    ear.Heard();
    hand.Drag({from, 0, 0}, {to, 0, 0}, VEXNoKey, 1);
    const auto heard = Heard();
    return static_cast<int>(std::ranges::count(heard, "VEXKyNotification"));
  }
  VEXISpecObject_var support;
  VEXKyLimitPoints* ends;
};

/// The ends of a range on a ring that begins at 0 degrees.
struct Ring : PointHand {
  Ring() {
    std::vector<VEXMathPoint> poles;
    // The thirteenth pole repeats the first, which closes the ring at 0 degrees.
    for (int k = 0; k <= 12; ++k)
      poles.push_back(At(k % 12 * 30));
    ends = new VEXKyLimitPoints(&ear, hand.AddCurve(poles, 3));
  }
  static VEXMathPoint At(double degrees) {
    const double angle = degrees * VEXDegreeToRadian;
    return {100 * std::cos(angle), 100 * std::sin(angle), 0};
  }
  void Expect(double first, double second) const {
    VEXMathPoint a, b;
    ends->GetPosition(a, b);
    ExpectAt(a, At(first), 6); // it runs inside its poles
    ExpectAt(b, At(second), 6);
  }
  VEXKyLimitPoints* ends;
};

} // namespace

TEST(LimitPointsTest, AnEndStaysBesideWhatTheRangeHasToHoldAndTheOtherEnd) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    Range s(placement);
    s.Expect(-200, 200);
    s.ends->SetLimits(0.3, 0.6); // -80 to 40
    // The range has to cover -80 to 40. A first end at -60 would cut into that and is refused,
    // while -90 is accepted; likewise 30 is refused for the second end and 50 accepted.
    EXPECT_EQ(s.Drag(-200, -60), 1);
    s.Expect(-200, 200);
    s.Drag(-200, -90);
    s.Drag(200, 30);
    s.Expect(-90, 200);
    s.Drag(200, 50);
    s.Expect(-90, 50);
    // Ends given in the wrong order are swapped: 0.8 and 0.2 become -120 and 120.
    s.ends->SetPosition(0.8, 0.2);
    s.Expect(-120, 120);
    s.ends->SetPosition(VEXMathPoint(100, 3, 0), VEXMathPoint(-150, 0, 0));
    s.Expect(-150, 100);
    // Limits the wrong way round hold nothing, so only the other end at 100 stops the drag to 120.
    s.ends->SetLimits(1, 0);
    EXPECT_EQ(s.Drag(-150, 120), 1);
    s.Expect(-150, 100);
  }
}

TEST(LimitPointsTest, AnEndIsNotDrawnByItsOwnCurve) {
  Range s;
  s.settings.SetAutoDetectSnapMode(4, 1);
  s.Drag(-200, -100);
  s.Expect(-100, 200);
}

TEST(LimitPointsTest, APickedEdgeIsASupportToo) {
  Range s;
  s.ends->SetSupport(nullptr);
  s.hand.Click({20, 0, 0});
  // The last element of the picked path is the edge itself, which is made into a feature to serve
  // as support.
  const VEXPathElement* picked = s.hand.Editor()->GetCSO()->GetElement(1);
  auto* edge = dynamic_cast<VEXBRepAccess*>(picked->GetElement(picked->GetSize())->GetImpl());
  ASSERT_NE(edge, nullptr);
  s.ends->SetSupport(VEXBRepFeature::Create(*edge));
  s.Drag(-200, -100);
  s.Expect(-100, 200);
}

TEST(LimitPointsTest, ThePieceOfAClosedCurveBetweenItsDraggedEndsIsCutOff) {
  for (const double side : {1., -1.}) {
    Ring s;
    // Both ends start on the seam. Whichever way the first one goes, the piece through 0 degrees
    // is cut off and the range runs from 52 through 180 to -52.
    s.hand.Drag(Ring::At(0), Ring::At(52 * side), VEXNoKey, 20);
    s.hand.Drag(Ring::At(0), Ring::At(-52 * side), VEXNoKey, 20);
    s.Expect(52, -52);
  }
}

TEST(LimitPointsTest, AnEndOfAClosedCurveGoesWithTheHandHoweverOftenThatPassesTheSeam) {
  // Both ways finish at 60 degrees: one crosses the seam several times, the other goes once round
  // and 60 further (420 - 360). Forwards, the wobble leaves the first end at 60 and the second at
  // 0, while the full turn leaves the first at 0 and the second at 60. Backwards the roles are
  // exchanged.
  std::vector<int> wobbling = {-3, 3, 30, 3, -3, 3, 30, 60}, onceRound;
  for (int degrees = 1; degrees <= 420; ++degrees)
    onceRound.push_back(degrees);
  for (const int side : {1, -1})
    for (const auto& way : {wobbling, onceRound}) {
      Ring s;
      s.hand.Move(Ring::At(0));
      s.hand.Down();
      for (const int degrees : way)
        s.hand.Move(Ring::At(side * degrees));
      s.hand.Up();
      (way == wobbling) == (side > 0) ? s.Expect(60 * side, 0) : s.Expect(0, 60 * side);
    }
}

TEST(LimitPointsTest, ATypedEndOfAClosedCurveStaysThatEnd) {
  Ring s;
  s.hand.RightClick(Ring::At(0));
  s.hand.Choose("PointTranslatorItem0");
  // 0.33 of the ring is about 119 degrees, within the tolerance of 120. The second end takes it
  // and the first stays on the seam.
  s.hand.Type("SpinnerX", "0.33");
  s.Expect(0, 120);
}

TEST(LimitPointsTest, AnEndIsTypedToo) {
  Range s;
  s.ends->SetLimits(0.3, 0.6);
  s.ends->SetPosition(0.25, 0.75);
  s.hand.RightClick({100, 0, 0});
  s.hand.Choose("PointTranslatorItem0");
  // 0.5 lies inside the limit 0.6 that the second end has to stay beyond.
  s.hand.Type("SpinnerX", "0.5"); // refused
  s.Expect(-100, 100);
  s.hand.Type("SpinnerX", "1.5"); // beyond the end of the curve: onto it
  s.Expect(-100, 200);
}

TEST(LimitPointsTest, AnEndThatCannotMoveIsHiddenUntilItCan) {
  Range s;
  // Limits beyond the curve pin both ends, so they are not there to be dragged even when shown.
  s.ends->SetLimits(-1, 2); // all of it
  s.ends->SetShowMode(1);
  EXPECT_EQ(s.Drag(-200, -120) + s.Drag(200, 40), 0);
  s.ends->SetLimits(0.5, 1);
  EXPECT_EQ(s.Drag(200, 40), 0);
  EXPECT_EQ(s.Drag(-200, -120), 1);
  s.ends->SetShowMode(0);
  // Now the ends could move, but that must not show what the owner has hidden.
  s.ends->SetLimits(1, 0);
  EXPECT_EQ(s.Drag(-120, -100), 0) << "hidden by its owner";
  s.ends->SetShowMode(1);
  EXPECT_EQ(s.Drag(-120, -100), 1);
}

TEST(LimitPointsTest, WhatIsNoRangeOnACurveChangesNothing) {
  Range s;
  s.ends->SetPosition(0.25, 0.75);
  s.ends->SetPosition(std::nan(""), 0.5);
  s.ends->SetLimits(0.5, std::nan(""));
  s.ends->SetPosition(VEXMathPoint(std::nan(""), 0, 0), VEXMathPoint());
  s.Expect(-100, 100);
  // A finite ratio below 0 is not refused but cut to the start of the curve.
  s.ends->SetPosition(-3, 0.75);
  s.Expect(-200, 100);

  VEXMathGridOfPoints poles(2, 2);
  for (int k = 0; k < 4; ++k)
    poles.SetPoint(k / 2, k % 2, VEXMathPoint(k / 2 * 100, k % 2 * 100, 0));
  for (const VEXISpecObject_var& support : {s.hand.AddSurface(poles), VEXISpecObject_var()}) {
    s.ends->SetSupport(support);
    EXPECT_EQ(s.Drag(-200, -120), 0);
    // Setting the support again puts the first end back at -200; otherwise the second round would
    // look for it in vain after the drag to -120.
    s.ends->SetSupport(s.support);
    EXPECT_EQ(s.Drag(-200, -120), 1);
  }
  s.ends->CleanDependencies();
  // After the cleaning, neither a support nor the show mode brings the ends back.
  s.ends->SetSupport(s.support);
  s.ends->SetShowMode(1);
  EXPECT_EQ(s.Drag(-200, -120), 0);
}
