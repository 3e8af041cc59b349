/*
 * Checks the agents that take whole features by a click, a mouse move or a pick in the tree. The
 * fixture lays out a sheet, a curve and a point far enough apart that a click meets just one of
 * them. A test hands its agent to the table or to a command, lets the hand act, and then reads the
 * value, the selection or the place. Some tests also move the part, to show that places are given
 * in the part's own coordinates.
 */
#include "Asking.h"
#include "LifeCycleObject.h"
#include "VEXElementAndSupportSelAgent.h"
#include "VEXIKyBaseClassAgent.h"
#include "VEXKyOnTheFlyFeatureAgent.h"
#include "VEXKyRemoteFeatureAgent.h"
#include "VEXKyTopologyServices.h"

#include <gtest/gtest.h>

namespace {

// The two behaviours differ only in the bit 0x20000.
constexpr std::uint64_t OneImport = 0x821000, Several = 0x801000;
constexpr unsigned long AsPicked = 0x100000;

class FeatureImportAgentTest : public testing::Test {
protected:
  AgentTable table;
  VEXISpecObject_var sheet = table.AddSheet({0, 0, 0}, 100);
  VEXISpecObject_var curve = table.hand.AddCurve({{0, 150, 0}, {100, 150, 0}});
  VEXISpecObject_var point = table.hand.Add(CreateVertexFromPoint(table.hand.Factory()->CreatePoint({-100, 50, 0})));

  // Tries one spot on each object and names those that were taken, in a fixed order and with a
  // blank after each name, as the expected strings have it.
  std::string Taken() {
    std::string kinds;
    kinds += table.IsTaken({-100, 50, 0}) ? "point " : "";
    kinds += table.IsTaken({50, 150, 0}) ? "curve " : "";
    kinds += table.IsTaken({50, 50, 0}) ? "sheet " : "";
    return kinds;
  }
};

} // namespace

TEST_F(FeatureImportAgentTest, TheChosenKindsOfGeometryAreTaken) {
  using Agent = VEXKyFeatureImportAgent;
  Agent& agent = table.Ask(new Agent("Feature", nullptr, OneImport, AsPicked, {}, 0));
  // The rows run in this order on one and the same agent. AddCurveAcq keeps what SetPointAcq chose
  // before it, whereas each Set method replaces the earlier choice.
  const struct {
    void (Agent::*choose)();
    const char* taken;
  } choices[] = {{&Agent::SetPointAcq, "point "},
                 {&Agent::AddCurveAcq, "point curve "},
                 {&Agent::SetSurfaceAcq, "sheet "},
                 {&Agent::SetAllGeometryAcq, "point curve sheet "},
                 {&Agent::SetCloudAcq, ""}};
  for (const auto& choice : choices) {
    (agent.*choice.choose)();
    EXPECT_EQ(Taken(), choice.taken);
  }
}

TEST_F(FeatureImportAgentTest, TheSelectionIsTheFeatureAndThePlaceLiesInThePart) {
  table.hand.Place(Elsewhere());
  auto* agent = new VEXKyFeatureImportAgent("Feature", nullptr, OneImport, AsPicked, {}, 0);
  agent->SetSurfaceAcq();
  // Starts away from the default point, so the check below shows that a failing call resets it.
  VEXMathPoint place(1, 2, 3);
  EXPECT_EQ(agent->GetPickPoint(place), E_FAIL);
  EXPECT_EQ(place, VEXMathPoint());
  VEXSO_var selected;
  // Place and selection are read inside the callback, while the agent has its value; they are
  // therefore filled only once the click below has been taken.
  table.Ask<VEXKyFeatureImportAgent>(agent, [&](VEXKyFeatureImportAgent& valued) {
    EXPECT_EQ(valued.GetPickPoint(place), S_OK);
    EXPECT_EQ(VEXIKyBaseClassAgent_var(&valued)->GetSelection(*selected.Out()), S_OK);
  });
  ASSERT_TRUE(table.IsTaken({40, 60, 0}));
  EXPECT_LT(place.DistanceTo({40, 60, 0}), 0.01);
  ASSERT_TRUE(selected && selected->GetSize() == 1);
  EXPECT_EQ(VEXISpecObject_var(selected->GetElement(1)), sheet);
}

TEST_F(FeatureImportAgentTest, WithoutAValueThereIsNoSelection) {
  for (const std::uint64_t behaviour : {OneImport, Several}) {
    const auto agent =
        VEXKyFeatureImportAgent_var::Take(new VEXKyFeatureImportAgent("Feature", nullptr, behaviour, AsPicked, {}, 0));
    // Begins with a set in it, so a selection left over from before would be noticed.
    VEXSO_var selected = VEXSO_var::Take(new VEXSO);
    EXPECT_EQ(agent->GetSelection(*selected.Out()), S_OK);
    EXPECT_FALSE(selected);
  }
}

TEST_F(FeatureImportAgentTest, WhatWasRemovedMeanwhileIsNotSelected) {
  // The parameter is auto because the agents passed in have different classes. Each call draws its
  // own line at y = -50, clear of the fixture's objects, and ends its command so that the next
  // agent starts without it.
  const auto pick = [this](auto* agent) {
    const VEXISpecObject_var line = table.hand.AddCurve({{0, -50, 0}, {100, -50, 0}});
    table.hand.Start(new Later(agent));
    table.hand.Click({50, -50, 0});
    VEXSO_var selected;
    agent->GetSelection(*selected.Out());
    EXPECT_EQ(selected ? selected->GetSize() : 0, 1);
    // The agent still has its value at this point; only the feature behind it is gone, and the
    // selection has to notice that when it is asked again.
    LifeCycleObject_var(line)->remove();
    selected = nullptr;
    agent->GetSelection(*selected.Out());
    EXPECT_FALSE(selected);
    table.hand.Escape();
  };
  for (const std::uint64_t behaviour : {OneImport, Several})
    pick(new VEXKyFeatureImportAgent("Feature", nullptr, behaviour, AsPicked, {}, 0));
  pick(new VEXKyRemoteFeatureAgent("Remote", VEXKyAutoDetectAcquType(0), 0, 0, 0, AsPicked, 0));
  pick(new VEXElementAndSupportSelAgent("Element", VEXCurveOnSurfaces, 0, AsPicked, 0x820000, 0));
}

TEST_F(FeatureImportAgentTest, ThePlaceOnTheElementFollowsTheMouse) {
  table.hand.Place(Elsewhere());
  auto* made = new VEXKyOnTheFlyFeatureAgent("Feature", nullptr, OneImport, AsPicked, {}, 0);
  made->SetSurfaceAcq();
  VEXKyOnTheFlyFeatureAgent& agent = table.Ask(made);
  table.hand.Move({20, 20, 0});
  table.hand.Move({30, 70, 0});
  // Following the mouse updates the place but gives the agent no value.
  EXPECT_EQ(table.values, 0);
  EXPECT_LT(agent.GetOTFPointOnSpec().DistanceTo({30, 70, 0}), 0.01);
  agent.SetOTFMode(1); // nothing but picks in a view
  table.hand.PickInTree(sheet);
  EXPECT_EQ(table.values, 0);
  agent.SetOTFMode(0);
  table.hand.PickInTree(sheet);
  EXPECT_EQ(table.values, 1);
  // A pick in the tree has no place of its own, so the last one under the mouse, (30, 70, 0),
  // remains.
  EXPECT_LT(agent.GetOTFPointOnSpec().DistanceTo({30, 70, 0}), 0.01);
}
