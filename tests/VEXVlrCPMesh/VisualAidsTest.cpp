/*
 * Draws the two visual aids of a control point net, the harmonization planes and the inflexion
 * marks, and counts what reaches the screen. The fixture sets up a view from above and finds the
 * aids among the drawn items by kind and colour. Most tests bend a flat net by a formula, refresh
 * the aid with it and compare the count with the lines or points that bend. They also go through
 * switching on and off, suspending, moving the part and closing the view.
 */
#include "Nets.h"
#include "VEXDriver.h"
#include "VEXKyCPHarmonizationPlanesRep.h"
#include "VEXKyCPInflexionRep.h"
#include "VEXKyCurveBasedServices.h"

namespace {

struct VisualAids : testing::Test {
  VisualAids() {
    hand.Look({0, 0, -1}, {0, 1, 0});
    hand.Scale(0.25);
    hand.Centre({15, 15, 0});
  }
  /// What the aids show, which all has one colour.
  int CountSeen(int kind) {
    // The items are those of the last drawing, so the view has to be drawn again before they are
    // counted.
    hand.View()->Draw();
    const auto& items = hand.View()->GetCore()->GetDrawnItems();
    return static_cast<int>(std::count_if(items.begin(), items.end(), [kind](const VEXDrawnItem& item) {
      return item.kind == kind && item.attributes.GetColor() == 248;
    }));
  }
  int CountPlanes() { return CountSeen(VEXDrawnItem::Polyline); }
  VEXBody_var BodyOf(const VEXMathGridOfPoints& grid) {
    VEXBody_var body;
    GetBodyFromSpec(hand.AddSurface(grid), body);
    return body;
  }
  VEXDriver hand;
};

/// Heights of the points of a 4 by 4 net.
VEXMathGridOfPoints Bent(double (*height)(int i, int j)) {
  VEXMathGridOfPoints grid = Net(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      grid(i, j).z = height(i, j);
  return grid;
}

} // namespace

TEST_F(VisualAids, PlanesAreShownForLinesThatBend) {
  VEXKyCPHarmonizationPlanesRep planes;
  const VEXMathGridOfPoints grid = Bent([](int i, int j) { return i == 1 && j == 2 ? 5. : 0.; });
  // Refreshing while inactive succeeds but shows nothing; the net has to be given again after
  // activation.
  EXPECT_EQ(planes.Refresh(grid), S_OK);
  EXPECT_EQ(CountPlanes(), 0);
  planes.SetActive(1);
  planes.Refresh(grid);
  EXPECT_EQ(CountPlanes(), 2); // of row 1 and column 2
  planes.Suspend();
  EXPECT_EQ(CountPlanes(), 0);
  planes.Resume();
  EXPECT_EQ(CountPlanes(), 2);
  // Hidden is kept apart from suspended: resuming must not bring back what Show(0) has hidden.
  planes.Show(0);
  planes.Suspend();
  planes.Resume();
  EXPECT_EQ(CountPlanes(), 0);
  planes.Show(1);
  EXPECT_EQ(CountPlanes(), 2);
  planes.SetMode(2);
  // Among these are indices outside the 4 by 4 net: column 9, and INT_MIN, from which nothing can
  // be subtracted without overflow. Both expect no plane.
  const struct {
    int row, column, otherRow, otherColumn, seen;
  } cases[] = {{1, 2, 0, 0, 2}, {-1, 2, -1, 2, 2}, {-1, 2, 3, 1, 0}, {1, 9, 0, 0, 0}, {-1, 2, INT_MIN, INT_MIN, 0}};
  for (const auto& [row, column, otherRow, otherColumn, seen] : cases) {
    planes.SetIndices(row, column, otherRow, otherColumn);
    planes.Refresh(grid);
    EXPECT_EQ(CountPlanes(), seen) << row << ' ' << column;
  }
  planes.SetActive(0);
  planes.Resume();
  EXPECT_EQ(CountPlanes(), 0);
  planes.Clean();
  // Cleaning twice is allowed, and the aid can be used again afterwards.
  planes.Clean();
  planes.SetActive(1);
  EXPECT_EQ(planes.Refresh(grid), S_OK);
}

TEST_F(VisualAids, APlaneIsASquareHoweverFlatItsLine) {
  VEXKyCPHarmonizationPlanesRep planes;
  planes.SetActive(1);
  planes.Refresh(Bent([](int i, int j) { return i == 1 && j == 2 ? 0.1 : 0.; }));
  // Row 1 runs along y and bends along z, so its plane faces this view. The plane of column 2 is
  // seen edge on and adds nothing to the width. The bend is just 0.1 high, yet both sides must
  // measure 20.
  hand.Look({1, 0, 0}, {0, 0, 1}); // at the plane of row 1
  double width = 0, height = 0;
  for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
    for (const VEXMathPoint& pixel : item.pixels) {
      width = std::max(width, std::abs(pixel.x - item.pixels[0].x));
      height = std::max(height, std::abs(pixel.y - item.pixels[0].y));
    }
  EXPECT_NEAR(width, 20, 0.1);
  EXPECT_NEAR(height, 20, 0.1);
}

TEST_F(VisualAids, StandWhereThePartIsSeenAndGoWithTheView) {
  const VEXMathGridOfPoints grid = Bent([](int i, int j) { return i == 1 && j == 2 ? 5. : 0.; });
  auto planes = std::make_unique<VEXKyCPHarmonizationPlanesRep>();
  // The part is shown 5000 further along y while the net keeps its own coordinates. At height 15
  // of the part the planes must be in view. Height -4985 of the part is 15 in the world, where
  // they would stand if the placement were left out.
  hand.Place(VEXMathTransformation(VEXMathVector(0, 5000, 0)));
  planes->SetActive(1);
  planes->Refresh(grid);
  const auto find = [&](double height) {
    hand.Centre({15, height, 0}); // a point of the part
    hand.View()->Draw();
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.attributes.GetColor() == 248 && item.pixels[0].y > 0 && item.pixels[0].y < 600)
        return true;
    return false;
  };
  EXPECT_TRUE(find(15));
  EXPECT_FALSE(find(-4985));
  // The view goes before the planes do, so their destructor has to cope with a view that is
  // closed.
  hand.CloseEditor();
  planes.reset();
}

