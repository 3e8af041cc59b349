/*
 * Checks a point without its panel: whether it is shown and enabled, its directions, its
 * reference, its figures, and which positions it accepts. Values are mostly set directly on the
 * point and read back, while the simulated mouse tells whether the point reacts. Tests that loop
 * over the placements give the mouse the part's own coordinates, whereas the compass and the drawn
 * figures are compared where the part is seen.
 */
#include "Translator.h"
#include "VEXIKyBaseComponentManipulator.h"
#include "VEXIKyInteractor.h"
#include "VEXKyTopologyServices.h"
#include "VEXViewer.h"

namespace {

bool IsSeen(TranslatorHand& s, const VEXMathPoint& at) {
  // Leaves the point first and drops what that caused: a point already under the mouse might have
  // nothing new to report.
  s.hand.Move({-300, -250, 0});
  s.Heard();
  s.hand.Move(at);
  return !s.Heard().empty();
}

} // namespace

TEST(TranslatorStateTest, HiddenItStaysHiddenUntilItIsShown) {
  TranslatorHand s;
  s.Free({10, 0, 0});
  const VEXIKyInteractor_var interactor = s.point;
  ASSERT_TRUE(interactor);
  EXPECT_TRUE(VEXIKyBaseComponentManipulator_var(s.point));
  interactor->SetShowMode(0);
  EXPECT_FALSE(IsSeen(s, {10, 0, 0}));
  // None of these three may bring a hidden point back: not disabling, not enabling, and not a
  // changed setting.
  interactor->Disable(nullptr, nullptr);
  interactor->Enable(nullptr, nullptr);
  s.settings.SetAttenuateSpeed(2, 1);
  EXPECT_FALSE(IsSeen(s, {10, 0, 0}));
  interactor->SetShowMode(1);
  EXPECT_TRUE(IsSeen(s, {10, 0, 0}));
  interactor->Disable(nullptr, nullptr);
  EXPECT_FALSE(IsSeen(s, {10, 0, 0}));
  interactor->Enable(nullptr, nullptr);
  EXPECT_TRUE(IsSeen(s, {10, 0, 0}));
}

TEST(TranslatorStateTest, ItFollowsTheCompassWhereThePartIsSeen) {
  for (const VEXMathTransformation& placement : placements) {
    TranslatorHand s(placement);
    s.Free({0, 0, 0});
    s.point->SetState(VEXKyPointTranslator::FollowsCompassPlane, 1, 1);
    const VEXMathAxis tilted({0, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0});
    // The compass stands in the placed frame, so it is given the axis with the placement applied.
    // The directions must come back in the part's own frame, without it.
    s.hand.Editor()->Get3DCompass()->SetPosition(placement * tilted);
    VEXMathDirection d1, d2, d3, d4;
    s.point->GetDirections(d1, d2, d3, d4);
    ExpectAt(VEXMathO + d1, {0, 1, 0}, 1e-6);
    ExpectAt(VEXMathO + d2, {0, 0, 1}, 1e-6);
  }
}

TEST(TranslatorStateTest, ACopyIsAPointOfItsOwn) {
  TranslatorHand s;
  s.Free({10, 0, 0});
  auto* copy = new VEXKyPointTranslator(*s.point);
  // The copy must still answer the mouse after the original has been cleaned.
  s.point->CleanDependencies();
  copy->Set(VEXMathPoint(50, 0, 0), nullptr, nullptr, nullptr, nullptr, 1);
  s.hand.Drag({50, 0, 0}, {70, 30, 0});
  ExpectAt(copy->GetPosition(), {70, 30, 0});
  ExpectAt(s.point->GetPosition(), {10, 0, 0}, 1e-9);
}

