/*
 * Checks what a component of a command hears from the settings, the compass, the view and the
 * features it follows. A small subclass turns each of the overridden calls into a line of text; a
 * test sets a reaction, empties the record, causes a change and compares the lines. The settings
 * are one global object that the fixture only refers to, so tests first bring a setting to a known
 * value.
 */
#include "LifeCycleObject.h"
#include "Placement.h"
#include "VEXDriver.h"
#include "VEXFrmEditor.h"
#include "VEXIGeometricalElement.h"
#include "VEXKyBaseComponent.h"
#include "VEXNurbsCurve.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

namespace {

// Records calls instead of acting on them; the number in a line is the event or change the base
// class has set by the time of the call.
struct Component : VEXKyBaseComponent {
  explicit Component(VEXCommand* father) : VEXKyBaseComponent(father, "Component", 0) {}
  void ManageDashboard(unsigned char now) override {
    heard.push_back(now ? "now" : "event " + std::to_string(_DashboardEvent));
  }
  void ManageCompass() override { heard.push_back("compass " + std::to_string(_CompassEvent)); }
  void ManageViewer() override { heard.push_back("viewer"); }
  void ManageSpecModification(const VEXISpecObject_var& spec, int what) override {
    heard.push_back("feature " + std::to_string(what));
    told = spec;
  }
  // Hands out the record and empties it, so each call covers only what came since the last one.
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
  VEXISpecObject_var told;
};

using Events = std::vector<std::string>;

// The driver is built before the component, which looks for an editor and a view;
// ComponentAloneTest shows what happens without them.
struct BaseComponent : testing::Test {
  VEXDriver hand;
  VEXWitness ear;
  Component component{&ear};
  VEXKyGlobalUserSettings& settings = *VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
};

} // namespace

