/*
 * Runs the functions that build display copies, borders and parameter lines of a feature, and
 * those that work out its opacity and visibility. Sheets and curves are made through `hand`, the
 * results go into a bag that is shown, and the tests read the bag's children or the items drawn.
 * Set and Put return the father, so a chain of fathers can be laid out in one nested expression.
 * Return codes are checked too: no feature and no source is S_OK with an empty bag, while a
 * missing bag is E_FAIL.
 */
#include "Looks.h"

#include "../../examples/ControlPointWriter.h"
#include "LifeCycleObject.h"
#include "VEX3DFaceGP.h"
#include "VEXDriver.h"
#include "VEXFeatureTypes.h"
#include "VEXI3DGeoVisu.h"
#include "VEXIDescendants.h"
#include "VEXIVisProperties.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDiscretiseOper.h"
#include "VEXKyFeatureDisplay.h"
#include "VEXPalette.h"
#include "VEXPartContainer.h"
#include "VEXSpecObject.h"

namespace {

class FeatureDisplayTest : public Looks {
protected:
  // A flat row of patches, each 10 by 10 and of degree 1: one patch needs 2 by 2 poles, three need
  // 4 by 2.
  VEXISpecObject_var Sheet(int patches = 1) {
    VEXMathGridOfPoints poles(patches + 1, 2);
    for (int i = 0; i <= patches; ++i)
      for (int j = 0; j < 2; ++j)
        poles.SetPoint(i, j, {10. * i, 10. * j, 0});
    return hand.AddSurface(poles, 1, 1);
  }
  /// With a look of its own; what is put into it, too, hears of its father.
  VEXISpecObject_var Set(const VEXISpecObject_var& member, unsigned opacity, VEXShowAttribut show = VEXShown) {
    const VEXISpecObject_var set =
        hand.Document()->GetPartContainer()->Create(VEXFeatureTypes::GeometricalSet(), "Set");
    return Put(member, set, opacity, show);
  }
  static VEXISpecObject_var Put(const VEXISpecObject_var& member, const VEXISpecObject_var& father, unsigned opacity,
                                VEXShowAttribut show = VEXShown) {
    VEXIDescendants_var(father)->Append(member);
    VEXVisPropertiesValues values;
    values.SetOpacity(opacity);
    values.SetShow(show);
    // Opacity and visibility are written in two calls, each with the flag that tells which of the
    // values counts.
    const VEXIVisProperties_var properties(father);
    properties->SetPropertiesAtt(values, VEXIVisProperties::Opacity);
    properties->SetPropertiesAtt(values, VEXIVisProperties::Show);
    return father;
  }
  static int OpacityOf(const VEXISpecObject_var& feature) {
    int opacity = -1;
    EXPECT_EQ(GetFeatureOpacityMode(feature, opacity, 0), S_OK);
    return opacity;
  }
  VEXDriver hand;
};

TEST_F(FeatureDisplayTest, WhatReadsTheShownShapeSeesTheLastChange) {
  const VEXISpecObject_var sheet = Sheet();
  float height = 0;
  // Raises all four poles by another 50, so the sheet stays flat and its first vertex is at the
  // same height as the rest: 50, 100, then 150.
  const auto lift = [&] {
    VEXMathGridOfPoints poles = ControlPointWriter::Read(sheet);
    height += 50;
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        poles(i, j).z = height;
    ASSERT_EQ(ControlPointWriter::Write(sheet, poles), S_OK);
  };
  const auto heightOfCopy = [&](VEXRep* source, const VEXISpecObject_var& feature) {
    auto* bag = Show(new VEX3DBagRep);
    EXPECT_EQ(CreateSurfacicRep(source, bag, feature), S_OK);
    auto* copy = dynamic_cast<VEXSurfacicRep*>(bag->GetChild(0));
    // Vertices lie as x, y, z in a row, so index 2 is the height of the first one.
    return dynamic_cast<VEX3DFaceGP*>(copy->GeomFace(0))->GetVertices()[2];
  };
  lift();
  EXPECT_EQ(heightOfCopy(nullptr, sheet), height);
  lift();
  EXPECT_EQ(heightOfCopy(VEXI3DGeoVisu_var(sheet)->GetRep(), {}), height);
  lift();
  VEXKyDiscretiseOper points;
  points.AddElement(sheet);
  VEXMathPoint first;
  points.GetSetOfPoints()->GetPoint(0, first);
  EXPECT_EQ(first.z, height);
}

TEST_F(FeatureDisplayTest, ACopyShowsWhatTheFeatureShowedAndOutlivesIt) {
  const VEXISpecObject_var features[] = {Sheet(), hand.AddCurve({{0, 0, 0}, {10, 5, 0}, {20, 0, 0}})};
  for (const VEXISpecObject_var& feature : features) {
    auto* shown = dynamic_cast<VEXSurfacicRep*>(VEXI3DGeoVisu_var(feature)->GiveRep());
    ASSERT_TRUE(shown);
    for (int i = 0; i < shown->GeomNumberOfFaces(); ++i)
      shown->GeomFaceAttribut(i)->SetColor(241);
    // Counted while the feature still exists; the copies are compared with these numbers after it
    // is gone.
    std::vector<int> counts;
    for (int kind = VEXSurfacicRep::Face; kind <= VEXSurfacicRep::WireEdge; ++kind)
      counts.push_back(shown->GeomNumberOfElt(kind));
    auto* bag = Show(new VEX3DBagRep);
    EXPECT_EQ(CreateSurfacicRep(nullptr, bag, feature), S_OK);
    EXPECT_EQ(CreateSurfacicRep(shown, bag, {}), S_OK);
    LifeCycleObject_var(feature)->remove();
    ASSERT_EQ(bag->GetNbChildren(), 2);
    for (int copy = 0; copy < 2; ++copy) {
      auto* copied = dynamic_cast<VEXSurfacicRep*>(bag->GetChild(copy));
      for (int kind = VEXSurfacicRep::Face; kind <= VEXSurfacicRep::WireEdge; ++kind)
        EXPECT_EQ(copied->GeomNumberOfElt(kind), counts[kind - VEXSurfacicRep::Face]) << kind;
      for (int i = 0; i < copied->GeomNumberOfFaces(); ++i)
        EXPECT_EQ(copied->GeomFaceAttribut(i)->GetColor(), 241u);
    }
    // Four pixels a unit from the middle of the view. The sheet has faces and is hit at (10, 5);
    // the curve has none, and its arc only comes halfway to the pole there, through (10, 2.5).
    EXPECT_FALSE(viewer.Pick(400 + 4 * 10, counts[0] ? 300 - 4 * 5 : 300 - 4 * 2.5f).empty());
    viewer.RemoveRep(bag);
  }
  auto* empty = Show(new VEX3DBagRep);
  EXPECT_EQ(CreateSurfacicRep(nullptr, empty, {}), S_OK);
  EXPECT_EQ(empty->GetNbChildren(), 0);
  EXPECT_EQ(CreateSurfacicRep(nullptr, nullptr, {}), E_FAIL);
}

TEST_F(FeatureDisplayTest, OpacityComesFromTheNearestSetThatHasOne) {
  const VEXISpecObject_var feature = Sheet(), within = Sheet();
  EXPECT_EQ(OpacityOf(feature), 255);
  // 255 in the inner set counts as no opacity of its own, so the search goes on to the 128 above
  // it.
  Set(Set(feature, 255), 128);
  EXPECT_EQ(OpacityOf(feature), 128);
  Set(Put(within, feature, 60), 90); // another feature is no set: it counts for itself alone
  EXPECT_EQ(OpacityOf(within), 90);
  EXPECT_EQ(OpacityOf(feature), 60);
  int opacity = 0;
  EXPECT_EQ(GetFeatureOpacityMode({}, opacity, 0), E_FAIL);
}

TEST_F(FeatureDisplayTest, AFeatureIsHiddenWithAnySetAboveIt) {
  const VEXISpecObject_var feature = Sheet(), open = Set(feature, 255), closed = Set(open, 255, VEXHidden);
  const auto hiderOf = [](const VEXISpecObject_var& asked, int expected) {
    unsigned char show = 1;
    // Starts as the asked feature: it stays so if that one is hidden itself, becomes the set that
    // hides it, or comes back null when nothing does.
    VEXISpecObject_var hider = asked;
    EXPECT_EQ(GetFeatureShowMode(asked, show, 0, hider), S_OK);
    EXPECT_EQ(show, expected);
    return hider;
  };
  EXPECT_EQ(hiderOf(feature, 0), closed);
  EXPECT_EQ(hiderOf(closed, 0), closed); // by itself: untouched
  EXPECT_FALSE(hiderOf(Sheet(), 1));
}

TEST_F(FeatureDisplayTest, FreeBordersStandOut) {
  VEXBody* sheet = FindBodyInSpec(Sheet());
  VEXBody* arc = FindBodyInSpec(hand.AddCurve({{0, 0, 0}, {10, 5, 0}, {20, 0, 0}}));
  auto* bag = Show(new VEX3DBagRep);
  // Kind 2 draws the border lines, four for a single patch; kind 1 draws points, the two ends of
  // an open arc.
  EXPECT_EQ(GenerateFreeBorderRep(bag, 2, sheet), S_OK);
  EXPECT_EQ(DrawnNow(VEXDrawnItem::Polyline).size(), 4u);
  EXPECT_EQ(GenerateFreeBorderRep(bag, 1, arc), S_OK);
  EXPECT_EQ(DrawnNow(VEXDrawnItem::Markers).size(), 2u);
  for (const VEXDrawnItem& item : viewer.GetDrawnItems())
    EXPECT_EQ(item.attributes.GetColor(), 246u);
  const int shown = bag->GetNbChildren();
  EXPECT_EQ(GenerateFreeBorderRep(bag, 3, sheet), E_FAIL);
  EXPECT_EQ(GenerateFreeBorderRep(bag, 2, nullptr), E_FAIL);
  EXPECT_EQ(GenerateFreeBorderRep(nullptr, 2, sheet), E_FAIL);
  EXPECT_EQ(bag->GetNbChildren(), shown);
}

TEST_F(FeatureDisplayTest, ParameterLinesAndSegmentsHaveTheLookAskedFor) {
  VEXBody* sheet = FindBodyInSpec(Sheet(3));
  VEXBody* bent = FindBodyInSpec(hand.AddCurve({{0, 0, 0}, {10, 5, 0}, {20, 0, 0}}, 1));
  int isoU = 2, isoV = 0;
  unsigned rgb[] = {10, 20, 30}, dashed = 3, unknown = 12, square = VEXSymbolSquare;
  auto* bag = Show(new VEX3DBagRep);
  const auto look = [&] { // kind, colour and style of each thing drawn
    viewer.Draw();
    std::string all;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems()) {
      EXPECT_EQ(VEXPalette::GetColour(item.attributes), (VEXColour{10, 20, 30, 255}));
      all += item.kind == VEXDrawnItem::Markers ? "m" + std::to_string(item.symbol)
                                                : std::to_string(item.attributes.GetLineType());
    }
    // Emptied after each look, so a string describes one call alone. Destroying a child takes it
    // out of the bag, hence child 0 each time.
    while (bag->GetNbChildren() > 0)
      bag->GetChild(0)->Destroy();
    return all;
  };
  EXPECT_EQ(GenerateIsoCurvesRep(bag, sheet, isoU, isoV, dashed, rgb), S_OK);
  // Two of the six lines have the style asked for, as isoU is 2; the others have style 1, though
  // the colour is the same for all.
  EXPECT_EQ(look(), "133111");
  isoU = 0;
  EXPECT_EQ(GenerateSegmentationRep(bag, 2, sheet, isoU, isoV, dashed, rgb), S_OK);
  // Three patches in a row have four edges across and two sides along, which makes six lines.
  EXPECT_EQ(look(), "333333");
  EXPECT_EQ(GenerateSegmentationRep(bag, 1, bent, isoU, isoV, square, rgb), S_OK);
  // Two straight segments have three points. For points the style is read as a symbol, and an
  // unknown one falls back to 0.
  EXPECT_EQ(look(), "m6m6m6");
  EXPECT_EQ(GenerateSegmentationRep(bag, 1, bent, isoU, isoV, unknown, rgb), S_OK);
  EXPECT_EQ(look(), "m0m0m0");
  EXPECT_EQ(GenerateSegmentationRep(bag, 0, sheet, isoU, isoV, dashed, rgb), E_FAIL);
  EXPECT_EQ(GenerateIsoCurvesRep(bag, nullptr, isoU, isoV, dashed, rgb), E_FAIL);
}

} // namespace
