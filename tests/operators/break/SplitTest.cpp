/*
 * Puts one split operator to work on small bodies whose lengths, areas and meeting points can be
 * worked out by hand. It projects a body on another, trims two wires into one, tells how a body
 * can be parted, parts it and finds the closest of several bodies. The type numbers that
 * GetBreakType returns are the ones SplitBodyByBody takes. Results are bodies in the shared
 * factory that the caller has to remove, which several tests check by counting its objects.
 */
#include <algorithm>

#include "VEXHybAssemble.h"
#include "VEXKySplitOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class Split : public TopOperators {
protected:
  VEXKySplitOper split{&factory, &data};

  /// A sheet over (0, 0) to (30, 30) that waves along x: a line from above may meet it at several heights.
  VEXNurbsSurface* Wave(double height) {
    VEXMathGridOfPoints grid(4, 4);
    // Along u, x climbs, falls back around the middle and climbs again: at u = 0.5 it is 15 with a
    // slope of -15, while z grows evenly. A vertical line at x = 15 thus passes the sheet three
    // times.
    const double x[] = {0, 40, -10, 30}; // folded over
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        grid(i, j) = {x[i], 10.0 * j, height * i};
    return factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr);
  }
  VEXBody* Skin(VEXSurface* surface) {
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(&factory, surface, face);
  }
  VEXBody* Edge(VEXCurve* curve) {
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory, curve, edge);
  }
  VEXBody* On(VEXSurface* surface, double u0, double v0, double u1, double v1) {
    return Edge(factory.CreatePLine(surface, surface->CreateParam(u0, v0), surface->CreateParam(u1, v1)));
  }
  VEXBody* Spline(std::initializer_list<VEXMathPoint> points) {
    VEXMathSetOfPoints poles(static_cast<int>(points.size()));
    int i = 0;
    for (const VEXMathPoint& point : points)
      poles.SetPoint(i++, point);
    return Edge(factory.CreateNurbsCurve(VEXKnotVector(poles.GetNumberOfPoints() - 1), 0, poles, nullptr));
  }
  VEXBody* Assemble(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    return Run(VEXCreateTopAssemble(&factory, &data, list));
  }
  static double LengthOf(const VEXBody* wire) {
    double length = 0;
    for (const VEXCell* edge : All(wire, 1))
      length += static_cast<const VEXEdge*>(edge)->GetLength();
    return length;
  }
};

} // namespace

