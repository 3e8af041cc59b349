/*
 * Checks the teeth of curvature combs as they are drawn: their length, their named extremes and
 * turns, what a click on them finds, and how combs share or change containers. Most tests draw
 * curves with the fixture, start an analysis, and measure the teeth and texts seen in the view; a
 * few drive a comb directly, without an analysis. After a pole is moved, the analysis has to be
 * refreshed, with the number of the curve or with -1, before the teeth are read again.
 */
#include "CurvesUnderCombs.h"

#include "VEXI3DGeoVisu.h"
#include "VEXIGeometricalElement.h"
#include "VEXKy3DISO.h"
#include "VEXKyCombManager.h"
#include "VEXMathBox.h"
#include "VEXNurbsCurve.h"

namespace {

class CombsTest : public CurvesUnderCombs {
protected:
  /// An arc 20 long, whose top bends by a hundredth of the height of its pole.
  VEXISpecObject_var DrawHill(double x, double height) {
    return Draw({{x, 0, 0}, {x + 10, height, 0}, {x + 20, 0, 0}});
  }
  /// A comb by itself, of one tooth.
  VEXKyCombManager* ShowTooth(double x, VEXIKyRepsContainer* container = nullptr) {
    auto* comb = new VEXKyCombManager(1, 1, hand.Editor(), 1);
    VEXMathSetOfPointsND *feet, *tips;
    VEXMathSetOfLongs* signs;
    // The container is chosen before the comb is filled, and ResetDatas comes before GetData,
    // whose sets are filled here and handed back to Set.
    comb->SetSpecificRepsContainer(container);
    comb->ResetDatas(1);
    comb->GetData(feet, tips, signs);
    feet->AddPoint(VEXMathPoint(x, 0, 0));
    tips->AddPoint(VEXMathPoint(x, 5, 0));
    signs->AddLong(1);
    comb->Set(feet, tips, VEXMathBox({}, {20, 5, 0}), 5, 5, static_cast<const unsigned*>(nullptr), 0);
    comb->SetState(VEXKyCombTeeth | VEXKyCombShown, 1, 1);
    return comb;
  }
  // Poles count from 1, so 2 is the top of a hill of three. GeometryChanged tells the feature that
  // its curve was altered directly.
  void Lift(int hill, const VEXMathPoint& pole) {
    VEXVar<VEXNurbsCurve>(features[hill])->SetOneControlPoint(2, pole);
    VEXIGeometricalElement_var(features[hill])->GeometryChanged();
  }
};

} // namespace

TEST_F(CombsTest, WhileAPoleIsDraggedItsTeethStayTrueAndThePartAsItWas) {
  DrawHill(-30, 4);
  DrawHill(5, 4);
  Analyse(Flag::Curvature | Flag::Envelope);
  // Counted after the first build, so that objects left behind by a refresh would show.
  const int objects = hand.Factory()->GetNumberOfObjects();
  for (double height = 4; height <= 16; height += 1.5) {
    Lift(1, {-20, height, 0});
    analysis->RefreshAnalysis(1);
    // The curvature at the top is 4 * height / 20² = height / 100 and the teeth are a hundred
    // times that, so the longest one equals the height of the pole.
    EXPECT_NEAR(GetLongest(-40, 0), height, 0.033); // a third of a pixel
    EXPECT_NEAR(GetLongest(0, 40), 4, 0.033);
  }
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), objects);
  const std::size_t teeth = SeenTeeth().size();
  VEXI3DGeoVisu_var(analysis)->UnreferenceRep(); // the host lets go of what it shows
  analysis->RefreshAnalysis(-1);
  EXPECT_EQ(SeenTeeth().size(), teeth);

  // Far away it is seen and hit as before.
  for (const int i : {1, 2, 3})
    VEXVar<VEXNurbsCurve>(features[1])->SetOneControlPoint(i, VEXMathPoint(3000 + 10 * i, i == 2 ? 9 : 0, 0));
  ShowRunningPoint();
  analysis->RefreshAnalysis(1);
  See(0.1, {3020, 0, 0});
  EXPECT_NEAR(GetLongest(), 9, 0.033);
  // The arc reaches 4.5 and its tooth of 9 stands outwards up to 13.5, so y = 9 is the middle of
  // the tooth.
  EXPECT_EQ(Choose("CombPushItem1", {3020, 9, 0}).size(), 1u);
}

