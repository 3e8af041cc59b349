/*
 * Makes curves and surfaces longer, parts them, and tests surfaces for folds. Lengthening comes in
 * two kinds: by parameter, which changes the given shape in place, and by true length, which
 * leaves the source alone and hands out a new shape. The checks ask that the old part keeps its
 * points at the old parameters, that the new part has the right length, and that it goes on
 * without hooks or needless weights. Parted surfaces are tested by searching for nearest points,
 * both on the source and on the parts.
 */
#include <gtest/gtest.h>

#include <Geom_CylindricalSurface.hxx>

#include "VEXBreakCurve.h"
#include "VEXBreakSurface.h"
#include "VEXCrvParametricExtend.h"
#include "VEXEventScope.h"
#include "VEXFrFExtrapolNurbsCrv.h"
#include "VEXFrFExtrapolNurbsSur.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXKernel.h"
#include "VEXMassProperties1D.h"
#include "VEXSearch.h"
#include "VEXSurParametricExtend.h"
#include "VEXTwistAnalysis.h"

namespace {

class Extensions : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  VEXNurbsCurve* Bend() {
    const VEXMathPoint poles[] = {{0, 0, 0}, {10, 20, 0}, {30, -20, 10}, {40, 0, 0}, {60, 5, 5}};
    return factory.CreateNurbsCurve({3, 0, 2}, 0, {5, poles}, nullptr);
  }
  VEXNurbsSurface* Wave() { // 100 by 100
    VEXMathGridOfPoints grid(6, 6);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 6; ++j)
        grid(i, j) = {20.0 * i, 20.0 * j, 10 * std::sin(i + 0.5 * j)};
    return factory.CreateNurbsSurface(VEXKnotVector(3, 0, 3, 0, 100), VEXKnotVector(3, 0, 3, 0, 100), 0, grid, nullptr);
  }
  template <class T> static std::unique_ptr<T> Own(T* made) { return std::unique_ptr<T>(made); }
  static double LengthOf(VEXCurve* curve) { return VEXMassProperties1D(curve, nullptr).GetLength(); }
  // Samples a grid of 21 by 21 and looks up the nearest point on the other surface. This tells
  // that a surface lies on the other but not how much of it is covered, so the parting tests add
  // points of their own.
  static double Stray(const VEXSurface* surface, const VEXSurface* from) { // the largest distance from another surface
    VEXSurLimits limits;
    surface->GetLimits(limits);
    double most = 0;
    for (int i = 0; i <= 20; ++i)
      for (int j = 0; j <= 20; ++j) {
        VEXSurParam at;
        at.SetParam(i / 20.0, j / 20.0, limits);
        most = std::max(most, VEXSearch(from).Find(surface->EvalPoint(at)).distance);
      }
    return most;
  }
};

/// Made longer beyond u = 1.
class LongerSheet {
public:
  // The sheet is one arc each way, and side 2 is its border at u = 1. _end is the upper u after
  // lengthening; At relies on it.
  LongerSheet(VEXGeoFactory& factory, int degreeU, int degreeV, const VEXMathGridOfPoints& net, double length,
              const double* weights = nullptr) {
    VEXNurbsSurface* sheet =
        factory.CreateNurbsSurface(VEXKnotVector(degreeU), VEXKnotVector(degreeV), weights != nullptr, net, weights);
    _maker.reset(VEXCreateFrFExtrapolNurbsSur(&factory, sheet, sheet->CreateParam(1, 0), 2, length));
    _maker->Run();
    VEXSurLimits limits;
    _maker->GetSurface()->GetLimits(limits);
    _end = limits.GetHigh().GetU();
  }
  // u = 0 is the old start and u = 1 the new edge, however long the range has become, so the old
  // edge lies at u = 1 / _end. v is passed on as it is.
  VEXMathPoint At(double u, double v) const { return _maker->GetSurface()->EvalPoint({0, u * _end, 0, v}); }

private:
  std::unique_ptr<VEXFrFExtrapolNurbsSur> _maker;
  double _end;
};

} // namespace

