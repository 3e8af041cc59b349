/*
 * Checks a controller that keeps two knots on each of two borders, with tension and curvature
 * handles between them. The scene builds the borders, hands them to the controller and records
 * each modification as kind, border and knot. Tests drag or click in the view, then read knots
 * back as points on the border curves or ask for tension and angle mode. Borders that are
 * replaced, shortened, removed or unsuitable are part of it. A test that wants another border must
 * put it in place before showing the controller.
 */
#include "PointHand.h"
#include "VEXKyKnotController.h"
#include "VEXKyTopologyServices.h"

using testing::ElementsAre;

namespace {

using Knots = VEXKyKnotController;

/// Two borders of flat faces, 100 mm long and side by side: y = 0 and y = 40. On them x and the parameter run together.
struct KnotsHand : PointHand {
  explicit KnotsHand(const VEXMathTransformation& placement = {}) : PointHand(placement) {
    hand.Look(placement * -VEXMathK, placement * VEXMathJ);
    hand.Scale(0.25);
    hand.Centre({50, 20, 0});
    for (int i = 0; i < 2; ++i)
      borders[i] = AddBorder(40 * i, 0, 1);
    knots = new Knots(&ear, hand.Factory());
    AddAnalyse();
  }
  /// The line v = 1/2 of a sheet between two ratios.
  VEXBody* AddBorder(double y, double from, double to) {
    VEXMathGridOfPoints poles(2, 2);
    for (int k = 0; k < 4; ++k)
      poles.SetPoint(k / 2, k % 2, VEXMathPoint(k / 2 * 100, y + (k % 2 ? 10 : -10), 0));
    VEXGeoFactory* factory = hand.Factory();
    VEXSurface* sheet = factory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr);
    VEXPLine* line = factory->CreatePLine(sheet, sheet->CreateParam(from, 0.5), sheet->CreateParam(to, 0.5));
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(factory, line, edge);
  }
  void AddAnalyse() {
    // Modifications are recognised by comparing with the one notification object the controller
    // hands out, and only when the controller itself sent them.
    ear.Then([this](VEXCommand* from, VEXNotification* told) {
      if (from != knots || told != Knots::GetModifyNotification())
        return;
      int selection[2];
      knots->GetSelection(selection);
      changes.push_back({static_cast<int>(knots->GetCurrentModifiedManip()), selection[0], selection[1]});
    });
  }
  // The first display has to come before the borders, because UpdateSupport refuses them until
  // there are knots. The wanted kinds are shown once both borders are known. As the tests use it,
  // status 1 gives one tension per border at its middle and status 2 one at each knot.
  void Show(unsigned kinds, int status) {
    knots->DisplayManip(1);
    knots->SetManipStatus(kinds, status);
    for (int i = 0; i < 2; ++i)
      ASSERT_EQ(knots->UpdateSupport(i, borders[i], 0), 0);
    knots->DisplayManip(kinds);
    const int levels[] = {16, 16};
    knots->ShowTensor(levels);
  }
  // Turns a knot's parameter into a point on the border held by the scene. That has to be the
  // border the controller was last given, or the parameter belongs to another curve. Border and
  // knot count from 0, domain and cell from 1.
  VEXMathPoint At(int support, int knot) {
    VEXCrvParam param;
    EXPECT_EQ(knots->GetPosition(support, knot, param), 1);
    VEXWire* wire = dynamic_cast<VEXWire*>(borders[support]->GetDomain(1));
    return GetFirstCurve(static_cast<VEXEdge*>(wire->GetCell(1)))->EvalPoint(param);
  }
  std::vector<std::vector<int>> Changes() { return std::exchange(changes, {}); }

  VEXBody* borders[2];
  VEXKyKnotController* knots;
  std::vector<std::vector<int>> changes; // what, on which border, at which knot
};

} // namespace

