#include <gtest/gtest.h>

#include "Asking.h"
#include "VEXFeatureFace.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyEditableFeature.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyEmptyAgent.h"
#include "VEXKyFeatureEditionAgent.h"
#include "VEXKyLinePlaneSelAgent.h"
#include "VEXKyPathAndPointAgent.h"
#include "VEXKyPointerAcquisition.h"
#include "VEXKyTopologyServices.h"
#include "VEXOsmSUHandler.h"
#include "VEXPartContainer.h"
#include "VEXStartUp.h"

namespace {
/// A feature that nobody may edit.
struct Forbidding : VEXFeatureFace<Forbidding, VEXIKyEditableFeature> {
  static constexpr const char* Extends = "ForbiddingCurve";
  HRESULT SetEdited(int) override { return S_OK; }
  HRESULT IsEditable(int& editable) override { return editable = 0, S_OK; }
};
const VEXFillDictionary forbidding = VEXBind<Forbidding, VEXIKyEditableFeature>();
} // namespace

TEST(SmallAgentsTest, OnlyAClickOnNothingEndsASelection) {
  AgentScene scene;
  const VEXISpecObject_var curve = scene.hand.AddCurve({{0, 0, 0}, {100, 0, 0}});
  auto* agent = scene.Ask(new VEXKyEmptyAgent("Nothing"));
  EXPECT_EQ(scene.Click({50, 60, 0}), 1);
  EXPECT_EQ(scene.Click({50, 0, 0}), 0);
  EXPECT_EQ(scene.Click({50, 60, 0}, VEXControl), 0);
  scene.hand.Move({60, 80, 0}); // over the ground, twice
  scene.hand.Move({70, 80, 0});
  EXPECT_EQ(scene.taken, 0);
  EXPECT_EQ(agent->GetValue(), nullptr);
  agent->SetActivityStatus(0);
  EXPECT_EQ(scene.Click({50, 60, 0}), 0);
}

TEST(SmallAgentsTest, OnlyLinesAndPlanesAreTakenAsSuch) {
  AgentScene scene;
  VEXLine* line = scene.hand.Factory()->CreateLine(VEXMathPoint(100, 0, 0), VEXMathPoint(200, 0, 0));
  line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(100)));
  scene.hand.Add(line);
  scene.hand.AddCurve({{100, 100, 0}, {150, 130, 0}, {200, 100, 0}});
  scene.hand.Add(CreateVertexFromPoint(scene.hand.Factory()->CreatePoint({100, -100, 0})));
  scene.hand.Add(scene.hand.Factory()->CreatePlane(VEXMathPlane()));
  scene.Ask(new VEXKyLinePlaneSelAgent("LineOrPlane"));
  EXPECT_EQ(scene.Click({150, 0, 0}), 1);
  EXPECT_EQ(scene.Click({10, 10, 0}), 1);
  EXPECT_EQ(scene.Click({150, 115, 0}), 0);
  EXPECT_EQ(scene.Click({100, -100, 0}), 0);
}

TEST(SmallAgentsTest, AFeatureMayForbidToBeEdited) {
  AgentScene scene;
  VEXStartUp::Declare("ForbiddingCurve", "Tests.feat");
  const VEXISpecObject_var free = scene.hand.AddCurve({{0, 0, 0}, {100, 0, 0}});
  VEXISpecObject_var locked;
  VEXOsmSUHandler("ForbiddingCurve", "", "Tests.feat")
      .Instanciate(locked, scene.hand.Document()->GetPartContainer(), "Locked");
  VEXMathTransformation up(VEXMathVector(0, 50, 0));
  VEXIGeometricalElement_var(locked)->SetBody(CreateCloneFromBody(FindBodyInSpec(free), &up));
  scene.Ask(new VEXKyFeatureEditionAgent("Edited"));
  EXPECT_EQ(scene.Click({50, 0, 0}), 1);
  EXPECT_EQ(scene.Click({50, 50, 0}), 0);
}

TEST(SmallAgentsTest, APickedPlaceIsToldInThePartWhereverThatIsShown) {
  AgentScene scene;
  scene.hand.AddCurve({{0, 0, 0}, {100, 0, 0}});
  scene.hand.Place(VEXMathTransformation(VEXMathVector(10, 20, 30)));
  VEXMathPoint at;
  int found = 0;
  auto* agent = new VEXKyPathAndPointAgent("Place");
  scene.Ask(agent, [&] { found = agent->Get3DPosition(agent->GetValue(), at); });
  EXPECT_EQ(scene.Click({50, 0, 0}), 1);
  EXPECT_EQ(found, 1);
  EXPECT_LT(at.DistanceTo({50, 0, 0}), 0.01);
  EXPECT_EQ(agent->Get3DPosition(nullptr, at), 0);
}

TEST(SmallAgentsTest, ThePointerIsFollowedOnAPlaneThatFacesTheEye) {
  for (const bool perspective : {false, true}) {
    AgentScene scene;
    scene.hand.Look({-1, 0, 0}, {0, 0, 1}, perspective);
    scene.hand.Scale(1);
    scene.hand.Centre({0, 0, 0});
    auto* agent = scene.Ask(new VEXKyPointerAcquisition("Pointer"));
    scene.hand.Move({0, 10, 10});
    scene.hand.Move({0, 30, 40});
    VEXMathPlane plane;
    double u = 0, v = 0;
    VEXMathPoint eye;
    VEXProjectionType projection;
    agent->GetData(plane, u, v, eye, projection);
    EXPECT_GT(scene.taken, 0);
    EXPECT_NEAR(u, 30, 0.01);
    EXPECT_NEAR(v, 40, 0.01);
    EXPECT_LT(plane.EvalPoint(u, v).DistanceTo({0, 30, 40}), 0.01);
    EXPECT_GT(eye.x, 0);
    EXPECT_EQ(projection, perspective ? VEXConicProjection : VEXParallelProjection);
    EXPECT_EQ(scene.Click({0, 30, 40}), 0);
  }
}