TEST_F(Split, OfAProjectionOnePieceStays) {
  VEXBody* sheets = factory.CreateBody();
  for (const double z : {0.0, 5.0, 20.0})
    sheets->AddDomain(Square(0, z)->GetDomain(1));
  VEXMathDirection down(0, 0, -1);
  VEXBody *point = Point({3, 4, 7}), *wire = Line({-2, 5, 50}, {8, 5, 50});
  const int before = factory.GetNumberOfObjects();
  // The piece that stays is chosen by distance. A projected point measures from itself: z = 5 is 2
  // away from z = 7, and the picked origin does not count. A wire measures from the picked point:
  // (7, 5, 2) is 2 from the sheet at 0 and 3 from the one at 5. The wire starts outside the sheets
  // at x = -2, hence 8 and not 10.
  const struct {
    VEXBody* projected;
    VEXMathPoint picked, result;
    double length;
  } cases[] = {{point, {0, 0, 0}, {3, 4, 5}, 0}, // nearest to the point itself
               {wire, {7, 5, 2}, {7, 5, 0}, 8},
               {wire, {30, 5, 19}, {8, 5, 20}, 8}}; // beyond the end
  for (const auto& c : cases) {
    VEXMathPoint picked = c.picked;
    int diagnostic = 0;
    VEXBody* result = split.CreateProjectionBodyOnBody(sheets, c.projected, &down, picked, diagnostic);
    ASSERT_TRUE(result);
    EXPECT_EQ(diagnostic, 1);
    EXPECT_EQ(result->GetNumberOfDomains(), 1);
    EXPECT_NEAR(picked.DistanceTo(c.result), 0, 1e-5);
    EXPECT_NEAR(LengthOf(result), c.length, 1e-4);
    factory.Remove(result, 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
  VEXMathPoint picked;
  int diagnostic = 0;
  EXPECT_EQ(split.CreateProjectionBodyOnBody(sheets, Point({50, 50, 0}), &down, picked, diagnostic), nullptr);
}

TEST_F(Split, AWireFromALikeSurfaceIsTakenAsItIs) {
  // The surfaces have equal poles but are separate objects. Diagnostic 2 tells that the wire was
  // taken over, where a projection gives 1, and the new curve must refer to the surface of the
  // skin, not to the twin.
  VEXNurbsSurface *surface = Wave(10), *twin = Wave(10);
  VEXMathPoint picked;
  int diagnostic = 0;
  VEXBody *skin = Skin(surface), *wire = On(twin, 0.1, 0.2, 0.3, 0.9);
  const int before = factory.GetNumberOfObjects();
  VEXBody* result = split.CreateProjectionBodyOnBody(skin, wire, nullptr, picked, diagnostic);
  ASSERT_TRUE(result);
  EXPECT_EQ(diagnostic, 2);
  const auto* curve = dynamic_cast<VEXPLine*>(GetFirstCurve(static_cast<VEXEdge*>(All(result, 1)[1])));
  ASSERT_TRUE(curve); // not a spline that runs near it
  EXPECT_EQ(curve->GetSurface(), surface);
  factory.Remove(result, 1);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(Split, TwoWiresBecomeOne) {
  VEXBody *along = Line({0, 0, 0}, {10, 0, 0}), *across = Line({4, -3, 0}, {4, 5, 0});
  VEXBody* arc = Spline({{0, -4, 0}, {5, 12, 0}, {10, -4, 0}}); // it rises to 4 and meets the line twice
  // The height of the arc is -4 + 32t - 32t^2 with x = 10t, which is zero at t = (1 - sqrt(0.5)) /
  // 2 and at its mirror. So low is about 1.464 and part about 7.071.
  const double low = (1 - std::sqrt(0.5)) / 2 * 10, part = 10 - 2 * low;
  VEXBody* round =
      Assemble({along, Line({10, 0, 0}, {10, 10, 0}), Line({10, 10, 0}, {0, 10, 0}), Line({0, 10, 0}, {0, 0, 0})});
  // A picked point says which part of its wire to keep: across meets along at x = 4, so a pick at
  // x = 9 keeps 6 and one at x = 1 keeps 4. The length left on y = 0 is fromFirst; the closed wire
  // adds its stretch from 0 to 4 to the line from 4 to 14, which makes 14. The last spline crosses
  // the line three times, more than the two meetings there is room for, and count is 0.
  const struct {
    VEXBody *first, *second;
    VEXMathPoint picked[2];
    int count;
    unsigned diagnostic;
    double fromFirst;
  } cases[] = {{along, across, {{9, 0, 0}, {4, 4, 0}}, 1, 1, 6},
               {along, across, {{1, 0, 0}, {4, 4, 0}}, 1, 1, 4},
               {along, across, {{1, 0, 0}, {4, -1, 0}}, 1, 1, 4},
               {along, across, {{9, 0, 0}, {4, -1, 0}}, 1, 1, 6},
               {along, arc, {{5, 0, 0}, {5, 4, 0}}, 2, 1, part},
               {along, arc, {{1, 0, 0}, {5, 4, 0}}, 2, 1, 2 * low},
               // Over a common stretch, which is there once, they meet where it begins
               {along, Line({6, 0, 0}, {16, 0, 0}), {{9, 0, 0}, {15, 0, 0}}, 1, 1, 10},
               {along, Line({6, 0, 0}, {16, 0, 0}), {{1, 0, 0}, {15, 0, 0}}, 1, 1, 16},
               {along, Line({16, 0, 0}, {6, 0, 0}), {{9, 0, 0}, {15, 0, 0}}, 1, 1, 10},
               {Assemble({Line({0, 0, 0}, {8, 0, 0}), Line({8, 0, 0}, {10, 0, 0})}),
                Line({6, 0, 0}, {16, 0, 0}),
                {{9, 0, 0}, {15, 0, 0}},
                1,
                1,
                10},
               {Line({4, 0, 0}, {14, 0, 0}), round, {{9, 0, 0}, {0, 5, 0}}, 1, 1, 14},
               {along, Line({0, 1, 0}, {10, 1, 0}), {}, 0, 3, 0},
               {along, Spline({{0, -9, 0}, {3, 30, 0}, {7, -30, 0}, {10, 9, 0}}), {}, 0, 7, 0}};
  for (const auto& c : cases) {
    VEXBody* wires[] = {c.first, c.second};
    VEXMathPoint picked[] = {c.picked[0], c.picked[1]}, meetings[2];
    int count = -1;
    unsigned diagnostic = 0;
    const int before = factory.GetNumberOfObjects();
    // The first result is removed at once to see that nothing else stays in the factory; the
    // second call gives the one that is looked at.
    factory.Remove(split.TrimWires(wires, picked, meetings, count, diagnostic), 1);
    const auto row = &c - cases;
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << row;
    const VEXBody_var result(split.TrimWires(wires, picked, meetings, count, diagnostic));
    EXPECT_EQ(count, c.count) << row;
    EXPECT_EQ(diagnostic, c.diagnostic) << row;
    ASSERT_EQ(result != nullptr, c.count > 0) << row;
    if (!result)
      continue;
    double fromFirst = 0;
    for (const VEXCell* cell : All(result, 1))
      if (VEXMathPoint centre; cell->GetCentre(centre), std::abs(centre.y) < 1e-6)
        fromFirst += static_cast<const VEXEdge*>(cell)->GetLength();
    EXPECT_NEAR(fromFirst, c.fromFirst, 1e-3) << row;
    for (const VEXMathPoint& at : picked) // what was picked stays
      EXPECT_NEAR(Own(VEXCreateDistanceMinTopo(&factory, &data, Point(at), result))->GetDistance(), 0, 1e-3) << row;
  }
}

TEST_F(Split, WhatCanBePartedIsTold) {
  VEXNurbsSurface* surface = Wave(10);
  VEXBody *skin = Skin(surface),
          *plane = Skin(
              factory.CreatePlane(VEXMathPlane(VEXMathPoint(), VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0))));
  VEXBody* spline = Spline({{0, 0, 0}, {5, 2, 0}, {10, 0, 0}});
  VEXBody* two = Assemble({Line({0, 0, 0}, {5, 0, 0}), Line({5, 0, 0}, {5, 5, 0})});
  VEXBody* corner = Point({5, 1, 0});
  // Type 1 stands for a curve across a spline surface at a slope, 2 for one along a constant
  // parameter or for a point on a spline curve, 4 for the other ways of parting, and 0 for a point
  // as the body. Types 1 and 2 need a curve on the surface from border to border: ending at u =
  // 0.5 gives 4 with error 10. Two faces against a wire of two edges give error 1, for the body,
  // before 2, for the wire.
  const struct {
    VEXBody *body, *cutting;
    unsigned type;
    int error;
  } cases[] = {{skin, On(surface, 0, 0.3, 1, 0.6), 1, 0},
               {skin, On(surface, 0, 0.3, 1, 0.3), 2, 0},
               {skin, On(surface, 0, 0, 1, 0), 4, 10}, // along a border
               {skin, On(surface, 0, 0.3, 0.5, 0.3), 4, 10},
               {skin, Line({0, 0, 0}, {5, 0, 0}), 4, 0},
               {skin, two, 4, 2},
               {plane, Line({0, 0, 0}, {5, 0, 0}), 4, 4},
               {Assemble({Square(0), Square(10)}), two, 4, 1},
               {spline, corner, 2, 0},
               {two, corner, 4, 1},
               {Line({0, 0, 0}, {5, 0, 0}), corner, 4, 9},
               {corner, spline, 0, 0}};
  for (const auto& c : cases) {
    VEXKyBreakTypeError error = VEXKyNoBreakTypeError;
    EXPECT_EQ(split.GetBreakType(c.body, c.cutting, error), c.type) << &c - cases;
    EXPECT_EQ(static_cast<int>(error), c.error) << &c - cases;
  }
}

TEST_F(Split, BothSidesOfABodyComeBack) {
  VEXMathGridOfPoints grid(2, 2);
  for (int i = 0; i < 4; ++i)
    grid(i / 2, i % 2) = {10.0 * (i / 2), 10.0 * (i % 2), 0};
  VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
  VEXBody *skin = Skin(surface), *spline = Spline({{0, 0, 0}, {5, 0, 0}, {10, 0, 0}});
  // The direction way points from the first side to the second: in the third row the first side is
  // the upper 60, so it is -y. The slope from y = 2 to y = 6 leaves (2 + 6) / 2 * 10 = 40 below
  // it.
  const struct {
    const char* name;
    VEXBody *body, *cutting;
    unsigned type;
    double first, second; // areas or lengths
    VEXMathVector way;
  } cases[] = {{"along a slope", skin, On(surface, 0, 0.2, 1, 0.6), 1, 40, 60, {0, 1, 0}},
               {"along a line of constant v", skin, On(surface, 0, 0.3, 1, 0.3), 2, 30, 70, {0, 1, 0}},
               {"topology", Square(0), Line({-5, 4, 0}, {15, 4, 0}), 4, 60, 40, {0, -1, 0}},
               {"a curve", spline, Point({3, 0, 0}), 2, 3, 7, {1, 0, 0}},
               {"a wire", Line({0, 0, 0}, {10, 0, 0}), Point({3, 0, 0}), 4, 7, 3, {-1, 0, 0}}};
  for (const auto& c : cases) {
    const int before = factory.GetNumberOfObjects();
    int count = 0, diagnostic = 0;
    VEXMathVector way;
    // The pointer releases the array, while the two bodies in it belong to the factory and are
    // removed one by one below.
    const std::unique_ptr<VEXBody*[]> sides(
        split.SplitBodyByBody(c.body, c.cutting, c.type, 0, nullptr, count, diagnostic, way));
    ASSERT_TRUE(sides) << c.name;
    EXPECT_EQ(count, 2) << c.name;
    EXPECT_EQ(diagnostic, 1) << c.name;
    const auto sizeOf = [](const VEXBody* body) {
      return body->GetDimension() == 1 ? LengthOf(body) : VEXMassProperties3D(body).GetArea();
    };
    EXPECT_NEAR(sizeOf(sides[0]), c.first, 1e-3) << c.name;
    EXPECT_NEAR(sizeOf(sides[1]), c.second, 1e-3) << c.name;
    EXPECT_GT(way * c.way, 0) << c.name;
    for (const int side : {0, 1})
      factory.Remove(sides[side], 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.name;
  }
  int count = -1, diagnostic = 0;
  VEXMathVector way;
  const auto fail = [&](VEXBody* cutting) {
    EXPECT_EQ(split.SplitBodyByBody(skin, cutting, 4, 0, nullptr, count, diagnostic, way), nullptr);
    EXPECT_EQ(count, 0);
    return diagnostic;
  };
  // Without extrapolation a cut from x = 2 to 8 ends inside the face, which is 10 wide, and gives
  // 108. The next line is long enough but runs 5 above the face and gives 109. A failure also has
  // to set count to 0.
  split.SetAutoExtrapolationMode(0);
  EXPECT_EQ(fail(Line({2, 4, 0}, {8, 4, 0})), 108);
  EXPECT_EQ(fail(Line({-5, 4, 5}, {15, 4, 5})), 109);
  EXPECT_EQ(fail(skin), 9); // a surface cuts nothing here
}

TEST_F(Split, ARationalSurfaceIsPartedAlongACurve) {
  VEXMathGridOfPoints grid(3, 3);
  std::vector<double> weights;
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j) {
      // The middle pole weighs 3 and pulls the surface up: at u = v = 0.5 it has 0.75 of a total
      // weight of 1.5, so the height there is 60 * 0.75 / 1.5 = 30.
      grid(i, j) = {50.0 * i, 50.0 * j, i == 1 && j == 1 ? 60.0 : 0};
      weights.push_back(i == 1 && j == 1 ? 3 : 1);
    }
  VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 1, grid, weights.data());
  const double places[] = {0, 0.3, 0.3, 0.7, 0.6, 0.2, 1, 0.6};
  VEXBody *skin = Skin(surface), *cut = Edge(factory.CreatePNurbs(VEXKnotVector(3), 0, places, nullptr, surface));
  int count = 0, diagnostic = 0;
  VEXMathVector way;
  const std::unique_ptr<VEXBody*[]> sides(split.SplitBodyByBody(skin, cut, 1, 0, nullptr, count, diagnostic, way));
  ASSERT_TRUE(sides && sides[0] && sides[1]);
  const auto areaOf = [](const VEXBody* body) { return VEXMassProperties3D(body).GetArea(); };
  EXPECT_NEAR(areaOf(sides[0]) + areaOf(sides[1]), areaOf(skin), 1e-4 * areaOf(skin));
  for (const int side : {0, 1}) {
    const VEXSurface* part = GetSurfaceFromBody(sides[side]);
    EXPECT_EQ(part->GetKnotVectorU()->GetDegree(), 2);
    EXPECT_EQ(part->GetKnotVectorV()->GetNumberOfArcs(), 1); // no more of them than it takes
  }
}

TEST_F(Split, TheClosestBodyIsFoundAtItsEndsToo) {
  // From (4, 0, 0) the second and third body are both 2 away, and the lower index wins; from (5,
  // 0, 0) the third is 1 away. The null entry is passed over. An empty list gives 0 too, so 0
  // means the first body only if there are bodies.
  VEXBody* bodies[] = {Line({0, 5, 0}, {10, 5, 0}), Square(0, 2), Line({6, 0, 0}, {9, 0, 0}), nullptr};
  VEXMathPoint point(4, 0, 0); // 5 and 2 from the first, 2 beyond the end of the third
  EXPECT_EQ(split.GetClosestBody(bodies, 4, point), 1);
  point = {5, 0, 0};
  EXPECT_EQ(split.GetClosestBody(bodies, 4, point), 2);
  EXPECT_EQ(split.GetClosestBody(nullptr, 0, point), 0);
}
