/*
 * Fills closed contours of wires with a surface and checks the shape that comes out: its faces,
 * area, height, knots, and how closely and smoothly it joins the sheets around it. A test builds
 * its borders, mostly as lines or circles in the parameters of a surface, hands them in order to
 * Close, and then measures the body returned. Borders that are curves in space carry no sheet, so
 * there the fill has just their shape to go by. The expected limits come from plain geometry, such
 * as the area of a polygon or the height of a half pipe, with some room for the fill's own choice.
 */
#include <BRepCheck_Analyzer.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_SphericalSurface.hxx>

#include "TopOperators.h"
#include "VEXKernel.h"
#include "VEXKernelBridge.h"
#include "VEXSearch.h"
#include "VEXTopMeasures.h"
#include "VEXTopPointXYZ.h"
#include "VEXTopologicalFill.h"

namespace {

// The helpers share the fixture's factory and data, so the sheets, wires and fills of a test live
// side by side. Lists from All count from 1, and its second argument is the dimension: 0 for
// vertices, 1 for edges, 2 for faces.
class Fill : public TopOperators {
protected:
  /// A wavy sheet, 100 by 100, with heights up to 10.
  VEXNurbsSurface* Sheet(double wave = 10, double size = 100) {
    // Four spans of degree 3 need 4 + 3 = 7 poles each way. The other knot vectors here follow the
    // same sum, and one with a degree alone has a single span.
    VEXMathGridOfPoints poles(7, 7);
    for (int i = 0; i < 7; ++i)
      for (int j = 0; j < 7; ++j)
        poles(i, j) = {size * i / 6, size * j / 6, wave * std::sin(i * 0.9) * std::cos(j * 0.7)};
    return factory.CreateNurbsSurface(VEXKnotVector(3, 0, 4), VEXKnotVector(3, 0, 4), 0, poles, nullptr);
  }
  // The ends are parameters of the surface, in its own units: lengths on a plane, an angle and a
  // length on a cylinder, 0 to 1 on the sheets of control points. The border thus keeps its tie to
  // the surface, which Measure relies on.
  VEXBody* Border(VEXSurface* surface, const VEXMathPoint2D& from, const VEXMathPoint2D& to) {
    VEXCurve* line =
        factory.CreatePLine(surface, surface->CreateParam(from.x, from.y), surface->CreateParam(to.x, to.y));
    VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &line, nullptr, nullptr));
    // The line has to last until the wire is built from it, so it is removed after Run.
    factory.Remove(line);
    return wire;
  }
  /// Of one arc.
  VEXBody* Arc(const std::vector<VEXMathPoint>& poles) {
    // The degree is one less than the number of poles, so the curve is a single Bezier arc. It
    // passes through the first and last pole, and the ones between merely pull at it.
    const int n = static_cast<int>(poles.size());
    VEXCurve* arc = factory.CreateNurbsCurve(VEXKnotVector(n - 1), 0, {n, poles.data()}, nullptr);
    VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &arc, nullptr, nullptr));
    factory.Remove(arc);
    return wire;
  }
  /// Of a parabola.
  VEXBody* Bow(const VEXMathPoint& from, const VEXMathPoint& over, const VEXMathPoint& to) {
    // The middle of the arc lies at (from + 2 * over + to) / 4, so it reaches half as far out as
    // the middle pole does.
    return Arc({from, over, to});
  }
  /// A side of a roof, from the ridge at x = 0 down, and along it.
  VEXSurface* Slope(bool isLeft, double size, double fall) {
    // The first parameter runs from the ridge outwards and the second along it, so (0, v) is the
    // same point on both sides of the roof. With size 100 and fall 0.09 the outer edge lies at z =
    // -9. Mirroring x turns the cross product of the derivatives over, so it points down on the
    // left and up on the right.
    VEXMathGridOfPoints poles(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        poles(i, j) = {isLeft ? -i * size : i * size, j * size, -i * size * fall};
    return factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr);
  }
  /// What fills a contour of borders, and goes on from the sheets that they lie on, or only meets them.
  VEXBody* Close(std::vector<VEXBody*> wires, int continuity = 1, VEXVertex* through = nullptr) {
    // Every support is null, so no neighbouring face is handed over. What a border goes on from
    // has to be found through the curve of its wire.
    const int n = static_cast<int>(wires.size());
    std::vector<VEXBody*> supports(wires.size());
    const auto fill = Own(VEXCreateTopologicalFill(&factory, &data, n, wires.data(), supports.data()));
    // Borders are numbered from 1. The continuity and the passing point are set before Run, since
    // they shape the surface it makes.
    for (int i = 1; i <= n; ++i)
      fill->SetContinuity(i, continuity);
    fill->SetPassingPoint(through);
    fill->Run();
    return fill->GetResult();
  }
  struct Joint {
    double gap = 0, angle = 0; // degrees
  };
  /// The worst along a border, next to its corners too.
  static Joint Measure(const VEXBody* fill, const VEXBody* border) {
    // The border has to be a parameter curve on a surface, as Border and the circle wires make it,
    // because the normals of that surface are compared with those of the fill. Just the first edge
    // and the first face are looked at, so a fill of several faces needs another way of measuring.
    Joint joint;
    const auto* edge = static_cast<VEXEdge*>(All(border, 1)[1]);
    auto* on = dynamic_cast<VEXPCurve*>(edge->GetCurve()->GetReferenceCurve());
    const VEXSurface* surface = static_cast<VEXFace*>(All(fill, 2)[1])->GetSurface();
    VEXCrvParam start, end, at;
    edge->GetParams(start, end);
    // Both ends are among the 51 places, so the corners, where two borders make demands at once,
    // are measured too.
    for (int i = 0; i <= 50; ++i) {
      at.SetParam(i / 50.0, start, end);
      VEXSurParam there;
      on->EvalParam(at, there);
      const auto foot = VEXSearch(surface).Find(on->EvalPoint(at));
      VEXMathDirection own, other;
      on->GetSurface()->EvalNormal(there, own);
      EXPECT_TRUE(surface->EvalNormal(surface->CreateParam(foot.u, foot.v), other));
      joint.gap = std::max(joint.gap, foot.distance);
      // The length of the cross product of two unit normals is the sine of their angle. It ignores
      // which side a normal points to, so sheets that are turned over still compare as smooth, and
      // 150 degrees would read as 30. Without the cap at 1, rounding could push asin out of its
      // range and yield NaN.
      joint.angle =
          std::max(joint.angle,
                   std::asin(std::min(
                       1.0, (VEXMathVector(own.x, own.y, own.z) ^ VEXMathVector(other.x, other.y, other.z)).Norm())) *
                       180 / M_PI);
    }
    return joint;
  }
};

