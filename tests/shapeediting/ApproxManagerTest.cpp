#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <gmock/gmock.h>
#include <gp_Cone.hxx>
#include <gp_Cylinder.hxx>
#include <gp_Elips.hxx>
#include <gp_Sphere.hxx>
#include <gp_Torus.hxx>

#include "Cells.h"
#include "ShapesInView.h"
#include "VEXDlgSpinner.h"
#include "VEXKernelBridge.h"
#include "VEXKyApproxManager.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyNotification.h"
#include "VEXKyTopologyServices.h"

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;

namespace {

constexpr unsigned feasible = 246, infeasible = 240, failed = 245, good = 241;

/// What is wanted of the result, 0: nothing.
struct Wanted {
  double tolerance;
  int order, segments;
};

/// A command has its elements converted, and a person sees the panel.
class ApproxManager : public ShapesInView {
protected:
  ~ApproxManager() override { manager->RequestDelayedDestruction(); }

  VEXBody* Make(const TopoDS_Shape& shape) { return VEXBodyOf(hand.Factory(), shape); }
  VEXBody* Circle(double radius = 40) {
    return Make(BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(gp_Pnt(50, 50, 0), gp::DZ()), radius)));
  }
  /// A quarter, round an axis along x.
  VEXBody* Pipe(double y = 0) {
    const gp_Ax3 axes(gp_Pnt(0, y, 0), gp::DX());
    return Make(BRepBuilderAPI_MakeFace(gp_Cylinder(axes, 30), 0, M_PI / 2, 0, 80).Face());
  }
  VEXBody* Spline() { return FindBodyInSpec(hand.AddCurve({{0, 0, 0}, {30, 60, 0}, {60, -60, 0}, {100, 0, 0}})); }

  VEXListPtrVEXBody Convert(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody elements;
    for (VEXBody* body : bodies)
      elements.Append(body);
    manager->SetElementsToConvert(elements, {});
    manager->Run();
    manager->SetPanelVisibility(VEXDlgShow);
    return manager->GetListOfBodies();
  }
  VEXBody* Result(int element = 1) const { return manager->GetListOfBodies()[element]; }
  /// Of its faces or, without any, of its edges, evenly in their parameters.
  static std::vector<VEXMathPoint> Sample(const VEXBody* body) {
    std::vector<VEXMathPoint> points;
    for (const VEXFace* face : All<VEXFace>(body)) {
      VEXSurLimits limits;
      face->GetLimits(limits);
      for (int k = 0; k < 31 * 31; ++k) {
        VEXSurParam at;
        at.SetParam(k / 31 / 30.0, k % 31 / 30.0, limits);
        points.push_back(face->GetSurface()->EvalPoint(at));
      }
    }
    if (!points.empty())
      return points;
    for (VEXEdge* edge : All<VEXEdge>(body)) {
      VEXCrvParam start, end, at;
      VEXCurve* curve = nullptr;
      GetLimitsOfEdge(edge, curve, start, end);
      for (int k = 0; k <= 200; ++k) {
        at.SetParam(k / 200.0, start, end);
        points.push_back(curve->EvalPoint(at));
      }
    }
    return points;
  }
  static std::vector<const VEXKnotVector*> KnotsOf(const VEXBody* body) {
    std::vector<const VEXKnotVector*> knots;
    for (const VEXFace* face : All<VEXFace>(body))
      for (const VEXKnotVector* one : {face->GetSurface()->GetKnotVectorU(), face->GetSurface()->GetKnotVectorV()})
        knots.push_back(one);
    if (knots.empty())
      for (VEXEdge* edge : All<VEXEdge>(body))
        knots.push_back(GetFirstCurve(edge)->GetKnotVector());
    return knots;
  }

  VEXKyApproxManager* Open() {
    settings->SetSingleSegmentMode(0, 1);
    return new VEXKyApproxManager(&ear, 0, nullptr);
  }
  void Renew() {
    manager->RequestDelayedDestruction();
    manager = Open();
  }
  void TypeBoth(const char* u, const char* v, int number) {
    for (const char* spinner : {u, v})
      hand.Type(spinner, std::to_string(number).c_str());
  }
  void Ask(const Wanted& wanted) {
    if (wanted.tolerance > 0) {
      settings->SetToleranceDevValue(1, 1);
      hand.Push("TolerCheck");
      hand.Type("TolerSpinner", std::to_string(wanted.tolerance).c_str());
    }
    if (wanted.order) {
      hand.Push("OrdersCheck");
      TypeBoth("OrderUSpinner", "OrderVSpinner", wanted.order);
    }
    if (wanted.segments) {
      hand.Push("SegmentCheck");
      TypeBoth("SegmentUSpinner", "SegmentVSpinner", wanted.segments);
    }
  }
  int CountNews(const char* name = "VEXKyApproxModifyNotification") {
    const std::vector<std::string> heard = ear.Heard();
    return static_cast<int>(std::ranges::count_if(heard, [&](const std::string& one) { return one.ends_with(name); }));
  }
  std::vector<std::string> TextsIn(unsigned colour) const {
    std::vector<std::string> texts;
    for (const VEXDrawnItem& item : Writings())
      if (item.attributes.GetColor() == colour)
        texts.push_back(item.text.ConvertToChar());
    return texts;
  }

  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  VEXKyApproxManager* manager = Open();
};

} // namespace

