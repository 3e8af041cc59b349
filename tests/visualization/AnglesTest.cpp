/*
 * Draws angles, ruler cursors and continuity arrows through the fixture's viewer and compares the
 * drawn items with places worked out by hand. Place turns an angle in the XY plane and a distance
 * into a point of the window, relative to the reference point, and Texts redraws and collects the
 * labels. Several tests repeat their checks from different views, to show that sizes belong to the
 * window while directions follow the model. Displays that would disturb the next round of a loop
 * are destroyed inside an event scope.
 */
#include "Looks.h"

#include "VEXDriver.h"
#include "VEXKyFixedAngleRep.h"
#include "VEXKyFixedArrowRep.h"
#include "VEXKyFixedCCRep.h"
#include "VEXKyFixedCursorRep.h"

namespace {

class AnglesTest : public Looks {
protected:
  // Degrees count from X towards Y. The direction is projected first and then multiplied, so
  // Place(60, 10) is ten times the projected unit vector at 60 degrees.
  VEXMathPoint2D Place(double degrees, double distance) {
    const double angle = degrees * VEXDegreeToRadian;
    const VEXMathPoint2D seen = Seen({std::cos(angle), std::sin(angle), 0});
    return {seen.x * distance, seen.y * distance};
  }
  // Draws first, so that the texts show the latest Modify. They come in drawing order, which the
  // tests rely on.
  std::vector<std::string> Texts() {
    viewer.Draw();
    std::vector<std::string> texts;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts.push_back(item.text.ConvertToChar());
    return texts;
  }
  const VEXMathPoint point{3, 4, 5};
};

TEST_F(AnglesTest, AnAngleTurnsFromItsSideToAnArrowHeadWithItsValueBesideTheMiddle) {
  ShowInPart(new VEXKyFixedAngleRep(point, {1, 0, 0}, {0, 0, 1}, 60, nullptr, 10));
  FromEverywhere(point, [&] {
    const std::vector<Figure> lines = Drawn(VEXDrawnItem::Polyline);
    ASSERT_EQ(lines.size(), 2u);
    // The first line is the arc and the second the head, whose second corner is the tip. The tip
    // has to meet the end of the arc at 60 degrees.
    ExpectNear({lines[0].front(), lines[0].back(), lines[1][1]}, {Place(0, 10), Place(60, 10), Place(60, 10)});
    // Half of 60 degrees, and 2 beyond the radius of 10.
    ExpectNear({Drawn(VEXDrawnItem::Writing).at(0)[0]}, {Place(30, 12)});
  });
  EXPECT_EQ(Texts(), std::vector<std::string>{"60.00"});
}

TEST_F(AnglesTest, AnArcOnBothSidesOfItsBisectorMayStandOffThePoint) {
  auto* angle = ShowInPart(new VEXKyFixedAngleRep(point, {0, 1, 0}, {0, 0, 1}, 40, {6, 0, 0}, 10));
  FromEverywhere(point, [&] {
    const Figure arc = Drawn(VEXDrawnItem::Polyline).at(0);
    // The bisector points along Y, at 90 degrees, and 40 degrees spread evenly around it give 70
    // and 110. The offset of 6 along X moves both ends alike.
    const VEXMathPoint2D off = Place(0, 6), from = Place(70, 10), to = Place(110, 10);
    ExpectNear({arc.front(), arc.back()}, {{off.x + from.x, off.y + from.y}, {off.x + to.x, off.y + to.y}});
    EXPECT_EQ(viewer.GetDrawnItems().size(), 1u); // neither head nor text
  });
  const VEXUnicodeString text("wide");
  angle->Modify(point, {1, 0, 0}, {0, 0, 1}, -90, &text, 10); // the other way round
  FromEverywhere(point, [&] { ExpectNear({Drawn(VEXDrawnItem::Polyline).at(0).back()}, {Place(-90, 10)}); });
  EXPECT_EQ(Texts(), std::vector<std::string>{"wide"});
}

TEST_F(AnglesTest, ACursorCanBeGrabbedWhereverItStandsOnItsRuler) {
  for (const double value : {0.5, 1., 4., -3.}) {
    auto* cursor = ShowInPart(new VEXKyFixedCursorRep(point, {1, 0, 0}, {0, 1, 0}, value, nullptr, 5, 10));
    FromEverywhere(point, [&] {
      // The tip stands at ten units for each step of the value: 0.5 gives 5, and -3 gives 30 to
      // the other side. The triangle rises 5 from there and reaches 1.25 to each side.
      const VEXMathPoint2D tip = Place(0, 10 * value), up = Place(90, 1), right = Place(0, 1);
      const auto corner = [&](double x) {
        return VEXMathPoint2D(tip.x + x * right.x + 5 * up.x, tip.y + x * right.y + 5 * up.y);
      };
      ExpectNear(Drawn(VEXDrawnItem::Polyline).at(0), {tip, corner(1.25), corner(-1.25), tip});
      EXPECT_TRUE(IsHit(corner(0).x, corner(0).y));
    });
    // The cursor has to go before the next value is shown, or its triangle would be among the
    // items drawn in the next round.
    const VEXEventScope scope;
    cursor->Destroy();
  }
}

TEST_F(AnglesTest, ALabelCanBeTakenAnywhere) {
  const VEXUnicodeString text("Tangency at the border 45.00deg");
  auto* arrow = new VEXKyFixedArrowRep({}, {1, 0, 0}, 10, 5, 5, 0, 0);
  arrow->AssociateText(text, 1);
  const struct {
    const char* name;
    VEX3DRep* rep;
  } cases[] = {{"angle", new VEXKyFixedAngleRep({}, {1, 0, 0}, {0, 0, 1}, 45, &text, 10)},
               {"cursor", new VEXKyFixedCursorRep({}, {1, 0, 0}, {0, 1, 0}, 1, &text, 5, 10)},
               {"arrow", arrow}};
  for (const auto& [name, rep] : cases) {
    ShowInPart(rep);
    viewer.Draw();
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing) {
        // These two corners give the text its left and right ends and, between their heights, its
        // middle line. Picking at 2, 50 and 98 percent of the width shows that the whole label
        // answers, not just its start.
        const VEXMathPoint &from = item.pixels[1], &to = item.pixels[2];
        for (const double along : {0.02, 0.5, 0.98})
          EXPECT_FALSE(viewer.Pick(from.x + along * (to.x - from.x), (from.y + to.y) / 2).empty()) << name << along;
      }
    const VEXEventScope scope;
    rep->Destroy();
  }
}

