/*
 * Converts analytic shapes, curves and splines through the manager and examines the resulting
 * bodies, the notifications and the texts drawn in the view. A test usually hands bodies to
 * Convert, changes something in the panel, the settings or the view, and then looks at Result
 * again, because a change normally starts a new run. Result counts from 1 in the order of the
 * elements and is null where there is none. The witness is emptied by reading, so tests read it
 * once before the step whose news they count.
 */
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <gmock/gmock.h>
#include <gp_Cone.hxx>
#include <gp_Elips.hxx>
#include <gp_Sphere.hxx>
#include <gp_Torus.hxx>

#include "LifeCycleObject.h"
#include "ShapesToConvert.h"
#include "VEXDlgSpinner.h"
#include "VEXFrmEditor.h"
#include "VEXKy3DISO.h"
#include "VEXKyNotification.h"

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;

namespace {

// TextsIn picks drawn texts by these numbers. The first two tell whether the orders can hold a
// continuity, the last two mark elements as converted or not. The order tags of single pieces,
// such as "U: 9", are also found under infeasible.
constexpr unsigned feasible = 246, infeasible = 240, failed = 245, good = 241;

} // namespace

// The results

TEST_F(ApproxManager, ForeignShapesBecomeSplinesAsExactAndAsSimpleAsAskedFor) {
  // Some entries are here for their edge cases: the whole ball has a seam and two poles where a
  // side shrinks to a point, and the grain, 0.04 wide and 0.05 high, is smaller than the
  // tolerances 0.1 and 0.2 and still has to become a spline body.
  const std::pair<const char*, TopoDS_Shape> shapes[] = {
      {"cylinder", BRepBuilderAPI_MakeFace(gp_Cylinder(gp_Ax3(), 30), 0, 2 * M_PI, 0, 80)},
      {"cone", BRepBuilderAPI_MakeFace(gp_Cone(gp_Ax3(), M_PI / 4, 10), 0, 3, 0, 40)},
      {"sphere", BRepBuilderAPI_MakeFace(gp_Sphere(gp_Ax3(), 30), 0, 2, -0.7, 0.7)},
      {"torus", BRepBuilderAPI_MakeFace(gp_Torus(gp_Ax3(), 50, 12), 0, 2, 0, 3)},
      {"whole ball", BRepBuilderAPI_MakeFace(gp_Sphere(gp_Ax3(), 30), 0, 2 * M_PI, -M_PI / 2, M_PI / 2)},
      {"grain", BRepBuilderAPI_MakeFace(gp_Cylinder(gp_Ax3(), 0.02), 0, 2 * M_PI, 0, 0.05)},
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
      // The panel is asked once per round, with the first shape. The others are converted with the
      // values it then holds, so they also show that these last from one Convert to the next. The
      // comparison of addresses works because shape is a reference into the array.
      if (&shape == &shapes[0].second)
        Ask(wanted);
      ASSERT_TRUE(Result() && IsANupbsBody(Result(), 1));
      const std::vector<VEXMathPoint> before = Sample(source), after = Sample(Result());
      ASSERT_EQ(before.size(), after.size());
      double most = 0;
      for (std::size_t i = 0; i < before.size(); ++i)
        most = std::max(most, before[i].DistanceTo(after[i]));
      // Zero in a Wanted means no demand, and the general bounds apply. {0.1, 6, 0} allows a
      // distance of 0.1001, order 6 and 100 arcs; {0, 9, 4} allows hardly more than the
      // resolution, order 9 and 4 arcs.
      EXPECT_LE(most, 1.001 * std::max(wanted.tolerance, hand.Factory()->GetResolution()));
      for (const VEXKnotVector* knots : KnotsOf(Result())) {
        EXPECT_LE(knots->GetDegree() + 1, wanted.order ? wanted.order : 16);
        EXPECT_LE(knots->GetNumberOfArcs(), wanted.segments ? wanted.segments : 100);
      }
    }
  }
}

