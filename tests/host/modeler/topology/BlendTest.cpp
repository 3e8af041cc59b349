/*
 * Checks the surfaces that a blend lays between two wires: that they reach both borders, follow
 * the supports there and neither twist, collapse nor break up into needless patches. Each test
 * makes two borders, and support faces where tangency matters, and hands them to Between, which
 * runs the operator and returns the surface of its first face. The test then looks at that surface
 * near chosen points through VEXSearch, or half way across it through its limits. Nothing is
 * assumed about how the surface is parametrised unless the test is about that.
 */
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRep_Builder.hxx>
#include <Geom2d_Line.hxx>
#include <Geom_SphericalSurface.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Cylinder.hxx>

#include "TopOperators.h"
#include "VEXKernelBridge.h"
#include "VEXKernelGuard.h"
#include "VEXSearch.h"
#include "VEXTopBlend.h"

namespace {

class Blend : public TopOperators {
protected:
  /// A face at a height inside these corners.
  VEXBody* Level(double z, const std::vector<VEXMathPoint2D>& corners) {
    VEXPlane* plane = factory.CreatePlane(VEXMathPlane({0, 0, z}, VEXMathI, VEXMathJ));
    std::vector<VEXPCurve*> sides;
    for (std::size_t i = 0; i < corners.size(); ++i) {
      // The remainder leads from the last corner back to the first, so the corners are given once
      // each and the outline closes by itself.
      const VEXMathPoint2D &a = corners[i], &b = corners[(i + 1) % corners.size()];
      sides.push_back(factory.CreatePLine(plane, plane->CreateParam(a.x, a.y), plane->CreateParam(b.x, b.y)));
    }
    return Run(
        VEXCreateTopSkin(&factory, &data, plane, static_cast<int>(sides.size()), sides.data(), nullptr, nullptr));
  }
  /// A wire through these points.
  VEXBody* Chain(const std::vector<VEXMathPoint>& points) {
    std::vector<VEXCurve*> lines;
    std::vector<VEXCrvLimits> limits;
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
      lines.push_back(factory.CreateLine(points[i], points[i + 1]));
      // A line made from two points is measured by length, so it ends at the distance between them
      // and not at 1.
      limits.emplace_back(lines.back()->CreateParam(0), lines.back()->CreateParam(points[i].DistanceTo(points[i + 1])));
    }
    return Run(VEXCreateTopWire(&factory, &data, static_cast<int>(lines.size()), lines.data(), limits.data(), nullptr));
  }
  // Both sides get the same continuity level, and both ends of each side the same angle setting.
  // The supports may be null, which the tests do only with level 0, where there is nothing to be
  // tangent to.
  VEXSurface* Between(VEXBody* first, VEXBody* second, VEXBody* support1, VEXBody* support2, int level, int angle = 1,
                      int type = 0) {
    const auto blend = Own(VEXCreateTopBlend(&factory, &data, first, second, support1, support2));
    blend->SetType(type);
    for (const int i : {1, 2}) {
      blend->SetContinuity(i, level);
      for (const int end : {1, 2})
        blend->SetBorderAngle(i, end, angle);
    }
    blend->SetCoupling(3);
    blend->Run();
    return static_cast<VEXFace*>(All(blend->GetResult(), 2)[1])->GetSurface();
  }
};

