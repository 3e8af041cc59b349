/*
 * Clicks at chosen places and checks which point feature comes out: an existing vertex, or a new
 * point at the place clicked. Start puts a fresh agent to work in the fixture's table, and its
 * callback stores the feature in made. Pick clears made, clicks and returns where the stored
 * feature is, so Start has to come first. The last two tests keep the agent in a Later command
 * instead and ask it directly while that command is still running.
 */
#include "Asking.h"
#include "LifeCycleObject.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyRemotePointFeatureAgent.h"
#include "VEXKyTopologyServices.h"

#include <gtest/gtest.h>

namespace {

/// A sheet above the plane of the compass, a curve and a point beside it.
class RemotePointFeatureAgentTest : public testing::Test {
protected:
  AgentTable table;
  VEXISpecObject_var sheet = table.AddSheet({50, 0, 10}, 100);
  VEXISpecObject_var curve = table.hand.AddCurve({{-50, 0, 10}, {-50, 100, 10}});
  VEXISpecObject_var point = table.hand.Add(CreateVertexFromPoint(table.hand.Factory()->CreatePoint({-100, 50, 10})));
  VEXISpecObject_var made;

  VEXKyRemotePointFeatureAgent* New() { return new VEXKyRemotePointFeatureAgent("Point", 0x821000, 0x100000, 0); }
  void Start() {
    table.Ask<VEXKyRemotePointFeatureAgent>(
        New(), [this](VEXKyRemotePointFeatureAgent& agent) { made = agent.GetFeaturizedPoint(); });
  }
  VEXMathPoint Pick(const VEXSpot& at) { // where the feature is that a click gives
    made = nullptr;
    table.hand.Click(at);
    const VEXPoint_var there = made;
    // With no feature the answer lies 1e9 away, so a distance check against a real place fails
    // instead of passing by chance.
    return there ? there->GetMathPoint() : VEXMathPoint(1e9, 0, 0);
  }
};

} // namespace

TEST_F(RemotePointFeatureAgentTest, APointIsTakenOrMadeWhereverTheMouseIs) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), Elsewhere()}) {
    table.hand.Place(placement);
    Start();
    for (const VEXMathPoint& at : {VEXMathPoint(80, 30, 10), VEXMathPoint(-50, 40, 10)})
      EXPECT_LT(Pick(at).DistanceTo(at), 0.01);
    // The last pick lay on the curve, so the result has to be a point there and not the curve
    // itself.
    EXPECT_NE(made, curve);
    Pick({-100, 50, 10});
    EXPECT_EQ(made, point);
    const VEXMathPoint beside = placement.GetInverse() * VEXMathPoint(0, -100, 0); // on the plane of the compass
    EXPECT_LT(Pick(beside).DistanceTo(beside), 0.01);
    table.hand.Escape();
  }
}

TEST_F(RemotePointFeatureAgentTest, APlaneSeenFromItsEdgeKeepsTheLastPlace) {
  Start();
  Pick({0, -100, 0});
  table.hand.Editor()->Get3DCompass()->SetPlaneIndex(1);
  // The second click is about 28 away from the first, so a tolerance of 0.01 clearly tells the
  // kept place from a new one.
  EXPECT_LT(Pick({20, -120, 0}).DistanceTo({0, -100, 0}), 0.01);
}

TEST_F(RemotePointFeatureAgentTest, AboveTheHorizonOfAPerspectiveTheLastPlaceIsKept) {
  // The view looks slightly downwards. Pixel rows count from the top, so 590 looks at the plane
  // and 5 looks above the horizon.
  table.hand.Look({0, 1, -0.05}, VEXMathK, true);
  Start();
  const VEXMathPoint last = Pick(VEXSpot(400, 590));
  // Without this check two failed picks would pass below, because both would give the same far
  // point.
  EXPECT_LT(last.x, 1e8);
  EXPECT_LT(Pick(VEXSpot(790, 5)).DistanceTo(last), 0.01);
}

