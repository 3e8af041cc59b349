/*
 * Checks what a point manipulator draws: its arrows, and the text that tells the last move. A
 * point is built at (10, 20, 0) under a simulated hand, the mouse is moved or a setting is
 * changed, and the drawn items are then read back from the view as pixels. Settings are reached
 * through global objects, not through the figure, and are set before the gesture whose drawing
 * they govern.
 */
#include "PointHand.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKyPT.h"
#include "VEXViewer.h"

namespace {

struct Figure : PointHand {
  explicit Figure(VEXKyPTSupportType support, const VEXMathTransformation& placement = {}) : PointHand(placement) {
    point->Build();
    point->SetManipulationSupport(support);
    point->SetPosition({10, 20, 0}, 0, 0, 0);
  }
  std::vector<VEXDrawnItem> Writings() {
    std::vector<VEXDrawnItem> all;
    for (const VEXDrawnItem& item : hand.View()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        all.push_back(item);
    return all;
  }
  /// How far the figure reaches from the point on the screen, to the right and upwards, in millimetres.
  VEXMathVector2D Reach() {
    // The view is centred on the origin with one pixel per model millimetre, so the point stands
    // 10 pixels right of the centre and 20 above it. Pixel y grows downwards, hence the reversed
    // sign. A pixel 50 right of the centre gives (50 - 10) / 4 = 10. With nothing drawn the result
    // stays zero.
    VEXMathVector2D reach;
    float width, height;
    hand.View()->GetGraphicSize(width, height);
    for (const VEXDrawnItem& item : hand.View()->GetDrawnItems())
      for (const VEXMathPoint& pixel : item.pixels) {
        reach.x = std::max(reach.x, (pixel.x - width / 2 - 10) / 4);
        reach.y = std::max(reach.y, (height / 2 - 20 - pixel.y) / 4);
      }
    return reach;
  }
  VEXKyPT* point = new VEXKyPT(&ear, 1);
};

} // namespace

TEST(PointFigureTest, TheLastMoveIsWrittenWhereItIsSeen) {
  // The drag from (10, 20) to (40, 60) is a move of (30, 40), 50 long. Types 1 and 2 are written
  // halfway, at (25, 40); type 3 tells the new position and stands at it; -1 writes nothing.
  const struct {
    int type;
    const char* text;
    VEXMathPoint place;
  } cases[] = {{1, "D: 50", {25, 40, 0}},
               {2, "D: (x=30; y=40; z=0)", {25, 40, 0}},
               {3, "x=40; y=60; z=0", {40, 60, 0}},
               {-1, nullptr, {}}};
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()})
    for (const auto& c : cases) {
      SCOPED_TRACE(c.type);
      Figure shown(VEXKyCompassPlane, placement);
      VEXKyDashboardSettings::GetKyDashboardSettings()->SetFeedbackType(c.type, 1);
      shown.hand.Move({10, 20, 0});
      shown.hand.Drag({10, 20, 0}, {40, 60, 0});
      const std::vector<VEXDrawnItem> writings = shown.Writings();
      ASSERT_EQ(writings.size(), c.text ? 1u : 0u);
      if (!c.text)
        continue;
      EXPECT_STREQ(writings[0].text.ConvertToChar(), c.text);
      float x, y, width, height;
      shown.hand.View()->GetGraphicSize(width, height);
      // The place is in the part's own coordinates and must be placed before it is projected. The
      // text is the same for both placements.
      shown.hand.View()->GetMain3DViewpoint()->ComputePixelFromModel(placement * c.place, width, height, 4, x, y, 1);
      EXPECT_NEAR(writings[0].pixels[0].x, x, 0.1);
      EXPECT_NEAR(writings[0].pixels[0].y, y, 0.1);

      EXPECT_EQ(shown.point->CreateFeedbackRep(), S_OK); // the drag is over
      EXPECT_TRUE(shown.Writings().empty());
    }
}

TEST(PointFigureTest, WhatIsWrittenMayBeChosenTogetherWithOtherSettings) {
  Figure shown(VEXKyCompassPlane);
  shown.settings.InitEvt();
  VEXKyDashboardSettings::GetKyDashboardSettings()->SetFeedbackType(3, 0);
  shown.settings.SetOrderShowMode(0, 0);
  // The drag comes after the flush, so both settings changed since InitEvt must be in force by
  // then.
  shown.settings.FlushEvt();
  shown.hand.Drag({10, 20, 0}, {40, 60, 0});
  ASSERT_EQ(shown.Writings().size(), 1u);
  EXPECT_STREQ(shown.Writings()[0].text.ConvertToChar(), "x=40; y=60; z=0");
}

TEST(PointFigureTest, ArrowsFollowTheSettingsAndTheDraggedOneGrows) {
  Figure shown(VEXKyCompassPlane);
  shown.settings.SetTranslatorArrowType(1);
  shown.settings.SetCanoDirections3DFeedBack(1);
  shown.point->SetManipulationSupport(VEXKyCompassPlane);
  EXPECT_NEAR(shown.Reach().x, shown.Reach().y, 0.1);
  const double usual = shown.Reach().y;
  // This is 30 to the right of the point, on its X arrow, so the reach upwards must not change.
  shown.hand.Move({40, 20, 0});
  EXPECT_GT(shown.Reach().x, usual + 6);
  EXPECT_NEAR(shown.Reach().y, usual, 0.1);
  shown.point->SetVisibilityMode(0);
  EXPECT_EQ(shown.Reach().x, 0);
  // Hiding what is already hidden changes nothing, and that is answered with E_FAIL.
  EXPECT_EQ(shown.point->SetVisibilityMode(0), E_FAIL);
}

TEST(PointFigureTest, AnArrowSeenFromItsEndLiesOnTheScreen) {
  Figure shown(VEXKyCompassNormal);
  const auto directions = [&] {
    VEXMathVector along;
    // The mouse leaves the point first, so that the arrow is chosen anew in the present view.
    shown.hand.Move({300, 200, 0});
    shown.hand.Move({40, 20, 0});
    shown.point->GetManipulatedDirection(along);
    return along;
  };
  EXPECT_LT((directions() - VEXMathI).Norm(), 1e-6);
  shown.hand.Turn({1, 0, 0}, 60); // the view: now the normal is seen from its side
  VEXMathVector along;
  shown.hand.Move({10, 20, 200});
  shown.hand.Move({10, 20, 30});
  shown.point->GetManipulatedDirection(along);
  EXPECT_LT((along - VEXMathK).Norm(), 1e-6);
}
