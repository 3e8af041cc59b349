/*
 * Runs a picking command against a simulated mouse and checks what the agent takes and what it
 * leaves on screen. Picking loops on a single state: a value on the agent fires Take, which keeps
 * the value and rearms the agent for the next click. The fixture lays a 100 by 100 sheet into the
 * part, Start centres the view on it and starts the command, and Click boils the kept path down to
 * a place, a dimension and a flag for a new point. Snap mode and dashboard style belong to the
 * settings object from a static getter, so they are changed there and not on the agent.
 */
#include <gtest/gtest.h>

#include "VEXDialogState.h"
#include "VEXDriver.h"
#include "VEXIBRepAccess.h"
#include "VEXIMfPoint.h"
#include "VEXKyAutoDetectFeatureAgent.h"
#include "VEXKyAutoDetectResult.h"
#include "VEXKyDataForNewPoint.h"
#include "VEXKyDetectionNotifications.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyTopologyServices.h"
#include "VEXStateCommand.h"

namespace {

constexpr std::uint64_t OneValue = 0x821000;
constexpr unsigned long LeaveAsPicked = 0x100000;
constexpr unsigned SnapOnDashboard = 0x400;

/// Takes positions or edges, one after the other.
class Picking : public VEXStateCommand {
public:
  explicit Picking(VEXKyAutoDetectAcquType type)
      : VEXStateCommand("Picking"), agent(new VEXKyAutoDetectFeatureAgent("Place", type, OneValue, LeaveAsPicked, 0)) {}
  void BuildGraph() override {
    VEXDialogState* state = GetInitialState("Place");
    state->AddDialogAgent(agent);
    // Leads from the state back to itself, so the command is still asking after a value has been
    // taken and a test can click several times in one run.
    AddTransition(state, state, IsOutputSetCondition(agent), Action(&Picking::Take));
    AddAnalyseNotificationCB(agent, VEXKyMoveOverElementNotif::ClassName(), &Picking::Count);
  }
  int Take(void*) {
    // The value is fetched before the acquisition is initialized again, since from then on the
    // agent is waiting for the next one.
    value = agent->GetValue();
    agent->InitializeAcquisition();
    return 1;
  }
  // Tests compare this count before and after a move to learn whether the mouse was over something
  // the agent accepts.
  void Count(VEXCommand*, VEXNotification*, void*) { ++moves; }

  VEXKyAutoDetectFeatureAgent* agent;
  VEXPathElement_var value;
  int moves = 0;
};

struct AutoDetectFeatureAgentTest : testing::Test {
  AutoDetectFeatureAgentTest() {
    VEXMathGridOfPoints net(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        net(i, j) = {100.0 * i, 100.0 * j, 0};
    // The first index runs along x and the second along y, so net(1, 0) is the corner (100, 0, 0).
    sheet = hand.AddSurface(net);
  }
  void Start(VEXKyAutoDetectAcquType type) {
    hand.Scale(1);
    hand.Centre({50, 50, 0});
    hand.Start(command = new Picking(type));
  }
  void Snap(int mode) { settings->SetAutoDetectSnapMode(mode, 1); }
  /// What a click there takes: its place and the dimension of what it is; a new point has that of what it lies on.
  struct Taken {
    // Values that no click in these tests can give: a click that takes nothing keeps them and so
    // fails a comparison of place, and shows as dimension -2.
    VEXMathPoint point{1e9, 0, 0};
    int dimension = -2;
    bool isNew = false;
  };
  Taken Click(const VEXSpot& spot) {
    // Cleared first, or a click that takes nothing would report the value of the click before.
    command->value = nullptr;
    hand.Click(spot);
    Taken taken;
    // Path elements are counted from 1, so the index equal to the size is the last one, the thing
    // picked itself.
    VEXBaseUnknown* leaf = command->value ? command->value->GetElement(command->value->GetSize()) : nullptr;
    if (const auto* data = dynamic_cast<VEXKyDataForNewPoint*>(leaf))
      return {data->GetMathPoint(), data->GetPointType(), true};
    if (const VEXIBRepAccess_var access = leaf) {
      // A cell is reduced to its centre: a vertex gives its own place, the edge from (100, 0, 0)
      // to (100, 100, 0) gives (100, 50, 0).
      VEXCell_var::Take(access->GetSelectedCell())->GetCentre(taken.point);
      taken.dimension = access->GetDimension();
    } else if (const VEXPoint_var point = leaf) {
      taken = {point->GetMathPoint(), 0};
    }
    return taken;
  }
  VEXISpecObject_var Support() const {
    const auto* result = dynamic_cast<VEXKyAutoDetectResult*>(static_cast<VEXPathElement*>(command->value));
    return result ? result->GetSupportValue() : VEXISpecObject_var();
  }
  // Highlights are recognised by colour 240 alone; the comparison adds 1 for an item of that
  // colour and 0 for another.
  int CountMarks() const {
    int marks = 0;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      marks += item.attributes.GetColor() == 240;
    return marks;
  }

  VEXDriver hand;
  VEXISpecObject_var sheet;
  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  Picking* command = nullptr;
};

} // namespace

TEST_F(AutoDetectFeatureAgentTest, APointIsTakenAsTheUserSnapsWhereverThePartIsShown) {
  // Clicks and expected places are both in coordinates of the part, so the same numbers must hold
  // for either angle.
  for (const double angle : {0.0, 25.0}) {
    hand.Place(VEXMathTransformation(VEXMathVector(30, -20, 70)) *
               VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathI), angle));
    Start(VEXKyAutoDetectPoint);
    // From (70, 40) the corner (100, 0) is 50 mm away and (100, 100) about 67, so snap 2 takes the
    // first. The border x = 100 is 30 mm away and y = 0 is 40, so snap 4 gives (100, 40).
    const struct {
      int snap;
      VEXMathPoint at;
      int dimension;
      bool isNew;
    } cases[] = {{0, {70, 40, 0}, 2, true}, {2, {100, 0, 0}, 0, false}, {4, {100, 40, 0}, 1, true}};
    for (const auto& row : cases) {
      SCOPED_TRACE(testing::Message() << angle << " " << row.snap);
      Snap(row.snap); // while the command runs
      const Taken taken = Click({70, 40, 0});
      EXPECT_LT(taken.point.DistanceTo(row.at), 0.01);
      EXPECT_EQ(taken.dimension, row.dimension);
      EXPECT_EQ(taken.isNew, row.isNew);
      EXPECT_TRUE(Support() == sheet);
    }
    hand.Escape();
  }
}

