/*
 * Checks that the control points and other aids drawn for chosen features keep up with edits,
 * removal, undo and the user settings. The manager is given features, and the tests then look only
 * at what the view has drawn: marker pixels for control points, or the plain number of drawn items
 * for the other aids. That number is compared with one taken before, because the features
 * themselves are drawn too.
 */
#include <gmock/gmock.h>

#include <functional>

#include "LifeCycleObject.h"
#include "ShapesInView.h"
#include "VEXDiaNoEngine.h"
#include "VEXEventScope.h"
#include "VEXIGeometricalElement.h"
#include "VEXKyControlPointsDisplayManager.h"
#include "VEXTopCreation.h"

namespace {

class ControlPointsDisplay : public ShapesInView {
protected:
  // Member initialisers run before this body, so the settings pointer is set and the manager
  // already exists when the mode is switched on.
  ControlPointsDisplay() { settings->SetControlPointShowMode(1, 1); }
  std::vector<VEXMathPoint> Markers() const {
    std::vector<VEXMathPoint> pixels;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Markers)
        pixels.insert(pixels.end(), item.pixels.begin(), item.pixels.end());
    return pixels;
  }
  std::size_t CountItems() const { return hand.View()->GetCore()->GetDrawnItems().size(); }

  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  VEXVar<VEXKyControlPointsDisplayManager> manager =
      VEXVar<VEXKyControlPointsDisplayManager>::Take(new VEXKyControlPointsDisplayManager(nullptr));
};

} // namespace

TEST_F(ControlPointsDisplay, ControlPointsFollowTheirFeatures) {
  hand.Place(VEXMathTransformation(VEXMathVector(20, 0, 0)));
  VEXNurbsCurve* curve = Curve(VEXKnotVector(3));
  const VEXISpecObject_var first = hand.Add(curve), second = hand.Add(Sheet(VEXKnotVector(2), VEXKnotVector(1)));
  manager->AddSpecToDisplay(first);
  // Adding the same feature again must not double its markers: four for the cubic curve, and later
  // 3 x 2 = 6 more for the sheet.
  manager->AddSpecToDisplay(first);
  ASSERT_EQ(Markers().size(), 4u);
  manager->AddSpecToDisplay(second);
  EXPECT_EQ(Markers().size(), 10u);

  curve->SetOneControlPoint(1, {0, 40, 0});
  VEXIGeometricalElement_var(first)->GeometryChanged();
  const auto isMoved = [](const VEXMathPoint& pixel) {
    // The point is set to (0, 40) in the model and the placement moves it by 20 in x. The view
    // shows (20, 40) at pixel 300 + 2 * 20 = 340 and 400 - 2 * 40 = 320.
    return std::hypot(pixel.x - 340, pixel.y - 320) < 0.1; // (20, 40) in the scene
  };
  EXPECT_EQ(std::ranges::count_if(Markers(), isMoved), 1);
  {
    // The block closes this scope before the markers are counted.
    const VEXEventScope act;
    VEXDiaNoEngine::NewTransaction();
    LifeCycleObject_var(first)->remove();
  }
  EXPECT_EQ(Markers().size(), 6u);
  hand.Undo();
  EXPECT_EQ(Markers().size(), 10u);
  hand.Redo();
  EXPECT_EQ(Markers().size(), 6u);
  manager->RemoveSpecToDisplay(second);
  EXPECT_TRUE(Markers().empty());
}

TEST_F(ControlPointsDisplay, TheSettingForControlPointsHidesAll) {
  const VEXISpecObject_var feature = hand.Add(Curve(VEXKnotVector(3)));
  const std::size_t before = CountItems();
  // A second aid is switched on so that the setting for control points is seen to hide more than
  // the markers.
  settings->SetDisplayFreeBordersMode(1);
  manager->AddSpecToDisplay(feature);
  settings->SetControlPointShowMode(0, 1);
  EXPECT_EQ(CountItems(), before);
  VEXIGeometricalElement_var(feature)->GeometryChanged();
  EXPECT_EQ(CountItems(), before);
  settings->SetControlPointShowMode(1, 1);
  EXPECT_GT(CountItems(), before);
  manager->Clean();
  EXPECT_EQ(CountItems(), before);
  manager->Clean();
  // After Clean the manager draws nothing more, even for a feature added anew.
  manager->AddSpecToDisplay(feature);
  EXPECT_EQ(CountItems(), before);
}

TEST_F(ControlPointsDisplay, EachAidHasItsSetting) {
  struct Aid {
    HRESULT (VEXKyGlobalUserSettings::*set)(int);
    bool ofCurves;
  };
  VEXNurbsSurface* surface = Sheet(VEXKnotVector(3, 0, 2), VEXKnotVector(3));
  const VEXISpecObject_var curve = hand.Add(Curve(VEXKnotVector(3, 0, 2))), sheet = hand.Add(surface);
  // Control points are switched off before the count is taken, so that a higher number later can
  // only come from the aid under test.
  settings->SetFurtiveDisplayCPMode(0);
  const std::size_t before = CountItems();
  for (const auto& [set, ofCurves] : {Aid{&VEXKyGlobalUserSettings::SetDisplayFreeBordersMode, true},
                                      Aid{&VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationMode, true},
                                      Aid{&VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesMode, false}}) {
    std::invoke(set, settings, 1);
    manager->AddSpecToDisplay(curve);
    // Isoparametric curves exist on surfaces only, so for that aid the curve must add nothing.
    EXPECT_EQ(CountItems() > before, ofCurves);
    manager->RemoveSpecToDisplay(curve);
    manager->AddSpecToDisplay(sheet);
    EXPECT_GT(CountItems(), before);
    std::invoke(set, settings, 0);
    surface->SetOneControlPoint(1, 1, {0, 0, ofCurves ? 1. : 2.});
    VEXIGeometricalElement_var(sheet)->GeometryChanged();
    EXPECT_EQ(CountItems(), before);
    manager->RemoveSpecToDisplay(sheet);
  }
  // All three modes are off again here, so what is drawn for the curve comes from the dress-up
  // type alone.
  manager->SetDressUpType(VEXKyDressUpSegments);
  manager->AddSpecToDisplay(curve);
  EXPECT_GT(CountItems(), before);
}

TEST_F(ControlPointsDisplay, HiddenMarginsOfASurfaceAreNotShown) {
  VEXNurbsSurface* surface = Sheet(VEXKnotVector(3), VEXKnotVector(3));
  const VEXSurLimits limits(surface->CreateParam(0.5, 0), surface->CreateParam(1, 1));
  surface->SetExtrapolated(0, limits);
  VEXTopSkin skin(hand.Factory(), nullptr, surface, limits);
  skin.Run();
  const VEXISpecObject_var feature = hand.Add(skin.GetResult());
  const int before = hand.Factory()->GetNumberOfObjects();
  manager->AddSpecToDisplay(feature);
  // Showing the visible part must not leave helper geometry behind in the factory.
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before);
  const std::vector<VEXMathPoint> markers = Markers();
  ASSERT_EQ(markers.size(), 16u);
  // The visible part starts at u = 0.5, which is x = 50 and so pixel 300 + 2 * 50 = 400. Markers
  // of the whole surface would start at 300.
  EXPECT_NEAR(std::ranges::min(markers, {}, &VEXMathPoint::x).x, 400, 0.1);
}
