/*
 * Builds curves and surfaces with the topological operators and measures what comes out: filled
 * contours, skins, blends, joined edges and faces, refused conversions and smoothed points. A test
 * makes its geometry through the fixture's factory, hands it to an operator and runs that. Run is
 * used where the resulting body is enough, Own where the operator must be set up first or
 * questioned afterwards. The cells are then read with All, which counts from 1, and compared with
 * known areas, distances and normals.
 */
#include <BRepCheck_Analyzer.hxx>
#include <Geom_CylindricalSurface.hxx>

#include <ctime>

#include "TopOperators.h"
#include "VEXCloneManager.h"
#include "VEXHybAssemble.h"
#include "VEXKernelBridge.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXMultiSmoothing.h"
#include "VEXSearch.h"
#include "VEXTopBlend.h"
#include "VEXTopConcatenation.h"
#include "VEXTopMeasures.h"
#include "VEXTopPointXYZ.h"
#include "VEXTopSurToNurbsSurOperator.h"
#include "VEXTopologicalFill.h"

namespace {

class SurfaceCreation : public TopOperators {
protected:
  static double AreaOf(const VEXGeometry* object) { return VEXMassProperties3D(object).GetArea(); }
  // The first face stands for the whole body, so the body must have at least one. The cast holds
  // because cells of dimension 2 are faces.
  static VEXSurface* SurfaceOf(const VEXBody* body) { return static_cast<VEXFace*>(All(body, 2)[1])->GetSurface(); }
  // Makes a wire of one edge over the full range of the curve. The operator gets the addresses of
  // locals, which is enough because Run finishes it before they go out of scope.
  VEXBody* WireOn(VEXCurve* curve, short orientation = 1) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    return Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &orientation));
  }
  // The cross product of two unit vectors has the sine of their angle as its length, so normal
  // must have length 1. Opposite normals give 0 as well, which makes the result independent of the
  // side the surface faces.
  static double Slant(const VEXSurface* surface, const VEXMathPoint& at, const VEXMathVector& normal) { // sine
    const auto foot = VEXSearch(surface).Find(at);
    VEXMathDirection here;
    // A point away from the surface would have its normal taken at some other place, so the foot
    // must be close.
    EXPECT_LE(foot.distance, 0.002);
    EXPECT_TRUE(surface->EvalNormal(surface->CreateParam(foot.u, foot.v), here));
    return (VEXMathVector(here.x, here.y, here.z) ^ normal).Norm();
  }
};

} // namespace

TEST_F(SurfaceCreation, AContourIsFilled) {
  const auto spline = [&](const std::array<VEXMathPoint, 3>& poles) {
    return WireOn(factory.CreateNurbsCurve(VEXKnotVector(2), 0, {3, poles.data()}, nullptr));
  };
  VEXPlane* plane = factory.CreatePlane(VEXMathPlane());
  // The line is drawn on the plane and not free in space. The supports below stay null, so the
  // plane under this line is what tangency at the first wire can refer to.
  VEXBody* ground = WireOn(factory.CreatePLine(plane, {0, 0, 0, 0}, {0, 40, 0, 0})); // along x
  // Each wire begins where the one before ends: (40, 0, 0), (40, 40, 10), (0, 40, 10), then back
  // to the origin. The two side curves have their poles next to the ground at z = 0, so they leave
  // it horizontally and do not contradict a face that is tangent to the plane there.
  VEXBody* wires[] = {ground, spline({{{40, 0, 0}, {40, 20, 0}, {40, 40, 10}}}),
                      spline({{{40, 40, 10}, {20, 45, 14}, {0, 40, 10}}}),
                      spline({{{0, 40, 10}, {0, 20, 0}, {0, 0, 0}}})};
  VEXBody* supports[4] = {};
  for (const int continuity : {0, 1}) {
    const auto fill = Own(VEXCreateTopologicalFill(&factory, &data, 4, wires, supports));
    // Wires are numbered from 1, so this speaks of the ground line.
    fill->SetContinuity(1, continuity);
    fill->Run();
    const VEXBody* face = fill->GetResult();
    ASSERT_TRUE(face);
    // One face with four edges means that no wire was split or dropped.
    EXPECT_EQ(All(face, 2).Size(), 1);
    EXPECT_EQ(All(face, 1).Size(), 4);
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(face)).IsValid());
    for (const VEXBody* wire : wires) {
      VEXMathPoint middle;
      // The ends of the wires are shared corners, so the middle of the edge tells more about
      // whether the surface follows it.
      All(wire, 1)[1]->GetCentre(middle);
      EXPECT_LE(VEXSearch(SurfaceOf(face)).Find(middle).distance, 0.001);
    }
    if (continuity == 1) {
      // A sine of 0.01 is a little over half a degree. Without tangency the face may lean at the
      // ground, so the first round is not asked.
      EXPECT_LE(Slant(SurfaceOf(face), {20, 0, 0}, {0, 0, 1}), 0.01);
    }
  }
  const auto through = Own(VEXCreateTopologicalFill(&factory, &data, 4, wires, supports));
  VEXBody* point = Run(VEXCreateTopPointXYZ(&factory, &data, 20, 20, 9));
  auto* vertex = static_cast<VEXVertex*>(All(point, 0)[1]);
  // The same contour again, with an inner point at (20, 20, 9) that the surface has to reach. The
  // vertex is questioned after Run and must lie within 0.01 of that place.
  through->SetPassingPoint(vertex);
  through->Run();
  through->GetPoint(vertex);
  EXPECT_LE(vertex->GetMathPoint().DistanceTo({20, 20, 9}), 0.01);
}

