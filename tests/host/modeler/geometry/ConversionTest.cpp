/*
 * Turns curves and surfaces into splines and measures how far the results lie from their sources.
 * The fixture builds the sources in the factory, an operator makes the spline, and sampling on the
 * kernel's geometry gives the distance, either at equal parameters or to the nearest place. Exact
 * conversions are held to rounding, fitted ones to the tolerance asked for, and deviations that
 * operators report are compared with measured ones. The last test counts the factory's objects to
 * see who keeps what.
 */
#include <gtest/gtest.h>

#include <Geom_OffsetSurface.hxx>
#include <Geom_SphericalSurface.hxx>

#include "VEXConvertCrvToNurbsCrv.h"
#include "VEXCrvFittingToNupbsArc.h"
#include "VEXCrvFittingToNurbsCrv.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXSegmentation.h"
#include "VEXSurFittingToNurbsSur.h"

namespace {

class Conversion : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  template <class T> static std::unique_ptr<T> Own(T* made) { return std::unique_ptr<T>(made); }

  // One new knot per arc, so the curve has degree + arcs control points: degree 3 with 4 arcs has
  // 7. The range is 0 to 1.
  VEXNurbsCurve* Curve(int degree, int arcs) {
    std::vector<VEXMathPoint> poles;
    for (int i = 0; i < degree + arcs; ++i)
      poles.push_back({10.0 * i, 8 * std::sin(1.7 * i), 5 * std::cos(1.1 * i)});
    return factory.CreateNurbsCurve({degree, 0, arcs}, 0, {degree + arcs, poles.data()}, nullptr);
  }
  VEXSurface* Ball() {
    return factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(new Geom_SphericalSurface(gp_Ax3(), 40))));
  }
  VEXNurbsSurface* Waves() {
    VEXMathGridOfPoints grid(6, 5);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 5; ++j)
        grid(i, j) = {10.0 * i, 12.0 * j, 4 * std::sin(i * 1.3 + j)};
    return factory.CreateNurbsSurface(VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 2), 0, grid, nullptr);
  }
  VEXPNurbs* Wandering(VEXSurface* on) {
    const double uv[] = {0.1, 0.1, 0.6, 0.9, 0.3, 0.2, 0.9, 0.8};
    return factory.CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, on);
  }

  /// How far the kernel's points of one curve lie from the other, at the same parameters or anywhere.
  static double Off(const VEXCurve* from, const VEXCrvLimits& limits, const VEXCurve* to, bool sameParameters = false) {
    // The first curve is sampled at 201 even steps and the largest distance to the second is
    // returned. It works only that way round: a second curve that runs on beyond the first is not
    // noticed.
    const Handle(Adaptor3d_Curve) a = VEXAdaptor(from, limits), b = VEXAdaptor(to);
    const auto at = [](const Adaptor3d_Curve& curve, int i, int n) {
      return VEXFromKernel(
          curve.Value(curve.FirstParameter() + (curve.LastParameter() - curve.FirstParameter()) * i / n));
    };
    double worst = 0;
    for (int i = 0; i <= 200; ++i) {
      const VEXMathPoint p = at(*a, i, 200);
      double nearest = p.DistanceTo(at(*b, i, 200));
      for (int k = 0; k < 2000 && !sameParameters; ++k) {
        const VEXMathPoint low = at(*b, k, 2000), high = at(*b, k + 1, 2000); // the chord between them
        const VEXMathVector chord = high - low;
        // The clamp keeps the foot between the ends of the chord, so the distance is to the piece
        // and not to the endless line through it.
        nearest =
            std::min(nearest, p.DistanceTo(low + chord * std::clamp((p - low) * chord / chord.SquareNorm(), 0.0, 1.0)));
      }
      worst = std::max(worst, nearest);
    }
    return worst;
  }
  static VEXCrvLimits Whole(const VEXCurve* curve) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    return limits;
  }
};

} // namespace