TEST_F(Fill, HolesInASmoothSheetGoOnFromIt) {
  for (const auto& [size, n] : {std::pair(100.0, 3), {100, 4}, {100, 5}, {100, 8}, {2, 4}}) {
    // The wave shrinks with the sheet, so the small one of size 2 has the same shape with heights
    // up to 0.2. The limit on the gap stays 0.001 for both.
    VEXNurbsSurface* sheet = Sheet(size / 10, size);
    std::vector<VEXBody*> wires;
    // The count is copied under its own name because C++17 lets no lambda capture a structured
    // binding directly.
    const auto corner = [n = n](int i) {
      return VEXMathPoint2D(0.5 + 0.3 * std::cos(2 * M_PI * i / n + 0.3), 0.5 + 0.3 * std::sin(2 * M_PI * i / n + 0.3));
    };
    // Even sides run backwards. With three sides they go 1 to 0, 1 to 2 and 3 to 2, so the fill
    // has to find the sense of each border from the contour and cannot trust its direction.
    for (int i = 0; i < n; ++i)
      wires.push_back(i % 2 ? Border(sheet, corner(i), corner(i + 1)) : Border(sheet, corner(i + 1), corner(i)));
    const VEXBody* face = Close(wires);
    ASSERT_TRUE(face);
    // A single face with one edge per side: neither the hole nor its borders may be split.
    EXPECT_EQ(All(face, 2).Size(), 1);
    EXPECT_EQ(All(face, 1).Size(), n);
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(face)).IsValid());
    for (const VEXBody* wire : wires) {
      const Joint joint = Measure(face, wire);
      EXPECT_LE(joint.gap, 0.001) << n;
      EXPECT_LE(joint.angle, 0.1) << n << " " << size;
    }
  }
}

/// Round holes, cut from above in sheets that fall ever more steeply within some length from x = 0.
TEST_F(Fill, ARoundHoleAcrossABendFollowsIt) {
  // The sheet falls at the angle "from" before x = 0, then bends along an arc of the length
  // "within" until it falls at the angle "to".
  struct Case {
    double from, to, within; // degrees
    double width, depth, x;  // of the hole
    int sides;
    double turn, most; // where the first side begins; how far the sheet may be from the surface
  };
  // The radius is the arc length over the turn. For 60 degrees within 120 it is 120 / 1.047 =
  // 114.6 and the bend ends at x = 99.2; within 12 it is 11.46 and the bend ends at x = 9.4.
  for (const Case& one : {Case{0, 60, 120, 90, 90, 69.3, 4, 0.4, 2.5}, {5, 65, 12, 90, 140, 15, 5, 0, 7}}) {
    const double from = one.from * M_PI / 180, to = one.to * M_PI / 180, radius = one.within / (to - from),
                 end = radius * (std::sin(to) - std::sin(from));
    // Three pieces that meet without a step: a straight slope, a circular arc, and a steeper
    // slope. In the arc, asin gives back the angle of fall reached at x, which is "to" at x = end,
    // where the last piece takes over.
    const auto height = [&](double x) {
      return x < 0     ? -x * std::tan(from)
             : x < end ? radius * (std::cos(std::asin(x / radius + std::sin(from))) - std::cos(from))
                       : radius * (std::cos(to) - std::cos(from)) - (x - end) * std::tan(to);
    };
    constexpr int arcs = 200; // of a sheet three times as large as the hole
    VEXMathGridOfPoints poles(arcs + 3, 2);
    for (int i = 0; i < arcs + 3; ++i)
      for (const int j : {0, 1}) {
        // Pole 101, the middle one of 203, lies exactly at one.x, and the others are spread evenly
        // to both sides, so the parameter 0.5 belongs to the middle of the hole.
        const double x = one.x + 3 * one.width * ((i - 1.0) / arcs - 0.5);
        poles(i, j) = {x, 3 * one.depth * (j - 0.5), height(x)};
      }
    VEXSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(3, 0, arcs), VEXKnotVector(1), 0, poles, nullptr);
    // The sheet is three holes wide and deep, so a radius of 1/6 in its parameters is half a hole:
    // 270 / 6 = 45 for a width of 90. Seen from above the hole is an ellipse where width and depth
    // differ.
    VEXCurve* ring = factory.CreatePCircle(sheet, sheet->CreateParam(0.5, 0.5), 1.0 / 6);
    std::vector<VEXBody*> wires;
    for (int i = 0; i < one.sides; ++i) {
      VEXCrvLimits arc(ring->CreateParam(one.turn + 2 * M_PI * i / one.sides),
                       ring->CreateParam(one.turn + 2 * M_PI * (i + 1) / one.sides));
      wires.push_back(Run(VEXCreateTopWire(&factory, &data, 1, &ring, &arc, nullptr)));
    }
    const VEXBody* face = Close(wires);
    ASSERT_EQ(All(face, 2).Size(), 1);
    const VEXNearestOnSurface& made = VEXSearch(static_cast<VEXFace*>(All(face, 2)[1])->GetSurface());
    for (int i = 0; i < 40; ++i) {
      // The distances cycle through 0, 1/24, 2/24 and 3/24, which stay below the hole's radius of
      // 1/6. Places on the sheet outside the hole would say nothing about the fill.
      const double distance = i % 4 / 24.0;
      const VEXSurParam at = sheet->CreateParam(0.5 + distance * std::cos(i), 0.5 + distance * std::sin(i));
      EXPECT_LE(made.Find(sheet->EvalPoint(at)).distance, one.most) << one.within;
    }
    for (const VEXBody* wire : wires)
      EXPECT_LE(Measure(face, wire).angle, 0.1) << one.within;
  }
}