TEST(TranslatorStateTest, PlacesOutsideTheModelAreRefused) {
  TranslatorHand s;
  s.Free({1, 2, 3});
  const double size = s.hand.Factory()->GetInfinite();
  // The limit lies between size + 0.5, which is accepted below, and size + 1. The value 4294967296
  // + 5 would turn into a harmless 5 if it were cut to 32 bits, and a NaN is not greater than any
  // limit, so a plain comparison would let it pass.
  for (const double x : {size + 1, -size - 2, 4294967296.0 + 5, 1e300, std::nan("")}) {
    s.point->Set(VEXMathPoint(0, x, 0), nullptr, nullptr, nullptr, nullptr, 1);
    ExpectAt(s.point->GetPosition(), {1, 2, 3}, 1e-9);
  }
  s.point->Set(VEXMathPoint(size + 0.5, 0, 0), nullptr, nullptr, nullptr, nullptr, 1);
  EXPECT_EQ(s.point->GetPosition().x, size + 0.5);
}

TEST(TranslatorStateTest, OnGeometryWhatIsNoNumberChangesNothing) {
  for (const double bad : {std::nan(""), HUGE_VAL, -HUGE_VAL})
    for (const int limited : {0, 1}) {
      TranslatorHand s;
      s.point->SetState(VEXKyPointTranslator::StaysInLimits, limited, 1);
      VEXCurve* line = s.AddArc({{-100, 0, 0}, {100, 0, 0}});
      VEXEdge* edge = nullptr;
      double ratio = 0.25, badRatio = bad;
      s.point->SetGeometry(CreateEdgeFromCurve(s.hand.Factory(), line, edge), nullptr, 1);
      s.point->Set(ratio, 0);
      // The bad ratio must leave the good one of the line above in place, whether or not the point
      // is held within limits.
      s.point->Set(badRatio, 0);
      s.point->GetPosition(ratio);
      EXPECT_EQ(ratio, 0.25);

      VEXCrvParam param = line->CreateParam(0.25);
      s.point->SetGeometry(line, nullptr, 1);
      s.point->Set(param);
      // The mark is taken from a valid parameter, so the number is the only thing wrong with this
      // one.
      s.point->Set(VEXCrvParam(bad, 1, param.GetMark()));
      s.point->GetPosition(param);
      EXPECT_EQ(param.GetParam(), 0.25);

      VEXSurface* flat = s.AddFlat(200, 100);
      VEXSurParam place = flat->CreateParam(0.25, 0.5);
      s.point->SetGeometry(flat, nullptr, 1);
      s.point->Set(place, nullptr, nullptr, 0, 1);
      s.point->Set(VEXSurParam(1, bad, 1, 0.5), nullptr, nullptr, 0, 1);
      s.point->SetDelta(bad, 0, 0, 0);
      s.point->GetPosition(place);
      EXPECT_EQ(place.GetU(), 0.25);
      // U = 0.25 on a width of 200 around the origin is -100 + 50 = -50, and V = 0.5 is y = 0.
      ExpectAt(s.point->GetPosition(), {-50, 0, 0}, 1e-9);
    }
}

TEST(TranslatorStateTest, DisplacementsCountAlongItsDirections) {
  TranslatorHand s;
  s.Free({0, 0, 0}, &VEXMathI, &VEXMathI);
  s.point->SetDelta(1, 2, 3, 4);
  // Both directions are X, so the first two displacements add up to 1 + 2 = 3; there is no third
  // or fourth direction for the others to act on.
  ExpectAt(s.point->GetPosition(), {3, 0, 0}, 1e-9);
  s.Free({0, 0, 0});
  s.point->SetDelta(1, 2, 3, 4);
  // With the usual directions the third and fourth displacements count against the first two: 1 -
  // 3 = -2 and 2 - 4 = -2.
  ExpectAt(s.point->GetPosition(), {-2, -2, 0}, 1e-9);
}

