/*
 * Checks services that place ratios, lengths and points on wires, and others that measure
 * distances and normals on bodies and shells. Shapes come from the OpenCASCADE kernel or the
 * factory, become bodies and go to the service, whose answer is held against a worked value, the
 * kernel or another service. The hook wire has a formula for the point at a given share of its
 * length, which ties the ratio, curve and length queries together. Several tests compare the
 * factory's object count before and after, so results owned by the test must be released or erased
 * before the second count.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeSolid.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepClass3d_SolidClassifier.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <gp_Circ.hxx>

#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCreation.h"
#include "VEXTopMeasures.h"

namespace {

class CurveBasedServices : public Model {
protected:
  /// A straight edge against its line, an arc, and a straight edge: 10 + 5π + 10 long.
  VEXBody* Hook() {
    // Starts at the arc's beginning, (0, 10, 0), and ends at (0, 0, 0), so a walk through the hook
    // meets one edge that runs against its neighbours.
    const TopoDS_Edge up = BRepBuilderAPI_MakeEdge(gp_Lin(gp_Pnt(0, 10, 0), -gp::DY()), 0, 10).Edge();
    // With the axis along -Z and the reference direction along -X, angle 0 is at (0, 10, 0), π/2
    // at (5, 15, 0) and π at (10, 10, 0), so the arc joins both straight edges.
    const TopoDS_Edge arc =
        BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(gp_Pnt(5, 10, 0), -gp::DZ(), -gp::DX()), 5), 0, VEXPI).Edge();
    const TopoDS_Edge down = BRepBuilderAPI_MakeEdge(gp_Lin(gp_Pnt(10, 10, 0), -gp::DY()), 0, 10).Edge();
    // The arc has to be in the wire before both straight edges are: an edge can be added only
    // where it touches the wire so far, and those two do not touch each other.
    BRepBuilderAPI_MakeWire wire(arc, down);
    wire.Add(up);
    return BodyOf(wire.Wire());
  }
  // The cast is unchecked, so this suits only a body whose first domain is a wire.
  VEXWire* WireOf(VEXBody* body) { return static_cast<VEXWire*>(body->GetDomain(1)); }
  // Gives the point at a share of the hook's length, counted from (0, 0, 0). A ratio of 0.5 is a
  // length of 10 + 2.5π, which is an angle of π/2 on the arc and so the point (5, 15, 0).
  static VEXMathPoint PointOnHook(double ratio) {
    const double length = ratio * (20 + 5 * VEXPI);
    if (length <= 10)
      return {0, length, 0};
    if (length >= 10 + 5 * VEXPI)
      return {10, 20 + 5 * VEXPI - length, 0};
    const double angle = (length - 10) / 5;
    return {5 - 5 * std::cos(angle), 10 + 5 * std::sin(angle), 0};
  }
};

} // namespace

TEST_F(CurveBasedServices, RatiosAndParametersAgreeAlongAWire) {
  VEXBody* hook = Hook();
  VEXVertex *start = nullptr, *end = nullptr;
  WireOf(hook)->GetExtremities(start, end);
  ASSERT_TRUE(start);
  const bool backwards = start->GetMathPoint().x > 5; // the wire may run either way
  const int before = factory.GetNumberOfObjects();
  // These take in both ends, both straight edges and the arc. 0.28 is a length of about 9.998,
  // just short of the first joint at 10, and 0.7 is about 24.996, shortly before the second at
  // about 25.708.
  for (const double ratio : {0.0, 0.1, 0.28, 0.35, 0.5, 0.7, 0.9, 1.0}) {
    const VEXMathPoint expected = PointOnHook(backwards ? 1 - ratio : ratio);
    VEXCrvParam param;
    VEXCurve* curve = GetCurveFromBody(hook, ratio, param);
    ASSERT_TRUE(curve);
    EXPECT_LE(curve->EvalPoint(param).DistanceTo(expected), 1e-5) << ratio;
    // GetCurveFromBody hands over a reference, which is given back here.
    curve->Release();
    double found = -1;
    EXPECT_EQ(GetRatioFromMathPoint(expected, WireOf(hook), nullptr, &factory, found), S_OK);
    EXPECT_NEAR(found, ratio, 1e-6);
    // Counted from the other end vertex, the same point lies at the complement: 0.1 becomes 0.9.
    EXPECT_EQ(GetRatioFromMathPoint(expected, WireOf(hook), end, &factory, found), S_OK);
    EXPECT_NEAR(found, 1 - ratio, 1e-6);
    EXPECT_EQ(GetParamFromWire(hook, ratio, param), S_OK);
    VEXBody_var there;
    EXPECT_EQ(GetBodyFromLength(WireOf(hook), &factory, start, ratio * (20 + 5 * VEXPI), there), S_OK);
    EXPECT_LE(All<VEXVertex>(there)[0]->GetMathPoint().DistanceTo(expected), 1e-5);
    // The point body belongs to the test; left in place, it would upset the object count below.
    EraseBody(there);
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  VEXCrvParam param;
  // Ratios must lie between 0 and 1; one just outside is refused rather than clamped.
  EXPECT_EQ(GetParamFromWire(hook, -0.01, param), E_FAIL);
  EXPECT_EQ(GetParamFromWire(hook, 1.01, param), E_FAIL);
  EXPECT_EQ(GetParamFromWire(nullptr, 0.5, param), E_FAIL);
  EXPECT_FALSE(GetCurveFromBody(BodyOf(BRepPrimAPI_MakeBox(1, 1, 1).Shape()), 0.5, param));
  VEXBody_var beyond;
  // The hook is about 35.7 long, so a length of 100 runs off its end.
  EXPECT_EQ(GetBodyFromLength(WireOf(hook), &factory, start, 100, beyond), E_FAIL);
}

// The poles bunch up at the start. The middle parameter of a cubic with these poles is at x = (0 +
// 3 + 6 + 30) / 8 = 4.875, but half of the length of 30 is at x = 15, so only a ratio measured by
// length passes.
TEST_F(CurveBasedServices, HalfwayIsByLengthWhereACurveHurriesToo) {
  VEXMathSetOfPoints poles(4);
  // The values 0, 1 and 2 are their own indices; for 30 the minimum gives index 3, the last pole.
  for (const int x : {0, 1, 2, 30})
    poles.SetPoint(std::min(x, 3), {static_cast<double>(x), 0, 0});
  VEXEdge* edge = nullptr;
  const VEXBody_var body =
      CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve(VEXKnotVector(3), 0, poles, nullptr), edge);
  VEXCrvParam param;
  EXPECT_EQ(GetParamFromWire(body, 0.5, param), S_OK);
  EXPECT_NEAR(edge->GetCurve()->EvalPoint(param).x, 15, 1e-3);
}

TEST_F(CurveBasedServices, RatiosRunAllRoundAClosedWireFromAnyVertex) {
  BRepBuilderAPI_MakePolygon square(gp_Pnt(0, 0, 0), gp_Pnt(10, 0, 0), gp_Pnt(10, 10, 0), gp_Pnt(0, 10, 0), true);
  VEXBody* body = BodyOf(square.Wire());
  VEXWire* wire = WireOf(body);
  // Ratio 1 is not tried: on a closed wire it is the same point as 0, so the answer would be
  // ambiguous.
  for (int first = 1; first <= 4; ++first)
    for (const double ratio : {0.0, 0.1, 0.3, 0.6, 0.9}) {
      VEXMathPoint at;
      double begin = 0, found = -1;
      ASSERT_TRUE(
          VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(body, nullptr, wire->GetVertex(first)->GetMathPoint(), begin));
      // The remainder carries the sum past the wire's own start: a vertex at 0.75 and a ratio of
      // 0.6 make 1.35, hence 0.35.
      VEXPGMStaticGlobalRatio::VEXMathPointFromGR(body, nullptr, std::fmod(begin + ratio, 1.0), at);
      EXPECT_EQ(GetRatioFromMathPoint(at, wire, wire->GetVertex(first), &factory, found), S_OK);
      EXPECT_NEAR(found, ratio, 1e-6) << first;
    }
}

// The edge runs from x = 10 to x = 0, so a quarter of the way is 10 - 2.5 = 7.5 on the line.
// Measuring along the curve instead would give 2.5.
TEST_F(CurveBasedServices, AnEdgeAgainstItsCurveIsMeasuredFromItsStart) {
  VEXCurve* line = factory.CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(10, 0, 0));
  VEXCrvLimits limits(line->CreateParam(0), line->CreateParam(10));
  short against = -1;
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(&factory, nullptr, 1, &line, &limits, &against));
  wire->Run();
  VEXCrvParam param;
  // Take adopts the returned reference, so no Release is needed here.
  const VEXCurve_var curve = VEXCurve_var::Take(GetCurveFromBody(wire->GetResult(), 0.25, param));
  EXPECT_EQ(curve, line);
  EXPECT_NEAR(param.GetParam(), 7.5, 1e-7);
}

TEST_F(CurveBasedServices, APointFindsItsDomain) {
  TopoDS_Compound two;
  BRep_Builder().MakeCompound(two);
  for (const double y : {0.0, 5.0})
    BRep_Builder().Add(two, BRepBuilderAPI_MakeEdge(gp_Pnt(0, y, 0), gp_Pnt(10, y, 0)).Edge());
  VEXBody* body = BodyOf(two);
  VEXDomain* domain = nullptr;
  VEXCell* cell = nullptr;
  for (int i = 1; i <= 2; ++i) {
    VEXMathPoint middle;
    body->GetDomain(i)->GetCell(1)->GetCentre(middle);
    EXPECT_EQ(GetDomainOnWireFromMathPoint(body, middle, domain, &cell), S_OK);
    EXPECT_EQ(domain, body->GetDomain(i));
    EXPECT_EQ(cell, body->GetDomain(i)->GetCell(1));
  }
  // The point is one unit off the nearer edge. The domain still holds the one found last, so the
  // next check shows that failure clears it.
  EXPECT_EQ(GetDomainOnWireFromMathPoint(body, {5, 1, 0}, domain), E_FAIL);
  EXPECT_FALSE(domain);
}

TEST_F(CurveBasedServices, EndsAndMiddlesAreListed) {
  VEXBody* hook = Hook();
  VEXListValVEXMathPoint ends, middles;
  GetAllExtremities(hook, ends);
  ASSERT_EQ(ends.Size(), 2);
  // Either end may be listed first, so the nearer one is compared with the hook's foot at the
  // origin.
  EXPECT_LE(std::min(ends[1].DistanceTo({0, 0, 0}), ends[2].DistanceTo({0, 0, 0})), 1e-9);
  GetAllMiddlePoints(hook, middles);
  ASSERT_EQ(middles.Size(), 3);
  // Lists count from 1, and the arc is the second edge whichever way the wire runs.
  EXPECT_LE(middles[2].DistanceTo({5, 15, 0}), 1e-9);

  // A full circle has no free ends. Both lists still hold the hook's points and are added to, so
  // the circle's middle, opposite its start at (5, 0, 0), becomes entry 4.
  VEXBody* round = BodyOf(BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 5)).Edge());
  GetAllExtremities(round, ends);
  EXPECT_EQ(ends.Size(), 2); // nothing more
  GetAllMiddlePoints(round, middles);
  EXPECT_LE(middles[4].DistanceTo({-5, 0, 0}), 1e-9);
}

TEST_F(CurveBasedServices, DistancesAgreeWithTheKernel) {
  VEXBody* plate = BodyOf(bodies::Plate(1, 2));
  VEXBody* ball = BodyOf(BRepPrimAPI_MakeSphere(gp_Pnt(5, 60, 30), 3).Shape());
  const int before = factory.GetNumberOfObjects();
  const BRepExtrema_DistShapeShape kernel(VEXShape(plate), VEXShape(ball));
  double distance = 0;
  VEXMathPoint a, b;
  EXPECT_EQ(GetMinDistBodyBody(plate, ball, &factory, distance, a, b), S_OK);
  EXPECT_NEAR(distance, kernel.Value(), 1e-6);
  // The two points must really be as far apart as the reported distance, not just lie near the
  // bodies.
  EXPECT_NEAR(a.DistanceTo(b), distance, 1e-6);
  EXPECT_EQ(GetMinDistBodyBody(plate, nullptr, &factory, distance, a, b), E_FAIL);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(CurveBasedServices, ShellNormalsPointOutOfASolidsSkin) {
  TopExp_Explorer shell(bodies::Plate(2, 2), TopAbs_SHELL);
  VEXBody* skin = BodyOf(shell.Current());
  VEXMathPoint centre, point;
  VEXMathDirection normal, again;
  EXPECT_EQ(GetShellCenterNormaleUI(skin, centre, normal), S_OK);
  for (VEXFace* face : All<VEXFace>(skin)) {
    ASSERT_EQ(GetShellCenterNormaleUI(skin, centre, normal, face), S_OK);
    EXPECT_EQ(GetShellNormalAtParam(skin, VEXCXTools::EstimateCenterParamOnFace(face), face, point, again), S_OK);
    EXPECT_EQ(point, centre);
    EXPECT_EQ(again, normal);
    // A shell alone has no inside, so a solid is made from it; a step of 0.01 from the centre
    // along the normal must then land outside.
    BRepClass3d_SolidClassifier outside(BRepBuilderAPI_MakeSolid(TopoDS::Shell(VEXShape(skin))).Solid());
    outside.Perform(ToKernel(centre + normal * 0.01), 1e-7);
    EXPECT_EQ(outside.State(), TopAbs_OUT);
  }
  EXPECT_EQ(GetShellCenterNormaleUI(Hook(), centre, normal), E_FAIL);
  EXPECT_EQ(GetShellNormalAtParam(skin, {}, nullptr, point, normal), E_FAIL);
}

TEST_F(CurveBasedServices, APointBesideAnEdgeLiesOnItsFace) {
  TopExp_Explorer shell(bodies::Plate(1, 1), TopAbs_SHELL);
  VEXBody* skin = BodyOf(shell.Current());
  VEXTopData data;
  const int before = factory.GetNumberOfObjects();
  for (VEXEdge* edge : All<VEXEdge>(skin)) {
    VEXMathPoint beside, middle;
    ASSERT_EQ(GetPointClosestToEdgeAndOnFace(&factory, &data, edge, skin, beside), S_OK);
    edge->GetCentre(middle);
    // The middle of the edge would also lie on its faces, so the point has to be clearly away from
    // it.
    EXPECT_GT(beside.DistanceTo(middle), 1e-3);
    VEXListPtrVEXCell faces;
    edge->GetUsers(skin, faces);
    // The point needs to lie on just one of the faces at the edge, hence the least distance. If no
    // face were found, the value would stay at 1 and the check would fail.
    double least = 1;
    for (VEXCell* face : faces)
      least = std::min(
          least,
          BRepExtrema_DistShapeShape(VEXShape(face), BRepBuilderAPI_MakeVertex(ToKernel(beside)).Shape()).Value());
    EXPECT_LE(least, 1e-5);
  }
  VEXMathPoint beside;
  // The top data may be null, but the cell must be an edge: a vertex is refused.
  EXPECT_EQ(GetPointClosestToEdgeAndOnFace(&factory, nullptr, All<VEXEdge>(skin)[0], skin, beside), S_OK);
  EXPECT_EQ(GetPointClosestToEdgeAndOnFace(&factory, &data, All<VEXVertex>(skin)[0], skin, beside), E_FAIL);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}