TEST_F(ApproxManager, SmoothJointsStaySmooth) {
  // Directions that point opposite ways count as parallel, since two faces may have opposite
  // normals at a smooth joint: 179.95 degrees gives 0.05.
  const auto angle = [](const VEXMathVector& a, const VEXMathVector& b) {
    const double between = a.GetAngleTo(b) * VEXRadianToDegree;
    return std::min(between, 180 - between);
  };
  constexpr double straight = 0.1;
  const double ends[] = {0, 1};

  Convert({Circle(20)});
  Ask({0.1, 0, 0});
  VEXEdge* edge = All<VEXEdge>(Result())[0];
  VEXMathVector ways[2];
  VEXCrvLimits limits;
  edge->GetCurve()->GetLimits(limits);
  // Both ends of a closed curve are the same point, so the tangents there show whether the seam
  // has a kink. The tube below is tested likewise with its normals, halfway up.
  for (const double end : ends) {
    VEXCrvParam at;
    at.SetParam(end, limits);
    ways[end > 0] = edge->GetCurve()->EvalFirstDeriv(at);
  }
  EXPECT_LT(angle(ways[0], ways[1]), straight) << "circle";

  Convert({Make(BRepBuilderAPI_MakeFace(gp_Cylinder(gp_Ax3(), 20), 0, 2 * M_PI, 0, 80))});
  const VEXSurface* tube = All<VEXFace>(Result())[0]->GetSurface();
  VEXSurLimits whole;
  tube->GetLimits(whole);
  VEXMathDirection normals[2];
  for (const double end : ends) {
    VEXSurParam at;
    at.SetParam(end, 0.5, whole);
    tube->EvalNormal(at, normals[end > 0]);
  }
  EXPECT_LT(angle(normals[0], normals[1]), straight) << "tube";

  const TopoDS_Shape block = BRepPrimAPI_MakeBox(60, 40, 20).Shape();
  BRepFilletAPI_MakeFillet rounded(block);
  rounded.Add(5, TopoDS::Edge(TopExp_Explorer(block, TopAbs_EDGE).Current()));
  rounded.Build();
  TopoDS_Shell joined;
  BRep_Builder builder;
  builder.MakeShell(joined);
  // The fillet has to be added before the loop, which stops at two children and so takes just one
  // plate. The explorer finds its first edge in its first face, so the first modified plate is one
  // the fillet runs into smoothly, not one at its ends.
  const TopoDS_Shape fillet = rounded.Generated(TopExp_Explorer(block, TopAbs_EDGE).Current()).First();
  builder.Add(joined, fillet);
  for (TopExp_Explorer face(block, TopAbs_FACE); face.More(); face.Next())
    if (const TopTools_ListOfShape& plate = rounded.Modified(face.Current()); joined.NbChildren() < 2 && plate.Extent())
      builder.Add(joined, plate.First());
  Convert({Make(joined)});
  const std::vector<VEXFace*> faces = All<VEXFace>(Result());
  ASSERT_EQ(faces.size(), 2u);
  // Stays at -1 if no edge lies between the two faces. That alone would pass as smooth, hence the
  // second check after the loop.
  double worst = -1;
  for (VEXEdge* joint : All<VEXEdge>(Result()))
    for (int i = 0; i <= 20 && joint->GetSide(faces[0]) && joint->GetSide(faces[1]); ++i) {
      // The same fraction of the edge, 0 to 1 in steps of 0.05, is carried through its curve on
      // either face, which gives two normals for one place.
      for (const int side : {0, 1}) {
        VEXCrvParam start, end, at;
        VEXSurParam place;
        const VEXPCurve* border = joint->GetPCurve(faces[side], 0, &start, &end);
        at.SetParam(i / 20.0, start, end);
        border->EvalParam(at, place);
        faces[side]->GetSurface()->EvalNormal(place, normals[side]);
      }
      worst = std::max(worst, angle(normals[0], normals[1]));
    }
  EXPECT_LT(worst, straight) << "fillet";
  EXPECT_GE(worst, 0);
}