/// The top of a box, and half of the rounding at one of its ends.
TEST_F(Fill, AHoleAcrossPartOfARoundingHasNoFold) {
  VEXSurface* top = factory.CreatePlane(VEXMathPlane(VEXMathPoint(0, 0, 50), VEXMathI, VEXMathJ));
  VEXSurface* end = factory.CreatePlane(VEXMathPlane(VEXMathPoint(35, 0, 47.5), VEXMathJ, VEXMathK));
  // The angle on this cylinder starts at the top, where it touches the plane z = 50 at x = 32.5,
  // and reaches the end plane x = 35 at a quarter turn. The borders below use 0 and M_PI / 2 for
  // these two lines.
  const Handle(Geom_Surface) pipe = new Geom_CylindricalSurface(gp_Ax3(gp_Pnt(32.5, 0, 47.5), gp::DY(), gp::DZ()), 2.5);
  VEXSurface* rounding = factory.Hold<VEXSurface>(VEXWrap(&factory, pipe));
  const VEXBody* made = Close(
      {Border(end, {0, 0}, {6, 0}), Border(rounding, {M_PI / 2, 6}, {0, 6}), Border(top, {32.5, 6}, {0, 12}),
       Border(top, {0, 12}, {-32.5, 6}), Border(top, {-32.5, 6}, {-32.5, -6}), Border(top, {-32.5, -6}, {0, -12}),
       Border(top, {0, -12}, {32.5, -6}), Border(top, {32.5, -6}, {32.5, 0}), Border(rounding, {0, 0}, {M_PI / 2, 0})});
  EXPECT_EQ(All(made, 2).Size(), 1);
  // Seen from above, the part on the top is 65 long and between 12 and 24 wide, 18 on average,
  // which gives 1170. The strip on the rounding is 6 wide and a quarter circle of radius 2.5 long,
  // about 23.6. A fold would add to this sum.
  EXPECT_NEAR(VEXMassProperties3D(made).GetArea(), 65 * 18 + 6 * 2.5 * M_PI / 2, 1);
}

/// One of the sheets round a hole runs back over itself from some place of its border on.
TEST_F(Fill, ABorderOfAFoldedSheetIsFilled) {
  VEXMathGridOfPoints poles(2, 2);
  // Along the border v = 0 the sheet leaves in the direction (10, -7000 + 12000 * u). The second
  // part changes sign at u = 7/12, so from x = 58.3 on the sheet lies on the hole's side of its
  // own border. At that place both derivatives are parallel and there is no normal.
  poles(0, 0) = {0, 0, 0}, poles(1, 0) = {100, 0, 0}, poles(0, 1) = {10, -7000, 0}, poles(1, 1) = {110, 5000, 0};
  VEXSurface* folded = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr);
  VEXSurface* floor = factory.CreatePlane(VEXMathPlane(VEXMathO, VEXMathI, VEXMathJ));
  const VEXBody* made = Close({Border(folded, {0, 0}, {1, 0}), Border(floor, {100, 0}, {100, 100}),
                               Border(floor, {100, 100}, {0, 100}), Border(floor, {0, 100}, {0, 0})});
  ASSERT_TRUE(made);
  // The hole is a square of 100 by 100. The wide margin leaves room for some bulge, but not for a
  // surface that follows the folded sheet far out.
  EXPECT_NEAR(VEXMassProperties3D(made).GetArea(), 10000, 1000);
}

/// Across the ridge of a roof, with three borders on each slope.
TEST_F(Fill, ASmallHoleAcrossASharpEdgeStaysLow) {
  VEXSurface* slopes[] = {Slope(true, 1, 1), Slope(false, 1, 1)};
  const VEXMathPoint2D corners[] = {{0, 0.1}, {0.4, 0.2}, {0.3, 0.7}, {0, 0.85}, {0.3, 0.9}, {0.4, 0.3}, {0, 0.1}};
  std::vector<VEXBody*> wires(6);
  // The comparison picks the slope: borders 0 to 2 lie on the right one, 3 to 5 on the left. The
  // corners at u = 0 are on the ridge, where both slopes give the same point.
  for (int i = 0; i < 6; ++i)
    wires[i] = Border(slopes[i < 3], corners[i], corners[i + 1]);
  // From above the hole measures 0.46. The slopes themselves fall at 45 degrees and would have
  // 0.46 * sqrt(2) = 0.65 here, above the limit, so the fill has to round the ridge off rather
  // than rise along it or over it.
  EXPECT_NEAR(VEXMassProperties3D(Close(wires)).GetArea(), 0.5, 0.1);
}

