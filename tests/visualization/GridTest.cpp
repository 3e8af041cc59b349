/*
 * Draws grids whose points reach for their neighbours or carry a symbol, and single crosses, then
 * counts and measures what appears. Several tests turn on when a setting takes effect: some show
 * at once, others wait for the next Modify, and some are dropped by it. Rows and columns count
 * from 0, and -1 stands for all of them. The fixture keeps a part alive, since without one a cross
 * can be hit but is not drawn.
 */
#include "Looks.h"

#include "VEXDriver.h"
#include "VEXKy3DCrossRep.h"
#include "VEXKy3DGridRep.h"
#include "VEXPalette.h"

namespace {

// Row i lies along x and column j along y.
VEXMathGridOfPoints Net(int rows, int columns, double step = 20) {
  VEXMathGridOfPoints net(rows, columns);
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      net.SetPoint(i, j, {step * i, step * j, 0});
  return net;
}

class GridTest : public Looks {
protected:
  VEXKy3DGridRep* ShowNet(int rows, int columns) { return ShowInPart(new VEXKy3DGridRep(Net(rows, columns), 5)); }
  /// How many branches there are, all of this length in millimetres of the screen; -1 when one has another.
  int CountBranches(double length) {
    int count = 0;
    for (const Figure& branch : DrawnNow(VEXDrawnItem::Lines)) {
      if (std::abs(branch[0].DistanceTo(branch[1]) - length) > 0.1 / 4)
        return -1;
      ++count;
    }
    return count;
  }
  VEXColour GetColour() {
    viewer.Draw();
    return VEXPalette::GetColour(viewer.GetDrawnItems().at(0).attributes);
  }

private:
  VEXDriver hand; // the part that is edited
};

TEST_F(GridTest, EachPointReachesForItsNeighbours) {
  auto* grid = ShowNet(3, 4);
  constexpr int branches = 4 * 2 + 6 * 3 + 2 * 4; // corners, borders, inside
  EXPECT_EQ(CountBranches(5), branches);
  Camera().SetZoom(0.5);
  EXPECT_EQ(CountBranches(5), branches);
  EXPECT_TRUE(IsHit(0, -4)); // around a corner
  grid->SetCrossLength(10);
  EXPECT_EQ(CountBranches(5), branches); // until the next change
  grid->Modify(Net(3, 4));
  EXPECT_EQ(CountBranches(10), branches);
  grid->SetFixedMode(1);
  grid->Modify(Net(3, 4));
  // Neighbours are 20 apart, a tenth of that is 2, and at half the zoom this is 1 on the screen.
  // The cross length of 10 no longer counts.
  EXPECT_EQ(CountBranches(1), branches); // a tenth of the way
}

TEST_F(GridTest, ItsLinesAreSeenAsTheyAreSet) {
  auto* grid = ShowNet(2, 2);
  grid->SetThickness(3);
  // First the lines that exist, then those made by a Modify; the thickness is set only once,
  // before both.
  for (const bool isChanged : {false, true}) {
    if (isChanged)
      grid->Modify(Net(2, 3));
    grid->SetLineType(isChanged ? 2 : 4);
    viewer.Draw();
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind == VEXDrawnItem::Lines) {
        EXPECT_EQ(item.attributes.GetThickness(), 3u);
        EXPECT_EQ(item.attributes.GetLineType(), isChanged ? 2u : 4u);
      }
  }
}

TEST_F(GridTest, TheSelectionStaysWhileThePointsMove) {
  auto* grid = ShowNet(3, 4);
  // Selects the whole of row 2. Column 3 does not count as selected, since only one of its points
  // is.
  grid->SetSelected(2, -1, 1);
  grid->Modify(Net(3, 4, 30));
  EXPECT_TRUE(grid->IsSelected(2, -1) && grid->IsSelected(2, 3));
  EXPECT_FALSE(grid->IsSelected(1, 3) || grid->IsSelected(-1, 3) || grid->IsSelected(-1, -1));
  grid->Modify({}); // no points: nothing changes
  EXPECT_EQ(grid->GetNbChildren(), 12);
  grid->SetSelected(-1, 1, 1);
  EXPECT_TRUE(grid->IsSelected(-1, 1));
  grid->SetSelected(7, 7, 1);
  EXPECT_FALSE(grid->IsSelected(-1, -1));
  grid->SetSelected(-1, -1, 1);
  // Another number of rows drops the selection, while new positions in a grid of the same size
  // kept it.
  grid->Modify(Net(4, 4));
  EXPECT_EQ(grid->GetNbChildren(), 16);
  EXPECT_FALSE(grid->IsSelected(0, 0));
}

TEST_F(GridTest, AnotherSymbolCountsFromTheNextChange) {
  auto* grid = ShowNet(2, 2);
  grid->SetSymbolType(VEXSymbolSquare);
  // A new symbol empties the grid until Modify; setting the same one again keeps the points.
  EXPECT_EQ(grid->GetNbChildren(), 0);
  grid->Modify(Net(2, 2));
  EXPECT_EQ(DrawnNow(VEXDrawnItem::Markers).size(), 4u);
  EXPECT_EQ(viewer.GetDrawnItems()[0].symbol, VEXSymbolSquare);
  grid->SetSymbolType(VEXSymbolSquare);
  EXPECT_EQ(grid->GetNbChildren(), 4);
}

