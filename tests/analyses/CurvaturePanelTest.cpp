#include <gtest/gtest.h>

#include <cstdlib>

#include "VEXDlgCheckButton.h"
#include "VEXDriver.h"
#include "VEXFrmWindow.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyCurvatureDialog.h"
#include "VEXKyNotification.h"
#include "VEXParmDictionary.h"
#include "VEXPqxSettings.h"
#include "VEXWitness.h"

namespace {

using Analysis = VEXKyCurvatureAnalysis;

class CurvaturePanel : public testing::Test {
protected:
  ~CurvaturePanel() override { VEXPqxSettings::Reset(); }

  void Open(unsigned flags, unsigned char withQuickMode = 0) {
    panel =
        new VEXKyCurvatureDialog(VEXApplicationFrame::GetFrame()->GetMainWindow(), &command, 0x442C00, withQuickMode);
    command.Then([this](VEXCommand*, VEXNotification* notification) {
      if (notification == panel->GetParametersModifiedNotification())
        told.push_back(panel->GetParametersModifiedNotification()->GetValue());
    });
    VEXKyCurvatureParameters given(flags, 100, 7, VEXMathPlane());
    given.SetAutoAmplitude(3);
    panel->SetParameters(&given);
    hand.Apply("Curvature_Analysis_Dialog"); // shows all of it
  }
  bool Has(unsigned flag) const { return panel->GetParameters()->GetFlag(flag) != 0; }
  std::vector<int> Told() { return std::exchange(told, {}); }

  VEXDriver hand;
  VEXWitness command;
  VEXKyCurvatureDialog* panel = nullptr;
  std::vector<int> told;
};

} // namespace

TEST_F(CurvaturePanel, OptionsThatExcludeEachOtherDoSo) {
  Open(Analysis::Curvature | Analysis::Teeth | Analysis::FollowsCompass);
  const struct {
    const char* button;
    unsigned on, off;
  } acts[] = {{"ButtonUsePlane", Analysis::InCompassPlane, Analysis::InOwnPlanes},
              {"ButtonDetectPlaneCurve", Analysis::InOwnPlanes, Analysis::InCompassPlane},
              {"ButtonAutomaticAmplitude", Analysis::AutomaticAmplitude, Analysis::VariableAmplitude},
              {"ButtonVarAutomaticAmplitude", Analysis::VariableAmplitude, Analysis::AutomaticAmplitude},
              {"ButtonDisplayComb", Analysis::Teeth, Analysis::Envelope}}; // the last thing drawn stays
  for (const auto& act : acts) {
    hand.Push(act.button);
    EXPECT_TRUE(Has(act.on)) << act.button;
    EXPECT_FALSE(Has(act.off)) << act.button;
    EXPECT_EQ(Told(), std::vector<int>{1});
  }
  EXPECT_EQ(hand.Widget<VEXDlgCheckButton>("ButtonDisplayComb")->GetState(), VEXDlgCheck);
}

TEST_F(CurvaturePanel, WhatIsTypedGoesWhereItBelongs) {
  Open(Analysis::Curvature | Analysis::Teeth | Analysis::FollowsCompass | Analysis::InOwnPlanes);
  VEXPqxSettings::SetCurrentUnit("LENGTH", "m");
  double tolerance = 0;
  hand.Type("ToleranceSpinner", "0.5");
  EXPECT_TRUE(panel->GetParameters()->GetTolerance(tolerance));
  EXPECT_NEAR(tolerance, 500, 1e-9);
  hand.Type("FrameAmplitude.Spinner", "9");
  hand.Push("ButtonAutomaticAmplitude");
  hand.Type("FrameAmplitude.Spinner", "4");
  EXPECT_EQ(panel->GetParameters()->GetAmplitude(), 9);
  EXPECT_EQ(panel->GetParameters()->GetAutoAmplitude(), 4);
}

