/*
 * Tests the labels that name the role of a curve or surface and let the user switch its
 * continuity. The scene builds a flat sheet with a curve on it and looks straight down, so the
 * pixel of each label can be worked out by hand. Tests find a label by its text, click beside its
 * beginning and then check the label's state, the drawn texts and what the witness was told.
 * Labels also follow global settings, which outlive a single test.
 */
#include <gmock/gmock.h>

#include "Placement.h"
#include "VEXDriver.h"
#include "VEXIGeometricalElement.h"
#include "VEXKyCurveIdentificator.h"
#include "VEXKyModelServices.h"
#include "VEXKySurfaceIdentificator.h"
#include "VEXWitness.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct IdentificatorScene {
  explicit IdentificatorScene(const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    // The row k / 2 steps along X and the column k % 2 along Y, so the four poles span a flat
    // square of 200 by 200 from the part's origin.
    VEXMathGridOfPoints poles(2, 2);
    for (int k = 0; k < 4; ++k)
      poles.SetPoint(k / 2, k % 2, VEXMathPoint(200 * (k / 2), 200 * (k % 2), 0));
    surface = hand.AddSurface(poles);
    auto* geometry = VEXVar<VEXIGeometricalElement>(surface)->GetBody()->GetDomain(1)->GetCell(1)->GetGeometry();
    auto* support = dynamic_cast<VEXSurface*>(geometry);
    VEXSurLimits limits;
    support->GetLimits(limits);
    VEXSurParam from, to;
    // The ratios 0.1 and 0.9 of a length of 200 let the curve run from X 20 to X 180, halfway up
    // at Y 100.
    from.SetParam(0.1, 0.5, limits);
    to.SetParam(0.9, 0.5, limits);
    curve = hand.Add(hand.Factory()->CreatePLine(support, from, to));
    hand.Look(placement * VEXMathDirection(0, 0, -1), placement * VEXMathDirection(0, 1, 0));
    hand.Scale(1);
    hand.Centre({0, 0, 0});
  }
  /// The texts, and where they are: to the right and upwards of the middle of the view.
  std::vector<std::string> Texts() const {
    std::vector<std::string> texts;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts.emplace_back(item.text.ConvertToChar());
    return texts;
  }
  // Gives the first pixel of the first item with this text. A missing text is recorded as a
  // failure, but the test goes on with a default point.
  VEXMathPoint2D PlaceOf(const char* text) const {
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing && item.text == text)
        return {item.pixels[0].x, item.pixels[0].y};
    ADD_FAILURE() << text << " isn't there";
    return {};
  }
  void Click(const char* text) {
    const VEXMathPoint2D place = PlaceOf(text);
    hand.Click({place.x + 3, place.y});
  }
  // Each comparison adds 0 or 1: an entry counts if it begins with the label's class and ends with
  // the name of this notification.
  int Told(VEXNotification* event) {
    int count = 0;
    for (const std::string& each : ear.Heard())
      count += each.starts_with("VEXKyIdentificator") && each.ends_with(event->IsA());
    return count;
  }
  VEXDriver hand;
  VEXWitness ear;
  VEXISpecObject_var surface, curve;
};

} // namespace

TEST(IdentificatorTest, ALoftProfileIsPlainOrDominant) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    IdentificatorScene scene(placement);
    VEXKyCurveIdentificator label(&scene.ear, scene.curve, VEXKyProfileForLoft);
    EXPECT_THAT(scene.Texts(), ElementsAre("Profile", "Point"));
    // 0.3 of the length 160 is 48, so the place is X 68 and Y 100. The view's middle is pixel
    // (400, 300) and pixel rows count downwards, which gives (468, 200).
    EXPECT_LT(scene.PlaceOf("Profile").DistanceTo({400 + 20 + 48, 200}), 30) << "at 0.3 of the curve";
    scene.Click("Profile");
    EXPECT_EQ(scene.Told(label.GetDominanceModifNotif()), 1);
    EXPECT_FALSE(label.IsDominant()) << "the command decides";
    label.SetAsDominant(1);
    EXPECT_THAT(scene.Texts(), ElementsAre("Dominant profile", "Point"));
  }
}

TEST(IdentificatorTest, ACurveOnASurfaceHasAContinuity) {
  IdentificatorScene scene;
  VEXKyCurveIdentificator label(&scene.ear, scene.curve, VEXKySpineForFillet);
  label.SetContinuity(2);
  EXPECT_EQ(label.GetContinuity(), 2);
  // A click goes one step on, and from 2 it wraps round to 0. The count of 1 below shows that the
  // click was told and the earlier SetContinuity was not.
  scene.Click("Curvature");
  EXPECT_EQ(label.GetContinuity(), 0);
  EXPECT_EQ(scene.Told(label.GetContinuityModifNotif()), 1);
  label.ImposePointContinuity(1);
  label.SetContinuity(2);
  EXPECT_EQ(label.GetContinuity(), 0);
  label.ImposePointContinuity(0);
  label.SetContinuity(1);
  EXPECT_THAT(scene.Texts(), ElementsAre("Spine", "Tangent"));

  // These settings are shared by the whole process, so the test has to leave them switched on for
  // those that come after it.
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetContinuityShowMode(0, 1);
  EXPECT_THAT(scene.Texts(), ElementsAre("Spine"));
  settings->SetContinuityShowMode(1, 1);
  EXPECT_THAT(scene.Texts(), ElementsAre("Spine", "Tangent"));
  // Here the changes are made with 0 as the second argument, between InitEvt and FlushEvt, and the
  // label must have followed by the end of the batch.
  const auto showInBatch = [settings](int on) {
    settings->InitEvt();
    settings->SetContinuityShowMode(on, 0);
    settings->SetOrderShowMode(on, 0);
    settings->FlushEvt();
  };
  showInBatch(0);
  EXPECT_THAT(scene.Texts(), ElementsAre("Spine"));
  showInBatch(1);
  EXPECT_THAT(scene.Texts(), ElementsAre("Spine", "Tangent"));
  label.CleanDependencies();
  // A cleaned label must not come back when the setting it used to follow changes.
  settings->SetContinuityShowMode(1, 1);
  EXPECT_THAT(scene.Texts(), IsEmpty());
}