TEST_F(Fill, ARoundHoleAcrossABluntEdgeHasNoFold) {
  std::vector<VEXBody*> wires(4);
  for (int i = 0; i < 4; ++i) { // right up, left down
    VEXSurface* slope = Slope(i > 1, 100, 0.09);
    VEXCurve* ring = factory.CreatePCircle(slope, slope->CreateParam(0, 0.5), 0.25);
    // The angles stay between -90 and 90 degrees, where the first parameter is not negative and
    // the circle keeps to its slope. On the left, x is mirrored, so border 2 is the upper arc and
    // border 3 the lower one, although both arcs run upwards by themselves.
    const double from = i < 2 ? (i - 1) * M_PI / 2 : (2 - i) * M_PI / 2;
    VEXCrvLimits arc(ring->CreateParam(from), ring->CreateParam(from + M_PI / 2));
    wires[i] = Run(VEXCreateTopWire(&factory, &data, 1, &ring, &arc, nullptr));
  }
  // The slopes are only 0.4 percent larger than the flat circle, about 8 of 1963, which the margin
  // of 20 covers.
  EXPECT_NEAR(VEXMassProperties3D(Close(wires)).GetArea(), M_PI * 25 * 25, 20);
}

/// Flat sheets fall outwards round a hole 100 wide.
TEST_F(Fill, AHoleInALowRoofHasNoWaves) {
  for (const auto& [sides, degrees] : {std::pair(6, 0.2), {6, 1.0}, {8, 1.0}, {6, 7.0}}) {
    const double fall = std::tan(degrees * M_PI / 180);
    std::vector<VEXBody*> wires;
    const auto corner = [n = sides](int i) {
      return VEXMathPoint(50 * std::cos(2 * M_PI * i / n), 50 * std::sin(2 * M_PI * i / n), 0);
    };
    for (int i = 0; i < sides; ++i) {
      const VEXMathPoint a = corner(i), b = corner(i + 1);
      const VEXMathVector along = (b - a) / a.DistanceTo(b);
      // The contour runs counterclockwise, so the product of its direction with the upward axis
      // points away from the hole. Taking off the fall tilts the plane down on that side.
      VEXPlane* sheet = factory.CreatePlane(VEXMathPlane(a, along, (along ^ VEXMathK) - VEXMathK * fall));
      wires.push_back(Border(sheet, {0, 0}, {a.DistanceTo(b), 0}));
    }
    VEXMathBox box;
    Close(wires)->GetBoundingBox(box);
    EXPECT_GE(box.GetLow().z, -0.1) << sides << " " << degrees;
    // Carried on inwards, the six planes of a hexagon meet at a height of 43.3 * fall, so 50 *
    // fall leaves room above this peak. At 1 degree these are 0.76 and 0.87.
    EXPECT_LE(box.GetHigh().z, 50 * fall) << sides << " " << degrees;
  }
}

TEST_F(Fill, ARoundHoleInADomeGoesOnWithIt) {
  for (const auto& [width, radius, most] : {std::tuple(200.0, 1000.0, 0.001), {800.0, 2000.0, 0.04}}) {
    const Handle(Geom_Surface) ball = new Geom_SphericalSurface(gp_Ax3(), radius);
    VEXSurface* sheet = factory.Hold<VEXSurface>(VEXWrap(&factory, ball));
    // The parameters of the sphere are angles, so the radius of the ring is an arc length over the
    // sphere's radius: 0.1 for the first case and 0.2 for the second. The centre lies on the
    // equator, where both angles have the same scale and the ring comes out nearly round.
    VEXCurve* ring = factory.CreatePCircle(sheet, sheet->CreateParam(1, 0), width / 2 / radius);
    std::vector<VEXBody*> wires;
    for (int i = 0; i < 4; ++i) {
      VEXCrvLimits arc(ring->CreateParam(i * M_PI / 2), ring->CreateParam((i + 1) * M_PI / 2));
      wires.push_back(Run(VEXCreateTopWire(&factory, &data, 1, &ring, &arc, nullptr)));
    }
    const VEXNearestOnSurface& made = VEXSearch(static_cast<VEXFace*>(All(Close(wires), 2)[1])->GetSurface());
    // The middle of the dome stands about 5 above the first ring and 40 above the second. A fill
    // that just spans the hole would miss it by that much.
    EXPECT_LE(made.Find(sheet->EvalPoint(sheet->CreateParam(1, 0))).distance, most) << width;
  }
}

TEST_F(Fill, AMildVaultGoesOnThoughItIsOnlyMet) {
  const Handle(Geom_Surface) ball = new Geom_SphericalSurface(gp_Ax3(), 50);
  VEXSurface* vault = factory.Hold<VEXSurface>(VEXWrap(&factory, ball));
  const auto corner = [](int i) {
    return VEXMathPoint2D(0.6 * std::cos(2 * M_PI * i / 5), 0.6 * std::sin(2 * M_PI * i / 5));
  };
  std::vector<VEXBody*> wires;
  for (int i = 0; i < 5; ++i)
    wires.push_back(Border(vault, corner(i), corner(i + 1)));
  // With continuity 0 the sphere is not asked for, so the bulge has to be read from the curved
  // borders alone. A flat cover would meet the sphere at roughly 30 degrees, far beyond the limit
  // of 5.
  const VEXBody* made = Close(wires, 0);
  EXPECT_EQ(All(made, 2).Size(), 1);
  for (const VEXBody* wire : wires)
    EXPECT_LE(Measure(made, wire).angle, 5);
}

