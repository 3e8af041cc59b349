/*
 * Shows the lines of a net in a viewer and checks what is drawn, what the mouse can hit and what
 * survives a change of points. The children of the representation alternate: a line, then the bag
 * of its pick zones. The tests change the points, the kind of line or the surface below, then look
 * at the children or the picture again.
 */
#include "Nets.h"
#include "VEXDriver.h"
#include "VEXKy3DMeshLinesRep.h"
#include "visualization/Looks.h"

namespace {

class LinesOfMesh : public Looks {
protected:
  /// Points 30 mm apart, seen from above; rows go to the right.
  static VEXMathGridOfPoints Wide(int rows, int columns) {
    return Net(rows, columns, {-30, -30, 0}, {3, 0, 0}, {0, 3, 0});
  }
  // Bags sit at the odd places, after their lines. The cast to a reference throws if another kind
  // of child is there, so a changed layout can't pass unseen.
  static std::vector<int> NumbersOfZones(const VEXKy3DMeshLinesRep& lines) {
    std::vector<int> numbers;
    for (int k = 1; k < lines.GetNbChildren(); k += 2)
      numbers.push_back(dynamic_cast<const VEX3DBagRep&>(*lines.GetChild(k)).GetNbChildren());
    return numbers;
  }
  VEXDriver hand; // the part that is edited
};

TEST_F(LinesOfMesh, ThereAreTwoZonesForEachSegment) {
  using Numbers = std::vector<int>;
  // Three rows of four points have three segments each, so 6 zones a line. The parentheses make
  // three entries of 6, not the list 3, 6.
  auto* lines = ShowInPart(new VEXKy3DMeshLinesRep(Wide(3, 4), 0, 5, 0));
  EXPECT_EQ(NumbersOfZones(*lines), Numbers(3, 6));
  const VEXRep* first = lines->GetChild(0);
  lines->HighlightLine(0, 1);
  lines->HighlightLine(7, 1);
  lines->Modify(Net(3, 4), 0);
  EXPECT_TRUE(lines->GetChild(0) == first && first->IsHighlighted()); // the same lines have moved
  lines->Modify(Wide(3, 6), 0);
  EXPECT_EQ(NumbersOfZones(*lines), Numbers(3, 10));
  lines->Modify(Wide(3, 2), 0);
  EXPECT_EQ(NumbersOfZones(*lines), Numbers(3, 2));
  lines->Modify(Wide(3, 4), 1);
  // Kind 1 draws the columns: four lines of two segments, 4 zones each.
  EXPECT_EQ(NumbersOfZones(*lines), Numbers(4, 4));
  lines->Modify(Wide(3, 4), 2);
  EXPECT_EQ(lines->GetNbChildren(), 0);
  lines->Modify({}, 0);
  EXPECT_EQ(lines->GetNbChildren(), 0);
}

TEST_F(LinesOfMesh, ASegmentIsPickedNearEitherEnd) {
  auto* lines = ShowInPart(new VEXKy3DMeshLinesRep(Wide(2, 3), 0, 4, 0)); // upwards
  // The zones lie a third of the way from either end: the segment from -30 to 0 has them at -20
  // and -10.
  EXPECT_TRUE(IsHit(-30, -23) && IsHit(-33, -20) && IsHit(0, 10));
  EXPECT_FALSE(IsHit(-30, -29) || IsHit(-30, -15)); // the line itself is only seen
  EXPECT_EQ(DrawnNow(VEXDrawnItem::Polyline).size(), 2u);

  VEXMathGridOfPoints moved = Wide(2, 3);
  moved(1, 2) = {60, 30, 0};
  lines->Modify(moved, 0);
  ExpectNear(DrawnNow(VEXDrawnItem::Polyline).at(1), {{0, -30}, {0, 0}, {60, 30}});
  // The moved segment runs from (0, 0) to (60, 30), so its thirds are (20, 10) and (40, 20); the
  // other segments keep their zones.
  EXPECT_TRUE(IsHit(20, 10) && IsHit(40, 20) && IsHit(-30, 10) && IsHit(0, -10));
  EXPECT_FALSE(IsHit(0, 10) || IsHit(0, 20));

  ShowInPart(new VEXKy3DMeshLinesRep(Wide(2, 3), 0, 4, 1)); // what is snapped to can be hit everywhere
  EXPECT_TRUE(IsHit(-30, -29) && IsHit(-30, -15));
}

TEST_F(LinesOfMesh, TheyFollowTheSurfaceOfThePoints) {
  VEXSurface* square = hand.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0,
                                                          Net(2, 2, {}, {5, 0, 0}, {0, 5, 0}), nullptr);
  const VEXMathGridOfPoints beside = Net(3, 1, {0, -20, 0}, {2, 0, 0});
  auto* lines = ShowInPart(new VEXKy3DMeshLinesRep(beside, 1, 2, 0));
  const auto expectHeight = [&](double height) {
    // The comma draws the picture anew before the kind of item is handed on.
    const Figure line = FirstDrawn((viewer.Draw(), VEXDrawnItem::Polyline));
    ExpectNear({line.front(), line.back()}, {{0, height}, {40, height}});
    EXPECT_TRUE(IsHit(20 / 3., height) && IsHit(100 / 3., height));
  };
  expectHeight(-20);
  lines->SetGeometry(square);
  // The line at y = -20 lies outside the square, which begins at y = 0, so it lands on that edge.
  expectHeight(0);
  lines->SetSpec(hand.AddSurface(Net(2, 2, {0, 10, 0}, {5, 0, 0}, {0, 5, 0})));
  expectHeight(10);
  lines->SetSpec({});
  lines->SetGeometry(
      hand.Factory()->CreateLine(VEXMathPoint(), VEXMathPoint(50, 0, 0))); // no surface: nothing to follow
  expectHeight(-20);
}

} // namespace
