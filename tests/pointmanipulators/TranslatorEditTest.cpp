/*
 * Drives the point's edit panel the way a user would and checks where the point lands.
 * Editing::Edit right-clicks the point and picks the first menu item, which opens the panel; the
 * tests then push its check boxes, type into its spinners and read the position back. Geometry is
 * set before Edit, because a panel is made for the kind of support the point has at that moment. A
 * typed value is a coordinate, a parameter or a length, absolute or counted from a reference that
 * PushResetRelative moves to the current place.
 */
#include "Translator.h"
#include "VEXKyTopologyServices.h"
#include "VEXPqxSettings.h"
#include "VEXViewer.h"

using Events = std::vector<std::string>;

namespace {

struct Editing : TranslatorHand {
  using TranslatorHand::TranslatorHand;
  // The settings outlive a test: without this reset the centimetres chosen in one test would
  // change what the next one types.
  ~Editing() { VEXPqxSettings::Reset(); }
  void Edit() {
    hand.RightClick(point->GetPosition());
    hand.Choose("PointTranslatorItem0");
    // Drops what the click and the menu caused, so that the next Heard() holds only what the panel
    // itself sends.
    Heard();
  }
  /// The reference is the only figure with one.
  long CountTexts() const {
    const auto& items = hand.View()->GetCore()->GetDrawnItems();
    return std::count_if(items.begin(), items.end(), [](const VEXDrawnItem& item) { return !item.text.IsEmpty(); });
  }
};

} // namespace

TEST(TranslatorEditTest, CoordinatesAreTypedInTheUsersUnitAndTheOthersStay) {
  for (const VEXMathTransformation& placement : placements) {
    Editing s(placement);
    // Thirds and sevenths have no short decimal form. If an untouched coordinate went through the
    // text of its spinner, its last bits would change and the exact comparisons below would fail.
    const VEXMathPoint at(1.0 / 3, 20.123456789012345, -1.0 / 7);
    s.Free(at);
    s.Edit();
    // The unit changes while the panel is already open, so the spinners must follow it: the 4
    // typed next is 4 cm, which puts x at 40.
    VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
    s.hand.Type("SpinnerX", "4");
    EXPECT_EQ(s.Heard(), (Events{begins, moves, ends}));
    ExpectAt(s.point->GetPosition(), {40, at.y, at.z}, 1e-9);
    EXPECT_EQ(s.point->GetPosition().y, at.y) << "to the last bit";
    EXPECT_EQ(s.point->GetPosition().z, at.z);

    s.hand.Push("CheckRelativeMode");
    s.hand.Type("SpinnerRelativeU", "1");
    // The reference is still where the panel was opened, so 1 cm leads to at.x + 10 and not to 40
    // + 10.
    EXPECT_NEAR(s.point->GetPosition().x, at.x + 10, 1e-9);
    EXPECT_EQ(s.point->GetPosition().y, at.y);
    s.hand.Push("PushResetRelative");
    s.hand.Type("SpinnerRelativeV", "-1");
    EXPECT_NEAR(s.point->GetPosition().y, at.y - 10, 1e-9);
    s.hand.OK("PointTranslatorDialog");
    EXPECT_THROW(s.hand.Type("SpinnerX", "4"), std::runtime_error);
  }
}

