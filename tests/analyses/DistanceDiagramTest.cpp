#include <gtest/gtest.h>

#include <cstdlib>

#include "VEXDriver.h"
#include "VEXIDescendants.h"
#include "VEXIVisProperties.h"
#include "VEXKyCombManager.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyDynDist2DDiagram.h"
#include "VEXKyDynDistanceDiagram2D.h"
#include "VEXMathBox.h"
#include "VEXMathConstant.h"
#include "VEXWitness.h"

namespace {

constexpr unsigned DiagramOption = 0x400;

template <class Diagram> Diagram* FindIn(const VEXCommand* owner) {
  for (VEXCommand* child : owner->GetCommandList())
    if (auto* diagram = dynamic_cast<Diagram*>(child); diagram && !diagram->IsEnding())
      return diagram;
  return nullptr;
}

class SideDistance : public VEXClass<SideDistance, VEXIKyDynDistance> {
public:
  explicit SideDistance(VEXFrmEditor* editor) : comb(new VEXKyCombManager(1, 1, editor)) {
    comb->SetState(VEXKyCombShown | VEXKyCombGlobalColour | VEXKyCombTeeth, 1, 0);
  }
  ~SideDistance() override { comb->RequestDelayedDestruction(); }
  HRESULT RefreshDistance(const VEXISpecObject_var&) override { return S_OK; }
  HRESULT GetCombManager(VEXKyCombManager*& manager, int) override { return manager = comb, S_OK; }
  VEXListValVEXISpecObject_var* GetSpecSourceElements() override { return &measured; }
  HRESULT GetOptions(int&, int&, unsigned& given, double&, double&, int&, int&) override {
    return given = options, S_OK;
  }
  HRESULT SetOptions(unsigned taken, double) override { return options = taken, S_OK; }

  VEXKyCombManager* comb;
  VEXListValVEXISpecObject_var measured;
  unsigned options = 0xC00;
};

class DistanceDiagram : public testing::Test {
protected:
  /// Measures a distance at each place, to the side.
  void Measure(VEXKyDynDist2DDiagram& diagram, const std::vector<VEXMathPoint>& places,
               const std::vector<double>& distances) {
    analysis->comb->ResetDatas(static_cast<int>(places.size()));
    VEXMathSetOfPointsND *feet, *tips;
    VEXMathSetOfLongs* signs;
    analysis->comb->GetData(feet, tips, signs);
    VEXMathBox box;
    for (const VEXMathPoint& place : places) {
      feet->AddPoint(place);
      tips->AddPoint(place + VEXMathVector(0, 0, 1));
      box.Add(place);
    }
    analysis->comb->Set(feet, tips, box, 0, 1, static_cast<const unsigned*>(nullptr), 1);
    diagram.CleanAllLayers();
    diagram.AddData(feet, distances.data());
    diagram.RefreshDiagram();
  }
  VEXCldVectors_var MakeVectors(const std::vector<VEXMathPoint>& bases) {
    auto vectors = VEXCldVectors_var::Take(new VEXCldVectors);
    for (const VEXMathPoint& base : bases) {
      const VEXMathPointf from(base), to(base + VEXMathVector(0, 0, 4));
      vectors->Append(&from.x, &to.x, vectors->GetNumberOfVectors() % 2 + 1);
    }
    return vectors;
  }
  static std::vector<float> PointsOf(const VEXKy2DDiagram* diagram) {
    const float* points = diagram->GetData(1)->GetPoints();
    return {points, points + 2 * diagram->GetData(1)->GetNumberOfPoints()};
  }

  VEXDriver hand;
  VEXWitness owner;
  VEXVar<SideDistance> analysis = VEXVar<SideDistance>::Take(new SideDistance(hand.Editor()));
  VEXIKyDynDistance_var distance = analysis;
};

} // namespace

