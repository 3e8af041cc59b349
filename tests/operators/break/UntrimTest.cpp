/*
 * Lets an operator take away the borders of faces and wires and checks the area or length that
 * comes back. SetBody names the body and the edges to open, where an empty list opens the whole of
 * it; Run can be repeated; GetUntrimmedBody hands over the result, which then belongs to the
 * caller. The modification level comes from the configuration that the data holds, so the tests
 * can change it between runs of the same operator.
 */
#include <algorithm>

#include "IsoparamShapes.h"
#include "VEXDriver.h"
#include "VEXHDKJournal.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUntrimOper.h"
#include "VEXTopCreation.h"
#include "VEXTopMeasures.h"

#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <Geom_CylindricalSurface.hxx>

namespace {

/// The part from x = 20 to 90 of a square of 100, with holes of radius 10 and 5.
class Untrim : public IsoparamShapes {
protected:
  // The order of the members counts: data is built from levels and journal, and untrim from data.
  VEXSoftwareConfiguration_var levels = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXHDKJournalList journal;
  VEXTopData data{levels, &journal};
  VEXKyUntrimOper untrim{&factory, &data};

  static TopoDS_Shape Punch(const TopoDS_Shape& face) {
    return BRepAlgoAPI_Cut(BRepAlgoAPI_Cut(face, Column(50, 60, 10)).Shape(), Column(50, 30, 5)).Shape();
  }
  // The surface is a spline with ends of its own at 0 and 100, which gives the face something to
  // grow to; on a plane it would keep its extent.
  VEXBody* Plate(bool hasMargins = false) { // the surface then shows from 10 to 95 only
    VEXMathGridOfPoints grid(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {100.0 * i, 100.0 * j, 0};
    VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
    for (const int side : {0, 1})
      if (hasMargins)
        surface->SetExtrapolated(side, {surface->CreateParam(0.1, 0), surface->CreateParam(0.95, 1)});
    return BodyOf(Punch(BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 0.2, 0.9, 0, 1, 1e-7).Face()));
  }
  /// The edges whose middle lies there.
  static VEXListPtrVEXCell EdgesIn(const VEXBody* body, const VEXMathPoint& low, const VEXMathPoint& high) {
    // Of the box, x and y are compared; z plays no part, so edges at another height are found as
    // well.
    VEXListPtrVEXCell found;
    for (VEXEdge* edge : All<VEXEdge>(body)) {
      VEXMathPoint centre;
      edge->GetCentre(centre);
      if (centre.x >= low.x && centre.x <= high.x && centre.y >= low.y && centre.y <= high.y)
        found.Append(edge);
    }
    return found;
  }
  // A missing body gives -1, which no expected area matches, so the test fails instead of reading
  // through null.
  double AreaOf(const VEXBody* body) { return body ? VEXMassProperties3D(body).GetArea() : -1; }
  VEXBody* Run(VEXBody* body, const VEXListPtrVEXCell& cells = {}) {
    VEXBody* whole = nullptr;
    EXPECT_EQ(untrim.SetBody(body, cells), S_OK);
    EXPECT_EQ(untrim.Run(), S_OK);
    EXPECT_EQ(untrim.GetUntrimmedBody(whole), S_OK);
    return whole;
  }
};

constexpr double smallHole = 25 * VEXPI, largeHole = 100 * VEXPI;

} // namespace

TEST_F(Untrim, AnEdgeThatWindsTwiceRoundACylinderKeepsBothTurns) {
  VEXSurface* tube =
      factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(new Geom_CylindricalSurface(gp_Ax3(), 10))));
  VEXEdge* edge = nullptr;
  // Twice round and 20 up unrolls to a straight line of 40 pi by 20, about 127.2 long. Cutting the
  // angle down to one turn would lose half of it.
  VEXBody* spring = CreateEdgeFromCurve(
      &factory, factory.CreatePLine(tube, tube->CreateParam(0, 0), tube->CreateParam(4 * VEXPI, 20)), edge);
  ASSERT_NEAR(edge->GetLength(), std::hypot(40 * VEXPI, 20), 1e-6);
  for (const int level : {14, 15, 18}) {
    levels->SetModificationLevel(ModifUntrim, level);
    const VEXBody* whole = Run(spring);
    ASSERT_TRUE(whole) << level;
    EXPECT_NEAR(All<VEXEdge>(whole)[0]->GetLength(), std::hypot(40 * VEXPI, 20), 1e-4) << level;
  }
}