TEST_F(CurvaturePanel, ALimitComesBackFromTheOtherQuantity) {
  Open(Analysis::Radius | Analysis::Teeth | Analysis::QuickMode | Analysis::MinimumValues, 1);
  const auto factory = VEXParmDictionary::GetVolatileFactory();
  const VEXIPqxParm_var radius = factory->CreateLength("MaxRadiusValue", 5),
                        curvature =
                            factory->CreateParm("MinCurvature", VEXParmDictionary::FindMagnitude("CURVATURE"), 1);
  panel->SetMaxRadiusPqx(radius);
  panel->SetMinCurvaturePqx(curvature);
  panel->InitialisePqxAttributes(radius, curvature);
  Told();
  double value = 0;
  hand.Select("TypeSelector", 0);
  EXPECT_FALSE(Has(Analysis::MinimumValues)) << "nothing below the limit is shown";
  EXPECT_TRUE(panel->GetParameters()->GetMinCurvatureValue(value));
  EXPECT_NEAR(value, 1 / 5000.0, 1e-12);
  hand.Select("TypeSelector", 1);
  EXPECT_TRUE(panel->GetParameters()->GetMaxRadiusValue(value));
  EXPECT_NEAR(value, 5000, 1e-9);
  EXPECT_EQ(Told(), (std::vector<int>{0, 0})) << "once for each choice";
  radius->SetStoredValue(20);
  EXPECT_TRUE(panel->GetParameters()->GetMaxRadiusValue(value));
  EXPECT_EQ(value, 20);
  hand.Page("FullTabPage");
  EXPECT_FALSE(Has(Analysis::QuickMode));
  EXPECT_EQ(Told(), (std::vector<int>{0, 1}));
}

TEST_F(CurvaturePanel, ItOnlyHidesAndRemembersHowMuchWasOpen) {
  Open(Analysis::Curvature | Analysis::Teeth);
  command.Heard();
  hand.OK("Curvature_Analysis_Dialog");
  EXPECT_EQ(panel->GetVisibility(), VEXDlgHide);
  EXPECT_EQ(command.Heard().size(), 1u);
  panel->SetVisibility(VEXDlgShow);
  hand.Close("Curvature_Analysis_Dialog");
  EXPECT_EQ(command.Heard().size(), 1u);
  EXPECT_EQ(panel->GetVisibility(), VEXDlgHide);
  new VEXKyCurvatureDialog(VEXApplicationFrame::GetFrame()->GetMainWindow(), &command, 0x442C00, 0);
  EXPECT_TRUE(hand.Widget<VEXDialog>("ButtonReverse")->IsReachable());
}

TEST_F(CurvaturePanel, TheOldLayoutHasFewerOptions) {
  setenv("VEXKyOld2DDiagram", "1", 1);
  Open(Analysis::Radius | Analysis::Teeth | Analysis::ParticularValues | Analysis::AutomaticAmplitude, 1);
  unsetenv("VEXKyOld2DDiagram");
  EXPECT_TRUE(Has(Analysis::ParticularValues));
  EXPECT_FALSE(hand.Widget<VEXDialog>("FrameAmplitude.Spinner")->IsReachable());
  hand.Push("ButtonAutomaticAmplitude");
  hand.Type("FrameAmplitude.Spinner", "9");
  EXPECT_EQ(panel->GetParameters()->GetAmplitude(), 9);
  hand.Push("ButtonDisplaySpecific");
  EXPECT_FALSE(Has(Analysis::ParticularValues));
}

TEST_F(CurvaturePanel, AnAnalysisOpensAnotherOneAfterItWasEnded) {
  VEXKyCurvatureParameters wanted(Analysis::Radius | Analysis::Teeth | Analysis::QuickMode, 100, 1, VEXMathPlane());
  auto* analysis = new Analysis(&wanted, 1, 0, 1, 1, hand.Editor(), 1);
  for (int time = 0; time < 2; ++time) {
    analysis->SetVisibility(1, 1);
    panel = hand.Widget<VEXKyCurvatureDialog>("Curvature_Analysis_Dialog");
    EXPECT_EQ(panel->GetVisibility(), VEXDlgShow);
    panel->RequestDelayedDestruction();
    hand.Move({5, 5});
    EXPECT_THROW(hand.Widget("Curvature_Analysis_Dialog"), std::runtime_error);
    analysis->SetVisibility(0, 1);
  }
  analysis->RequestDelayedDestruction();
}