TEST_F(AutoDetectFeatureAgentTest, OnABentSurfaceThePointIsTheOneUnderTheMouse) {
  // The four inner control points are raised by 150. The net covers x from -200 to -80 and so
  // stays clear of the fixture's sheet, which begins at x = 0.
  VEXMathGridOfPoints net(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      net(i, j) = {-200.0 + 40 * i, 40.0 * j, (i == 1 || i == 2) && (j == 1 || j == 2) ? 150.0 : 0};
  const VEXSurface_var bent = hand.AddSurface(net);
  Start(VEXKyAutoDetectPoint);
  for (const double u : {0.2, 0.45, 0.7}) {
    const VEXMathPoint point = bent->EvalPoint(bent->CreateParam(u, 0.35));
    EXPECT_LT(Click(point).point.DistanceTo(point), 0.01);
  }
}

TEST_F(AutoDetectFeatureAgentTest, WithoutSnappingOnTheDashboardTheSettingIsIgnored) {
  // Clears this one bit and keeps the rest of the style. With it cleared, snap 2 must not pull the
  // click to the corner (100, 0, 0).
  settings->SetDashboardStyle(settings->GetDashboardStyle() & ~SnapOnDashboard, 1);
  Snap(2);
  Start(VEXKyAutoDetectPoint);
  EXPECT_LT(Click({70, 40, 0}).point.DistanceTo({70, 40, 0}), 0.01);
}

TEST_F(AutoDetectFeatureAgentTest, AnExistingPointIsTakenItselfAndAnEndlessPlaneNotAtAll) {
  const VEXISpecObject_var point = hand.Add(CreateVertexFromPoint(hand.Factory()->CreatePoint({-50, 50, 0})));
  hand.Add(hand.Factory()->CreatePlane(VEXMathPlane(VEXMathPoint(200, 50, 0), VEXMathK)));
  Start(VEXKyAutoDetectPoint);
  const Taken taken = Click({-50, 50, 0});
  EXPECT_TRUE(!taken.isNew && taken.point.DistanceTo({-50, 50, 0}) < 1e-9 && !Support());
  // Read after the click on the point, so that whatever the plane would add to the count shows up
  // below.
  const int moves = command->moves;
  hand.Move({200, 50, 0});
  hand.Move({201, 50, 0});
  EXPECT_EQ(Click({202, 50, 0}).dimension, -2);
  EXPECT_EQ(command->moves, moves);
  EXPECT_EQ(CountMarks(), 0);
}

TEST_F(AutoDetectFeatureAgentTest, TheNearestEdgeOfASurfaceIsTakenAsAWire) {
  Start(VEXKyAutoDetectWire);
  // The edge x = 100 is 30 mm from the click and y = 100 is 40 mm, so the first is expected, known
  // by its middle.
  const Taken taken = Click({70, 60, 0});
  EXPECT_EQ(taken.dimension, 1);
  EXPECT_LT(taken.point.DistanceTo({100, 50, 0}), 0.01);
}

TEST_F(AutoDetectFeatureAgentTest, TheEndOfTheCommandLeavesNoMark) {
  Snap(4);
  Start(VEXKyAutoDetectPoint);
  // Counted while the command runs but before the first move, so the objects that highlighting
  // makes are not in it and must be gone after Escape.
  const int objects = hand.Factory()->GetNumberOfObjects();
  hand.Move({70, 40, 0});
  const int moves = command->moves;
  hand.Move({71, 40, 0});
  EXPECT_EQ(command->moves, moves + 1);
  EXPECT_GT(CountMarks(), 0);
  hand.Escape();
  EXPECT_EQ(CountMarks(), 0);
  EXPECT_TRUE(hand.Editor()->GetISO()->GetElements().empty() && hand.Editor()->GetPSO()->GetSize() == 0);
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), objects);
  Snap(2); // nobody listens any more
}
