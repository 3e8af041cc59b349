#include "Translator.h"
#include "VEXTopCreation.h"

namespace {

/// Snaps onto what the bits say.
struct Snapping : TranslatorHand {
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
  off.hand.Move({51, 41, 0}, VEXShift);
  off.hand.Up(VEXShift);
  ExpectAt(off.point->GetPosition(), {50, 40, 0});
}

TEST(TranslatorSnapTest, WhatIsIgnoredIsNoTarget) {
  Snapping s;
  s.point->SetSpecToIgnore(s.hand.AddCurve({{-50, 40, 0}, {-120, 40, 0}}, 1));
  s.Free({0, 0, 0});
  s.hand.Drag({0, 0, 0}, {-51, 41, 0});
  ExpectAt(s.point->GetPosition(), {-51, 41, 0});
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

TEST(TranslatorSnapTest, ABoundPointLandsOnItsOwnSupport) {
  Snapping s;
  s.point->SetGeometry(s.AddArc({{-100, 0, 0}, {100, 0, 0}}), nullptr, 1);
  s.hand.Drag({-100, 0, 0}, {51, 41, 30});
  ExpectAt(s.point->GetPosition(), {50, 0, 0}, 1e-6);
}
