/*
 * Checks how a selection in one mesh is carried to the meshes joined to it. A test adds its nets,
 * then calls FindLinks, then names the manipulated point and updates; the outcome is read as text
 * with a row and a column digit per point, or as the list of meshes in the chain. Where a line is
 * meant, -1 stands for the index that runs.
 */
#include "Nets.h"

namespace {

// Mesh 2 joins 1 at its last column, mesh 3 at its last row, and mesh 4 touches it at the corner
// (20, 20).
struct Four : Engine { // 3 x 3 points each, around (20, 20)
  Four() {
    for (const VEXMathPoint& at : {VEXMathPoint(0, 0, 0), {0, 20, 0}, {20, 0, 0}, {20, 20, 0}})
      Add(Net(3, 3, at));
    FindLinks();
  }
  void Update(int mesh, int row, int column, int flags = 0) {
    global->SetManipulatedPoint(mesh, row, column);
    EXPECT_EQ(global->UpdateSelectionWithGlobalOption(flags, links, chain, lines), S_OK);
  }
};

} // namespace

TEST(SelectionOfLinkedTest, APointOnABorderIsSelectedBeyondIt) {
  Engine engine; // joined at their first rows, one runs backwards
  engine.Add(Net(4, 4));
  // Point (0, j) lies at y = 30 - 10j, so column 1 of the first mesh meets column 2 of this one.
  engine.Add(Net(4, 4, {0, 30, 0}, -X, -Y));
  engine.FindLinks();
  engine.Select(1, 0, 1);
  engine.Select(2, 3, 3);
  // Not clearing comes first, as clearing drops the 33 that the first pass has to find.
  for (const bool clears : {false, true}) {
    engine.global->SetClearOtherSelections(clears);
    engine.global->SetManipulatedPoint(1, 0, 1);
    engine.global->UpdateSelectionWithGlobalOption(0, engine.links, engine.chain, engine.lines);
    EXPECT_EQ(engine.Selected(2), clears ? "02" : "02 33");
  }
}

TEST(SelectionOfLinkedTest, ACornerIsSelectedInAllMeshesThatHaveIt) {
  Four engine;
  engine.Select(1, 2, 2);
  engine.Select(1, 2, 1);
  // (2, 2) of mesh 1 lies at (20, 20), which is 20, 02 and 00 in the others. Its (2, 1) lies on
  // the border to 3 alone and becomes 01 there.
  engine.Update(1, 2, 2);
  EXPECT_EQ(engine.Selected(2), "20");
  EXPECT_EQ(engine.Selected(3), "01 02");
  EXPECT_EQ(engine.Selected(4), "00");
}

TEST(SelectionOfLinkedTest, LinesThatCrossAJointAreSelectedBeyondIt) {
  Four engine;
  engine.Select(1, -1, 1);
  engine.Select(3, -1, 1); // left from before: emptied first
  engine.Select(3, 2, 2);
  engine.Update(1, -1, 1);
  EXPECT_EQ(engine.Selected(3), "01 11 21");
  EXPECT_EQ(engine.Selected(2) + engine.Selected(4), "");
  EXPECT_THAT(ListOf(engine.chain), testing::ElementsAre(1, 3));
  engine.Selection(1)->Empty();
  engine.Update(1, -1, 1, 4); // the line is deselected beyond, too
  EXPECT_EQ(engine.Selected(3), "");
}

TEST(SelectionOfLinkedTest, APointThatMeshesShareIsSelectedInBothWhateverLineIsDragged) {
  Four engine;
  engine.Select(1, -1, 2); // the border to 2
  engine.Select(1, 1, -1);
  engine.Update(1, 1, -1);
  // Column 0 comes from the selected border, row 1 from the dragged line that crosses it. Mesh 3
  // gets just the end of the border that it shares, its 02.
  EXPECT_EQ(engine.Selected(2), "00 10 11 12 20");
  EXPECT_EQ(engine.Selected(3), "02");
}

TEST(SelectionOfLinkedTest, BorderSelectionsAreCarriedOverAndNothingIsDeselected) {
  Four engine;
  engine.Select(1, -1, 2); // the whole border to 2, which goes on between 3 and 4
  engine.Select(4, 1, 1);
  engine.Select(4, 2, 0);
  // Needs no manipulated point. The border runs on as column 2 of mesh 3 and column 0 of mesh 4,
  // whose 11 stays selected.
  EXPECT_EQ(engine.global->PropagateBorderSelection(engine.links), S_OK);
  EXPECT_EQ(engine.Selected(2), "00 10 20");
  EXPECT_EQ(engine.Selected(3), "02 12 22");
  EXPECT_EQ(engine.Selected(4), "00 10 11 20");
}

TEST(SelectionOfLinkedTest, AClosedRingIsWalkedOnce) {
  Engine engine;
  const VEXMathPoint corners[] = {{0, 0, 0}, {20, 0, 0}, {20, 20, 0}};
  for (int k = 0; k < 3; ++k) {
    // Divided by 20, two steps of ten reach the next corner, also along the longer diagonal.
    const VEXMathVector way = (corners[(k + 1) % 3] - corners[k]) / 20;
    engine.Add(Net(3, 3, corners[k], way, {0, 0, 1}), true);
  }
  engine.FindLinks();
  engine.global->SetManipulatedPoint(1, -1, 1);
  engine.global->UpdateSelectionWithGlobalOption(4, engine.links, engine.chain, engine.lines);
  // The third mesh leads back to the first, which must not be entered again.
  EXPECT_THAT(ListOf(engine.chain), testing::UnorderedElementsAre(1, 2, 3));
}

TEST(SelectionOfLinkedTest, AnEmptyMeshHasNoBorderToSelect) {
  Engine engine;
  engine.Add(Net(3, 3), true);
  engine.Add({});
  engine.FindLinks();
  engine.global->SetManipulatedPoint(2, 0, -1);
  EXPECT_EQ(engine.global->UpdateSelectionWithGlobalOption(0, engine.links, engine.chain, engine.lines), S_OK);
  EXPECT_EQ(engine.Selected(2), "");
}
