/*
 * Asks for the feature under a mouse position without any command or mouse. Detect makes a
 * detective for the call, gives it the snapping style, a path to the feature and the feature's
 * place in the part, and keeps the paths it returns in result and support. Its return value is the
 * place found, in the feature's own coordinates, and NewPoint reads the point data out of the
 * result.
 */
#include <gtest/gtest.h>

#include "VEXCldBody.h"
#include "VEXDriver.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXKyAutoDetective.h"
#include "VEXKyDataForNewPoint.h"
#include "VEXKyModelServices.h"
#include "host/modeler/topology/Bodies.h"

namespace {

constexpr int OnCorner = 2, SnapsToBorder = 4;

struct AutoDetectiveTest : testing::Test {
  /// Where something is found; what was found is in the paths.
  VEXMathPoint Detect(const VEXISpecObject_var& feature, const VEXMathPoint& mouse, int style,
                      VEXKyAutoDetectAcquType type = VEXKyAutoDetectPoint) {
    const auto detective = VEXKyAutoDetective_var::Take(new VEXKyAutoDetective(hand.Editor(), type));
    const auto path = VEXPathElement_var::Take(BuildPathFromSpec(feature));
    // Stays at 1e9 when nothing is found, which the last test relies on.
    VEXMathPoint point(1e9, 0, 0);
    detective->SetSnappingStyle(style);
    detective->UpdateData(path, mouse, toPart);
    detective->GetDetectionResult(*result.Out(), *support.Out(), point);
    // Comes after the result has been fetched into the fixture's own paths, which go on being read
    // once the detective is gone.
    detective->CleanUpDependencies();
    return point;
  }
  const VEXKyDataForNewPoint* NewPoint() const {
    return result ? dynamic_cast<VEXKyDataForNewPoint*>(result->GetElement(1)) : nullptr;
  }

  VEXDriver hand;
  VEXMathTransformation toPart;
  VEXPathElement_var result, support;
};

} // namespace

TEST_F(AutoDetectiveTest, ANewPointKnowsWhatItLiesOn) {
  VEXCldBody* cloud = VEXVar<VEXGeoFactoryProtected>(hand.Factory())->CreateCldBody();
  const std::pair<VEXISpecObject_var, VEXKyPointType> cases[] = {
      {hand.AddCurve({{0, 0, 0}, {9, 0, 0}}), VEXKyPointOnCurve},
      {hand.Add(hand.Factory()->CreatePlane({})), VEXKyPointOnSurface},
      {hand.Add(cloud), VEXKyPointOnCloud}};
  for (const auto& [feature, type] : cases) {
    Detect(feature, {1, 0, 0}, 0);
    ASSERT_NE(NewPoint(), nullptr);
    EXPECT_EQ(NewPoint()->GetPointType(), type);
  }
}

TEST_F(AutoDetectiveTest, SnapsAreThoseOfTheFeatureWhereverItStandsInThePart) {
  toPart = VEXMathTransformation(VEXMathVector(100, 0, 0));
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 0, 0}});
  // Less the shift of 100, the mouse is at (7, 5, 0) of the curve. The end at 10 is nearer than
  // the one at 0, and the nearest place on the curve is (7, 0, 0).
  EXPECT_LT(Detect(curve, {107, 5, 0}, OnCorner).DistanceTo({10, 0, 0}), 1e-6);
  EXPECT_LT(Detect(curve, {107, 5, 0}, SnapsToBorder).DistanceTo({7, 0, 0}), 1e-6);
  VEXCrvParam param;
  VEXCurve* on = nullptr;
  // The curve and parameter kept with the new point must lead back to the same place.
  NewPoint()->GetPointOnCurveDatas(param, on);
  ASSERT_NE(on, nullptr);
  EXPECT_LT(on->EvalPoint(param).DistanceTo({7, 0, 0}), 1e-6);
}

TEST_F(AutoDetectiveTest, ThePoleOfABallIsNoBorder) {
  const VEXISpecObject_var ball = hand.Open(bodies::File(BRepPrimAPI_MakeSphere(25).Shape()).name).at(0);
  // The mouse is about 5 mm from the pole at (0, 0, 25). A sphere's boundary has an edge without
  // length there, which would be the nearest; the length checked below rules it out.
  Detect(ball, {-3, 4, 24.5}, 0, VEXKyAutoDetectWire); // the seam ends there, too
  const VEXCell_var wire(result);
  ASSERT_TRUE(wire);
  EXPECT_GT(static_cast<VEXEdge&>(*wire).GetLength(), 1);
}

TEST_F(AutoDetectiveTest, InTheMiddleOfACircleTheMiddleOfItsRangeIsTakenAndWithoutABorderNothing) {
  const VEXISpecObject_var circle = hand.Add(hand.Factory()->CreateCircle({}, 50));
  // All of the circle is equally near to its centre. Half of the range from 0 to 2 pi is pi, which
  // is the place (-50, 0, 0).
  EXPECT_LT(Detect(circle, {0, 0, 0}, SnapsToBorder).DistanceTo({-50, 0, 0}), 1e-6);
  const VEXMathPoint untouched = Detect(hand.Add(hand.Factory()->CreatePlane({})), {1, 2, 0}, SnapsToBorder);
  EXPECT_TRUE(!result && !support && untouched.x == 1e9);
}
