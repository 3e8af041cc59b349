#include <gtest/gtest.h>

#include "Asking.h"
#include "VEXIKyBaseClassAgent.h"
#include "VEXKyDetectionNotifications.h"
#include "VEXKyOnTheFlyFeatureAgent.h"
#include "VEXKyTopologyServices.h"

namespace {
constexpr std::uint64_t OneValue = 0x821000, Several = 0x801000;
constexpr unsigned long AsPicked = 0x100000;

/// A sheet from 0 to 100, a curve above it and a point to the left.
struct ImportTest : testing::Test {
  AgentScene scene;
  VEXISpecObject_var sheet = Sheet(), curve = scene.hand.AddCurve({{0, 150, 0}, {100, 150, 0}}),
                     point = scene.hand.Add(CreateVertexFromPoint(scene.hand.Factory()->CreatePoint({-100, 50, 0})));

  VEXISpecObject_var Sheet() {
    VEXMathGridOfPoints net(2, 2);
    for (int k = 0; k < 4; ++k)
      net(k / 2, k % 2) = VEXMathPoint(100 * (k / 2), 100 * (k % 2), 0);
    return scene.hand.AddSurface(net);
  }
  std::string Taken() { // of point, curve and sheet
    std::string kinds;
    kinds += scene.Click({-100, 50, 0}) ? "point " : "";
    kinds += scene.Click({50, 150, 0}) ? "curve " : "";
    kinds += scene.Click({50, 50, 0}) ? "sheet " : "";
    return kinds;
  }
};
} // namespace

TEST_F(ImportTest, TheChosenKindsOfGeometryAreTaken) {
  auto* agent = scene.Ask(new VEXKyFeatureImportAgent("Feature", nullptr, OneValue, AsPicked, {}, 0));
  const struct {
    void (VEXKyFeatureImportAgent::*choose)();
    const char* taken;
  } choices[] = {{&VEXKyFeatureImportAgent::SetPointAcq, "point "},
                 {&VEXKyFeatureImportAgent::AddCurveAcq, "point curve "},
                 {&VEXKyFeatureImportAgent::SetSurfaceAcq, "sheet "},
                 {&VEXKyFeatureImportAgent::SetAllGeometryAcq, "point curve sheet "},
                 {&VEXKyFeatureImportAgent::SetCloudAcq, ""}};
  for (const auto& choice : choices) {
    (agent->*choice.choose)();
    EXPECT_EQ(Taken(), choice.taken);
  }
}

TEST_F(ImportTest, TheValueIsAFeatureWithThePlaceWhereItWasPicked) {
  scene.hand.Place(VEXMathTransformation(VEXMathVector(30, 0, 10)));
  auto* agent = new VEXKyFeatureImportAgent("Feature", nullptr, OneValue, AsPicked, {}, 0);
  agent->SetSurfaceAcq();
  VEXMathPoint at(1, 2, 3);
  EXPECT_EQ(agent->GetPickPoint(at), E_FAIL);
  EXPECT_EQ(at, VEXMathPoint());
  VEXSO_var selected;
  scene.Ask(agent, [&] {
    EXPECT_EQ(agent->GetPickPoint(at), S_OK);
    EXPECT_EQ(VEXIKyBaseClassAgent_var(agent)->GetSelection(*selected.Out()), S_OK);
  });
  ASSERT_EQ(scene.Click({40, 60, 0}), 1);
  EXPECT_LT(at.DistanceTo({40, 60, 0}), 0.01);
  ASSERT_TRUE(selected);
  ASSERT_EQ(selected->GetSize(), 1);
  EXPECT_EQ(VEXISpecObject_var(selected->GetElement(1)), sheet);
}

TEST_F(ImportTest, WithoutAValueThereIsNoSelection) {
  for (const std::uint64_t behaviour : {OneValue, Several}) {
    auto* agent = scene.Ask(new VEXKyFeatureImportAgent("Feature", nullptr, behaviour, AsPicked, {}, 0));
    VEXSO_var selected = VEXSO_var::Take(new VEXSO);
    EXPECT_EQ(agent->GetSelection(*selected.Out()), S_OK);
    EXPECT_FALSE(selected);
    scene.hand.Escape();
  }
}

TEST_F(ImportTest, ThePlaceOnTheElementFollowsTheMouse) {
  scene.hand.Place(VEXMathTransformation(VEXMathVector(30, 0, 10)));
  auto* agent = new VEXKyOnTheFlyFeatureAgent("Feature", nullptr, OneValue, AsPicked, {}, 0);
  agent->SetSurfaceAcq();
  scene.Ask(agent);
  scene.hand.Move({20, 20, 0});
  scene.hand.Move({30, 70, 0});
  EXPECT_LT(agent->GetOTFPointOnSpec().DistanceTo({30, 70, 0}), 0.01);
  EXPECT_EQ(scene.taken, 0);
  agent->SetOTFMode(1);
  scene.hand.PickInTree(sheet);
  EXPECT_EQ(scene.taken, 0);
  agent->SetOTFMode(0);
  scene.hand.PickInTree(sheet);
  EXPECT_EQ(scene.taken, 1);
  EXPECT_LT(agent->GetOTFPointOnSpec().DistanceTo({30, 70, 0}), 0.01);
  agent->CleanUpDependencies();
  EXPECT_EQ(agent->GetMoveOverElementNotif(), nullptr);
}
