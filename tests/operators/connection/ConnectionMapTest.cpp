/*
 * Builds sheets, wires and solids whose gaps, angles and neighbours are known by construction, and
 * checks three layers on them. The quick checker gives the largest distance and angle between two
 * bodies, mostly asked in both orders as neither may matter. The finders list which ends, borders
 * and faces of two bodies meet. The connection map keeps bodies by position, counted from 1,
 * analyses each new one against those it holds and keeps the links. Its tolerance and kind of
 * analysis are set before bodies are added, and a body whose analysis fails must leave the map as
 * it was.
 */
#include "Joint.h"
#include "VEXHybAssemble.h"
#include "VEXKernelBridge.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKyConnectionTopologyManager.h"
#include "VEXKyCrvExtremityProjectionConnectionOper.h"
#include "VEXKySurCrvConnectionOper.h"
#include "VEXKySurfBorderProjectionConnectionOper.h"
#include "VEXKySurfConnectionOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepTools.hxx>
#include <GeomConvert.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Circ.hxx>
#include <gp_Pln.hxx>

#include <functional>
#include <set>

namespace {

/// A line that can't be evaluated any more once it is broken.
struct Frail : VEXClass<Frail, VEXNurbsCurve> {
  using VEXClass::VEXClass;
  // Shared by every Frail, so a test that sets it has to clear it before it goes on, or later
  // curves fail as well.
  static inline bool isBroken = false;
  void Evaluate(double t, VEXCrvEvalCommand command, VEXCrvEvalResult& result) const override {
    if (isBroken)
      throw VEXError("This curve is broken");
    VEXNurbsCurve::Evaluate(t, command, result);
  }
};

class ConnectionMap : public Joint {
protected:
  // An ordinary line of degree 1 is created first, just to take its kernel, which the Frail then
  // stands on. Whatever is built on the line, an edge or a wire, calls the overridden Evaluate.
  Frail* FrailLine(const VEXMathPoint& from, const VEXMathPoint& to) {
    const VEXMathPoint poles[] = {from, to};
    const VEXKernelRef kernel = factory.CreateNurbsCurve(VEXKnotVector(1), 0, {2, poles}, nullptr)->GetKernel();
    const auto line = VEXVar<Frail>::Take(new Frail(kernel));
    factory.Adopt(line, kernel.Get()); // edges will stand on it
    return factory.Hold<Frail>(line);
  }
  // A flat parallelogram of degree 1 in both directions, with its corners at corner, corner + u,
  // corner + v and corner + u + v. The sides u and v may lean, which is how the tests set slopes
  // and gaps that widen.
  VEXBody* Patch(const VEXMathPoint& corner, const VEXMathVector& u, const VEXMathVector& v) {
    VEXMathGridOfPoints poles(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        poles(i, j) = corner + u * i + v * j;
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr), face);
  }
  static int CountLinks(VEXKyConnectionTopologyManager& map, int position) {
    int count = 0;
    // The condition itself moves on to the next link, so the loop has no step. The counter has to
    // be set to the position first.
    for (map.InitInternalCounter(position); map.GetNextPairRelatedToElement(position);)
      ++count;
    return count;
  }
};

} // namespace

TEST_F(ConnectionMap, AQuickCheckMeasuresTheWholeGap) {
  // The second sheet rises 10 over 100, so the angle is atan(0.1), about 5.7°, in each case. The
  // gap is even in the first case. In the next two it opens from 0 at y = 0 to 1 or 3 at y = 100,
  // so the worst place is an end of the border.
  const struct {
    VEXMathPoint corner;
    VEXMathVector along;
    double gap;
  } cases[] = {{{101, 0, 0}, {0, 100, 0}, 1},
               {{100, 0, 0}, {1, 100, 0}, 1},
               {{100, 0, 0}, {3, 100, 0}, 3},
               {{100, 0, 0}, {0, 100, 0}, 0}};
  VEXBody* first = Patch({0, 0, 0}, {100, 0, 0}, {0, 100, 0});
  for (const auto& c : cases) {
    VEXBody* second = Patch(c.corner, {100, 0, 10}, c.along);
    const int before = factory.GetNumberOfObjects();
    VEXKyConnectCheckerLightOper check(first, second);
    // The second run has to repeat the first, without adding to its results.
    for (int again = 0; again < 2; ++again) {
      check.Run();
      EXPECT_NEAR(check.GetDistance(), c.gap, 1e-4);
      EXPECT_NEAR(check.GetAngle(), std::atan(0.1) * VEXRadianToDegree, 0.05);
      ASSERT_TRUE(check.GetDistanceMaxLocation());
      // The place lies on the first body's border, at x = 100, even where the second begins at
      // 101.
      EXPECT_NEAR(check.GetDistanceMaxLocation()->x, 100, 1e-6);
    }
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
    // Sheets offer nothing to compare as curves. The run has to clear the earlier angle and place
    // instead of leaving them.
    check.SetType(VEXKyCCKCurves);
    check.Run();
    EXPECT_EQ(check.GetAngle(), 0);
    EXPECT_FALSE(check.GetDistanceMaxLocation());
  }
  // The second wire starts 0.2 beside the end of the first and goes 10 across and 10 up, so it
  // turns by 45°.
  VEXKyConnectCheckerLightOper ofWires(Line({0, 0, 0}, {10, 0, 0}), Line({10, 0.2, 0}, {20, 10.2, 0})),
      none(first, nullptr);
  ofWires.Run(), none.Run();
  EXPECT_NEAR(ofWires.GetDistance(), 0.2, 1e-9);
  EXPECT_NEAR(ofWires.GetAngle(), 45, 1e-6);
  EXPECT_FALSE(none.GetAngleMaxLocation());
}