// The results

TEST_F(ApproxManager, ForeignShapesBecomeSplinesAsExactAndAsSimpleAsAskedFor) {
  const std::pair<const char*, TopoDS_Shape> shapes[] = {
      {"cylinder", BRepBuilderAPI_MakeFace(gp_Cylinder(gp_Ax3(), 30), 0, 2 * M_PI, 0, 80)},
      {"cone", BRepBuilderAPI_MakeFace(gp_Cone(gp_Ax3(), M_PI / 4, 10), 0, 3, 0, 40)},
      {"sphere", BRepBuilderAPI_MakeFace(gp_Sphere(gp_Ax3(), 30), 0, 2, -0.7, 0.7)},
      {"torus", BRepBuilderAPI_MakeFace(gp_Torus(gp_Ax3(), 50, 12), 0, 2, 0, 3)},
      {"circle", BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 30))},
      {"ellipse", BRepBuilderAPI_MakeEdge(gp_Elips(gp::XOY(), 50, 20), 1, 4)},
      {"line", BRepBuilderAPI_MakeEdge(gp_Pnt(0, 3, 0), gp_Pnt(70, 3, 0))},
  };
  for (const Wanted& wanted : {Wanted{}, Wanted{0.1, 6, 0}, Wanted{0.2, 5, 12}, Wanted{0, 9, 4}}) {
    Renew();
    for (const auto& [name, shape] : shapes) {
      SCOPED_TRACE(std::string(name) + " of order " + std::to_string(wanted.order));
      VEXBody* const source = Make(shape);
      Convert({source});
      if (&shape == &shapes[0].second)
        Ask(wanted);
      ASSERT_TRUE(Result() && IsANupbsBody(Result(), 1));
      const std::vector<VEXMathPoint> before = Sample(source), after = Sample(Result());
      ASSERT_EQ(before.size(), after.size());
      double most = 0;
      for (std::size_t i = 0; i < before.size(); ++i)
        most = std::max(most, before[i].DistanceTo(after[i]));
      EXPECT_LE(most, 1.001 * std::max(wanted.tolerance, hand.Factory()->GetResolution()));
      for (const VEXKnotVector* knots : KnotsOf(Result())) {
        EXPECT_LE(knots->GetDegree() + 1, wanted.order ? wanted.order : 16);
        EXPECT_LE(knots->GetNumberOfArcs(), wanted.segments ? wanted.segments : 100);
      }
    }
  }
}

TEST_F(ApproxManager, SplinesAreCopiedTakenAsTheyAreOrConvertedLikeOthers) {
  using Manager = VEXKyApproxManager;
  struct Case {
    Manager::VEXKyApproxDisplayTagMode tags;
    Manager::VEXKyApproxNupbsDuplicateMode duplicates;
    bool isSame, isAccepted;
  };
  VEXBody* const spline = Spline();
  const int objects = hand.Factory()->GetNumberOfObjects();
  for (const auto& [tags, duplicates, isSame, isAccepted] :
       {Case{Manager::CopiedSplines, Manager::NewSplines, false, true},
        Case{Manager::CopiedSplines, Manager::SameSplines, true, true},
        Case{Manager::RefittedSplines, Manager::NewSplines, false, true},
        Case{Manager::ConvertedSplines, Manager::NewSplines, false, false}}) {
    Renew();
    manager->SetMode(Manager::RemovedResults);
    manager->SetDisplayTagMode(tags);
    manager->SetNupbsDuplicateMode(duplicates);
    ear.Heard();
    Convert({spline, spline});
    ASSERT_TRUE(Result(1) && Result(2));
    EXPECT_EQ(Result(1) == spline, isSame);
    EXPECT_EQ(CountNews("VEXDlgDiaOKNotification"), isAccepted) << tags << duplicates;
    EXPECT_EQ(manager->GetRunModeConvertion(), isAccepted);
    EXPECT_EQ(Writings().empty(), isAccepted);
    manager->RemovePosition(1);
    EXPECT_EQ(manager->GetListOfBodies().Size(), 1);
    manager->CleanDependencies();
    EXPECT_TRUE(Writings().empty());
    EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), objects);
  }
}

