/*
 * Checks the panel of control point settings against the parameters it stores. A listener notes
 * each dialog notification together with the value stored at that moment, which shows whether
 * storing came before telling. The tests push buttons and compare these notes, the state of other
 * buttons and the stored values. Notes pile up until Told takes them, so a test that wants only
 * the latest has to read the earlier ones first.
 */
#include "VEXKyCPFrame.h"
#include "VEXKyCurveBasedServices.h"
#include "widgets/Panel.h"

namespace {

/// The panel with its parameters. What it tells is read as "id=value", with what is stored by then: "1=5 (3)".
struct ControlPointPanel : Panel {
  ControlPointPanel() {
    witness.Then([this](VEXCommand*, VEXNotification* event) {
      const auto* told = dynamic_cast<VEXKyCPDialogNotification*>(event);
      if (!told)
        return;
      int stored = 0;
      std::string text = std::to_string(told->GetDlgObjectName()) + "=" + std::to_string(told->GetValue());
      // An id for which the store gives no integer leaves the brackets out, as in "5=1" for a
      // plain action.
      if (SUCCEEDED(store->GetParameter(told->GetDlgObjectName(), stored)))
        text += " (" + std::to_string(stored) + ")";
      _told.push_back(text);
    });
  }
  VEXKyCPFrame* Open() { return new VEXKyCPFrame(&witness, panel, store); }
  // Hands the notes over and leaves the list empty, so each check sees only what was told since
  // the last one.
  Events Told() { return std::exchange(_told, {}); }
  Events Push(const char* button) { return driver.Push(button), Told(); }
  Events PushTwice(const char* button) { return driver.PushTwice(button), Told(); }
  void Set(int id, int value) { EXPECT_EQ(store->SetParameter(id, value), S_OK); }
  bool IsOn(const char* button) const { return driver.Widget<VEXDlgCheckButton>(button)->GetState() == VEXDlgCheck; }
  bool IsUsable(const char* button) const { return driver.Widget(button)->IsReachable(); }

  VEXKyCPParameters_var store = VEXKyCPParameters_var::Take(VEXCreateKyCPParameters());

private:
  Events _told;
};

// Walks the whole tree below the widget. A button passes with either a title or a short help, and
// fails only if both are empty.
void ExpectTexts(const VEXDialog* widget) {
  if (dynamic_cast<const VEXDlgPushButton*>(widget) || dynamic_cast<const VEXDlgCheckButton*>(widget)) {
    EXPECT_FALSE(widget->GetTitle().IsEmpty() && widget->GetShortHelp().IsEmpty()) << Text(widget->GetName());
  }
  for (const VEXDialog* child : widget->GetChildren())
    ExpectTexts(child);
}

} // namespace

// The told number and the stored one need not be equal: the mesh lines button tells 1 while 4 is
// stored. Pushing the bell law a second time takes it away, which is told and stored as -1.
TEST_F(ControlPointPanel, StoresEachChoiceBeforeTheCommandHearsOfIt) {
  Open();
  const struct {
    const char *button, *told;
  } pushes[] = {
      {"MeshLinesButton", "1=1 (4)"},    {"ScreenPlaneButton", "1=5 (3)"},    {"FilterBothButton", "4=2 (0)"},
      {"BellLawButton", "2=4 (4)"},      {"BellLawButton", "2=-1 (-1)"}, // taken away again
      {"LinkButton", "17=1 (1)"},        {"CrossConvexLawButton", "3=3 (3)"}, {"InflexionsButton", "8=1 (1)"},
      {"InflexionsButton", "8=0 (0)"},   {"DeviationButton", "18=1 (1)"},     {"HarmonizationPlaneButton", "19=1 (1)"},
      {"SelectAllButton", "5=1"},                                          // without a value of its own
      {"PlaneProjectionButton", "16=1"}, {"HarmonizeButton", "10=0 (0)"}}; // it takes two clicks
  for (const auto& [button, told] : pushes)
    EXPECT_EQ(Push(button), Events{told}) << button;
  driver.Select("HarmonizeCombo", 2);
  EXPECT_EQ(Told(), Events{"11=0 (2)"});
  driver.Slide("SmoothSlider", 0.8);
  Push("SmoothButton");
  double tension = 0;
  EXPECT_EQ(store->GetTension(tension), S_OK);
  EXPECT_NEAR(tension, 0.8, 1e-6);
}

