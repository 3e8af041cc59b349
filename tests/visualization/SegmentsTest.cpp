/*
 * These tests show the arcs of curves, the patches of surfaces and the pieces of bodies, and check
 * how many lines, markers, texts and children each mode gives. The shapes are made by the factory
 * of the driver, with knots and poles chosen so that the counts can be worked out. Says draws and
 * sums up the result as one text: polylines, markers, then the words. Ticks are of another kind
 * and are counted apart.
 */
#include "Looks.h"

#include "VEXDriver.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyMultiArcCurveRep.h"
#include "VEXKyMultiPatchSurfaceRep.h"
#include "VEXKyMultiSegmentBodyRep.h"
#include "VEXMathSetOfPoints.h"

namespace {

class SegmentsTest : public Looks {
protected:
  VEXNurbsCurve* Wave(int arcs) {
    // A cubic curve with single inner knots has three poles more than arcs.
    VEXMathSetOfPoints poles(arcs + 3);
    for (int i = 0; i < arcs + 3; ++i)
      poles.SetPoint(i, VEXMathPoint(10 * i, 8 * (i % 2), 0));
    return hand.Factory()->CreateNurbsCurve(VEXKnotVector(3, 0, arcs), 0, poles, nullptr);
  }
  VEXNurbsSurface* Sheet() { // bicubic, 3 by 2 patches, flat
    // By the same rule 3 by 2 patches need 6 by 5 poles.
    VEXMathGridOfPoints poles(6, 5);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 5; ++j)
        poles.SetPoint(i, j, {10. * i, 10. * j, 0});
    return hand.Factory()->CreateNurbsSurface(VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 2), 0, poles, nullptr);
  }
  /// How many lines and markers are seen, and the texts.
  std::string Says() {
    viewer.Draw();
    std::string texts;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts += std::string("|") + item.text.ConvertToChar();
    return std::to_string(Drawn(VEXDrawnItem::Polyline).size()) + " " +
           std::to_string(Drawn(VEXDrawnItem::Markers).size()) + texts;
  }
  VEXDriver hand;
};

TEST_F(SegmentsTest, ACurveShowsItsArcsAndSaysItInWords) {
  auto* rep = Show(new VEXKyMultiArcCurveRep(Wave(3), 0));
  EXPECT_EQ(Says(), "1 0");
  // Three arcs have four ends.
  EXPECT_EQ(Drawn(VEXDrawnItem::Lines).size(), 8u); // four ticks of two halves
  rep->SetMode(0x38);
  // Six poles, order 4, which is the degree plus one, and three arcs.
  EXPECT_EQ(Says(), "0 4|_N: 6 _o: 4 _s: 3");
  rep->SetMode(0x180);
  VEXUnicodeString text("here");
  // The second call must replace the text of the first, not add another.
  for (int i = 0; i < 2; ++i)
    rep->SetCustomTextRep(5, 1, &text);
  EXPECT_EQ(Says(), "0 0|here");
}

TEST_F(SegmentsTest, TicksStandAcrossStraightCurvesTooAndAreShort) {
  for (const VEXMathVector& way :
       {VEXMathVector(3, 0, 0), VEXMathVector(1e3, 0, 0), VEXMathVector(0, 1e3, 0), VEXMathVector(3e5, 4e5, 0)}) {
    VEXMathSetOfPoints ends(2);
    ends.SetPoint(1, VEXMathPoint() + way);
    auto* rep =
        Show(new VEXKyMultiArcCurveRep(hand.Factory()->CreateNurbsCurve(VEXKnotVector(1), 0, ends, nullptr), 0x20));
    const Figure tick = DrawnNow(VEXDrawnItem::Lines).at(0);
    // The usual half tick is 3 mm, but a curve of only 3 mm gets one of 0.5.
    EXPECT_NEAR(tick[0].DistanceTo(tick[1]), way.Norm() < 100 ? 0.5 : 3, 0.05);
    // A product of zero means that the tick is square to the curve. The tolerance grows with the
    // length of the curve.
    EXPECT_NEAR((tick[1].x - tick[0].x) * way.x + (tick[1].y - tick[0].y) * way.y, 0, 0.01 * way.Norm()) << way.x;
    // Hidden, so that the first tick of the next round belongs to the next curve.
    rep->SetShowMode(1);
  }
}

