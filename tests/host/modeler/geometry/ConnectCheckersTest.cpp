/*
 * Tests the checkers that measure gap, angle and curvature where two surfaces, two curves, or a
 * curve and a surface meet. For surfaces, the fixture builds strips with a border and a sense,
 * joins the two borders into an edge curve, and hands all of it to a checker. A checker has to run
 * before its results are read. One test measures the largest gap of an edge curve without a
 * checker, and the curve tests wrap single curves as edge curves instead of joining them.
 */
#include <gtest/gtest.h>

#include <Geom_CylindricalSurface.hxx>
#include <Geom_SphericalSurface.hxx>

#include "VEXConnectCheckerInterfaceOfCurveSurface.h"
#include "VEXConnectCheckerInterfaceOfCurves.h"
#include "VEXConnectCheckerInterfaceOfSurfaces.h"
#include "VEXEdgeCurveQuality.h"
#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXTryConfusionCrvCrv.h"
#include "host/modeler/geometry/RoundLid.h"

namespace {

class ConnectCheckers : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  /// A strip 50 long in y that leaves the y axis at z = 0 upwards by an angle, 20 wide; bent or straight.
  struct Strip {
    VEXSurface* surface;
    VEXPCurve* border;
    short sense; // so that normal × border leads into it
  };
  // u leads away from the border and v runs along it. An angle of 0 lies towards positive x and pi
  // towards negative x, so Flat(0) and Flat(VEXPI) continue each other. Going backwards swaps the
  // ends in y, which also turns the normal around, while the strip covers the same place.
  Strip Flat(double angle, double shift = 0, bool backwards = false) {
    VEXMathGridOfPoints grid(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {20 * i * std::cos(angle), 50.0 * (backwards ? 1 - j : j), 20 * i * std::sin(angle) + shift};
    VEXSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
    return Along(surface, 0, 0, 1);
  }
  /// A piece of a tube that leaves along x, bending up or down.
  Strip Bent(double radius, bool isUp, bool isLeft) {
    // The axis is one radius above or below the y axis and the reference direction points back at
    // it, so the ruling at u = 0 is the y axis itself and meets the border of a flat strip.
    const gp_Ax3 place(gp_Pnt(0, 0, isUp ? radius : -radius), gp::DY(), isUp ? -gp::DZ() : gp::DZ());
    VEXSurface* surface =
        factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(new Geom_CylindricalSurface(place, radius))));
    VEXMathVector du, dv;
    surface->EvalFirstDeriv(surface->CreateParam(0, 0), du, dv);
    // Where x falls as u rises, the left piece is the one towards high u; otherwise it is the one
    // towards low u.
    return Along(surface, 0, 0, 50, (du.x < 0) == isLeft);
  }
  // Makes a border at constant u and works out its sense. The v derivative stands for the
  // direction of the border, so from has to be less than to.
  Strip Along(VEXSurface* surface, double u, double from, double to, bool leadsToHighU = true) {
    VEXPCurve* border = factory.CreatePLine(surface, surface->CreateParam(u, from), surface->CreateParam(u, to));
    VEXMathDirection normal;
    VEXMathVector du, dv;
    surface->EvalNormal(surface->CreateParam(u, from), normal);
    surface->EvalFirstDeriv(surface->CreateParam(u, from), du, dv);
    // The normal is asked of the surface and not assumed to be du × dv, so the sense fits
    // whichever way the surface reports it.
    const VEXMathVector into = VEXMathVector(normal.x, normal.y, normal.z) ^ dv;
    return {surface, border, (into * du > 0) == leadsToHighU ? short(1) : short(-1)};
  }
  // Joins the whole of both curves with a tolerance of 2, wide enough for the gaps of up to about
  // 1.8 used here. The search object ends with this statement, while the edge curve and its points
  // live on.
  VEXEdgeCurve* Join(VEXCurve* a, VEXCurve* b, VEXPointOnEdgeCurve*& start, VEXPointOnEdgeCurve*& end) {
    VEXCrvLimits la, lb;
    a->GetLimits(la);
    b->GetLimits(lb);
    return std::unique_ptr<VEXTryConfusionCrvCrv>(VEXCreateTryConfusionCrvCrv(&factory, nullptr, a, la, b, lb, 2))
        ->GetEdgeCurve(start, end);
  }
};

} // namespace

