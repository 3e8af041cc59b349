/*
 * Checks the curvature analysis as a whole: its stored settings, the diagram and its cursor,
 * colours, events, planes, and its behaviour with bad input. Tests draw curves through the
 * fixture, start an analysis, and then act as the user would, on the diagram, with the mouse or in
 * the panel. Cursor and mouse are tested in both directions, since a position in the diagram must
 * match a mark on the curves and the reverse. An analysis stores its choices in shared settings,
 * so tests that start several with a diagram reset them in between.
 */
#include "CurvesUnderCombs.h"

#include "VEXEventSubscriber.h"
#include "VEXIVisProperties.h"
#include "VEXMathSetOfPoints.h"
#include "VEXSysSettingRepository.h"
#include "VEXWitness.h"

namespace {

class CurvatureAnalysisTest : public CurvesUnderCombs {
protected:
  static constexpr unsigned WithDiagram = Flag::Curvature | Flag::SwitchDiagram;
  // Points are stored as pairs, the position at 2 * i and the value behind it. A curve without
  // data gives an empty list.
  std::vector<float> GetPositions(int curve) {
    const VEXKy2DDiagramCurveData* data = GetDiagram()->GetData(curve);
    std::vector<float> positions;
    for (int i = 0; data && i < data->GetNumberOfPoints(); ++i)
      positions.push_back(data->GetPoints()[2 * i]);
    return positions;
  }
  /// The feet of the teeth that are marked beside their comb.
  Points GetMarks() {
    // A mark is a line of two pixels drawn over the scene, starting at the foot. The view is drawn
    // first, because the items read here come from that drawing.
    Points feet;
    hand.View()->Draw();
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.overScene && item.kind == VEXDrawnItem::Polyline && item.pixels.size() == 2)
        feet.push_back(ToPart(item.pixels[0]));
    return feet;
  }
};

struct Ear : VEXEventSubscriber {
  std::vector<std::string> heard;
  void Hear(const char* event, void*, VEXNotification*, void*, int) { heard.push_back(event); }
};

// The order counts, and so does the number of points, since this form of std::equal compares the
// lengths too.
bool AreNear(const std::vector<VEXMathPoint>& points, const std::vector<VEXMathPoint>& expected) {
  return std::equal(points.begin(), points.end(), expected.begin(), expected.end(),
                    [](const VEXMathPoint& one, const VEXMathPoint& other) { return one.DistanceTo(other) < 0.02; });
}

} // namespace

TEST_F(CurvatureAnalysisTest, SettingsAreTakenAsFarAsTheyMakeSense) {
  constexpr unsigned always = Flag::Published | Flag::FollowsCompass | Flag::Shown | Flag::WideDialog;
  // Density is taken from 5 to 1000 and otherwise becomes 100; an amplitude of 0, 2e9 or NaN
  // becomes 1. Missing flags are filled in group by group: besides the constant ones, 0x20 gains
  // 0x0A, 0x4 gains 0x60, and 0 becomes 0x6A.
  const struct {
    int flags, density;
    double amplitude;
    unsigned readFlags;
    int readDensity;
    double readAmplitude;
  } cases[] = {{0, 4, 0, 0x6A, 100, 1},
               {0x20, 5, 2e9, 0x2A, 5, 1},
               {0x4, 1000, 1e9, 0x64, 1000, 1e9},
               {0x8000824, 1001, std::nan(""), 0x24, 100, 1}};
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("VEXKyCrvAnalysis");
  for (const auto& c : cases) {
    settings->WriteSetting("FlagsAnalysis", &c.flags);
    settings->WriteSetting("Density", &c.density);
    settings->WriteSetting("Amplitude", &c.amplitude);
    // The constructor reads the settings, so they have to be written before it runs.
    auto* created = new VEXKyCurvatureAnalysis;
    const VEXKyCurvatureParameters& read = *created->GetParameters();
    EXPECT_EQ(read.GetFlags(), (c.readFlags | always) & ~Flag::Shown) << std::hex << c.flags;
    EXPECT_EQ(read.GetDensity(), c.readDensity);
    EXPECT_EQ(read.GetAmplitude(), c.readAmplitude);
    created->RequestDelayedDestruction();
  }

  // Every flag but one is set here. SetParameters stores the choice, but the three flags tested
  // below must not reach the settings.
  VEXKyCurvatureParameters wanted(~0u & ~Flag::DiagramShown, 33, 4, VEXMathPlane());
  Analyse(Flag::Curvature);
  analysis->SetParameters(&wanted);
  int flags = 0, density = 0;
  settings->ReadSetting("FlagsAnalysis", &flags);
  settings->ReadSetting("Density", &density);
  EXPECT_EQ(density, 33);
  EXPECT_EQ(static_cast<unsigned>(flags) & (Flag::ElementsAdded | Flag::KeepsPlanes | Flag::InViews), 0u);
}