TEST_F(Conversion, EveryCurveHasANurbsCurveInItsPlace) {
  VEXCurve* arc = factory.CreateCircle(VEXMathPlane(VEXMathO, VEXMathI, VEXMathJ), 30);
  arc->SetLimits({arc->CreateParam(1), arc->CreateParam(4)});
  VEXNurbsSurface* waves = Waves();
  const VEXVar<VEXSimCurve> edge = VEXVar<VEXSimCurve>::Take(new VEXSimCurve); // a part of a longer curve
  VEXNurbsCurve* longer = Curve(3, 4);
  VEXListPtrVEXCurve members;
  members.Append(longer);
  VEXRawCollint orientations;
  orientations.Append(1);
  const VEXCrvLimits stretch(longer->CreateParam(0.3), longer->CreateParam(0.8));
  edge->SetCurves(members, &stretch, orientations);
  // toSpace leads to Set3DMode, which matters for a source on a surface. exact marks what a spline
  // can reproduce: a cubic on a plane stays a cubic, while on the bicubic waves it would need
  // degree 3 * (3 + 3) = 18, so there the tolerance is what counts.
  const struct {
    const char* name;
    VEXCurve* curve;
    bool toSpace, exact;
  } cases[] = {
      {"arc", arc, false, true},
      {"spline", Curve(4, 5), true, true},
      {"edge", edge, true, true},
      {"on a surface", Wandering(waves), false, true},
      {"from a surface", Wandering(waves), true, false},
      {"from a plane", Wandering(factory.CreatePlane(VEXMathPlane({1, 2, 3}, VEXMathJ, VEXMathK))), true, true},
      {"from a border", factory.CreatePLine(waves, {0, 1, 0, 1}, {0, 1, 0, 0}), true, true},
      {"from a circle on a ball", factory.CreatePCircle(Ball(), {0, 2, 0, 0.3}, 0.5), true, false}};
  for (const auto& c : cases) {
    const double tolerance = 0.001;
    auto fitting = Own(CreateCrvFittingToNurbsCrv(&factory, c.curve, tolerance, 0, 1));
    if (c.toSpace)
      fitting->Set3DMode();
    ASSERT_EQ(fitting->Run(), 0) << c.name;
    // The form is the caller's to delete; the curve is made from it in the factory.
    const std::unique_ptr<VEXMathNurbsMultiForm> form(fitting->GetNurbs());
    VEXCurve* nurbs = form->ConvertToNurbsCurve(&factory);
    EXPECT_EQ(dynamic_cast<VEXPCurve*>(nurbs) != nullptr, dynamic_cast<VEXPCurve*>(c.curve) && !c.toSpace) << c.name;
    // The arc of radius 30 over 3 radians is 90 long, so its 2000 chords are about 0.045 long and
    // bulge by 0.045 * 0.045 / (8 * 30), about 8e-6. That is why exact cases are allowed 1e-5 here
    // and 1e-9 below.
    EXPECT_LE(Off(c.curve, Whole(c.curve), nurbs), c.exact ? 1e-5 : tolerance) << c.name; // as far as chords can tell
    for (const double ratio : {0.0, 0.2, 0.55, 1.0}) {
      VEXCrvParam own;
      own.SetParam(ratio, Whole(c.curve));
      // The spline may run at another pace, so the source's parameter is translated before the
      // points are compared.
      const VEXMathPoint there = nurbs->EvalPoint(nurbs->CreateParam(fitting->GetCorrespondingParam(own)));
      EXPECT_LE(there.DistanceTo(c.curve->EvalPoint(own)), c.exact ? 1e-9 : tolerance) << c.name << " " << ratio;
    }
  }
}

TEST_F(Conversion, ArcsMayRunBeyondOneTurn) {
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane(), 10);
  VEXPCircle* onWaves = factory.CreatePCircle(Waves(), {0, 0.5, 0, 0.5}, 0.3);
  // A turn ends at about 6.283: the ranges lie beyond it, cross it, start below zero, and cover
  // one whole turn from 20. The result has to keep these very parameters instead of coming back
  // into the first turn.
  for (VEXCurve* curve : {circle, static_cast<VEXCurve*>(onWaves)})
    for (const auto& [low, high] : {std::pair(7.0, 9.0), {5.0, 8.0}, {-3.0, 1.0}, {20.0, 20.0 + VEX2PI}}) {
      curve->SetLimits(VEXCrvLimits(curve->CreateParam(low), curve->CreateParam(high)));
      // The operator is deleted at the end of this line; the curve it handed out stays with the
      // factory.
      const VEXCurve* made = Own(CreateConvertCrvToNurbsCrv(&factory, curve, 0))->GetCurve();
      ASSERT_TRUE(made) << low;
      VEXCrvLimits limits;
      made->GetLimits(limits);
      EXPECT_NEAR(limits.GetLow().GetParam(), low, 1e-9);
      EXPECT_NEAR(limits.GetHigh().GetParam(), high, 1e-9);
      for (const double at : {low, high})
        EXPECT_LE(made->EvalPoint(made->CreateParam(at)).DistanceTo(curve->EvalPoint(curve->CreateParam(at))), 1e-9);
      EXPECT_LE(Off(curve, limits, made), 1e-3) << low;
    }
}