TEST_F(Blend, BordersTurnACornerWithTheirSupports) {
  // The borders turn a corner at (10, 0, 0) and at (5, 5, 5) and run in opposite directions, so
  // the blend has to turn one round before it pairs them.
  VEXBody* low = Level(0, {{0, 0}, {10, 0}, {10, 10}, {20, 10}, {20, -10}, {0, -10}});
  VEXBody* high = Level(5, {{0, 5}, {5, 5}, {5, 10}, {0, 10}});
  VEXBody *outer = Chain({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}}), *inner = Chain({{5, 10, 5}, {5, 5, 5}, {0, 5, 5}});
  for (const int level : {0, 1, 2}) {
    const VEXSurface* surface = Between(outer, inner, low, high, level);
    // This point is the middle between the two corners. The surface passes there only if corner is
    // matched with corner.
    EXPECT_LE(VEXSearch(surface).Find({7.5, 2.5, 2.5}).distance, 1e-3) << level; // corner with corner
    // Points on both borders, some only 0.5 from a corner, where a surface that rounds it off
    // would miss them.
    for (const VEXMathPoint& at :
         {VEXMathPoint(4, 0, 0), {9.5, 0, 0}, {10, 0.5, 0}, {10, 8, 0}, {4.5, 5, 5}, {5, 9, 5}}) {
      const auto foot = VEXSearch(surface).Find(at);
      EXPECT_LE(foot.distance, 1e-3);
      VEXMathDirection normal;
      ASSERT_TRUE(surface->EvalNormal(surface->CreateParam(foot.u, foot.v), normal));
      // The supports are level, so from tangency on the surface must begin level too. With level 0
      // its direction at the border is free.
      if (level > 0) {
        EXPECT_NEAR(std::abs(normal.z), 1, 1e-5) << level;
      }
    }
  }
}

TEST_F(Blend, RingsAreNotTwistedWhereverTheyBegin) {
  const auto ring = [&](double z, double start, double sense) {
    // The circle begins at the angle start, and sense -1 makes it run the other way round, while
    // the points it covers stay the same.
    VEXCurve* circle = factory.CreateCircle(VEXMathPlane({0, 0, z}, VEXMathVector(std::cos(start), std::sin(start), 0),
                                                         VEXMathVector(-std::sin(start), std::cos(start), 0) * sense),
                                            20);
    VEXCrvLimits limits;
    circle->GetLimits(limits);
    return Run(VEXCreateTopWire(&factory, &data, 1, &circle, &limits, nullptr));
  };
  for (const auto& [start, sense] : {std::pair(0.0, 1.0), {VEXPI, 1.0}, {0.7, 1.0}, {0.0, -1.0}, {2.5, -1.0}}) {
    const VEXSurface* tube = Between(ring(0, 0, 1), ring(40, start, sense), nullptr, nullptr, 0);
    VEXSurLimits limits;
    tube->GetLimits(limits);
    for (int i = 0; i <= 20; ++i) {
      VEXSurParam at;
      at.SetParam(i / 20.0, 0.5, limits);
      const VEXMathPoint point = tube->EvalPoint(at);
      // Half way up, the tube must still be 20 wide. Were the rings joined from start to start, a
      // start of VEXPI would pull all lines through the axis, and 0.7 would leave only 20 *
      // cos(0.35), about 18.8.
      EXPECT_NEAR(std::hypot(point.x, point.y), 20, 0.01) << start << " " << sense;
    }
  }
}

/// Along the opening that a rounded edge leaves: its arcs are rational, and uneven in their parameters.
TEST_F(Blend, AStripTakesNoMorePatchesThanItsBordersHaveEdges) {
  const auto opening = [&](double deep) {
    const auto side = [&](const std::vector<VEXMathPoint>& corners) -> VEXCurve* {
      const double weights[] = {1, std::sqrt(0.5), 1};
      const int n = static_cast<int>(corners.size());
      // Three corners give a quarter of a circle, rational with the middle weight at the square
      // root of one half. Two corners give a plain line.
      return factory.CreateNurbsCurve(VEXKnotVector(n - 1), n == 3, {n, corners.data()}, n == 3 ? weights : nullptr);
    };
    const double low = -deep, high = 1 - deep;
    // The four sides follow one another and the last ends where the first begins, so the wire is
    // closed.
    VEXCurve* sides[] = {side({{1, 0, low}, {1, 0, high}, {0, 0, high}}), side({{0, 0, high}, {0, 30, high}}),
                         side({{0, 30, high}, {1, 30, high}, {1, 30, low}}), side({{1, 30, low}, {1, 0, low}})};
    VEXCrvLimits limits[4];
    for (const int i : {0, 1, 2, 3})
      sides[i]->GetLimits(limits[i]);
    return Run(VEXCreateTopWire(&factory, &data, 4, sides, limits, nullptr));
  };
  const auto* strip = dynamic_cast<VEXNurbsSurface*>(Between(opening(0), opening(2), nullptr, nullptr, 0));
  ASSERT_TRUE(strip);
  // One patch for each of the four edges. The product is compared, as it doesn't matter which of
  // the two directions runs along the border.
  EXPECT_EQ(strip->GetKnotVectorU()->GetNumberOfArcs() * strip->GetKnotVectorV()->GetNumberOfArcs(), 4);
}