TEST_F(Extensions, ArcsRunOnByTheirParameter) {
  VEXNurbsCurve *curve = Bend(), *source = Bend();
  for (const bool atEnd : {false, true}) {
    // The parameter picks the nearer end: 0.1 the start, 0.9 the end. Making the operator already
    // lengthens the curve, and Run starts over from the source, so the start lies at -0.5 and not
    // at -1.
    const auto extend = Own(VEXPGMCreateCrvParametricExtend(curve, curve->CreateParam(atEnd ? 0.9 : 0.1), 0.5));
    EXPECT_EQ(extend->Run(), 0); // once more from the source
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    EXPECT_DOUBLE_EQ(limits.GetLow().GetParam(), -0.5);
    EXPECT_DOUBLE_EQ(limits.GetHigh().GetParam(), atEnd ? 1.5 : 1);
  }
  for (const double t : {0.0, 0.3, 0.5, 1.0})
    EXPECT_LE(curve->EvalPoint(curve->CreateParam(t)).DistanceTo(source->EvalPoint(source->CreateParam(t))), 1e-9);
  // A negative length, one that is no number and one far too large: Run has to refuse them with a
  // value other than 0.
  for (const double wrong : {-1.0, std::nan(""), 1e200})
    EXPECT_NE(Own(VEXPGMCreateCrvParametricExtend(curve, curve->CreateParam(0), wrong, 1))->Run(), 0) << wrong;

  VEXNurbsSurface *surface = Wave(), *before = Wave();
  EXPECT_EQ(Own(VEXPGMCreateSurParametricExtend(surface, surface->CreateParam(100, 30), 25, 1))->Run(), 0);
  VEXSurLimits limits;
  surface->GetLimits(limits);
  EXPECT_EQ(limits.GetHigh().GetU(), 125);
  EXPECT_EQ(limits.GetHigh().GetV(), 100);
  EXPECT_LE(surface->EvalPoint({0, 70, 0, 30}).DistanceTo(before->EvalPoint({0, 70, 0, 30})), 1e-9);
  EXPECT_NE(Own(VEXPGMCreateSurParametricExtend(surface, surface->CreateParam(50, 30), 25, 1))->Run(), 0); // no border

  VEXFrFNurbsMultiForm form(nullptr, source);
  // Here the second number is the new end and not a length. Side 1 would have to go below 0, which
  // neither 0.5 nor 2 does; side 2 can go on to 1.5.
  EXPECT_NE(form.ParametricExtend(1, 0.5), 0);
  EXPECT_NE(form.ParametricExtend(1, 2), 0);
  EXPECT_EQ(form.ParametricExtend(2, 1.5), 0);
  form.ExtrapolANurbsCurve(source);
  EXPECT_LE(source->EvalPoint(source->CreateParam(1.4)).DistanceTo(curve->EvalPoint(curve->CreateParam(1.4))), 1e-9);
}

