/*
 * Checks which element an agent takes when several lie under the mouse. Acquisition type 0 is used
 * here for curves and edges, type 1 for faces, which come with an edge. Start runs an agent whose
 * callback stores the support in taken, and Pick clicks and returns it. The tests add sheets,
 * boxes and cubes to the two curves of the fixture to see how nearness, hidden parts and avoided
 * supports decide, and what remains of a pick afterwards.
 */
#include "Asking.h"
#include "VEXKernelBridge.h"
#include "VEXKyRemoteFeatureAgent.h"
#include "VEXMathBox.h"

#include <BRepPrimAPI_MakeBox.hxx>
#include <gtest/gtest.h>

namespace {

/// Two curves, one above the other as people see them; the upper one ends nearer to the mouse.
class RemoteFeatureAgentTest : public testing::Test {
protected:
  AgentTable table;
  VEXISpecObject_var low = table.hand.AddCurve({{-100, 0, 0}, {100, 0, 0}});
  VEXISpecObject_var high = table.hand.AddCurve({{-20, 0, 40}, {20, 0, 40}});
  VEXISpecObject_var taken;

  VEXKyRemoteFeatureAgent& Start() {
    auto* agent = new VEXKyRemoteFeatureAgent("Curve", VEXKyAutoDetectAcquType(0), 0, 0, 0, 0x100000, 0);
    return table.Ask<VEXKyRemoteFeatureAgent>(agent, [this](VEXKyRemoteFeatureAgent& valued) {
      const auto* value = dynamic_cast<VEXKyAutoDetectResult*>(valued.GetValue());
      // A value that is no detection result counts as nothing taken.
      taken = value ? value->GetSupportValue() : VEXISpecObject_var();
    });
  }
  VEXISpecObject_var Pick(const VEXSpot& spot) {
    // Cleared first, so a click that is not taken returns an empty feature and not the one before.
    taken = nullptr;
    table.hand.Click(spot);
    return taken;
  }
};

} // namespace

TEST_F(RemoteFeatureAgentTest, OfAllUnderTheMouseTheNearestMeantIsTakenUnlessItIsAvoided) {
  for (const VEXMathTransformation& placement :
       {VEXMathTransformation(), VEXMathTransformation(VEXMathVector(30, 20, 10))}) {
    table.hand.Place(placement);
    VEXKyRemoteFeatureAgent& agent = Start();
    // At x = 15 the upper curve ends 5 away, at 20, and the lower one 85 away, at 100, so the
    // upper one wins.
    EXPECT_EQ(Pick({15, 0, 40}), high);
    agent.SetSupportToAvoid(high);
    EXPECT_EQ(Pick({15, 0, 40}), low);
    agent.AddSupportToAvoid(low);
    EXPECT_FALSE(Pick({15, 0, 40}));
    // Setting replaces the whole list of avoided supports, so an empty feature makes both curves
    // available again.
    agent.SetSupportToAvoid({});
    EXPECT_EQ(Pick({15, 0, 40}), high);
    table.hand.Escape();
  }
}

TEST_F(RemoteFeatureAgentTest, TheUserMayWantTheOneNearestToTheEye) {
  const VEXISpecObject_var shortest = table.hand.AddCurve({{-5, 0, -40}, {5, 0, -40}});
  constexpr const char* wish = "VEXKyMatchingConstraintZBufferMode_TEMP_FOR_VORTAG";
  Start();
  // The ends are 1, 16 and 96 away from x = 4, so the shortest curve wins although it lies lowest.
  EXPECT_EQ(Pick({4, 0, 0}), shortest);
  setenv(wish, "1", 1);
  EXPECT_EQ(Pick({4, 0, 0}), high);
  // The environment belongs to the whole process, so the wish must not stay set for later tests.
  unsetenv(wish);
}

TEST_F(RemoteFeatureAgentTest, AFaceIsTakenWithTheEdgeNextToTheMouse) {
  const VEXISpecObject_var sheet = table.AddSheet({-50, -150, 0}, 100);
  table.hand.Place(Elsewhere());
  auto* made = new VEXKyRemoteFeatureAgent("Face", VEXKyAutoDetectAcquType(1), 0, 0, 0, 0x100000, 0);
  VEXMathPoint middle;
  table.Ask<VEXKyRemoteFeatureAgent>(made, [&](VEXKyRemoteFeatureAgent& agent) {
    const auto* value = dynamic_cast<VEXKyAutoDetectResult*>(agent.GetValue());
    ASSERT_TRUE(value);
    taken = value->GetSupportValue();
    // The value itself leads to the edge, while its support is the face.
    if (const VEXCell_var edge = agent.GetValue())
      edge->GetCentre(middle);
  });
  EXPECT_EQ(Pick({40, -90, 0}), sheet);
  // The click is 10 from the border x = 50 and 40 from y = -50. The nearer border runs from y =
  // -150 to -50, so its middle is at y = -100.
  EXPECT_LT(middle.DistanceTo({50, -100, 0}), 1e-3);
}