TEST_F(ControlPointPanel, OpensWithWhatIsStored) {
  // Stored before Open, because the point is what the frame shows when it is built on parameters
  // that are already there.
  Set(VEXKyCPSupportId, 4);
  Set(VEXKyCPFilterId, 1);
  Set(VEXKyCPDiffusionLawId, VEXKyCPConvexLaw);
  Set(VEXKyCPDeviationId, 1);
  Set(VEXKyCPHarmonizationModeId, 3);
  ExpectTexts(Open());
  for (const char* button : {"EltTgtButton", "FilterMeshButton", "ConvexLawButton", "DeviationButton"})
    EXPECT_TRUE(IsOn(button)) << button;
  for (const char* button : {"CompassNormalButton", "ConstantLawButton", "CrossConstantLawButton", "InflexionsButton"})
    EXPECT_FALSE(IsOn(button)) << button;
  EXPECT_EQ(driver.Widget<VEXDlgCombo>("HarmonizeCombo")->GetSelect(), 3);
  // Taking over stored values is not a choice by the user, so the command must hear nothing of it.
  EXPECT_TRUE(Told().empty());
}

TEST_F(ControlPointPanel, SymmetryAndHarmonyExcludeEachOther) {
  Open();
  PushTwice("HarmonizeButton");
  EXPECT_TRUE(IsOn("HarmonizeButton"));
  const Events told = PushTwice("SymmetryButton");
  // The order matters: harmony (10) is stored and told as off before symmetry (14) is told as on,
  // so the command does not hear of symmetry while harmony is still on.
  EXPECT_EQ(told, (Events{"14=0 (0)", "14=0 (0)", "10=0 (0)", "14=1 (1)"}));
  EXPECT_FALSE(IsOn("HarmonizeButton"));
  PushTwice("HarmonizeButton");
  EXPECT_FALSE(IsOn("SymmetryButton"));
}

// The steps build on each other in one open panel. The constant law closes the laws across
// although mesh lines are still filtered, and the linear law opens them again. Linking then leaves
// only the laws across, even with the points filter, until the last push undoes it.
TEST_F(ControlPointPanel, LawsAcrossCountOnlyForLinesOrLinked) {
  Open();
  const struct {
    const char* button;
    bool isAlong, isAcross;
  } steps[] = {{"FilterPointsButton", true, false}, {"FilterMeshButton", true, true},
               {"ConstantLawButton", true, false},  {"LinearLawButton", true, true},
               {"LinkButton", false, true},         {"FilterPointsButton", false, true},
               {"LinkButton", true, false}};
  for (const auto& [button, isAlong, isAcross] : steps) {
    Push(button);
    EXPECT_EQ(IsUsable("LinearLawButton"), isAlong) << button;
    EXPECT_EQ(IsUsable("CrossLinearLawButton"), isAcross) << button;
  }
}

TEST_F(ControlPointPanel, OnlySeveralMeshesWhoseLinesGoOneWayMoveAsOne) {
  VEXKyCPFrame* frame = Open();
  Push("FilterMeshButton");
  const VEXISpecObject_var curve = driver.AddCurve({{0, 0, 0}, {10, 0, 0}});
  for (const int mesh : {1, 2}) {
    // Checked before each element is added, so with none and with one; only after the second does
    // the button become usable.
    EXPECT_FALSE(IsUsable("GlobalButton")) << mesh;
    store->SetElement(mesh, curve);
    // The element went straight into the store, so the frame is asked to look again.
    frame->UpdateGlobalAvailability();
  }
  // Either choice has to make the button unusable, switch it off and store 0. The two pushes at
  // the end of the round bring back the filter and support under which the next round can push it
  // again.
  for (const char* excluding : {"FilterBothButton", "EltNormalButton"}) {
    EXPECT_EQ(Push("GlobalButton"), Events{"7=1 (1)"});
    Push(excluding);
    EXPECT_FALSE(IsUsable("GlobalButton"));
    EXPECT_FALSE(IsOn("GlobalButton"));
    int global = 1;
    store->GetParameter(VEXKyCPGlobalId, global);
    EXPECT_EQ(global, 0) << excluding;
    Push("FilterMeshButton");
    Push("CompassPlaneButton");
  }
}

