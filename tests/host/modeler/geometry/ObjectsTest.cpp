/*
 * Exercises geometric objects that live in a factory: how they are kept, removed, changed in
 * place, compared and recognised again. Many tests start from one wavy spline surface, build lines
 * or points upon it, then change or remove something and look at what the dependents report. The
 * fixture keeps an event scope open for its tests; one test outside it closes its own scope before
 * the last check. Expected values come from arithmetic, point-by-point evaluation or a brute
 * search.
 */
#include <gtest/gtest.h>

#include <Geom2d_Line.hxx>
#include <Geom_CylindricalSurface.hxx>

#include "VEXEventScope.h"
#include "VEXGeoFactory.h"
#include "VEXKernel.h"

namespace {

VEXMathGridOfPoints Hill(int rows, int columns, double height) {
  VEXMathGridOfPoints grid(rows, columns);
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      grid(i, j) = {10.0 * i, 10.0 * j, height * std::sin(i * 0.7) * std::cos(j * 0.5)};
  return grid;
}

VEXMathSetOfPoints Points(std::vector<VEXMathPoint> points) { return {static_cast<int>(points.size()), points.data()}; }

class Geometry : public testing::Test {
protected:
  // Members are built in this order and destroyed in reverse: the surface needs a finished
  // factory, and the scope opens before the factory exists and closes after it is gone.
  VEXEventScope act;
  VEXGeoFactory factory;
  // Degree 3 with 3 arcs needs 3 + 3 = 6 control points along U, and degree 3 with 2 arcs needs 5
  // along V, hence the 6 by 5 grid. The 0 and the null pointer mean no weights.
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 3}, {3, 0, 2}, 0, Hill(6, 5, 4), nullptr);
};

} // namespace

TEST_F(Geometry, WhatIsBuiltUponStays) {
  VEXPLine* line = factory.CreatePLine(surface, {0, 0.1, 0, 0.2}, {0, 0.9, 0, 0.8});
  VEXPointOnCurve* point = factory.CreatePointOnCurve(line, line->CreateParam(0.3));
  const VEXMathPoint where = point->GetMathPoint();
  // The point still rests on the line, so this removal leaves the line in the factory; a repeated
  // removal and a null one must change nothing either.
  factory.Remove(line);
  factory.Remove(line);
  factory.Remove(nullptr);
  EXPECT_EQ(line->GetContainer(), &factory);
  factory.Remove(point, 1); // with the line, and with the surface that only the line used
  EXPECT_EQ(factory.GetNumberOfObjects(), 0);
  EXPECT_EQ(line->GetContainer(), nullptr);
  EXPECT_EQ(point->GetMathPoint(), where); // readable until the event is over
  // Building on a removed line takes it back into the factory, along with the surface beneath it.
  VEXPointOnCurve* again = factory.CreatePointOnCurve(line, line->CreateParam(0.3));
  EXPECT_EQ(line->GetContainer(), &factory);
  EXPECT_EQ(surface->GetContainer(), &factory);
  factory.Remove(again);
  EXPECT_EQ(factory.GetNumberOfObjects(), 0);
}

TEST_F(Geometry, FollowsWhatIsWrittenInPlace) {
  const VEXSurParam middle = surface->CreateParam(0.5, 0.5);
  VEXPLine* line = factory.CreatePLine(surface, {0, 0.5, 0, 0}, {0, 0.5, 0, 1});
  const VEXMathPoint before = surface->EvalPoint(middle);
  const auto surfaceCount = surface->GetChangeCount(), lineCount = line->GetChangeCount();
  // Control point indices start at 1 here, while the grid's start at 0. The basis functions of a
  // spline add up to 1, so raising the whole set by 100 raises the surface by 100 at any
  // parameter.
  for (int i = 1; i <= 6; ++i)
    for (int j = 1; j <= 5; ++j) {
      VEXMathPoint pole;
      surface->GetOneControlPoint(i, j, pole);
      surface->SetOneControlPoint(i, j, pole + VEXMathVector(0, 0, 100));
    }
  EXPECT_NEAR(surface->EvalPoint(middle).z - before.z, 100, 1e-9);
  EXPECT_NEAR(line->EvalPoint(line->CreateParam(0.5)).z - before.z, 100, 1e-9);
  EXPECT_GT(surface->GetChangeCount(), surfaceCount);
  EXPECT_GT(line->GetChangeCount(), lineCount);
}