TEST_F(Extensions, LengthsAreTrue) {
  VEXNurbsCurve* curve = Bend();
  const VEXMathPoint corners[] = {{0, 0, 0}, {10, 0, 0}, {10, 30, 0}};
  for (VEXNurbsCurve* shape : {curve, factory.CreateNurbsCurve({1, 0, 2}, 0, {3, corners}, nullptr)}) {
    const double length = LengthOf(shape);
    for (const bool both : {false, true})
      for (const int side : {1, 2}) {
        // The side decides which end grows, not the parameter, which is 0 for side 2 as well. The
        // length 1 given here is replaced by 12.5 below.
        const auto extend = Own(VEXCreateFrFExtrapolNurbsCrv(&factory, nullptr, shape, shape->CreateParam(0), side, 1));
        both ? extend->SetBothSides() : extend->SetOneSide();
        extend->SetLength(12.5);
        extend->Run();
        VEXNurbsCurve* longer = extend->GetCurve();
        EXPECT_NEAR(LengthOf(longer), length + (both ? 25 : 12.5), 0.003);
        for (const double t : {0.0, 0.4, 1.0})
          EXPECT_LE(longer->EvalPoint({t, 0, 0}).DistanceTo(shape->EvalPoint({t, 0, 0})), 1e-6) << side;
        VEXCrvLimits limits;
        longer->GetLimits(limits);
        EXPECT_EQ(limits.GetHigh().GetParam() > 1, both || side == 2);
      }
  }
  const auto none = Own(VEXCreateFrFExtrapolNurbsCrv(&factory, nullptr, curve, curve->CreateParam(0), 1, -3));
  EXPECT_THROW(none->Run(), VEXError);
  EXPECT_EQ(none->GetCurve(), nullptr);

  VEXNurbsSurface* wave = Wave();
  // Sides 1 to 4 are low u, high u, low v and high v, the order of ends below, so odd sides must
  // end below 0 and even ones above 100.
  for (const int side : {1, 2, 3, 4}) {
    const auto extend = Own(VEXCreateFrFExtrapolNurbsSur(&factory, wave, wave->CreateParam(0, 0), side, 20));
    extend->Run();
    const VEXNurbsSurface* longer = extend->GetSurface();
    EXPECT_LE(longer->EvalPoint({0, 33, 0, 66}).DistanceTo(wave->EvalPoint({0, 33, 0, 66})), 1e-6) << side;
    VEXSurLimits limits;
    longer->GetLimits(limits);
    const double ends[] = {limits.GetLow().GetU(), limits.GetHigh().GetU(), limits.GetLow().GetV(),
                           limits.GetHigh().GetV()};
    const double end = ends[side - 1];
    EXPECT_TRUE(side % 2 == 1 ? end < 0 : end > 100) << side;
    // From the old border straight across to the new one, at 50 in the other direction: for side 3
    // from (50, 0) to (50, end). The length of this line on the surface is the 20 asked for.
    const VEXSurParam from(0, side <= 2 ? (side == 1 ? 0 : 100) : 50, 0, side > 2 ? (side == 3 ? 0 : 100) : 50),
        to(0, side <= 2 ? end : 50, 0, side > 2 ? end : 50);
    VEXPLine* across = factory.CreatePLine(const_cast<VEXNurbsSurface*>(longer), from, to);
    EXPECT_NEAR(LengthOf(across), 20, 0.0011) << side;
  }
}

/// From the old end on they bend to the same side, not much stronger.
TEST_F(Extensions, LongerShapesGoOnAsTheyBend) {
  const auto goesOn = [](const VEXCurve* curve, double from, double to) {
    // The curvature vector: first ^ second over the cube of the speed. It does not depend on the
    // pace, so places with different speeds can be compared, and its direction tells the side.
    const auto bend = [&](double t) {
      VEXCrvEvalResult at;
      curve->Eval(curve->CreateParam(t), EvalUpToSecondDerivative, at);
      return (at.first ^ at.second) / std::pow(at.first.Norm(), 3);
    };
    for (int i = 0; i <= 20; ++i) {
      const VEXMathVector now = bend(from + (to - from) * i / 20);
      EXPECT_GT(now * bend(from), 0) << i;
      EXPECT_LT(now.Norm(), 1.2 * bend(from).Norm()) << i;
    }
  };
  const VEXMathPoint poles[] = {{0, 0, 0}, {50, 21, 0}, {100, 30, 0}, {150, 24, 0}, {200, 0, 0}};
  VEXMathGridOfPoints net(5, 2);
  for (int i = 0; i < 5; ++i)
    net(i, 0) = poles[i], net(i, 1) = poles[i] + VEXMathVector(0, 0, 50);
  VEXNurbsCurve* arch = factory.CreateNurbsCurve(VEXKnotVector(4), 0, {5, poles}, nullptr);
  VEXNurbsSurface* vault = factory.CreateNurbsSurface(VEXKnotVector(4), VEXKnotVector(1), 0, net, nullptr);
  for (const int end : {0, 1}) {
    const auto ofCurve =
        Own(VEXCreateFrFExtrapolNurbsCrv(&factory, nullptr, arch, arch->CreateParam(end), end + 1, 40));
    ofCurve->SetOneSide();
    ofCurve->Run();
    VEXCrvLimits along;
    ofCurve->GetCurve()->GetLimits(along);
    goesOn(ofCurve->GetCurve(), end, (end ? along.GetHigh() : along.GetLow()).GetParam());

    const auto ofSurface = Own(VEXCreateFrFExtrapolNurbsSur(&factory, vault, vault->CreateParam(end, 0), end + 1, 40));
    ofSurface->Run();
    VEXSurLimits limits;
    ofSurface->GetSurface()->GetLimits(limits);
    const double from = limits.GetLow().GetU(), to = limits.GetHigh().GetU();
    // The line's own parameter starts at 0 where u = from. If from were -0.2 at the low end, the
    // old border would be at 0.2 and the walk would go down to 0; at the high end it goes from 1
    // up to the new border.
    goesOn(factory.CreatePLine(ofSurface->GetSurface(), {0, from, 0, 0}, {0, to, 0, 0}), end - from,
           end ? to - from : 0);
  }
}