TEST(TranslatorStateTest, TheMarkOfAnEndGoesWithTheCurve) {
  TranslatorHand s;
  const auto countFigures = [&s] { return s.hand.View()->GetCore()->GetDrawnItems().size(); };
  s.Free({-100, 0, 0});
  // The count for a free point, to which the figures must return once the curve is taken away.
  const std::size_t free = countFigures();
  s.point->SetGeometry(s.AddArc({{-100, 0, 0}, {100, 0, 0}}), nullptr, 1);
  EXPECT_NE(countFigures(), free);
  s.point->SetGeometry(nullptr, nullptr, 1);
  s.Free({0, 50, 0});
  EXPECT_EQ(countFigures(), free);
}

TEST(TranslatorStateTest, ItsFiguresStandWhereThePartIsSeen) {
  for (const VEXMathTransformation& placement : placements) {
    TranslatorHand s(placement);
    const auto expectText = [&](const char* text, const VEXMathPoint& beside) {
      const VEXMathVector way = placement * beside - placement * VEXMathO;
      int found = 0;
      for (const VEXDrawnItem& item : s.hand.View()->GetCore()->GetDrawnItems())
        if (!item.text.IsEmpty() && std::string(item.text.ConvertToChar()) == text) {
          // The view is centred on the placed origin at pixel (400, 300), one unit per pixel, with
          // y pointing down. The depth is copied from the item so that it does not count, and 40
          // pixels leave room for a text that stands beside its place.
          EXPECT_LT(item.pixels[0].DistanceTo({400 + way.x, 300 - way.y, item.pixels[0].z}), 40);
          ++found;
        }
      EXPECT_EQ(found, 1) << text;
    };
    s.hand.AddCurve({{150, 40, 30}, {180, 40, 30}}, 1);
    s.settings.SetAutoDetectSnapMode(2, 1);
    s.Free({-60, 20, 0});
    s.point->SetState(VEXKyPointTranslator::IsAlwaysRelative, 1, 1);
    s.hand.Move({-60, 20, 0});
    s.hand.Down();
    // An intermediate move, so that the drag is under way before it comes near the corner.
    s.hand.Move({0, 0, 0});
    s.hand.Move({152, 41, 30});
    expectText("Reference", {-60, 20, 0});
    // The point itself stays in its plane, so this text belongs at the corner, at z = 30, while
    // the reference stays where the drag began.
    expectText("Projected from the geometry", {150, 40, 30});
    s.hand.Up();
    s.point->SetState(VEXKyPointTranslator::ShowsReference, 0, 1);
    for (const VEXDrawnItem& item : s.hand.View()->GetCore()->GetDrawnItems())
      EXPECT_TRUE(item.text.IsEmpty()) << item.text.ConvertToChar();
  }
}

TEST(TranslatorStateTest, ATypedWayIsNotBoundToItsDirections) {
  TranslatorHand s;
  s.Free({0, 0, 0}, &VEXMathI, nullptr);
  EXPECT_EQ(s.point->ComputeLocationOnGeometry({2, 1, 0}, 0, 0, 1), 0);
  ExpectAt(s.point->GetPosition(), {2, 1, 0}, 1e-9);
  // With 1 as the last argument the way was taken whole; with 0 only its part along X counts, so x
  // goes from 2 to 4 and y stays 1.
  EXPECT_EQ(s.point->ComputeLocationOnGeometry({2, 1, 0}, 0, 0, 0), 0);
  ExpectAt(s.point->GetPosition(), {4, 1, 0}, 1e-9);
}

TEST(TranslatorStateTest, OnACurveItsReferenceMayStandBeside) {
  TranslatorHand s;
  s.point->SetGeometry(s.AddArc({{-100, 0, 0}, {100, 0, 0}}), nullptr, 1);
  s.point->SetInitialPosition(VEXMathPoint(1, 2, 3));
  VEXMathPoint reference;
  s.point->GetInitialPosition(reference);
  // The reference is kept as given; projected onto the line it would be (1, 0, 0).
  ExpectAt(reference, {1, 2, 3}, 1e-9);
}