TEST_F(SurfaceCreation, AFaceStandsOnTheTurnedSurfaceItIsMadeOf) {
  VEXCurve* profile = factory.CreateLine(VEXMathPoint(5, 0, 0), VEXMathPoint(5, 0, 1));
  // The limits have to be set before the revolution, for they give it the height 9 that the area
  // below counts on.
  profile->SetLimits({profile->CreateParam(0), profile->CreateParam(9)});
  for (const double angle : {1.0, VEX2PI}) {
    VEXSurface* turned = factory.CreateRevolution(profile, VEXMathLine(VEXMathPoint(), VEXMathK), angle);
    VEXSurLimits limits;
    turned->GetLimits(limits);
    VEXBody* body = Run(VEXCreateTopSkin(&factory, &data, turned, limits));
    // The pointers are compared: the face must use the very surface it was given, not an equal
    // one.
    EXPECT_EQ(SurfaceOf(body), turned);
    // Radius times angle times height: 5 * 1 * 9 = 45 for the part turn, about 282.7 for the full
    // one.
    EXPECT_NEAR(AreaOf(body), 5 * angle * 9, 1e-6);
    VEXCloneManager copies(&factory, 1);
    copies.Add(body);
    copies.Run();
    // The limits are overwritten with those of the copied surface, whose range in u must still be
    // the angle asked for, also for a full turn.
    SurfaceOf(static_cast<VEXBody*>(copies.ReadImage(body)))->GetLimits(limits);
    EXPECT_NEAR(limits.GetHigh().GetU() - limits.GetLow().GetU(), angle, 1e-9);
  }
}

/// Where its borders cross the knots of the surface, no curve in space follows them quite as well as elsewhere.
TEST_F(SurfaceCreation, AFaceLiesWithinSlantedLinesOnASpline) {
  VEXMathGridOfPoints net(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j)
      net(i, j) = {25.0 * i, 25.0 * j, 10 * std::sin(1.3 * i + 5) * std::cos(1.1 * j)};
  // Five poles at degree 2 leave 5 - 2 = 3 spans each way, so there are inner knots for the
  // borders to cross.
  VEXSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(2, 0, 3), VEXKnotVector(2, 0, 3), 0, net, nullptr);
  VEXSurLimits all;
  sheet->GetLimits(all);
  VEXSurParam corners[3];
  // The corners are fractions of the range in u and v. They stay clear of the sheet's own edges,
  // and no two share a value, so none of the three sides follows a line of constant u or v.
  corners[0].SetParam(0.17, 0.05, all);
  corners[1].SetParam(0.95, 0.4, all);
  corners[2].SetParam(0.1, 0.95, all);
  VEXPCurve* borders[3];
  // The remainder closes the triangle: the last border leads from corner 2 back to corner 0.
  for (int i = 0; i < 3; ++i)
    borders[i] = factory.CreatePLine(sheet, corners[i], corners[(i + 1) % 3]);
  const VEXBody* face = Run(VEXCreateTopSkin(&factory, &data, sheet, 3, borders, nullptr, nullptr));
  ASSERT_TRUE(face);
  EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(face)).IsValid());
}

