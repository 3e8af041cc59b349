/*
 * Drags a point near corners, curves and other points and checks what it snaps to. Snapping sets
 * the snap mode and adds a curve whose end, at (50, 40, 30), lies above the plane in which a free
 * point moves. Most drops are a unit or two off the target, so that the exact target position
 * proves the snap and the drop position proves that there was none.
 */
#include "Translator.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXTopCreation.h"

namespace {

/// Snaps onto what the bits say.
struct Snapping : TranslatorHand {
  // In the mode, 2 stands for ends, 4 for curves and 8 for shown points; they add up, so 6 takes
  // ends and curves, and 0 nothing.
  explicit Snapping(const VEXMathTransformation& placement = {}, int mode = 2) : TranslatorHand(placement) {
    settings.SetAutoDetectSnapMode(mode, 1);
    hand.AddCurve({{50, 40, 30}, {120, 40, 30}}, 1);
  }
};

} // namespace

TEST(TranslatorSnapTest, ACornerTakesItToItsPlaceInThePlaneOrWithControlToItself) {
  for (const VEXMathTransformation& placement : placements)
    for (const VEXKeys keys : {VEXNoKey, VEXControl}) {
      Snapping s(placement);
      s.Free({0, 0, 0});
      s.hand.Drag({0, 0, 0}, {52, 41, 30}, keys); // beside where the corner is seen
      // Without a key the point keeps to its plane and takes only x and y of the corner; with
      // Control it goes up to z = 30. The picked target is the corner itself in both cases.
      ExpectAt(s.point->GetPosition(), {50, 40, keys ? 30. : 0.});
      EXPECT_THAT(s.Heard(), testing::Contains("VEXKySnapNotification"));
      VEXMathPoint target;
      s.point->GetPickedTargetPoint(target);
      ExpectAt(target, {50, 40, 30}, 1e-6);
    }
}

TEST(TranslatorSnapTest, ShiftTurnsItOverWhileItIsHeld) {
  Snapping off({}, 0);
  off.Free({0, 0, 0});
  off.hand.Drag({0, 0, 0}, {51, 41, 30});
  ExpectAt(off.point->GetPosition(), {51, 41, 0});
  off.hand.Move({51, 41, 0});
  off.hand.Down();
  off.hand.Move({20, 0, 0});
  // The same place as in the first drag, but now with Shift, which turns snapping on although the
  // mode is 0.
  off.hand.Move({51, 41, 0}, VEXShift);
  off.hand.Up(VEXShift);
  ExpectAt(off.point->GetPosition(), {50, 40, 0});
}

TEST(TranslatorSnapTest, WhatIsIgnoredIsNoTarget) {
  for (const bool asBody : {false, true}) {
    Snapping s({}, 6);
    const VEXISpecObject_var line = s.hand.AddCurve({{-50, 40, 0}, {-120, 40, 0}}, 1);
    const auto body = VEXBody_var::Take(GetBodyFromSpec(line));
    if (asBody)
      s.point->SetElementsToIgnore(body, nullptr);
    else
      s.point->SetSpecToIgnore(line);
    s.Free({0, 0, 0});
    s.hand.Drag({0, 0, 0}, {-52, 41, 0});
    // The line starts at (-50, 40, 0), 2 and 1 away. Had its end or the curve still counted, the
    // point would have left the place of the drop.
    ExpectAt(s.point->GetPosition(), {-52, 41, 0});
  }
}

