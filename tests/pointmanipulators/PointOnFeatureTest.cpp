/*
 * Checks that a point bound to a surface or curve stays on it, whether it is dragged, typed,
 * placed by a call or brought by the magnet. A feature is added to the part, the point is put on
 * it, and the simulated hand then acts on the point. The position read back is compared with the
 * height the sheet has at the same x and y, so a drift off the surface shows even where the exact
 * landing place is left open.
 */
#include "PointHand.h"
#include "VEXIKyInteractor.h"
#include "VEXKyPTOnSpec.h"

namespace {

/// A sheet that rises with x * y: flat along each of its parameter lines.
VEXMathGridOfPoints Sheet(double height) {
  // Two poles each way make a bilinear patch over 200 x 200, whose height is reached only at the
  // corner (200, 200).
  VEXMathGridOfPoints poles(2, 2);
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 2; ++j)
      poles.SetPoint(i, j, VEXMathPoint(200 * i, 200 * j, height * i * j));
  return poles;
}
// The divisor is 200 * 200, the size of the sheet. For a height of 50, the place (40, 60) gives 50
// * 2400 / 40000 = 3.
VEXMathPoint On(double x, double y, double height) { return {x, y, height * x * y / 40000}; }

struct PointOnFeature : PointHand {
  explicit PointOnFeature(const VEXMathTransformation& placement = {}) : PointHand(placement) {}
  void Put(const VEXISpecObject_var& feature, VEXKyPTSupportType support) {
    hand.Scale(1);
    hand.Centre({50, 50, 0});
    // The support comes before the position, because a position is brought onto the feature: (40,
    // 60, 5) lies 2 above the sheet of height 50, and (50, 50, 0) is the nearest place on the
    // diagonal curve used below.
    point->SetSupport(feature);
    point->Build();
    point->SetPosition({40, 60, 5}, 0);
    point->SetManipulationSupport(support);
  }
  VEXMathPoint At() const {
    VEXMathPoint at;
    point->GetPosition(at);
    return at;
  }
  VEXKyPTOnSpec* point = new VEXKyPTOnSpec(&ear, 1);
};

} // namespace

TEST(PointOnFeatureTest, ItNeverLeavesASurface) {
  for (const VEXMathTransformation& placement : placements) {
    PointOnFeature shown(placement);
    const VEXISpecObject_var sheet = shown.hand.AddSurface(Sheet(50));
    shown.Put(sheet, VEXKyCompassPlane);
    VEXMathPoint at = shown.At();
    ExpectAt(at, On(at.x, at.y, 50));
    const VEXMathPoint start = at;
    // Looking at the end alone would miss a point that leaves the sheet on the way, so the place
    // is checked at each modification that is told.
    shown.ear.Then([&](VEXCommand*, VEXNotification* told) {
      if (told->IsA() == moves)
        ExpectAt(shown.At(), On(shown.At().x, shown.At().y, 50));
    });
    shown.hand.Drag(start + VEXMathVector(2, 0, 0), start + VEXMathVector(42, 30, 0), VEXNoKey, 5);
    EXPECT_GT(shown.At().x, start.x + 30);
    EXPECT_GT(shown.At().y, start.y + 20);

    at = shown.At(); // by an arrow along a parameter line
    shown.hand.Move({-100, -100, 0});
    // Taken 40 away from its centre, the point follows the X arrow. The 10 that the hand goes in Y
    // must be dropped, as y is constant along this parameter line.
    shown.hand.Drag(at + VEXMathVector(40, 0, 0), at + VEXMathVector(70, 10, 0), VEXNoKey, 5);
    EXPECT_GT(shown.At().x, at.x + 20);
    EXPECT_NEAR(shown.At().y, at.y, 0.01);
  }
}

TEST(PointOnFeatureTest, OnASlopeItEndsUnderTheHand) {
  PointOnFeature shown;
  shown.Put(shown.hand.AddSurface(Sheet(200)), VEXKyCompassPlane);
  shown.point->SetPosition({40, 60, 12}, 0);
  // The view looks straight down, so the hand at height 0 covers the place on the sheet with the
  // same x and y, where the height is 200 * 150 * 120 / 40000 = 90.
  shown.hand.Drag({40, 60, 12}, {150, 120, 0}, VEXNoKey, 5);
  ExpectAt(shown.At(), On(150, 120, 200), 1);
}

TEST(PointOnFeatureTest, ItPassesACornerAtWhichTwoBordersGoOnInEachOther) {
  PointOnFeature shown;
  VEXMathGridOfPoints poles(3, 3);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      poles.SetPoint(i, j, VEXMathPoint(50 * (i - j), 50 * (i + j), 0));
  // These two poles would lie at (50, 50) and (-50, 50). Moved onto y = 0, they make both borders
  // leave the corner (0, 0) along the X axis in opposite directions, so the two parameter
  // directions there are parallel and do not span the plane.
  poles.SetPoint(1, 0, VEXMathPoint(50, 0, 0));
  poles.SetPoint(0, 1, VEXMathPoint(-50, 0, 0));
  shown.Put(shown.hand.AddSurface(poles, 2, 2), VEXKyCompassPlane);
  shown.point->SetPosition({0, 100, 0}, 0);
  // The hand ends 40 beyond the corner, so the point must stop in it, and the next drag must be
  // able to bring it out again.
  shown.hand.Drag({2, 100, 0}, {2, -40, 0});
  ExpectAt(shown.At(), {0, 0, 0});
  shown.hand.Drag({2, 0, 0}, {2, 60, 0});
  ExpectAt(shown.At(), {0, 60, 0});
}