TEST_F(VisualAids, InflexionsAreMarkedWhereTheMeshBendsOtherwise) {
  VEXKyCPInflexionRep inflexions;
  // Along a row the tube has the heights 0, 6, 6, 0, the same in every row. The bowl bends both
  // ways, and the slope is linear, so that just rounding errors bend it.
  const VEXMathGridOfPoints tube = Bent([](int, int j) { return j * (3 - j) * 3.; }),
                            bowl = Bent([](int i, int j) { return 2. * (i * (3 - i) + j * (3 - j)); }),
                            slope = Bent([](int i, int j) { return 0.1 * i + 0.7 * j; });
  EXPECT_EQ(inflexions.Refresh(bowl, {}), E_FAIL);
  inflexions.SetActive(1);
  const auto count = [&](const VEXMathGridOfPoints& grid, const VEXBody_var& support) {
    EXPECT_EQ(inflexions.Refresh(grid, support), S_OK);
    return CountSeen(VEXDrawnItem::Lines) + CountSeen(VEXDrawnItem::Polyline);
  };
  // A mark is made of several drawn items. The bowl has 16 - 4 = 12 marked points, so a twelfth of
  // the count is one mark; the division drops a remainder, which the comparison after next would
  // reveal.
  const int ofArrow = count(bowl, {}) / 12;
  EXPECT_GT(ofArrow, 0);
  EXPECT_EQ(count(bowl, {}), 12 * ofArrow); // all but the corners
  EXPECT_EQ(count(slope, {}), 0);           // straight to the last digit but one
  EXPECT_EQ(count(tube, {}), 4 * ofArrow);  // at the first and last row only; inside, the columns are straight
  EXPECT_EQ(count({}, {}), 0);
}

TEST_F(VisualAids, AMeshThatBendsAsItsSurfaceHasNoMark) {
  VEXKyCPInflexionRep inflexions;
  inflexions.SetActive(1);
  const VEXMathVector axes[] = {VEXMathI, VEXMathJ, VEXMathK, VEXMathI};
  for (int up = 0; up < 3; ++up) { // lying and standing on either edge
    VEXMathGridOfPoints tent = Net(3, 3, {}, axes[(up + 1) % 3], up ? axes[up - 1] : axes[2]);
    tent(1, 1) += axes[up] * 5;
    const VEXBody_var body = BodyOf(tent);
    inflexions.Refresh(tent, body);
    EXPECT_EQ(CountSeen(VEXDrawnItem::Polyline) + CountSeen(VEXDrawnItem::Lines), 0) << up;
    VEXMathVector normal;
    EXPECT_EQ(inflexions.ComputeNormalAtControlPoint(body, 1, 1, normal), S_OK);
    // The normal may point to either side.
    EXPECT_NEAR(std::abs(normal * axes[up]), 1, 1e-9) << up;
    EXPECT_EQ(inflexions.ComputeNormalAtControlPoint(body, 1, 3, normal), E_FAIL);
    // The body keeps the shape it was made from, so moving the middle point sideways makes the
    // mesh bend otherwise than its surface.
    tent(1, 1) += axes[(up + 1) % 3] * 5;
    inflexions.Refresh(tent, body);
    EXPECT_GT(CountSeen(VEXDrawnItem::Polyline) + CountSeen(VEXDrawnItem::Lines), 0) << up;
  }
}
