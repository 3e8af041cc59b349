/*
 * Checks small agents one after the other: what they accept, which clicks they take and what they
 * report. Some tests start the agent in a table and feed it moves and clicks, others call
 * CheckPath through IsAccepted without any command running. The last two look at boxes and check
 * which cell is meant beside a border or a corner, first for the mouse passing over it and then
 * for the click.
 */
#include "Asking.h"
#include "VEXFeatureFace.h"
#include "VEXIKyEditableFeature.h"
#include "VEXIREdge.h"
#include "VEXIRSur.h"
#include "VEXKernelBridge.h"
#include "VEXKyEmptyAgent.h"
#include "VEXKyFeatureEditionAgent.h"
#include "VEXKyLinePlaneSelAgent.h"
#include "VEXKyModelServices.h"
#include "VEXKyPathAndPointAgent.h"
#include "VEXKyPointerAcquisition.h"
#include "VEXKyTopologyServices.h"
#include "VEXPartContainer.h"
#include "VEXStartUp.h"

#include <BRepPrimAPI_MakeBox.hxx>
#include <gtest/gtest.h>

namespace {

/// A type of features that decide themselves whether they are edited.
struct Deciding : VEXFeatureFace<Deciding, VEXIKyEditableFeature> {
  static constexpr const char* Extends = "DecidingFeature";
  // Static, so that a test can change the answer without reaching the instance behind the feature.
  static inline int answer = 0;
  HRESULT SetEdited(int) override { return S_OK; }
  HRESULT IsEditable(int& editable) override {
    editable = answer;
    return S_OK;
  }
};
// Initialised with the program, so the interface is bound before a test creates such a feature.
const VEXFillDictionary deciding = VEXBind<Deciding, VEXIKyEditableFeature>();

// An agent refuses a path by returning null from CheckPath, and that is what is tested here.
bool IsAccepted(VEXPathElementAgent& agent, const VEXISpecObject_var& feature) {
  const auto path = VEXPathElement_var::Take(BuildPathFromSpec(feature));
  return static_cast<bool>(VEXPathElement_var::Take(agent.CheckPath(path, 0)));
}

} // namespace

TEST(SmallAgentsTest, TheEmptyAgentHearsOfClicksOnNothingAlone) {
  AgentTable table;
  table.AddSheet({-100, -100, 0}, 100);
  VEXKyEmptyAgent& agent = table.Ask(new VEXKyEmptyAgent("Empty"));
  // The sheet covers -100 to 0 in x and y, so (30, 30) is beside it and (-30, -30) is on it.
  EXPECT_TRUE(table.IsTaken({30, 30, 0}));
  EXPECT_FALSE(table.IsTaken({-30, -30, 0}));
  EXPECT_EQ(agent.GetValue(), nullptr);
  EXPECT_FALSE(table.IsTaken({30, 30, 0}, VEXControl));
  // Moves over nothing must not count as values, so the number has to stay as it is here.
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
  // The type has to be declared before Find can give it to Create.
  VEXStartUp::Declare(Deciding::Extends, "Tests.feat");
  const VEXISpecObject_var feature = static_cast<VEXSpecObject*>(
      table.hand.Document()->GetPartContainer()->Create(*VEXStartUp::Find(Deciding::Extends), "Deciding"));
  // The same feature is refused with 0 and accepted with 1, so the answer is asked for anew at
  // each check.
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
  // The middle point is off the straight way between the ends, so this curve cannot pass for a
  // line.
  EXPECT_FALSE(IsAccepted(agent, table.hand.AddCurve({{0, 0, 0}, {5, 5, 0}, {10, 0, 0}})));
  EXPECT_FALSE(IsAccepted(agent, table.hand.Add(CreateVertexFromPoint(factory->CreatePoint({1, 2, 3})))));
  EXPECT_EQ(agent.DecodeSpec(nullptr), 0);
}

TEST(SmallAgentsTest, APickedPlaceIsToldInThePart) {
  AgentTable table;
  table.AddSheet({0, 0, 0}, 100);
  // The part is moved, yet the place is expected in the coordinates it was clicked with, which are
  // those of the part.
  table.hand.Place(Elsewhere());
  VEXMathPoint place;
  table.Ask<VEXKyPathAndPointAgent>(new VEXKyPathAndPointAgent("Place"), [&place](VEXKyPathAndPointAgent& agent) {
    EXPECT_EQ(agent.Get3DPosition(agent.GetValue(), place), 1);
    // This call comes last, so the distance check after the click also shows that a failed call
    // leaves place alone.
    EXPECT_EQ(agent.Get3DPosition(nullptr, place), 0);
  });
  ASSERT_TRUE(table.IsTaken({20, 70, 0}));
  EXPECT_LT(place.DistanceTo({20, 70, 0}), 0.01);
}