TEST_F(AnglesTest, TheUnitOfARulerIsKnownFromItsLastDrawing) {
  auto* cursor = ShowInPart(new VEXKyFixedCursorRep({}, {1, 0, 0}, {0, 1, 0}, 1.5, nullptr, 5, 10));
  // Nothing has been drawn yet, so there is no scale to derive the length from.
  EXPECT_EQ(cursor->GetLengthInModelUnit(), -1);
  Camera().SetZoom(4);
  EXPECT_EQ(Texts(), std::vector<std::string>{" 1.50"});
  // A step of 10 in the window covers 10 / 4 = 2.5 in the model at zoom 4.
  EXPECT_NEAR(cursor->GetLengthInModelUnit(), 2.5, 1e-6);
  const VEXUnicodeString text("own");
  cursor->Modify({}, {1, 0, 0}, {0, 1, 0}, 2, &text);
  EXPECT_NEAR(cursor->GetLengthInModelUnit(), 2.5, 1e-6); // not yet drawn
  cursor->Modify({}, {1, 0, 0}, {1, 1, 0}, 3, nullptr);   // not orthogonal: all stays
  EXPECT_EQ(Texts(), std::vector<std::string>{"own"});
  cursor->SetPickingRenderOnly(1);
  EXPECT_TRUE(Texts().empty());
  // The value is still 2 after the refused change, so the tip is at 20 and a point 4 above it lies
  // in the triangle. With picking only, it answers although nothing is drawn.
  EXPECT_TRUE(IsHit(20, 4));
}

class ContinuityTest : public AnglesTest {
  VEXDriver hand; // the part that is edited, and the user's units
};

TEST_F(ContinuityTest, EachValueAboveTheToleranceHasAnArrow) {
  const VEXMathPoint points[] = {{}, {10, 0, 0}, {20, 0, 0}};
  const VEXMathDirection up[] = {{0, 1, 0}, {0, 1, 0}, {0, 1, 0}};
  // The place in the array decides the unit: mm, then degrees, then percent. The last argument is
  // the highest index to show, so 0 shows one value, 2 shows three, and -1 none.
  const double all[] = {0.5, 3, 12.345}, some[] = {1e-5, -3, 0};
  auto* rep = ShowInPart(new VEXKyFixedCCRep(all, points, up, 7)); // no more than three
  EXPECT_EQ(Texts(), (std::vector<std::string>{"12.35%", "3deg", "0.5mm"}));
  // The last value is drawn first, which is why the arrows are read backwards here.
  const std::vector<Figure> arrows = Drawn(VEXDrawnItem::Polyline);
  ExpectNear({arrows.at(2)[3], arrows.at(1)[3], arrows.at(0)[3]},
             {{0, 5}, {10, -5}, {20, 5}}); // the second one is turned
  // The values 1e-5 and 0 do not exceed the tolerance, while -3 counts by its size and keeps its
  // sign in the text.
  rep->Modify(some, points, up, 2);
  EXPECT_EQ(Texts(), std::vector<std::string>{"-3deg"});
  rep->Modify(all, points, up, 0);
  EXPECT_EQ(Texts(), std::vector<std::string>{"0.5mm"});
  EXPECT_TRUE(IsHit(0, 4)); // off the only point
  rep->Modify(all, points, up, -1);
  EXPECT_TRUE(Texts().empty());
}

} // namespace