TEST_F(CombsTest, ExtremesAreNamedOnceOnShapesOfEverySize) {
  const struct {
    double size;
    const char* label;
  } cases[] = {{1, "Max=10mm-1"}, {1000, "Max=0.01mm-1"}, {100000, "Max=0.0001mm-1"}};
  for (const auto& c : cases) { // the middle of an arc
    See(c.size / 100);
    bodies.RemoveAll(), features.RemoveAll(), edges.RemoveAll();
    // The middle is curved by 4 * (size / 1000) / (size / 50)² = 10 / size, as in the labels, and
    // lies at half the height of the pole.
    Draw({{-c.size / 100, 0, 0}, {0, c.size / 1000, 0}, {c.size / 100, 0, 0}});
    // One analysis is kept through the sizes, so what it found on the smaller shape must not
    // survive into the larger one.
    if (!analysis)
      Analyse(Flag::Curvature | Flag::AutomaticAmplitude | Flag::MaximumValues);
    else
      AddEdges();
    EXPECT_EQ(SeenTexts(), std::vector<std::string>{c.label});
    ShowRunningPoint();
    for (int again = 0; again < 2; ++again) { // each refresh finds them anew
      const Points greatest = Choose("CombPushItem8", VEXMathPoint(0, c.size / 2000, 0));
      ASSERT_EQ(greatest.size(), 1u);
      EXPECT_LT(greatest[0].DistanceTo({0, c.size / 2000, 0}), c.size * 1e-6);
      analysis->RefreshAnalysis(-1);
    }
  }
}

TEST_F(CombsTest, ExtremesAreNamedOnceWhereACurveClosesAndFarFromTheOrigin) {
  const Points ring{{10, 0, 0},   {10, 6, 0}, {0, 6, 0},   {-10, 6, 0}, {-10, 0, 0},
                    {-10, -6, 0}, {0, -6, 0}, {10, -6, 0}, {10, 0, 0}};
  const Points far{{40000, -50000, 0}, {45000, -40000, 0}, {55000, -60000, 0}, {60000, -50000, 0}};
  for (const auto& [poles, least] : {std::pair(ring, 3), {far, 2}}) { // a ring is flattest opposite where it closes
    bodies.RemoveAll(), features.RemoveAll(), edges.RemoveAll();
    Draw(poles);
    Analyse(Flag::Curvature | Flag::AutomaticAmplitude | Flag::MinimumValues, 101);
    // The poles of both shapes then span 200 pixels: 20 / 0.1 and 20000 / 100.
    See(poles[0].x > 100 ? 100 : 0.1, poles[0]);
    int named = 0;
    // The letters "in=" occur in the labels of minima and keep other texts out of the count.
    for (const std::string& text : SeenTexts())
      named += text.find("in=") != std::string::npos;
    EXPECT_EQ(named, least);
    std::exchange(analysis, nullptr)->RequestDelayedDestruction();
  }
}

TEST_F(CombsTest, ATurnIsNamedOnceWhateverTheDensity) {
  Draw({{0, 0, 0}, {10, 4, 0}, {20, -4, 0}, {25, 6, 0}});
  for (const int density : {5, 22, 100})
    for (const unsigned quantity : {Flag::Curvature, Flag::Radius}) {
      Analyse(quantity | Flag::AutomaticAmplitude | Flag::MaximumValues | Flag::InCompassPlane, density);
      ShowRunningPoint();
      const std::vector<std::string> texts = SeenTexts();
      EXPECT_EQ(std::count(texts.begin(), texts.end(), "Inflection"), 1) << density;
      const Tooth last = SeenTeeth().front();
      // Item 2 drops the turn and not the foot of the clicked tooth. The place has to be the same
      // for 5 teeth as for 100, so it cannot be taken from the nearest tooth.
      const Points turns = Choose("CombPushItem2", last.foot + (last.tip - last.foot) / 2);
      ASSERT_EQ(turns.size(), 1u) << density;
      EXPECT_LT(turns[0].DistanceTo({11.842355, 0.945870, 0}), 1e-4) << density; // where its curvature is 0
      std::exchange(analysis, nullptr)->RequestDelayedDestruction();
    }
}

TEST_F(CombsTest, FittedTeethTakeAQuarterOfTheWindow) {
  // The view has 0.1 mm to a pixel, so 600 pixels are 60 mm.
  const double quarter = 15; // of 600 pixels
  DrawCircle({-20, 0, 0}, 10);
  Draw({{0, -10, 0}, {0, 10, 0}}); // a straight line has no radius, and spoils no other
  Analyse(Flag::Radius | Flag::AutomaticAmplitude);
  EXPECT_NEAR(GetLongest(), quarter, 0.05);
  EXPECT_EQ(GetLongest(-1, 1), 0);
  analysis->RequestDelayedDestruction();

  bodies.RemoveAll(), features.RemoveAll(), edges.RemoveAll();
  Draw({{0, 0, 0}, {10, 4, 0}, {20, -4, 0}, {25, 6, 0}}); // the longest is on the other side of its turn
  DrawCircle({-20, 0, 0}, 5);
  // Here the combs are fitted separately. With one amplitude for both, only the circle, curved by
  // 0.2 throughout, would reach 15, as the other curve bends less.
  Analyse(Flag::Curvature | Flag::VariableAmplitude);
  EXPECT_NEAR(GetLongest(0, 30), quarter, 0.05);
  EXPECT_NEAR(GetLongest(-30, -10), quarter, 0.05);
}