TEST_F(BaseComponent, ItHearsOfTheSettingsThatItFollows) {
  // Pairs the mask bit that asks for a setting with the event that reports its change. The two
  // numberings are unrelated.
  struct {
    const char* what;
    int mask;
    void (VEXKyGlobalUserSettings::*set)(int, int);
    std::string event;
  } const cases[] = {
      {"control points", 0x10, &VEXKyGlobalUserSettings::SetControlPointShowMode, "event 32768"},
      {"continuity", 0x20, &VEXKyGlobalUserSettings::SetContinuityShowMode, "event 131072"},
      {"coupling points", 0x40, &VEXKyGlobalUserSettings::SetCouplingPointShowMode, "event 524288"},
      {"tension", 0x80, &VEXKyGlobalUserSettings::SetTensionShowMode, "event 65536"},
      {"curvature", 0x100, &VEXKyGlobalUserSettings::SetCurvatureShowMode, "event 262144"},
      {"order", 0x200, &VEXKyGlobalUserSettings::SetOrderShowMode, "event 1048576"},
      {"attenuation", 0x800, &VEXKyGlobalUserSettings::SetAttenuateSpeed, "event 16384"},
      {"snap at start", 0x80000, &VEXKyGlobalUserSettings::SetManipLaunchSnapMode, "event 1073741824"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    component.SetDashboardReaction(c.mask);
    // Setting a reaction calls the component once straight away, before any setting changes.
    EXPECT_EQ(component.Heard(), Events{"now"});
    // The value left by earlier tests is unknown. Going to 0 and then to 1 makes sure that at
    // least the second call is a change, which is why only the last line heard is compared.
    std::invoke(c.set, settings, 0, 1);
    std::invoke(c.set, settings, 1, 1);
    const Events heard = component.Heard();
    ASSERT_FALSE(heard.empty());
    EXPECT_EQ(heard.back(), c.event);
    // The kinds 0x10 to 0x200 have a second bit 16 places higher, for instance 0x10 and 0x100000.
    if (c.mask <= 0x200) {
      component.SetDashboardReaction(c.mask | c.mask << 16); // the kind counts, but is not followed
      component.Heard();
      // The setting is 1 from above, so this is a real change and the silence means something.
      std::invoke(c.set, settings, 0, 1);
      EXPECT_EQ(component.Heard(), Events{});
    }
    // Mask 1 stands for none of the settings in the table.
    component.SetDashboardReaction(1);
    component.Heard();
    std::invoke(c.set, settings, 0, 1);
    std::invoke(c.set, settings, 1, 1);
    EXPECT_EQ(component.Heard(), Events{});
  }
}

TEST_F(BaseComponent, ABatchOfSettingsIsToldOnce) {
  // With 0 as second argument the changes are held back until FlushEvt.
  const auto changeTwo = [&](int value) {
    settings.InitEvt();
    settings.SetControlPointShowMode(value, 0);
    settings.SetOrderShowMode(value, 0);
    settings.FlushEvt();
  };
  // Done before the reaction is set, so that changeTwo(1) really changes both values.
  changeTwo(0);
  component.SetDashboardReaction(0x10);
  component.Heard();
  changeTwo(1);
  // One call carries both events together, 0x8000 + 0x100000 = 0x108000, although only the control
  // points are followed.
  EXPECT_EQ(component.Heard(), Events{"event " + std::to_string(0x108000)});

  // The owner now says what is shown: only the other settings are followed.
  component.RemoveDashboardReaction(0x20);
  // Removing a reaction leaves the mask 0x10 as it was and only marks it as removed; that mark
  // alone stops the control points from being heard.
  int mask = 0;
  unsigned char removed = 0;
  component.GetDashboardReaction(mask);
  component.IsDashboardReactionRemoved(removed);
  EXPECT_EQ(mask, 0x10);
  EXPECT_EQ(removed, 1);
  changeTwo(0);
  settings.SetControlPointShowMode(1, 1);
  EXPECT_EQ(component.Heard(), Events{});
}

TEST_F(BaseComponent, DisabledOrHiddenItFollowsNoSettings) {
  component.SetDashboardReaction(0x20);
  // Empties the record first, then changes the setting for certain, so the answer doesn't depend
  // on its old value.
  const auto hears = [&] {
    component.Heard();
    settings.SetContinuityShowMode(0, 1);
    settings.SetContinuityShowMode(1, 1);
    return !component.Heard().empty();
  };
  EXPECT_TRUE(hears());
  component.Disable(nullptr, nullptr);
  EXPECT_FALSE(hears() || component.IsEnabled());
  component.Enable(nullptr, nullptr);
  EXPECT_TRUE(hears());
  // Hiding the component stops it from following, and showing only its manipulators is enough to
  // start it again.
  component.SetShowMode(0);
  EXPECT_FALSE(hears());
  component.SetManipulatorsShowMode(1);
  EXPECT_TRUE(hears());
}

TEST_F(BaseComponent, ItsKindsAreShownOneByOne) {
  // The 9 is neither shown nor hidden, so it reveals a call that leaves the value alone.
  unsigned char mode = 9;
  // The mask 0x30 holds 0x10 and 0x20, but only 0x20 is switched off.
  component.SetShowMode(0, 0x30, 0, 0); // the first of the two: continuity
  component.GetShowMode(0x20, mode);
  EXPECT_EQ(mode, 0);
  component.GetShowMode(0x10, mode);
  EXPECT_EQ(mode, 1);
  mode = 9;
  // Bit 1 is no kind that can be shown, so nothing is stored and the mode stays 9.
  component.SetShowMode(0, 1, 0, 0);
  component.GetShowMode(1, mode);
  EXPECT_EQ(mode, 9);

  Component other(&ear);
  other.SetDashboardReaction(0x30);
  // Taking over the modes of another component works only once the own reaction is removed, as the
  // second attempt shows.
  other.ManageShowMode(&component);
  other.GetShowMode(0x20, mode);
  EXPECT_EQ(mode, 1) << "it follows the settings, not another one";
  other.RemoveDashboardReaction(0x30);
  other.ManageShowMode(&component);
  other.GetShowMode(0x20, mode);
  EXPECT_EQ(mode, 0);

  unsigned char visible = 9;
  // Without a reaction to the settings the call fails, yet it still writes 0.
  EXPECT_EQ(component.GetVisibilityStatus(visible), E_FAIL);
  EXPECT_EQ(visible, 0);
  // 0x210 is 0x200 with 0x10, order and control points. One of them being shown is enough to count
  // as visible.
  component.SetDashboardReaction(0x210);
  settings.SetControlPointShowMode(0, 1);
  settings.SetOrderShowMode(0, 1);
  EXPECT_EQ(component.GetVisibilityStatus(visible), S_OK);
  EXPECT_EQ(visible, 0);
  settings.SetOrderShowMode(1, 1);
  component.GetVisibilityStatus(visible);
  EXPECT_EQ(visible, 1);
}

TEST_F(BaseComponent, ItFollowsEitherTheCompassOrTheView) {
  component.SetCompassReaction(8);
  EXPECT_EQ(component.Heard(), Events{"compass 0"});
  const VEXMathPlane plane({1, 2, 3}, VEXMathDirection(0, 1, 0), VEXMathDirection(0, 0, 1));
  component.SetCompassPlane(plane);
  // The event was 0 when the reaction was set and is 8 once the plane changes. Changing the state
  // of the compass isn't told.
  EXPECT_EQ(component.Heard().front(), "compass 8");
  VEXMathPlane read;
  component.GetCompassPlane(read);
  ExpectNear(read.EvalPoint(1, 2), plane.EvalPoint(1, 2));
  component.SetCompassState(1);
  EXPECT_EQ(component.Heard(), Events{});

  // Following the view replaces following the compass, so the next plane goes unheard.
  component.SetViewerReaction(1);
  component.Heard();
  component.SetCompassPlane(VEXMathPlane());
  EXPECT_EQ(component.Heard(), Events{});
  // Looks along Y with Z upwards. The screen's first direction is then up, and its second points
  // left, along -X.
  hand.Look({0, 1, 0}, {0, 0, 1});
  EXPECT_FALSE(component.Heard().empty());
  VEXMathPlane screen;
  component.GetScreenPlane(screen);
  EXPECT_LT((screen.GetFirstDirection() - VEXMathVector(0, 0, 1)).Norm(), 1e-6);
  EXPECT_LT((screen.GetSecondDirection() - VEXMathVector(-1, 0, 0)).Norm(), 1e-6);
}

TEST_F(BaseComponent, AViewThatHasClosedIsForgotten) {
  hand.OpenView();
  component.SetViewerReaction(1);
  hand.CloseView();
  component.Heard();
  // An odd origin shows that the plane is left untouched when the followed view is gone.
  VEXMathPlane screen({7, 7, 7}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0));
  component.GetScreenPlane(screen);
  ExpectNear(screen.GetOrigin(), {7, 7, 7});
  hand.Look({0, 1, 0}, {0, 0, 1});
  EXPECT_EQ(component.Heard(), Events{});

  // Another view became current: the old one is followed no more.
  component.SetViewerReaction(1);
  VEX3DViewpoint* old = hand.View()->GetMain3DViewpoint();
  hand.OpenView();
  // Has to let go of the viewpoint followed before, not of the one that is current now; otherwise
  // the zoom below would be heard.
  component.SetViewerReaction(0);
  component.Heard();
  old->SetZoom(3);
  EXPECT_EQ(component.Heard(), Events{});
}