TEST_F(ConnectionMap, AQuickCheckMeasuresTheAngleBesideANarrowGap) {
  VEXMathGridOfPoints poles(2, 9); // a peak at y = 12.5; only at y = 0 the sheet leans
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 9; ++j)
      poles(i, j) = {100.0 + 100 * i, 12.5 * j, j == 1 ? 2.0 : i && !j ? 100 * std::tan(20 / VEXRadianToDegree) : 0};
  VEXFace* face = nullptr;
  VEXKyConnectCheckerLightOper check(
      Patch({0, 0, 0}, {100, 0, 0}, {0, 100, 0}),
      CreateFaceFromSurface(
          &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1, 0, 8), 0, poles, nullptr), face));
  check.Run();
  EXPECT_NEAR(check.GetDistance(), 2, 0.4);
  EXPECT_NEAR(check.GetAngle(), 20, 0.1);
}

TEST_F(ConnectionMap, AQuickCheckReadsABumpAlikeInEitherOrder) {
  VEXBody* plain = Patch({0, 0, 0}, {100, 0, 0}, {0, 100, 0});
  // Each bump pushes the border out to a triangle. The first one rises from y = 13.4 to its tip at
  // 22 and is back at 30.6, with a gap of 11.7 at the tip.
  const struct { double middle, halfWidth, height; } bumps[] = {{22, 8.6, 11.7}, {30, 3.5, 12}, {45, 7, 12}};
  for (const auto& [middle, halfWidth, height] : bumps) {
    const std::vector<double> along = {0, middle - halfWidth, middle, middle + halfWidth, 100};
    VEXMathGridOfPoints poles(2, 5);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 5; ++j)
        poles(i, j) = {100.0 + 100 * i + (j == 2 ? height : 0), along[j], 0};
    VEXFace* face = nullptr;
    VEXBody* bump = CreateFaceFromSurface(
        &factory,
        factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1, along, {2, 1, 1, 1, 2}), 0, poles, nullptr),
        face);
    VEXKyConnectCheckerLightOper check(plain, bump), turned(bump, plain);
    check.Run(), turned.Run();
    EXPECT_NEAR(check.GetDistance(), height, 0.1 * height) << middle;
    // The distance may be 10% off the true height, but both orders have to agree far more closely.
    EXPECT_NEAR(turned.GetDistance(), check.GetDistance(), 1e-6) << middle;
    EXPECT_NEAR(check.GetDistanceMaxLocation()->x, 100, 1e-6) << middle;
  }
}

TEST_F(ConnectionMap, AQuickCheckReadsACornerThatIsDrawnBeyondItsNeighbour) {
  const auto sheet = [&](double width, double third, const VEXMathPoint& corner) {
    const double along[] = {0, 33, third, 100};
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles(i, j) = {width * i / 3, along[j], 0};
    // Only this one pole moves, so the border bends gradually towards the new corner and its other
    // end stays in place.
    poles(0, 3) = corner;
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr), face);
  };
  // The drawn corner lies 10 aside of its neighbour's and 3 past it. The gap expected is the 10
  // aside, not the √109, about 10.44, from corner to corner. On the resting sheet the derivative
  // along the border vanishes at that corner, so it gives no direction there.
  VEXBody *plain = sheet(-100, 67, {0, 100, 0}), *drawn = sheet(100, 67, {10, 103, 0}),
          *resting = sheet(-100, 100, {0, 100, 0}); // two control points in one place at the corner
  for (const auto& [one, other] : {std::pair(plain, drawn), std::pair(drawn, plain), std::pair(resting, drawn)}) {
    VEXKyConnectCheckerLightOper check(one, other);
    check.Run();
    EXPECT_NEAR(check.GetDistance(), 10, 1e-6);
  }
}