TEST_F(Untrim, AtEveryLevelTheWholeFaceOrOneHoleComesBack) {
  for (const int level : {0, 1, 2, 3, 6, 8, 9, 11, 12, 15, 17, 18}) {
    levels->SetModificationLevel(ModifUntrim, level);
    VEXBody* plate = Plate();
    const int before = factory.GetNumberOfObjects();
    VEXBody* whole = Run(plate);
    EXPECT_NEAR(AreaOf(whole), 10000, 0.01) << level;
    EXPECT_NEAR(AreaOf(plate), 7000 - smallHole - largeHole, 0.01) << level;
    factory.Remove(whole, 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << level;
    if (level < 2)
      continue;
    // The box holds the hole round (50, 60) and leaves out the one round (50, 30), so the small
    // hole and the outer border stay.
    whole = Run(plate, EdgesIn(plate, {35, 45, 0}, {65, 75, 0}));
    EXPECT_NEAR(AreaOf(whole), 7000 - smallHole, 0.01) << level;
    factory.Remove(whole, 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << level;
  }
}

TEST_F(Untrim, AnEdgeThatCutsTheSurfaceOpensOnlyItsSide) {
  for (const int level : {11, 12, 17}) {
    levels->SetModificationLevel(ModifUntrim, level);
    VEXBody* plate = Plate();
    const double width = level >= 12 ? 80 : 100; // from x = 20, or all of it
    EXPECT_NEAR(AreaOf(Run(plate, EdgesIn(plate, {89, 0, 0}, {91, 100, 0}))), 100 * width - smallHole - largeHole, 0.01)
        << level;
  }
}

TEST_F(Untrim, HiddenMarginsStayHiddenAtEachRun) {
  levels->SetModificationLevel(ModifUntrim, 17);
  VEXBody* plate = Plate(true);
  const VEXListPtrVEXCell hole = EdgesIn(plate, {35, 45, 0}, {65, 75, 0});
  const int before = factory.GetNumberOfObjects();
  for (const auto& [cells, area] : {std::pair(VEXListPtrVEXCell(), 8500.0), {hole, 7000 - smallHole}}) {
    untrim.SetBody(plate, cells);
    // SetBody is called once for two runs, so the second shows whether the first changed the
    // margins or the cells. The visible part is 95 - 10 = 85 wide, which gives 8500.
    for (int run = 0; run < 2; ++run) {
      VEXBody* whole = nullptr;
      EXPECT_EQ(untrim.Run(), S_OK);
      untrim.GetUntrimmedBody(whole);
      EXPECT_NEAR(AreaOf(whole), area, 0.01) << run;
      factory.Remove(whole, 1);
    }
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(Untrim, AHoleOverASeamIsFilledAndAPoleIsNoFold) {
  const auto onSpline = [](const TopoDS_Shape& shape) { return BRepBuilderAPI_NurbsConvert(shape).Shape(); };
  // The bore starts on the axis and leaves at positive x, where the seam of the wall lies, so the
  // rim of the hole is two edges. Their middles are at x = sqrt(91), about 9.54; the box below
  // ends at 9.9 and so leaves out the seam at x = 10.
  const TopoDS_Shape wall = BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), 0, 2 * M_PI, 0, 30).Face(),
                     bore = BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(0, 0, 15), gp::DX()), 3, 20).Shape(),
                     ball = onSpline(BRepPrimAPI_MakeSphere(10).Shape());
  VEXBody *tube = BodyOf(BRepAlgoAPI_Cut(onSpline(wall), bore).Shape()),
          *cap = BodyOf(BRepAlgoAPI_Cut(TopExp_Explorer(ball, TopAbs_FACE).Current(),
                                        BRepPrimAPI_MakeBox(gp_Pnt(-20, -20, -20), gp_Pnt(20, 20, 5)).Shape())
                            .Shape());
  for (const int level : {12, 17, 18}) {
    levels->SetModificationLevel(ModifUntrim, level);
    const VEXListPtrVEXCell hole = EdgesIn(tube, {9, -4, 0}, {9.9, 4, 0});
    ASSERT_EQ(hole.Size(), 2);
    EXPECT_NEAR(AreaOf(Run(tube, hole)), 600 * VEXPI, 0.01) << level;
    EXPECT_NEAR(AreaOf(Run(cap)), 400 * VEXPI, 0.01) << level;
  }
}