/// Where control points lie together at the end of a curve, its parameter rests there.
TEST_F(Blend, DoesNotRestWhereItsBordersDo) {
  const auto border = [this](double x) {
    // The first two poles coincide, so the derivative at the start, 3 times their difference, is
    // zero.
    const VEXMathPoint poles[] = {{x, 0, 0}, {x, 0, 0}, {x, 20, 0}, {x, 40, 0}};
    VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr);
    return Run(VEXCreateTopWire(&factory, &data, 1, &curve, nullptr, nullptr));
  };
  const VEXSurface* surface = Between(border(0), border(30), nullptr, nullptr, 0);
  // The middle of the line that joins the two starts. If the surface took over the borders'
  // parameters, its derivative along them would vanish here, and so would the cross product below.
  const auto foot = VEXSearch(surface).Find({15, 0, 0});
  VEXMathVector u, v;
  surface->EvalFirstDeriv(surface->CreateParam(foot.u, foot.v), u, v);
  EXPECT_GE((u ^ v).Norm(), 0.1);
}

/// Up a ball along one circle and down along another. The pole between them is an edge without a length, which may lack
/// a curve.
TEST_F(Blend, ABorderMayRunThroughATip) {
  const BRep_Builder builder;
  const auto border = [&](const gp_Sphere& ball, bool hasCurve) {
    const auto vertex = [&](double x, double y, double z) {
      return BRepBuilderAPI_MakeVertex(gp_Pnt(gp_XYZ(x, y, z) * ball.Radius())).Vertex();
    };
    const TopoDS_Vertex top = vertex(0, 0, 1);
    TopoDS_Edge tip;
    builder.MakeEdge(tip);
    // The edge begins and ends at the same vertex, the pole of the ball.
    builder.Add(tip, top.Oriented(TopAbs_FORWARD));
    builder.Add(tip, top.Oriented(TopAbs_REVERSED));
    if (hasCurve)
      builder.UpdateEdge(tip, new Geom2d_Line(gp_Pnt2d(0, M_PI / 2), gp::DX2d()), new Geom_SphericalSurface(ball), {},
                         1e-7);
    builder.Range(tip, 0, M_PI / 2);
    TopoDS_Wire wire;
    builder.MakeWire(wire);
    const gp_Circ up(gp_Ax2(gp::Origin(), -gp::DY(), gp::DX()), ball.Radius()),
        down(gp_Ax2(gp::Origin(), -gp::DX(), gp::DZ()), ball.Radius());
    builder.Add(wire, BRepBuilderAPI_MakeEdge(up, vertex(1, 0, 0), top));
    builder.Add(wire, tip);
    builder.Add(wire, BRepBuilderAPI_MakeEdge(down, top, vertex(0, 1, 0)));
    return VEXBodyOf(&factory, wire);
  };
  const gp_Sphere inner(gp_Ax3(), 10), outer(gp_Ax3(), 15);
  for (const int type : {0, 2})
    for (const bool hasCurve : {true, false}) {
      const VEXSurface* surface =
          Between(border(inner, hasCurve), border(outer, hasCurve), VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(inner)),
                  VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(outer)), 1, 1, type);
      // The pole of the inner ball belongs to the border, so the surface must reach it, whether or
      // not the tip has a curve.
      EXPECT_LE(VEXSearch(surface).Find({0, 0, 10}).distance, 1e-3) << hasCurve << type;
    }
}