TEST_F(Extensions, ADrawnCurveStaysWithoutWeightsHoweverOftenItIsMadeLonger) {
  const VEXMathPoint poles[] = {{0, 0, 0}, {50, 21, 0}, {100, 30, 0}, {150, 24, 0}, {200, 0, 0}};
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3, 0, 2), 0, {5, poles}, nullptr);
  // Each round starts from the last result. One control point is added per round and no weights,
  // so 5 + 6 = 11 are there in the end.
  for (int i = 0; i < 6; ++i) {
    const auto longer = Own(VEXCreateFrFExtrapolNurbsCrv(&factory, nullptr, curve, curve->CreateParam(1), 2, 5));
    longer->Run();
    curve = longer->GetCurve();
    EXPECT_FALSE(curve->IsRational()) << i;
  }
  EXPECT_EQ(curve->GetKnotVector()->GetNumberOfVertices(), 11);
}

TEST_F(Extensions, WhatSlowsDownTowardsItsEndDoesNotCurlUp) {
  // The legs between the points are about 32, 32 and 16 long, so the curve arrives at half the
  // pace it starts with.
  const VEXMathPoint poles[] = {{0, 0, 0}, {30, 12, 0}, {62, 16, 0}, {78, 14, 0}};
  VEXMathGridOfPoints net(4, 2);
  for (int i = 0; i < 4; ++i)
    net(i, 0) = poles[i], net(i, 1) = poles[i] + VEXMathVector(0, 0, 50);
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr);
  const auto longer = Own(VEXCreateFrFExtrapolNurbsCrv(&factory, nullptr, curve, curve->CreateParam(1), 2, 20));
  longer->SetOneSide();
  longer->Run();
  VEXNurbsSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(1), 0, net, nullptr);
  const auto wider = Own(VEXCreateFrFExtrapolNurbsSur(&factory, sheet, sheet->CreateParam(1, 0), 2, 20));
  wider->Run();
  VEXSurLimits limits;
  wider->GetSurface()->GetLimits(limits);
  VEXCurve* side = factory.CreatePLine(wider->GetSurface(), {0, 1, 0, 0}, {0, limits.GetHigh().GetU(), 0, 0});
  for (const VEXCurve* made : {static_cast<VEXCurve*>(longer->GetCurve()), side}) {
    VEXCrvLimits along;
    made->GetLimits(along);
    // The line on the sheet begins at the old border, while the curve has its old end at parameter
    // 1.
    const VEXCrvParam from = made == side ? along.GetLow() : made->CreateParam(1);
    EXPECT_LT(made->EvalFirstDeriv(along.GetHigh()).GetAngleTo(made->EvalFirstDeriv(from)), 0.5) << (made == side);
  }
}

TEST_F(Extensions, WhatSlowsDownHasNoHookWhenItGetsTwiceAsLong) {
  // Legs of about 51, 30 and 10: at its end the curve has a fifth of the pace it starts with, and
  // 100 more is about its own length again.
  const VEXMathPoint poles[] = {{0, 0, 0}, {50, 10, 0}, {80, 10, 0}, {90, 8, 0}};
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr);
  const auto longer = Own(VEXCreateFrFExtrapolNurbsCrv(&factory, nullptr, curve, curve->CreateParam(1), 2, 100));
  longer->SetOneSide();
  longer->Run();
  VEXCrvLimits limits;
  longer->GetCurve()->GetLimits(limits);
  const double end = limits.GetHigh().GetParam();
  const auto along = [&](int i) { return longer->GetCurve()->EvalFirstDeriv({1 + (end - 1) * i / 50, 0, 0}); };
  // The turns of 50 small steps are added up, since a hook that bends out and back could end in
  // the old direction and would not show between first and last.
  double turn = 0;
  for (int i = 1; i <= 50; ++i)
    turn += along(i).GetAngleTo(along(i - 1));
  EXPECT_LT(turn, 0.4);
}

