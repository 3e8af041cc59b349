/*
 * Checks how the camera turns model points into pixels, how its changes are announced, and how it
 * frames what is shown. Most expectations come from the starting view: the origin at (400, 300),
 * four pixels to a unit, y upwards, the eye 1000 units from the target. Tests alter zoom, stretch,
 * projection or directions and compare the pixels again, each with a camera of its own.
 */
#include "Scene.h"
#include "VEXCallbackManager.h"

namespace {

class ViewpointTest : public Scene {
protected:
  VEXMathPoint2Df PixelOf(const VEXMathPoint& p) {
    float x, y;
    Camera().ComputePixelFromModel(p, 800, 600, viewer.GetMMInSupportUnit(), x, y, Camera().GetStretchRatio());
    return {x, y};
  }
};

TEST_F(ViewpointTest, AMillimetreIsFourPixels) {
  // 400 + 10 * 4 = 440 and 300 - 5 * 4 = 280, as pixel rows run downwards.
  EXPECT_EQ(PixelOf({10, 5, 0}), VEXMathPoint2Df(440, 280));
  EXPECT_FLOAT_EQ(Camera().ComputePixelSize(4), 0.25f);
  Camera().SetZoom(2);
  EXPECT_EQ(PixelOf({10, 5, 0}), VEXMathPoint2Df(480, 260));
  EXPECT_FLOAT_EQ(Camera().ComputePixelSize(4), 0.125f);
}

TEST_F(ViewpointTest, AStretchedViewIsNarrowerThanHigh) {
  Camera().SetStretchRatio(2);
  // Only the horizontal offset is divided by the ratio: 40 becomes 20.
  EXPECT_EQ(PixelOf({10, 5, 0}), VEXMathPoint2Df(420, 280));
}

TEST_F(ViewpointTest, InPerspectiveSizesAreTrueAtTheTarget) {
  Camera().SetProjectionType(VEXConicProjection);
  EXPECT_EQ(PixelOf({10, 5, 0}), VEXMathPoint2Df(440, 280));
  // Half the distance doubles the offsets, 40 to 80 and 20 to 40.
  EXPECT_EQ(PixelOf({10, 5, 500}), VEXMathPoint2Df(480, 260)); // halfway to the eye
}

TEST_F(ViewpointTest, TheEyeMovesWithTheTarget) {
  Camera().SetDirections({1, 0, 0}, {0, 0, 1});
  Camera().SetTarget({5, 0, 0});
  // The distance of 1000 is kept: 5 - 1000 = -995 along the sight. Moving the eye later carries
  // the target along in the same way.
  EXPECT_EQ(Camera().GetOrigin(), VEXMathPointf(-995, 0, 0));
  EXPECT_EQ(Camera().GetRightDirection(), VEXMathDirectionf(0, -1, 0));
  Camera().SetOrigin({0, 7, 0});
  EXPECT_EQ(Camera().GetTarget(), VEXMathPointf(1000, 7, 0));
}

TEST_F(ViewpointTest, APieceOfTheViewFillsTheWindow) {
  Camera().SetDirections({1, 1, -1}, {0, 0, 1});
  Camera().SetStretchRatio(1.5);
  // Taken before the view changes, since mouse lines depend on it. The two points lie at different
  // places along their lines, which must not matter.
  const VEXMathPoint low = viewer.GetMouseLine({500, 400}).EvalPoint(0.3),
                     high = viewer.GetMouseLine({200, 100}).EvalPoint(0.7);
  // A rectangle without height must leave the view as it was.
  Camera().FrameRectangle(200, 100, 500, 100); // empty
  EXPECT_LT(VEXMathPoint2Df(500, 400).DistanceTo(PixelOf(low)), 0.1);
  // Its corners go to those of the window. That takes a factor of 800 / 300 across but 600 / 300
  // down, so one zoom for both directions is not enough.
  Camera().FrameRectangle(200, 100, 500, 400);
  EXPECT_LT(VEXMathPoint2Df(800, 600).DistanceTo(PixelOf(low)), 0.1);
  EXPECT_LT(VEXMathPoint2Df(0, 0).DistanceTo(PixelOf(high)), 0.1);
}

TEST_F(ViewpointTest, AnAnimatedMoveIsToldFromItsStartToItsEnd) {
  struct Listener : VEXEventSubscriber {
    std::vector<int> heard;
    void Hear(const char*, void*, VEXNotification*, void* data, int) { heard.push_back(*static_cast<int*>(data)); }
  } listener;
  int codes[] = {-1, 0, 1};
  const char* events[] = {VEXViewpoint::VIEWPOINT_ANIMATION_STARTED, VEXViewpoint::VIEWPOINT_MODIFIED,
                          VEXViewpoint::VIEWPOINT_ANIMATION_STOPED};
  // Each subscription passes its own code as data, so a single list records the order of three
  // kinds of event.
  for (int i = 0; i < 3; ++i)
    listener.AddCallback(&Camera(), events[i], &Listener::Hear, &codes[i]);
  Camera().UserTurn({0, 1, 0}, 90, 3);
  // Three steps give three changes between the start and the stop.
  EXPECT_EQ(listener.heard, (std::vector<int>{-1, 0, 0, 0, 1}));
  EXPECT_LT((Camera().GetSightDirection() - VEXMathDirectionf(-1, 0, 0)).Norm(), 1e-5);
}

TEST_F(ViewpointTest, SeveralChangesAreOneEvent) {
  struct Listener : VEXEventSubscriber {
    int heard = 0;
    void Hear(const char*, void*, VEXNotification*, void*, int) { ++heard; }
  } listener;
  listener.AddCallback(&Camera(), VEXViewpoint::VIEWPOINT_MODIFIED, &Listener::Hear);
  Camera().BeginModification();
  Camera().SetZoom(3);
  Camera().SetTarget({1, 1, 1});
  // The two changes are held back until the modification ends and are then told once.
  EXPECT_EQ(listener.heard, 0);
  Camera().EndModification();
  EXPECT_EQ(listener.heard, 1);
  Camera().SetZoom(4);
  EXPECT_EQ(listener.heard, 2);
  VEX3DViewpoint copy = Camera();
  // A copy does not report to those who listen to the original.
  copy.SetZoom(1);
  EXPECT_EQ(listener.heard, 2);
}

TEST_F(ViewpointTest, EverythingIsFramedWhateverTheDirection) {
  auto* bag = Show(new VEX3DBagRep);
  for (const float x : {-300.f, 2000.f})
    bag->AddChild(new VEX3DPointRep({x, 40, 1500}));
  auto* hidden = new VEX3DPointRep({1e6, 0, 0});
  // If this far point counted in the framing, the other two would shrink to almost one spot and
  // fail the distance check below.
  hidden->SetShowMode(1);
  bag->AddChild(hidden);
  for (const VEXProjectionType type : {VEXParallelProjection, VEXConicProjection})
    for (const VEXMathDirectionf sight :
         {VEXMathDirectionf(0, 0, -1), VEXMathDirectionf(1, 1, -1), VEXMathDirectionf(-1, 0.1f, 0)}) {
      Camera().SetProjectionType(type);
      Camera().SetDirections(sight, {0, 1, 0.1f});
      viewer.Reframe();
      const std::vector<VEXDrawnItem>& items = viewer.GetDrawnItems();
      ASSERT_EQ(items.size(), 2u);
      for (const VEXDrawnItem& item : items)
        EXPECT_TRUE(item.pixels[0].x > 0 && item.pixels[0].x < 800 && item.pixels[0].y > 0 && item.pixels[0].y < 600);
      EXPECT_GT(std::hypot(items[0].pixels[0].x - items[1].pixels[0].x, items[0].pixels[0].y - items[1].pixels[0].y),
                400);
    }
}

TEST_F(ViewpointTest, AFlatViewKeepsItsPlaceInTheCorner) {
  auto* overlay = new VEX2DViewpoint;
  overlay->SetProjection(800, 600, 4, 4);
  // Sets the origin by its distance from the right and the lower edge, 65 and 40 pixels, in a
  // window of 800 by 600.
  overlay->SetOrigin(overlay->ComputePointFromOffset(65, 40, 800, 600, 4, 4));
  for (const float height : {600.f, 900.f}) {
    // One unit is one pixel here, so the point (1, 2) lies at 1000 - 65 + 1 = 936 across and 40 +
    // 2 above the lower edge, whatever the size of the window.
    const VEXMathPoint pixel = overlay->GetProjector(1000, height, 4).ToPixel(VEXMathPoint(1, 2, 0));
    EXPECT_EQ(pixel.x, 1000 - 65 + 1);
    EXPECT_EQ(pixel.y, height - 42);
  }
  overlay->Release();
}

} // namespace