TEST_F(CurvatureAnalysisTest, SidesOfASquareMakeOneCurveInTheirOrder) {
  const VEXMathPoint corners[] = {{0, 0, 0}, {20, 0, 0}, {20, 20, 0}, {0, 20, 0}, {0, 0, 0}};
  VEXListPtrVEXMathPlane planes;
  VEXMathPlane plane;
  VEXKyCurvatureParameters wanted(WithDiagram | Flag::Teeth | Flag::InViews | Flag::KeepsPlanes, 5, 1, plane);
  analysis = new VEXKyCurvatureAnalysis(&wanted, 1, 0, 1, 0, hand.Editor(), 0);
  for (const int side : {2, 0, 1, 3}) { // the second one runs back, the last one closes it
    Draw(side == 1 ? Points{corners[2], corners[1]} : Points{corners[side], corners[side + 1]});
    planes.Append(&plane);
    // The first two sides are opposite ones and do not touch. The third joins them, so the
    // analysis starts there, with one curve.
    if (planes.Size() < 3)
      continue;
    AddEdges(&planes);
    ASSERT_TRUE(GetDiagram());
    EXPECT_EQ(GetDiagram()->GetNbCurves(), 1);
    const std::vector<float> positions = GetPositions(1);
    // The sides bring 5 values each, so a shared corner has its position twice and equal
    // neighbours are in order.
    ASSERT_EQ(positions.size(), 5u * planes.Size());
    EXPECT_TRUE(std::is_sorted(positions.begin(), positions.end()));
    EXPECT_EQ(positions.front(), 0);
    EXPECT_NEAR(positions.back(), 1, 1e-6);
    // With three sides, 0.9 * 60 = 54 lies 14 along the last one, at (6, 0) or (6, 20) depending
    // on the direction. With four, 0.9 * 80 = 72 lies 12 along the side that comes last before the
    // first one given.
    analysis->CreatePointAnalysis(1, 0.9, 1, 0);
    const Points marks = GetMarks();
    if (planes.Size() == 3)
      EXPECT_TRUE(AreNear(marks, {{6, 20, 0}}) || AreNear(marks, {{6, 0, 0}}));
    else // the closed one begins with the side that was given first
      EXPECT_TRUE(AreNear(marks, {{20, 12, 0}}) || AreNear(marks, {{0, 12, 0}}));
    EXPECT_EQ(analysis->IsUpToDate(&bodies, nullptr, &edges, &planes, &features), 1);
  }
}

TEST_F(CurvatureAnalysisTest, TheCursorStandsAtTheSamePlaceOnCurvesThatRunOppositeWays) {
  Draw({{0, 0, 0}, {40, 0, 0}});
  Draw({{40, 10, 0}, {0, 10, 0}});
  for (const bool byLength : {false, true}) {
    Analyse(WithDiagram | (byLength ? Flag::ByLength : 0u), 9);
    ASSERT_TRUE(GetDiagram());
    ShowRunningPoint();
    // The lines are 40 long, so a quarter is 0.25 as a share and 10 as a length. The second line
    // runs back, so the same place is three quarters along it.
    const float quarter = byLength ? 10 : 0.25f;
    EXPECT_TRUE(GetDiagram()->UserMoveCursor(quarter));
    EXPECT_TRUE(AreNear(GetMarks(), {{10, 0, 0}, {10, 10, 0}}));
    // Empties what was collected so far, so that the next call returns the points of the drop
    // alone.
    NewPoints();
    EXPECT_TRUE(GetDiagram()->UserDrop(quarter, 0));
    EXPECT_TRUE(AreNear(NewPoints(), {{10, 0, 0}, {10, 10, 0}}));

    // And the other way round: the mouse takes the cursor along.
    hand.Move({20, 10.1, 0});
    hand.Move({20, 10, 0});
    EXPECT_NEAR(GetDiagram()->GetXPositionCursor2D(), 2 * quarter, 1e-5);
    std::exchange(analysis, nullptr)->RequestDelayedDestruction();
    VEXSysSettingRepository::StartAfresh(); // the next one would begin with a diagram
  }
}