TEST(SmallAgentsTest, ThePointerMovesOnAPlaneHalfwayThroughTheView) {
  AgentTable table;
  // Looking along y with z upwards makes u the x and v the z of a place, so the last move to (-35,
  // 0, 15) has to give u = -35 and v = 15.
  table.hand.Look({0, 1, 0}, {0, 0, 1});
  table.hand.Scale(1);
  table.hand.Centre(VEXMathPoint());
  VEXKyPointerAcquisition& agent = table.Ask(new VEXKyPointerAcquisition("Pointer"));
  table.hand.Move({10, 0, 20});
  table.hand.Move({-35, 0, 15});
  EXPECT_GT(table.values, 0);
  const int moves = table.values;
  // Pressing and releasing the button without a move must not give another value.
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

/// A box seen over one of its edges, which runs upwards in the middle of the view.
TEST(SmallAgentsTest, BesideABorderTheFaceSeenThereIsMeantUnlessSomebodyAsksForBorders) {
  // Asks for faces and edges in the same state, so that both agents compete for one click.
  struct Both : VEXStateCommand {
    Both() : VEXStateCommand("Both") {}
    void BuildGraph() override {
      for (VEXPathElementAgent* agent : {faces, edges})
        GetInitialState("Both")->AddDialogAgent(agent);
    }
    VEXPathElementAgent *faces = new VEXPathElementAgent("Faces", VEXIRSur::ClassName(), 0x20000),
                        *edges = new VEXPathElementAgent("Edges", VEXIREdge::ClassName(), 0x20000);
  };
  AgentTable table;
  table.hand.Add(VEXBodyOf(table.hand.Factory(), BRepPrimAPI_MakeBox(100, 100, 100).Solid()));
  table.hand.Look({-1, 0, -1}, {0, 1, 0});
  table.hand.Scale(1);
  table.hand.Centre({100, 50, 100});
  // The edge runs up column 400 and ends 50 above the centre, at row 250. Each spot is thus 2
  // pixels beside the edge, and besideCorner is also 2 below its end.
  const VEXSpot onTop(398, 300), besideCorner(398, 252), onSide(402, 300);
  VEXMathPoint middle;
  const auto look = [&middle](VEXPathElement* path) {
    // Anything that is not a cell leaves the origin here, which is far from every expected centre.
    middle = {};
    if (const VEXCell_var cell = path)
      cell->GetCentre(middle);
  };
  table.Ask<VEXPathElementAgent>(new VEXPathElementAgent("Face", VEXIRSur::ClassName(), 0x20000),
                                 [&](VEXPathElementAgent& agent) { look(agent.GetValue()); });
  for (const auto& [spot, face] : {std::pair(onTop, VEXMathPoint(50, 50, 100)),
                                   {besideCorner, VEXMathPoint(50, 50, 100)},
                                   {onSide, {100, 50, 50}}}) {
    table.hand.Move(spot);
    look(table.hand.Editor()->GetPSO()->GetElement(1));
    // The centre of the edge is 50 away from that of either face, so a tolerance of 20 tells them
    // apart.
    EXPECT_LT(middle.DistanceTo(face), 20);
    // Forgets what the move gave, so only the callback of the click can fill it again.
    middle = {};
    EXPECT_TRUE(table.IsTaken(spot));
    EXPECT_LT(middle.DistanceTo(face), 20);
  }
  auto* command = new Both;
  table.hand.Start(command);
  table.hand.Click(onTop);
  // The same spot gave the face when faces alone were asked for. Now an agent wants edges, so the
  // edge beside it wins.
  EXPECT_FALSE(command->faces->GetValue());
  EXPECT_TRUE(command->edges->GetValue());
}

/// A box seen from above, and one so small that no place on its edges is far from a corner.
TEST(SmallAgentsTest, BesideACornerTheNearestBorderIsMeantUnlessSomebodyAsksForCorners) {
  AgentTable table;
  table.hand.Add(VEXBodyOf(table.hand.Factory(), BRepPrimAPI_MakeBox(100, 100, 100).Solid()));
  table.hand.Add(VEXBodyOf(table.hand.Factory(), BRepPrimAPI_MakeBox(gp_Pnt(-50, -50, 0), 4, 4, 4).Solid()));
  VEXMathPoint middle;
  const auto look = [&middle](VEXPathElement* path) {
    middle = {};
    if (const VEXCell_var cell = path)
      cell->GetCentre(middle);
  };
  // The first two spots are 2 away from the corner, each on another edge. The third is the middle
  // of an edge 4 long, so it is just as near to both its corners.
  const VEXMathPoint corner(100, 100, 100), alongX(98, 100, 100), alongY(100, 98, 100), small(-46, -48, 4);
  const struct {
    const char* type;
    VEXMathPoint spot, taken;
  } cases[] = {{VEXIREdge::ClassName(), alongX, {50, 100, 100}},
               {VEXIREdge::ClassName(), alongY, {100, 50, 100}},
               {VEXIREdge::ClassName(), small, small},
               {VEXVertex::ClassName(), alongX, corner}};
  for (const auto& c : cases) {
    table.Ask<VEXPathElementAgent>(new VEXPathElementAgent("Cell", c.type, 0x20000),
                                   [&](VEXPathElementAgent& agent) { look(agent.GetValue()); });
    // The mouse first passes over other places, the neighbouring edge among them, since the result
    // must depend on the present spot and not on what was met before.
    for (const VEXMathPoint& before : {VEXMathPoint(), alongX, alongY})
      table.hand.Move(before);
    table.hand.Move(c.spot);
    look(table.hand.Editor()->GetPSO()->GetElement(1));
    EXPECT_LT(middle.DistanceTo(c.taken), 1e-3) << "seen beforehand";
    middle = {};
    EXPECT_TRUE(table.IsTaken(c.spot));
    EXPECT_LT(middle.DistanceTo(c.taken), 1e-3);
  }
}
