/*
 * Checks a manipulator that holds a whole grid of points, of which the mouse takes one at a time.
 * The set tells its owner which row and column is to move and by how much; the owner here adds
 * that to the grid and gives the grid back, so the set shows the result. Selection is kept apart
 * from movement, in an object of its own that clicks, drags and menu items change. Freezing,
 * snapping, disabling and a change of grid all bear on which point is the current one, and that is
 * mostly read back through GetMove.
 */
#include "PointHand.h"
#include "VEXIKySelManipulator.h"
#include "VEXIKySnapVisu.h"
#include "VEXKyContextManager.h"
#include "VEXKySetOfPTs.h"

using testing::ElementsAre;

namespace {

/// 5 x 6 points, one each 50 mm: rows run along X, columns along Y.
VEXMathGridOfPoints Grid() {
  VEXMathGridOfPoints grid(5, 6);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 6; ++j)
      grid.SetPoint(i, j, VEXMathPoint(50 * i - 100, 50 * j - 125, 0));
  return grid;
}

/// A set whose owner writes each move back.
struct Points : PointHand {
  explicit Points(const VEXMathTransformation& placement = {}, VEXKyPTSupportType support = VEXKyCompassPlane)
      : PointHand(placement) {
    set->Build();
    set->SetPosition(Grid());
    set->SetManipulationSupport(support, nullptr);
    // Other senders and other notifications are passed over: the move is valid for the
    // modification just told, and adding it at the begin or end as well would count it twice.
    ear.Then([this](VEXCommand* from, VEXNotification* told) {
      if (from != set || told->IsA() != moves)
        return;
      int row = 0, column = 0;
      VEXMathVector move;
      VEXMathGridOfPoints grid;
      set->GetMove(row, column, move);
      set->GetPosition(grid);
      // Only this one point is changed before the whole grid is written back, so the others keep
      // their exact values, which the comparison in Moved relies on.
      grid.SetPoint(row, column, grid(row, column) + move);
      set->SetPosition(grid);
    });
  }
  /// What has moved since the beginning, as "row column".
  std::vector<std::string> Moved() const {
    const VEXMathGridOfPoints before = Grid();
    VEXMathGridOfPoints now;
    set->GetPosition(now);
    std::vector<std::string> moved;
    for (int i = 0; i < 5; ++i)
      for (int j = 0; j < 6; ++j)
        if (now(i, j) != before(i, j))
          moved.push_back(std::to_string(i) + ' ' + std::to_string(j));
    return moved;
  }
  VEXMathPoint At(int row, int column) const {
    VEXMathPoint point;
    EXPECT_EQ(set->GetPosition(row, column, point), S_OK);
    return point;
  }
  std::string Selected() const {
    const auto selection = [&] {
      VEXKyPTSelection* found = nullptr;
      EXPECT_EQ(set->GetSelection(found), S_OK);
      // GetSelection hands out a reference that the caller must release. Take makes the variable
      // its owner, so it is released when the function returns.
      return VEXVar<VEXKyPTSelection>::Take(found);
    }();
    VEXRawCollint rows, columns;
    selection->GetSelection(rows, columns);
    std::string all;
    // These arrays count from 1, while the rows and columns stored in them count from 0. Each
    // point gives three characters, such as "23 ", so the length of the text divided by 3 is the
    // number of selected points.
    for (int i = 1; i <= rows.Size(); ++i)
      all += std::to_string(rows[i]) + std::to_string(columns[i]) + ' ';
    return all;
  }
  VEXKySetOfPTs* set = new VEXKySetOfPTs(&ear, "Points", 0, 0);
};

} // namespace