TEST_F(CurvatureAnalysisTest, TheCursorStandsAtTheSameEndOfCurvesThatArchUpAndDown) {
  Draw({{0, 0, 0}, {20, 16, 0}, {40, 0, 0}});
  Draw({{0, 20, 0}, {20, 4, 0}, {40, 20, 0}});
  Analyse(WithDiagram, 9);
  ASSERT_TRUE(GetDiagram());
  ShowRunningPoint();
  EXPECT_TRUE(GetDiagram()->UserMoveCursor(0.25f));
  // At a quarter the first arch has the height 2 * 0.25 * 0.75 * 16 = 6, and the second mirrors it
  // at 20 - 6 = 14. The opposite bend must not turn the direction of the cursor round.
  EXPECT_TRUE(AreNear(GetMarks(), {{10, 6, 0}, {10, 14, 0}}));
}

TEST_F(CurvatureAnalysisTest, TheCursorStandsAtTheSameEndOfProfilesAcrossAGuideHoweverThePartStands) {
  // Which end counts as the beginning must not depend on how the lines lie to the axes, so the
  // same set is tried in 18 positions.
  for (int degrees = 0; degrees < 90; degrees += 5) {
    const VEXMathTransformation turn(VEXMathLine({}, VEXMathDirection(1, 2, 3)), degrees);
    Draw({turn * VEXMathPoint(0, 0, 0), turn * VEXMathPoint(40, 0, 0)});
    for (const double x : {10, 20, 30})
      Draw({turn * VEXMathPoint(x, -10, 0), turn * VEXMathPoint(x, 10, 0)});
    Analyse(WithDiagram, 9);
    ASSERT_TRUE(GetDiagram());
    ShowRunningPoint();
    EXPECT_TRUE(GetDiagram()->UserMoveCursor(0.25f));
    NewPoints();
    EXPECT_TRUE(GetDiagram()->UserDrop(0.25f, 0));
    const Points dropped = NewPoints();
    ASSERT_EQ(dropped.size(), 4u);
    // The first point is on the guide. Neighbouring profiles are 10 apart; a point at the wrong
    // end of one would also be 10 off along it, at a distance of about 14.
    for (const int profile : {2, 3})
      EXPECT_NEAR(dropped[profile].DistanceTo(dropped[profile - 1]), 10, 0.01) << "turned by " << degrees;
    std::exchange(analysis, nullptr)->RequestDelayedDestruction();
    VEXSysSettingRepository::StartAfresh();
    features.RemoveAll(), bodies.RemoveAll(), edges.RemoveAll();
  }
}

TEST_F(CurvatureAnalysisTest, DrawnEquallyWideShortCurvesHaveTheCursorAtTheSameShare) {
  See(0.005);
  Draw({{-1, 0, 0}, {0.9, 0, 0}});
  Draw({{-1, 1, 0}, {-0.05, 1, 0}});
  for (const bool byLength : {false, true}) {
    Analyse(WithDiagram | (byLength ? Flag::ByLength : 0u), 9);
    ASSERT_TRUE(GetDiagram());
    ShowRunningPoint();
    EXPECT_TRUE(GetDiagram()->UserStretch(true));
    // The curves are 1.9 and 0.95 long. Stretched to equal width, 0.95 means the middle of both,
    // at x = -0.05 and -0.525; unstretched, it would be the end of the shorter one.
    const float half = byLength ? 0.95f : 0.5f; // on the longer one
    const Points middles{{-0.05, 0, 0}, {-0.525, 1, 0}};
    EXPECT_TRUE(GetDiagram()->UserMoveCursor(half));
    EXPECT_TRUE(AreNear(GetMarks(), middles));
    NewPoints();
    EXPECT_TRUE(GetDiagram()->UserDrop(half, 0));
    EXPECT_TRUE(AreNear(NewPoints(), middles));
    hand.Move({-0.525, 1.002, 0});
    hand.Move({-0.525, 1, 0});
    EXPECT_NEAR(GetDiagram()->GetXPositionCursor2D(), half, 1e-5);
    std::exchange(analysis, nullptr)->RequestDelayedDestruction();
    VEXSysSettingRepository::StartAfresh();
  }
}