/// Its outline is a single curve.
TEST_F(ConnectionMap, AQuickCheckLeavesOutWhatOfALidLiesBesideNoWall) {
  // Part of an ellipse with the half axes 80 and 30, as a spline. An arc from 0 to 2π is closed.
  const auto arc = [](double from, double to) {
    const Handle(Geom_Ellipse) ellipse = new Geom_Ellipse(gp_Ax2(gp::Origin(), gp::DZ(), gp::DX()), 80, 30);
    return GeomConvert::CurveToBSplineCurve(new Geom_TrimmedCurve(ellipse, from, to));
  };
  BRepBuilderAPI_MakeWire outline(BRepBuilderAPI_MakeEdge(arc(0, 2 * M_PI)));
  VEXBody* lid = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), outline.Wire()).Face());
  // 2π is about 6.28, so the second arc runs through the seam and ends at 7.5 - 6.28, about 1.22.
  for (const auto& [from, to] : {std::pair(3.5, 5.9), {5.5, 7.5}}) { // also over the seam
    const Handle(Geom_Surface) upright = new Geom_SurfaceOfLinearExtrusion(arc(from, to), gp::DZ());
    // The wall hangs from z = -40 up to 0 and touches the lid along its arc exactly. The rest of
    // the outline is far from it, and would give a large distance if it were counted.
    VEXBody* wall = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(upright, from, to, -40, 0, 1e-7).Face());
    for (const auto& [one, other] : {std::pair(lid, wall), std::pair(wall, lid)}) {
      VEXKyConnectCheckerLightOper check(one, other);
      check.Run();
      EXPECT_EQ(check.GetExecStatus(), 1) << from;
      EXPECT_NEAR(check.GetDistance(), 0, 1e-3) << from;
    }
  }
}

/// Its outline is a single curve, of which both ends lie beside the same place of the sheet.
TEST_F(ConnectionMap, AQuickCheckMeasuresTheGapBesideASideOfAChannel) {
  const VEXMathPoint outline[] = {{0, 0, 0}, {120, 0, 0}, {120, 40, 0}, {0, 40, 0}};
  // i / 2 picks the corner and i % 2 the lower or upper row, 30 apart. The three sides in a row
  // leave the channel open at x = 0.
  VEXMathGridOfPoints poles(4, 2);
  for (int i = 0; i < 8; ++i)
    poles(i / 2, i % 2) = outline[i / 2] + VEXMathVector(0, 0, 30.0 * (i % 2));
  VEXFace* face = nullptr;
  VEXBody *channel = CreateFaceFromSurface(
              &factory, factory.CreateNurbsSurface(VEXKnotVector(1, 0, 3), VEXKnotVector(1), 0, poles, nullptr), face),
          *sheet = Patch({0, -0.5, 0}, {120, 0, 0}, {0, -30, 0});
  for (const auto& [one, other] : {std::pair(channel, sheet), std::pair(sheet, channel)}) {
    VEXKyConnectCheckerLightOper check(one, other);
    check.Run();
    EXPECT_EQ(check.GetExecStatus(), 1);
    EXPECT_NEAR(check.GetDistance(), 0.5, 1e-6);
  }
}

TEST_F(ConnectionMap, AQuickCheckMeasuresPartsOfOneSheetAndShortWires) {
  const auto part = [&, plane = factory.CreatePlane(VEXMathPlane(VEXMathO, VEXMathI, VEXMathJ))](double from,
                                                                                                 double to) {
    // Both parts lie on the same plane and differ only in their limits, so the gap of 40.1 - 40 =
    // 0.1 can be seen from the borders, but not from the surfaces.
    return VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(VEXKernelSurface(plane), from, to, 0, 50, 1e-7).Face());
  };
  VEXKyConnectCheckerLightOper ofFaces(part(0, 40), part(40.1, 90)),
      ofWires(Line({0, 0, 0}, {0.1, 0, 0}), Line({0.1, 0.02, 0}, {0.2, 0.02, 0}));
  ofFaces.Run(), ofWires.Run();
  EXPECT_NEAR(ofFaces.GetDistance(), 0.1, 1e-6);
  EXPECT_NEAR(ofWires.GetDistance(), 0.02, 1e-9);
}

/// The control points of each part lie all over the sheet.
TEST_F(ConnectionMap, AQuickCheckFindsTheGapInASplineSheet) {
  const auto* face = static_cast<VEXFace*>(All(Patch({0, 0, 0}, {100, 0, 0}, {0, 100, 0}), 2)[1]);
  const auto part = [&](double from, double to) {
    return VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(VEXKernelSurface(face->GetSurface()), from, to, 0, 1, 1e-7));
  };
  // The sheet is 100 wide over parameters from 0 to 1, so leaving out 0.5 to 0.501 makes a gap of
  // 0.001 * 100 = 0.1.
  VEXKyConnectCheckerLightOper check(part(0, 0.5), part(0.501, 1));
  check.Run();
  EXPECT_NEAR(check.GetDistance(), 0.1, 1e-6);
}