TEST(SetOfPointsTest, ADragMovesTheNearestPointAlone) {
  for (const VEXMathTransformation& placement : placements) {
    Points shown(placement);
    // The mouse is first beside point 2 3, so the drag also shows that the point is chosen anew
    // where the button goes down, beside 3 3 at (50, 25). The distance of (2, 2) from the hand is
    // kept: (75, 57) gives (73, 55).
    shown.hand.Move({3, 28, 0});
    shown.hand.Drag({52, 27, 0}, {75, 57, 0}, VEXNoKey, 3);
    ExpectAt(shown.At(3, 3), {73, 55, 0});
    EXPECT_THAT(shown.Moved(), ElementsAre("3 3"));
    EXPECT_THAT(shown.Heard(), ElementsAre(begins, moves, moves, moves, ends));
    EXPECT_EQ(shown.Selected(), "33 ");
    EXPECT_EQ(shown.set->SelectionUpdated(), 1);
  }
}

TEST(SetOfPointsTest, InPerspectiveItTakesThePointThatIsSeenUnderTheMouse) {
  for (const VEXMathTransformation& placement : placements) {
    Points shown(placement, VEXKyScreenPlane);
    VEXMathGridOfPoints hilly = Grid();
    // Heights of up to 80 against a spacing of 50, seen at an angle, shift the points on the
    // screen. The nearest one in the plane of the grid is then often not the one under the mouse.
    for (int i = 0; i < 5; ++i)
      for (int j = 0; j < 6; ++j)
        hilly(i, j).z = 80 * std::sin(i * 1.3) * std::cos(j * 0.9);
    shown.set->SetPosition(hilly);
    shown.hand.Look(placement * VEXMathDirection(0.3, 0.6, -0.7), placement * VEXMathK, true);
    for (int i = 0; i < 5; ++i)
      for (int j = 0; j < 6; ++j) {
        shown.hand.Move(hilly(i, j));
        // The indices start at -1, so that a call which sets nothing cannot pass for point 0 0.
        int row = -1, column = -1;
        VEXMathVector move;
        shown.set->GetMove(row, column, move);
        EXPECT_EQ(10 * row + column, 10 * i + j);
      }
  }
}

TEST(SetOfPointsTest, OnMeshLinesItGoesTowardsANeighbour) {
  for (const VEXMathTransformation& placement : placements) {
    Points shown(placement, VEXKyMeshLines);
    shown.hand.Move({-100, -110, 0});
    // The hand goes (11, 20), but a mesh line leads only to a neighbour. The upward one is
    // followed for 20, from -125 to -105.
    shown.hand.Drag({-101, -110, 0}, {-90, -90, 0}); // of the corner, upwards
    ExpectAt(shown.At(0, 0), {-100, -105, 0});
    VEXMathVector* ways = nullptr;
    short count = 0;
    // Row 4 is the last one, so there is a neighbour on one side in X only. The opposite way is
    // given all the same, which makes four directions on a border too.
    ASSERT_EQ(shown.set->ComputeManipulationDirections(4, 2, VEXKyMeshLines, ways, count), S_OK);
    ASSERT_EQ(count, 4);
    EXPECT_THAT(std::vector(ways, ways + count), ElementsAre(VEXMathVector(50, 0, 0), VEXMathVector(-50, 0, 0),
                                                             VEXMathVector(0, 50, 0), VEXMathVector(0, -50, 0)));
    // The array is made by the call and belongs to the caller.
    delete[] ways;
  }
}

TEST(SetOfPointsTest, ClicksSelect) {
  Points shown;
  const auto click = [&](int row, int column, VEXKeys keys) {
    // One millimetre beside the point itself: row 2, column 3 gives (1, 25).
    const VEXMathPoint at(50 * row - 99, 50 * column - 125, 0);
    shown.hand.Move(at);
    shown.hand.Click(at, keys);
    return shown.Selected();
  };
  EXPECT_EQ(click(2, 3, VEXNoKey), "23 ");
  // Shift takes the block between the last clicked point and this one: rows 2 to 4 by columns 3
  // down to 1, nine points, in order from the first corner.
  EXPECT_EQ(click(4, 1, VEXShift), "23 22 21 33 32 31 43 42 41 ");
  EXPECT_EQ(click(2, 2, VEXNoKey), "22 ");
  // Control turns a single point over and keeps the rest: 0 0 is added here, and 2 2 is taken out
  // by the next click.
  EXPECT_EQ(click(0, 0, VEXControl), "22 00 ");
  EXPECT_EQ(click(2, 2, VEXControl), "00 ");
  EXPECT_TRUE(shown.Moved().empty());

  shown.hand.RightClick({1, 25, 0});
  shown.hand.Choose("MenuSelectAllPointsTitle");
  EXPECT_EQ(shown.Selected().size(), 30u * 3);
  // A drag that begins on an unselected point makes it the selection; on a selected one it must
  // leave the other 29 as they are.
  shown.hand.Drag({1, 25, 0}, {10, 25, 0});
  EXPECT_EQ(shown.Selected().size(), 30u * 3) << "it began on a selected one";
  EXPECT_EQ(shown.set->SelectionUpdated(), 0);
  shown.hand.RightClick({10, 25, 0});
  shown.hand.Choose("MenuDeselectAllPointsTitle");
  EXPECT_EQ(shown.Selected(), "");
}