TEST_F(ConnectCheckers, SurfacesAreMeasuredWhicheverWayTheyRun) {
  const double right = VEXPIBY2;
  // The angle is how far the joint is from going on smoothly: 0 for strips that continue each
  // other, pi for one folded onto the other. The curvature is relative, the difference over the
  // mean size: for tubes of 10 and 20 it is 0.05 / 0.075 = 0.667, and for a plane against a tube,
  // or for opposite bends, it is 2.
  const struct {
    const char* name;
    Strip a, b;
    double gap, angle, curvature;
    bool overlap;
  } cases[] = {{"a right angle", Flat(0), Flat(right), 0, right, 0, false},
               {"a right angle, backwards", Flat(0), Flat(right, 0, true), 0, right, 0, false},
               {"a flat joint", Flat(0), Flat(VEXPI), 0, 0, 0, false},
               {"a flat joint with a gap", Flat(0), Flat(VEXPI, 0.5), 0.5, 0, 0, false},
               {"folded back", Flat(0), Flat(0), 0, VEXPI, 0, true},
               {"a slight bend", Flat(0), Flat(VEXPI - 0.01, 0, true), 0, 0.01, 0, false},
               {"a tube onto a plane", Flat(0), Bent(10, true, true), 0, 0, 2, false},
               {"two tubes", Bent(10, true, false), Bent(20, true, true), 0, 0, 2 * 0.05 / 0.15, false},
               {"one tube", Bent(10, true, false), Bent(10, true, true), 0, 0, 0, false},
               {"an S", Bent(10, true, false), Bent(10, false, true), 0, 0, 2, false}};
  for (const auto& c : cases) {
    VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
    VEXEdgeCurve* edge = Join(c.a.border, c.b.border, start, end);
    ASSERT_TRUE(edge) << c.name;
    // How many places each type of discretization measures, in the order of the types; the arrays
    // read below are walked to these lengths.
    const int numbers[] = {5, 15, 30, 45};
    for (int type = 0; type < 4; ++type) {
      const std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces> checker(
          VEXCreateConnectChecker(&factory, nullptr, edge, c.a.surface, c.b.surface, nullptr, nullptr, nullptr, nullptr,
                                  start, end, c.a.border, c.b.border, c.a.sense, c.b.sense, 1, 1));
      checker->SetTypeOfDiscretization(type);
      checker->SetExactG1MinMaxMode(type == 3, 1);
      EXPECT_FALSE(checker->IsRunOK());
      checker->Run();
      ASSERT_TRUE(checker->IsRunOK());
      double *gap, *p1, *p2, *angle, *point, *vector, *curvature, *at, *up;
      unsigned char *overlap, *convexity;
      checker->GetAllPoints(gap, p1, p2);
      checker->GetAllTangency(angle, point, vector);
      checker->GetAllCurvatureAndConvexities(curvature, convexity, at, up);
      checker->GetOverlap(overlap);
      // The joints are the same all along the edge, so each place has to give the same values.
      // Points and vectors take three doubles each, hence the steps of 3.
      for (int i = 0; i < numbers[type]; ++i) {
        EXPECT_NEAR(gap[i], c.gap, 1e-6) << c.name;
        EXPECT_NEAR(angle[i], c.angle, 1e-6) << c.name;
        EXPECT_NEAR(curvature[i], c.curvature, 1e-6) << c.name;
        EXPECT_EQ(overlap[i], c.overlap) << c.name;
        EXPECT_NEAR(VEXMathPoint(p1 + 3 * i).DistanceTo(VEXMathPoint(p2 + 3 * i)), c.gap, 1e-6);
        EXPECT_NEAR(VEXMathVector(vector + 3 * i).Norm(), 1, 1e-9);
      }
      // The getters hand over arrays that the caller has to delete. The two of unsigned char have
      // another type and can't share this loop.
      for (double* array : {gap, p1, p2, angle, point, vector, curvature, at, up})
        delete[] array;
      delete[] overlap;
      delete[] convexity;
      double min, max;
      VEXMathPoint points[2];
      VEXMathVector vectors[2];
      checker->GetMinMaxAngle(min, max, points, vectors);
      EXPECT_NEAR(max, c.angle, 1e-6) << c.name;
    }
  }
}

