/*
 * These tests draw image icons in a viewer and compare what was drawn and what a pick finds with
 * sizes worked out by hand. The spatial icon is checked through the helpers of Looks, which give
 * places in millimetres from the icon's point at 4 pixels a millimetre. The flat icon and the flat
 * view are tested without that fixture, with plain pixels and a viewer of their own. Drawn items
 * are those of the last drawing, so each change has to be followed by a new drawing before it is
 * looked at.
 */
#include "Looks.h"

#include <filesystem>
#include <fstream>

#include "VEXKy2DPixelImageRep.h"
#include "VEXKy3DPixelImageRep.h"

namespace {

class IconsTest : public Looks {
protected:
  static VEXVar<VEXPixelImage> MakeImage(int width, int height) {
    // The temporary vector of zeros dies at the end of this statement, so the image must have
    // taken what it needs from the bytes by then.
    return VEXVar<VEXPixelImage>::Take(
        new VEXPixelImage(width, height, 2, std::vector<unsigned char>(3 * width * height).data(), 2));
  }
  const VEXMathPoint point{3, 4, 5};
};

TEST_F(IconsTest, AnIconKeepsItsPlaceItsArrowItsCaptionAndItsZone) {
  auto* icon = ShowInPart(new VEXKy3DPixelImageRep(point, MakeImage(32, 16), 10, 0));
  icon->ShowArrow(1);
  icon->SetText("one\ntwo", VEXKyAboveRight, 1);
  FromEverywhere(point, [&] {
    // 32 by 16 pixels are 8 by 4 mm, so the corners lie 4 and 2 mm from the middle, which is
    // pushed 10 mm to the right.
    ExpectNear(FirstDrawn(VEXDrawnItem::Image), {{10 - 4, 2}, {10 + 4, -2}});
    ExpectNear(FirstDrawn(VEXDrawnItem::Polyline), {{10, 0}, {2, 0}, {2, 0.5}, {0, 0}, {2, -0.5}, {2, 0}});
    const std::vector<Figure> lines = Drawn(VEXDrawnItem::Writing);
    ASSERT_EQ(lines.size(), 2u);
    ExpectNear({lines[0][0], lines[1][0]}, {{10 + 4, 2.25 + 4}, {10 + 4, 2.25}}); // the last one next to the image
    // The zone reaches 2 mm beyond the image on each side: 4 + 2 across and 2 + 2 upwards. The
    // arrow at (2, 0) does not belong to it.
    EXPECT_TRUE(IsHit(10 + 5.9, 3.9) && IsHit(10 - 5.9, -3.9));
    EXPECT_FALSE(IsHit(10 + 6.1, 0) || IsHit(10, 4.1) || IsHit(2, 0));
  });
}

TEST_F(IconsTest, CaptionsStandOnAllSides) {
  auto* icon = ShowInPart(new VEXKy3DPixelImageRep({}, MakeImage(33, 17), 0, 0)); // halves are whole pixels
  // x and y are pixels from the middle of the image, y upwards. 33 / 2 gives 16 and 17 / 2 gives
  // 8; a caption stands one pixel outside, hence 9 above or below and 17 beside.
  const struct {
    VEXKyTextPosition position;
    int x, y;
    VEXAnchorPoint anchor;
  } cases[] = {
      {VEXKyBelowLeft, -16, -9, VEXTopLeft},      {VEXKyBelowCentre, 0, -9, VEXTopCenter},
      {VEXKyBelowRight, 16, -9, VEXTopRight},     {VEXKyAboveLeft, -16, 9, VEXBottomLeft},
      {VEXKyAboveCentre, 0, 9, VEXBottomCenter},  {VEXKyAboveRight, 16, 9, VEXBottomRight},
      {VEXKyLeftTop, -17, 8, VEXTopRight},        {VEXKyLeftCentre, -17, 0, VEXMiddleRight},
      {VEXKyLeftBottom, -17, -8, VEXBottomRight}, {VEXKyRightTop, 17, 8, VEXTopLeft},
      {VEXKyRightCentre, 17, 0, VEXMiddleLeft},   {VEXKyRightBottom, 17, -8, VEXBottomLeft},
  };
  for (const auto& c : cases) {
    icon->SetText("a", c.position, 0);
    const Figure text = DrawnNow(VEXDrawnItem::Writing).at(0); // its place, then two corners of its box
    ExpectNear({text[0]}, {{c.x / 4.0, c.y / 4.0}});
    // Gives 0, 1 or 2 for the low end, the middle or the high end of the box.
    const auto half = [](double low, double high, double at) { return std::lround(2 * (at - low) / (high - low)); };
    // The anchors are numbered by column plus three times the row, counted from the bottom: a
    // caption held at its middle right gives 2 + 3 * 1 = 5. Another order of VEXAnchorPoint would
    // break this.
    EXPECT_EQ(half(text[1].x, text[2].x, text[0].x) + 3 * half(text[2].y, text[1].y, text[0].y), c.anchor)
        << c.position;
  }
}

TEST_F(IconsTest, AnIconIsPushedAsItsDirectionIsSeen) {
  const VEXMathDirection leaning(-1, 0, 9), eye(0, 0, 1);
  auto* icon = ShowInPart(new VEXKy3DPixelImageRep({}, MakeImage(8, 8), &leaning, 200));
  const auto isAt = [&](double x, double y) {
    const Figure image = DrawnNow(VEXDrawnItem::Image).at(0);
    return std::hypot((image[0].x + image[1].x) / 2 - x, (image[0].y + image[1].y) / 2 - y) < 0.01 && IsHit(x, y);
  };
  // 200 mm are 800 pixels, so the icon would be outside a window centred on its point. The camera
  // looks at the icon instead, while its point is out of sight.
  Camera().SetTarget({-200, 0, 0});
  EXPECT_TRUE(isAt(-200, 0));
  // This direction runs along the line of sight and shows no side to go to, so the icon is pushed
  // upwards.
  icon->Modify({}, MakeImage(8, 8), &eye, 20);
  EXPECT_TRUE(isAt(0, 20));
  // Two whole numbers are a push to the right and upwards, here 20 mm down.
  icon->Modify({}, MakeImage(8, 8), 0, -20);
  icon->Modify({}, MakeImage(8, 8), nullptr, 50); // without a direction it stays where it was pushed
  EXPECT_TRUE(isAt(0, -20));
  icon->Modify({}, nullptr, 0, 0);
  EXPECT_TRUE(viewer.GetDrawnItems().size() == 1 && DrawnNow(VEXDrawnItem::Image).empty());
}

TEST(IconInAFlatView, ItIsPushedToTheRightAndUpwards) {
  VEXVizViewer viewer(800, 600, VEXVar<VEX2DViewpoint>::Take(new VEX2DViewpoint({}, 2))); // two pixels a unit
  const auto image = VEXVar<VEXPixelImage>::Take(new VEXPixelImage(1, 1, 2, new unsigned char[3]()));
  auto* icon = new VEXKy3DPixelImageRep({3, 4, 0}, image, 10, 5);
  viewer.AddRep(icon);
  viewer.Draw();
  ASSERT_EQ(viewer.GetDrawnItems().size(), 1u);
  // The place is 3 * 2 = 6 pixels to the right and 4 * 2 = 8 up; the push of 10 and 5 mm adds 40
  // and 20 pixels whatever the scale of the view.
  EXPECT_LT(viewer.GetDrawnItems()[0].pixels[0].DistanceTo({400 + 6 + 40, 300 - 8 - 20, 0}), 1);
  icon->Destroy();
}

TEST(FlatIcon, ItsImageFollowsItsStateAndItsLabelItsHighlight) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("icons" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  for (const char size : {20, 33}) { // bitmaps with so many columns and one row
    // 54 bytes of headers, then one row of 3 bytes a pixel filled up to a multiple of four: 60
    // bytes for 20 columns, 100 for 33.
    std::string bytes(54 + (3 * size + 3) / 4 * 4, '\0');
    bytes[0] = 'B', bytes[1] = 'M', bytes[10] = 54, bytes[14] = 40, bytes[18] = size, bytes[22] = 1, bytes[28] = 24;
    // The char becomes an int in to_string, giving "20.bmp". The stream is a temporary, so the
    // file is closed and complete before an icon reads it.
    std::ofstream(folder / (std::to_string(size) + ".bmp"), std::ios::binary) << bytes;
  }
  // The icon is given bare file names, so the folder has to be known before it is made.
  setenv("VEXGraphicPath", folder.c_str(), 1);

  VEXVizViewer viewer(800, 600, VEXVar<VEX2DViewpoint>::Take(new VEX2DViewpoint({}, 2))); // two pixels a unit
  const float position[] = {100, 50};
  auto* icon = new VEXKy2DPixelImageRep(position, "20.bmp");
  viewer.AddRep(icon);
  const auto says = [&] { // the width of the image in pixels, then the label with its place in units
    std::string all;
    viewer.Draw();
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind == VEXDrawnItem::Image)
        all += std::to_string(std::lround(item.pixels[1].x - item.pixels[0].x));
      else
        all += std::string(" ") + item.text.ConvertToChar() + " " +
               std::to_string(std::lround(item.pixels[0].x - 400) / 2) + " " +
               std::to_string(std::lround(300 - item.pixels[0].y) / 2);
    return all;
  };
  EXPECT_EQ(says(), "20");
  icon->SetHighlightImageName("33.bmp");
  icon->SetText("Edit");
  icon->SetHighlightMode(1);
  // The label stands 16 units to the right of the position and 5 above it, that is 32 and 10
  // pixels.
  EXPECT_EQ(says(), "33 Edit 116 55");
  // Lowlight wins over highlight: without an image of its own it hides the label too, and
  // switching highlight off changes nothing until lowlight ends.
  icon->SetLowlightMode(1); // has no image
  EXPECT_EQ(says(), "");
  icon->SetHighlightMode(0);
  EXPECT_EQ(says(), "");
  icon->SetLowlightMode(0);
  EXPECT_EQ(says(), "20");

  icon->Destroy();
  unsetenv("VEXGraphicPath");
  std::filesystem::remove_all(folder);
}

} // namespace