TEST_F(Extensions, SimilarRowsOfALongerSheetStaySimilar) {
  const VEXMathPoint row[] = {{0, 0, 0}, {30, 0, 12}, {62, 0, 16}, {90, 0, 9}};
  VEXMathGridOfPoints net(4, 3);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 3; ++j)
      net(i, j) = {row[i].x * (1 - 0.3 * j), 60.0 * j, row[i].z * (1 - 0.3 * j)};
  const LongerSheet sheet(factory, 3, 2, net, 30);
  for (const double u : {0.5, 0.8, 1.0})
    for (const double v : {0.3, 0.7, 1.0}) {
      // Row j of the net is the first one scaled by 1 - 0.3 j and set 60 j aside. Even steps make
      // this linear in v, so v = 1 gives the scale 0.4 and y = 120. The same has to hold on the
      // new part.
      const VEXMathPoint first = sheet.At(u, 0);
      EXPECT_LE(sheet.At(u, v).DistanceTo({first.x * (1 - 0.6 * v), 120 * v, first.z * (1 - 0.6 * v)}), 1e-4) << u;
    }
}

TEST_F(Extensions, AQuarterOfATubeStaysRoundWhenItIsMadeLonger) {
  const VEXMathPoint arc[] = {{50, 0, 0}, {50, 50, 0}, {0, 50, 0}};
  VEXMathGridOfPoints net(3, 2);
  for (int i = 0; i < 3; ++i)
    net(i, 0) = arc[i], net(i, 1) = arc[i] + VEXMathVector(0, 0, 60);
  // The weights run along u first: three for j = 0, then three for j = 1. The middle one is the
  // cosine of 45 degrees, which makes the quarter a true circle.
  const double weights[] = {1, std::sqrt(0.5), 1, 1, std::sqrt(0.5), 1};
  // The quarter is about 78.5 long, so 200 more leads to 278.5 of the 314 of a full turn, far
  // beyond what the sheet covered before.
  for (const double length : {40, 200}) {
    const LongerSheet tube(factory, 2, 1, net, length, weights);
    for (int i = 0; i <= 20; ++i) {
      const VEXMathPoint point = tube.At(i / 20.0, 0.5);
      EXPECT_NEAR(std::hypot(point.x, point.y), 50, 1e-6) << length << " " << i;
    }
  }
}

TEST_F(Extensions, AControlPointPulledAlongAFlatSheetLeavesTheNewEdgeStraight) {
  VEXMathGridOfPoints net(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      net(i, j) = {30.0 * i + (i == 2 && j == 1 ? 6 : 0), 30.0 * j, 0};
  // The sheet is flat and 90 wide, with one control point moved by 6 within the plane. Made longer
  // by 20, it has to end at x = 110 along the whole new edge.
  const LongerSheet sheet(factory, 3, 3, net, 20);
  for (int k = 0; k <= 10; ++k)
    EXPECT_NEAR(sheet.At(1, k / 10.0).x, 110, 0.01) << k;
}

TEST_F(Extensions, ParametersAreFoundFarOut) {
  VEXNurbsCurve* curve = Bend(); // of degree 3, drawn out to 300 times its range
  ASSERT_EQ(Own(VEXPGMCreateCrvParametricExtend(curve, curve->CreateParam(1), 300, 1))->Run(), 0);
  const VEXMassProperties1D mass(curve, nullptr);
  const VEXCrvParam end = curve->CreateParam(1);
  // There and back: the parameter for a length is found, then the length up to it is measured.
  // Speed grows steeply on a cubic far out, so equal steps of the parameter mean very unequal
  // lengths.
  for (const double length : {0.1, 5.0, 1000.0})
    EXPECT_NEAR(mass.GetLengthFromParams(end, mass.GetParamFromLength(end, length)), length, 0.001) << length;
}

TEST_F(Extensions, CurvesArePartedAtAPoint) {
  VEXNurbsCurve* bend = Bend();
  VEXLine* line = factory.CreateLine(VEXMathPoint(), VEXMathI);
  line->SetLimits(VEXCrvLimits(line->CreateParam(2), line->CreateParam(10)));
  VEXPLine* onSurface = factory.CreatePLine(Wave(), {0, 10, 0, 10}, {0, 90, 0, 40});
  for (VEXCurve* curve :
       {static_cast<VEXCurve*>(bend), static_cast<VEXCurve*>(line), static_cast<VEXCurve*>(onSurface)}) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    VEXCrvParam at;
    at.SetParam(0.25, limits);
    const auto parted = Own(VEXPGMCreateBreakCurve(&factory, curve, factory.CreatePointOnCurve(curve, at)));
    ASSERT_EQ(parted->GetNumberOfResults(), 2);
    EXPECT_NEAR(LengthOf(parted->GetCurve(1)) + LengthOf(parted->GetCurve(2)), LengthOf(curve), 1e-6);
    VEXCrvLimits low, high;
    parted->GetCurve(1)->GetLimits(low);
    parted->GetCurve(2)->GetLimits(high);
    EXPECT_NEAR(low.GetHigh().GetParam(), at.GetParam(), 1e-9);
    EXPECT_NEAR(high.GetLow().GetParam(), at.GetParam(), 1e-9);
    EXPECT_STREQ(parted->GetCurve(1)->IsA(), curve->IsA());
    // At the very end there is nothing to part: one result, and the second place is empty.
    const auto atEnd =
        Own(VEXPGMCreateBreakCurve(&factory, curve, factory.CreatePointOnCurve(curve, limits.GetHigh())));
    EXPECT_EQ(atEnd->GetNumberOfResults(), 1);
    EXPECT_EQ(atEnd->GetCurve(2), nullptr);
  }
}