TEST(PointOnFeatureTest, AtABorderItWaitsForTheHand) {
  PointOnFeature shown;
  shown.Put(shown.hand.AddSurface(Sheet(0)), VEXKyCompassPlane);
  shown.point->SetPosition({100, 100, 0}, 0);
  shown.hand.Move({100, 100, 0});
  shown.hand.Down();
  // The sheet ends at x = 200. If the way made outside were added up, the point would turn back
  // too early or too late; it must be at 170 when the hand is.
  for (const double x : {150, 220, 300, 220, 170})
    shown.hand.Move({x, 100, 0});
  shown.hand.Up();
  ExpectAt(shown.At(), {170, 100, 0}, 0.02);
}

TEST(PointOnFeatureTest, TypedOrBroughtByTheMagnetItStaysThere) {
  for (const VEXMathTransformation& placement : placements) {
    PointOnFeature shown(placement);
    shown.Put(shown.hand.AddSurface(Sheet(50)), VEXKyCompassPlane);
    shown.hand.RightClick(shown.At() + VEXMathVector(2, 0, 0));
    shown.hand.Choose("Edit");
    shown.hand.Type("XSpinner", "150");
    // At (150, 60) the sheet is 11.25 high, while the point comes from about 3. Bringing it back
    // onto the sheet may shift x a little, hence the tolerance of 1.
    EXPECT_NEAR(shown.At().x, 150, 1);
    ExpectAt(shown.At(), On(shown.At().x, shown.At().y, 50));
    shown.settings.SetTranslatorMagnetType(1);
    const VEXMathPoint beside = shown.At() + VEXMathVector(-12, 10, 0);
    shown.hand.Move(beside);
    // With the magnet on, a click without any drag is enough to bring the point there.
    shown.hand.Click(beside);
    EXPECT_NEAR(shown.At().x, beside.x, 1);
    ExpectAt(shown.At(), On(shown.At().x, shown.At().y, 50));
  }
}

TEST(PointOnFeatureTest, AlongOneParameterLineItIsDraggedByAnArrow) {
  PointOnFeature shown;
  shown.Put(shown.hand.AddSurface(Sheet(50)), VEXKyCompassNormal);
  const VEXMathPoint start = shown.At();
  shown.hand.Drag(start + VEXMathVector(30, 0, 0), start + VEXMathVector(50, 10, 0));
  EXPECT_NEAR(shown.At().x, start.x + 20, 1);
  ExpectAt(shown.At(), On(shown.At().x, start.y, 50));
}

TEST(PointOnFeatureTest, AfterADragAlongAnArrowItGoesWhereItIsPlacedOrTyped) {
  PointOnFeature shown;
  shown.Put(shown.hand.AddSurface(Sheet(0)), VEXKyCompassPlane);
  shown.point->SetPosition({40, 60, 0}, 0);
  shown.hand.Drag({80, 60, 0}, {100, 60, 0});
  ExpectAt(shown.At(), {60, 60, 0});
  shown.hand.RightClick({100, 60, 0}); // the arrow is still chosen
  shown.hand.Choose("Edit");
  // The arrow runs along X, yet typing Y must work: the chosen arrow limits drags only.
  shown.hand.Type("YSpinner", "170");
  ExpectAt(shown.At(), {60, 170, 0});
  shown.point->SetPosition({50, 30, 0}, 0);
  ExpectAt(shown.At(), {50, 30, 0});
}

TEST(PointOnFeatureTest, ItStaysOnACurveAndStopsAtItsEnd) {
  for (const VEXMathTransformation& placement : placements) {
    PointOnFeature shown(placement);
    shown.Put(shown.hand.AddCurve({{0, 0, 0}, {100, 100, 0}}), VEXKyCompassNormal);
    ExpectAt(shown.At(), {50, 50, 0});
    shown.hand.Drag({70, 70, 0}, {90, 90, 0});
    ExpectAt(shown.At(), {70, 70, 0});
    shown.hand.Move({-100, -100, 0});
    // The hand goes 100 each way, which would lead to (170, 170); the curve ends at (100, 100).
    shown.hand.Drag({90, 90, 0}, {190, 190, 0});
    ExpectAt(shown.At(), {100, 100, 0});
  }
}

TEST(PointOnFeatureTest, ItAnswersAsAnInteractorAndLetsItsFeatureGo) {
  PointOnFeature shown;
  shown.Put(shown.hand.AddSurface(Sheet(50)), VEXKyCompassPlane);
  const VEXIKyInteractor_var interactor(shown.point);
  ASSERT_TRUE(interactor);
  EXPECT_EQ(interactor->Disable(nullptr, nullptr), S_OK);
  EXPECT_EQ(shown.point->IsEnabled(), 0);
  EXPECT_EQ(interactor->CleanDependencies(), S_OK);
  // Letting go twice must do no harm. Afterwards the point has no support, so asking for it and
  // placing the point both fail.
  EXPECT_EQ(interactor->CleanDependencies(), S_OK);
  VEXGeometry* geometry = nullptr;
  EXPECT_EQ(shown.point->GetSupport(geometry), E_FAIL);
  EXPECT_EQ(shown.point->SetPosition({1, 2, 3}, 0), E_FAIL);
}