TEST_F(CurvatureAnalysisTest, ADiagramFollowsWhatIsLeftOfTheTeeth) {
  Draw({{-10, 0, 0}, {0, 8, 0}, {10, 0, 0}});
  features.RemoveAll();
  isPointed = true;
  Analyse(WithDiagram | Flag::Envelope, 101, 50);
  ASSERT_TRUE(GetDiagram());
  EXPECT_TRUE(GetDiagram()->UserFeatureColors()); // there are none
  analysis->RefreshAnalysis(-1);
  std::vector<Tooth> teeth = SeenTeeth();
  ASSERT_EQ(teeth.size(), 101u);
  const auto point = [this](const VEXMathPoint& at) {
    hand.Move(at + VEXMathVector(0, 0.02, 0));
    hand.Move(at);
    return GetDiagram()->GetXPositionCursor2D();
  };
  // Tooth 10 of 0 to 100 stands a tenth along the listing, and the diagram counts from the other
  // end: 1 - 0.1 = 0.9.
  EXPECT_NEAR(point(teeth[10].tip), 0.9, 1e-5);
  VEXKyCurvatureParameters fewer = *analysis->GetParameters();
  fewer.SetDensity(5);
  analysis->SetParameters(&fewer);
  ShowRunningPoint();
  teeth = SeenTeeth();
  ASSERT_EQ(teeth.size(), 5u);
  // The former comb of 101 had teeth near this spot, between two of the 5 new ones. They must no
  // longer catch the mouse, so the cursor stays where it was.
  EXPECT_NEAR(point(teeth[1].tip + (teeth[2].tip - teeth[1].tip) / 2), 0.9, 1e-5) << "no tooth is there";

  analysis->CleanUp();
  VEXKyCurvatureParameters without = *analysis->GetParameters();
  // Given again while the diagram is open, this flag closes it.
  without.SetFlag(Flag::SwitchDiagram);
  analysis->SetParameters(&without);
  EXPECT_EQ(GetDiagram(), nullptr);
}

TEST_F(CurvatureAnalysisTest, ADiagramHasItsColoursAndTellsWhenItIsClosed) {
  for (int i = 0; i < 6; ++i)
    Draw({{0, 5. * i, 0}, {10, 5. * i + 3, 0}, {20, 5. * i, 0}});
  VEXVisPropertiesValues own;
  own.SetColor(0x10, 0x20, 0x30);
  VEXIVisProperties_var(features[2])->SetPropertiesAtt(own, VEXIVisProperties::Colour, VEXIVisProperties::Lines);
  Analyse(WithDiagram, 11);
  ASSERT_TRUE(GetDiagram());
  // The five colours start over with the sixth curve, and the second feature's own colour has no
  // say yet.
  const unsigned colours[] = {0xFF0000FF, 0x00FF00FF, 0x0000FFFF, 0xFFFF00FF, 0xFFFFFFFF, 0xFF0000FF};
  for (int i = 0; i < 6; ++i)
    EXPECT_EQ(GetDiagram()->GetCurveColor(i + 1), colours[i]);
  // UserColor counts curves from 0 and GetCurveColor from 1, so both mean the second curve. Its
  // new colour has to outlast the refresh.
  EXPECT_TRUE(GetDiagram()->UserColor(1, 0x123456FF));
  analysis->RefreshAnalysis(-1);
  EXPECT_EQ(GetDiagram()->GetCurveColor(2), 0x123456FFu);
  // The second curve starts at y = 5, which tells the lines of its comb from the others; the
  // transparency is left out of the result.
  const auto getCombColour = [&] {
    unsigned r = 0, g = 0, b = 0, a = 0;
    hand.View()->Draw();
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Lines && std::abs(ToPart(item.pixels[0]).y - 5) < 0.1)
        item.attributes.GetColorRGBA(r, g, b, a);
    return r << 16 | g << 8 | b;
  };
  EXPECT_EQ(getCombColour(), 0x123456u);
  EXPECT_TRUE(GetDiagram()->UserFeatureColors());
  EXPECT_EQ(getCombColour(), 0x102030u);

  Ear ear;
  ear.AddCallback(analysis, VEXKyCurvatureAnalysis::REFRESH_VISU_REQUESTED(), &Ear::Hear);
  ear.AddCallback(analysis, VEXKyCurvatureAnalysis::ANALYSIS_CLOSE_DIAGRAM(), &Ear::Hear);
  EXPECT_TRUE(GetDiagram()->UserClose());
  EXPECT_EQ(GetDiagram(), nullptr);
  EXPECT_FALSE(analysis->GetParameters()->GetFlag(Flag::DiagramShown));
  // The request to redraw comes first and the news of the closing last.
  ASSERT_GT(ear.heard.size(), 1u);
  EXPECT_EQ(ear.heard.back(), VEXKyCurvatureAnalysis::ANALYSIS_CLOSE_DIAGRAM());
  EXPECT_NE(ear.heard.front(), VEXKyCurvatureAnalysis::ANALYSIS_CLOSE_DIAGRAM());
}