// A border's change count must grow even when the newcomer has a quieter past than the curve it
// replaces. Adding up the members' own counts wouldn't do: the edit to busy raises such a sum, and
// the untouched fresh would bring it back down.
TEST_F(Geometry, SomethingOldInPlaceOfSomethingNewIsAChange) {
  const auto makeLine = [&](double x) {
    return factory.CreateNurbsCurve({1, 0, 1}, 0, Points({{x, 0, 0}, {x, 9, 0}}), nullptr);
  };
  VEXNurbsCurve *busy = makeLine(0), *fresh = makeLine(50);
  const auto set = [](VEXSimCurve& border, VEXCurve* member) {
    VEXListPtrVEXCurve members;
    members.Append(member);
    VEXRawCollint senses;
    senses.Append(1);
    border.SetCurves(members, nullptr, senses);
  };
  const auto border = VEXVar<VEXSimCurve>::Take(new VEXSimCurve);
  set(*border, busy);
  busy->SetOneControlPoint(1, {1, 0, 0});
  const auto count = border->GetChangeCount();
  set(*border, fresh);
  EXPECT_GT(border->GetChangeCount(), count);
}

// The counter shows which builders run. The first call makes 1 and 2.5, together 3.5; the second
// runs neither and repeats 3.5; the pole edit drops both, so the third makes 3 and 4.5, together
// 7.5.
TEST_F(Geometry, KeepsOneDerivedObjectOfEachType) {
  int made = 0;
  const auto derive = [&] {
    const int whole = surface->Derive<int>([&] { return std::make_shared<const int>(++made); });
    return whole + surface->Derive<double>([&] { return std::make_shared<const double>(0.5 + ++made); });
  };
  EXPECT_EQ(derive(), 3.5);
  EXPECT_EQ(derive(), 3.5);
  surface->SetOneControlPoint(1, 1, {0, 0, 9});
  EXPECT_EQ(derive(), 7.5);
}

TEST_F(Geometry, AGridIsEvaluatedLikeItsPoints) {
  const std::vector<double> weights = [] {
    std::vector<double> all;
    for (int i = 0; i < 6 * 5; ++i)
      all.push_back(1 + i % 4);
    return all;
  }();
  VEXMathGridOfPoints cone(3, 2); // pinched to a point at the end of V
  for (int i = 0; i < 3; ++i)
    cone(i, 0) = {10.0 * i, i % 2 * 5.0, 0}, cone(i, 1) = {10, 0, 20};
  VEXMathGridOfPoints dome(3, 3); // an eighth of a ball, pinched at its top
  std::vector<double> round;
  // x and y are the control points of a quarter circle, which as a degree 2 spline needs the
  // weight sqrt(0.5) in the middle. The surface weights are products of two such rows, a symmetric
  // table, so the order of filling doesn't matter. At j = 2, x[j] is 0 and three points meet at
  // (1000, 1000, 1010).
  const double x[] = {1, 1, 0}, y[] = {0, 1, 1}, side = std::sqrt(0.5);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j) {
      dome(i, j) = {1000 + 10 * x[i] * x[j], 1000 + 10 * y[i] * x[j], 1000 + 10 * y[j]};
      round.push_back((i == 1 ? side : 1) * (j == 1 ? side : 1));
    }
  const VEXSurface* surfaces[] = {surface, factory.CreateNurbsSurface({2, 0, 1}, {2, 0, 1}, 1, dome, round.data()),
                                  factory.CreateNurbsSurface({3, 0, 3}, {3, 0, 2}, 1, Hill(6, 5, 4), weights.data()),
                                  factory.CreatePlane(VEXMathPlane()),
                                  factory.CreateNurbsSurface({2, 0, 1}, {1, 0, 1}, 0, cone, nullptr)};
  const std::vector<double> us = {0, 0.2, 1.0 / 3, 0.77, 1}, vs = {0, 0.5, 1};
  for (const VEXSurface* one : surfaces) {
    VEXMathGridOfPoints points;
    VEXMathGridOfVectors normals;
    one->EvalGrid(us, vs, &points, &normals);
    for (int i = 0; i < 5; ++i)
      for (int j = 0; j < 3; ++j) {
        const VEXSurParam param = one->CreateParam(us[i], vs[j]);
        EXPECT_LT(points(i, j).DistanceTo(one->EvalPoint(param)), 1e-9);
        VEXMathDirection normal;
        // Where a single point has no normal, the grid has to hold a zero vector; normal is only
        // read when exists is true.
        const bool exists = one->EvalNormal(param, normal);
        EXPECT_LT((normals(i, j) - (exists ? VEXMathVector(normal) : VEXMathVector())).Norm(), 1e-9);
      }
  }
}