TEST_F(SegmentsTest, ASurfaceShowsItsPatches) {
  // The same rep goes through all modes, so each case also shows that the pieces and words of the
  // one before are gone. With all six patches shown there are four lines and four leaders each, 48
  // in all.
  const struct {
    int mode, patches;
    const char* says;
  } cases[] = {{0x4, 6, "48 0"}, // leaders of words count as lines
               {0x24, 6, "24 0"},
               {0x1, 3, "24 0"},
               {0x2, 2, "16 0"},
               {0, 0, "0 0"},
               {0x30, 0, "0 0"},
               {0x109, 1, "1 0|_Nu: 6 _o: 4 _s: 3"},
               {0x144, 2, "2 0|_Nu: 6 _o: 4 _s: 3|_Nv: 5 _o: 4 _s: 2"}};
  auto* rep = Show(new VEXKyMultiPatchSurfaceRep(Sheet(), 0x404));
  EXPECT_EQ(rep->GetNbChildren(), 0); // waits
  for (const auto& c : cases) {
    rep->SetMode(c.mode);
    EXPECT_EQ(rep->GetNbChildren(), c.patches) << c.mode;
    std::string says = Says();
    EXPECT_EQ(says, c.says) << c.mode;
  }
}

TEST_F(SegmentsTest, OfManyPatchesEachLineIsDrawnOnce) {
  constexpr int patches = 30;
  VEXMathGridOfPoints poles(patches + 3, patches + 3);
  for (int i = 0; i < patches + 3; ++i)
    for (int j = 0; j < patches + 3; ++j)
      poles.SetPoint(i, j, {3. * i, 3. * j, 2. * (i % 2)});
  const VEXNurbsSurface* surface =
      hand.Factory()->CreateNurbsSurface(VEXKnotVector(3, 0, patches), VEXKnotVector(3, 0, patches), 0, poles, nullptr);
  Show(new VEXKyMultiPatchSurfaceRep(surface, 0x4));
  // Drawn one by one, neighbours would repeat their common borders. Here there are three lines a
  // patch and one to close, 91 each way and 182 together.
  EXPECT_EQ(Says(), std::to_string(2 * (3 * patches + 1)) + " 0");
}

TEST_F(SegmentsTest, AnOutlineStaysWhenTheTextsChange) {
  VEXSurLimits limits;
  Sheet()->GetLimits(limits);
  auto* rep = Show(new VEXKyMultiPatchSurfaceRep(Sheet(), 0x84));
  rep->DisplayUserSurfLimits(&limits, 1);
  VEXUnicodeString one("one"), two("two");
  for (int i = 0; i < 2; ++i)
    rep->SetCustomTextRep(5, 1, &one, 2, &two);
  // The four lines are the outline. Setting the texts twice neither removes it nor doubles the
  // words.
  EXPECT_EQ(Says(), "4 0|one|two");
  rep->SetColor(241);
  viewer.Draw();
  EXPECT_EQ(viewer.GetDrawnItems().at(0).attributes.GetThickness(), 4u);
  EXPECT_EQ(viewer.GetDrawnItems()[0].attributes.GetColor(), 241u);
}

TEST_F(SegmentsTest, ABodyShowsThePiecesOfItsFacesOrEdges) {
  VEXBody* sheet = FindBodyInSpec(hand.Add(Sheet()));
  auto* rep = Show(new VEXKyMultiSegmentBodyRep(sheet, 0x204, 0));
  // Like the surface, the body waits for its first change before it makes pieces.
  EXPECT_EQ(rep->GetNbChildren(), 0);
  rep->Modify(sheet);
  // 48 lines as for the surface alone, and four of the outline.
  EXPECT_EQ(Says(), "52 0"); // six patches and an outline
  rep->SetMode(0x400);
  EXPECT_EQ(Says(), "4 0");
  // The mode is set before the body changes and still holds for the new one, a wire of two arcs
  // with three ends.
  rep->SetMode(0x90);
  rep->Modify(FindBodyInSpec(hand.Add(Wave(2))));
  VEXUnicodeString text("here");
  for (int i = 0; i < 2; ++i)
    rep->SetCustomTextRep(5, 1, &text, 2, nullptr);
  rep->SetColor(241);
  rep->SetThickness(7);
  EXPECT_EQ(Says(), "1 3|here");
  for (const VEXDrawnItem& item : viewer.GetDrawnItems())
    EXPECT_EQ(item.attributes.GetColor(), item.kind == VEXDrawnItem::Writing ? 253u : 241u);
}

} // namespace