TEST_F(Extensions, SurfacesArePartedAlongCurves) {
  VEXNurbsSurface* wave = Wave();
  const double uv[] = {0, 20, 30, 60, 60, 10, 100, 50};
  const double corner[] = {70, 0, 80, 20, 100, 30};
  // Part 1 lies to the right of the cut's direction in the plane of u and v, part 2 to the left;
  // the line drawn backwards therefore has u = 29 in part 1. The one that stops short is carried
  // on to the borders: with slope 0.4 it reaches v = 30.2 at u = 0.5, between 29 and 31.
  const struct {
    const char* name;
    VEXPCurve* cut;
    VEXMathPoint2D low, high; // a place on either side
  } cases[] = {
      {"constant v", factory.CreatePLine(wave, {0, 0, 0, 40}, {0, 100, 0, 40}), {50, 39}, {50, 41}},
      {"constant u, backwards", factory.CreatePLine(wave, {0, 30, 0, 90}, {0, 30, 0, 10}), {29, 50}, {31, 50}},
      {"oblique", factory.CreatePLine(wave, {0, 0, 0, 30}, {0, 100, 0, 70}), {50, 48}, {50, 52}},
      {"stops short", factory.CreatePLine(wave, {0, 20, 0, 38}, {0, 80, 0, 62}), {0.5, 29}, {0.5, 31}},
      {"a spline", factory.CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, wave), {30, 20}, {30, 60}},
      {"across a corner", factory.CreatePNurbs(VEXKnotVector(2), 0, corner, nullptr, wave), {95, 5}, {50, 50}}};
  for (const auto& c : cases) {
    VEXListPtrVEXPCurve cut;
    cut.Append(c.cut);
    const auto parted = Own(CreateBreakSurface(&factory, cut, 1));
    const int extra = 2;
    parted->SetExtraDegree(&extra);
    parted->Run();
    VEXSurface *low = parted->GetSurface(1), *high = parted->GetSurface(2);
    ASSERT_TRUE(low && high) << c.name;
    EXPECT_LE(Stray(low, wave), 0.0015) << c.name;
    EXPECT_LE(Stray(high, wave), 0.0015) << c.name;
    const VEXMathPoint inLow = wave->EvalPoint({0, c.low.x, 0, c.low.y}),
                       inHigh = wave->EvalPoint({0, c.high.x, 0, c.high.y});
    // Lying on the wave is not enough, so a point on either side must be in its own part and at
    // least 0.3 away from the other.
    EXPECT_LE(VEXSearch(low).Find(inLow).distance, 0.002) << c.name;
    EXPECT_GE(VEXSearch(low).Find(inHigh).distance, 0.3) << c.name;
    EXPECT_LE(VEXSearch(high).Find(inHigh).distance, 0.002) << c.name;
    EXPECT_GE(VEXSearch(high).Find(inLow).distance, 0.3) << c.name;
    VEXCrvLimits limits;
    c.cut->GetLimits(limits);
    for (const double ratio : {0.0, 0.2, 0.6, 1.0}) { // the cut is a border of both
      VEXCrvParam at;
      at.SetParam(ratio, limits);
      const VEXMathPoint point = c.cut->EvalPoint(at);
      for (const VEXSurface* side : {low, high}) {
        const auto foot = VEXSearch(side).Find(point);
        const auto [uLow, uHigh, vLow, vHigh] = VEXSearch(side).GetLimits();
        // The least distance in u or v from the four sides. Near 0 the cut is an edge of the
        // surface itself and not just a line on it.
        const double toBorder = std::min({foot.u - uLow, uHigh - foot.u, foot.v - vLow, vHigh - foot.v});
        EXPECT_LE(foot.distance, 0.002) << c.name;
        EXPECT_LE(toBorder, 0.01) << c.name;
      }
    }
  }
}