TEST_F(Geometry, CurvesOnASurfaceFollowAnotherRangeOfParameters) {
  VEXPLine* line = factory.CreatePLine(surface, {0, 0.2, 0, 0}, {0, 0.8, 0, 1});
  const VEXCrvParam third = line->CreateParam(0.4);
  const VEXMathPoint before = line->EvalPoint(third);
  // Same control points, but U now runs 0 to 30 and V runs -1 to 1. The line must follow: its
  // start (0.2, 0) becomes 0.2 * 30 = 6 and -1, while the line's own parameter 0.4 keeps its point
  // in space.
  surface->Set({3, 0, 3, 0, 30}, {3, 0, 2, -1, 1}, 0, Hill(6, 5, 4), nullptr);
  EXPECT_LE(line->EvalPoint(third).DistanceTo(before), 1e-9);
  VEXSurParam on;
  line->EvalParam(line->CreateParam(0), on);
  EXPECT_NEAR(on.GetU(), 6, 1e-9);
  EXPECT_NEAR(on.GetV(), -1, 1e-9);
}

TEST_F(Geometry, NurbsRefuseWhatDoesNotFitAndStayAsTheyWere) {
  const VEXMathPoint before = surface->EvalPoint(surface->CreateParam(0.3, 0.3));
  // 4 arcs of degree 3 call for 7 rows and the grid has 6. Its height is 1 instead of 4, so a
  // partly written surface would show in the comparison below.
  EXPECT_THROW(surface->Set({3, 0, 4}, {3, 0, 2}, 0, Hill(6, 5, 1), nullptr), VEXError);
  std::vector<double> weights(30, 1.0);
  weights[7] = 0;
  EXPECT_THROW(surface->Set({3, 0, 3}, {3, 0, 2}, 1, Hill(6, 5, 1), weights.data()), VEXError);
  EXPECT_THROW(surface->SetOneControlPoint(7, 1, {}), VEXError);
  EXPECT_EQ(surface->EvalPoint(surface->CreateParam(0.3, 0.3)), before);
  EXPECT_THROW(VEXKnotVector(3, {0, 1, 1}, {4, 1, 4}), VEXError);
}

TEST_F(Geometry, WeightsRunAlongUFirst) {
  std::vector<double> weights(30, 1.0);
  // The index is (j - 1) * 6 + (i - 1), with 6 control points along U: (3, 2) gives 6 + 2 = 8.
  weights[(2 - 1) * 6 + 3 - 1] = 5; // (3, 2)
  surface->Set({3, 0, 3}, {3, 0, 2}, 1, Hill(6, 5, 4), weights.data());
  EXPECT_EQ(surface->IsRational(), 1);
  EXPECT_EQ(surface->GetOneWeight(3, 2), 5);
  EXPECT_EQ(surface->GetOneWeight(2, 3), 1);
}

TEST_F(Geometry, ParametersRememberTheirArc) {
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(
      {3, 0, 4}, 0, Points({{0, 0, 0}, {1, 2, 0}, {2, 0, 1}, {3, 1, 0}, {4, 0, 2}, {5, 1, 0}, {6, 0, 0}}), nullptr);
  EXPECT_EQ(curve->GetNumberOfArcs(), 4);
  VEXCrvLimits second;
  // The 4 arcs split 0 to 1 evenly, so arc 2 is 0.25 to 0.5. Its upper limit keeps arc 2, although
  // a parameter made at the same knot is given arc 3; the two still compare equal.
  curve->GetLimits(2, second);
  EXPECT_EQ(second.GetHigh().GetArc(), 2);
  const VEXCrvParam onKnot = curve->CreateParam(0.5 + 1e-12);
  EXPECT_EQ(onKnot.GetArc(), 3);
  EXPECT_TRUE(onKnot == second.GetHigh());
  EXPECT_THROW(curve->EvalPoint(curve->CreateParam(1.01)), VEXError);
  EXPECT_NO_THROW(curve->EvalPoint(curve->CreateParam(1 + 1e-11)));
}