TEST_F(CurvatureAnalysisTest, TheCompassShowsCurvesInItsPlaneAlsoInAPartShownMoved) {
  hand.Place(VEXMathTransformation(VEXMathLine(VEXMathPoint(), VEXMathDirection(0, 1, 0)), 90));
  // Projected on the part's ground, the circle has half axes of 10 and 10 * 0.6 = 6, and such an
  // ellipse is curved by at most 10 / 6² = 0.277. In its own plane the circle would give 0.1.
  Take(hand.Add(hand.Factory()->CreateCircle(VEXMathPlane({}, VEXMathI, VEXMathDirection(0, 0.6, 0.8)), 10)));
  VEXKyCurvatureParameters wanted(Flag::Curvature | Flag::Teeth | Flag::InViews | Flag::InCompassPlane |
                                      Flag::FollowsCompass | Flag::MaximumValues,
                                  101, 1, VEXMathPlane());
  analysis = new VEXKyCurvatureAnalysis(&wanted, 1, 0, 0, 0, hand.Editor(), 0);
  analysis->SetVisibility(1, 1);
  AddEdges();
  Ear ear;
  ear.AddCallback(analysis, VEXKyCurvatureAnalysis::COMPASS_MODIFICATION(), &Ear::Hear);
  // The part's ground stands upright in the scene: seen along the scene's X, the circle is an ellipse of 10 by 6.
  hand.Editor()->Get3DCompass()->SetPosition(VEXMathAxis(VEXMathPoint(), VEXMathJ, VEXMathK, VEXMathI));
  EXPECT_EQ(ear.heard.size(), 1u);
  const std::vector<std::string> texts = SeenTexts();
  ASSERT_FALSE(texts.empty());
  EXPECT_EQ(texts.front().substr(0, 8), "Max=0.27"); // 10 / 36
}

TEST_F(CurvatureAnalysisTest, PlanarCurvesAreSeenInTheirPlanes) {
  Draw({{0, 0, 0}, {10, 4, 0}, {20, 0, 0}});
  Draw({{0, 9, 0}, {10, 9, 4}, {20, 9, 0}});
  Draw({{0, 0, 0}, {10, 9, 0}, {20, 0, 5}, {30, -9, 9}});
  Analyse(WithDiagram | Flag::InOwnPlanes, 11);
  ASSERT_TRUE(GetDiagram());
  for (int curve = 1; curve <= 3; ++curve)
    EXPECT_EQ(GetDiagram()->GetData(curve)->IsPlanar(), curve < 3);
  const float* upright = GetDiagram()->GetData(2)->GetPoints(); // as curved as the first, not straight from above
  // Index 5 is the middle of 11 points, where the curvature is 4 * 4 / 20² = 0.04; the sign is
  // left open.
  EXPECT_NEAR(std::abs(upright[2 * 5 + 1]), 0.04, 1e-6);
}