TEST(KnotsTest, KnotsSlideAlongTheirBorderAndStayApart) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    KnotsHand scene(placement);
    scene.Show(Knots::Knot, 0);
    ExpectAt(scene.At(1, 0), {0, 40, 0});
    ExpectAt(scene.At(1, 1), {100, 40, 0});
    // The 5 mm across the border are dropped, so the knot lands on (70, 40). The record reads kind
    // 2, border 1, knot 1.
    scene.hand.Drag({100, 40, 0}, {70, 45, 0}, VEXNoKey, 1);
    ExpectAt(scene.At(1, 1), {70, 40, 0}, 0.02);
    EXPECT_THAT(scene.Changes(), ElementsAre(ElementsAre(2, 1, 1)));
    // Knot 0 is at 0, so knot 1 is not let onto it and stays at 70; the modification is told all
    // the same.
    scene.hand.Drag({70, 40, 0}, {0, 40, 0}, VEXNoKey, 1);
    ExpectAt(scene.At(1, 1), {70, 40, 0}, 0.02);
    EXPECT_THAT(scene.Changes(), ElementsAre(ElementsAre(2, 1, 1)));
    // Giving the same border again keeps the knot at 70, where the next drag takes it.
    scene.knots->UpdateSupport(1, scene.borders[1], 2);
    scene.hand.Drag({70, 40, 0}, {80, 40, 0}, VEXNoKey, 1);
    ExpectAt(scene.At(1, 1), {80, 40, 0}, 0.02);
  }
}

TEST(KnotsTest, OneTensionInTheMiddleIsDraggedAcrossTheBorder) {
  KnotsHand scene;
  scene.Show(Knots::Tension | Knots::Curvature, 1);
  // The handle starts at y = 20 with tension 1. Below, the value falls evenly to 0.2 at y = 0, so
  // y = 10 gives 0.6; above, it rises to 5 at y = 40, so y = 30 gives 3. The targets -5 and 50 lie
  // outside and stop at these ends.
  const struct {
    VEXMathPoint to;
    double tension;
  } cases[] = {{{53.5, 30, 0}, 3}, {{53.5, -5, 0}, 0.2}, {{53.5, 10, 0}, 0.6}, {{53.5, 50, 0}, 5}};
  VEXMathPoint at(53.5, 20, 0);
  double value = 0;
  int mode = 0;
  EXPECT_EQ(scene.knots->GetTension(0, 0, Knots::Tension, value), 1);
  EXPECT_NEAR(value, 1, 1e-9);
  for (const auto& c : cases) {
    scene.hand.Drag(at, c.to, VEXNoKey, 1);
    EXPECT_THAT(scene.Changes(), ElementsAre(ElementsAre(8, 0, 0)));
    scene.knots->HideManip(Knots::Tension);
    // While it is hidden the tension cannot be read, and the result is 0.
    EXPECT_EQ(scene.knots->GetTension(0, 0, Knots::Tension, value), 0);
    scene.knots->DisplayManip(Knots::Tension | Knots::Curvature); // it comes back as it was
    const int tensions[] = {2, 2};
    scene.knots->ShowTensor(tensions);
    EXPECT_EQ(scene.knots->GetTension(0, 0, Knots::Tension, value), 1);
    EXPECT_NEAR(value, c.tension, 0.02);
    at = c.to;
    // The handle stopped at the end of its range, so the next drag has to begin there and not
    // where the hand let go.
    at.y = std::clamp(at.y, 0.0, 40.0);
  }
  // Curvature on the other border is still at 0 after all the tension drags.
  EXPECT_EQ(scene.knots->GetTension(1, 0, Knots::Curvature, value), 1);
  EXPECT_EQ(value, 0);
  EXPECT_EQ(scene.knots->GetAngle(0, 0, mode), 0);
}