TEST(SetOfPointsTest, AFrozenPointSnapsOntoItsTarget) {
  for (unsigned char anywhere : {1, 0}) {
    Points shown;
    shown.hand.Move({1, 25, 0}); // 2 3
    // What the mouse points at is asked for while the set is disabled. It is enabled again before
    // snapping, which has to move a point.
    shown.set->Disable(nullptr, nullptr);
    const VEXIKySelManipulator_var pointed(shown.set);
    const VEXIKySnapVisu_var snapped(shown.set);
    ASSERT_TRUE(pointed && snapped);
    VEXMathGridOfPoints grid;
    pointed->GetSelPosition(grid);
    EXPECT_EQ(grid.GetNbRows(), 5);
    shown.set->Enable(nullptr, nullptr);

    snapped->SetSnapMode(anywhere);
    EXPECT_EQ(snapped->ComputeSnap(), E_FAIL) << "nothing is frozen";
    EXPECT_EQ(snapped->FreezeSnapSelection(1, 0), E_FAIL);
    // Snapping needs a frozen selection. The call before this one, with 0 as its second argument,
    // did not freeze anything.
    EXPECT_EQ(snapped->FreezeSnapSelection(1, 1), S_OK);
    auto* target = static_cast<VEXMathPoint*>(std::malloc(sizeof(VEXMathPoint)));
    *target = VEXMathPoint(-80, -70, 30);
    shown.set->SetSnapTarget(target, 1);
    VEX3DRep* rep = nullptr;
    EXPECT_EQ(snapped->CreateSelectSnapRep(rep), S_OK);
    // The representation belongs to the caller, who has to destroy it.
    rep->Destroy();
    EXPECT_EQ(snapped->ComputeSnap(), S_OK);
    // With mode 1 the point takes the target as it is, height included. With 0 it stays in its
    // plane: x and y are taken over, and z remains 0.
    ExpectAt(shown.At(0, 0), anywhere ? VEXMathPoint(-80, -70, 30) : VEXMathPoint(-80, -70, 0));
    EXPECT_EQ(shown.Selected(), "00 ");
  }
}

TEST(SetOfPointsTest, AFrozenPointIsKeptWhereverTheMousePasses) {
  Points shown;
  // The same menu item freezes and releases, so the second call undoes the first.
  const auto freezeOrNot = [&](const VEXMathPoint& at) {
    shown.hand.RightClick(at);
    shown.hand.Choose("Freeze");
  };
  shown.hand.Move({1, 25, 0}); // 2 3
  freezeOrNot({1, 25, 0});
  shown.hand.Move({51, -25, 0}); // 3 2
  // The drag begins beside 3 2, but its way of 10 goes to the frozen 2 3, which moves from 0 to
  // 10.
  shown.hand.Drag({51, -25, 0}, {61, -25, 0});
  ExpectAt(shown.At(2, 3), {10, 25, 0});
  EXPECT_THAT(shown.Moved(), ElementsAre("2 3"));
  // This is beside point 1 1. Releasing must work from there too, and must leave nothing frozen in
  // place of 2 3.
  freezeOrNot({-49, -75, 0});
  shown.hand.Move({51, -25, 0});
  shown.hand.Drag({51, -25, 0}, {61, -25, 0});
  ExpectAt(shown.At(3, 2), {60, -25, 0});
  EXPECT_THAT(shown.Moved(), ElementsAre("2 3", "3 2"));
}

