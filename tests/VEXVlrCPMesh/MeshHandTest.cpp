/*
 * Works the handles of a control point net with a simulated mouse and checks what is picked, what
 * the owner is told and what happens to the feature. The fixture puts a net on a sheet of the same
 * size, with a witness as its father that runs a function on each notification. Some tests call
 * the picking directly; others move, drag and use the menu, then read the result from the net. Two
 * tests build a net of the other class and release it themselves.
 */
#include "Nets.h"
#include "VEXDlgMenuItem.h"
#include "VEXDriver.h"
#include "VEXKyCPMeshOnSpec.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXWitness.h"

namespace {

/// A person before a sheet of 4 by 4 control points, 10 mm apart, seen from above at 5 pixels a millimetre.
struct MeshHand : testing::Test {
  // The net is built before it gets its points and its support, and the filter lets both points
  // and lines be picked.
  MeshHand() {
    hand.Look({0, 0, -1}, {0, 1, 0});
    hand.Scale(0.2);
    hand.Centre({15, 15, 0});
    mesh->Build();
    mesh->SetPosition(Net(4, 4));
    mesh->SetSupport(sheet);
    mesh->SetManipulationFilter(VEXKyPointsAndMeshLines);
    mesh->SetManipulationSupport(VEXKyScreenPlane, {});
  }
  // The net is given up by request and not deleted here; the view and the witness are members and
  // still exist at this moment.
  ~MeshHand() override { mesh->RequestDelayedDestruction(); }
  /// Row and column that the mouse picks there.
  std::pair<int, int> Pick(const VEXMathPoint& mouse) {
    VEXMathPoint point;
    int row = 0, column = 0;
    // The plane through the origin has the axes of the view, so mouse positions can be given in
    // millimetres of the model.
    picked = mesh->ComputePTPosition(VEXMathPlane(VEXMathO, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0)),
                                     mouse, point, row, column);
    at = point;
    return {row, column};
  }

  // Members are made in this order: the sheet needs the hand, and the net needs the witness as its
  // father.
  VEXWitness ear;
  VEXDriver hand;
  VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
  VEXKyCPMesh* mesh = new VEXKyCPMesh(&ear, 1, 1, 0, 0);
  HRESULT picked = E_FAIL;
  VEXMathPoint at;
};

} // namespace

TEST_F(MeshHand, PointsRowsAndColumnsArePicked) {
  int kind = -1, row = 0, column = 0;
  EXPECT_EQ(Pick({0.2, 0.1, 0}), std::pair(0, 0)); // the first pick, too
  EXPECT_EQ(picked, S_OK);
  // A -1 stands for the whole line: this is row 1, caught between its points at y = 10 and y = 20.
  // As 14 is nearer to 10, the reference column is 1.
  EXPECT_EQ(Pick({10, 14, 0}), std::pair(1, -1));
  mesh->GetManipulatedLineKind(kind);
  mesh->GetReferenceIndices(row, column);
  EXPECT_EQ(std::pair(kind, column), std::pair(int(VEXKyCPMesh::Row), 1));
  EXPECT_EQ(Pick({16, 20, 0}), std::pair(-1, 2)); // nearer to the higher end
  mesh->GetManipulatedLineKind(kind);
  mesh->GetReferenceIndices(row, column);
  // The minus tells that the handle lies before point 2, on the segment that comes from point 1.
  // Plain 2 would mean the segment after it.
  EXPECT_EQ(std::pair(kind, row), std::pair(int(VEXKyCPMesh::Column), -2));
  VEXMathPoint point;
  EXPECT_EQ(mesh->ComputePTPosition(Net(4, 4), -1, 2, point), S_OK);
  EXPECT_NEAR(point.x, 20 - 10. / 3, 1e-9); // a third of the way from there
}

// Beyond row 3 there is no point to aim at, so the way to row 2 is turned round: -10 becomes 10.
TEST_F(MeshHand, AtTheRimOfTheNetTheWayBackStandsForTheOneThatIsMissing) {
  ASSERT_EQ(Pick({30, 14, 0}), std::pair(3, -1));
  VEXMathVector* found = nullptr;
  short count = 0;
  ASSERT_EQ(mesh->ComputeManipulationDirections(3, -1, VEXKyMeshLines, found, count), S_OK);
  // The array comes from the call and belongs to the caller, who frees it as an array.
  const std::unique_ptr<VEXMathVector[]> ways(found);
  ASSERT_EQ(count, 4);
  EXPECT_NEAR(ways[0].x, 10, 1e-9);
  EXPECT_NEAR(ways[1].x, -10, 1e-9);
  EXPECT_NEAR(ways[2].y, 10, 1e-9);
  EXPECT_NEAR(ways[3].y, -10, 1e-9);
}

TEST_F(MeshHand, ADraggedPointTellsItsMove) {
  VEXMathVector move;
  int row = -1, column = -1, moves = 0;
  ear.Then([&](VEXCommand*, VEXNotification* event) {
    if (event != mesh->GetModifyNotification())
      return;
    VEXMathVector step;
    mesh->GetMove(row, column, step);
    // A drag can be told in several notices, so the steps are added up before they are compared
    // with the way of the mouse.
    move = move + step;
    ++moves;
  });
  mesh->SetManipulationFilter(VEXKyPointsOnly);
  hand.Move(VEXMathPoint(10, 20, 0));
  hand.Drag(VEXMathPoint(10, 20, 0), VEXMathPoint(13, 24, 0));
  EXPECT_GT(moves, 0);
  EXPECT_EQ(std::pair(row, column), std::pair(1, 2));
  EXPECT_NEAR(move.x, 3, 0.002);
  EXPECT_NEAR(move.y, 4, 0.002);
}