TEST(KnotsTest, TensionsOfEachKnotHaveNamedAnglesAndTurnTogether) {
  KnotsHand scene;
  scene.Show(Knots::Tension, 2);
  int mode = 0;
  EXPECT_EQ(scene.knots->GetAngle(0, 0, mode), 1);
  EXPECT_EQ(mode, 1);
  // A click on the name moves the angle mode on from 1 to 2 and is told as kind 32.
  scene.hand.Click({0, 43.5, 0}); // its name
  EXPECT_THAT(scene.Changes(), ElementsAre(ElementsAre(32, 0, 0)));
  scene.knots->GetAngle(0, 0, mode);
  EXPECT_EQ(mode, 2);

  // The tension of knot 0 stands 3.5 mm beside the knot, just as the one at the middle stands at
  // 53.5.
  scene.hand.RightClick({3.5, 20, 0});
  scene.hand.Choose("CursorInvertContext");
  EXPECT_THAT(scene.Changes(), ElementsAre(ElementsAre(4, 0, 0)));
  // The first pass looks at the directions straight after the inversion, the second after the
  // tensions were displayed again, which must not undo it.
  for (const bool isPlacedAnew : {false, true}) {
    if (isPlacedAnew)
      scene.knots->DisplayManip(Knots::Tension);
    for (const VEXCommand* child : scene.knots->GetCommandList())
      if (const auto* tension = dynamic_cast<const VEXKyTangencyManip*>(child)) {
        int place[2];
        VEXMathDirection start;
        tension->GetIdPosition(place);
        tension->GetStartDir(start);
        EXPECT_NEAR(start.y, place[0] ? 1 : -1, 1e-9) << place[0] << place[1];
      }
  }
}

TEST(KnotsTest, OneTensionForEachBorderTurnsBothAndTheyStayTurned) {
  KnotsHand scene;
  scene.Show(Knots::Tension, 1);
  const auto getStarts = [&scene] {
    std::vector<double> starts;
    for (const VEXCommand* child : scene.knots->GetCommandList())
      if (const auto* tension = dynamic_cast<const VEXKyTangencyManip*>(child)) {
        VEXMathDirection start;
        tension->GetStartDir(start);
        starts.push_back(start.y);
      }
    return starts;
  };
  const std::vector<double> before = getStarts();
  // Only the tension of border 0 is clicked, but both must turn.
  scene.hand.RightClick({53.5, 20, 0});
  scene.hand.Choose("CursorInvertContext");
  const std::vector<double> turned = getStarts();
  scene.knots->DisplayManip(Knots::Tension);
  EXPECT_EQ(getStarts(), turned);
  // The size is asserted before the loop because that reads two entries.
  ASSERT_EQ(before.size(), 2u);
  for (int i = 0; i < 2; ++i)
    EXPECT_NEAR(turned[i], -before[i], 1e-9);
}

TEST(KnotsTest, KnotsAreBroughtBesideTheOtherBorder) {
  KnotsHand scene;
  scene.borders[1] = scene.AddBorder(40, 0.7, 0.2);
  scene.Show(Knots::Knot, 0);
  const auto ends = [&scene](int support) {
    std::vector<double> x{scene.At(support, 0).x, scene.At(support, 1).x};
    // The second border runs backwards, so its knots come in falling x and are sorted before they
    // are compared.
    std::sort(x.begin(), x.end());
    return x;
  };
  // Brings the knots of the long border to 20 and 70, where the short one ends. With 0 they go
  // back to 0 and 100.
  scene.knots->ProjectLimits(1);
  EXPECT_THAT(ends(0), ElementsAre(testing::DoubleNear(20, 1e-3), testing::DoubleNear(70, 1e-3)));
  EXPECT_THAT(ends(1), ElementsAre(testing::DoubleNear(20, 1e-3), testing::DoubleNear(70, 1e-3)));
  scene.knots->ProjectLimits(0);
  EXPECT_THAT(ends(0), ElementsAre(testing::DoubleNear(0, 1e-3), testing::DoubleNear(100, 1e-3)));
}