TEST_F(RemotePointFeatureAgentTest, RightBeforeTheEyeOfAPerspectiveAPointIsMade) {
  table.hand.Look({0, 0, -1}, VEXMathJ, true);
  const double near = table.hand.View()->GetMain3DViewpoint()->GetNearPlane(); // a tenth of the way to the target
  // The eye is ten near distances from the target, here at z = -9.5 * near + 10 * near = 0.5 *
  // near. The plane z = 0 thus lies closer to the eye than the near plane.
  table.hand.Centre({0, 0, -9.5 * near});
  Start();
  for (const VEXMathPoint& at : {VEXMathPoint(3, -4, 0), VEXMathPoint(-5, 2, 0)})
    EXPECT_LT(Pick(at).DistanceTo(at), 0.01);
}

TEST_F(RemotePointFeatureAgentTest, WhatHasNothingToSnapToIsStillPicked) {
  constexpr int underMouse = 1, onCorner = 2, onBorder = 4;
  const VEXMathPoint onSheet(80, 30, 10), onCurve(-50, 40, 10), onPoint(-100, 50, 10);
  const std::pair<int, VEXMathPoint> cases[] = {
      {underMouse, onSheet}, {underMouse, onCurve}, {underMouse, onPoint}, {onCorner, onPoint}, {onBorder, onPoint}};
  Start();
  for (const auto& [snap, at] : cases) {
    SCOPED_TRACE(testing::Message() << snap << " at " << at.x);
    VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetAutoDetectSnapMode(snap, 1);
    EXPECT_LT(Pick(at).DistanceTo(at), 0.01);
    // Only the vertex is given as it is; on the sheet and on the curve another feature must come
    // out.
    EXPECT_EQ(made == point, at == onPoint);
  }
}

TEST_F(RemotePointFeatureAgentTest, WhatWasPickedStaysAndNothingIsMadeUnasked) {
  const int objects = table.hand.Factory()->GetNumberOfObjects();
  VEXKyRemotePointFeatureAgent* agent = New();
  table.hand.Start(new Later(agent));
  table.hand.Click({80, 30, 10});
  const VEXPathElement_var picked = agent->GetValue();
  ASSERT_TRUE(picked);
  table.hand.Move({0, -100, 0});
  table.hand.Move({10, -100, 0});
  EXPECT_EQ(agent->GetValue(), picked);
  table.hand.Escape();
  EXPECT_EQ(table.hand.Factory()->GetNumberOfObjects(), objects);
  EXPECT_TRUE(table.hand.Editor()->GetISO()->GetElements().empty());
}

TEST_F(RemotePointFeatureAgentTest, WhatWasRemovedMeanwhileIsNeitherGivenNorStoodOn) {
  const struct {
    VEXMathPoint at;
    VEXISpecObject_var removed;
  } cases[] = {{{80, 30, 10}, sheet}, {{-50, 40, 10}, curve}, {{-100, 50, 10}, point}};
  // Removals add up over the loop, so each case clicks on an object that the earlier ones left
  // alone.
  for (const auto& c : cases) {
    VEXKyRemotePointFeatureAgent* agent = New();
    table.hand.Start(new Later(agent));
    table.hand.Click(c.at);
    LifeCycleObject_var(c.removed)->remove();
    const VEXISpecObject_var given = agent->GetFeaturizedPoint();
    if (c.removed == point) {
      EXPECT_FALSE(given);
      for (const VEXDrawnItem& item : table.hand.View()->GetDrawnItems())
        EXPECT_NE(item.attributes.GetColor(), 240u); // no ring
    } else {
      ASSERT_TRUE(given);
      // A point made on the sheet or the curve outlives it, at the same place but without inputs.
      EXPECT_TRUE(static_cast<VEXSpecObject*>(given->GetImpl())->GetInputs().empty());
      EXPECT_LT(VEXPoint_var(given)->GetMathPoint().DistanceTo(c.at), 0.01);
    }
    table.hand.Escape();
  }
}