TEST_F(CombsTest, AnEdgeWithoutLengthHasNoCombAndSpoilsNoOther) {
  DrawHill(0, 10);
  for (const unsigned amplitude : {Flag::AutomaticAmplitude, Flag::Published}) {
    // Takes out the short edge of the round before, so that a round starts with the hill alone.
    edges.RemovePosition(2), bodies.RemovePosition(2), features.RemovePosition(2);
    Analyse(Flag::Curvature | amplitude, 21, 10);
    const double longest = GetLongest();
    // This edge is 0.000002 long and would be curved by 4 * 1e-6 / (2e-6)² = 1e6. Its teeth would
    // dwarf the others, or shrink them when fitted.
    Draw({{30, 0, 0}, {30.000001, 0.000001, 0}, {30.000002, 0, 0}});
    AddEdges();
    EXPECT_NEAR(GetLongest(), longest, 0.01);
    EXPECT_EQ(SeenTeeth().size(), 21u);
    ShowRunningPoint();
    analysis->CreatePointAnalysis(2, 0.5, 2, 0); // a cursor passes it
    EXPECT_NEAR(GetLongest(), longest, 0.01);
    std::exchange(analysis, nullptr)->RequestDelayedDestruction();
  }
}

TEST_F(CombsTest, AShownCombMovesIntoAnotherContainer) {
  DrawHill(0, 10);
  Analyse(Flag::Curvature, 21);
  VEXIKyRepsContainer_var containers[2];
  for (VEXIKyRepsContainer_var& container : containers) {
    container = VEXKy3DISO_var::Take(new VEXKy3DISO);
    analysis->SetSpecificRepsContainer(container);
    Lift(1, {10, 12, 0});
    analysis->RefreshAnalysis(-1);
    // 42 teeth would mean that the old container still shows the comb, 0 that the new one does
    // not.
    EXPECT_EQ(SeenTeeth().size(), 21u);
  }
  analysis->SetSpecificRepsContainer(nullptr); // back to one of its own
  analysis->RefreshAnalysis(-1);
  EXPECT_EQ(SeenTeeth().size(), 21u);
}

TEST_F(CombsTest, TheToothUnderTheMouseIsFoundAsItIsDrawn) {
  const struct {
    const char* name;
    VEXMathPoint centre;
    VEXMathTransformation place;
    unsigned flags;
  } cases[] = {{"plain", {}, {}, 0},
               {"5 m away", {3000, -4000, 0}, {}, 0},
               {"moved", {}, VEXMathTransformation(VEXMathVector(70, 30, 0)), 0},
               {"fitted", {}, {}, Flag::AutomaticAmplitude},
               {"fitted with logarithms", {}, {}, Flag::AutomaticAmplitude | Flag::Logarithmic},
               {"reversed", {}, {}, Flag::Reversed}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    bodies.RemoveAll(), features.RemoveAll(), edges.RemoveAll();
    hand.Place(c.place);
    See(0.1, c.centre);
    Draw({c.centre + VEXMathVector(-10, 0, 0), c.centre + VEXMathVector(0, 8, 0), c.centre + VEXMathVector(10, 0, 0)});
    isPointed = true;
    Analyse(Flag::Curvature | c.flags, 11, 50);
    const std::vector<Tooth> teeth = SeenTeeth();
    ASSERT_EQ(teeth.size(), 11u);
    for (const int i : {3, 5, 9}) {
      // Clicked near the tip, the item has to drop its point at the foot, so the hit must follow
      // the teeth as they are fitted, reversed or moved.
      const Points dropped = Choose("CombPushItem1", teeth[i].foot + (teeth[i].tip - teeth[i].foot) * 0.9);
      ASSERT_EQ(dropped.size(), 1u);
      EXPECT_LT(dropped[0].DistanceTo(teeth[i].foot), 0.01);
    }
    std::exchange(analysis, nullptr)->RequestDelayedDestruction();
  }
}

TEST_F(CombsTest, CombsInOneContainerEndOneByOne) {
  const auto container = VEXIKyRepsContainer_var(VEXKy3DISO_var::Take(new VEXKy3DISO));
  VEXKyCombManager* const combs[] = {ShowTooth(0, container), ShowTooth(20, container)};
  EXPECT_EQ(SeenTeeth().size(), 2u);
  // The container is shared, so a comb that ends may take out just its own tooth.
  combs[0]->RequestDelayedDestruction();
  EXPECT_EQ(SeenTeeth().size(), 1u);
  EXPECT_NEAR(SeenTeeth().at(0).foot.x, 20, 0.01);
  combs[1]->SetState(VEXKyCombShown, 0, 1);
  EXPECT_TRUE(SeenTeeth().empty());
  combs[1]->RequestDelayedDestruction();
}

TEST_F(CombsTest, ALoneCombOutlivesItsEditor) {
  VEXKyCombManager* comb = ShowTooth(0);
  hand.CloseEditor();
  // Hiding and showing have to work without an editor, and the comb itself remembers that it is
  // shown.
  comb->SetState(VEXKyCombShown, 0, 1);
  comb->SetState(VEXKyCombTeeth | VEXKyCombShown, 1, 1);
  EXPECT_TRUE(comb->GetState() & VEXKyCombShown);
  comb->RequestDelayedDestruction();
}