TEST_F(SurfaceCreation, ABlendLeavesItsSupports) {
  VEXBody *low = Square(0), *high = Square(30, 20); // low ends at x = 10, high begins at x = 30
  // Finds the edge whose centre has the given x and lays a new wire on its curve. For low at x =
  // 10 the centres lie at x = 0, 5, 5 and 10, so just one edge fits.
  const auto border = [&](VEXBody* sheet, double x) {
    for (VEXCell* cell : All(sheet, 1)) {
      VEXMathPoint middle;
      cell->GetCentre(middle);
      if (std::abs(middle.x - x) < 1e-6)
        return WireOn(static_cast<VEXEdge*>(cell)->GetCurve()->GetReferenceCurve());
    }
    // Without the cast the two return statements would have different types and the lambda would
    // not compile.
    return static_cast<VEXBody*>(nullptr);
  };
  VEXBody *first = border(low, 10), *second = border(high, 30);
  // The border of high once more, as a free line that runs from y = 10 down to y = 0. The blend
  // has to give the same face whichever way its second wire runs.
  VEXBody* backwards = Line({30, 10, 20}, {30, 0, 20});
  for (VEXBody* other : {second, backwards})
    for (const int level : {0, 1, 2}) {
      const auto blend = Own(VEXCreateTopBlend(&factory, &data, first, other, low, high));
      for (const int i : {1, 2}) {
        // Hands the blend its own proposal back, which must not change the outcome. The sign is
        // turned on purpose further below.
        blend->SetOrientation(i, blend->GetOrientation(i));
        blend->SetContinuity(i, level);
      }
      blend->SetCoupling(3);
      blend->Run();
      const VEXBody* face = blend->GetResult();
      ASSERT_TRUE(face);
      const VEXSurface* surface = SurfaceOf(face);
      // Halfway between the middles of the two borders, (10, 5, 0) and (30, 5, 20).
      EXPECT_LE(VEXSearch(surface).Find({20, 5, 10}).distance, 1e-3); // not twisted, and the same from both sides
      for (const double y : {0.0, 3.0, 10.0}) {
        // A sine cannot exceed 1, so at level 0 this asks just that the border lies on the
        // surface, which Slant checks itself. From level 1 on the blend must leave both squares
        // flat.
        EXPECT_LE(Slant(surface, {10, y, 0}, {0, 0, 1}), level == 0 ? 1 : 1e-4);
        EXPECT_LE(Slant(surface, {30, y, 20}, {0, 0, 1}), level == 0 ? 1 : 1e-4);
      }
      if (level == 0) {
        // At level 0 the face is a flat strip 10 wide that rises 20 over a distance of 20: 10 *
        // 28.284 = 282.84. The smoother levels bend and have another area.
        EXPECT_NEAR(AreaOf(face), 10 * std::hypot(20.0, 20.0), 1e-3);
      }
    }
  const auto twisted = Own(VEXCreateTopBlend(&factory, &data, first, second, nullptr, nullptr));
  twisted->SetOrientation(1, twisted->GetOrientation(1));
  // With one sign turned, y on the first border meets 10 - y on the second. The halfway points
  // then fall together at (20, 5, 10), while (20, 0, 10), which a straight strip would contain, is
  // left at least 1 away.
  twisted->SetOrientation(2, -twisted->GetOrientation(2));
  twisted->Run();
  EXPECT_LE(VEXSearch(SurfaceOf(twisted->GetResult())).Find({20, 5, 10}).distance, 1e-3);
  EXPECT_GE(VEXSearch(SurfaceOf(twisted->GetResult())).Find({20, 0, 10}).distance, 1);
}