TEST(KnotsTest, KnotsDraggedElsewhereAreBroughtBesideTheOtherBorderToo) {
  const struct {
    double from, to; // where the knots at 0 and 100 are dragged
    // In the first case 90 is cut to 70 and 10 to 20, each knot for itself, so they stay crossed.
    // In the second both 80 and 100 lie beyond 70 and would meet there, so they keep their places.
    double first, second;
  } cases[] = {{90, 10, 70, 20}, {80, 100, 80, 100}}; // past each other; beyond the other border
  for (const auto& c : cases) {
    KnotsHand scene;
    scene.borders[1] = scene.AddBorder(40, 0.2, 0.7);
    scene.Show(Knots::Knot, 0);
    scene.hand.Drag({0, 0, 0}, {c.from, 0, 0}, VEXNoKey, 1);
    if (c.to != 100)
      scene.hand.Drag({100, 0, 0}, {c.to, 0, 0}, VEXNoKey, 1);
    scene.knots->ProjectLimits(1);
    EXPECT_NEAR(scene.At(0, 0).x, c.first, 0.02);
    EXPECT_NEAR(scene.At(0, 1).x, c.second, 0.02);
  }
}

TEST(KnotsTest, WhatIsNoBorderChangesNothing) {
  KnotsHand scene;
  VEXCrvParam param;
  EXPECT_EQ(scene.knots->UpdateSupport(0, scene.borders[0], 0), 1) << "before there are knots";
  EXPECT_EQ(scene.knots->GetPosition(0, 0, param), 0);
  scene.Show(Knots::Knot, 0);
  VEXFace* face = nullptr;
  VEXBody* sheet = CreateFaceFromSurface(scene.hand.Factory(), scene.hand.Factory()->CreatePlane(VEXMathPlane()), face);
  const struct {
    // Refused are a null body, a sheet, which is a face and not a border, and border numbers on
    // either side of 0 and 1.
    int support;
    VEXBody* body;
  } cases[] = {{0, nullptr}, {0, sheet}, {-1, scene.borders[0]}, {2, scene.borders[0]}};
  for (const auto& c : cases)
    EXPECT_EQ(scene.knots->UpdateSupport(c.support, c.body, 0), 1);
  ExpectAt(scene.At(0, 1), {100, 0, 0});
  // Knot and border numbers past the last give 0, and a relative position there is null.
  EXPECT_EQ(scene.knots->GetPosition(0, 2, param), 0);
  EXPECT_EQ(scene.knots->GetPosition(2, 0, param), 0);
  EXPECT_EQ(scene.knots->GetRelativePosition(2, 0.5), nullptr);
  ExpectAt(*scene.knots->GetRelativePosition(0, 0.25), {25, 0, 0});
}

TEST(KnotsTest, KnotsStayOnABorderThatBecameShorter) {
  KnotsHand scene;
  scene.Show(Knots::Knot | Knots::Tension, 2);
  scene.borders[0] = scene.AddBorder(0, 0, 0.5);
  ASSERT_EQ(scene.knots->UpdateSupport(0, scene.borders[0], 0), 0);
  EXPECT_LE(scene.At(0, 1).x, 50.01);
  scene.hand.Drag(scene.At(0, 0), {40, 0, 0}, VEXNoKey, 1);
  // The knots were at 40 and at most 50, and the border now ends at 30. Both have to move back
  // onto it and still keep more than 1 mm between them.
  scene.borders[0] = scene.AddBorder(0, 0, 0.3); // ends before both
  ASSERT_EQ(scene.knots->UpdateSupport(0, scene.borders[0], 0), 0);
  EXPECT_GT(scene.At(0, 1).x - scene.At(0, 0).x, 1);
  // From here on nothing is compared: the steps just run with the border gone from the factory.
  // The scene's own pointer to it must not be used any more.
  scene.hand.Factory()->Remove(scene.borders[0]);
  scene.knots->DisplayManip(Knots::Knot | Knots::Tension);
  scene.knots->RequestDelayedDestruction();
  scene.hand.Move({0, 0, 0});
}