/// However near their middles are; one above the other they are no neighbours.
TEST_F(ConnectionMap, AQuickCheckFindsTheGapAroundWhatClosesAHole) {
  const auto disc = [](double radius, double height, double x = 0) {
    const gp_Circ outline(gp_Ax2(gp_Pnt(x, 0, height), gp::DZ()), radius);
    return BRepBuilderAPI_MakeFace(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(outline)).Wire()).Face();
  };
  const auto plate = [&](double height) {
    BRepBuilderAPI_MakeFace face(gp_Pln(gp_Pnt(0, 0, height), gp::DZ()), -50, 50, -50, 50);
    // The outline of a disc becomes a hole once it is reversed, as an inner wire has to run
    // against the outer one.
    face.Add(TopoDS::Wire(BRepTools::OuterWire(disc(10, height)).Reversed()));
    return VEXBodyOf(&factory, face.Face());
  };
  VEXBody *holed = plate(0), *above = plate(1);
  // A disc of radius 9.9 in a hole of 10 leaves 0.1 all round. Moved by 0.05 it leaves 0.05 on one
  // side and 0.15 on the other, and the larger counts. The plates lie 1 apart, but since they are
  // no neighbours the answer is 0.
  const std::tuple<VEXBody*, VEXBody*, double> cases[] = {
      {VEXBodyOf(&factory, disc(9.9, 0)), holed, 0.1},
      {holed, VEXBodyOf(&factory, disc(9.9, 0)), 0.1},
      {VEXBodyOf(&factory, disc(9.9, 0, 0.05)), holed, 0.15},
      {holed, above, 0},
  };
  for (const auto& [one, other, gap] : cases) {
    VEXKyConnectCheckerLightOper check(one, other);
    check.Run();
    EXPECT_NEAR(check.GetDistance(), gap, 1e-3);
  }
}

/// Turned sheets have their middles in one place, on the axis.
TEST_F(ConnectionMap, AQuickCheckFindsTheGapBetweenADishAndItsRim) {
  const auto turned = [&](const VEXMathPoint& from, const VEXMathPoint& to, const VEXMathDirection& axis = VEXMathK) {
    VEXLine* line = factory.CreateLine(from, to);
    // Limits the line to the stretch between the two points, so that the turned sheet ends exactly
    // at the radius and height given.
    line->SetLimits({line->CreateParam(0), line->CreateParam(from.DistanceTo(to))});
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(&factory, factory.CreateRevolution(line, VEXMathLine(VEXMathO, axis), VEX2PI), face);
  };
  VEXBody* dish = turned({50, 0, 0}, {100, 0, 20});
  // The dish ends at radius 100 and its rim starts at 100.1, both at height 20. The two tubes have
  // the same radius and leave 0.1 between the heights 20 and 20.1.
  const std::tuple<VEXBody*, VEXBody*, double> cases[] = {
      {dish, turned({100.1, 0, 20}, {150, 0, 0}), 0.1},
      {turned({10, 0, 0}, {10, 0, 20}), turned({10, 0, 20.1}, {10, 0, 40}), 0.1},
      {dish, turned({50, 0, 1}, {100, 0, 21}, -VEXMathK), 0}, // one above the other
  };
  for (const auto& [one, other, gap] : cases) {
    VEXKyConnectCheckerLightOper check(one, other);
    check.Run();
    EXPECT_NEAR(check.GetDistance(), gap, 1e-3);
  }
}

TEST_F(ConnectionMap, TheFarSideOfANarrowStripIsNoJoint) {
  // The strip is 0.1 wide, so its far side is only 0.1 from the other sheet and could pass for a
  // joint with a gap of 0.1. Only the side at x = 0, where both touch, may count.
  VEXBody *strip = Patch({-0.1, 0, 0}, {0.1, 0, 0}, {0, 20, 0}), *beside = Patch({0, 0, 0}, {20, 0, 0}, {0, 20, 0});
  for (const auto& [one, other] : {std::pair(strip, beside), std::pair(beside, strip)}) {
    VEXKyConnectCheckerLightOper check(one, other);
    check.Run();
    EXPECT_EQ(check.GetExecStatus(), 1);
    EXPECT_NEAR(check.GetDistance(), 0, 1e-6);
    EXPECT_NEAR(check.GetAngle(), 0, 1e-6);
  }
}

TEST_F(ConnectionMap, AQuickCheckMeasuresAllJointsAlongOneBorder) {
  VEXBody *sheet = Patch({-30, 0, 0}, {30, 0, 0}, {0, 40, 0}), *parts = Patch({0, 0, 0}, {20, 0, 0}, {0, 20, 0});
  // A second sheet in the same body takes the other half of the border, 0.05 off it and rising 10
  // over 20. The largest gap and angle, atan(0.5) or about 26.6°, are both its own; the first
  // sheet meets the border with 0 and 0.
  parts->AddDomain(Patch({0.05, 20, 0}, {20, 0, 10}, {0, 20, 0})->GetDomain(1));
  for (const auto& [one, other] : {std::pair(sheet, parts), std::pair(parts, sheet)}) {
    VEXKyConnectCheckerLightOper check(one, other);
    check.Run();
    EXPECT_NEAR(check.GetDistance(), 0.05, 1e-4);
    EXPECT_NEAR(check.GetAngle(), std::atan(0.5) * VEXRadianToDegree, 0.05);
  }
}

