/*
 * Checks the curve that joins two picked edges: where it starts and ends, how smoothly it leaves
 * them, and what happens when points, tension or continuity change. Edge builds a wire with its
 * pick point, Pick hands two of them to the operator, Compute makes the blend, and End measures it
 * at either end. Picks, continuities and tensions stay in the operator between computations, so
 * several tests compute repeatedly with one instance. Continuities also outlive the operator in
 * the settings repository.
 */
#include "VEXKyCBlendOperator.h"
#include "VEXKyTopologyServices.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class CurveBlend : public TopOperators {
protected:
  // The repository is shared by the whole process. Clearing it before and after each test keeps
  // continuities set in one from becoming the defaults of the next.
  CurveBlend() { VEXSysSettingRepository::StartAfresh(); }
  ~CurveBlend() override { VEXSysSettingRepository::StartAfresh(); }

  struct Picked {
    VEXBody_var body;
    VEXEdge_var edge;
    VEXMathPoint at;
  };
  /// An edge on a part of a spline, picked near a point.
  Picked Edge(std::vector<VEXMathPoint> poles, double from, double to, const VEXMathPoint& at) {
    const int n = static_cast<int>(poles.size());
    // With n poles and degree n - 1 the curve is a single arc, so its points and derivatives can
    // be worked out by hand from the poles.
    VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(n - 1), 0, {n, poles.data()}, nullptr);
    VEXCrvLimits limits(curve->CreateParam(from), curve->CreateParam(to));
    short orientation = 1;
    VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &orientation));
    factory.Remove(curve);
    return {wire, static_cast<VEXEdge*>(All(wire, 1)[1]), at};
  }
  static int Pick(VEXKyCBlendOperator& blend, Picked a, Picked b) {
    return blend.TransformToGeometry(a.edge, b.edge, a.at, b.at, a.body, b.body);
  }
  struct Bend {
    VEXMathPoint point;
    VEXMathVector along, bend; // by length
    double speed;
  };
  static Bend At(const VEXCurve* curve, const VEXCrvParam& t) {
    VEXCrvEvalResult here;
    curve->Eval(t, EvalUpToSecondDerivative, here);
    const double speed = here.first.Norm();
    // The speed must not be zero here, so this serves only where the curve has a direction.
    const VEXMathVector along = here.first / speed;
    // Taking away the part along the tangent and dividing by the squared speed leaves the
    // curvature vector, which does not depend on how the curve is parametrized. That makes a blend
    // comparable with its support.
    return {here.point, along, (here.second - along * (here.second * along)) / (speed * speed), speed};
  }
  static Bend End(VEXKyCBlendOperator& blend, int end) {
    VEXCrvLimits limits;
    // A result curve must exist, so tests assert Compute or the curve before they come here.
    blend.GetResultCurve()->GetLimits(limits);
    return At(blend.GetResultCurve(), end == 0 ? limits.GetLow() : limits.GetHigh());
  }
};

TEST_F(CurveBlend, EachEdgeIsLeftAwayFromItAsSmoothlyAsAsked) {
  // At ratio 0.3 the curve is at x = 30 and y = 60 * 0.3 * 0.7 = 12.6. The reversed poles reach
  // the same point at 0.7, so both edges describe the same piece in opposite directions.
  const std::vector<VEXMathPoint> poles = {{0, 0, 0}, {50, 30, 0}, {100, 0, 0}}, back(poles.rbegin(), poles.rend());
  const Picked other = Edge({{90, 40, 10}, {120, 60, 10}, {150, 40, 20}}, 0, 1, {91, 40, 10});
  // The edge covers the first third of its curve, so its end is nearer to the curve's start.
  for (const Picked& edge : {Edge(poles, 0, 0.3, {30, 12, 0}), Edge(back, 0.7, 1, {30, 12, 0})})
    for (const int code : {1, 2, 8}) {
      VEXKyCBlendOperator blend(&factory);
      blend.SetContinuity(code, 1);
      ASSERT_EQ(Pick(blend, edge, other), 0);
      ASSERT_EQ(blend.Compute(), 0);
      ASSERT_TRUE(blend.GetResultBody());
      const VEXCurve* curve = nullptr;
      VEXCrvParam at;
      blend.GetSupport(0, &curve, at);
      const Bend wanted = At(curve, at), start = End(blend, 0);
      EXPECT_NEAR(start.point.DistanceTo({30, 12.6, 0}), 0, 1e-6);
      EXPECT_NEAR(End(blend, 1).point.DistanceTo({90, 40, 10}), 0, 1e-6);
      if (code > 1) {
        // The cross product vanishes for opposite directions too, which is needed because the
        // reversed curve runs towards smaller x. The check on x then settles which way the blend
        // leaves.
        EXPECT_NEAR((wanted.along ^ start.along).Norm(), 0, 1e-6);
        EXPECT_GT(start.along.x, 0);
      }
      if (code > 2) {
        EXPECT_NEAR((wanted.bend - start.bend).Norm(), 0, 1e-6);
      }
      // The point is dragged towards the start of the edge, and the blend still leaves the other way.
      const VEXCrvParam dragged = curve->CreateParam(at.GetParam() < 0.5 ? 0.05 : 0.95);
      EXPECT_EQ(blend.VerifyEndsPosition(dragged, 0), dragged);
      // Supports are numbered from 1 here but from 0 in GetSupport and VerifyEndsPosition; both
      // mean the first edge in this test.
      blend.UpdateSupportDefinition(curve, dragged, 1);
      const VEXBody* body = blend.GetResultBody();
      ASSERT_EQ(blend.Compute(), 0);
      // A new computation reworks the existing body, so a holder of it sees the moved blend.
      EXPECT_EQ(blend.GetResultBody(), body);
      EXPECT_NEAR(End(blend, 0).point.DistanceTo(curve->EvalPoint(dragged)), 0, 1e-6);
      if (code > 1) {
        EXPECT_GT(End(blend, 0).along.x, 0);
      }
    }
}