TEST_F(ApproxManager, WhatCannotBeConvertedIsMarkedAndNeverTakenUnasked) {
  manager->SetAutoRunMode();
  Convert({Pipe(), Pipe(60), hand.Factory()->CreateBody(), nullptr});
  EXPECT_EQ(manager->GetListOfBodies().Size(), 4);
  EXPECT_TRUE(Result(1) && Result(2) && !Result(3) && !Result(4));
  EXPECT_EQ(manager->GetRunModeConvertion(), 0);
  Renew();
  manager->SetAutoRunMode();
  Convert({Pipe(), Circle()});
  EXPECT_EQ(manager->GetRunModeConvertion(), 1);

  hand.Push("OrdersCheck");
  TypeBoth("OrderUSpinner", "OrderVSpinner", 2);
  hand.Push("SegmentCheck"); // a single flat piece
  EXPECT_FALSE(Result(1) || Result(2));
  EXPECT_THAT(TextsIn(failed), ElementsAre("ERR", "ERR"));
  EXPECT_EQ(manager->GetRunModeConvertion(), 0);
  EXPECT_THROW(hand.OK(), std::runtime_error);
  hand.Type("OrderUSpinner", "9"); // enough for the pipe, which is straight along v
  EXPECT_TRUE(Result(1));
  EXPECT_TRUE(TextsIn(failed).size() < 2);
  EXPECT_THAT(TextsIn(good), Contains("Converted"));
  ear.Heard();
  hand.OK();
  EXPECT_EQ(CountNews("VEXDlgDiaOKNotification"), 1);
}

TEST_F(ApproxManager, ASplineThatCannotBeRefittedIsMarkedUntilItCan) {
  manager->SetDisplayTagMode(VEXKyApproxManager::RefittedSplines);
  VEXBody* const spline = Spline();
  Convert({spline});
  hand.Push("OrdersCheck");
  hand.Type("OrderUSpinner", "2");
  hand.Push("SegmentCheck");
  EXPECT_FALSE(Result());
  EXPECT_THAT(TextsIn(failed), ElementsAre("ERR"));
  hand.Push("OrdersCheck");
  EXPECT_TRUE(Result());
  EXPECT_TRUE(Writings().empty());
}

TEST_F(ApproxManager, ACommandThatEndsItAtOnceHasTheResults) {
  const VEXBody_var spline = Spline();
  VEXListPtrVEXBody bodies, taken;
  bodies.Append(spline);
  int accepted = 0;
  ear.Then([&](VEXCommand*, VEXNotification* event) {
    if (event->IsAKindOf("VEXDlgDiaOKNotification")) {
      ++accepted;
      manager->CleanDependencies();
    } else if (event->IsAKindOf("VEXKyNotification")) { // a command at work
      manager->SetElementsToConvert(bodies, {});
      manager->Run();
      taken = manager->GetListOfBodies();
      EXPECT_EQ(manager->GetRunModeConvertion(), 1);
    }
  });
  const VEXNotification_var start = VEXNotification_var::Take(new VEXKyNotification);
  ear.SendNotification(&ear, start);
  EXPECT_TRUE(taken[1]);
  EXPECT_EQ(accepted, 1);
}

// The panel