TEST(SetOfPointsTest, AFrozenPointThatIsHiddenLetsTheMouseTakeAnother) {
  Points shown;
  shown.hand.Move({1, 25, 0}); // 2 3
  shown.hand.RightClick({1, 25, 0});
  shown.hand.Choose("Freeze");
  shown.hand.Move({51, -25, 0}); // 3 2
  // A hidden point could not be seen to move, so it must no longer hold the mouse, though it was
  // never released.
  shown.set->SetPTShowMode(0);
  shown.hand.Move({52, -25, 0});
  shown.hand.Drag({51, -25, 0}, {61, -25, 0});
  EXPECT_THAT(shown.Moved(), ElementsAre("3 2"));
}

TEST(SetOfPointsTest, ItFollowsAnotherGridAndRefusesABadOne) {
  Points shown;
  shown.hand.Move({101, 125, 0}); // 4 5
  // Point 4 5 does not exist in a grid of 2 x 3. The current indices are drawn back to its last
  // point, 1 2, so that they do not reach outside it.
  EXPECT_EQ(shown.set->SetPosition(VEXMathGridOfPoints(2, 3)), S_OK);
  int row = 0, column = 0;
  VEXMathVector move;
  shown.set->GetMove(row, column, move);
  EXPECT_EQ(row * 10 + column, 12);
  VEXMathGridOfPoints bad(2, 3);
  bad.SetPoint(0, 0, VEXMathPoint(std::nan(""), 0, 0));
  // One bad coordinate refuses the whole grid, and the old one stays. The next two calls count on
  // this: row 2 is outside it, while 1 2 can still be moved from the origin.
  EXPECT_EQ(shown.set->SetPosition(bad), E_FAIL);
  EXPECT_EQ(shown.set->SetMove(2, 0, {1, 0, 0}), E_FAIL);
  EXPECT_EQ(shown.set->SetMove(1, 2, {1, 0, 0}), S_OK);
  ExpectAt(shown.At(1, 2), {1, 0, 0}, 1e-9);
  // With no points at all the indices go back to 0 0.
  shown.set->SetPosition(VEXMathGridOfPoints());
  shown.set->GetMove(row, column, move);
  EXPECT_EQ(row * 10 + column, 0);
}

TEST(SetOfPointsTest, DisabledItTellsWhereTheMouseIs) {
  for (const VEXMathTransformation& placement : placements) {
    Points shown(placement);
    VEXVar<VEXKyContextManager> context;
    VEXKyContextManager::GetContextualManager(*context.Out());
    context->SetContext(1); // what is disabled can be picked
    shown.set->Disable(nullptr, nullptr);
    // A full gesture is made on the disabled set and must move nothing. The mouse then stops
    // beside 2 2, and this last place is what has to be told.
    shown.hand.Move({52, 27, 0});
    shown.hand.Drag({52, 27, 0}, {80, 40, 0});
    shown.hand.Move({3, -20, 0});
    EXPECT_TRUE(shown.Moved().empty());
    const VEXIKySelManipulator_var pointed(shown.set);
    int row = 0, column = 0;
    VEXMathPoint point;
    VEXKySelManipulatorType type = VEXKySelManipulatorNone;
    pointed->GetSelPosition(row, column);
    pointed->GetSelPosition(point);
    pointed->GetManipulatorSelType(type);
    EXPECT_EQ(row * 10 + column, 22);
    ExpectAt(point, {0, -25, 0}, 1e-9);
    EXPECT_EQ(type, VEXKySelManipulatorPoint);
    VEXMathPoint* points = nullptr;
    // One point is pointed at, so the form that asks for an array of points fails.
    EXPECT_EQ(pointed->GetSelPosition(points, row), E_FAIL);
  }
}