TEST_F(CurveBlend, TensionCountsAtItsEndAndStaysWithANewStart) {
  const Picked left = Edge({{0, 0, 0}, {10, 0, 0}}, 0, 1, {9, 0, 0}),
               right = Edge({{20, 0, 0}, {30, 0, 0}}, 0, 1, {21, 0, 0});
  VEXKyCBlendOperator blend(&factory);
  ASSERT_EQ(Pick(blend, left, right), 0);
  for (const auto& [given, kept] :
       {std::pair(0.5, 1.0), {0.75, 3.0}, {1.0, 5.0}, {2.0, 5.0}, {0.25, 0.6}, {-1.0, 0.2}}) {
    blend.SetTension(given, 0, 1);
    for (const bool isNew : {false, true}) {
      ASSERT_EQ(blend.Compute(), 0);
      // The lines have length 10 over a unit range, hence speed 10. The start keeps it, as the
      // tension was set for the other end.
      EXPECT_NEAR(End(blend, 0).speed, 10, 1e-9);
      EXPECT_NEAR(End(blend, 1).speed, 10 * kept, 1e-9) << given << isNew;
      // Reset tells whether there was a result to drop, so the second call returns 0.
      EXPECT_EQ(blend.Reset(), 1);
      EXPECT_EQ(blend.Reset(), 0);
    }
  }
  // The 2 reverses the direction at the start. The loop shows that Reset keeps the reversal and a
  // new Compute does not apply it again.
  blend.SetTension(0.5, 2, 0); // turned round, once
  for (int i = 0; i < 2; ++i) {
    blend.Compute();
    EXPECT_LT(End(blend, 0).along.x, 0);
    EXPECT_GT(End(blend, 1).along.x, 0);
    blend.Reset();
  }
}

TEST_F(CurveBlend, APointStaysOnItsEdgeAndOffTheOtherPoint) {
  const Picked left = Edge({{0, 0, 0}, {10, 0, 0}}, 0.2, 1, {9, 0, 0}),
               right = Edge({{5, -5, 0}, {5, 5, 0}}, 0, 1, {5, 4, 0});
  VEXKyCBlendOperator blend(&factory);
  ASSERT_EQ(Pick(blend, left, right), 0);
  const VEXCurve* curve = nullptr;
  VEXCrvParam at;
  blend.GetSupport(0, &curve, at);
  const auto place = [&](double t) { return curve->EvalPoint(blend.VerifyEndsPosition(curve->CreateParam(t), 0)).x; };
  EXPECT_NEAR(place(0.4), 4, 1e-9);
  EXPECT_NEAR(place(0.1), 2, 1e-9); // the edge begins there
  // Puts the second point at (5, 0, 0), which is also ratio 0.5 of the first curve, so that place
  // is occupied and the first point is sent to x = 10.
  blend.UpdateSupportDefinition(right.edge->GetCurve(), right.edge->GetCurve()->CreateParam(0.5), 2);
  EXPECT_NEAR(place(0.5), 10, 1e-9); // taken
  // Inside the edge the answer is 1, at its end 0.
  EXPECT_EQ(blend.VerifyBreakPosition(curve->CreateParam(0.4), 0), 1);
  EXPECT_EQ(blend.VerifyBreakPosition(at, 0), 0);
  EXPECT_EQ(blend.UpdateSupportDefinition(curve, at, 3), 1);
}

