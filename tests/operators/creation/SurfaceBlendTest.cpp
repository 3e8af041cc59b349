/*
 * Tests the operator that joins two borders by a blend surface. Make builds a curved sheet and
 * copies its border into a wire; Give passes that wire, the parameters of its ends and the sheet
 * as support, and type, continuity and tension can be set before Compute. The body from GetResult
 * is judged at its joints with the supports, by its area or by its box. A border without a support
 * is a plain curve in space, which the blend can only meet.
 */
#include "VEXKyBlendOper.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class SurfaceBlend : public TopOperators {
protected:
  // The ends are parameters on the border's curve and say which part of it is joined; a test may
  // narrow them to use less than the whole.
  struct Sheet {
    VEXBody_var body, border; // the border as a wire of its own
    VEXCrvParam ends[2];
  };
  /// 30 wide along y, from its border at x away from the other one; it rises and bends. Of a turn 1 and 2 reverse the
  /// parameters, 4 exchanges them.
  Sheet Make(double x, int away, int turn) {
    VEXMathGridOfPoints poles(3, 3);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j) {
        // Here i counts the rows away from the border and j runs along it. The turn changes the
        // place a pole takes in the grid, not the pole itself, so the eight turns give one shape
        // with differently running parameters.
        const int u = turn & 1 ? 2 - i : i, v = turn & 2 ? 2 - j : j;
        poles(turn & 4 ? v : u, turn & 4 ? u : v) = {x + 10.0 * i * away, 15.0 * j,
                                                     2.0 * i + (i == 2 ? 1.5 : 0) + (j == 1 ? 2 : 0)};
      }
    VEXFace* face = nullptr;
    VEXSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, poles, nullptr);
    Sheet sheet{CreateFaceFromSurface(&factory, surface, face)};
    // The surface made above is gone after this, so the border below is taken from
    // face->GetSurface().
    factory.Remove(surface);
    for (VEXCell* cell : All(sheet.body, 1)) {
      auto* edge = static_cast<VEXEdge*>(cell);
      VEXMathPoint middle;
      edge->GetCentre(middle);
      VEXEdge* made = nullptr;
      if (std::abs(middle.x - x) < 1e-6)
        sheet.border = CreateEdgeFromCurve(&factory, GetRefCurve(edge, face->GetSurface()), made);
    }
    VEXCurve* curve = GetFirstCurve(static_cast<VEXEdge*>(All(sheet.border, 1)[1]));
    GetLimitsOfEdge(static_cast<VEXEdge*>(All(sheet.border, 1)[1]), curve, sheet.ends[0], sheet.ends[1]);
    return sheet;
  }
  static int Give(VEXKyBlendOper& blend, int border, Sheet& sheet, bool owned = false) {
    return blend.UpdateSupport(border, sheet.border, sheet.ends, sheet.body, owned);
  }
  static double AreaOf(const VEXBody* body) { return VEXMassProperties3D(body).GetArea(); }
};

TEST_F(SurfaceBlend, ItGoesOnFromBothSidesHoweverTheyRun) {
  for (const int type : {0, 1})
    for (int turn = 0; turn < 8; ++turn) {
      // 5 * turn + 2 modulo 8 runs through all eight turns, since 5 and 8 share no factor, and
      // differs from turn each time: 0 goes with 2, 1 with 7, 2 with 4.
      Sheet left = Make(0, -1, turn), right = Make(20, 1, (5 * turn + 2) % 8);
      const int before = factory.GetNumberOfObjects();
      VEXKyBlendOper blend(&factory, &data);
      ASSERT_EQ(Give(blend, 0, left) + Give(blend, 1, right), 0);
      EXPECT_EQ(blend.SetBlendType(type), type);
      ASSERT_EQ(blend.Compute(), 0);
      ASSERT_TRUE(blend.GetResult());
      EXPECT_EQ(blend.GetCurrentBlendType(), type);
      for (const Sheet& side : {left, right}) {
        VEXKyConnectCheckerLightOper joint(blend.GetResult(), side.body);
        joint.Run();
        EXPECT_LE(joint.GetDistance(), 0.001) << type << turn;
        EXPECT_LE(joint.GetAngle(), 0.1) << type << turn;
        EXPECT_LE(joint.GetCurvature(), 0.5) << type << turn; // percent
      }
      EXPECT_NEAR(AreaOf(blend.GetResult()), 607, 1) << type << turn; // not twisted
      int faces, patches, orders[2];
      blend.GetBlendInfo(faces, patches, orders[0], orders[1]);
      EXPECT_EQ(faces, 1);
      // Order 6 is degree 5, with six poles across the blend: three from either side settle place,
      // tangent and curvature. It may belong to either direction, hence the larger of the two.
      EXPECT_EQ(std::max(orders[0], orders[1]), 6);
      // The operator is still alive when the objects are counted, so apart from this result it may
      // not have left anything in the factory.
      EraseBody(blend.GetResult());
      EXPECT_EQ(factory.GetNumberOfObjects(), before);
    }
}