TEST_F(ApproxManager, SplinesAreCopiedTakenAsTheyAreOrConvertedLikeOthers) {
  using Manager = VEXKyApproxManager;
  struct Case {
    Manager::VEXKyApproxDisplayTagMode tags;
    Manager::VEXKyApproxNupbsDuplicateMode duplicates;
    bool isSame, isAccepted;
  };
  VEXBody* const spline = Spline();
  // Counted after the spline is made, so the same number at the end of a round means that the
  // results are gone and the spline is still there.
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
    // The flag counts as 1 or 0 here: where nothing needs converting, OK comes by itself, once for
    // both elements, and no texts are drawn. Converted splines wait for the user instead.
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

TEST_F(ApproxManager, AResultCanBeConvertedAgain) {
  manager->SetMode(VEXKyApproxManager::RemovedResults);
  const VEXListPtrVEXBody first = Convert({Circle()});
  // This result becomes the source of the next run. Although the mode removes results, it must
  // stay in its container, and the second conversion must not move a single sample point.
  const VEXBody_var result = first[1];
  manager->SetElementsToConvert(first, {});
  manager->Run();
  ASSERT_TRUE(Result());
  EXPECT_EQ(result->GetContainer(), hand.Factory());
  EXPECT_EQ(Sample(Result()), Sample(result));
}

TEST_F(ApproxManager, WhatCannotBeConvertedIsMarkedAndNeverTakenUnasked) {
  manager->SetAutoRunMode();
  Convert({Pipe(), Pipe(60), hand.Factory()->CreateBody(), nullptr});
  // Elements without a result keep their position, so callers can match results to what they
  // passed. Two failures out of four are enough to prevent the automatic OK.
  EXPECT_EQ(manager->GetListOfBodies().Size(), 4);
  EXPECT_TRUE(Result(1) && Result(2) && !Result(3) && !Result(4));
  EXPECT_EQ(manager->GetRunModeConvertion(), 0);
  Renew();
  manager->SetAutoRunMode();
  Convert({Pipe(), Circle()});
  EXPECT_EQ(manager->GetRunModeConvertion(), 1);

  hand.Push("OrdersCheck");
  // Order 2 is degree 1, and SegmentCheck allows one piece, so neither a pipe nor a circle can be
  // followed. With no result at all OK can't be pushed.
  TypeBoth("OrderUSpinner", "OrderVSpinner", 2);
  hand.Push("SegmentCheck"); // a single flat piece
  EXPECT_FALSE(Result(1) || Result(2));
  EXPECT_THAT(TextsIn(failed), ElementsAre("Not converted", "Not converted"));
  EXPECT_EQ(manager->GetRunModeConvertion(), 0);
  EXPECT_THROW(hand.OK(), std::runtime_error);
  hand.Type("OrderUSpinner", "9"); // enough for the pipe, which is straight along v
  EXPECT_TRUE(Result(1));
  // Whether the circle also succeeds with order 9 is left open; only the pipe has to.
  EXPECT_TRUE(TextsIn(failed).size() < 2);
  EXPECT_THAT(TextsIn(good), Contains("Converted"));
  ear.Heard();
  hand.OK();
  EXPECT_EQ(CountNews("VEXDlgDiaOKNotification"), 1);
}

TEST_F(ApproxManager, WhatIsNoLongerInThePartIsPassedOver) {
  const VEXISpecObject_var circle = hand.Add(Circle());
  Convert({FindBodyInSpec(circle), Pipe()});
  ASSERT_TRUE(Result(1) && Result(2));
  // The body leaves the part after its first conversion. The run started by OrdersCheck has to
  // skip it without calling it failed, unlike the empty body and the null above.
  LifeCycleObject_var(circle)->remove();
  hand.Push("OrdersCheck");
  EXPECT_FALSE(Result(1));
  EXPECT_TRUE(Result(2));
  EXPECT_TRUE(TextsIn(failed).empty());
}

TEST_F(ApproxManager, ASplineThatCannotBeRefittedIsMarkedUntilItCan) {
  manager->SetDisplayTagMode(VEXKyApproxManager::RefittedSplines);
  VEXBody* const spline = Spline();
  Convert({spline});
  hand.Push("OrdersCheck");
  hand.Type("OrderUSpinner", "2");
  hand.Push("SegmentCheck");
  EXPECT_FALSE(Result());
  EXPECT_THAT(TextsIn(failed), ElementsAre("Not converted"));
  // The second push takes the limit of order 2 away while the one on segments stays. The mark has
  // to go along with the failure.
  hand.Push("OrdersCheck");
  EXPECT_TRUE(Result());
  EXPECT_TRUE(Writings().empty());
}

TEST_F(ApproxManager, ASplineThatIsOnlyRefittedKeepsItsSegments) {
  manager->SetDisplayTagMode(VEXKyApproxManager::RefittedSplines);
  const VEXKnotVector knots(3, 0, 8);
  VEXMathSetOfPoints points(knots.GetNumberOfVertices());
  // The heights alternate between 0 and 40, so joining segments would change the curve.
  for (int i = 0; i < knots.GetNumberOfVertices(); ++i)
    points.SetPoint(i, {10.0 * i, i % 2 * 40.0, 0});
  VEXEdge* edge = nullptr;
  Convert({CreateEdgeFromCurve(hand.Factory(), hand.Factory()->CreateNurbsCurve(knots, 0, points, nullptr), edge)});
  hand.Push("SegmentCheck");
  hand.Type("SegmentUSpinner", "9");
  // Nine segments are enough for the eight there are. A single piece is demanded only of converted
  // elements, so the refitted spline has to keep all eight.
  hand.Push("SingleCheck"); // for what is converted
  ASSERT_TRUE(Result());
  EXPECT_EQ(KnotsOf(Result())[0]->GetNumberOfArcs(), 8);
}

TEST_F(ApproxManager, ACommandThatEndsItAtOnceHasTheResults) {
  const VEXBody_var spline = Spline();
  VEXListPtrVEXBody bodies, taken;
  bodies.Append(spline);
  int accepted = 0;
  // A spline that needs no converting can bring the OK while Run is still working.
  // CleanDependencies then comes before GetListOfBodies, and the list must still hold the result
  // afterwards.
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
  // Holding the old result keeps its address from being used again for the new one, which would
  // make the two look equal.
  VEXBody_var before = Result();
  // News and a new body have to go together: a notification without another result fails here, and
  // so does another result without a notification.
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
  // From here on changes wait: OrdersCheck gives nothing until Apply. Checking AutoCheck again
  // runs once more, even though Apply has just done so.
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
  // Cancel also switches the automatic runs off, although they were switched on again above.
  EXPECT_EQ(manager->GetAutoCheckState(), VEXDlgUncheck);
  hand.DoubleClick(Tag(40, -21)); // its text wants the panel back
  EXPECT_EQ(manager->GetPanelVisibility(), VEXDlgShow);
  // The last element is gone, so there is nothing left for the panel to work on.
  manager->RemovePosition(1);
  EXPECT_EQ(manager->GetPanelVisibility(), VEXDlgHide);
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), objects) << "nothing is left behind";
}

