/*
 * Checks the text that VEXKyStretchValueServices puts into a viewer by looking at what the viewer
 * has drawn. The stretch mode of the user settings and the ratio decide whether it appears;
 * showing, refreshing and removing bring it up to date. Label and view can end in either order,
 * and the later tests go through both.
 */
#include <gtest/gtest.h>

#include <memory>

#include "VEXDriver.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyStretchValueServices.h"

namespace {

std::vector<VEXDrawnItem> TextsIn(VEXVizViewer& viewer) {
  std::vector<VEXDrawnItem> texts = viewer.GetDrawnItems();
  // Keeps the texts only, so other things drawn in the view do not disturb the counts.
  std::erase_if(texts, [](const VEXDrawnItem& item) { return item.kind != VEXDrawnItem::Writing; });
  return texts;
}

class StretchLabelTest : public testing::Test {
protected:
  std::vector<VEXDrawnItem> Texts() { return TextsIn(*viewer); }
  // Must stand before the viewer, which is taken from its view: members are initialised in the
  // order of declaration.
  VEXDriver driver;
  VEXVizViewer* viewer = driver.View()->GetCore();
  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
};

} // namespace

TEST_F(StretchLabelTest, IsShownAsTheUserWantsIt) {
  VEXKyStretchValueServices label;
  // Only mode 1 with a ratio other than 1 gives a text; mode 2 shows none, even at ratio 2.
  for (const auto& [mode, ratio, expected] : {std::tuple(0, 2.0f, 0u), {1, 2.0f, 1u}, {1, 1.0f, 0u}, {2, 2.0f, 0u}}) {
    settings->SetStretchMode(mode);
    label.ShowStretchString(ratio, viewer);
    EXPECT_EQ(Texts().size(), expected) << mode << " " << ratio;
    label.RemoveStretchRep(viewer);
    EXPECT_EQ(Texts().size(), 0u);
  }
  settings->SetStretchMode(1);
  label.ShowStretchString(2, viewer);
  label.RefreshStretchScaleTextRep(1, viewer); // stretched no more
  EXPECT_EQ(Texts().size(), 0u);
  label.RefreshStretchScaleTextRep(3, viewer);
  EXPECT_EQ(Texts().size(), 1u);
  // Showing with mode 0 also takes away a label that is already there.
  settings->SetStretchMode(0);
  label.ShowStretchString(3, viewer);
  EXPECT_EQ(Texts().size(), 0u);
}

TEST_F(StretchLabelTest, LiesInTheLowerRightCornerOfWhatTheCameraFills) {
  settings->SetStretchMode(1);
  VEXKyStretchValueServices label;
  label.ShowStretchString(2, viewer);
  // The text ends 65 pixels from the right edge and 40 above the lower one: 400 - 65 = 335 and 300
  // - 40 = 260.
  for (const auto& [part, right, bottom] :
       {std::tuple(VEXViewport(), 735, 560), {VEXViewport{0, 300, 400, 300}, 335, 260}}) {
    viewer->GetMain3DViewpoint()->SetViewport(part);
    label.RefreshStretchScaleTextRep(2, viewer);
    // ASSERT, because the next line reads the first element.
    ASSERT_EQ(Texts().size(), 1u);
    const VEXDrawnItem text = Texts()[0];
    EXPECT_EQ(text.pixels[2], VEXMathPoint(right, bottom, text.pixels[2].z));
    EXPECT_GT(text.pixels[1].x, part.x);
  }
}

TEST_F(StretchLabelTest, LeavesTheViewWithItsOwner) {
  settings->SetStretchMode(1);
  auto label = std::make_unique<VEXKyStretchValueServices>();
  label->ShowStretchString(2, viewer);
  EXPECT_EQ(Texts().size(), 1u);
  driver.OpenView(); // the label is not in the last one
  label.reset();
  EXPECT_EQ(Texts().size(), 0u);
}

TEST_F(StretchLabelTest, ComesBackInAnotherViewWhenItsOwnHasClosed) {
  settings->SetStretchMode(1);
  VEXKyStretchValueServices label;
  label.ShowStretchString(2, viewer);
  driver.CloseView();
  driver.OpenView();
  // The old pointer belonged to the closed view.
  viewer = driver.View()->GetCore();
  label.ShowStretchString(2, viewer);
  EXPECT_EQ(Texts().size(), 1u);
}

TEST(StretchLabel, MayOutliveTheView) {
  VEXKyStretchValueServices label;
  for (int times = 0; times < 2; ++times) { // the next application shows it too
    VEXDriver driver;
    VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetStretchMode(1);
    VEXVizViewer* viewer = driver.View()->GetCore();
    label.ShowStretchString(2, viewer);
    EXPECT_EQ(TextsIn(*viewer).size(), 1u);
    // After the view has closed, the label has to let go of its text without a viewer, and be
    // ready for the next round.
    viewer = nullptr;
    driver.CloseView();
    label.RemoveStretchRep(viewer);
  }
}