TEST_F(ApproxManager, EachChoiceInThePanelGivesTheCommandNewResults) {
  VEXBody* const pipe = Pipe();
  const int objects = hand.Factory()->GetNumberOfObjects();
  manager->SetMode(VEXKyApproxManager::RemovedResults);
  Convert({pipe});
  ear.Heard();
  VEXBody_var before = Result();
  const auto expectNews = [&](int news, const char* after) {
    EXPECT_EQ(CountNews(), news) << after;
    EXPECT_EQ(before != Result(), news > 0) << after;
    before = Result();
  };
  const auto push = [&](const char* check, int news) {
    hand.Push(check);
    expectNews(news, check);
  };
  push("OrdersCheck", 1);
  hand.Type("OrderVSpinner", "5");
  expectNews(1, "another order");
  push("SegmentCheck", 1);
  push("SingleCheck", 1);
  push("TolerCheck", 1);
  push("PushMORE", 0);
  push("InformationCheck", 0);
  push("ControlPointsCheck", 0);
  push("AutoCheck", 0);
  push("OrdersCheck", 0);
  hand.Apply();
  expectNews(1, "Apply");
  push("AutoCheck", 1);
  settings->SetContinuityShowMode(0, 1);
  expectNews(0, "continuities hidden");

  hand.Cancel();
  EXPECT_EQ(CountNews("VEXDlgDiaCANCELNotification"), 1);
  EXPECT_EQ(manager->GetPanelVisibility(), VEXDlgHide);
  EXPECT_EQ(manager->GetAutoCheckState(), VEXDlgUncheck);
  hand.DoubleClick(Tag(40, -21)); // its text wants the panel back
  EXPECT_EQ(manager->GetPanelVisibility(), VEXDlgShow);
  manager->RemovePosition(1);
  EXPECT_EQ(manager->GetPanelVisibility(), VEXDlgHide);
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), objects) << "nothing is left behind";
}

TEST_F(ApproxManager, ACurveOnASurfaceLeavesItOnlyIfWanted) {
  VEXFace* face = nullptr;
  VEXNurbsSurface* sheet = Sheet(VEXKnotVector(2), VEXKnotVector(2));
  CreateFaceFromSurface(hand.Factory(), sheet, face);
  VEXEdge* edge = nullptr;
  VEXBody* circle = CreateEdgeFromCurve(hand.Factory(),
                                        hand.Factory()->CreatePCircle(sheet, sheet->CreateParam(0.5, 0.5), 0.3), edge);
  Convert({Circle()});
  EXPECT_THROW(hand.Push("2DConversionRadio"), std::runtime_error);
  Convert({circle});
  EXPECT_THROW(hand.Type("OrderVSpinner", "5"), std::runtime_error);
  EXPECT_FALSE(dynamic_cast<VEXPCurve*>(GetFirstCurve(All<VEXEdge>(Result())[0])));
  ear.Heard();
  hand.Push("2DConversionRadio");
  EXPECT_EQ(CountNews(), 1);
  const auto* on = dynamic_cast<VEXPNurbs*>(GetFirstCurve(All<VEXEdge>(Result())[0]));
  ASSERT_TRUE(on);
  EXPECT_FALSE(on->IsRational());
}

// The view

TEST_F(ApproxManager, OneContinuityForAllBordersOfAnElementAndAWarningWhereOrdersCannotHoldIt) {
  Convert({Pipe(), Pipe(60)});
  EXPECT_TRUE(TextsIn(feasible).empty()) << "nothing is asked for";
  hand.Push("OrdersCheck");
  EXPECT_EQ(TextsIn(feasible), std::vector<std::string>(8, "Tangent"));
  ear.Heard();
  hand.Click(Tag(0, 85));
  EXPECT_EQ(CountNews(), 1);
  EXPECT_THAT(TextsIn(feasible), Contains("Curvature").Times(4));
  TypeBoth("OrderUSpinner", "OrderVSpinner", 4);
  EXPECT_EQ(TextsIn(infeasible), std::vector<std::string>(4, "Curvature"));
  EXPECT_EQ(TextsIn(feasible), std::vector<std::string>(4, "Tangent"));
  TypeBoth("OrderUSpinner", "OrderVSpinner", 9);
  EXPECT_TRUE(TextsIn(infeasible).empty());
  hand.Push("SegmentCheck");
  EXPECT_EQ(TextsIn(infeasible).size(), 8u);
  settings->SetContinuityShowMode(0, 1);
  EXPECT_TRUE(TextsIn(infeasible).empty());
  settings->SetContinuityShowMode(1, 1);
  manager->RemovePosition(1);
  EXPECT_EQ(TextsIn(infeasible).size(), 4u);
}