TEST_F(ApproxManager, APanelThatIsCalledBackAllowsWhatTheElementsNeed) {
  Convert({Circle()});
  hand.Push("OrdersCheck");
  hand.Push("PushMORE");
  hand.Push("AutoCheck");
  hand.Cancel();
  // The setting changes while the panel is hidden. SegmentCheck was never pushed, so the segment
  // spinner has to be locked when the panel returns.
  settings->SetSingleSegmentMode(1, 1);
  hand.DoubleClick(Tag(30, 85));
  ASSERT_EQ(manager->GetPanelVisibility(), VEXDlgShow);
  EXPECT_EQ(manager->GetAutoCheckState(), VEXDlgUncheck);
  EXPECT_THROW(hand.Type("SegmentUSpinner", "2"), std::runtime_error) << "segments aren't limited";
  hand.Push("OrdersCheck");
  EXPECT_THROW(hand.Type("OrderVSpinner", "5"), std::runtime_error) << "a curve has none";
  ear.Heard();
  hand.Apply();
  EXPECT_EQ(CountNews(), 1);
}

TEST_F(ApproxManager, ACurveOnASurfaceLeavesItOnlyIfWanted) {
  VEXFace* face = nullptr;
  VEXNurbsSurface* sheet = Sheet(VEXKnotVector(2), VEXKnotVector(2));
  CreateFaceFromSurface(hand.Factory(), sheet, face);
  VEXEdge* edge = nullptr;
  VEXBody* circle = CreateEdgeFromCurve(hand.Factory(),
                                        hand.Factory()->CreatePCircle(sheet, sheet->CreateParam(0.5, 0.5), 0.3), edge);
  Convert({Circle()});
  // A circle in space has no surface to stay on, so the choice is offered only after the next
  // Convert, with a curve that lies on the sheet.
  EXPECT_THROW(hand.Push("2DConversionRadio"), std::runtime_error);
  Convert({circle});
  EXPECT_THROW(hand.Type("OrderVSpinner", "5"), std::runtime_error);
  EXPECT_FALSE(dynamic_cast<VEXPCurve*>(GetFirstCurve(All<VEXEdge>(Result())[0])));
  ear.Heard();
  hand.Push("2DConversionRadio");
  EXPECT_EQ(CountNews(), 1);
  const auto* on = dynamic_cast<VEXPNurbs*>(GetFirstCurve(All<VEXEdge>(Result())[0]));
  ASSERT_TRUE(on);
  // A spline without weights can't be an exact circle, so this one has been approximated within
  // the surface and not merely rewritten.
  EXPECT_FALSE(on->IsRational());
}