TEST(TranslatorEditTest, TheReferenceIsShownOnlyWhereThePanelIs) {
  Editing s;
  s.Free({0, 0, 0});
  VEXString suffix("OfTest");
  auto* other = new VEXKyPointTranslator(&s.ear, suffix, VEXSymbolType(5), 1, 0);
  other->Set(VEXMathPoint(100, 0, 0), &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
  s.Edit();
  s.hand.Push("CheckRelativeMode");
  EXPECT_EQ(s.CountTexts(), 1);
  // The panel goes over to the other point, and the reference goes with it: there is still one
  // text, not two.
  s.hand.Move({100, 0, 0});
  EXPECT_EQ(s.CountTexts(), 1);
  s.hand.OK("PointTranslatorDialog");
  EXPECT_EQ(s.CountTexts(), 0);
  s.hand.Drag({100, 0, 0}, {120, 0, 0});
  EXPECT_EQ(s.CountTexts(), 0);
}

TEST(TranslatorEditTest, AlongAWireARatioIsTyped) {
  Editing s;
  VEXEdge* edge = nullptr;
  VEXCurve* line = s.AddArc({{-100, 0, 0}, {100, 0, 0}});
  s.point->SetGeometry(CreateEdgeFromCurve(s.hand.Factory(), line, edge), nullptr, 1);
  s.Edit();
  // Ratios run from 0 to 1 over the 200 of the line: -100 + 0.25 * 200 = -50.
  s.hand.Type("SpinnerX", "0.25");
  ExpectAt(s.point->GetPosition(), {-50, 0, 0}, 1e-6);
  s.hand.Push("CheckRelativeMode");
  // Typing an absolute value left the reference at the start of the wire, so 0 + 0.5 gives the
  // middle. Counted from the current 0.25 it would be 0.75, at x = 50.
  s.hand.Type("SpinnerRelativeU", "0.5");
  ExpectAt(s.point->GetPosition(), {0, 0, 0}, 1e-6);
}

TEST(TranslatorEditTest, OnACurveAPartOfItOrALengthIsTyped) {
  Editing s;
  s.point->SetGeometry(s.AddArc({{-100, 0, 0}, {100, 0, 0}}), nullptr, 1);
  s.Edit();
  s.hand.Type("SpinnerX", "0.25");
  ExpectAt(s.point->GetPosition(), {-50, 0, 0}, 1e-6);
  s.hand.Push("CheckRelativeMode");
  s.hand.Push("CheckLengthOnGeomMode");
  // Now a length from the reference, which is still the start of the line: -100 + 30 = -70.
  s.hand.Type("SpinnerRelativeU", "30");
  ExpectAt(s.point->GetPosition(), {-70, 0, 0}, 1e-3);
  s.hand.Type("SpinnerStep", "7");
  // Starts at 0 so that a 7 can only come from the repository.
  double kept = 0;
  VEXSettingRepository::GetRepository("VEXKyPointTranslatorOfTest")->ReadSetting("Step", &kept);
  EXPECT_EQ(kept, 7);
  double back = 1;
  s.hand.Type("SpinnerStep", "1");
  VEXSettingRepository::GetRepository("VEXKyPointTranslatorOfTest")->ReadSetting("Step", &back);
  EXPECT_EQ(back, 1);
}

TEST(TranslatorEditTest, WhatLiesBeyondAnEndLeadsToIt) {
  VEXEdge* edge = nullptr;
  for (const int kind : {0, 1, 2})
    for (const bool isLength : {false, true}) {
      Editing s;
      VEXCurve* line = s.AddArc({{-100, 0, 0}, {100, 0, 0}});
      VEXGeometry* const supports[] = {line, CreateEdgeFromCurve(s.hand.Factory(), line, edge), s.AddFlat(200, 100)};
      if (kind == 1 && isLength)
        continue; // along a wire only its ratio is typed
      s.point->SetGeometry(supports[kind], nullptr, 1);
      s.point->Set({0, 0, 0}, nullptr, nullptr, nullptr, nullptr, 1);
      s.Edit();
      s.hand.Push("CheckRelativeMode");
      if (isLength)
        s.hand.Push("CheckLengthOnGeomMode");
      // Puts the reference in the middle, so that half of the support lies on either side: 0.5 as
      // a parameter, 100 as a length.
      s.hand.Push("PushResetRelative");
      for (const double sense : {1, -1}) {
        // Both values overshoot. 0.5 + 0.8 = 1.3 is cut to 1, so the spinner must fall back to
        // 0.5; likewise 160 becomes 100. The second round counts from the unmoved reference again,
        // and so reaches the opposite end.
        s.hand.Type("SpinnerRelativeU", std::to_string(sense * (isLength ? 160 : 0.8)).c_str());
        ExpectAt(s.point->GetPosition(), {100 * sense, 0, 0});
        EXPECT_NEAR(s.hand.Widget<VEXKyDlgSpinner>("SpinnerRelativeU")->GetValue(), sense * (isLength ? 100 : 0.5),
                    1e-6);
      }
    }
}

TEST(TranslatorEditTest, ANewApplicationHasTheUsualStep) {
  const auto open = [](Editing& s) {
    s.point->SetGeometry(s.AddArc({{-100, 0, 0}, {100, 0, 0}}), nullptr, 1);
    s.Edit();
    s.hand.Push("CheckRelativeMode");
    // Without lengths the spinner would show the parametric step, which is a different value.
    s.hand.Push("CheckLengthOnGeomMode");
    return s.hand.Widget<VEXDlgSpinner>("SpinnerStep");
  };
  {
    // This session has its own scope because it must be gone before the next one is built.
    Editing former;
    open(former);
    former.hand.Type("SpinnerStep", "7");
  }
  Editing s;
  EXPECT_EQ(open(s)->GetValue(), 1);
}

TEST(TranslatorEditTest, OnASurfaceOneParameterIsTypedAndTheOtherStays) {
  Editing s;
  VEXSurface* flat = s.AddFlat(200, 100);
  s.point->SetGeometry(flat, nullptr, 1);
  const double v = 1.0 / 3;
  s.point->Set(flat->CreateParam(0.5, v), nullptr, nullptr, 0, 1);
  s.Edit();
  s.hand.Type("SpinnerX", "0.75");
  VEXSurParam param;
  s.point->GetPosition(param);
  EXPECT_NEAR(param.GetU(), 0.75, 1e-12);
  // Compared exactly: the parameter that was not typed must not be computed anew from the
  // position.
  EXPECT_EQ(param.GetV(), v);
  s.hand.Type("SpinnerX", "1.5"); // beyond the border: onto it
  s.point->GetPosition(param);
  EXPECT_EQ(param.GetU(), 1);
  s.hand.Push("CheckRelativeMode");
  s.hand.Push("CheckLengthOnGeomMode");
  s.hand.Push("PushResetRelative");
  // The reference was reset on the border, at U = 1. The flat is 200 wide, so -50 is a quarter of
  // it and leads back to 0.75.
  s.hand.Type("SpinnerRelativeU", "-50");
  s.point->GetPosition(param);
  EXPECT_NEAR(param.GetU(), 0.75, 1e-6);
}

TEST(TranslatorEditTest, ALengthCountsFromAReferenceThatWasJustReset) {
  Editing s;
  VEXMathGridOfPoints poles(2, 2); // narrow at its upper border, where the point stands
  // The corners are (-100, -50), (-50, 50), (100, -50) and (50, 50): the sheet is 200 wide at the
  // bottom and 100 at the top.
  for (int k = 0; k < 4; ++k)
    poles.SetPoint(k / 2, k % 2, VEXMathPoint((k / 2 ? 1 : -1) * (k % 2 ? 50 : 100), k % 2 ? 50 : -50, 0));
  VEXSurface* sheet = s.hand.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr);
  s.point->SetGeometry(sheet, nullptr, 1);
  s.point->Set(sheet->CreateParam(0.5, 1), nullptr, nullptr, 0, 1);
  s.Edit();
  s.hand.Push("CheckRelativeMode");
  s.hand.Push("CheckLengthOnGeomMode");
  s.hand.Push("PushResetRelative");
  // At the upper border 30 is 0.3 of the width, so U goes from 0.5 to 0.8 and x to 30. Measured at
  // the lower border it would be 0.15 of the width, and x only 15. The length must therefore be
  // taken where the reference now stands.
  s.hand.Type("SpinnerRelativeU", "30");
  ExpectAt(s.point->GetPosition(), {30, 50, 0});
}