TEST_F(CurveBlend, EdgesThatMeetAreJoinedWhereTheyWerePicked) {
  const Picked flat = Edge({{0, 0, 0}, {10, 0, 0}}, 0, 1, {8, 0, 0}),
               steep = Edge({{10, 0, 0}, {10, 10, 0}}, 0, 1, {10, 3, 0});
  VEXKyCBlendOperator blend(&factory);
  ASSERT_EQ(Pick(blend, flat, steep), 0);
  ASSERT_EQ(blend.Compute(), 0);
  // The nearest ends coincide at (10, 0, 0) and would leave no gap to bridge, so the picked places
  // themselves are used.
  EXPECT_NEAR(End(blend, 0).point.DistanceTo({8, 0, 0}) + End(blend, 1).point.DistanceTo({10, 3, 0}), 0, 1e-6);
  EXPECT_NEAR(End(blend, 0).along.x, 1, 1e-9); // round the corner
  EXPECT_NEAR(End(blend, 1).along.y, 1, 1e-9);

  const int before = factory.GetNumberOfObjects();
  Picked beyond = flat, below = steep;
  // Both picks lie past the corner and are brought back to it, so the two ends fall together.
  // Compute still reports success, with no result.
  beyond.at = {12, 0, 0}, below.at = {10, -3, 0};
  ASSERT_EQ(Pick(blend, beyond, below), 0);
  EXPECT_EQ(blend.Compute(), 0); // both at the corner: nothing to see
  EXPECT_FALSE(blend.GetResultBody());
  EXPECT_FALSE(blend.GetResultCurve());
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(CurveBlend, WhatCannotBeJoinedIsRefusedAndChangesNothing) {
  const Picked left = Edge({{0, 0, 0}, {10, 0, 0}}, 0, 1, {9, 0, 0}),
               right = Edge({{20, 0, 0}, {30, 0, 0}}, 0, 1, {21, 0, 0});
  VEXKyCBlendOperator blend(&factory);
  EXPECT_EQ(blend.Compute(), 0);
  EXPECT_FALSE(blend.GetResultCurve());
  ASSERT_EQ(Pick(blend, left, right), 0);
  Picked none = left, same = left;
  none.edge = nullptr;
  // The left edge now carries the pick point of the right one; two equal picks are refused.
  same.at = right.at;
  EXPECT_EQ(Pick(blend, none, right), 1);
  EXPECT_EQ(Pick(blend, same, right), 1);
  blend.Compute();
  EXPECT_NEAR(End(blend, 0).point.DistanceTo({10, 0, 0}), 0, 1e-9);
}

TEST_F(CurveBlend, AnEndWithoutDirectionCanOnlyBeMet) {
  // The last two poles coincide, so the first derivative at that end is zero and there is no
  // tangent to follow.
  const Picked still = Edge({{0, 0, 0}, {10, 0, 0}, {10, 0, 0}}, 0, 1, {9, 0, 0}),
               right = Edge({{20, 0, 0}, {30, 0, 0}}, 0, 1, {21, 0, 0});
  VEXKyCBlendOperator blend(&factory);
  ASSERT_EQ(Pick(blend, still, right), 0);
  const int before = factory.GetNumberOfObjects();
  EXPECT_EQ(blend.Compute(), 1);
  EXPECT_FALSE(blend.GetResultCurve());
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  // Asking only for the point at the first end removes the need for a direction there, and the
  // same picks now work.
  blend.SetContinuity(1, 8);
  ASSERT_EQ(blend.Compute(), 0);
  ASSERT_TRUE(blend.GetResultCurve());
  EXPECT_NEAR(End(blend, 0).point.DistanceTo({10, 0, 0}), 0, 1e-9);
}

TEST_F(CurveBlend, ASmallArcDoesNotLeadFarAway) {
  VEXKyCBlendOperator blend(&factory);
  // At its end the arc has first derivative (0, 0.4) and second (-0.4, 0.4), so its radius is 0.16
  // / 0.4 = 0.4, tiny beside the gap of about 60. Matching that bend must not throw the blend into
  // a wide loop.
  const Picked arc = Edge({{0, 0, 0}, {0.2, 0, 0}, {0.2, 0.2, 0}}, 0, 1, {0.2, 0.2, 0}),
               far = Edge({{60, 0, 0}, {80, 0, 0}}, 0, 1, {60, 0, 0});
  ASSERT_EQ(Pick(blend, arc, far), 0);
  ASSERT_EQ(blend.Compute(), 0);
  EXPECT_NEAR((End(blend, 0).bend - At(GetFirstCurve(arc.edge), {1, 0, 0}).bend).Norm(), 0, 1e-6);
  VEXMathBox box;
  blend.GetResultBody()->GetBoundingBox(box);
  EXPECT_LT(box.GetDiagonal(), 120);
}

TEST_F(CurveBlend, ContinuitiesAreKeptInTheSettings) {
  int first = 0, second = 0;
  {
    VEXKyCBlendOperator blend(&factory);
    blend.GetContinuity(first, second);
    // Two digits check both continuities at once: 88 is 8 at each end.
    EXPECT_EQ(first * 10 + second, 88);
    blend.SetContinuity(2, 1);
  }
  VEXKyCBlendOperator(&factory).GetContinuity(first, second);
  EXPECT_EQ(first * 10 + second, 21);
}

} // namespace