/// Nothing tells how it goes on from sides that hang down by 5 between their corners.
TEST_F(Fill, SidesThatSagMakeNoBowl) {
  for (const int n : {8, 12}) {
    const auto corner = [n](int i) {
      return VEXMathPoint(50 * std::cos(2 * M_PI * i / n), 50 * std::sin(2 * M_PI * i / n), 0);
    };
    std::vector<VEXBody*> wires;
    for (int i = 0; i < n; ++i) {
      const VEXMathPoint a = corner(i), b = corner(i + 1);
      // The middle pole is 10 below the chord, which makes the parabola hang by half of that. The
      // limit of -5.5 then leaves the fill 0.5 below its own borders.
      wires.push_back(Bow(a, a + (b - a) / 2 - VEXMathK * 10, b));
    }
    VEXMathBox box;
    Close(wires)->GetBoundingBox(box);
    EXPECT_GE(box.GetLow().z, -5.5) << n;
  }
}

TEST_F(Fill, AContourThatEnclosesNothingIsRefused) {
  const VEXMathPoint a(1001, 2, 3), over(40, 990, 7), b(97, 33, 2100);
  // Three contours that close but go back over themselves: a line and its reverse, a bent path
  // there and back, and a parabola with its reverse. The refusal has to come as an error, not as
  // an empty or degenerate body.
  EXPECT_THROW(Close({Line(a, b), Line(b, a)}), VEXError);
  EXPECT_THROW(Close({Line(a, b), Line(b, over), Line(over, b), Line(b, a)}), VEXError);
  EXPECT_THROW(Close({Bow(a, over, b), Bow(b, over, a)}), VEXError);
}

TEST_F(Fill, AHoleBetweenRoundingsIsFlat) {
  std::vector<VEXBody*> wires;
  for (int i = 0; i < 6; ++i) {
    // The axis runs along a side of a hexagon, 10 below it, and the angle 0 points up. The line at
    // that angle is therefore the side itself, at z = 0 and 50 long, and the cylinder is level
    // there. With level neighbours on six sides the fill has no reason to leave the plane.
    const gp_Ax3 axis(gp_Pnt(50 * std::cos(i * M_PI / 3), 50 * std::sin(i * M_PI / 3), -10),
                      gp_Dir(std::cos((i + 2) * M_PI / 3), std::sin((i + 2) * M_PI / 3), 0), gp::DZ());
    const Handle(Geom_Surface) pipe = new Geom_CylindricalSurface(axis, 10);
    wires.push_back(Border(factory.Hold<VEXSurface>(VEXWrap(&factory, pipe)), {0, 0}, {0, 50}));
  }
  VEXMathBox box;
  Close(wires)->GetBoundingBox(box);
  EXPECT_LE(box.GetHigh().z - box.GetLow().z, 0.01);
}

TEST_F(Fill, AFlatHoleWithStraightSidesIsOneFlatFace) {
  VEXSurface* floor = factory.CreatePlane(VEXMathPlane(VEXMathO, VEXMathI, VEXMathJ));
  for (const auto& [n, depth] : {std::pair(6, 0.2), {8, 0.2}, {9, 0.3}}) { // squashed
    const auto corner = [n = n, depth = depth](int i) {
      return VEXMathPoint2D(50 * std::cos(2 * M_PI * i / n), depth * 50 * std::sin(2 * M_PI * i / n));
    };
    std::vector<VEXBody*> wires;
    for (int i = 0; i < n; ++i)
      wires.push_back(Border(floor, corner(i), corner(i + 1)));
    const VEXBody* made = Close(wires);
    EXPECT_EQ(All(made, 2).Size(), 1) << n;
    // The corners divide an ellipse of half axes 50 and 50 * depth into n triangles of 1250 *
    // depth * sin(2 * M_PI / n) each. For six sides and a depth of 0.2 this makes 1299.
    EXPECT_NEAR(VEXMassProperties3D(made).GetArea(), 1250 * depth * n * std::sin(2 * M_PI / n), 0.1) << n;
  }
}

TEST_F(Fill, ANearlyFlatCornerIsNoSliver) {
  VEXNurbsSurface* sheet = Sheet();
  // At (0.47, 0.823) the contour turns by just 8 degrees, so two of the five sides almost form
  // one.
  const VEXMathPoint2D corners[] = {{0.152, 0.113}, {0.86, 0.261}, {0.803, 0.783}, {0.47, 0.823}, {0.167, 0.818}};
  std::vector<VEXBody*> wires(5);
  for (int i = 0; i < 5; ++i)
    wires[i] = Border(sheet, corners[i], corners[(i + 1) % 5]);
  const auto made = Handle(Geom_BSplineSurface)::DownCast(
      VEXKernelSurface(static_cast<VEXFace*>(All(Close(wires), 2)[1])->GetSurface()));
  ASSERT_FALSE(made.IsNull());
  const double width = made->UKnot(made->NbUKnots()) - made->UKnot(1),
               depth = made->VKnot(made->NbVKnots()) - made->VKnot(1);
  // The knots are listed here without their multiplicities, so a difference is the width of a real
  // span. A strip narrower than a thousandth of the whole is what a sliver at the flat corner
  // would look like.
  for (int i = 2; i <= made->NbUKnots(); ++i)
    EXPECT_GE(made->UKnot(i) - made->UKnot(i - 1), 1e-3 * width);
  for (int i = 2; i <= made->NbVKnots(); ++i)
    EXPECT_GE(made->VKnot(i) - made->VKnot(i - 1), 1e-3 * depth);
}