TEST(TranslatorEditTest, OnePanelFollowsTheMouseFromPointToPoint) {
  Editing s;
  s.Free({0, 0, 0});
  VEXString suffix("OfTest");
  auto* other = new VEXKyPointTranslator(&s.ear, suffix, VEXSymbolType(5), 1, 0);
  other->Set(VEXMathPoint(100, 0, 0), &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
  s.Edit();
  s.hand.Move({100, 0, 0});
  // No second Edit is needed: moving onto the other point is enough to make the panel write to
  // that one, and the first point must stay where it is.
  s.hand.Type("SpinnerX", "120");
  ExpectAt(other->GetPosition(), {120, 0, 0}, 1e-9);
  ExpectAt(s.point->GetPosition(), {0, 0, 0}, 1e-9);
  other->SetGeometry(s.AddArc({{-100, 0, 0}, {100, 0, 0}}), nullptr, 1);
  EXPECT_THROW(s.hand.Type("SpinnerX", "4"), std::runtime_error) << "it was made for a free point";
}

namespace {

/// The panel is open for the point in the middle of a line; another point stands 100 above it.
struct TwoPoints : Editing {
  TwoPoints() {
    VEXString suffix("OfTest");
    other = new VEXKyPointTranslator(&ear, suffix, VEXSymbolType(5), 1, 0);
    // The lines differ in length so that a step tells whose parameter it uses: 0.1 is 20 on this
    // one and 40 on the other. Both points have to be placed before Edit, which clicks where the
    // point stands.
    PutOnLine(*point, 0, 200);
    PutOnLine(*other, 100, 400);
    Edit();
  }
  void PutOnLine(VEXKyPointTranslator& on, double y, double length) {
    on.SetGeometry(AddArc({{-length / 2, y, 0}, {length / 2, y, 0}}), nullptr, 1);
    on.Set({0, y, 0}, nullptr, nullptr, nullptr, nullptr, 1);
  }
  // The title of this frame names the mode the panel is in, so the tests read the mode from it.
  std::string GetTitle() { return hand.Widget("FramePosition")->GetTitle().ConvertToChar(); }
  VEXKyPointTranslator* other;
};

const std::string absolute = "Parameters", relative = "Parameters from the reference",
                  byLength = "Distance from the reference";

} // namespace

TEST(TranslatorEditTest, WhatIsCheckedInThePanelHoldsForEachPointThatItComesTo) {
  TwoPoints s;
  s.hand.Push("CheckRelativeMode");
  s.hand.Push("CheckLengthOnGeomMode");
  s.hand.Type("SpinnerStep", "7");
  // With Shift, a click 24 beside a point moves it one step that way. The step of 7 was typed for
  // the first point and must hold for this one too.
  s.hand.Click({24, 100, 0}, VEXShift);
  ExpectAt(s.other->GetPosition(), {7, 100, 0}, 1e-3);
  EXPECT_EQ(s.GetTitle(), byLength);
  s.hand.Push("CheckLengthOnGeomMode");
  s.hand.Click({24, 0, 0}, VEXShift);
  // Lengths were switched off while the panel was at the other point. Here the step is parametric
  // again: 0.1 of 200 is 20.
  ExpectAt(s.point->GetPosition(), {20, 0, 0}, 1e-3);
}

TEST(TranslatorEditTest, WhatAPointForcesOnThePanelEndsWithIt) {
  const struct {
    int state;
    const char* title;
  } forced[] = {
      {VEXKyPointTranslator::IsAlwaysRelative, "Parameters from the reference"},
      {VEXKyPointTranslator::IsAlwaysRelative | VEXKyPointTranslator::AlwaysHasLengths, "Distance from the reference"}};
  for (const auto& [state, title] : forced) {
    TwoPoints s;
    s.other->SetState(state, 1, 1);
    s.hand.Move({0, 100, 0});
    EXPECT_EQ(s.GetTitle(), title);
    // Nobody checked anything, so back at the first point both the mode and the step must be the
    // plain ones.
    s.hand.Move({0, 0, 0});
    EXPECT_EQ(s.GetTitle(), absolute);
    s.hand.Click({24, 0, 0}, VEXShift);
    ExpectAt(s.point->GetPosition(), {20, 0, 0}, 1e-3);
  }
  TwoPoints s; // with four directions it has no reference
  s.other->SetGeometry(nullptr, nullptr, 1);
  const VEXMathDirection ways[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 0}};
  s.other->Set({0, 100, 0}, &ways[0], &ways[1], &ways[2], &ways[3], 1);
  s.hand.Push("CheckRelativeMode");
  s.hand.Move({0, 100, 0});
  EXPECT_EQ(s.GetTitle(), "Coordinates");
  // The point without a reference could not show the relative mode, but the user's check mark must
  // survive the visit.
  s.hand.Move({0, 0, 0});
  EXPECT_EQ(s.GetTitle(), relative);
}