TEST_F(MeshHand, WithAnotherFilterAFrozenPointIsLetGo) {
  int row = -1, column = -1;
  ear.Then([&](VEXCommand*, VEXNotification* event) {
    VEXMathVector step;
    if (event == mesh->GetModifyNotification())
      mesh->GetMove(row, column, step);
  });
  hand.Move(VEXMathPoint(10, 20, 0));
  hand.RightClick(VEXMathPoint(10, 20, 0));
  hand.Choose("Freeze");
  mesh->SetManipulationFilter(VEXKyPointsOnly);
  // Neither the frozen point 1, 2 nor the passed point 2, 1 may be reported by the drag that
  // follows.
  hand.Move(VEXMathPoint(20, 10, 0)); // only passed
  hand.Move(VEXMathPoint(20, 20, 0));
  hand.Drag(VEXMathPoint(20, 20, 0), VEXMathPoint(23, 24, 0));
  EXPECT_EQ(std::pair(row, column), std::pair(2, 2));
}

TEST_F(MeshHand, OrdersAndContinuitiesAreNamedAsTheirOwnerCountsThem) {
  int u = 0, v = 0, ends[4];
  EXPECT_EQ(mesh->GetOrderValues(u, v), S_OK);
  EXPECT_EQ(std::pair(u, v), std::pair(4, 4));
  int told = 0;
  // The comparison counts as 1 or 0, so other notifications add nothing.
  ear.Then([&](VEXCommand*, VEXNotification* event) { told += event == mesh->GetContinuityNotification(); });
  EXPECT_EQ(mesh->SetContinuityValues(0, 1, 2, -1, 0), S_OK);
  // The last argument 1 keeps the father from hearing of it, so the count stays at 1.
  EXPECT_EQ(mesh->SetContinuityValues(0, 1, 2, -1, 1), S_OK); // silently
  EXPECT_EQ(told, 1);
  mesh->GetContinuityValues(ends[0], ends[1], ends[2], ends[3]);
  EXPECT_THAT(ends, testing::ElementsAre(0, 1, 2, -1));

  ear.Then([&](VEXCommand*, VEXNotification* event) { told += event == mesh->GetOrderNotification(); });
  // The orders are numbers of control points here: 6 and 4 give a net of 6 by 4.
  EXPECT_EQ(mesh->SetOrderValues(6, 4), S_OK);
  EXPECT_EQ(told, 2);
  VEXMathGridOfPoints grid;
  mesh->GetPosition(grid);
  EXPECT_EQ(std::pair(grid.GetNbRows(), grid.GetNbColumns()), std::pair(6, 4)); // the net follows its feature
}

// The second round goes on with the net of the first: a row picked first makes 4 by 4 into 5 by 4,
// then a column makes it 5 by 5. The column at y = 20 is still there, as the first step adds only
// a row.
TEST_F(MeshHand, ARowIsGivenAnotherOrderFromTheMenu) {
  for (const auto& [place, expected] :
       {std::pair(VEXMathPoint(10, 14, 0), std::pair(5, 4)), std::pair(VEXMathPoint(16, 20, 0), std::pair(5, 5))}) {
    hand.Move(place);
    hand.RightClick(place);
    hand.Choose("Increase");
    int u = 0, v = 0;
    mesh->GetOrderValues(u, v);
    EXPECT_EQ(std::pair(u, v), expected);
  }
}

TEST_F(MeshHand, OnASurfaceTheHandleOfASegmentSlidesToTheEndOfAShorterLine) {
  auto* other = new VEXKyCPMeshOnSpec(&ear, 0);
  other->SetSupportFeature(sheet);
  other->Build();
  other->SetPosition(Net(4, 1));
  other->SetManipulationFilter(VEXKyMeshLinesOnly);
  VEXMathPoint point;
  int row = 0, column = 0;
  const VEXMathPlane view(VEXMathO, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0));
  EXPECT_EQ(other->ComputePTPosition(view, {29, 0, 0}, point, row, column), S_OK); // near the end
  // Row and column come from the pick on four points, whose last segment ends at 30. The line of
  // three ends at 20, so the handle moves to its last segment, a third before the end.
  EXPECT_EQ(other->ComputePTPosition(Net(3, 1), row, column, point), S_OK);
  EXPECT_NEAR(point.DistanceTo({20 - 10. / 3, 0, 0}), 0, 1e-6);
  other->RequestDelayedDestruction();
}

TEST_F(MeshHand, NothingStaysInThePart) {
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 0, 0}});
  // Counted after the curve is made, so only what the net itself leaves behind would make a
  // difference.
  const int before = hand.Factory()->GetNumberOfObjects();
  auto* other = new VEXKyCPMeshOnSpec(&ear, 0);
  other->Build();
  other->SetPosition(Net(4, 1));
  EXPECT_EQ(other->SetSupport(curve), S_OK);
  other->CleanDependancies();
  // After the clean-up neither inflexions nor orders can be had, though the net still exists. The
  // numbers are not read after the failure.
  EXPECT_EQ(other->ShowInflexions(1), E_FAIL);
  int u, v;
  EXPECT_EQ(other->GetOrderValues(u, v), E_FAIL);
  other->RequestDelayedDestruction();
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before);
}