TEST_F(ApproxManager, AnElementOfSeveralCellsIsMeasuredAgainstAllOfThem) {
  const TopoDS_Shape can = BRepPrimAPI_MakeCylinder(30, 50).Shape();
  Convert({Make(TopoDS::Shell(TopExp_Explorer(can, TopAbs_SHELL).Current()))});
  hand.Push("PushMORE");
  EXPECT_STREQ(hand.Widget("MaxDevLabel")->GetTitle().ConvertToChar(), "Max dev: 0");
}

TEST_F(ApproxManager, TheOrdersOfASinglePieceAreChosenInTheView) {
  Convert({Pipe()});
  hand.Push("OrdersCheck");
  hand.Type("OrderUSpinner", "9");
  const std::vector<const VEXKnotVector*> knots = KnotsOf(Result());
  ASSERT_EQ(knots[0]->GetNumberOfArcs(), 1);
  const std::string shown = "U: " + std::to_string(knots[0]->GetDegree() + 1);
  ASSERT_THAT(TextsIn(infeasible), Contains(shown));
  const auto choose = [&](const std::string& tag, const char* item) {
    for (const VEXDrawnItem& drawn : Writings())
      if (tag == drawn.text.ConvertToChar())
        return Choose({drawn.pixels[0].x, drawn.pixels[0].y}, item);
    ADD_FAILURE() << tag;
  };
  ear.Heard();
  choose(shown, "4");
  EXPECT_GE(CountNews(), 1);
  EXPECT_EQ(hand.Widget<VEXDlgSpinner>("OrderUSpinner")->GetValue(), 4);
  EXPECT_EQ(KnotsOf(Result())[0]->GetDegree(), 3);
  EXPECT_GT(KnotsOf(Result())[0]->GetNumberOfArcs(), 1);
  EXPECT_TRUE(TextsIn(infeasible).empty()) << "there is no single order any more";
  hand.Type("OrderUSpinner", "9");
  EXPECT_THAT(TextsIn(infeasible), Contains(shown));

  Convert({Circle()});
  hand.Type("OrderUSpinner", "12");
  ASSERT_EQ(KnotsOf(Result())[0]->GetNumberOfArcs(), 1);
  const double orderV = hand.Widget<VEXDlgSpinner>("OrderVSpinner")->GetValue();
  choose(TextsIn(infeasible).front(), "6");
  EXPECT_LE(KnotsOf(Result())[0]->GetDegree(), 5);
  EXPECT_EQ(hand.Widget<VEXDlgSpinner>("OrderVSpinner")->GetValue(), orderV) << "a curve has none";
}

TEST_F(ApproxManager, WhatIsToldStandsWhereThePartIsSeen) {
  const auto convert = [&] {
    Convert({Pipe()});
    std::vector<VEXMathPoint> pixels;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      pixels.insert(pixels.end(), item.pixels.begin(), item.pixels.end());
    return pixels;
  };
  const std::vector<VEXMathPoint> before = convert();
  hand.Place(VEXMathTransformation(VEXMathVector(30, 0, 0)));
  const std::vector<VEXMathPoint> moved = convert();
  ASSERT_FALSE(before.empty());
  ASSERT_EQ(moved.size(), before.size());
  for (std::size_t i = 0; i < before.size(); ++i)
    EXPECT_NEAR(moved[i].x, before[i].x + 60, 0.1);
}

TEST_F(ApproxManager, RadiiAreThoseOfTheBendsWhicheverSideTheyTurnTo) {
  const auto read = [&](VEXBody* body) {
    VEXUnicodeString least, greatest;
    double min = 0, max = 0;
    EXPECT_EQ(manager->GetCurvature(body, min, max, least, greatest), 1);
    return std::vector<std::string>{least.ConvertToChar(), greatest.ConvertToChar()};
  };
  EXPECT_THAT(read(Circle(25)), ElementsAre("25", "25"));
  EXPECT_THAT(read(FindBodyInSpec(hand.AddCurve({{0, 0, 0}, {10, 0, 0}}))), ElementsAre("infinite", "infinite"));
  std::vector<VEXMathPoint> bends = {{0, 0, 0}, {5, 20, 0}, {10, 0, 0}, {60, -30, 0}, {100, 0, 0}};
  const auto oneWay = read(FindBodyInSpec(hand.AddCurve(bends)));
  std::ranges::reverse(bends);
  EXPECT_EQ(read(FindBodyInSpec(hand.AddCurve(bends))), oneWay);
  EXPECT_EQ(oneWay[1], "infinite");
}