/// A quarter of a kettle's wall.
TEST_F(Fill, FourPlainCurvesGiveAPlainSurface) {
  constexpr double rings[][3] = {{0, 74, 0}, {25, 82, 0}, {70, 84, 1}, {115, 74, 3}, {160, 58, 5}, {188, 52, 6}};
  const auto on = [&](int ring, double angle) {
    const auto& [height, radius, aside] = rings[ring];
    return VEXMathPoint(aside + radius * std::cos(angle), radius * std::sin(angle), height);
  };
  const auto upright = [&](double angle) {
    std::vector<VEXMathPoint> poles;
    for (int ring = 0; ring < 6; ++ring)
      poles.push_back(on(ring, angle));
    return Arc(poles);
  };
  const double from = VEXPI / 4, to = 3 * from;
  const auto arc = [&](int ring) {
    // The usual length of the handles for a quarter circle as a cubic Bezier arc, 4/3 * tan(90 / 4
    // degrees) or 0.552 times the radius. For the ring of radius 74 it is 40.9.
    const double length = 4.0 / 3 * std::tan(VEXPI / 8) * rings[ring][1];
    return Arc({on(ring, from), on(ring, from) + VEXMathVector(-std::sin(from), std::cos(from), 0) * length,
                on(ring, to) - VEXMathVector(-std::sin(to), std::cos(to), 0) * length, on(ring, to)});
  };
  // Arcs and uprights share their end points through the same function, so the contour closes
  // exactly. The third and fourth side run against the contour.
  const std::vector<VEXBody*> sides = {upright(from), arc(5), upright(to), arc(0)};
  const VEXSurface* made = static_cast<VEXFace*>(All(Close(sides, 0), 2)[1])->GetSurface();
  // The product is the number of control points. The curves need 6 and 4 of them, so 64 still
  // allows refinement but not a dense net.
  EXPECT_LE(made->GetKnotVectorU()->GetNumberOfVertices() * made->GetKnotVectorV()->GetNumberOfVertices(), 64);
  for (const VEXBody* side : sides) {
    const auto* edge = static_cast<VEXEdge*>(All(side, 1)[1]);
    VEXCrvParam start, end, at;
    edge->GetParams(start, end);
    for (int i = 0; i <= 50; ++i) {
      at.SetParam(i / 50.0, start, end);
      EXPECT_LE(VEXSearch(made).Find(edge->GetCurve()->EvalPoint(at)).distance, 0.001);
    }
  }
}

/// Sides bowed outwards, two of them up and two down, each of five control points.
TEST_F(Fill, ItsControlPointsRunInOrder) {
  const VEXMathPoint corners[] = {{0, 0, 0}, {200, 0, 0}, {200, 200, 0}, {0, 200, 0}};
  std::vector<VEXBody*> sides;
  for (int i = 0; i < 4; ++i) {
    const VEXMathVector along = corners[(i + 1) % 4] - corners[i],
                        bow = (along ^ VEXMathK) * 0.12 + VEXMathK * (i % 2 ? 40 : -40);
    VEXMathPoint poles[5];
    // The factors are 0, 0.75, 1, 0.75 and 0, so the corners stay put and the middle pole lies 24
    // outwards and 40 up or down.
    for (int k = 0; k < 5; ++k)
      poles[k] = corners[i] + along * (k / 4.0) + bow * (k * (4 - k) / 4.0);
    VEXCurve* side = factory.CreateNurbsCurve(VEXKnotVector(3, 0, 2), 0, {5, poles}, nullptr);
    sides.push_back(Run(VEXCreateTopWire(&factory, &data, 1, &side, nullptr, nullptr)));
  }
  const auto* made = dynamic_cast<VEXNurbsSurface*>(static_cast<VEXFace*>(All(Close(sides, 0), 2)[1])->GetSurface());
  ASSERT_TRUE(made);
  const int n = made->GetKnotVectorU()->GetNumberOfVertices(), m = made->GetKnotVectorV()->GetNumberOfVertices();
  EXPECT_LE(n * m, 100);
  const auto at = [made](int row, int column) {
    VEXMathPoint point;
    made->GetOneControlPoint(row, column, point);
    return point;
  };
  for (int i = 1; i <= n; ++i)
    for (int j = 1; j <= m; ++j) {
      // Two steps in a row must have a positive product: they turn by less than 90 degrees, and
      // neither has length zero. This needs three poles in a row, hence the bound, and is asked
      // along rows and columns alike.
      if (i + 2 <= n) {
        EXPECT_GT((at(i + 1, j) - at(i, j)) * (at(i + 2, j) - at(i + 1, j)), 0) << i << ' ' << j;
      }
      if (j + 2 <= m) {
        EXPECT_GT((at(i, j + 1) - at(i, j)) * (at(i, j + 2) - at(i, j + 1)), 0) << i << ' ' << j;
      }
    }
}

/// One control point of four arches round a square rises by 1.6 a step. On the way the net gets heavier.
TEST_F(Fill, ADraggedBorderIsFollowedEvenly) {
  const VEXMathPoint corners[] = {{0, 0, 0}, {200, 0, 0}, {200, 200, 0}, {0, 200, 0}};
  VEXMathPoint middle;
  std::set<int> nets;
  for (int step = 33; step < 40; ++step) {
    std::vector<VEXBody*> arches;
    for (int i = 0; i < 4; ++i) {
      const VEXMathPoint& from = corners[i];
      const VEXMathVector along = corners[(i + 1) % 4] - from, up = VEXMathK * 40,
                          dragged = VEXMathK * (i == 0 ? 1.6 * step : 0);
      arches.push_back(Arc(
          {from, from + along * 0.25 + up + dragged, from + along * 0.5 + up, from + along * 0.75 + up, from + along}));
    }
    const VEXSurface* made = static_cast<VEXFace*>(All(Close(arches, 0), 2)[1])->GetSurface();
    // The first step looks from a rough guess above the middle. Later ones look from the foot
    // found before, so the distance is how far the surface has moved in one step.
    const auto foot = VEXSearch(made).Find(nets.empty() ? VEXMathPoint(100, 100, 60) : middle);
    if (!nets.empty()) {
      EXPECT_LE(foot.distance, 0.3) << step;
    }
    middle = foot.point;
    nets.insert(made->GetKnotVectorU()->GetNumberOfVertices() * made->GetKnotVectorV()->GetNumberOfVertices());
  }
  // Makes sure that the net did change on the way, without which the steps would not show that
  // such a change goes smoothly.
  EXPECT_GT(nets.size(), 1U);
}