TEST_F(SurfaceBlend, BordersMayEndInPoles) {
  // Two quarters of a small dome, 100 apart, their borders from rim to top
  Sheet quarters[2];
  for (const int side : {0, 1}) {
    const VEXMathPoint centre(0, 100.0 * side, 0);
    VEXCurve* arc = factory.CreateCircle(VEXMathPlane(centre, VEXMathI, VEXMathK), 5);
    arc->SetLimits({arc->CreateParam(0), arc->CreateParam(VEXPI / 2)});
    // The axes point opposite ways, so the domes turn away from each other and leave the space
    // between their borders free.
    const VEXMathDirection axis(0, 0, side ? 1 : -1);
    VEXSurface* dome = factory.CreateRevolution(arc, VEXMathLine(centre, axis), VEXPI / 2);
    VEXFace* face = nullptr;
    quarters[side].body = CreateFaceFromSurface(&factory, dome, face);
    for (VEXCell* cell : All(quarters[side].body, 1)) {
      auto* edge = static_cast<VEXEdge*>(cell);
      VEXMathPoint middle;
      edge->GetCentre(middle);
      VEXEdge* made = nullptr;
      // The middle of the arc lies at 45 degrees, 5 / sqrt(2) = 3.54 from the centre along both x
      // and z.
      if (middle.DistanceTo(centre + VEXMathVector(1, 0, 1) * (5 * VEXINVSQRT2)) > 0.1)
        continue;
      VEXCurve* curve = GetRefCurve(edge, face->GetSurface());
      quarters[side].border = CreateEdgeFromCurve(&factory, curve, made);
      GetLimitsOfEdge(edge, curve, quarters[side].ends[0], quarters[side].ends[1]);
    }
    ASSERT_TRUE(quarters[side].border);
  }
  VEXKyBlendOper blend(&factory, &data);
  ASSERT_EQ(Give(blend, 0, quarters[0]) + Give(blend, 1, quarters[1]), 0);
  blend.SetBlendType(0);
  ASSERT_EQ(blend.Compute(), 0);
  for (const Sheet& side : quarters) {
    VEXKyConnectCheckerLightOper joint(blend.GetResult(), side.body);
    joint.Run();
    EXPECT_LE(joint.GetDistance(), 0.001);
    EXPECT_LE(joint.GetAngle(), 0.1);
  }
}

TEST_F(SurfaceBlend, BordersMayBeginBesideASideThatIsNearlyAPoint) {
  for (const double width : {1e-7, 1e-6}) {
    // The border is the row i = 0. At its beginning the next pole is off by (0, width, 2 * width),
    // which points 63 degrees out of the plane, while further along the sheet leaves the border in
    // the plane, towards +y. A tangent plane read at that corner alone would not fit the rest of
    // the border.
    VEXMathGridOfPoints poles(4, 4); // flat, but for that side
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles(i, j) = j == 0 ? VEXMathPoint(0, width * i, width * i * (3 - i)) : VEXMathPoint(10 * j, 2.0 * i * j, 0);
    VEXFace* face = nullptr;
    Sheet left{CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr), face)};
    for (VEXCell* cell : All(left.body, 1)) {
      auto* edge = static_cast<VEXEdge*>(cell);
      VEXMathPoint middle;
      edge->GetCentre(middle);
      if (middle.DistanceTo({15, 0, 0}) > 0.01)
        continue;
      VEXEdge* made = nullptr;
      VEXCurve* curve = GetRefCurve(edge, face->GetSurface());
      left.border = CreateEdgeFromCurve(&factory, curve, made);
      GetLimitsOfEdge(edge, curve, left.ends[0], left.ends[1]);
    }
    VEXBody_var far = Line({0, -40, 10}, {30, -40, 10}), none;
    VEXCrvParam ends[2];
    static_cast<VEXEdge*>(All(far, 1)[1])->GetParams(ends[0], ends[1]);
    VEXKyBlendOper blend(&factory, &data);
    ASSERT_EQ(Give(blend, 0, left) + blend.UpdateSupport(1, far, ends, none, 0), 0);
    blend.SetBlendType(0);
    // The first border has a support to be tangent to; the far line has none and is given 1.
    const unsigned tangent[] = {4, 1};
    blend.SetContinuity(tangent);
    ASSERT_EQ(blend.Compute(), 0) << width;
    VEXKyConnectCheckerLightOper joint(blend.GetResult(), left.body);
    joint.Run();
    EXPECT_LE(joint.GetDistance(), 0.001) << width;
    EXPECT_LE(joint.GetAngle(), 0.1) << width;
  }
}