TEST_F(CurvatureAnalysisTest, AGentleCurveKeepsItsBendWhenPlanarCurvesAreLookedFor) {
  Draw({{0, 0, 0}, {0.2, 0.0015, 0}, {0.4, 0, 0}}); // within the tolerance of a line, which lies in many planes
  Draw({{0, 9, 0}, {10, 13, 0}, {20, 9, 0}});
  Analyse(WithDiagram | Flag::InOwnPlanes, 11);
  ASSERT_TRUE(GetDiagram());
  EXPECT_TRUE(GetDiagram()->GetData(1)->IsPlanar());
  // The middle is curved by 4 * 0.0015 / 0.4² = 0.0375; taken for a straight line, the curve would
  // give 0.
  EXPECT_NEAR(std::abs(GetValues(1).at(5)), 0.0375, 1e-4);
  EXPECT_NEAR(std::abs(GetValues(2).at(5)), 0.04, 1e-4);
}

TEST_F(CurvatureAnalysisTest, AStraightLineHasNoRadiusWhateverItsSlant) {
  // Rounding can leave a slanted line a tiny curvature, whose reciprocal would be a huge but
  // finite radius, so many directions are tried.
  for (int i = 0; i < 60; ++i)
    Draw({{0, 0, 0}, {20 * std::cos(0.1 * i), 20 * std::sin(0.1 * i), 3}});
  Analyse((WithDiagram & ~Flag::Curvature) | Flag::Radius | Flag::AutomaticAmplitude | Flag::MaximumValues, 21);
  ASSERT_TRUE(GetDiagram());
  EXPECT_TRUE(SeenTeeth().empty());
  for (const std::string& text : SeenTexts())
    EXPECT_EQ(text, "Infinite");
  for (int curve = 1; curve <= 60; ++curve)
    for (const float radius : GetValues(curve))
      EXPECT_FALSE(std::isfinite(radius)) << curve;
}

TEST_F(CurvatureAnalysisTest, BadCurvesCostNothingButThemselves) {
  Draw({{0, 0, 0}, {10, 4, 0}, {20, 0, 0}});
  edges.Append(nullptr);
  edges.Append(edges[1]); // once more
  Analyse(WithDiagram | Flag::AutomaticAmplitude, 11);
  EXPECT_NEAR(GetLongest(), 15, 0.05);

  // Three equal poles make a curve of no length. It is followed by a null and by a curve already
  // analysed through its edge, and there is one plane for the three.
  const VEXMathPoint point(5, 5, 0), poles[] = {point, point, point};
  VEXListPtrVEXCurve curves;
  curves.Append(hand.Factory()->CreateNurbsCurve(VEXKnotVector(2), 0, {3, poles}, nullptr)); // without length
  curves.Append(nullptr);
  curves.Append(GetFirstCurve(edges[1]));
  VEXListPtrVEXEdge none;
  VEXListPtrVEXMathPlane planes;
  VEXMathPlane plane;
  planes.Append(&plane);
  analysis->AddCurves(&curves, &none, &planes);
  analysis->RefreshAnalysis(-1);
  EXPECT_NEAR(GetLongest(), 15, 0.05);
  EXPECT_EQ(analysis->TestCurve(curves[3]), 1);
  // 7 and 9 are beyond the six entries given so far. These calls and the null curve must leave the
  // comb checked below as it was.
  analysis->ReplaceCurve(7, edges[1]);
  analysis->ReplaceCurve(1, static_cast<VEXCurve*>(nullptr));
  analysis->CreatePointAnalysis(9, 0.5, 3, 1);
  analysis->RefreshAnalysis(5);

  hand.Document()->GetGeoFactory()->Remove(bodies[1], 1); // the shape goes, the analysis goes on
  analysis->RefreshAnalysis(-1);
  EXPECT_NEAR(GetLongest(), 15, 0.05);
  hand.CloseEditor();
  analysis->RefreshAnalysis(-1);
  analysis->SetVisibility(1, 1);
}

TEST_F(CurvatureAnalysisTest, OthersReachItThroughItsInterface) {
  const auto made = VEXBaseUnknown_var::Take(VEXCreateExternalObject("VorlineResources", "VEXKyCurvatureAnalysis"));
  const VEXIKyCurvatureAnalysis_var face(made);
  ASSERT_TRUE(face);
  EXPECT_EQ(face->GetParameters()->GetDensity(), 100);
  int item = 0, element = 0;
  face->GetItemSelected(item, element);
  EXPECT_EQ(item + element, -2);
  VEXUnicodeString text("More");
  EXPECT_EQ(face->AddContextualMenuText(text), -1);
  face->RequestDelayedDestruction();
}

