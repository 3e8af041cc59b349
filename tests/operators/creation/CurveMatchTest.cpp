/*
 * Checks the operator that reshapes a curve so that one end meets a reference edge or point while
 * the other end keeps what it had. Each test builds wires with Curve, names the edge to move and
 * then the reference, calls Compute, and compares the ends by Jump. The moved curve is changed in
 * place, so whatever is to be compared with its old state is read before Compute. A return of 0
 * also covers having nothing to do, while 1 means the end could not be moved.
 */
#include "VEXHybAssemble.h"
#include "VEXKyCrvMatchOperator.h"
#include "VEXKyTopologyServices.h"
#include "VEXSettingRepository.h"
#include "VEXTopologicalOperator.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class CurveMatch : public TopOperators {
protected:
  struct Wire {
    VEXBody* body;
    VEXEdge_var edge;
    VEXNurbsCurve* curve;
  };
  Wire Curve(const std::vector<VEXMathPoint>& poles, int degree) {
    const int number = static_cast<int>(poles.size());
    VEXNurbsCurve* curve =
        factory.CreateNurbsCurve(VEXKnotVector(degree, 0, number - degree), 0, {number, poles.data()}, nullptr);
    VEXEdge* edge = nullptr;
    VEXBody* body = CreateEdgeFromCurve(&factory, curve, edge);
    factory.Remove(curve);
    // The curve is handed out after Remove and still used by the tests, through the edge that lies
    // on it.
    return {body, edge, curve};
  }
  Wire Moved(int degree = 3) { // from the origin to (70, 0, 0)
    std::vector<VEXMathPoint> poles = {{0, 0, 0}, {20, 5, 0}, {50, 5, 4}, {70, 0, 0}};
    if (degree > 3)
      poles = {{0, 0, 0}, {10, 3, 0}, {20, 5, 4}, {30, 5, 6}, {50, 0, 4}, {60, -3, 2}, {70, 0, 0}};
    return Curve(poles, degree);
  }
  Wire Bow() { return Curve({{-40, -5, 5}, {-30, 9, 5}, {-20, 12, 9}, {-8, 8, 5}}, 3); } // passes the origin's side

  static VEXCrvEvalResult End(const Wire& wire, bool high) {
    VEXCrvEvalResult at;
    // The flag becomes the parameter, 0 for the start and 1 for the end.
    wire.curve->Eval(wire.curve->CreateParam(high), EvalUpToSecondDerivative, at);
    return at;
  }
  static VEXMathVector Curvature(const VEXCrvEvalResult& at) {
    const VEXMathVector bend = at.first ^ at.second;
    // The curvature vector, whose length is one over the radius. The fourth power of the speed
    // cancels the parametrization, so curves of different speed can be compared.
    return (bend ^ at.first) / std::pow(at.first.Norm(), 4);
  }
  /// How far apart two curves are at a point, in what a continuity covers.
  static double Jump(const VEXCrvEvalResult& a, const VEXCrvEvalResult& b, int code) {
    double jump = a.point.DistanceTo(b.point);
    if (code > 1)
      jump += (a.first ^ b.first).Norm() / a.first.Norm() / b.first.Norm();
    if (code > 2)
      jump += (Curvature(a) - Curvature(b)).Norm();
    return jump;
  }
  void Set(VEXKyCrvMatchOperator& match, Wire& moved, const VEXMathPoint& near, Wire& target, VEXMathPoint place,
           int project = 0) {
    // A copy, because SetMatchEdge takes a point it may write to; place is passed by value for the
    // same reason.
    VEXMathPoint pick = near;
    match.SetMatchEdge(moved.edge, moved.body, pick);
    match.SetReferenceEdge(target.edge, target.body, place, project, 0);
  }
};

TEST_F(CurveMatch, BothEndsHaveWhatWasAskedOfThem) {
  for (const int degree : {3, 5})
    for (const bool high : {false, true})
      for (const int matched : {1, 2, 8})
        for (const int fixed : {1, 2, 8})
          for (const int project : {0, 1}) {
            Wire moved = Moved(degree), target = Bow();
            // Read before the match, which alters this curve.
            const VEXCrvEvalResult kept = End(moved, !high);
            VEXKyCrvMatchOperator match(&factory);
            // The first code is for the end that stays, the second for the one that is moved.
            match.SetContinuity(fixed, matched);
            Set(match, moved, high ? VEXMathPoint(69, 0, 0) : VEXMathPoint(1, 0, 0), target, {-20, 20, 7}, project);
            EXPECT_EQ(match.GetDirection(), high);
            ASSERT_EQ(match.Compute(), 0);
            VEXCrvParam at;
            match.GetRefParam(&at);
            // Without projection the end of the bow nearest to the place is taken: (-8, 8, 5) is
            // about 17 away, (-40, -5, 5) about 32. With projection the foot lies within the
            // curve, so the parameter is not 1.
            EXPECT_EQ(at.GetParam() == 1, !project);
            VEXCrvEvalResult there;
            target.curve->Eval(at, EvalUpToSecondDerivative, there);
            EXPECT_LE(Jump(End(moved, high), there, matched), 1e-6) << degree << high << matched << fixed;
            EXPECT_LE(Jump(End(moved, !high), kept, fixed), 1e-6) << degree << high << matched << fixed;
          }
}