/// A lip along an opening, 9 deep; the opening is an uneven spline of 8 arcs.
TEST_F(SurfaceBlend, AStripBetweenRingsKeepsTheirArcs) {
  const auto ring = [&](double wider, double z) {
    constexpr double reach[] = {40, 38, 35, 30, 22, 18, 20, 26, 33, 38, 40};
    std::vector<VEXMathPoint> poles;
    for (int i = 0; i <= 10; ++i) {
      const double angle = VEX2PI * i / 10;
      poles.emplace_back((reach[i] + wider) * std::cos(angle), (reach[i] + wider) * std::sin(angle), z);
    }
    // The poles beside the seam are laid on one line through it, at equal distances, so the ring
    // closes without a kink.
    const VEXMathVector along = (poles[1] - poles[9]) / 2;
    poles[1] = poles[0] + along, poles[9] = poles[0] - along;
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory,
                               factory.CreateNurbsCurve(VEXKnotVector(3, 0, 8), 0, {11, poles.data()}, nullptr), edge);
  };
  // Between rings of the same shape one patch for each of the 8 arcs has to do; if one ring is
  // wider by 1, up to three for each arc are allowed, 24 in all.
  for (const auto& [wider, most] : {std::pair(0.0, 8), {1.0, 24}}) {
    VEXKyBlendOper blend(&factory, &data);
    VEXBody_var rings[] = {ring(0, 0), ring(wider, -9)}, none;
    for (const int i : {0, 1}) {
      VEXCrvParam ends[2];
      static_cast<VEXEdge*>(All(rings[i], 1)[1])->GetParams(ends[0], ends[1]);
      ASSERT_EQ(blend.UpdateSupport(i, rings[i], ends, none, 0), 0);
    }
    blend.SetBlendType(0);
    ASSERT_EQ(blend.Compute(), 0);
    int faces, patches, orders[2];
    blend.GetBlendInfo(faces, patches, orders[0], orders[1]);
    EXPECT_EQ(faces, 1);
    EXPECT_LE(patches, most) << wider;
  }
}

TEST_F(SurfaceBlend, OnlyTheChosenPartsAreJoined) {
  Sheet left = Make(0, -1, 0), right = Make(20, 1, 0);
  for (Sheet* sheet : {&left, &right}) {
    // Both ratios refer to the whole border, so the limits are taken before either end moves.
    const VEXCrvLimits whole(sheet->ends[0], sheet->ends[1]);
    sheet->ends[0].SetParam(0.25, whole);
    sheet->ends[1].SetParam(0.75, whole);
  }
  VEXKyBlendOper blend(&factory, &data);
  EXPECT_EQ(blend.Compute(), 1);
  Give(blend, 0, left), Give(blend, 1, right);
  ASSERT_EQ(blend.Compute(), 0);
  VEXMathBox box;
  blend.GetResult()->GetBoundingBox(box);
  // Along the border y runs evenly from 0 to 30, so the part from 0.25 to 0.75 is 15 long.
  EXPECT_NEAR(box.GetHigh().y - box.GetLow().y, 15, 0.1);
  VEXMathPoint centres[2];
  EXPECT_EQ(blend.GetReferenceCenters(centres), 0);
  // The middle pole of the border has z = 2, and the curve rises to half of that.
  EXPECT_NEAR(centres[1].DistanceTo({20, 15, 1}), 0, 1e-3);
  VEXListPtrVEXBody wires, supports; // both borders, whole
  // No parameters go with the lists, so the narrowed ends given earlier no longer hold.
  wires.Append(left.border), wires.Append(Make(20, 1, 0).border);
  supports.Append(left.body), supports.Append(nullptr);
  EXPECT_EQ(blend.UpdateSupport(wires, supports), 0);
  ASSERT_EQ(blend.Compute(), 0);
  blend.GetResult()->GetBoundingBox(box);
  EXPECT_NEAR(box.GetHigh().y - box.GetLow().y, 30, 0.1);
}