TEST_F(Conversion, PointsKeepTheirParametersWhenAsked) {
  VEXPCircle* circle = factory.CreatePCircle(Waves(), {0, 0.5, 0, 0.5}, 0.3);
  auto exact = Own(CreateConvertCrvToNurbsCrv(&factory, circle, 1));
  EXPECT_GT(Off(circle, Whole(circle), exact->GetCurve(), true), 0.01); // the same circle at another pace
  // A rational circle is exact in shape but uneven in pace. With this option, which takes effect
  // through Run, the points have to stand at their old parameters.
  exact->SetOption(-2);
  exact->Run();
  EXPECT_LE(Off(circle, Whole(circle), exact->GetCurve(), true), 1e-6);
}

TEST_F(Conversion, OneArcHoldsTheToleranceInSpaceOrSaysByHowMuchItFails) {
  VEXPNurbs* curve = Wandering(Waves());
  const VEXCrvLimits part(curve->CreateParam(0.2), curve->CreateParam(0.7));
  for (const int mode : {2, 3})
    for (const double tolerance : {0.1, 1e-3}) {
      // The tolerance counts in space, also in mode 2, where the result is a curve on the surface;
      // mode 3 gives a curve in space.
      auto arc = Own(VEXPGMCreateCrvFittingToNupbsArc(&factory, curve, part, mode, tolerance, 14, 1));
      VEXCurve* made = arc->GetCurve();
      EXPECT_EQ(made->GetNumberOfArcs(), 1);
      EXPECT_EQ(dynamic_cast<VEXPNurbs*>(made) != nullptr, mode == 2);
      EXPECT_LE(Off(curve, part, made, true), tolerance);
    }
  // Each Curve(3, 9) is a new but equal curve, so the limits of one fit another. Nine arcs do not
  // go into one within 1e-6 here, and the operator answers with a curve and its true deviation
  // instead of nothing.
  auto coarse = Own(VEXPGMCreateCrvFittingToNupbsArc(&factory, Curve(3, 9), Whole(Curve(3, 9)), 3, 1e-6, 4, 1));
  EXPECT_GT(coarse->GetDeviation(), 1);
  EXPECT_NEAR(Off(Curve(3, 9), Whole(Curve(3, 9)), coarse->GetCurve(), true), coarse->GetDeviation(),
              0.01 * coarse->GetDeviation());
}

TEST_F(Conversion, SurfacesAreExactWhereTheyCanBeAndElseWithinTheTolerance) {
  VEXSurface* offset = factory.Hold<VEXSurface>(
      VEXWrap(&factory, Handle(Geom_Surface)(new Geom_OffsetSurface(VEXKernelSurface(Waves()), 1))));
  const VEXSurLimits part({0, 0.2, 0, 0.1}, {0, 0.9, 0, 0.8});
  for (VEXSurface* surface : {Ball(), static_cast<VEXSurface*>(Waves()), offset}) {
    const double tolerance = 0.001;
    auto fitting = Own(VEXCreateSurFittingToNurbsSur(&factory, nullptr, surface, part, tolerance, 0, 0));
    auto* nurbs = dynamic_cast<VEXNurbsSurface*>(fitting->GetSurface());
    ASSERT_NE(nurbs, nullptr);
    VEXSurLimits limits;
    nurbs->GetLimits(limits);
    EXPECT_NEAR(limits.GetHigh().GetU(), 0.9, 1e-12);
    const Handle(Geom_Surface) source = VEXKernelSurface(surface), made = VEXKernelSurface(nurbs);
    for (int i = 0; i <= 60; ++i)
      for (int j = 0; j <= 60; ++j) {
        const double u = 0.2 + 0.7 * i / 60, v = 0.1 + 0.7 * j / 60;
        // The ball has no knots and its spline may run at another pace, so the points are tested
        // by their distance 40 from the centre. The other two surfaces are compared at equal
        // parameters.
        if (surface == offset || surface->GetKnotVectorU())
          EXPECT_LE(source->Value(u, v).Distance(made->Value(u, v)), tolerance);
        else
          EXPECT_NEAR(made->Value(u, v).XYZ().Modulus(), 40, 1e-9);
      }
  }
  EXPECT_EQ(Own(CreateSurFittingToNurbsSur(&factory, offset, 1e-12, 0, 0))->GetSurface(), nullptr); // not to be kept
}

