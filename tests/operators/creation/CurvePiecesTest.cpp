/*
 * Tests that cut a piece out of a curve and draw curves on a surface through rows of parameter
 * pairs. The fixture's plane maps (u, v) to (10u, 10v, 0), so the expected points can be read off
 * the parameters. Follow hands an operator its pairs and runs it, and At then reads the curve by
 * ratio. Several runs of one operator show whether a run makes a new curve or rewrites the last
 * one.
 */
#include "VEXKyCrvOnCrvOper.h"
#include "VEXKyCrvOnSurfOper.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class CurvePieces : public TopOperators {
protected:
  VEXSurface* sheet = static_cast<VEXFace*>(All(Square(0), 2)[1])->GetSurface(); // (u, v) from 0 to 1 over 10 by 10

  static VEXMathPoint At(const VEXCurve* curve, double ratio) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    VEXCrvParam at;
    at.SetParam(ratio, limits);
    return curve->EvalPoint(at);
  }
  void Follow(VEXKyCrvOnSurfOper& op, const std::vector<std::pair<double, double>>& places) {
    std::vector<VEXSurParam> params;
    for (const auto& [u, v] : places)
      params.push_back(sheet->CreateParam(u, v));
    op.SetParam(params.data(), static_cast<int>(params.size()), 0);
    op.Run();
  }
};

TEST_F(CurvePieces, APartOfACurveIsTheSameFromEitherEnd) {
  VEXMathSetOfPoints poles(4);
  for (int i = 0; i < 4; ++i)
    poles.SetPoint(i, {10.0 * i, i % 2 * 10.0, 0});
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, poles, nullptr);
  const VEXMathPoint from = At(curve, 0.25), to = At(curve, 0.75);
  for (const bool backwards : {false, true}) {
    const VEXCrvParam low = curve->CreateParam(0.25), high = curve->CreateParam(0.75);
    // Swapped ends must not turn the piece round: in both passes its start lies at 0.25 of the
    // curve and its end at 0.75.
    VEXKyCrvOnCrvOper op(backwards ? high : low, backwards ? low : high, &factory, curve);
    EXPECT_EQ(op.GetCurve(), nullptr);
    op.Run();
    EXPECT_LT(At(op.GetCurve(), 0).DistanceTo(from), 1e-9);
    EXPECT_LT(At(op.GetCurve(), 1).DistanceTo(to), 1e-9);
    EXPECT_LT(At(op.GetCurve(), 0.5).DistanceTo(At(curve, 0.5)), 1e-9);
  }
  VEXKyCrvOnCrvOper nothing(curve->CreateParam(0), curve->CreateParam(1), &factory, nullptr);
  nothing.Run();
  EXPECT_EQ(nothing.GetCurve(), nullptr);
}

TEST_F(CurvePieces, ALineOnASurfaceRunsThroughItsParameters) {
  VEXKyCrvOnSurfOper op(sheet);
  Follow(op, {{0, 0}, {0.5, 0.8}, {1, 0}});
  VEXPCurve* first = op.GetPCurve();
  ASSERT_NE(first, nullptr);
  EXPECT_LT(At(first, 1).DistanceTo({10, 0, 0}), 1e-6);
  double highest = 0;
  for (double t = 0; t <= 1; t += 0.01)
    highest = std::max(highest, At(first, t).y);
  // The middle pair puts y at 0.8 * 10 = 8.
  EXPECT_NEAR(highest, 8, 0.5);

  Follow(op, {{0, 0.1}, {1, 0.1}}); // a curve of its own; the first one stays
  EXPECT_NE(op.GetPCurve(), first);
  EXPECT_LT(At(first, 1).DistanceTo({10, 0, 0}), 1e-6);

  // One pair makes no curve, and the earlier result is not handed out again.
  Follow(op, {{0, 0}});
  EXPECT_EQ(op.GetPCurve(), nullptr);
}

TEST_F(CurvePieces, ALineOnARoundSurfaceTakesNoDetours) {
  VEXSurface* tube =
      factory.CreateRevolution(factory.CreateLine({50, 0, 0}, VEXMathPoint(50, 0, 100)), {VEXMathO, VEXMathK}, VEX2PI);
  VEXSurParam places[] = {tube->CreateParam(0.5, 20), tube->CreateParam(1.5, 21), tube->CreateParam(2.5, 40),
                          tube->CreateParam(3.5, 41), tube->CreateParam(4.5, 60)};
  for (const int mode : {1, 2}) {
    VEXKyCrvOnSurfOper op(tube);
    op.SetMode(mode);
    op.SetParam(places, 5, 0);
    op.Run();
    double length = 0;
    for (int i = 0; i < 1000; ++i)
      length += At(op.GetPCurve(), i / 1000.0).DistanceTo(At(op.GetPCurve(), (i + 1) / 1000.0));
    // On a radius of 50 a step of 1 in angle is 50 long, with rises of 1, 19, 1 and 19: 2 * 50.01
    // + 2 * 53.49 = 207.
    EXPECT_NEAR(length, 207, 4) << mode;
  }
}

TEST_F(CurvePieces, ControlPointsBeyondTheSixteenthDoNotCount) {
  VEXKyCrvOnSurfOper op(sheet);
  op.SetMode(3);
  std::vector<std::pair<double, double>> places;
  for (int i = 0; i < 20; ++i)
    places.emplace_back(i / 20.0, i % 2);
  Follow(op, places);
  // The sixteenth pair is i = 15, at u = 15 / 20 and v = 1, hence (7.5, 10, 0). Sixteen poles in
  // one arc give degree 15.
  EXPECT_LT(At(op.GetPCurve(), 1).DistanceTo({7.5, 10, 0}), 1e-9);
  EXPECT_EQ(static_cast<VEXPNurbs*>(op.GetPCurve())->GetKnotVector()->GetDegree(), 15);
}

TEST_F(CurvePieces, AFittedLineIsRewrittenByTheNextRun) {
  VEXKyCrvOnSurfOper op(sheet);
  op.SetMode(1);
  Follow(op, {{0, 0}, {0.3, 0.1}, {0.6, 0.1}, {1, 0}});
  VEXPCurve* line = op.GetPCurve();
  ASSERT_NE(line, nullptr);
  EXPECT_LT(At(line, 1).DistanceTo({10, 0, 0}), 1e-6);
  Follow(op, {{0, 1}, {1, 1}});
  // In this mode the operator keeps one curve object, so a pointer from an earlier run shows the
  // new shape.
  EXPECT_EQ(op.GetPCurve(), line);
  EXPECT_LT(At(line, 0.5).DistanceTo({5, 10, 0}), 1e-6);
  // Two equal pairs give null, but the object is kept: the next good run returns it again.
  Follow(op, {{0.5, 0.5}, {0.5, 0.5}});
  EXPECT_EQ(op.GetPCurve(), nullptr) << "there is none";
  Follow(op, {{0, 0}, {1, 0}});
  EXPECT_EQ(op.GetPCurve(), line);
}

} // namespace