TEST_F(CurvatureAnalysisTest, WhatIsChosenBeforeAnythingIsAnalysedCounts) {
  analysis = new VEXKyCurvatureAnalysis(nullptr, 1, 0, 1, 1, hand.Editor(), 1);
  Ear ear;
  ear.AddCallback(analysis, VEXKyCurvatureAnalysis::ANALYSIS_UPDATE(), &Ear::Hear);
  analysis->SetVisibility(1, 1);
  hand.Select("TypeSelector", 1);
  // No update is announced while there are no curves, yet the choice is kept, applied to the edges
  // added later and written to the settings.
  EXPECT_TRUE(ear.heard.empty());
  Draw({{0, 0, 0}, {10, 4, 0}, {20, 0, 0}});
  AddEdges();
  EXPECT_EQ(analysis->GetParameters()->GetFlags() & (Flag::Curvature | Flag::Radius), Flag::Radius);
  int flags = 0;
  VEXSettingRepository::GetRepository("VEXKyCrvAnalysis")->ReadSetting("FlagsAnalysis", &flags);
  EXPECT_EQ(static_cast<unsigned>(flags) & (Flag::Curvature | Flag::Radius), Flag::Radius);
}

TEST_F(CurvatureAnalysisTest, TheFirstLimitsOfTheQuickModeAgreeAtEveryScale) {
  for (const double scale : {1., 1000.}) {
    hand.Factory()->SetScaleFactor(scale);
    analysis = new VEXKyCurvatureAnalysis;
    double radius = 0, curvature = 0;
    analysis->GetParameters()->GetMaxRadiusValue(radius);
    analysis->GetParameters()->GetMinCurvatureValue(curvature);
    // A radius and its curvature are reciprocal, so limits that describe the same bend multiply to
    // 1 in whatever unit the model has.
    EXPECT_NEAR(radius * curvature, 1, 1e-9) << scale;
    std::exchange(analysis, nullptr)->RequestDelayedDestruction();
  }
}

TEST_F(CurvatureAnalysisTest, ItsPanelChangesWhatIsSeenAndTellsTheOwner) {
  Draw({{-30, 0, 0}, {-20, 4, 0}, {-10, 0, 0}});
  VEXKyCurvatureParameters wanted(Flag::Curvature | Flag::Teeth | Flag::InViews, 11, 100, VEXMathPlane());
  analysis = new VEXKyCurvatureAnalysis(&wanted, 1, 0, 1, 1, hand.Editor(), 1);
  VEXWitness owner;
  analysis->SetFather(&owner);
  AddEdges();
  Ear ear;
  for (const char* event : {VEXKyCurvatureAnalysis::ANALYSIS_UPDATE(), VEXKyCurvatureAnalysis::ANALYSIS_OK(),
                            VEXKyCurvatureAnalysis::ANALYSIS_CANCEL()})
    ear.AddCallback(analysis, event, &Ear::Hear);
  analysis->SetVisibility(1, 1);
  // The pole height of 4 gives a curvature of 0.04, which the amplitude of 100 turns into 4.
  EXPECT_NEAR(GetLongest(), 4, 0.033);
  hand.Select("TypeSelector", 1);
  EXPECT_GT(GetLongest(), 20);
  hand.Push("ButtonPannel");
  EXPECT_TRUE(GetDiagram());
  hand.Push("ButtonPannel");
  EXPECT_FALSE(GetDiagram());
  // Drops what the owner heard before, so that the next count covers the OK alone.
  owner.Heard();
  hand.OK("Curvature_Analysis_Dialog");
  EXPECT_EQ(owner.Heard().size(), 1u);
  const std::string update = VEXKyCurvatureAnalysis::ANALYSIS_UPDATE();
  // The three updates come from choosing the type, opening the diagram and closing it.
  EXPECT_EQ(ear.heard, (std::vector<std::string>{update, update, update, VEXKyCurvatureAnalysis::ANALYSIS_OK()}));
  // The owner is a local and ends before the analysis, which must not notify it after that.
  analysis->SetFather(nullptr);
}