TEST_F(ControlPointPanel, APlaneOfSymmetrySwitchesSymmetryOn) {
  VEXKyCPFrame* frame = Open();
  driver.RightClick("SymmetryEditor");
  driver.Choose("YZ plane");
  const VEXISpecObject_var plane = driver.Widget<VEXKyEditor>("SymmetryEditor")->GetFeature();
  // Drops what choosing the plane from the menu has told, so that the next check holds only the
  // effect of SetSymmetryPlane.
  Told();
  EXPECT_EQ(frame->SetSymmetryPlane(plane), S_OK);
  EXPECT_TRUE(IsOn("SymmetryButton"));
  EXPECT_EQ(Told(), Events{"14=1 (1)"});
  // Taking the plane away stores 0 and switches the button off but tells nothing, unlike setting a
  // plane, which is told as "14=1 (1)".
  frame->SetSymmetryPlane(nullptr);
  EXPECT_FALSE(IsOn("SymmetryButton"));
  int mirrors = 1;
  store->GetParameter(VEXKyCPSymmetryId, mirrors);
  EXPECT_EQ(mirrors, 0) << "projections would go on to mirror";
  EXPECT_TRUE(Told().empty());
  EXPECT_EQ(driver.Widget<VEXKyEditor>("SymmetryEditor")->GetFeature(), nullptr);
  witness.Heard();
  NoteValues();
  driver.Select("SymmetryEditor.Editor", 0); // the next pick is for it
  EXPECT_EQ(witness.Heard(), Events{"CPMainFrame VEXKyTransitionNotification"});
  EXPECT_EQ(Values(), std::vector{2});
}

TEST_F(ControlPointPanel, AdditionalLawsBendByTheirFactor) {
  // The variable has to be set while the frame is built, as that is when the additional buttons
  // are made. It is removed right after, so that later tests in the same process get the usual
  // panel.
  setenv("CP_ADDITIONAL_LAWS_DEPRECATED", "1", 1);
  Set(VEXKyCPDiffusionLawId, VEXKyCPBellLaw);
  Open();
  unsetenv("CP_ADDITIONAL_LAWS_DEPRECATED");
  double factor = 0;
  store->GetFirstFactor(factor);
  EXPECT_EQ(factor, 3);
  driver.In(driver.Widget<VEXViewer>("DiffSlider.sliderViewer"));
  driver.Drag({27, 3}, {0, 3});
  // Id 20 has no integer in the store, hence no brackets; the factor itself is read with
  // GetFirstFactor and has gone from 3 to 0.
  EXPECT_EQ(Told().back(), "20=0");
  store->GetFirstFactor(factor);
  EXPECT_EQ(factor, 0);
  EXPECT_TRUE(IsOn("BellLawButtonL4"));
  EXPECT_EQ(Push("ConvexLawButtonL4"), Events{"2=3 (3)"});
}

// The frame gets no store, while the fixture still has its own. So the push is told as 1 and the
// note shows the untouched 0 beside it. The calls after it only have to get by without parameters.
TEST_F(ControlPointPanel, WorksWithoutParameters) {
  auto* frame = new VEXKyCPFrame(&witness, panel, nullptr);
  EXPECT_EQ(Push("InflexionsButton"), Events{"8=1 (0)"});
  PushTwice("SymmetryButton");
  frame->UpdateGlobalAvailability();
  EXPECT_FALSE(IsUsable("GlobalButton"));
}