TEST_F(SurfaceCreation, EdgesBecomeOne) {
  const VEXMathPoint poles[] = {{0, 0, 0}, {10, 15, 0}, {30, -15, 5}, {40, 0, 0}};
  VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr);
  VEXCurve* twice[] = {curve, curve};
  // Both edges lie on one curve and meet at 0.4, so joining them need not change the shape.
  VEXCrvLimits halves[] = {{curve->CreateParam(0), curve->CreateParam(0.4)},
                           {curve->CreateParam(0.4), curve->CreateParam(1)}};
  short ways[] = {1, 1};
  VEXBody* smooth = Run(VEXCreateTopWire(&factory, &data, 2, twice, halves, ways));
  VEXListPtrVEXBody lines;
  lines.Append(Line({0, 0, 0}, {10, 0, 0}));
  // The second line turns off by about 11 degrees (2 over 10), so a single edge has to deviate
  // from the corner.
  lines.Append(Line({10, 0, 0}, {20, 2, 0}));
  VEXBody* corner = Run(VEXCreateTopAssemble(&factory, &data, lines));
  for (VEXBody* wire : {smooth, corner}) {
    const auto join = Own(VEXCreateTopConcatenateCrvOperator(&factory, &data, wire));
    double least = 0;
    // The operator itself names the least threshold that will do. It is tiny for the cut spline
    // and larger for the corner.
    EXPECT_EQ(join->GetThreshold(least), 0);
    EXPECT_GT(least, 0);
    EXPECT_EQ(least < 0.001, wire == smooth);
    join->SetThreshold(least);
    join->Run();
    EXPECT_EQ(All(join->GetResult(), 1).Size(), 1);
    EXPECT_LE(join->GetDeformation(), least);
    if (wire == corner) {
      // The same operator is run again with a tenth of what it needs, and must refuse instead of
      // returning a poorer edge.
      join->SetThreshold(least / 10);
      EXPECT_THROW(join->Run(), VEXError);
    }
  }
}

TEST_F(SurfaceCreation, FacesBecomeOne) {
  // A cylinder of radius 10 about the z axis. Its u is the angle in radians and its v the height,
  // so an area in parameters times 10 is the area in space.
  VEXSurface* tube =
      factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(new Geom_CylindricalSurface(gp_Ax3(), 10))));
  const auto piece = [&](double from, double to) {
    return Run(
        VEXCreateTopSkin(&factory, &data, tube, VEXSurLimits(tube->CreateParam(from, 0), tube->CreateParam(to, 20))));
  };
  const auto assemble = [&](VEXBody* a, VEXBody* b) {
    VEXListPtrVEXBody pieces;
    pieces.Append(a);
    pieces.Append(b);
    return Run(VEXCreateTopAssemble(&factory, &data, pieces));
  };
  // The shell must hold two faces, which are named to the operator as the pair to join.
  const auto join = [&](VEXBody* shell) {
    return Own(VEXCreateTopConcatenateSurOperator(&factory, &data, shell, static_cast<VEXFace*>(All(shell, 2)[1]),
                                                  static_cast<VEXFace*>(All(shell, 2)[2])));
  };
  // The pieces meet along the line at angle 1, and Check answers 0 for a pair that can be joined.
  const auto round = join(assemble(piece(0, 1), piece(1, 1.5)));
  EXPECT_EQ(round->Check(), 0);
  round->SetThreshold(0.001);
  round->Run();
  EXPECT_EQ(All(round->GetResult(), 2).Size(), 1);
  EXPECT_LE(round->GetDeformation(), 0.001);
  EXPECT_NEAR(AreaOf(round->GetResult()), 10 * 1.5 * 20, 0.01);
  // The squares end at x = 10 and begin at x = 50, so they have no edge in common.
  EXPECT_EQ(join(assemble(Square(0), Square(50)))->Check(), 1);

  // Faces of which one ends in a point and the other has a hole.
  const auto cut = [&](const std::vector<std::pair<double, double>>& corners, double hole) {
    std::vector<VEXPCurve*> sides;
    // Draws the sides as lines in the parameters of the tube; the remainder leads the last corner
    // back to the first.
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const auto [u, v] = corners[i];
      const auto [nextU, nextV] = corners[(i + 1) % corners.size()];
      sides.push_back(factory.CreatePLine(tube, tube->CreateParam(u, v), tube->CreateParam(nextU, nextV)));
    }
    // The angle of the hole's centre also says whether there is one, so 0 means none. The radius
    // 0.2 is measured in parameters, not in space.
    if (hole > 0)
      sides.push_back(factory.CreatePCircle(tube, tube->CreateParam(hole, 10), 0.2));
    return Run(VEXCreateTopSkin(&factory, &data, tube, static_cast<int>(sides.size()), sides.data(), nullptr, nullptr));
  };
  // The triangle runs along the common side upwards and the rectangle downwards, as neighbouring
  // faces do.
  const auto trimmed = join(assemble(cut({{0, 10}, {1, 0}, {1, 20}}, 0), cut({{1, 0}, {2, 0}, {2, 20}, {1, 20}}, 1.5)));
  ASSERT_EQ(trimmed->Check(), 0);
  trimmed->Run();
  EXPECT_EQ(All(trimmed->GetResult(), 2).Size(), 1);
  // The common side disappears: two sides of the triangle, three of the rectangle and the circle
  // remain.
  EXPECT_EQ(All(trimmed->GetResult(), 1).Size(), 6);
  // In parameters the triangle has 1 * 20 / 2 = 10, the rectangle 20, and the hole takes off
  // 0.126. Times the radius this is about 298.7.
  EXPECT_NEAR(AreaOf(trimmed->GetResult()), 10 * (10 + 20 - M_PI * 0.04), 0.01);
}