TEST_F(ConnectCheckers, AFlatJointStaysFlatWhereABorderTurnsAtItsEnd) {
  const Strip sheet = Flat(0);
  VEXMathGridOfPoints grid(2, 2);
  for (int i = 0; i < 4; ++i)
    grid(i / 2, i % 2) = {-100.0 * (i / 2), 100.0 * (i % 2), 0};
  VEXSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
  for (const bool isBack : {false, true})
    for (const double turn : {0.4, -0.3}) { // less and more than a right angle
      // The border runs 50 along the sheet, up to (0, 50), and then turns off: to (-40, 80) for
      // 0.4, about 53 degrees, or to (-30, 27.5) for -0.3, about 127 degrees. Only the first part
      // is shared with the sheet, so the stretch ends right at the corner. The second array holds
      // the same poles in reverse.
      const double uv[] = {0, 0, 0, 0.5, std::abs(turn), 0.5 + turn * 0.75}, vu[] = {uv[4], uv[5], 0, 0.5, 0, 0};
      VEXPCurve* border = factory.CreatePNurbs(VEXKnotVector(1, 0, 2), 0, isBack ? vu : uv, nullptr, surface);
      // A reversed border has the surface on its other side, so the sense changes sign with it.
      const auto sense = static_cast<short>(Along(surface, 0, 0, 1).sense * (isBack ? -1 : 1));
      VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
      VEXEdgeCurve* edge = Join(sheet.border, border, start, end);
      // Each surface takes both roles, so the turning border is once the first and once the
      // second.
      for (const bool isFirst : {false, true}) {
        const Strip other{surface, border, sense}, &a = isFirst ? other : sheet, &b = isFirst ? sheet : other;
        const std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces> checker(
            VEXCreateConnectChecker(&factory, nullptr, edge, a.surface, b.surface, nullptr, nullptr, nullptr, nullptr,
                                    start, end, a.border, b.border, a.sense, b.sense, 1, 1));
        checker->Run();
        // No angle reaches 9, so a checker that leaves these untouched fails the comparison below.
        double least = 9, most = 9;
        VEXMathPoint points[2];
        VEXMathVector vectors[2];
        checker->GetMinMaxAngle(least, most, points, vectors);
        EXPECT_LT(most, 1e-6) << isBack << turn << isFirst;
      }
    }
}

/// Up a meridian a ball goes on as a tube. At the pole rounding alone says where the ball's normal looks.
TEST_F(ConnectCheckers, ABorderIsSmoothUpToAPole) {
  const auto hold = [&](const Handle(Geom_Surface) & surface) {
    return factory.Hold<VEXSurface>(VEXWrap(&factory, surface));
  };
  VEXSurface* ball = hold(new Geom_SphericalSurface(gp_Ax3(), 10));
  // The axis along -y puts u = 0 at (10, 0, 0) and a quarter turn at (0, 0, 10), so the tube
  // passes through the same quarter circle as the meridian of the ball, and both normals are
  // radial there.
  VEXSurface* tube = hold(new Geom_CylindricalSurface(gp_Ax3(gp::Origin(), -gp::DY(), gp::DX()), 10));
  // Tells whether normal × border looks towards positive y. It is taken at the start of the
  // border, far from the pole, where the normal is certain.
  const auto leadsToRight = [](VEXSurface* surface, VEXPCurve* border) {
    VEXMathDirection normal;
    surface->EvalNormal(surface->CreateParam(0, 0), normal);
    return (VEXMathVector(normal) ^ border->EvalFirstDeriv(border->CreateParam(0))).y > 0 ? short(1) : short(-1);
  };
  VEXPCurve* across = factory.CreatePLine(tube, tube->CreateParam(0, 0), tube->CreateParam(VEXPIBY2, 0));
  // The last value below a quarter turn, the quarter turn itself and the next above it. The u
  // derivative shrinks with the cosine of v and changes sign past the pole, so the computed normal
  // may flip although the surface is smooth.
  for (const double pole : {std::nextafter(VEXPIBY2, 0), VEXPIBY2, std::nextafter(VEXPIBY2, 2)}) {
    VEXPCurve* up = factory.CreatePLine(ball, ball->CreateParam(0, 0), ball->CreateParam(0, pole));
    VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
    VEXEdgeCurve* edge = Join(up, across, start, end);
    // The sense of the tube is negated, because ball and tube have to lie on opposite sides of the
    // shared border to continue each other.
    const std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces> checker(
        VEXCreateConnectChecker(&factory, nullptr, edge, ball, tube, nullptr, nullptr, nullptr, nullptr, start, end, up,
                                across, leadsToRight(ball, up), static_cast<short>(-leadsToRight(tube, across)), 1, 1));
    checker->Run();
    double least = 9, most = 9;
    VEXMathPoint points[2];
    VEXMathVector vectors[2];
    checker->GetMinMaxAngle(least, most, points, vectors);
    EXPECT_LT(most, 1e-3);
  }
}