TEST(TranslatorEditTest, AStepIsWhatThePanelSays) {
  for (const bool isForced : {false, true}) {
    TwoPoints s;
    if (isForced)
      s.point->SetState(VEXKyPointTranslator::AlwaysHasLengths, 1, 1);
    // The state was set after the panel had opened; going to the other point and back lets the
    // panel take it up.
    s.hand.Move({0, 100, 0});
    s.hand.Move({0, 0, 0});
    s.hand.Push("CheckRelativeMode");
    if (!isForced)
      s.hand.Push("CheckLengthOnGeomMode");
    s.hand.Type("SpinnerStep", "7");
    s.hand.Push("CheckRelativeMode"); // its parameter is shown
    EXPECT_EQ(s.hand.Widget("FrameMicro")->GetTitle(), isForced ? "Step" : "Parametric step");
    EXPECT_NEAR(s.hand.Widget<VEXDlgSpinner>("SpinnerStep")->GetValue(), isForced ? 7 : 0.1, 1e-9);
    s.hand.Click({24, 0, 0}, VEXShift);
    ExpectAt(s.point->GetPosition(), {isForced ? 7. : 20., 0, 0}, 1e-3);
    // The absolute spinner goes by its own 0.1 of the parameter, whatever the step is: 7 - 20 =
    // -13, and 20 - 20 = 0.
    s.hand.Arrow("SpinnerX", -1);
    ExpectAt(s.point->GetPosition(), {isForced ? -13. : 0., 0, 0}, 1e-3);
  }
}