/// Whatever smoothness is asked for, two attempts tell.
TEST_F(SurfaceCreation, WhatCannotBecomeASplineIsRefusedSoon) {
  VEXMathGridOfPoints poles(9, 9);
  for (int i = 0; i < 9; ++i)
    for (int j = 0; j < 9; ++j)
      poles(i, j) = {5.0 * i, 5.0 * j, 10 * std::sin(i * 1.9) * std::cos(j * 1.7)};
  // Nine poles at degree 3 make 9 - 3 = 6 spans each way, while the converter below is allowed 4.
  // With waves this high it cannot come within 0.001.
  VEXSurface* wave = factory.CreateNurbsSurface(VEXKnotVector(3, 0, 6), VEXKnotVector(3, 0, 6), 0, poles, nullptr);
  VEXSurLimits limits;
  wave->GetLimits(limits);
  VEXBody* sheet = Run(VEXCreateTopSkin(&factory, &data, wave, limits));
  const auto timeWith = [&](int continuity) {
    const auto converter = Own(VEXCreateTopSurToNurbsSurOperator(&factory, &data, sheet, VEXListPtrVEXCell()));
    converter->SetTolerance(0.001);
    converter->SetContinuity(continuity);
    converter->SetMaxSegmentsU(4);
    converter->SetMaxSegmentsV(4);
    // Processor time is not lengthened by waiting for other programs. The two times are just
    // compared, so they need no conversion to seconds.
    const std::clock_t start = std::clock();
    EXPECT_THROW(converter->Run(), VEXError);
    return double(std::clock() - start);
  };
  // A first run whose time is dropped, so that one-time costs do not count against either of the
  // two compared.
  timeWith(0);
  const double loose = timeWith(0), smooth = timeWith(1);
  EXPECT_LE(smooth, 1.5 * loose);
}

TEST_F(SurfaceCreation, PointsBecomeAWire) {
  VEXMathSetOfPointsND set(3);
  for (int i = 0; i <= 30; ++i)
    set.AddPoint({double(i), 5 * std::sin(i / 5.0), 0});
  const auto smooth = Own(VEXCbtCreateMultiSmoothing(&factory, &data, 1, &set, 0));
  smooth->SetMaxDegree(9);
  smooth->SetMaxArcs(1);
  smooth->SetTolerance(1, 0.01);
  // Points count from 1, so these are the ones at x = 0, 15 and 30: both ends and the middle.
  for (const int i : {1, 16, 31}) {
    smooth->SetPointConstraint(1, i);
    smooth->SetImposed(1, i);
  }
  const VEXMathVector up(0, 2, 0);
  smooth->SetTangent(1, 1, &up, 1);
  // The 4 is a radius, as the curvature of 1 / 4 = 0.25 expected below shows.
  smooth->SetCurvature(1, 1, 4, {1, 0, 0});
  smooth->SetParameterization(1, 0.25);
  smooth->SetIterations(2);
  smooth->Run();
  ASSERT_EQ(All(smooth->GetResult(), 1).Size(), 1);
  const VEXCurve* curve = static_cast<VEXEdge*>(All(smooth->GetResult(), 1)[1])->GetCurve()->GetReferenceCurve();
  VEXCrvEvalResult start;
  curve->Eval({0, 0, 0}, EvalUpToSecondDerivative, start);
  // The tangent was given with length 2, but just its direction is compared: no part of it may
  // point along x.
  EXPECT_NEAR(start.first.x / start.first.Norm(), 0, 1e-7);
  // Curvature is the length of first x second derivative over the cube of the speed, which does
  // not depend on the parameterization.
  EXPECT_NEAR((start.first ^ start.second).Norm() / std::pow(start.first.Norm(), 3), 0.25, 1e-6);
  // Point 16 has i = 15, hence sin(15 / 5) = sin(3). An imposed point is met far closer than the
  // tolerance of 0.01.
  EXPECT_LE(VEXSearch(curve).Find({15, 5 * std::sin(3.0), 0}).distance, 1e-7);
}