TEST_F(Geometry, KindsMatchByCodeAndByClass) {
  VEXLine* line = factory.CreateLine({0, 0, 0}, VEXMathK);
  VEXPCurve* pline = factory.CreatePLine(surface, {0, 0.1, 0, 0.2}, {0, 0.9, 0, 0.2});
  struct {
    VEXGeometry* object;
    unsigned code;
    int is;
  } const cases[] = {{line, 0x03000002, 1},  {line, 0x03310004, 1},    {line, 0x06000002, 0},   {pline, 0x03700003, 1},
                     {pline, 0x03740004, 0}, {surface, 0x06070004, 1}, {surface, 0x06050004, 0}};
  for (const auto& c : cases)
    EXPECT_EQ(c.object->IsATypeOf(c.code), c.is) << std::hex << c.code;
  EXPECT_EQ(pline->GetIsoType(), 2);
  EXPECT_TRUE(VEXPCurve_var(static_cast<VEXBaseUnknown*>(pline)));
  EXPECT_FALSE(VEXPCurve_var(static_cast<VEXBaseUnknown*>(line)));
  const Handle(Geom_Surface) cylinder = new Geom_CylindricalSurface(gp_Ax3(), 3);
  const VEXSurface_var wrapped = VEXWrap(&factory, cylinder);
  EXPECT_EQ(wrapped->IsATypeOf(0x060D0004), 1);
  EXPECT_EQ(wrapped, VEXWrap(&factory, cylinder));
}

TEST_F(Geometry, EdgeCurvesFindCorrespondingParameters) {
  VEXPCurve* border = factory.CreatePLine(surface, {0, 0, 0, 0}, {0, 1, 0, 0});
  VEXMathGridOfPoints other(2, 2); // a flat strip along that border, run the other way
  VEXMathPoint a = surface->EvalPoint({0, 0, 0, 0}), b = surface->EvalPoint({0, 1, 0, 0});
  other(0, 0) = b, other(1, 0) = a, other(0, 1) = b - VEXMathVector(0, 9, 0), other(1, 1) = a - VEXMathVector(0, 9, 0);
  // The strip's U runs 0 to 7, and its border is the straight chord from b to a, while the first
  // border is wavy. Corresponding parameters are therefore a matter of the nearest point, not of
  // scaling.
  VEXSurface* strip = factory.CreateNurbsSurface(VEXKnotVector(1, 0, 1, 0, 7), VEXKnotVector(1), 0, other, nullptr);
  VEXPCurve* stripBorder = factory.CreatePLine(strip, {0, 0, 0, 0}, {0, 7, 0, 0});
  auto* merged = factory.Hold(new VEXEdgeCurve);
  merged->Release();
  VEXListPtrVEXCurve curves;
  curves.Append(border);
  curves.Append(stripBorder);
  VEXRawCollint senses;
  senses.Append(1);
  senses.Append(-1);
  merged->SetCurves(curves, nullptr, senses);
  EXPECT_EQ(merged->GetRelativeOrientation(stripBorder), -1);
  EXPECT_EQ(merged->GetCurveOn(strip), stripBorder);
  for (const double t : {0.0, 0.13, 0.5, 0.77, 1.0}) {
    VEXCrvParam on, back;
    ASSERT_EQ(merged->GetParamOn(stripBorder, merged->CreateParam(t), on), 1);
    merged->GetParamFrom(stripBorder, on, back);
    double brute = 1e9;
    for (int i = 0; i <= 7000; ++i)
      brute = std::min(brute, stripBorder->EvalPoint(stripBorder->CreateParam(i / 1000.0))
                                  .DistanceTo(merged->EvalPoint(merged->CreateParam(t))));
    EXPECT_NEAR(stripBorder->EvalPoint(on).DistanceTo(merged->EvalPoint(merged->CreateParam(t))), brute, 1e-5);
  }
  VEXEdgeCurveIterator members(merged);
  members.AppendMandatorySurface(strip);
  EXPECT_EQ(members.Next(), stripBorder);
  EXPECT_EQ(members.Next(), nullptr);
}