TEST_F(GridTest, ItsColourShowsWheneverItIsSet) {
  auto* grid = ShowNet(2, 2);
  VEXGraphicAttributeSet green;
  green.SetColor(241);
  for (const VEXSymbolType symbol : {VEXSymbolType(), VEXSymbolPoint}) {
    grid->SetColor(241);
    grid->SetSymbolType(symbol);
    grid->Modify(Net(2, 2));
    EXPECT_EQ(GetColour(), VEXPalette::GetColour(green));
    grid->SetColor(255);
    grid->SetColorRGBA(10, 20, 30, 255);
    EXPECT_EQ(GetColour(), (VEXColour{10, 20, 30, 255}));
    // This colours only the points that exist; Modify goes back to the grid's own colour.
    grid->SetColorOfPoints(200, 0, 0, 255);
    EXPECT_EQ(GetColour(), (VEXColour{200, 0, 0, 255}));
    grid->Modify(Net(2, 2));
    EXPECT_EQ(GetColour(), (VEXColour{10, 20, 30, 255}));
  }
}

TEST_F(GridTest, OfManyPointsEachIsSeenAsItIsAndTheNearestIsPicked) {
  constexpr int along = 40; // 2 pixels apart
  auto* grid = ShowNet(1, 1);
  grid->SetSymbolType(VEXSymbolPoint);
  grid->Modify(Net(along, along, 0.5));
  grid->SetSelected(7, -1, 1);
  // Child 3 is in row 0, so hiding it takes nothing from the 40 selected points of row 7.
  grid->GetChild(3)->SetShowMode(1);
  std::size_t seen = 0, selected = 0;
  viewer.Draw();
  for (const VEXDrawnItem& item : viewer.GetDrawnItems()) {
    // An item can hold many points, so pixels are counted: 40 * 40 less the hidden one is 1599.
    seen += item.pixels.size();
    selected += item.attributes.IsHighlight() ? item.pixels.size() : 0;
  }
  EXPECT_EQ(seen, along * along - 1u);
  EXPECT_EQ(selected, along + 0u);
  // Children lie row by row: point (7, 5) is child 40 * 7 + 5 = 285.
  for (const int i : {0, 7, 39})
    EXPECT_EQ(viewer.Pick(400 + 2 * i, 300 - 2 * 5).at(0).reps.back(), grid->GetChild(along * i + 5));
}

TEST_F(GridTest, ACrossShowsItsKindAndKeepsItsLook) {
  // Only the directions count: the vectors of 9 and 0.1 both give branches of 5, and the zero
  // vector gives none.
  const VEXMathVector ways[] = {{9, 0, 0}, {0, -0.1, 0}, {}};
  const VEXMathPoint targets[] = {{10, 0, 0}, {0, 20, 0}};
  using Type = VEXKy3DCrossRep::VEXKyCrossType;
  auto* cross = ShowInPart(new VEXKy3DCrossRep({}, 5, ways, 3, 15, Type::VEXKyBranches));
  cross->SetColor(241);
  cross->SetHighlightMode(1);
  EXPECT_EQ(CountBranches(5), 2);
  cross->ModifyLength(3);
  EXPECT_EQ(CountBranches(3), 2);
  // Towards points the length is a divisor: 3 gives 20 / 3, and 0 below goes all the way to the
  // target.
  cross->ModifyPoints(targets, 2); // a third of the way
  ExpectNear(DrawnNow(VEXDrawnItem::Lines).at(1), {{0, 0}, {0, 20 / 3.}});
  cross->ModifyLength(0);
  ExpectNear(DrawnNow(VEXDrawnItem::Lines).at(1), {{0, 0}, {0, 20}});
  // The picking size of 15 is hit below the point too, where no branch goes; with 0 only the lines
  // can be hit.
  EXPECT_TRUE(IsHit(0, 19.5) && IsHit(0, -14.5));
  cross->ModifySizeOfPicking(0);
  EXPECT_TRUE(IsHit(0, 19.5) && !IsHit(0, -14.5));
  EXPECT_EQ(viewer.GetDrawnItems()[0].attributes.GetColor(), 241u);
  EXPECT_TRUE(viewer.GetDrawnItems()[0].attributes.IsHighlight());
  // Null points leave the branches as they are, but null directions with a count of 0 remove them.
  cross->ModifyPoints(nullptr, 2);
  ExpectNear(DrawnNow(VEXDrawnItem::Lines).at(1), {{0, 0}, {0, 20}});
  cross->ModifyDirections(nullptr, 0);
  EXPECT_EQ(CountBranches(0), 0);

  ShowInPart(new VEXKy3DCrossRep({}, 5, ways, 3, 0, Type::VEXKyCircle));
  ShowInPart(new VEXKy3DCrossRep({}, 5, ways, 3, 0, Type::VEXKySymbol));
  ShowInPart(new VEXKy3DCrossRep({}, 5, ways, 3, 0, static_cast<Type>(3)));
  EXPECT_NEAR(DrawnNow(VEXDrawnItem::Polyline).at(0)[0].DistanceTo({}), 1, 0.1 / 4);
  EXPECT_EQ(Drawn(VEXDrawnItem::Markers).size(), 1u);
  // The first cross has no branches left and the unknown type draws nothing, which leaves the
  // circle and the symbol.
  EXPECT_EQ(viewer.GetDrawnItems().size(), 2u);
}

TEST(CrossTest, WithoutAPartItCanOnlyBeHit) {
  VEXVizViewer viewer(800, 600);
  const VEXMathVector way(1, 0, 0);
  auto* cross = new VEXKy3DCrossRep({}, 5, &way, 1, 5, VEXKy3DCrossRep::VEXKyBranches);
  viewer.AddRep(cross);
  viewer.Draw();
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  EXPECT_FALSE(viewer.Pick(415, 300).empty());
  const VEXEventScope scope;
  cross->Destroy();
}

} // namespace