TEST(SetOfPointsTest, AlongTheNormalOfItsElementAPointRises) {
  for (const VEXMathTransformation& placement : placements) {
    Points shown(placement);
    // The flat grid serves as poles, so the sheet lies in z = 0 and its normal is Z everywhere.
    const VEXISpecObject_var sheet = shown.hand.AddSurface(Grid(), 3, 3);
    // From above, the normal would be seen from its end. At 45 degrees it has a length on the
    // screen and can be drawn along from 10 to 50, which lifts the point by 40.
    shown.hand.Look(placement * VEXMathDirection(0, 1, -1), placement * VEXMathDirection(0, 1, 1));
    shown.hand.Scale(1);
    shown.hand.Centre({0, 0, 0});
    shown.set->SetManipulationSupport(VEXKyElementNormal, sheet);
    shown.hand.Move({0, 25, 0});
    shown.hand.Drag({0, 25, 10}, {0, 25, 50});
    ExpectAt(shown.At(2, 3), {0, 25, 40});
    EXPECT_THAT(shown.Moved(), ElementsAre("2 3"));
  }
}

TEST(SetOfPointsTest, ItMayEndWhileAPointIsDragged) {
  Points shown;
  // The set ends at the very first notification, before any move is told. Neither a modification
  // nor an end may follow, and the mouse moves that come after must not reach it.
  shown.ear.Then([&](VEXCommand* from, VEXNotification* told) {
    if (from == shown.set && told->IsA() == begins)
      shown.set->CleanDependancies(), shown.set->RequestDelayedDestruction();
  });
  shown.hand.Move({52, 27, 0});
  shown.hand.Drag({52, 27, 0}, {80, 40, 0});
  shown.hand.Move({3, -20, 0});
  EXPECT_THAT(shown.Heard(), ElementsAre(begins));
}

TEST(SetOfPointsTest, ASelectionThatItIsGivenLearnsTheSizeOfTheGrid) {
  Points shown;
  // A new selection has no size yet. Without learning it from the grid it could neither take a
  // point nor know what all points are; the click, the drag and the menu item each depend on it.
  shown.set->SetSelection(VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection));
  shown.hand.Move(shown.At(1, 1));
  shown.hand.Click(shown.At(1, 1), VEXControl);
  EXPECT_EQ(shown.Selected(), "11 ");
  shown.hand.Move(shown.At(3, 3));
  // This drag starts on an unselected point, so 3 3 replaces 1 1.
  shown.hand.Drag(shown.At(3, 3), shown.At(3, 3) + VEXMathVector(5, 5, 0));
  EXPECT_EQ(shown.Selected(), "33 ");
  shown.hand.RightClick(shown.At(3, 3));
  shown.hand.Choose("MenuSelectAllPointsTitle");
  EXPECT_EQ(shown.Selected().size(), 30u * 3);
}

TEST(SelectionOfPointsTest, MinusOneStandsForWholeLines) {
  VEXKyPTSelection selection;
  // With no points there is none that is unselected, so the whole counts as selected. Selecting it
  // then changes nothing, which is answered with E_FAIL.
  EXPECT_EQ(selection.IsSelected(-1, -1), 1);
  EXPECT_EQ(selection.SetSelected(-1, -1, 1), E_FAIL);
  selection.SetNumberOfPoints(3, 4);
  // All rows of column 2, three points.
  selection.SetSelected(-1, 2, 1);
  EXPECT_EQ(selection.IsSelected(-1, 2), 1);
  EXPECT_EQ(selection.SetSelected(1, 2, 0), S_OK);
  // The point is already out, so nothing changes and the call fails. A line counts as selected
  // only if all its points are, so column 2 no longer does.
  EXPECT_EQ(selection.SetSelected(1, 2, 0), E_FAIL);
  EXPECT_EQ(selection.IsSelected(-1, 2), 0);
  selection.SetSelected(-1, -1, 1);
  int total = 0, selected = 0;
  // All 12 points are selected, then a row is cut off. The selected points in it must go as well,
  // or 12 would be counted out of a total of 8.
  selection.SetNumberOfPoints(2, 4);
  selection.GetSelectionInfo(total, selected);
  EXPECT_EQ(total, 8);
  EXPECT_EQ(selected, 8);
}