TEST(TranslatorSnapTest, ShownPointsAndCurvesAttract) {
  for (const VEXMathTransformation& placement : placements) {
    Snapping s(placement, 12);
    VEXString suffix("Other");
    auto* other = new VEXKyPointTranslator(&s.ear, suffix, VEXSymbolType(5), 1, 0);
    other->Set(VEXMathPoint(-60, -20, 0), &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
    s.Free({0, 0, 0});
    s.hand.Drag({0, 0, 0}, {-60, -20, 0});
    s.hand.Drag(s.point->GetPosition(), {-59, -21, 0});
    ExpectAt(s.point->GetPosition(), {-60, -20, 0});
    s.hand.Drag({-60, -20, 0}, {80, 41, 30});
    EXPECT_NEAR(s.point->GetPosition().y, 40, 0.6);
  }
}

TEST(TranslatorSnapTest, APointUnderTheArrowsOfAnotherOneAttracts) {
  Snapping s({}, 8);
  VEXString suffix("Other");
  auto* other = new VEXKyPointTranslator(&s.ear, suffix, VEXSymbolType(5), 1, 0);
  other->Set(VEXMathPoint(30, 40, 0), &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
  s.Free({-100, 0, 0});
  // What lies under the mouse here may be an arrow of the other point; its centre must be found
  // all the same.
  s.hand.Drag({-100, 0, 0}, {31, 41, 0});
  ExpectAt(s.point->GetPosition(), {30, 40, 0});
}

TEST(TranslatorSnapTest, AnEndAttractsHoweverNearItIs) {
  Snapping s;
  s.hand.AddCurve({{1, 1, 0}, {2, 1, 0}}, 1);
  s.hand.Scale(0.02);
  s.hand.Centre({1, 1, 0});
  s.Free({0, 0, 0});
  s.hand.Drag({0, 0, 0}, {1, 0.95, 0});
  // The drop is only 0.05 below the end, so a narrow tolerance is needed to tell a snap from none.
  ExpectAt(s.point->GetPosition(), {1, 1, 0}, 1e-6);
}

TEST(TranslatorSnapTest, OfTheCrossingsWithAWireTheNearestWins) {
  Snapping s({}, 4);
  VEXCurve* edges[] = {s.AddArc({{-150, 0, 0}, {0, 0, 0}}), s.AddArc({{0, 0, 0}, {0, 150, 0}})};
  VEXCrvLimits limits[2];
  for (int i = 0; i < 2; ++i)
    edges[i]->GetLimits(limits[i]);
  short along[] = {1, 1};
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(s.hand.Factory(), nullptr, 2, edges, limits, along));
  // GetResult has a wire to give only after this.
  wire->Run();
  // This curve is y = x + 100 and crosses the wire twice, at (-100, 0) and (0, 100). The drop at
  // (-96, 4) is about 6 from the first and 136 from the second.
  s.hand.AddCurve({{-150, -50, 0}, {50, 150, 0}}, 1);
  s.point->SetGeometry(wire->GetResult(), nullptr, 1);
  s.hand.Drag({-150, 0, 0}, {-96, 4, 0});
  ExpectAt(s.point->GetPosition(), {-100, 0, 0});
}

TEST(TranslatorSnapTest, ABoundPointLandsOnItsOwnSupport) {
  Snapping s;
  s.point->SetGeometry(s.AddArc({{-100, 0, 0}, {100, 0, 0}}), nullptr, 1);
  s.hand.Drag({-100, 0, 0}, {51, 41, 30});
  // The corner is projected onto the point's own line: x is 50 and not the 51 of the drop, and y
  // and z stay 0.
  ExpectAt(s.point->GetPosition(), {50, 0, 0}, 1e-6);
}

TEST(TranslatorSnapTest, BesideItsEndACurveIsStillACurve) {
  for (const bool isEndIgnored : {false, true}) { // else ends are not asked for
    Snapping s({}, isEndIgnored ? 6 : 4);
    const auto body = VEXBody_var::Take(GetBodyFromSpec(s.hand.AddCurve({{50, 50, 0}, {150, 50, 0}}, 1)));
    VEXListPtrVEXCell ends;
    body->GetAllCells(ends, 0);
    if (isEndIgnored)
      s.point->SetElementsToIgnore(nullptr, static_cast<VEXVertex*>(ends[1]));
    s.Free({0, 0, 0});
    s.hand.Drag({0, 0, 0}, {52, 51, 0});
    // The foot of the drop on the curve. If the end at (50, 50) still attracted, x would be 50.
    ExpectAt(s.point->GetPosition(), {52, 50, 0});
  }
}
