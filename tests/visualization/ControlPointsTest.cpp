/*
 * Shows the poles of an arch and reads back which points are drawn, in which colour and with which
 * symbol. Each test makes its curve in a part of its own, so only the settings outlive a test. One
 * of them is an environment variable, unset again right after use; the others lie in a repository
 * that is started afresh before they are changed.
 */
#include "Looks.h"

#include "VEXDriver.h"
#include "VEXGeoFactory.h"
#include "VEXKyControlPointsRep.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXMathSetOfPoints.h"
#include "VEXPalette.h"
#include "VEXSysSettingRepository.h"

namespace {

class ControlPointsTest : public Looks {
protected:
  // Four poles of degree d make 4 - d arcs: one for degree 3, two for degree 2.
  VEXNurbsCurve* MakeArch(int degree) {
    const VEXMathPoint poles[] = {{0, 0, 0}, {0, 100, 0}, {50, 100, 0}, {50, 0, 0}};
    return part.Factory()->CreateNurbsCurve(VEXKnotVector(degree, 0, 4 - degree), 0, VEXMathSetOfPoints(4, poles),
                                            nullptr);
  }
  VEXDriver part;
};

TEST_F(ControlPointsTest, TheyAreSeenWhereTheirCurveIsNot) {
  Show(new VEXKyControlPointsRep(MakeArch(3), VEXSymbolPoint, 0));
  Camera().SetTarget({0, 140, 0}); // the curve stays below 75
  Camera().SetZoom(1.7f);
  ASSERT_EQ(DrawnNow(VEXDrawnItem::Markers).size(), 1u);
  Camera().SetTarget({0, 190, 0});
  EXPECT_TRUE(DrawnNow(VEXDrawnItem::Markers).empty());
}

TEST_F(ControlPointsTest, BezierPatchesAreShownWhenTheUserManipulatesThem) {
  auto* net = Show(new VEXKyControlPointsRep(MakeArch(2), VEXSymbolPoint, 0));
  EXPECT_EQ(DrawnNow(VEXDrawnItem::Markers).at(0).size(), 4u);
  setenv("VEXKyCPManipulationBezier", "", 1);
  // Two quadratic arcs split into Bezier arcs have 3 + 3 poles and share one, hence 5 instead of
  // 4. The variable only has to be there during this call, not while drawing.
  net->Modify(MakeArch(2)); // the setting is on unless it was changed
  unsetenv("VEXKyCPManipulationBezier");
  EXPECT_EQ(DrawnNow(VEXDrawnItem::Markers).at(0).size(), 5u);
}

TEST_F(ControlPointsTest, InPassingTheyLookAsTheUserWants) {
  VEXSysSettingRepository::StartAfresh();
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  const unsigned red[] = {255, 0, 0};
  settings->SetFurtiveDisplayCPColor(red);
  settings->SetFurtiveDisplayCPPtType(10); // unknown: the ordinary point
  auto* net = Show(new VEXKyControlPointsRep(MakeArch(2), VEXSymbolSquare, 1));
  viewer.Draw();
  for (const VEXDrawnItem& item : viewer.GetDrawnItems())
    EXPECT_EQ(VEXPalette::GetColour(item.attributes), (VEXColour{255, 0, 0, 255}));
  EXPECT_EQ(viewer.GetDrawnItems().back().symbol, VEXSymbolPoint);
  // A type set afterwards wins over the one from the settings.
  net->SetPointType(VEXSymbolCross);
  viewer.Draw();
  EXPECT_EQ(viewer.GetDrawnItems().back().symbol, VEXSymbolCross);
}

} // namespace