TEST_F(RemoteFeatureAgentTest, OfASolidOnlyWhatPeopleSeeIsTaken) {
  table.hand.Add(VEXBodyOf(table.hand.Factory(), BRepPrimAPI_MakeBox(100, 100, 100).Solid()));
  // Along this direction the middle of the top face lies exactly in front of the hidden upright
  // edge at x = 0, y = 0: from (50, 50, 100) the line of sight goes on to (0, 0, 50).
  table.hand.Look({-1, -1, -1}, {-1, -1, 2});
  auto* made = new VEXKyRemoteFeatureAgent("Face", VEXKyAutoDetectAcquType(1), 0, 0, 0, 0x100000, 0);
  VEXMathBox box;
  table.Ask<VEXKyRemoteFeatureAgent>(made, [&](VEXKyRemoteFeatureAgent& agent) {
    const auto* value = dynamic_cast<VEXKyAutoDetectResult*>(agent.GetValue());
    const VEXCell_var face = value ? value->GetSupportPath() : nullptr;
    ASSERT_TRUE(face);
    face->GetBoundingBox(box);
  });
  EXPECT_TRUE(table.IsTaken({50, 50, 100}));
  // Only the top face has its lowest point at z = 100; every other face of the cube reaches down
  // to 0.
  EXPECT_NEAR(box.GetLow().z, 100, 0.1);
  Start();
  EXPECT_FALSE(table.IsTaken({50, 50, 100})); // there only an edge behind it
  EXPECT_TRUE(table.IsTaken({100, 50, 100}));
}

/// Two cubes, one behind the other and a little aside.
TEST_F(RemoteFeatureAgentTest, NothingBehindASolidIsTakenUnlessThatOneIsAvoided) {
  const auto addCube = [this](double x, double y, double z) {
    return table.hand.Add(VEXBodyOf(table.hand.Factory(), BRepPrimAPI_MakeBox(gp_Pnt(x, y, z), 100, 100, 100).Solid()));
  };
  const VEXISpecObject_var front = addCube(100, 100, 250), back = addCube(130, 120, 0);
  auto* made = new VEXKyRemoteFeatureAgent("Face", VEXKyAutoDetectAcquType(1), 0, 0, 0, 0x100000, 0);
  VEXKyRemoteFeatureAgent& faces = table.Ask<VEXKyRemoteFeatureAgent>(made, [this](VEXKyRemoteFeatureAgent& agent) {
    // The cast to a reference throws if the value is of another class, so there is no null to
    // check here.
    taken = dynamic_cast<VEXKyAutoDetectResult&>(*agent.GetValue()).GetSupportValue();
  });
  // The hidden cube begins at x = 130, so these spots are 5 and 1 away from its border, but 35 and
  // 31 from the front cube's border at x = 100.
  const VEXMathPoint beside(135, 150, 350), above(131, 150, 350); // a border of the hidden one
  EXPECT_EQ(Pick(beside), front);
  faces.SetSupportToAvoid(front);
  EXPECT_EQ(Pick(beside), back);
  Start();
  EXPECT_FALSE(table.IsTaken(above));
  EXPECT_TRUE(table.IsTaken({101, 150, 350}));
}

/// The pointer is just outside the front solid; an edge of the other one, hidden, ends nearer to it.
TEST_F(RemoteFeatureAgentTest, BesideTheOutlineOfASolidNoHiddenEdgeIsTaken) {
  const auto add = [this](const gp_Pnt& from, const gp_Pnt& to) {
    return table.hand.Add(VEXBodyOf(table.hand.Factory(), BRepPrimAPI_MakeBox(from, to).Solid()));
  };
  const VEXISpecObject_var front = add({100, 100, 250}, {200, 200, 350});
  // Its edge at x = 199 lies under the front box and ends at y = 140, only 2 from the pointer's y
  // of 142, while the front edge at x = 200 ends 42 away.
  add({150, 140, 0}, {199, 145, 50});
  Start();
  EXPECT_EQ(Pick({201, 142, 350}), front);
}

TEST_F(RemoteFeatureAgentTest, WhatWasPickedStaysWhileTheMouseGoesOn) {
  auto* agent = new VEXKyRemoteFeatureAgent("Curve", VEXKyAutoDetectAcquType(0), 0, 0, 0, 0x100000, 0);
  table.hand.Start(new Later(agent));
  table.hand.Click({90, 0, 0});
  ASSERT_TRUE(agent->GetValue());
  // Holds the picked element itself, so the later check is for the same object and not for an
  // equal one.
  const VEXPathElement_var picked = agent->GetValue();
  table.hand.Move({50, 80, 0});
  table.hand.Move({60, 80, 0});
  // Here the mouse is over both curves, so there is a new candidate that must not replace the
  // pick.
  table.hand.Move({15, 0, 40});
  EXPECT_EQ(agent->GetValue(), picked);
  VEXSO_var selection;
  EXPECT_EQ(agent->GetSelection(*selection.Out()), S_OK);
  table.hand.Escape();
  EXPECT_TRUE(table.hand.Editor()->GetISO()->GetElements().empty());
  // Ending the command clears both the marks and the highlighted selection that belong to the
  // pick.
  EXPECT_EQ(table.hand.Editor()->GetPSO()->GetSize(), 0);
}

TEST_F(RemoteFeatureAgentTest, AViewMayCloseMeanwhile) {
  // Opened before the agent starts and closed after the mouse has moved, so the agent has to go on
  // working with the view that is left.
  table.hand.OpenView();
  Start();
  table.hand.Move({90, 0, 0});
  table.hand.CloseView();
  EXPECT_EQ(Pick({90, 0, 0}), low);
}