TEST_F(Geometry, WhatIsEndlessEndsWithTheModel) {
  factory.SetScaleFactor(1000);
  VEXCrvLimits limits;
  VEXLine* line = factory.CreateLine(VEXMathPoint(), VEXMathI);
  line->GetLimits(limits);
  EXPECT_EQ(limits.GetHigh().GetParam(), factory.GetInfinite());
  for (const VEXGeometry* endless :
       {static_cast<VEXGeometry*>(line), static_cast<VEXGeometry*>(factory.CreatePlane(VEXMathPlane()))}) {
    VEXMathBox box;
    endless->GetBoundingBox(box);
    EXPECT_EQ(box.GetHigh().x, factory.GetInfinite());
  }
}

TEST_F(Geometry, WhatEndsKeepsItsEndsWhateverTheirParameters) {
  const VEXMathSetOfPoints poles = Points({{0, 0, 0}, {10, 10, 0}, {20, 0, 0}, {30, 10, 0}});
  // With a length of 180 the second range runs from 999900 to 1000080 and so straddles one
  // million; the third lies wholly beyond it. The limits must still lead to the first and last
  // control points.
  for (const double first : {0.0, 999900.0, 2000000.0}) {
    const VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3, 0, 1, first, first + 180), 0, poles, nullptr);
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    EXPECT_EQ(curve->EvalPoint(limits.GetLow()), poles.GetPoint(0)) << first;
    EXPECT_EQ(curve->EvalPoint(limits.GetHigh()), poles.GetPoint(3)) << first;
  }
}

TEST(GeometryAfterAnEvent, WhatATrialHasLeftToASurfaceIsStillKnown) {
  VEXGeoFactory factory;
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 3}, {3, 0, 2}, 0, Hill(6, 5, 4), nullptr);
  {
    const VEXEventScope act;
    VEXNurbsSurface* trial = factory.CreateNurbsSurface({3, 0, 4}, {3, 0, 2}, 0, Hill(7, 5, 4), nullptr);
    // The surface takes over the trial's kernel geometry before the trial is removed. Afterwards
    // that geometry must lead back to the surface, not to the removed trial.
    surface->Set(trial->GetKernel());
    factory.Remove(trial);
  }
  EXPECT_EQ(VEXWrap(&factory, VEXKernelSurface(surface)), surface);
}

TEST_F(Geometry, EqualSurfacesAreRecognised) {
  VEXNurbsSurface* copy = factory.CreateNurbsSurface(surface);
  EXPECT_EQ(surface->IsEqualTo(copy), 1);
  copy->SetOneControlPoint(1, 1, {0, 0, 1});
  EXPECT_EQ(surface->IsEqualTo(copy), 0);
  EXPECT_EQ(factory.CreatePlane(VEXMathPlane())->IsEqualTo(factory.CreatePlane(VEXMathPlane())), 1);
  // Degree 3 with 37 arcs gives 40 control points along V, and one of them sways at most 4 arcs,
  // so a comparison at a few sample points could miss the change.
  const VEXKnotVector fine(3, 0, 37); // whose control points each reach a small part
  VEXNurbsSurface *strip = factory.CreateNurbsSurface(VEXKnotVector(3), fine, 0, Hill(4, 40, 4), nullptr),
                  *twin = factory.CreateNurbsSurface(strip);
  for (int j = 1; j <= 40; ++j) {
    VEXMathPoint pole;
    twin->GetOneControlPoint(2, j, pole);
    twin->SetOneControlPoint(2, j, pole + VEXMathVector(0, 0, 0.001));
    EXPECT_EQ(strip->IsEqualTo(twin), 0) << j;
    twin->SetOneControlPoint(2, j, pole);
  }
  EXPECT_EQ(strip->IsEqualTo(twin), 1);
  VEXMathBox box;
  surface->GetBoundingBox(box);
  EXPECT_LE(box.GetLow().x, 0);
  EXPECT_GE(box.GetHigh().x, 50);
}