/// An arch over a plate meets it at both feet, at 45° and at 14°.
TEST_F(ConnectionMap, AQuickCheckReadsAlikeInEitherOrder) {
  VEXBody* plate = Patch({0, 0, 0}, {40, 0, 0}, {0, 10, 0});
  for (const bool isTurned : {false, true}) {
    VEXMathGridOfPoints poles(4, 2);
    // The ends of a cubic follow its outer poles: 5 up over 5 along is 45°, and 5 down over 20
    // along is atan(0.25), about 14°.
    const VEXMathPoint profile[] = {{0, 0, 0}, {5, 0, 5}, {20, 0, 5}, {40, 0, 0}};
    for (int i = 0; i < 8; ++i)
      poles(i / 2, i % 2) = profile[isTurned ? 3 - i / 2 : i / 2] + VEXMathVector(0, i % 2 ? 10 : 0, 0);
    VEXFace* face = nullptr;
    VEXBody* arch = CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(1), 0, poles, nullptr), face);
    for (const auto& [one, other] : {std::pair(plate, arch), std::pair(arch, plate)}) {
      VEXKyConnectCheckerLightOper check(one, other);
      check.Run();
      // The arch folds back over the plate, so each foot counts as 180° less its slope: 135° at x
      // = 0 and about 166° at x = 40. The flatter foot is therefore the worst, whichever way the
      // arch is drawn.
      EXPECT_NEAR(check.GetAngle(), 180 - std::atan(0.25) * VEXRadianToDegree, 0.05) << isTurned;
      EXPECT_NEAR(check.GetAngleMaxLocation()->x, 40, 1e-6);
    }
  }
}

TEST_F(ConnectionMap, AGapBetweenTubesIsMeasuredAllRound) {
  const auto tube = [&](double from, double to) {
    VEXLine* line = factory.CreateLine(VEXMathPoint(10, 0, from), VEXMathPoint(10, 0, to));
    // The line's parameter starts at 0 at its first point, hence to - from and not to as the upper
    // limit.
    line->SetLimits({line->CreateParam(0), line->CreateParam(to - from)});
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        &factory, factory.CreateRevolution(line, {VEXMathPoint(0, 0, 0), VEXMathDirection(0, 0, 1)}, VEX2PI), face);
  };
  VEXKyConnectCheckerLightOper check(tube(0, 20), tube(20.1, 40));
  check.Run();
  EXPECT_NEAR(check.GetDistance(), 0.1, 1e-6);
}

/// Of closed splines, wherever their seams lie.
TEST_F(ConnectionMap, TubesThatMeetExactlyAreConnected) {
  const auto tube = [&](double from, double seam) {
    // The axis system's x direction tells where the tube's seam lies; the shape stays the same.
    const gp_Ax3 axis(gp_Pnt(0, 0, from), gp::DZ(), gp_Dir(std::cos(seam), std::sin(seam), 0));
    const Handle(Geom_BSplineSurface) spline = GeomConvert::SurfaceToBSplineSurface(
        new Geom_RectangularTrimmedSurface(new Geom_CylindricalSurface(axis, 10), 0.0, VEX2PI, 0.0, 20.0));
    // Makes the spline an ordinary one whose ends meet, instead of a periodic one.
    spline->SetUNotPeriodic();
    return VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(spline, 1e-7).Face());
  };
  VEXBody* still = tube(0, 0);
  for (int i = 0; i < 14; ++i) {
    // Starts at z = 20, where the still tube ends. The steps of 360 / 14, about 25.7°, take the
    // seam once round, from lying on the other seam to lying away from it.
    VEXBody* turned = tube(20, i * VEX2PI / 14);
    VEXKyConnectCheckerLightOper check(still, turned);
    check.Run();
    EXPECT_EQ(check.GetExecStatus(), 1) << i;
    EXPECT_NEAR(check.GetDistance(), 0, 1e-4) << i;
    VEXKySurfConnectionOper finder(still, turned, nullptr);
    finder.Run();
    EXPECT_TRUE(finder.AreNeighbors()) << i;
  }
}

/// While a hand draws them apart.
TEST_F(ConnectionMap, AQuickCheckFollowsItsSurfaces) {
  VEXBody *still = Patch({0, 0, 0}, {10, 0, 0}, {0, 10, 0}), *moved = Patch({10, 0, 0}, {10, 0, 0}, {0, 10, 0});
  auto* surface = dynamic_cast<VEXNurbsSurface*>(dynamic_cast<VEXFace*>(All(moved, 2)[1])->GetSurface());
  // Made once, before the sheet is moved, so each run has to read the surface anew.
  VEXKyConnectCheckerLightOper check(still, moved);
  // The last height is less than the one before, so a maximum kept from an earlier run would show.
  for (const double height : {0.0, 0.2, 3.0, 0.1}) {
    for (int i = 1; i <= 2; ++i)
      for (int j = 1; j <= 2; ++j) {
        VEXMathPoint pole;
        surface->GetOneControlPoint(i, j, pole);
        surface->SetOneControlPoint(i, j, {pole.x, pole.y, height});
      }
    check.Run();
    EXPECT_NEAR(check.GetDistance(), height, 1e-6);
  }
}

