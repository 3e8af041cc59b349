/*
 * These tests check where an annotation text stands, which point of its box is held there, its
 * leader and its background. A label is put into the part of Looks, changed through its own
 * methods, then drawn again and read back from the viewer's items. GetText and GetAnchor draw by
 * themselves, while Drawn and IsHit rely on the drawing or the camera as they are. Shifts are in
 * millimetres of the screen, 4 pixels each.
 */
#include "Looks.h"

#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKyGlobalUserSettings.h"

namespace {

// Labels are made with flat and with spatial directions, so a null pointer needs a type to choose
// between them.
constexpr VEXMathDirection* noDirection = nullptr;

class LabelTest : public Looks {
protected:
  VEXDrawnItem GetText() {
    viewer.Draw();
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        return item;
    return {};
  }
  /// Which point of its box stands at its place.
  int GetAnchor() {
    const std::vector<VEXMathPoint> at = GetText().pixels; // the place, the upper left and the lower right corner
    // Gives 0, 1 or 2 along one side of the box. Swapped ends do no harm: pixels count downwards,
    // so the lower edge is passed as low and the rows still count from the bottom.
    const auto third = [](double low, double high, double x) { return std::lround(2 * (x - low) / (high - low)); };
    return third(at[1].x, at[2].x, at[0].x) + 3 * third(at[2].y, at[1].y, at[0].y);
  }
  const VEXMathPoint point{3, 4, 5};
};

TEST_F(LabelTest, ItsShiftItsLeaderAndWhatCanBeHitKeepTheirSizes) {
  const VEXMathDirection2D up(0, 1);
  // The anchor asked for is the bottom left, yet the shift upwards centres the box on its place:
  // it is hit 5 mm to both sides and 2 mm above and below (0, 10).
  auto* label = ShowInPart(new VEXKy3DAnnotationTextRep(point, "", VEXBottomLeft, &up, 10, 0, 1));
  const Figure leader{{0, 10}, {0, 2}, {-0.5, 2}, {0, 0}, {0.5, 2}, {0, 2}}; // the tip of the arrow at the point
  FromEverywhere(point, [&] {
    ASSERT_EQ(Drawn(VEXDrawnItem::Polyline).size(), 1u);
    ExpectNear(Drawn(VEXDrawnItem::Polyline)[0], leader);
    EXPECT_TRUE(IsHit(4.9, 11.9) && IsHit(-4.9, 8.1)); // around the text, whatever it says
    EXPECT_FALSE(IsHit(5.1, 10) || IsHit(0, 12.1) || IsHit(0, 5));
  });
  // A new text alone takes the leader away but keeps the shift.
  label->SetText("new");
  viewer.Draw();
  EXPECT_TRUE(Drawn(VEXDrawnItem::Polyline).empty());
  ExpectNear({Drawn(VEXDrawnItem::Writing).at(0)[0]}, {{0, 10}});
}

TEST_F(LabelTest, ATextTurnsToItsPointTheSideThatIsNearestAsSeen) {
  auto* label = ShowInPart(new VEXKy3DAnnotationTextRep({}, "text", VEXTopRight, noDirection, 0, 0, 0));
  EXPECT_EQ(GetAnchor(), VEXTopRight); // not shifted
  // The order matters, since the tie of {1, 1, 0} keeps the anchor of the case before it. Depth
  // does not count: {0, -1, 9} is seen as straight down, so the text hangs by its top.
  const struct {
    VEXMathDirection way;
    VEXAnchorPoint anchor;
  } cases[] = {
      {{1, 0, 0}, VEXMiddleLeft},    {{-1, 0.5, 2}, VEXMiddleRight}, {{0.5, 1, 0}, VEXBottomCenter},
      {{0, -1, 9}, VEXTopCenter},    {{1, 1, 0}, VEXTopCenter}, // neither side is nearer: it stays
      {{0, 0, -1}, VEXMiddleCenter},
  };
  for (const auto& c : cases) {
    label->SetShiftDatas(c.way, 10);
    EXPECT_EQ(GetAnchor(), c.anchor) << c.way.x << " " << c.way.y << " " << c.way.z;
  }
  // The same from a camera whose directions are not round numbers.
  Camera().SetDirections({1, 2, 3}, {0, 0, 1});
  // This is the line of sight itself. What is left of it across the screen is rounding error,
  // which must not be taken for a side.
  label->SetShiftDatas(VEXMathDirection(1, 2, 3), 10);
  EXPECT_EQ(GetAnchor(), VEXMiddleCenter);
}

TEST_F(LabelTest, WithoutADirectionItKeepsTheOneItHad) {
  const VEXMathDirection left(-1, 0, 0);
  auto* label = ShowInPart(new VEXKy3DAnnotationTextRep({}, "a", VEXBottomLeft, &left, 10, 0, 0));
  label->Modify({}, "b", VEXBottomLeft, noDirection, 5, 0, 0);
  EXPECT_NEAR(GetText().pixels[0].x, 400 - 4 * 5, 0.1);
  // The shift of 5 to the left survives: the point is at pixel 420 and the text 20 pixels before
  // it.
  label->Modify({5, 0, 0});
  EXPECT_NEAR(GetText().pixels[0].x, 400, 0.1);
  EXPECT_EQ(GetText().text, "b");
}

TEST_F(LabelTest, FarFromItsPointItIsStillSeenAndHit) {
  const VEXMathDirection2D right(1, 0);
  // The point is at pixel 400 - 520 = -120, outside the window, and the text 600 pixels further,
  // at 480.
  ShowInPart(new VEXKy3DAnnotationTextRep({-130, 0, 0}, "far", VEXBottomLeft, &right, 150, 0, 0));
  EXPECT_EQ(GetText().text, "far");
  EXPECT_FALSE(viewer.Pick(480, 300).empty());
}

TEST_F(LabelTest, ItsBackgroundFollowsTheUserAtEachDraw) {
  VEXSysSettingRepository::StartAfresh();
  auto* label = ShowInPart(new VEXKy3DAnnotationTextRep({}, "text", VEXBottomLeft, noDirection, 0, 1, 0));
  EXPECT_EQ(GetText().background, 1);
  // The label itself is not touched, so the setting must be read while drawing.
  VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->Set3DTagsTransparentBackgroundMode(1);
  EXPECT_EQ(GetText().background, 0);
  VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->Set3DTagsTransparentBackgroundMode(0);
  EXPECT_EQ(GetText().background, 1);
  label->Modify({}, "text", VEXBottomLeft, noDirection, 0, 0, 0);
  EXPECT_EQ(GetText().background, 0);
}

} // namespace