// The change is 1 for new geometry and 4 for a removal, matching the bits asked for with 1 | 4.
TEST_F(BaseComponent, EachFeatureIsToldApartAlsoWhenOthersHaveLeft) {
  VEXISpecObject_var features[3];
  VEXNurbsCurve* curves[3];
  const auto change = [&](int i) {
    curves[i]->SetOneControlPoint(1, VEXMathPoint(0, 10 * i, 5));
    VEXIGeometricalElement_var(features[i])->GeometryChanged();
  };
  for (int i = 0; i < 3; ++i) {
    const VEXMathPoint poles[] = {{0, 10. * i, 0}, {50, 10. * i, 0}};
    curves[i] = hand.Factory()->CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, poles), nullptr);
    features[i] = hand.Add(curves[i]);
    component.AddSpecReaction(features[i], 1 | 4);
    // A second request for the same feature must not lead to a second call for one change.
    component.AddSpecReaction(features[i], 2); // followed already
  }
  component.AddSpecReaction(nullptr, 1);
  component.RemoveSpecReaction(features[0]);
  // Goes backwards through the two still followed, so a mix-up of positions after the first one
  // left would show.
  for (const int i : {2, 1}) {
    component.Heard();
    change(i);
    EXPECT_EQ(component.Heard(), Events{"feature 1"});
    EXPECT_EQ(component.told, features[i]);
  }
  change(0);
  EXPECT_EQ(component.Heard(), Events{});
  LifeCycleObject_var(features[1])->remove();
  EXPECT_EQ(component.Heard(), Events{"feature 4"});
  int position = 9;
  // The deletion of features[1] did not move the one behind it.
  component.LocateSpec(features[2], position);
  EXPECT_EQ(position, 2);
  component.Clean();
  // Cleaning a second time has to be harmless.
  component.Clean();
  VEXListValVEXISpecObject_var left;
  component.GetListOfSpecs(left);
  EXPECT_EQ(left.Size(), 0);
}

TEST_F(BaseComponent, TheWayOfTheHandIsAttenuated) {
  double factor = 0;
  component.GetAttenuationFactor(factor);
  EXPECT_EQ(factor, 1);
  settings.SetAttenuateCoefficient(0.5f, 1);
  settings.SetAttenuateSpeed(3, 1);
  component.GetAttenuationFactor(factor);
  // Speed 3 with the coefficient 0.5 gives 0.5 * 0.5 = 0.25.
  EXPECT_EQ(factor, 0.25);
}

// No driver is created here, so there is no editor to ask. The calls must leave the plane as
// constructed, where (1, 2) lies at (1, 2, 0).
TEST(ComponentAloneTest, WithoutAnEditorItDoesNothing) {
  VEXWitness ear;
  Component component(&ear);
  component.SetCompassReaction(8);
  component.SetViewerReaction(1);
  component.SetCompassPlane(VEXMathPlane());
  component.SetCompassState(1);
  VEXMathPlane plane;
  component.GetScreenPlane(plane);
  component.GetCompassPlane(plane);
  ExpectNear(plane.EvalPoint(1, 2), {1, 2, 0});
  EXPECT_EQ(component.RegisterToRemoteManipulation(), E_FAIL);
}