TEST_F(Extensions, ThePartBetweenFourCurvesIsCutOut) {
  VEXNurbsSurface* wave = Wave();
  const struct {
    const char* name;
    VEXMathPoint2D corners[4];
    bool isPossible;
  } cases[] = {{"upright", {{20, 30}, {70, 30}, {70, 80}, {20, 80}}, true},
               {"turned", {{50, 10}, {90, 50}, {50, 90}, {10, 50}}, true},
               {"with a corner that points inwards", {{10, 10}, {90, 10}, {30, 30}, {10, 90}}, false}};
  for (const auto& c : cases) {
    VEXListPtrVEXPCurve around;
    // The lines are handed over out of turn, so the operator has to find their order around the
    // part itself.
    for (const std::size_t i : {2u, 0u, 3u, 1u}) {
      const VEXMathPoint2D &from = c.corners[i], &to = c.corners[(i + 1) % 4];
      around.Append(factory.CreatePLine(wave, {0, from.x, 0, from.y}, {0, to.x, 0, to.y}));
    }
    const auto parted = Own(CreateBreakSurface(&factory, around, 1));
    parted->SetClosed(1);
    if (!c.isPossible) {
      EXPECT_THROW(parted->Run(), VEXError) << c.name;
      continue;
    }
    // No call of Run comes before this: GetSurface has to produce the part by itself.
    const VEXSurface* part = parted->GetSurface(1);
    ASSERT_TRUE(part) << c.name;
    EXPECT_FALSE(parted->GetSurface(2)) << c.name;
    EXPECT_LE(Stray(part, wave), 0.0015) << c.name;
    const auto& search = VEXSearch(part);
    const auto [uLow, uHigh, vLow, vHigh] = search.GetLimits();
    for (const VEXPCurve* border : around) {
      VEXCrvLimits limits;
      border->GetLimits(limits);
      for (const double ratio : {0.0, 0.3, 0.8}) {
        VEXCrvParam at;
        at.SetParam(ratio, limits);
        const auto foot = search.Find(border->EvalPoint(at));
        EXPECT_LE(foot.distance, 0.002) << c.name;
        EXPECT_LE(std::min({foot.u - uLow, uHigh - foot.u, foot.v - vLow, vHigh - foot.v}), 0.01) << c.name;
      }
    }
  }
}

TEST_F(Extensions, ASurfaceThatTurnsBackIsTwisted) {
  VEXNurbsSurface* wave = Wave();
  VEXSurLimits limits;
  wave->GetLimits(limits);
  EXPECT_FALSE(VEXTwistAnalysis(&factory, nullptr, wave, limits).IsTwisted());
  VEXSurface* tube =
      factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(new Geom_CylindricalSurface(gp_Ax3(), 5))));
  tube->GetLimits(limits);
  EXPECT_FALSE(VEXTwistAnalysis(&factory, nullptr, tube, limits).IsTwisted());
  VEXMathGridOfPoints grid(4, 2);
  // Along u the points go forward, back and forward. In the middle x' is 3 * (90 / 4 - 150 / 2 +
  // 90 / 4) = -90, so the sheet folds over itself, while the wave and the tube bend without
  // turning back.
  const double xs[] = {0, 90, -60, 30};
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 2; ++j)
      grid(i, j) = {xs[i], 10.0 * j, 0};
  VEXNurbsSurface* folded = factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(1), 0, grid, nullptr);
  folded->GetLimits(limits);
  EXPECT_TRUE(VEXTwistAnalysis(&factory, nullptr, folded, limits).IsTwisted());
}