TEST_F(SurfaceBlend, TensionsAndAngles) {
  for (const int isoparametric : {1, 2}) { // the blend finds out for itself that 2 is 1 here
    Sheet left = Make(0, -1, 0), right = Make(20, 1, 0);
    VEXKyBlendOper blend(&factory, &data);
    Give(blend, 0, left), Give(blend, 1, right);
    // Each call computes again with the same blend, so tensions set between the calls stay in
    // force.
    const auto area = [&](int type) {
      blend.SetBlendType(type);
      EXPECT_EQ(blend.Compute(), 0);
      return AreaOf(blend.GetResult());
    };
    const double plain = area(isoparametric);
    const int firstEnd[] = {0, 0}, secondEnd[] = {0, 1};
    blend.SetTangencyTension(secondEnd, 3);
    EXPECT_NEAR(area(isoparametric), plain, 1e-6); // only the first end counts
    const double uneven = area(0);                 // at once after the change of type
    EXPECT_GT(uneven, plain + 5);
    EXPECT_NEAR(area(0), uneven, 1e-6);
    blend.ResetTensions();
    blend.SetTangencyTension(firstEnd, 3);
    EXPECT_GT(area(isoparametric), plain + 5);
  }
}

TEST_F(SurfaceBlend, OwnedSupportsEndWithIt) {
  Sheet first = Make(0, -1, 0), second = Make(0, -1, 0), back = Make(0, -1, 0), lent = Make(20, 1, 0);
  {
    VEXKyBlendOper blend(&factory, &data);
    // While owned, back is replaced by second, and second is then replaced by itself. Owned
    // supports must not be destroyed at that moment, as back is still to be lent below.
    for (Sheet* sheet : {&first, &back, &second, &second})
      Give(blend, 0, *sheet, true);
    Give(blend, 1, lent);
    VEXListPtrVEXBody wires, supports;
    wires.Append(back.border), wires.Append(lent.border);
    supports.Append(back.body), supports.Append(lent.body);
    blend.UpdateSupport(wires, supports); // lent from now on
  }
  // The handles outlive the blend; a body that was removed no longer has a container.
  EXPECT_FALSE(first.body->GetContainer());
  EXPECT_FALSE(second.body->GetContainer());
  EXPECT_TRUE(back.body->GetContainer());
  EXPECT_TRUE(lent.body->GetContainer());
}

TEST_F(SurfaceBlend, ABorderTakesWhatItsSupportCanGive) {
  Sheet left = Make(0, -1, 0);
  VEXBody_var line = Line({20, 0, 0}, {20, 30, 0}), none;
  VEXCrvParam ends[2];
  static_cast<VEXEdge*>(All(line, 1)[1])->GetParams(ends[0], ends[1]);
  VEXKyBlendOper blend(&factory, &data);
  EXPECT_EQ(blend.GetAuthorizedContinuities(0), 1u);
  Give(blend, 0, left);
  EXPECT_EQ(blend.UpdateSupport(1, line, ends, none, 0), 0);
  // A missing wire is refused with 1, and the line given before stays as the border, as its code
  // and the later runs show.
  EXPECT_EQ(blend.UpdateSupport(1, none, ends, none, 0), 1);
  unsigned codes[2];
  blend.GetContinuity(codes);
  EXPECT_EQ(codes[0], 8u);
  EXPECT_EQ(codes[1], 1u);
  // A mask adds up the codes that a border may take: 0x0B is 8 + 2 + 1 and 0x15 is 16 + 4 + 1. The
  // line without a support keeps to 1 for both types.
  for (const auto& [type, allowed] : {std::pair(1, 0x0Bu), {0, 0x15u}}) {
    EXPECT_EQ(blend.SetBlendType(type), type);
    EXPECT_EQ(blend.Compute(), 0);
    EXPECT_EQ(blend.GetAuthorizedContinuities(0), allowed);
    EXPECT_EQ(blend.GetAuthorizedContinuities(1), 1u);
  }
  const unsigned tooMuch[] = {8, 8}; // a line in space has no tangent plane
  blend.SetContinuity(tooMuch);
  // 2 stands for codes that cannot be met, unlike the 1 for missing borders, and the result of the
  // earlier run is not handed out.
  EXPECT_EQ(blend.Compute(), 2);
  EXPECT_FALSE(blend.GetResult());
}

} // namespace