/// The parameters of its sides run slower at the corners.
TEST_F(Fill, AHillInAHoleOfAPlaneLeavesItFlat) {
  // Even poles would be at 33.3 and 66.7. With 25 and 75 the speed along a side is 75 at the
  // corners and 112.5 in the middle, though the sheet is still a flat square.
  constexpr double places[] = {0, 25, 75, 100};
  VEXMathGridOfPoints poles(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      poles(i, j) = {places[i], places[j], 0};
  VEXSurface* plane = factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr);
  const std::vector<VEXBody*> wires = {Border(plane, {0, 0}, {1, 0}), Border(plane, {1, 0}, {1, 1}),
                                       Border(plane, {1, 1}, {0, 1}), Border(plane, {0, 1}, {0, 0})};
  const VEXMathPoint top(50, 50, 10);
  const VEXBody* made = Close(wires, 1, static_cast<VEXVertex*>(All(Point(top), 0)[1]));
  EXPECT_LE(VEXSearch(static_cast<VEXFace*>(All(made, 2)[1])->GetSurface()).Find(top).distance, 0.001);
  for (const VEXBody* wire : wires)
    EXPECT_LE(Measure(made, wire).angle, 0.1);
}

/// As after a cut through the body, which parts its edges.
TEST_F(Fill, ASideMayComeInSeveralEdges) {
  VEXNurbsSurface* sheet = Sheet(30);
  const VEXMathPoint2D corners[] = {{0.2, 0.2}, {0.8, 0.2}, {0.8, 0.5}, {0.8, 0.8}, {0.2, 0.8}, {0.2, 0.5}};
  // Takes the numbers of the corners to use. Numbers 2 and 5 lie in the middle of two opposite
  // sides, so adding them parts those sides without changing the contour, and the area has to stay
  // the same to 0.1 percent.
  const auto areaWithin = [&](const std::vector<int>& chosen) {
    std::vector<VEXBody*> wires;
    for (std::size_t i = 0; i < chosen.size(); ++i)
      wires.push_back(Border(sheet, corners[chosen[i]], corners[chosen[(i + 1) % chosen.size()]]));
    return VEXMassProperties3D(Close(wires)).GetArea();
  };
  const double whole = areaWithin({0, 1, 3, 4});
  EXPECT_NEAR(areaWithin({0, 1, 2, 3, 4}), whole, 1e-3 * whole);
  EXPECT_NEAR(areaWithin({0, 1, 2, 3, 4, 5}), whole, 1e-3 * whole);
}

TEST_F(Fill, ANarrowSlitBetweenWallsStaysLow) {
  const VEXMathPoint corners[] = {{0, 0, 0}, {100, 0, 0}, {100, 0.5, 0}, {0, 0.5, 0}};
  std::vector<VEXBody*> wires;
  for (int i = 0; i < 4; ++i) {
    const VEXMathPoint &a = corners[i], &b = corners[(i + 1) % 4];
    VEXPlane* wall = factory.CreatePlane(VEXMathPlane(a, (b - a) / a.DistanceTo(b), VEXMathK));
    wires.push_back(Border(wall, {0, 0}, {a.DistanceTo(b), 0}));
  }
  const VEXBody* made = Close(wires);
  VEXMathBox box;
  made->GetBoundingBox(box);
  // The fill must leave the walls upright and turn over within a width of 0.5. A half pipe does so
  // with a height of 0.25.
  EXPECT_LE(box.GetHigh().z - box.GetLow().z, 1);
}

TEST_F(Fill, ALongContourOfFiveSidesStaysLow) {
  const VEXMathPoint corners[] = {{0, 0, 0}, {100, 0, 0}, {102, 1, 0}, {100, 5, 0}, {0, 5, 0}};
  std::vector<VEXBody*> wires;
  for (int i = 0; i < 5; ++i) {
    const VEXMathPoint &a = corners[i], &b = corners[(i + 1) % 5];
    VEXPlane* wall = factory.CreatePlane(VEXMathPlane(a, (b - a) / a.DistanceTo(b), VEXMathK));
    wires.push_back(Border(wall, {0, 0}, {a.DistanceTo(b), 0}));
  }
  // The contour encloses 100 * 5 + 5 = 505. A half pipe over it has about M_PI / 2 times that,
  // which stays under the factor of 2.
  EXPECT_LE(VEXMassProperties3D(Close(wires)).GetArea(), 2 * 505); // as a half pipe, not as a fin
}