// The view

TEST_F(ApproxManager, OneContinuityForAllBordersOfAnElementAndAWarningWhereOrdersCannotHoldIt) {
  Convert({Pipe(), Pipe(60)});
  EXPECT_TRUE(TextsIn(feasible).empty()) << "nothing is asked for";
  hand.Push("OrdersCheck");
  // Two pipes with four borders each.
  EXPECT_EQ(TextsIn(feasible), std::vector<std::string>(8, "Tangent"));
  ear.Heard();
  // One click on one border changes all four borders of that pipe and none of the other. Order 4
  // is then too low for those four but still holds the four tangent ones; order 9 holds them all.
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
  // The continuity setting arrives in one event with another setting and still has to be noticed.
  // Once shown again, the eight texts drop to four when one pipe is removed.
  settings->InitEvt(); // with others
  settings->SetContinuityShowMode(0, 0);
  settings->SetCurvatureShowMode(0, 0);
  settings->FlushEvt();
  EXPECT_TRUE(TextsIn(infeasible).empty());
  settings->SetContinuityShowMode(1, 1);
  manager->RemovePosition(1);
  EXPECT_EQ(TextsIn(infeasible).size(), 4u);
}

TEST_F(ApproxManager, FewPiecesComeNearerWhereLessContinuityIsAskedFor) {
  const gp_Ax3 axes(gp_Pnt(0, 0, 0), gp::DX());
  Convert({Make(BRepBuilderAPI_MakeFace(gp_Cylinder(axes, 30), 0, M_PI, 0, 80))});
  Ask({0.15, 4, 2});
  EXPECT_TRUE(Result()) << "tangent joints will do";
  // The click asks for curvature instead of tangency. With order 4 and two pieces the half
  // cylinder then no longer comes within 0.15, so the result has to vanish.
  hand.Click(Tag(-5, 0));
  EXPECT_THAT(TextsIn(infeasible), Contains("Curvature"));
  EXPECT_FALSE(Result());
}