TEST_F(ConnectCheckers, ARoundLidIsSmoothAtItsFlatCorners) {
  const RoundLid round;
  VEXSurface* lid = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, round.lid, nullptr);
  VEXSurface* next = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(2), 0, round.next, nullptr);
  // The sense is left at 0 because the checker below is created without senses.
  const Strip a{lid, factory.CreatePLine(lid, {0, 1, 0, 0}, {0, 1, 0, 1}), 0},
      b{next, factory.CreatePLine(next, {0, 0, 0, 0}, {0, 0, 0, 1}), 0};
  VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
  VEXEdgeCurve* edge = Join(a.border, b.border, start, end);
  const std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces> checker(
      VEXCreateConnectChecker(&factory, nullptr, edge, a.surface, b.surface, start, end, a.border, b.border, 1, 1));
  checker->Run();
  double least = 9, most = 9;
  VEXMathPoint points[2];
  VEXMathVector vectors[2];
  checker->GetMinMaxAngle(least, most, points, vectors);
  EXPECT_LT(most, 1e-3);
}

TEST_F(ConnectCheckers, WithoutSensesASurfaceLeavesItsBorder) {
  // The upright strip runs backwards, so its border goes against the other one. With no senses
  // passed, the checker has to work out the sides from the surfaces and borders alone.
  const Strip flat = Flat(0), upright = Flat(VEXPIBY2, 0, true);
  VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
  VEXEdgeCurve* edge = Join(flat.border, upright.border, start, end);
  const std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces> checker(VEXCreateConnectChecker(
      &factory, nullptr, edge, flat.surface, upright.surface, start, end, flat.border, upright.border, 1, 1));
  checker->Run();
  double min, max;
  VEXMathPoint points[2];
  VEXMathVector vectors[2];
  checker->GetMinMaxAngle(min, max, points, vectors);
  // The joint is the same along the whole edge, so the least and the greatest angle are both a
  // right angle.
  EXPECT_NEAR(min, VEXPIBY2, 1e-9);
  EXPECT_NEAR(max, VEXPIBY2, 1e-9);
}

TEST_F(ConnectCheckers, TheWorstPlaceIsFoundBetweenTheSamples) {
  // The first curve lies on the x axis, so the gap is the height of the second. Only its third
  // pole is raised, which gives 4 * 3 t² (1 - t), greatest at t = 2/3: about 1.78, just within the
  // tolerance of Join.
  const VEXMathPoint straight[] = {{0, 0, 0}, {100, 0, 0}}, bulge[] = {{0, 0, 0}, {50, 0, 0}, {63, 4, 0}, {100, 0, 0}};
  VEXCurve *a = factory.CreateNurbsCurve(VEXKnotVector(1), 0, {2, straight}, nullptr),
           *b = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, bulge}, nullptr);
  VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
  VEXEdgeCurve* edge = Join(a, b, start, end);
  VEXEdgeCurveQuality quality(&factory, edge, start, end, a, b);
  // Has to come before the gap is computed, as it asks for the search between the samples that
  // this test is about.
  quality.SetReconvergeMaxGap();
  VEXCrvParam where;
  EXPECT_NEAR(quality.ComputeMaxGap(&where), 4 * 4.0 / 9, 0.001); // 3 t² (1 - t) is 4/9 at most
}