/// The sheet beside the hole turns at once where its side is drawn together, almost to a point. Around the rest of it
/// there is nothing, or a plane.
TEST_F(Fill, AHoleBesideASideThatIsNearlyAPointStaysFlat) {
  VEXSurface* floor = factory.CreatePlane(VEXMathPlane(VEXMathO, VEXMathI, VEXMathJ));
  const VEXMathPoint2D corners[] = {{30, 0}, {30, -30}, {0, -30}, {0, 0}};
  for (const auto& [width, most] : {std::pair(1e-6, 901.0),
                                    {1e-5, 901.0},
                                    {1e-4, 901.0},
                                    {1e-3, 1010.0},
                                    {0.05, 960.0},
                                    {0.1, 940.0},
                                    {0.2, 940.0}}) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        const double u = i / 3.0, v = j / 3.0;
        // The border of the hole is u = 0, the straight line from (0, 0, 0) to (30, 0, 0). At its
        // start the sheet rises across it at about 69 degrees whatever the width, since both parts
        // of that direction shrink together. A little further on the flat poles take over.
        poles(i, j) =
            j == 0 ? VEXMathPoint(0, width * u, 4 * width * u * (1 - u)) : VEXMathPoint(30 * v, 20 * u * v, 0);
      }
    VEXSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr);
    for (const bool isFramed : {false, true}) {
      std::vector<VEXBody*> wires{Border(sheet, {0, 0}, {0, 1})};
      for (int i = 0; i < 3; ++i) {
        const VEXMathPoint2D &a = corners[i], &b = corners[i + 1];
        wires.push_back(isFramed ? Border(floor, a, b) : Line({a.x, a.y, 0}, {b.x, b.y, 0}));
      }
      const VEXBody* made = Close(wires);
      ASSERT_TRUE(made) << width;
      const double area = VEXMassProperties3D(made).GetArea();
      // The hole is a flat square of side 30, so its area is 900. Less would mean that part of it
      // is left open, and much more that the tilt at the one corner has spread into the fill.
      EXPECT_GE(area, 899) << width << isFramed;
      EXPECT_LE(area, most) << width << isFramed;
    }
  }
}

TEST_F(Fill, ABentSlitIsFilledAlongItself) {
  const auto tube = [&](double radius) {
    const Handle(Geom_Surface) pipe = new Geom_CylindricalSurface(gp_Ax3(), radius);
    return factory.Hold<VEXSurface>(VEXWrap(&factory, pipe));
  };
  // The slit turns by 4.5 radians, about 258 degrees, so it is some 90 long and 0.5 wide. A
  // surface spanned straight between its ends would leave the ring.
  constexpr double turn = 4.5, inner = 20, width = 0.5;
  const auto end = [&](double angle) {
    const VEXMathVector outwards(std::cos(angle), std::sin(angle), 0);
    return Border(factory.CreatePlane(VEXMathPlane({}, outwards, VEXMathK)), {inner, 0}, {inner + width, 0});
  };
  const std::vector<VEXBody*> wires = {Border(tube(inner), {0, 0}, {turn, 0}), end(turn),
                                       Border(tube(inner + width), {0, 0}, {turn, 0}), end(0)};
  const VEXSurface* surface = static_cast<VEXFace*>(All(Close(wires), 2)[1])->GetSurface();
  VEXSurLimits limits;
  surface->GetLimits(limits);
  for (int i = 0; i < 400; ++i) {
    VEXSurParam at;
    // The whole number division picks one of 20 rows and the remainder one of 20 columns, both
    // scaled to 0 to 1. The limits are those of the surface, not of the face, so what lies beyond
    // the borders must keep to the slit as well.
    at.SetParam(i / 20 / 19.0, i % 20 / 19.0, limits);
    const VEXMathPoint point = surface->EvalPoint(at);
    EXPECT_NEAR(std::hypot(point.x, point.y), inner + width / 2, width) << i;
    EXPECT_LE(std::abs(point.z), 2 * width) << i;
  }
}

/// No height over a plane could leave upright walls smoothly.
TEST_F(Fill, WallsAreCovered) {
  for (const int n : {3, 5}) {
    std::vector<VEXBody*> wires;
    const auto corner = [n](int i) {
      return VEXMathPoint(20 * std::cos(2 * M_PI * i / n), 20 * std::sin(2 * M_PI * i / n), 0);
    };
    for (int i = 0; i < n; ++i) {
      const VEXMathPoint a = corner(i), b = corner(i + 1);
      VEXPlane* wall = factory.CreatePlane(VEXMathPlane(a, (b - a) / a.DistanceTo(b), VEXMathK));
      wires.push_back(Border(wall, {0, 0}, {a.DistanceTo(b), 0}));
    }
    const VEXBody* skin = Close(wires);
    ASSERT_TRUE(skin);
    // The skin is made of one face per wall here, unlike the single faces above, and they have to
    // hang together as one domain.
    EXPECT_EQ(All(skin, 2).Size(), n);
    EXPECT_EQ(skin->GetNumberOfDomains(), 1);
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(skin)).IsValid());
    for (const VEXBody* wire : wires)
      for (const double ratio : {0.2, 0.5, 0.8}) {
        const auto* edge = static_cast<VEXEdge*>(All(wire, 1)[1]);
        VEXCrvParam start, end, at;
        edge->GetParams(start, end);
        at.SetParam(ratio, start, end);
        const VEXMathPoint point = edge->GetCurve()->EvalPoint(at);
        // With several faces, the one nearest to the place on the border decides which normal is
        // compared. The start value of 1 leaves out faces further away than that.
        double least = 1;
        VEXMathDirection normal;
        for (VEXCell* face : All(skin, 2)) {
          const VEXSurface* surface = static_cast<VEXFace*>(face)->GetSurface();
          if (const auto foot = VEXSearch(surface).Find(point); foot.distance < least) {
            least = foot.distance;
            surface->EvalNormal(surface->CreateParam(foot.u, foot.v), normal);
          }
        }
        EXPECT_LE(least, 0.001);
        EXPECT_NEAR(normal.z, 0, 0.01); // upright, as the wall
      }
  }
}

} // namespace