TEST_F(DistanceDiagram, ShowsDistancesOverTheWayAlongTheSamples) {
  analysis->measured.Append(hand.AddCurve({{0, 0, 0}, {20, 0, 0}}));
  VEXVisPropertiesValues red;
  red.SetColor(255, 0, 0);
  VEXIVisProperties_var(analysis->measured[1])
      ->SetPropertiesAtt(red, VEXIVisProperties::Colour, VEXIVisProperties::Lines);
  auto* diagram = new VEXKyDynDist2DDiagram(&owner, distance);
  const std::vector<VEXMathPoint> corners = {{0, 0, 0}, {3, 4, 0}, {3, 4, 12}, {3, 4, 13}};
  const double none = -VEXMathInfinite;
  const struct {
    std::vector<double> distances;
    std::vector<float> points;
  } cases[] = {{{1, 2, -3, 4}, {0, 1, 5, 2, 17, -3, 18, 4}},
               {{1, none, 3, 4}, {0, 1, 17, 3, 18, 4}},
               {{none, 2, 0.0005, VEXMathInfinite}, {0, 2, 12, 0, 13, 0}}};
  for (const auto& c : cases) {
    Measure(*diagram, corners, c.distances);
    EXPECT_EQ(PointsOf(FindIn<VEXKy2DDiagram>(diagram)), c.points);
  }
  Measure(*diagram, corners, {none, none, VEXMathInfinite, none});
  const VEXKy2DDiagram* shown = FindIn<VEXKy2DDiagram>(diagram);
  EXPECT_EQ(shown->GetNbCurves(), 1);
  EXPECT_TRUE(PointsOf(shown).empty());
  EXPECT_EQ(shown->GetData(1)->GetFeatureColor() >> 8, 0xFF0000u);
}

TEST_F(DistanceDiagram, WorksTheCombOfItsAnalysis) {
  auto* diagram = new VEXKyDynDist2DDiagram(&owner, distance);
  Measure(*diagram, {{0, 0, 0}, {10, 0, 0}, {20, 0, 0}}, {1, 2, 3});
  VEXKy2DDiagram* shown = FindIn<VEXKy2DDiagram>(diagram);
  shown->UserMoveCursor(9);
  EXPECT_EQ(analysis->comb->GetCurrentAnalysedIndice(), 1);
  const VEXIDescendants_var part(hand.Document()->GetPart());
  const int before = part->GetNumberOfChildren();
  shown->UserDrop(14, 1); // between two samples
  shown->UserDrop(19, 1);
  ASSERT_EQ(part->GetNumberOfChildren(), before + 1);
  shown->UserClose();
  EXPECT_EQ(analysis->options, 0xC00 & ~DiagramOption);
  EXPECT_EQ(diagram->GetShowMode(), 0);
  diagram->SetShowMode(1);
  shown->UserMoveCursor(19);
  EXPECT_EQ(analysis->comb->GetCurrentAnalysedIndice(), 2);
}

TEST_F(DistanceDiagram, OfTheOlderKindExistsWhileItIsShown) {
  setenv("VEXKyOld2DDiagram", "1", 1);
  auto* diagram = new VEXKyDynDist2DDiagram(&owner, distance);
  unsetenv("VEXKyOld2DDiagram");
  for (int again = 0; again < 2; ++again) {
    EXPECT_EQ(diagram->GetShowMode(), 0);
    diagram->SetShowMode(1);
    EXPECT_EQ(diagram->GetShowMode(), 1);
    Measure(*diagram, {{0, 0, 0}, {10, 0, 0}, {20, 0, 0}}, {1, 2, 3});
    auto* shown = FindIn<VEXKyDlgCurveDiagram>(diagram);
    ASSERT_TRUE(shown);
    VEXKyDlgCurveDiagram::VEXKyXMoved moved(9.f + 10 * again, 1);
    shown->SendNotification(diagram, &moved);
    EXPECT_EQ(analysis->comb->GetCurrentAnalysedIndice(), 1 + again);
    hand.Close();
    EXPECT_EQ(analysis->options, 0xC00 & ~DiagramOption);
  }
}

