#include "Asking.h"
#include "VEXFeatureFace.h"
#include "VEXIKyEditableFeature.h"
#include "VEXKyEmptyAgent.h"
#include "VEXKyFeatureEditionAgent.h"
#include "VEXKyLinePlaneSelAgent.h"
#include "VEXKyModelServices.h"
#include "VEXKyPathAndPointAgent.h"
#include "VEXKyPointerAcquisition.h"
#include "VEXKyTopologyServices.h"
#include "VEXPartContainer.h"
#include "VEXStartUp.h"

#include <gtest/gtest.h>

namespace {

/// A type of features that decide themselves whether they are edited.
struct Deciding : VEXFeatureFace<Deciding, VEXIKyEditableFeature> {
  static constexpr const char* Extends = "DecidingFeature";
  static inline int answer = 0;
  HRESULT SetEdited(int) override { return S_OK; }
  HRESULT IsEditable(int& editable) override {
    editable = answer;
    return S_OK;
  }
};
const VEXFillDictionary deciding = VEXBind<Deciding, VEXIKyEditableFeature>();

bool IsAccepted(VEXPathElementAgent& agent, const VEXISpecObject_var& feature) {
  const auto path = VEXPathElement_var::Take(BuildPathFromSpec(feature));
  return static_cast<bool>(VEXPathElement_var::Take(agent.CheckPath(path, 0)));
}

} // namespace

TEST(SmallAgentsTest, TheEmptyAgentHearsOfClicksOnNothingAlone) {
  AgentTable table;
  table.AddSheet({-100, -100, 0}, 100);
  VEXKyEmptyAgent& agent = table.Ask(new VEXKyEmptyAgent("Empty"));
  EXPECT_TRUE(table.IsTaken({30, 30, 0}));
  EXPECT_FALSE(table.IsTaken({-30, -30, 0}));
  EXPECT_EQ(agent.GetValue(), nullptr);
  EXPECT_FALSE(table.IsTaken({30, 30, 0}, VEXControl));
  const int before = table.values;
  for (const double x : {40, 50, 60})
    table.hand.Move({x, 30, 0});
  EXPECT_EQ(table.values, before);
  agent.SetActivityStatus(0);
  EXPECT_FALSE(table.IsTaken({30, 30, 0}));
}

TEST(SmallAgentsTest, AFeatureDecidesWhetherItIsEdited) {
  AgentTable table;
  VEXKyFeatureEditionAgent agent("Edition");
  EXPECT_TRUE(IsAccepted(agent, table.AddSheet({0, 0, 0}, 10)));
  VEXStartUp::Declare(Deciding::Extends, "Tests.feat");
  const VEXISpecObject_var feature = static_cast<VEXSpecObject*>(
      table.hand.Document()->GetPartContainer()->Create(*VEXStartUp::Find(Deciding::Extends), "Deciding"));
  for (const int answer : {0, 1}) {
    Deciding::answer = answer;
    EXPECT_EQ(IsAccepted(agent, feature), answer == 1);
  }
}

TEST(SmallAgentsTest, LinesAndPlanesAreToldFromOtherFeatures) {
  AgentTable table;
  VEXGeoFactory* factory = table.hand.Factory();
  VEXKyLinePlaneSelAgent agent("Axis");
  EXPECT_TRUE(IsAccepted(agent, table.hand.Add(factory->CreateLine(VEXMathPoint(), VEXMathI))));
  EXPECT_TRUE(IsAccepted(agent, table.hand.Add(factory->CreatePlane(VEXMathPlane()))));
  EXPECT_FALSE(IsAccepted(agent, table.hand.AddCurve({{0, 0, 0}, {5, 5, 0}, {10, 0, 0}})));
  EXPECT_FALSE(IsAccepted(agent, table.hand.Add(CreateVertexFromPoint(factory->CreatePoint({1, 2, 3})))));
  EXPECT_EQ(agent.DecodeSpec(nullptr), 0);
}

TEST(SmallAgentsTest, APickedPlaceIsToldInThePart) {
  AgentTable table;
  table.AddSheet({0, 0, 0}, 100);
  table.hand.Place(Elsewhere());
  VEXMathPoint place;
  table.Ask<VEXKyPathAndPointAgent>(new VEXKyPathAndPointAgent("Place"), [&place](VEXKyPathAndPointAgent& agent) {
    EXPECT_EQ(agent.Get3DPosition(agent.GetValue(), place), 1);
    EXPECT_EQ(agent.Get3DPosition(nullptr, place), 0);
  });
  ASSERT_TRUE(table.IsTaken({20, 70, 0}));
  EXPECT_LT(place.DistanceTo({20, 70, 0}), 0.01);
}

TEST(SmallAgentsTest, ThePointerMovesOnAPlaneHalfwayThroughTheView) {
  AgentTable table;
  table.hand.Look({0, 1, 0}, {0, 0, 1});
  table.hand.Scale(1);
  table.hand.Centre(VEXMathPoint());
  VEXKyPointerAcquisition& agent = table.Ask(new VEXKyPointerAcquisition("Pointer"));
  table.hand.Move({10, 0, 20});
  table.hand.Move({-35, 0, 15});
  EXPECT_GT(table.values, 0);
  const int moves = table.values;
  table.hand.Down();
  table.hand.Up();
  EXPECT_EQ(table.values, moves);
  VEXMathPlane plane;
  double u, v;
  VEXMathPoint eye;
  VEXProjectionType projection;
  agent.GetData(plane, u, v, eye, projection);
  EXPECT_NEAR(u, -35, 0.01);
  EXPECT_NEAR(v, 15, 0.01);
  EXPECT_NEAR(plane.GetOrigin().y, 0, 0.01); // the near and the far plane are as far from the target
  EXPECT_LT(eye.y, 0);
  EXPECT_EQ(projection, VEXParallelProjection);
}