TEST_F(Blend, TubesAreJoinedRoundABend) {
  struct End { // of a tube that comes from there
    VEXMathPoint middle;
    VEXMathVector away;
  };
  const auto blend = [&](const End& first, const End& second, double start, double sense) {
    std::vector<VEXBody*> rims, tubes;
    for (const End& end : {first, second}) {
      // Turns VEXMathJ about the axis of the tube by start, which moves the point where the rim
      // begins.
      const VEXMathVector x = VEXMathJ * std::cos(start) + (end.away ^ VEXMathJ) * std::sin(start);
      VEXCurve* circle = factory.CreateCircle(VEXMathPlane(end.middle, x, (end.away ^ x) * sense), 20);
      VEXCrvLimits limits;
      circle->GetLimits(limits);
      rims.push_back(Run(VEXCreateTopWire(&factory, &data, 1, &circle, &limits, nullptr)));
      const gp_Cylinder pipe(gp_Ax3(VEXToKernel(end.middle), VEXToKernel(end.away)), 20);
      // The pipe runs from -30 to 0 along away, so it ends at the rim and the blend goes on from
      // there.
      tubes.push_back(VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(pipe, 0, 2 * M_PI, -30, 0).Shape()));
      // Only the first rim takes the given start and sense. The second one begins at 1 and runs
      // forward in each case.
      start = sense = 1;
    }
    return Between(rims[0], rims[1], tubes[0], tubes[1], 1);
  };
  const End upright{{0, 0, 0}, VEXMathK};
  // The first end faces the upright tube at a right angle. The second opens upwards like it, so
  // the blend has to turn back by half a circle.
  for (const End& other : {End{{60, 0, 60}, -VEXMathVector(VEXMathI)}, {{120, 0, 0}, VEXMathK}})
    for (const auto& [start, sense] : {std::pair(0.0, 1.0), {2.5, 1.0}, {4.0, -1.0}}) {
      const VEXSurface* bend = blend(upright, other, start, sense);
      VEXSurLimits limits;
      bend->GetLimits(limits);
      constexpr int n = 20;
      std::vector<VEXMathVector> halfWay;
      // The ring is closed, so a point at i = n would only repeat the first.
      for (int i = 0; i < n; ++i) {
        VEXSurParam at;
        at.SetParam(double(i) / n, 0.5, limits);
        halfWay.push_back(bend->EvalPoint(at) - VEXMathPoint());
      }
      VEXMathVector room(0, 0, 0);
      // Half the sum of these cross products is the area the section encloses, as a vector. Parts
      // that run round the other way are subtracted, so a section that is twisted into an eight or
      // squeezed flat falls below 600.
      for (int i = 0; i < n; ++i)
        room = room + (halfWay[i] ^ halfWay[(i + 1) % n]) / 2;
      EXPECT_GE(room.Norm(), 600) << other.middle.x << " " << start; // that of the tubes is 1257
    }
}

TEST_F(Blend, ItsSidesGoOnFromThoseOfTheSupportsIfWanted) {
  VEXBody* slanted = Level(0, {{0, 0}, {0, 10}, {-10, 4}, {-10, -6}}); // its sides rise towards the border at x = 0
  VEXBody* far = Level(0, {{20, 0}, {20, 10}, {30, 10}, {30, 0}});
  VEXBody *first = Chain({{0, 0, 0}, {0, 10, 0}}), *second = Chain({{20, 0, 0}, {20, 10, 0}});
  for (const int angle : {1, 0}) {
    const VEXSurface* surface = Between(first, second, slanted, far, 1, angle);
    const auto foot = VEXSearch(surface).Find({0, 0, 0});
    VEXMathVector along, across;
    surface->EvalFirstDeriv(surface->CreateParam(foot.u, foot.v), along, across);
    // The sides of the slanted face rise by 6 over 10, for example from (-10, -6) to (0, 0), so a
    // blend that goes on from them has the slope 0.6. With the angle setting 0 it leaves at right
    // angles to the border, with the slope 0.
    EXPECT_NEAR(across.y / across.x, angle == 1 ? 0.6 : 0, 1e-3);
  }
}

} // namespace