TEST_F(Untrim, AnEdgeOfAFaceWithAPoleGivesTheWholeFace) {
  VEXBody* eighth = BodyOf(
      BRepBuilderAPI_NurbsConvert(BRepBuilderAPI_MakeFace(gp_Sphere(gp::XOY(), 10), 0, VEXPIBY2, -VEXPIBY2, 0).Face())
          .Shape());
  // The other two borders have their middles at x = 0 or y = 0, outside the box. The surface
  // itself ends at the equator, so the result has the area of the face, 400 pi / 8.
  const VEXListPtrVEXCell equator = EdgesIn(eighth, {5, 5, -0.1}, {9, 9, 0.1});
  ASSERT_EQ(equator.Size(), 1);
  for (const int level : {12, 15, 17}) {
    levels->SetModificationLevel(ModifUntrim, level);
    EXPECT_NEAR(AreaOf(Run(eighth, equator)), 50 * VEXPI, 0.01) << level;
  }
}

TEST_F(Untrim, AWireGetsItsWholeCurve) {
  // The first pole stays at its default, the origin. The poles are evenly spaced, so x = 100t, and
  // the wire covers 20 to 50.
  VEXMathSetOfPoints poles(3);
  poles.SetPoint(1, {50, 0, 0});
  poles.SetPoint(2, {100, 0, 0});
  VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(2), 0, poles, nullptr);
  VEXCrvLimits limits(curve->CreateParam(0.2), curve->CreateParam(0.5));
  short along = 1;
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &along));
  wire->Run();
  for (const int level : {0, 2, 3, 17, 18}) {
    levels->SetModificationLevel(ModifUntrim, level);
    VEXBody* whole = Run(wire->GetResult());
    ASSERT_TRUE(whole);
    EXPECT_NEAR(All<VEXEdge>(whole).at(0)->GetLength(), 100, 1e-6) << level;
    if (level != 3)
      continue;
    // The journal must lead from the start vertex of the given edge to that of the new one,
    // although they lie apart, at x = 20 and x = 0.
    VEXListPtrVEXGeometry lasts;
    journal.FindLasts(All<VEXEdge>(wire->GetResult())[0]->GetStartVertex(), lasts);
    EXPECT_TRUE(lasts.Locate(All<VEXEdge>(whole)[0]->GetStartVertex()));
  }
}

TEST_F(Untrim, WhatCannotBeUntrimmedIsToldAndUntakenResultsGo) {
  VEXBody *none = nullptr, *tin = BodyOf(Column(0, 0, 5)), *plate = Plate();
  EXPECT_EQ(untrim.SetBody(nullptr, {}), E_FAIL);
  EXPECT_EQ(untrim.Run(), E_FAIL);
  for (const int level : {17, 18}) {
    levels->SetModificationLevel(ModifUntrim, level);
    // A solid with several faces is refused, and a failed run leaves nothing to fetch.
    untrim.SetBody(tin, {});
    EXPECT_EQ(untrim.Run(), E_FAIL);
    EXPECT_EQ(untrim.GetErrorCode(), 1);
    EXPECT_EQ(untrim.GetUntrimmedBody(none), E_FAIL);
  }
  const int before = factory.GetNumberOfObjects();
  {
    // Neither result is fetched: the second run and the end of the operator have to clear them
    // away.
    VEXKyUntrimOper other(&factory, &data);
    other.SetBody(plate, {});
    EXPECT_EQ(other.Run(), S_OK);
    EXPECT_EQ(other.Run(), S_OK);
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

// The run succeeds with the area unchanged at 70 * 100, and one message goes to the driver. S_OK
// alone therefore does not tell that a face has grown.
TEST(UntrimOnAPlane, TheFaceKeepsItsExtentAndTheUserIsTold) {
  VEXDriver hand;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  VEXKyUntrimOper untrim(hand.Factory(), &data);
  VEXBody *plate = VEXBodyOf(hand.Factory(), BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), 20, 90, 0, 100).Face()),
          *whole = nullptr;
  untrim.SetBody(plate, {});
  EXPECT_EQ(untrim.Run(), S_OK);
  ASSERT_EQ(untrim.GetUntrimmedBody(whole), S_OK);
  EXPECT_NEAR(VEXMassProperties3D(whole).GetArea(), 7000, 0.01);
  EXPECT_EQ(hand.Messages().size(), 1u);
}