TEST_F(ConnectionMap, EndsBordersAndWiresMeetInTheMiddleOfThings) {
  VEXBody *base = Line({0, 0, 0}, {100, 0, 0}), *floor = Patch({0, 0, 0}, {100, 0, 0}, {0, 100, 0});
  // Two legs that meet at (40, 80, 0), with their free ends 0.1 beside the base at x = 20 and x =
  // 60, away from its ends.
  VEXListPtrVEXBody legs;
  legs.Append(Line({20, 0.1, 0}, {40, 80, 0}));
  legs.Append(Line({40, 80, 0}, {60, 0.1, 0}));
  VEXBody* bow = Run(VEXCreateTopAssemble(&factory, &data, legs)); // both ends on one edge
  // Stands upright over the floor, with its lower border 0.2 above it and well inside.
  VEXBody* wall = Patch({50, 20, 0.2}, {0, 0, 30}, {0, 40, 0});
  // Counted when all lasting bodies exist. The operators live in the block below, so whatever they
  // hold is given back before the second count.
  const int before = factory.GetNumberOfObjects();
  {
    VEXKyCrvExtremityProjectionConnectionOper ends(bow, base);
    ends.Run();
    int found = 0;
    VEXEdge* edge = nullptr;
    for (VEXVertex* vertex = nullptr; ends.GetNextPairOfVertexAndEdge(vertex, edge); ++found)
      EXPECT_TRUE(edge->BelongsTo(base) && vertex->BelongsTo(bow));
    EXPECT_EQ(found, 2);

    VEXKySurfBorderProjectionConnectionOper borders(wall, floor);
    // The border 0.2 away is found in mode 1 but not in mode 0, so the mode is also the number of
    // pairs expected.
    for (const int mode : {0, 1}) {
      borders.SetToleranceMode(mode);
      borders.Run();
      VEXEdge *border = nullptr, *projected = nullptr;
      VEXFace *face = nullptr, *own = nullptr;
      ASSERT_EQ(borders.GetNextPairOfEdgeAndFace(border, face, &projected, &own), mode);
      if (mode) {
        EXPECT_TRUE(face->BelongsTo(floor) && own->BelongsTo(wall) && projected);
        // Asking past the last pair has to clear both pointers.
        EXPECT_EQ(borders.GetNextPairOfEdgeAndFace(border, face), 0);
        EXPECT_FALSE(border || face);
      }
    }

    const struct {
      VEXMathPoint from, to;
      int isNear;
    } wires[] = {{{5, 5, 30}, {5, 5, 0.2}, 1}, {{5, 5, -9}, {5, 5, 9}, 0}};
    for (const auto& c : wires) {
      // Made for one round only and removed at its end, or the last count would find it.
      const VEXTemporary<VEXBody> wire(Line(c.from, c.to), 1);
      for (const bool isFaceFirst : {true, false}) {
        VEXKySurCrvConnectionOper both(isFaceFirst ? floor : wire, isFaceFirst ? wire : floor);
        both.Run();
        VEXFace* face = nullptr;
        EXPECT_EQ(both.AreNeighbors(), c.isNear);
        EXPECT_EQ(both.GetNextPair(face, edge = nullptr), c.isNear);
      }
    }
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(ConnectionMap, ABorderJustBesideAFaceIsFoundInEitherOrder) {
  VEXBody *floor = Patch({0, 0, 0}, {100, 0, 0}, {0, 100, 0}),
          *wall = Patch({-0.1, 0, -0.05}, {0, 0, 30}, {0, 100, 0}); // lies over the floor's border, not over the floor
  // A border comes from the first body and a face from the second. The wall's lower border lies
  // 0.1 outside the floor, so it has no foot on it, while the floor's border does have one on the
  // wall. Both orders still have to give exactly one pair.
  for (const auto& [one, other] : {std::pair(wall, floor), std::pair(floor, wall)}) {
    VEXKySurfBorderProjectionConnectionOper finder(one, other);
    finder.Run();
    VEXEdge* border = nullptr;
    VEXFace* face = nullptr;
    ASSERT_TRUE(finder.GetNextPairOfEdgeAndFace(border, face));
    EXPECT_TRUE(border->BelongsTo(one) && face->BelongsTo(other));
    EXPECT_FALSE(finder.GetNextPairOfEdgeAndFace(border, face));
  }
}

TEST_F(ConnectionMap, WhatLeavesTakesItsLinksWithIt) {
  VEXKyConnectionTopologyManager map(&factory, nullptr, &data);
  VEXBody* tiles[4];
  for (int i = 0; i < 4; ++i)
    tiles[i] = Square(10 * i);
  // Takes the links expected at each position, in the map's order. A link between two bodies in
  // the map usually counts at both positions but is only one pair, so {2, 1, 1, 2} goes with 3
  // pairs.
  const auto expect = [&](std::vector<int> links, int pairs) {
    ASSERT_EQ(map.GetNumberOfElements(), static_cast<int>(links.size()));
    for (std::size_t i = 0; i < links.size(); ++i)
      EXPECT_EQ(CountLinks(map, static_cast<int>(i) + 1), links[i]) << i;
    EXPECT_EQ(map.GetNumberOfPairs(), pairs);
    EXPECT_EQ(map.GetNumberOfAnalyses(), pairs);
  };
  EXPECT_EQ(map.AddBody(tiles[0]), 1); // the first always counts
  // Tile 3 touches neither tile 0 nor a tile in between, so it returns 0. It is kept all the same,
  // at position 2 with no links.
  EXPECT_EQ(map.AddBody(tiles[3]), 0);
  EXPECT_EQ(map.AddBody(tiles[1]), 1);
  expect({1, 0, 1}, 1);
  // Refused and not kept, since after the next call there are four elements and not five. The
  // order is then 2, 0, 3, 1, with tile 2 linked to its neighbours 3 and 1.
  EXPECT_EQ(map.InsertBody(tiles[2], 4), 0);
  EXPECT_EQ(map.InsertBody(tiles[2], 1), 1);
  expect({2, 1, 1, 2}, 3);
  EXPECT_EQ(map.LocateBody(tiles[3]), 3);

  VEXBody* far = Square(500);
  // The first replacement is a body already in the map. In the second call position 2 holds tile
  // 0, not tile 2. Both have to leave the map unchanged.
  EXPECT_EQ(map.ReplaceBody(1, tiles[2], tiles[2]), E_FAIL);
  EXPECT_EQ(map.ReplaceBody(2, tiles[2], far), E_FAIL);
  // Takes both links of tile 2 away, so only the one between tiles 0 and 1 remains.
  EXPECT_EQ(map.ReplaceBody(1, tiles[2], far), S_OK);
  expect({0, 1, 0, 1}, 1);
  map.RemoveBody(tiles[0]);
  expect({0, 0, 0}, 0);

  VEXListPtrVEXBody others;
  EXPECT_EQ(map.AnalyzeBody(tiles[2], others), E_FAIL);
  // Tile 0 has left the map and tile 1 is still at position 3. Tile 2 is put at the end with one
  // link. That link counts only at its own position, and tile 3 gets none although it touches tile
  // 2, as it isn't in the list.
  others.Append(tiles[0]), others.Append(tiles[1]);
  EXPECT_EQ(map.AnalyzeBody(tiles[2], others), S_OK);
  expect({0, 0, 0, 1}, 1);
  VEXKyConnectionOper* finder = map.GetConnectionOper(1);
  // Also sets the caller's pointer to null, so the removed finder can't be used by mistake.
  EXPECT_EQ(map.RemoveConnectionOper(4, finder), S_OK);
  EXPECT_FALSE(finder);
  map.Clean();
  expect({}, 0);
}

TEST_F(ConnectionMap, WhatCantBeAnalysedLeavesNoTrace) {
  // Three ways for a body to enter a map, each of which has to undo its work when the analysis
  // throws.
  const std::function<void(VEXKyConnectionTopologyManager&, VEXBody*, VEXListPtrVEXBody&)> acts[] = {
      [](auto& map, VEXBody* body, auto&) { map.AddBody(body); },
      [](auto& map, VEXBody* body, auto&) { map.InsertBody(body, 1); },
      [](auto& map, VEXBody* body, auto& others) { map.AnalyzeBody(body, others); }};
  for (const auto& act : acts) {
    VEXEdge* edge = nullptr;
    VEXBody* frail = CreateEdgeFromCurve(&factory, FrailLine({10, 0, 0}, {20, 0, 0}), edge);
    VEXKyConnectionTopologyManager map(&factory, nullptr, &data);
    VEXListPtrVEXBody others;
    others.Append(Line({0, 0, 0}, {10, 0, 0}));
    map.AddBody(others[1]);
    // Broken only now, when the edge and the map stand, so that the failure falls into the act
    // itself.
    Frail::isBroken = true;
    VEXXHContext::Run([&] { act(map, frail, others); });
    Frail::isBroken = false;
    EXPECT_EQ(map.GetNumberOfElements(), 1);
    EXPECT_EQ(map.GetNumberOfPairs() + CountLinks(map, 1), 0);
    // The same body is accepted and linked once its curve works again, so the failed try has left
    // nothing in the way.
    EXPECT_EQ(map.AddBody(frail), 1);
    EXPECT_EQ(CountLinks(map, 1), 1);
  }
}

/// A roof of three sides whose last border comes back to the first.
/// A wire that can't be analysed does not make it a map of wires.
TEST_F(ConnectionMap, TheFirstBodyThatIsKeptTellsTheDimension) {
  VEXCurve* lines[] = {FrailLine({0, 0, 0}, {10, 0, 0}), FrailLine({10, 0, 0}, {20, 5, 0})};
  VEXCrvLimits limits[2];
  lines[0]->GetLimits(limits[0]), lines[1]->GetLimits(limits[1]);
  short along[] = {1, 1};
  VEXBody* frail = Run(VEXCreateTopWire(&factory, &data, 2, lines, limits, along));
  VEXKyConnectionTopologyManager whole(&factory, nullptr, &data), map(&factory, nullptr, &data);
  // Shows that the wire gives a link between its two edges while its lines work, so the 0 below
  // comes from the break alone.
  whole.AddBody(frail);
  EXPECT_EQ(whole.GetNumberOfPairs(), 1);
  Frail::isBroken = true;
  EXPECT_EQ(map.AddBody(frail), 0);
  Frail::isBroken = false;
  // The two squares can be linked only if the map deals with sheets, so the refused wire must not
  // have settled its dimension.
  map.AddBody(Square(0)), map.AddBody(Square(10));
  EXPECT_EQ(map.GetNumberOfPairs(), 1);
}

TEST_F(ConnectionMap, ABodyIsConnectedWithinItself) {
  // Each side spans from one corner to the next. The last ends 0.1 from where the first began, so
  // the roof is almost closed.
  const VEXMathPoint corners[] = {{0, 0, 0}, {10, 0, 0}, {5, 0, 8}, {0.1, 0, 0}};
  VEXListPtrVEXBody sides;
  for (int i = 0; i < 3; ++i)
    sides.Append(Patch(corners[i], corners[i + 1] - corners[i], {0, 10, 0}));
  auto* assembly = VEXCreateTopAssemble(&factory, &data, sides);
  // Far below the opening of 0.1, so the assembly joins the sides at two corners and leaves the
  // third open.
  assembly->SetTolerance(0.001);
  VEXBody* roof = Run(assembly);
  // The two joined corners are inner connections and the open one is an outer connection: 2 + 1 =
  // 3.
  const std::pair<VEXKyCCKTopoAnalType, int> cases[] = {
      {VEXKyCCKAllConnections, 3}, {VEXKyCCKNoInnerConnections, 1}, {VEXKyCCKNoOuterConnections, 2}};
  for (const auto& [analysis, pairs] : cases) {
    VEXKyConnectionTopologyManager map(&factory, nullptr, &data);
    map.SetTopologyAnalysis(analysis);
    map.AddBody(roof);
    EXPECT_EQ(map.GetNumberOfPairs(), pairs);
  }
}

/// A rounded box taken apart: 26 faces, of which each former neighbour is found again.
TEST_F(ConnectionMap, FacesTakenApartFindTheirFormerNeighbours) {
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(30, 20, 10).Shape();
  BRepFilletAPI_MakeFillet fillet(box);
  for (TopExp_Explorer edge(box, TopAbs_EDGE); edge.More(); edge.Next())
    fillet.Add(2, TopoDS::Edge(edge.Current()));
  VEXBody* body = VEXBodyOf(&factory, fillet.Shape());
  const VEXListPtrVEXCell faces = All(body, 2);
  // 6 flat faces, 12 rounded edges and 8 rounded corners.
  ASSERT_EQ(faces.Size(), 26);
  VEXKyConnectionTopologyManager map(&factory, nullptr, &data);
  map.SetNeighborsTolerance(0.01);
  // The bodies go in by the order of the faces, and the map keeps each of them, so a body's
  // position in the map is also its face's number in the list. The comparison below rests on that.
  for (VEXCell* face : faces) {
    VEXBody* alone = nullptr;
    ASSERT_EQ(CreateBodyFromCell(&factory, face, 1, alone), 1);
    map.AddBody(alone);
  }
  // Sets of two numbers, so neither the order within a pair nor a pair found twice makes a
  // difference.
  std::set<std::set<int>> links, expected;
  for (int i = 1; i <= map.GetNumberOfPairs(); ++i) {
    VEXBody *one = nullptr, *other = nullptr;
    map.GetConnectionOper(i)->GetBody1(one);
    map.GetConnectionOper(i)->GetBody2(other);
    links.insert({map.LocateBody(one), map.LocateBody(other)});
  }
  for (VEXCell* edge : All(body, 1)) {
    VEXListPtrVEXCell around;
    edge->GetUsers(body, around);
    // An edge with two users joins two faces, which makes them former neighbours.
    if (around.Size() == 2)
      expected.insert({faces.Locate(around[1]), faces.Locate(around[2])});
  }
  std::set<std::set<int>> more;
  std::set_difference(links.begin(), links.end(), expected.begin(), expected.end(), std::inserter(more, more.end()));
  // links less more is what was found and also expected. It is as large as expected only if every
  // former neighbour is there.
  EXPECT_EQ(links.size(), expected.size() + more.size()); // none is lost
  // Compares the set itself and not its size, so a failure prints the surplus pairs.
  EXPECT_EQ(more, std::set<std::set<int>>());
}

TEST_F(ConnectionMap, SurfacesAreConnectedAfterASolidToo) {
  VEXKyConnectionTopologyManager map(&factory, nullptr, &data);
  // The first body is a solid, from 50 to 55 on each axis. The map still has to compare the two
  // squares that follow by their borders, and the second finds the first.
  map.AddBody(VEXBodyOf(&factory, BRepPrimAPI_MakeBox(gp_Pnt(50, 50, 50), 5, 5, 5).Shape()));
  map.AddBody(Square(0));
  EXPECT_EQ(map.AddBody(Square(10)), 1);
}