TEST_F(CurveMatch, ASmallArcDoesNotDrawTheCurveFarAway) {
  // The arc has first derivative (0.2, 0) and second (0.2, -0.2) at its end, so its radius is 0.04
  // / 0.2 = 0.2, against a curve some 78 long.
  Wire moved = Moved(), arc = Curve({{-8, 8, 5}, {-8, 8.1, 5}, {-7.9, 8.1, 5}}, 2);
  VEXKyCrvMatchOperator match(&factory);
  match.SetContinuity(1, 8);
  Set(match, moved, {1, 0, 0}, arc, {-7.9, 8.1, 5});
  ASSERT_EQ(match.Compute(), 0);
  EXPECT_LE(Jump(End(moved, false), End(arc, true), 8), 1e-6);
  VEXMathBox box;
  moved.body->GetBoundingBox(box);
  EXPECT_LT(box.GetDiagonal(), 300);
}

TEST_F(CurveMatch, TheDegreeFallsAgainOnlyWhereNoEndLosesByIt) {
  const struct {
    VEXMathPoint to;
    // Point, tangent and curvature at both ends are six conditions, and one arc needs six poles
    // for them, hence degree 5. When the target continues the same straight line, the four poles
    // of degree 3 suffice.
    int degree;
  } cases[] = {{{-30, 0, 0}, 3}, {{-30, 3, 0}, 5}}; // straight on, and round a bend
  for (const auto& [to, degree] : cases) {
    Wire moved = Curve({{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}}, 3), target = Curve({{-10, 0, 0}, to}, 1);
    const int before = factory.GetNumberOfObjects();
    VEXKyCrvMatchOperator match(&factory);
    match.SetContinuity(8, 8);
    Set(match, moved, {1, 0, 0}, target, {-10, 0, 0});
    EXPECT_EQ(match.Compute(), 0);
    EXPECT_EQ(moved.curve->GetKnotVector()->GetDegree(), degree);
    EXPECT_LE(Jump(End(moved, false), End(target, false), 8), 1e-6);
    // Counted while the operator still exists, so it may hold no auxiliary objects of its own
    // after Compute.
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(CurveMatch, TensionAndDirectionOutlastEveryNewStart) {
  // The factor on the original end speed is 1 at 0.5 and 10 at the top; 0.75 lies halfway between,
  // at 5.5. Values outside 0 to 1 are held at the limits 0.1 and 10.
  const struct { double tension, length; } cases[] = {{0, 0.1}, {0.5, 1}, {0.75, 5.5}, {-2, 0.1}, {3, 10}};
  for (const auto& [tension, length] : cases) {
    Wire moved = Moved(5), target = Bow();
    const double own = End(moved, false).first.Norm();
    VEXKyCrvMatchOperator match(&factory);
    match.SetContinuity(2, 2);
    Set(match, moved, {1, 0, 0}, target, {-8, 8, 5});
    const auto isThere = [&](int against) {
      EXPECT_EQ(match.Compute(), 0);
      EXPECT_NEAR(End(moved, false).first.Norm() / own, length, 1e-6);
      // Asking for the direction must not change it, since this runs several times in a row.
      EXPECT_EQ(match.UpdateDirection(), against);
    };
    match.SetTension(tension, 0);
    isThere(0);
    // The 2 turns the direction round at each call, whereas 0 above left it alone.
    match.SetTension(tension, 2);
    isThere(1);
    match.SetDegree(6);
    isThere(1);
    EXPECT_EQ(moved.curve->GetKnotVector()->GetDegree(), 6);
    VEXMathPoint place(-8, 8, 5);
    // The last argument 1 keeps the direction already chosen. With 0 and another edge further
    // down, it starts anew, yet the tension still holds.
    match.SetReferenceEdge(target.edge, target.body, place, 0, 1);
    isThere(1);
    match.SetTension(tension, 2), match.SetTension(tension, 2); // there and back
    isThere(1);
    Wire other = Bow();
    match.SetReferenceEdge(other.edge, other.body, place, 0, 0);
    isThere(0);
  }
}

TEST_F(CurveMatch, WhateverIsGivenAnewCounts) {
  Wire moved = Moved(), next = Moved(), target = Bow();
  const int before = factory.GetNumberOfObjects();
  {
    VEXKyCrvMatchOperator match(&factory);
    EXPECT_EQ(match.Compute(), 0); // nothing to do
    match.SetContinuity(8, 8);
    Set(match, moved, {1, 0, 0}, target, {-8, 8, 5});
    match.Compute();
    VEXEdge_var none;
    for (VEXMathPoint point : {VEXMathPoint(1, 2, 3), VEXMathPoint(3, 2, 1)}) { // no more to be had than the point
      // Continuity 8 is still set, but a bare point has neither tangent nor curvature, so meeting
      // it is enough.
      match.SetReferenceEdge(none, target.body, point, 0, 0);
      EXPECT_EQ(match.Compute(), 0);
      EXPECT_LE(End(moved, false).point.DistanceTo(point), 1e-9);
    }
    VEXMathPoint pick(69, 0, 0), end(-40, -5, 5), other;
    // Replaces both the curve to move and the reference at once. The pick near x = 70 selects the
    // far end this time.
    match.TransformToGeometry(next.edge, target.edge, next.body, target.body, pick, end, 0);
    EXPECT_EQ(match.Compute(), 0);
    EXPECT_LE(Jump(End(next, true), End(target, false), 8), 1e-6);
    // Only the moved end changes and the reference is kept, so the curve ends up closed on the
    // start of the bow.
    match.SetMatchEdge(next.edge, next.body, pick = {1, 0, 0});
    match.GetOtherEnd(other);
    EXPECT_LE(other.DistanceTo(end), 1e-6);
    EXPECT_EQ(match.Compute(), 0);
    EXPECT_LE(Jump(End(next, false), End(target, false), 8) + Jump(End(next, true), End(target, false), 8), 1e-6);
  }
  // The operator is gone by now, so nothing it made on the way may remain.
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(CurveMatch, AWireIsDrawnByItsFreeEnds) {
  for (const bool atEnd : {false, true}) {
    Wire first = Curve({{0, 0, 0}, {5, 2, 0}, {10, 0, 0}}, 2), last = Curve({{10, 0, 0}, {15, 2, 0}, {20, 0, 0}}, 2);
    VEXListPtrVEXBody parts;
    parts.Append(first.body);
    parts.Append(last.body);
    VEXBody* wire = Run(VEXCreateTopAssemble(&factory, &data, parts));
    ASSERT_EQ(All(wire, 1).Size(), 2);
    VEXEdge_var picked = static_cast<VEXEdge*>(All(wire, 1)[atEnd ? 1 : 2]), none; // the one that is not drawn
    // The pick decides, not the edge it came with: x = 9 is nearer to the free end at 0 than to
    // the one at 20, so the start is drawn although the last edge was picked.
    VEXMathPoint pick(atEnd ? 11 : 9, 0, 0), to(0, 0, 7);
    VEXKyCrvMatchOperator match(&factory);
    match.TransformToGeometry(picked, none, wire, wire, pick, to, 0);
    EXPECT_EQ(match.Compute(), 0);
    VEXVertex *start = nullptr, *end = nullptr;
    static_cast<VEXWire*>(wire->GetDomain(1))->GetExtremities(start, end);
    EXPECT_LE((atEnd ? end : start)->GetMathPoint().DistanceTo(to), 1e-6);
    EXPECT_LE((atEnd ? start : end)->GetMathPoint().DistanceTo({atEnd ? 0.0 : 20.0, 0, 0}), 1e-6);
  }
}

TEST_F(CurveMatch, AnEndThatIsJoinedToAnotherEdgeStays) {
  VEXListPtrVEXBody parts;
  parts.Append(Curve({{0, 0, 0}, {5, 2, 0}, {10, 0, 0}}, 2).body);
  parts.Append(Curve({{10, 0, 0}, {15, 2, 0}, {20, 0, 0}}, 2).body);
  VEXBody* wire = Run(VEXCreateTopAssemble(&factory, &data, parts));
  VEXEdge_var first = static_cast<VEXEdge*>(All(wire, 1)[1]), none;
  VEXMathPoint pick(9, 0, 0), to(10, 13, 0);
  VEXKyCrvMatchOperator match(&factory);
  // The pick is nearest to the joint at (10, 0, 0), not to a free end. Moving it would tear the
  // wire apart, so Compute refuses and the end stays.
  match.SetMatchEdge(first, wire, pick);
  match.SetReferenceEdge(none, wire, to, 0, 0);
  EXPECT_EQ(match.Compute(), 1);
  VEXCrvParam start, end;
  first->GetParams(start, end);
  EXPECT_LE(first->GetCurve()->EvalPoint(end).DistanceTo({10, 0, 0}), 1e-9);
}

TEST_F(CurveMatch, AnEditBetweenTwoMatchesIsKept) {
  Wire moved = Curve({{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}, {40, 0, 0}, {50, 0, 0}, {60, 0, 0}}, 3),
       target = Bow();
  VEXKyCrvMatchOperator match(&factory);
  match.SetContinuity(1, 1);
  Set(match, moved, {1, 0, 0}, target, {-8, 8, 5});
  EXPECT_EQ(match.Compute(), 0);
  VEXMathPoint pole;
  moved.curve->GetOneControlPoint(4, pole);
  // Changes the curve behind the operator's back, after it has already matched it once.
  moved.curve->SetOneControlPoint(4, {pole.x, 50, pole.z});
  // The pick follows the end, which the first match moved to (-8, 8, 5).
  Set(match, moved, {-7, 8, 5}, target, {-8, 8, 5});
  EXPECT_EQ(match.Compute(), 0);
  moved.curve->GetOneControlPoint(4, pole);
  // The second match must start from the edited shape; going back to the remembered original would
  // bring the pole down near 0.
  EXPECT_GT(pole.y, 40);
}

TEST_F(CurveMatch, TheEndOfAPieceOfACurveStays) {
  Wire moved = Moved(), target = Bow();
  VEXListPtrVEXEdge parts;
  VEXTopologicalOperator(&factory, &data).SplitEdge(moved.edge, moved.curve->CreateParam(0.5), parts);
  ASSERT_EQ(parts.Size(), 2);
  // The first half ends in the middle of the curve, at (35, 3.75, 1.5). That place is no end of
  // the curve itself, so it cannot be drawn by reshaping it.
  moved.edge = parts[1];
  VEXKyCrvMatchOperator match(&factory);
  VEXMathPoint pick(30, 5, 0), place(-8, 8, 5);
  match.SetMatchEdge(moved.edge, moved.body, pick);
  match.SetReferenceEdge(target.edge, target.body, place, 0, 0);
  EXPECT_EQ(match.Compute(), 1);
  EXPECT_LE(End(moved, true).point.DistanceTo({70, 0, 0}), 1e-9);
}

TEST_F(CurveMatch, ThePlaceOnTheReferenceStaysOnItsEdge) {
  Wire moved = Moved(), target = Curve({{-20, -9, 0}, {-20, 1, 0}}, 1);
  VEXKyCrvMatchOperator match(&factory);
  Set(match, moved, {1, 0, 0}, target, {-20, -9, 0});
  VEXCrvParam at;
  const auto isAt = [&](double ratio) {
    match.GetRefParam(&at);
    EXPECT_NEAR(at.GetParam(), ratio, 1e-9);
  };
  isAt(0);
  EXPECT_EQ(match.ProjectEndPoint(1), 1);
  // The moved end at the origin falls on y = 0, which is 9 of the 10 units along the line from y =
  // -9.
  isAt(0.9);
  EXPECT_EQ(match.ProjectEndPoint(0), 1);
  // Leaving the projection goes to the end nearest to the moved end, y = 1, and not back to the
  // start chosen at first.
  isAt(1);
  // Parameters beyond the edge are brought to its limits, 4 to 1 and -4 to 0.
  EXPECT_EQ(match.VerifyEndPosition({4, 1, 0}).GetParam(), 1);
  EXPECT_EQ(match.VerifyEndPosition({-4, 1, 0}).GetParam(), 0);
  // Ratio 0.3 is at y = -9 + 3 = -6.
  match.UpdateAnchorPoint(target.curve->CreateParam(0.3));
  EXPECT_EQ(match.Compute(), 0);
  EXPECT_LE(End(moved, false).point.DistanceTo({-20, -6, 0}), 1e-9);
}

TEST_F(CurveMatch, TheNextCommandBeginsWithTheLastContinuities) {
  // The fixture does not clear the settings, so continuities stored by an earlier test would
  // otherwise be read here in place of the defaults.
  VEXSysSettingRepository::StartAfresh();
  int fixed = 0, matched = 0;
  VEXKyCrvMatchOperator(&factory).GetContinuity(fixed, matched);
  EXPECT_EQ(fixed * 10 + matched, 88);
  VEXKyCrvMatchOperator(&factory).SetContinuity(2, 1);
  VEXKyCrvMatchOperator(&factory).GetContinuity(fixed, matched);
  EXPECT_EQ(fixed * 10 + matched, 21);
}

} // namespace