TEST(IdentificatorTest, APointContinuityMayBeImposedBeforeThereIsAny) {
  IdentificatorScene scene;
  VEXKyIdentificator label(&scene.ear, scene.curve, 3);
  // Imposed before continuity is allowed at all, the restriction still has to hold: the first
  // click leaves 0, and only after it is lifted does a click lead to 1.
  label.ImposePointContinuity(1);
  label.SetContinuityAuthorizationMode(1);
  scene.Click("Point");
  EXPECT_EQ(label.GetContinuity(), 0);
  label.ImposePointContinuity(0);
  scene.Click("Point");
  EXPECT_EQ(label.GetContinuity(), 1);
}

TEST(IdentificatorTest, WithoutOneThereIsNothingToChoose) {
  IdentificatorScene scene;
  const VEXISpecObject_var free = scene.hand.AddCurve({{0, 0, 0}, {100, 0, 0}});
  // The first curve lies on the surface but has a role without continuity; the second has no
  // surface under it. Either way -1 stands for none, and only the role is written.
  for (const auto& [feature, role] : {std::pair(scene.curve, VEXKyRefProfilesForSweep), {free, VEXKyGuideForSweep}}) {
    VEXKyCurveIdentificator label(&scene.ear, feature, role);
    label.SetContinuity(1);
    EXPECT_EQ(label.GetContinuity(), -1);
    EXPECT_EQ(scene.Texts().size(), 1u);
  }
}

TEST(IdentificatorTest, ASurfaceIsLabelledAtItsMiddle) {
  IdentificatorScene scene(ShownTurned());
  VEXKySurfaceIdentificator label(&scene.ear, scene.surface, VEXKySecondSupportForFillet);
  EXPECT_THAT(scene.Texts(), ElementsAre("Support 2"));
  // The sheet's middle is (100, 100) in the part, seen at pixel (500, 200).
  EXPECT_LT(scene.PlaceOf("Support 2").DistanceTo({500, 200}), 30);
  // A curve where a surface is expected leaves the label at the part's origin, the middle of the
  // view.
  VEXKySurfaceIdentificator misplaced(&scene.ear, scene.curve, VEXKyFirstSupportForFillet);
  EXPECT_LT(scene.PlaceOf("Support 1").DistanceTo({400, 300}), 30);
}

TEST(IdentificatorTest, TheFeatureIsHiddenForATimeOrForGood) {
  IdentificatorScene scene;
  VEXKyIdentificator label(&scene.ear, scene.surface, 3);
  const auto isSeen = [&] {
    for (const VEXDrawnItem& item : scene.hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Faces)
        return true;
    return false;
  };
  // With 1 as the second argument the hiding is temporary and the reset takes it back; with 0,
  // further down, it outlasts the reset.
  label.SetElementShowMode(0, 1);
  EXPECT_FALSE(isSeen());
  label.ResetTemporaryProperties();
  EXPECT_TRUE(isSeen());
  label.SetElementShowMode(0, 0);
  label.ResetTemporaryProperties();
  EXPECT_FALSE(isSeen());
  label.AddToHSO();
  EXPECT_EQ(scene.hand.Editor()->GetHSO()->GetSize(), 1);
}

TEST(IdentificatorTest, ItsMenuTellsWhichItemWasSwitched) {
  IdentificatorScene scene;
  VEXKyIdentificator label(&scene.ear, scene.curve, 2);
  const VEXUnicodeString items[] = {"Break", "Keep"};
  label.SetIdentificator(nullptr, nullptr, 0, items, 2);
  label.SetIdTagPosition({-100, 50, 0}, VEXMathDirection(1, 0, 0)); // away from the continuity
  // Starts at -1, which is no item, so a notification that never comes can't pass for one. Items
  // count from 0, which makes "Keep" 1.
  int told = -1;
  scene.ear.Then([&](VEXCommand*, VEXNotification* notification) {
    if (const auto* chosen = dynamic_cast<VEXKyImageContextNotif*>(notification))
      told = chosen->GetValue();
  });
  const VEXMathPoint2D place = scene.PlaceOf("Break");
  scene.hand.RightClick({place.x + 3, place.y});
  scene.hand.Choose("Keep");
  EXPECT_EQ(told, 1);
}