TEST_F(DistanceDiagram, PutsItsCursorAsFarAsTheCurveIsLongFromTheFirstSample) {
  const VEXISpecObject_var line = hand.AddCurve({{0, 0, 0}, {100, 0, 0}});
  const VEXISpecObject_var circle =
      hand.Add(hand.Factory()->CreateCircle(VEXMathPlane(VEXMathO, VEXMathI, VEXMathJ), 10));
  const auto onCircle = [](std::initializer_list<double> degrees) {
    std::vector<VEXMathPoint> points;
    for (const double angle : degrees)
      points.emplace_back(10 * std::cos(angle * VEXDegreeToRadian), 10 * std::sin(angle * VEXDegreeToRadian), 0);
    return points;
  };
  const double degree = 10 * VEXDegreeToRadian;
  const struct {
    VEXISpecObject_var curve;
    std::vector<VEXMathPoint> places;
    std::vector<double> ways;
  } cases[] = {
      {line, {{20, 0, 0}, {50, 0, 0}, {70, 0, 0}}, {0, 30, 50}},
      {line, {{70, 0, 0}, {50, 0, 0}, {20, 0, 0}}, {0, 20, 50}},                           // against the curve
      {circle, onCircle({300, 340, 20, 90}), {0, 40 * degree, 80 * degree, 150 * degree}}, // over its seam
      {circle, onCircle({20, 340, 300}), {0, 40 * degree, 80 * degree}},
      {circle, onCircle({0, 90, 180, 270, 360}), {0, 90 * degree, 180 * degree, 270 * degree, 360 * degree}},
  };
  for (const auto& c : cases) {
    VEXListValVEXISpecObject_var measured;
    measured.Append(c.curve);
    auto* ofVectors = new VEXKyDynDistanceDiagram2D(&owner);
    ofVectors->SetSpecSourceElements(measured);
    ofVectors->AddData(MakeVectors(c.places));
    ofVectors->RefreshDiagram();
    analysis->measured = measured;
    auto* ofAnalysis = new VEXKyDynDist2DDiagram(&owner, distance);
    Measure(*ofAnalysis, c.places, std::vector<double>(c.places.size(), 1));
    for (std::size_t i = 0; i < c.places.size(); ++i) {
      ofVectors->SetCursorPosition(static_cast<int>(i) + 1);
      ofAnalysis->SetCursorPosition(static_cast<int>(i));
      for (const int none : {-1, 0, 99})
        ofVectors->SetCursorPosition(none);
      EXPECT_NEAR(FindIn<VEXKy2DDiagram>(ofVectors)->GetXPositionCursor2D(), c.ways[i], 1e-3);
      EXPECT_NEAR(FindIn<VEXKy2DDiagram>(ofAnalysis)->GetXPositionCursor2D(), c.ways[i], 1e-3);
    }
    ofVectors->CleanDependencies();
    ofVectors->RequestDelayedDestruction();
    ofAnalysis->RequestDelayedDestruction();
  }
}

TEST_F(DistanceDiagram, OfVectorsTellsItsFatherTheNumberAtTheCursor) {
  auto* diagram = new VEXKyDynDistanceDiagram2D(&owner);
  std::string heard;
  owner.Then([&](VEXCommand*, VEXNotification* event) {
    if (event == diagram->GetExitNotification())
      heard += "closed ";
    else if (auto* moved = dynamic_cast<VEXKy2DDiagramRunningPointNotification*>(event))
      heard += std::to_string(moved->GetIndexValue()) + " ";
  });
  diagram->AddData(MakeVectors({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}));
  diagram->RefreshDiagram();
  VEXKy2DDiagram* shown = FindIn<VEXKy2DDiagram>(diagram);
  EXPECT_EQ(PointsOf(shown), (std::vector<float>{0, 4, 1, -4, 2, 4}));
  for (const float x : {0.f, 0.3f, 0.5f, 1.9f, 2.f, 2.1f})
    shown->UserMoveCursor(x);
  shown->UserClose();
  EXPECT_EQ(heard, "1 1 -1 3 3 -1 closed ");
  diagram->SetShowMode(1);
  diagram->CleanAllLayers();
  diagram->AddData(MakeVectors({{5, 0, 0}}));
  heard.clear();
  for (const float x : {0.f, 0.1f})
    shown->UserMoveCursor(x);
  EXPECT_EQ(heard, "1 -1 ");
  diagram->CleanDependencies();
  EXPECT_EQ(diagram->GetShowMode(), 0);
}