TEST_F(Conversion, SegmentsKeepWhatIsPromised) {
  VEXNurbsCurve *cubic = Curve(3, 6), *bent = factory.CreateNurbsCurve(cubic);
  const double weights[] = {1, 2, 1, 1, 3, 1, 1, 1, 1};
  std::vector<VEXMathPoint> poles(9);
  for (int i = 0; i < 9; ++i)
    cubic->GetOneControlPoint(i + 1, poles[static_cast<std::size_t>(i)]);
  bent->Set(*cubic->GetKnotVector(), 1, {9, poles.data()}, weights);
  VEXPNurbs* on = Wandering(Waves());
  VEXListPtrVEXCurve all;
  for (VEXCurve* curve : {static_cast<VEXCurve*>(cubic), static_cast<VEXCurve*>(bent), static_cast<VEXCurve*>(on)})
    all.Append(curve);

  auto six = Own(CreateSegmentation(&factory, all, 6, 1));
  six->Run();
  // The array is the caller's to delete, the curves in it are not.
  const std::unique_ptr<VEXCurve*[]> curves(six->GetCurves());
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(curves[i]->GetNumberOfArcs(), 6);
    const double off = Off(all[i + 1], Whole(all[i + 1]), curves[i], true);
    EXPECT_LE(off, six->GetDeviation(i) * 1.001 + 1e-9) << i;
    // The reported deviation is held from both sides; 5 percent are left below because 201 points
    // may miss the worst place.
    EXPECT_GE(off, six->GetDeviation(i) * 0.95 - 1e-9) << i;
  }
  EXPECT_LE(six->GetDeviation(0), 1e-9); // its own six arcs
  EXPECT_EQ(*curves[0]->GetKnotVector(), *cubic->GetKnotVector());
  EXPECT_EQ(dynamic_cast<VEXNurbsCurve*>(curves[1])->IsRational(), 0);
  EXPECT_EQ(dynamic_cast<VEXPNurbs*>(curves[2])->GetSurface(), on->GetSurface());

  int arcsBefore = 0;
  // Tighter tolerances have to cost more arcs, so an operator that cut finely from the start would
  // fail here.
  for (const double tolerance : {1.0, 0.01, 1e-4}) {
    auto within = Own(CreateSegmentation(&factory, bent, tolerance, 1));
    const std::unique_ptr<VEXCurve*[]> made(within->GetCurves());
    ASSERT_NE(made[0], nullptr);
    EXPECT_LE(Off(bent, Whole(bent), made[0], true), tolerance);
    EXPECT_GT(made[0]->GetNumberOfArcs(), arcsBefore);
    arcsBefore = made[0]->GetNumberOfArcs();
  }
  // A tolerance out of reach is told by the result 1 and an empty place in the array.
  auto never = Own(CreateSegmentation(&factory, bent, 1e-14, 1));
  EXPECT_EQ(never->Run(), 1);
  EXPECT_EQ(std::unique_ptr<VEXCurve*[]>(never->GetCurves())[0], nullptr);
}

TEST_F(Conversion, SegmentsAreCutAtParameters) {
  VEXNurbsCurve* curve = Curve(3, 1);
  // The cut at the end of the range divides nothing, so 0.25 and 0.8 give three arcs. The fourth
  // comes from halving the longest, 0.25 to 0.8, at 0.525.
  const VEXCrvParam cuts[] = {curve->CreateParam(0.25), curve->CreateParam(0.8), curve->CreateParam(1)};
  auto made = Own(CreateSegmentation(&factory, curve, 4, 3, cuts, 1));
  const VEXCurve* cut = std::unique_ptr<VEXCurve*[]>(made->GetCurves())[0];
  ASSERT_EQ(cut->GetNumberOfArcs(), 4);
  EXPECT_EQ(cut->GetKnotVector()->GetKnot(2), 0.25);
  EXPECT_NEAR(cut->GetKnotVector()->GetKnot(3), 0.525, 1e-12); // the longest is halved
  EXPECT_EQ(cut->GetKnotVector()->GetKnot(4), 0.8);
  EXPECT_LE(Off(curve, Whole(curve), cut, true), 1e-10);
}

TEST_F(Conversion, OperatorsLeaveOnlyWhatIsAskedFor) {
  VEXNurbsCurve* curve = Curve(3, 4);
  const int before = factory.GetNumberOfObjects();
  // These two operators are gone at the end of their lines, and what they made without being asked
  // for it has to be gone with them.
  Own(CreateSegmentation(&factory, curve, 3, 0));
  Own(CreateCrvFittingToNurbsCrv(&factory, curve, 0.01, 0, 0));
  auto exact = Own(CreateConvertCrvToNurbsCrv(&factory, curve, 0));
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  // The curve enters the factory with the first GetCurve; the second gives the same one, so the
  // count grows by one and not by two.
  VEXCurve* made = exact->GetCurve();
  EXPECT_EQ(exact->GetCurve(), made);
  EXPECT_EQ(factory.GetNumberOfObjects(), before + 1);
  // A curve that was handed out outlives its operator.
  exact.reset();
  EXPECT_EQ(made->GetContainer(), &factory);
  factory.Remove(made);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}