TEST(TranslatorEditTest, OpenedAgainThePanelIsAsItWas) {
  TwoPoints s;
  s.hand.Push("CheckRelativeMode");
  s.hand.Push("CheckLengthOnGeomMode");
  // Opens the panel a second time without touching its check boxes.
  s.Edit();
  EXPECT_EQ(s.GetTitle(), byLength);
  EXPECT_EQ(s.CountTexts(), 1);
}

TEST(TranslatorEditTest, ThePanelOfTheAttenuationMultipliesAndDivides) {
  PointHand s;
  // The attenuation starts at 0.05 and the buttons work by a factor of 10: 0.05 becomes 0.5, then
  // 5 is capped at 1, and dividing gives 0.1 rather than the earlier 0.5.
  auto* panel = new VEXKyPointTranslatorDialog(nullptr, &s.ear, 1, 0.1, 1000, 0.05, OnlyAttenuation, 0);
  s.hand.Push("ButtonMultiply");
  EXPECT_NEAR(panel->GetAttenuation(), 0.5, 1e-12);
  s.hand.Push("ButtonMultiply");
  EXPECT_EQ(panel->GetAttenuation(), 1);
  s.hand.Push("ButtonDivide");
  EXPECT_NEAR(panel->GetAttenuation(), 0.1, 1e-12);
  EXPECT_EQ(s.Heard(), Events(3, "VEXKyStepModifiedNotification"));
  s.hand.Close();
  EXPECT_THAT(s.ear.Heard(), testing::Contains(testing::EndsWith("VEXDlgDiaOKNotification")));
}