TEST_F(ConnectCheckers, CurvesAreMeasuredAtTheirEnds) {
  // The first curve ends at the origin and the others begin there, except for the one that starts
  // 0.5 above it.
  const VEXMathPoint line[] = {{-10, 0, 0}, {0, 0, 0}}, up[] = {{0, 0, 0}, {0, 0, 10}},
                     on[] = {{0, 0, 0.5}, {9, 0, 0.5}},
                     bend[] = {{0, 0, 0}, {5, 0, 0}, {10, 5, 0}}, // curvature 0.1 at its start
      still[] = {{0, 0, 0}, {0, 0, 0}, {0, 5, 0}};
  const auto curve = [&](const VEXMathPoint* poles, int n) {
    return factory.CreateNurbsCurve(VEXKnotVector(n - 1), 0, {n, poles}, nullptr);
  };
  const struct {
    const char* name;
    VEXCurve* second;
    double distance, angle, curvature;
    int overlap;
  } cases[] = {{"straight on", curve(on, 2), 0.5, 0, 0, 0},
               {"a corner", curve(up, 2), 0, VEXPIBY2, 0, 0},
               {"a bend", curve(bend, 3), 0, 0, 2, 0},
               {"a curve that stands still there", curve(still, 3), 0, VEXPIBY2, 0, 0}};
  VEXCurve* first = curve(line, 2);
  // Wraps one curve as an edge curve with a single member, without limits and with sense 1, since
  // the checkers take edge curves.
  const auto alone = [&](VEXCurve* member) {
    VEXListPtrVEXCurve members;
    VEXRawCollint senses;
    members.Append(member);
    senses.Append(1);
    const auto made = VEXVar<VEXEdgeCurve>::Take(new VEXEdgeCurve);
    made->SetCurves(members, nullptr, senses);
    return factory.Hold<VEXEdgeCurve>(made);
  };
  // The cast relies on the point being made on an edge curve; on a plain curve it would not hold.
  const auto point = [&](VEXEdgeCurve* on, double t) {
    return static_cast<VEXPointOnEdgeCurve*>(factory.CreatePointOnCurve(on, on->CreateParam(t)));
  };
  for (const auto& c : cases) {
    VEXEdgeCurve *a = alone(first), *b = alone(c.second);
    VEXPointOnEdgeCurve *endsA[] = {point(a, 0), point(a, 1)}, *endsB[] = {point(b, 0), point(b, 1)};
    // The last two arguments choose where the curves meet: the end of the first and the start of
    // the second.
    const std::unique_ptr<VEXConnectCheckerInterfaceOfCurves> checker(
        VEXCreateConnectChecker(&factory, nullptr, a, endsA, 1, b, endsB, 1, endsA[1], endsB[0]));
    checker->Run();
    ASSERT_TRUE(checker->IsRunOK());
    EXPECT_NEAR(checker->GetDistance(), c.distance, 1e-9) << c.name;
    EXPECT_NEAR(checker->GetAngle(), c.angle, 1e-9) << c.name;
    // Relative as for surfaces: the line has 0 and the bend 0.1, which gives 0.1 / 0.05 = 2.
    EXPECT_NEAR(checker->GetCurvature(), c.curvature, 1e-9) << c.name;
    EXPECT_EQ(checker->GetOverlap(), c.overlap) << c.name;
    EXPECT_FALSE(checker->IsSingular(0));
    // Compares with the last case by its index, so the curve that stands still has to stay at
    // index 3.
    EXPECT_EQ(checker->IsSingular(1), c.second == cases[3].second) << c.name;
  }
  // The ball has its top at the origin. Its axis lies along y, which keeps the poles away from the
  // point that is measured.
  const gp_Ax3 below(gp_Pnt(0, 0, -5), gp::DY());
  VEXSurface* ball =
      factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(new Geom_SphericalSurface(below, 5))));
  for (const bool isUpright : {true, false}) {
    VEXEdgeCurve* edge = alone(curve(isUpright ? up : line, 2));
    VEXPointOnEdgeCurve* ends[] = {point(edge, 0), point(edge, 1)};
    // The upright line touches the ball with its start and the level one with its end, so the
    // index of the point changes with the case.
    const std::unique_ptr<VEXConnectCheckerInterfaceOfCurveSurface> checker(
        VEXCreateConnectChecker(&factory, nullptr, edge, ends, ends[isUpright ? 0 : 1], ball, nullptr));
    checker->Run();
    ASSERT_TRUE(checker->IsRunOK());
    EXPECT_NEAR(checker->GetDistance(), 0, 1e-9);
    // The angle is taken against the tangent plane: a line standing on the ball has a right angle,
    // one that grazes it has 0.
    EXPECT_NEAR(checker->GetAngle(), isUpright ? VEXPIBY2 : 0, 1e-6);
    double curvature;
    unsigned char convexity;
    checker->GetCurvatureAndConvexity(curvature, convexity);
    // The level line has no curvature while the ball has 1/5 along it, so the relative difference
    // is 0.2 / 0.1 = 2.
    EXPECT_NEAR(curvature, isUpright ? 0 : 2, 1e-6);
  }
}