TEST_F(ApproxManager, AnElementOfSeveralCellsIsMeasuredAgainstAllOfThem) {
  const TopoDS_Shape can = BRepPrimAPI_MakeCylinder(30, 50).Shape();
  Convert({Make(TopoDS::Shell(TopExp_Explorer(can, TopAbs_SHELL).Current()))});
  hand.Push("PushMORE");
  // The can is one element with a side and two lids. Measured against the side alone, the middle
  // of a lid would be 30 away.
  EXPECT_STREQ(hand.Widget("MaxDevLabel")->GetTitle().ConvertToChar(), "Max dev: 0");
}

TEST_F(ApproxManager, AResultThatStaysTheSameIsNotMeasuredAgain) {
  Convert({Pipe()});
  Ask({0.1, 0, 0});
  const auto hidden = [] { // what shows the greatest distance waits there
    std::vector<const VEXBaseUnknown*> all;
    for (VEXBaseUnknown* one : VEXFrmEditor::GetCurrentEditor()->GetISO()->GetElements())
      if (const auto* shown = dynamic_cast<VEXKy3DISO*>(one); shown && shown->GetRep()->IsHidden())
        all.push_back(one);
    return all;
  };
  const std::vector<const VEXBaseUnknown*> before = hidden();
  // Two empty lists would be equal as well and prove nothing.
  ASSERT_FALSE(before.empty());
  hand.Push("OrdersCheck"); // more than enough are allowed
  EXPECT_EQ(hidden(), before);
}

TEST_F(ApproxManager, TheOrdersOfASinglePieceAreChosenInTheView) {
  Convert({Pipe()});
  hand.Push("OrdersCheck");
  hand.Type("OrderUSpinner", "9");
  const std::vector<const VEXKnotVector*> knots = KnotsOf(Result());
  ASSERT_EQ(knots[0]->GetNumberOfArcs(), 1);
  // An order is the degree plus one. The text is kept as a string because choosing another order
  // replaces the result that owns these knots.
  const std::string shown = "U: " + std::to_string(knots[0]->GetDegree() + 1);
  ASSERT_THAT(TextsIn(infeasible), Contains(shown));
  // Looks for a drawn text that matches exactly and picks the item from the menu at its first
  // pixel. A tag that isn't drawn fails the test here, not in some later check.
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
  // Order 4 needs more than one piece for the pipe, and the tag belongs to single pieces, so it
  // disappears until order 9 makes one piece of it again.
  EXPECT_GT(KnotsOf(Result())[0]->GetNumberOfArcs(), 1);
  EXPECT_TRUE(TextsIn(infeasible).empty()) << "there is no single order any more";
  hand.Type("OrderUSpinner", "9");
  EXPECT_THAT(TextsIn(infeasible), Contains(shown));

  Convert({Circle()});
  hand.Type("OrderUSpinner", "12");
  ASSERT_EQ(KnotsOf(Result())[0]->GetNumberOfArcs(), 1);
  // A curve has only one direction. Its tag must set the U spinner and leave the V order of
  // surfaces alone.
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
  // The view shows two pixels per unit along x, so moving the part by 30 has to shift every drawn
  // pixel by 60.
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
  // The curve turns one way at (5, 20) and the other way at (60, -30). In between the curvature
  // passes zero, so the greatest radius is infinite.
  std::vector<VEXMathPoint> bends = {{0, 0, 0}, {5, 20, 0}, {10, 0, 0}, {60, -30, 0}, {100, 0, 0}};
  const auto oneWay = read(FindBodyInSpec(hand.AddCurve(bends)));
  // Running backwards turns every left bend into a right one. If the sign of the curvature got
  // into the radii, the two readings would differ.
  std::ranges::reverse(bends);
  EXPECT_EQ(read(FindBodyInSpec(hand.AddCurve(bends))), oneWay);
  EXPECT_EQ(oneWay[1], "infinite");
}
