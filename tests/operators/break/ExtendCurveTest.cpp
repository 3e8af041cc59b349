/*
 * Checks the operator that lengthens or shortens a wire at its two ends. Positive lengths grow an
 * end, negative ones cut it back, and the operator reports the lengths it really reached, which
 * can differ from those asked for. Most tests go through Extend, which runs the operator with a
 * fresh journal; the wire's length, ends and edges are then compared with the input, and the
 * journal is asked through LastsOf what became of the old cells. Curves in space, curves on
 * surfaces, closed wires and wires of several edges are covered.
 */
#include "VEXHybAssemble.h"
#include "VEXInputError.h"
#include "VEXKernel.h"
#include "VEXKyExtendCurveOp.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXScopeExit.h"
#include "host/modeler/topology/TopOperators.h"

#include <GeomConvert.hxx>
#include <Geom_Circle.hxx>
#include <Geom_TrimmedCurve.hxx>

namespace {

class ExtendCurve : public TopOperators {
protected:
  // What the operator says it did at each end, which may be less than what was asked.
  struct Reached {
    double start, end;
  };

  // The degree is one less than the number of poles, so the curve is a single span: two points
  // give a straight line, four a cubic. It touches the first and last point but in general not
  // those between.
  VEXNurbsCurve* Spline(std::initializer_list<VEXMathPoint> points) {
    VEXMathSetOfPoints poles(static_cast<int>(points.size()));
    int i = 0;
    for (const VEXMathPoint& point : points)
      poles.SetPoint(i++, point);
    return factory.CreateNurbsCurve(VEXKnotVector(poles.GetNumberOfPoints() - 1), 0, poles, nullptr);
  }
  VEXNurbsSurface* Bumps() {
    VEXMathGridOfPoints grid(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        grid(i, j) = {30.0 * i, 30.0 * j, i == 1 || j == 2 ? 12.0 : 0.0};
    return factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr);
  }
  VEXPNurbs* SplineOn(VEXSurface* surface) {
    // Three (u, v) poles in a row: (0.2, 0.3), (0.4, 0.5) and (0.6, 0.4).
    const double uv[] = {0.2, 0.3, 0.4, 0.5, 0.6, 0.4};
    return factory.CreatePNurbs(VEXKnotVector(2), 0, uv, nullptr, surface);
  }
  VEXBody* Part(VEXCurve* curve, double from, double to, short along = 1) {
    VEXCrvLimits limits(curve->CreateParam(from), curve->CreateParam(to));
    return Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &along));
  }
  VEXBody* Whole(VEXCurve* curve) {
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory, curve, edge);
  }
  VEXBody* Extend(VEXBody* wire, double start, double end, int isParametric, Reached& reached,
                  VEXVertex* from = nullptr, int type = 1) {
    // Each run replaces the journal, so cells can be traced only through the latest call.
    told = std::make_unique<VEXHDKJournalList>();
    data.SetJournal(told.get());
    VEXKyExtendCurveOp* op = nullptr;
    EXPECT_EQ(VEXCreateTopKyExtendCurveOp(&factory, &data, wire, from, static_cast<unsigned char>(isParametric), op),
              S_OK);
    // Runs after the return value has been read, so the result is taken from the operator before
    // that is removed. Run must answer 0 even where no body comes out, and the caller sees a null
    // result instead.
    const VEXScopeExit done([&] { Remove(op); });
    op->SetStartLength(start);
    op->SetEndLength(end);
    op->SetExtensionType(type);
    EXPECT_EQ(op->Run(), 0);
    op->GetStartLength(reached.start);
    op->GetEndLength(reached.end);
    return op->GetResult();
  }
  VEXBody* Path(const std::vector<VEXMathPoint>& corners) {
    VEXListPtrVEXBody edges;
    for (std::size_t i = 1; i < corners.size(); ++i)
      edges.Append(Whole(Spline({corners[i - 1], corners[i]})));
    return Run(VEXCreateTopAssemble(&factory, &data, edges));
  }
  // Ends are numbered 0 for the start and 1 for the end, and the wire is taken to be the first
  // domain of the body.
  static VEXMathPoint EndOf(const VEXBody* wire, int end) {
    return GetExtremity(static_cast<VEXWire*>(wire->GetDomain(1)), end)->GetMathPoint();
  }
  static double LengthOf(const VEXBody* wire) {
    double length = 0;
    for (const VEXCell* edge : All(wire, 1))
      length += static_cast<const VEXEdge*>(edge)->GetLength();
    return length;
  }
  std::vector<VEXCell*> LastsOf(const VEXCell* cell) const {
    VEXListPtrVEXGeometry now;
    told->FindLasts(cell, now);
    std::vector<VEXCell*> cells;
    for (VEXGeometry* one : now)
      cells.push_back(static_cast<VEXCell*>(one));
    return cells;
  }

  std::unique_ptr<VEXHDKJournalList> told; // of the last run
};

} // namespace

TEST_F(ExtendCurve, EachEndMovesByItsOwnLength) {
  VEXNurbsCurve* arc = Spline({{0, 0, 0}, {30, 10, 0}, {60, -20, 10}, {90, 0, 0}});
  VEXNurbsSurface* surface = Bumps();
  VEXPNurbs* onSurface = SplineOn(surface);
  VEXSurface* tube = factory.CreateRevolution(factory.CreateLine(VEXMathPoint(10, 0, 0), VEXMathPoint(10, 0, 1)),
                                              VEXMathLine(VEXMathPoint(), VEXMathDirection(0, 0, 1)), 6);
  // A copy of the arc, because its limits are narrowed below and the arc itself is used for other
  // wires.
  VEXCurve *middle = factory.CreateNurbsCurve(arc),
           *across = factory.CreatePLine(surface, surface->CreateParam(0.2, 0.3), surface->CreateParam(0.6, 0.3));
  // The limits become 0.3 to 0.6, while the wire made from it below spans 0.1 to 0.9 and so
  // reaches past them on both sides.
  middle->SetLimits(VEXCrvLimits(middle->CreateParam(0.3), middle->CreateParam(0.6)));
  const struct {
    const char* name;
    VEXBody* wire;
  } wires[] = {{"spline", Whole(arc)},
               {"part of a spline", Part(arc, 0.2, 0.7)},
               {"against its curve", Part(arc, 0.2, 0.7, -1)},
               {"line", Line({0, 0, 0}, {40, 0, 0})},
               {"arc of a circle", Part(factory.CreateCircle(VEXMathPlane(), 20), 5, 7)}, // over the seam
               {"line on a surface",
                Whole(factory.CreatePLine(surface, surface->CreateParam(0.2, 0.3), surface->CreateParam(0.7, 0.6)))},
               {"arc on a tube", Whole(factory.CreatePLine(tube, tube->CreateParam(1, 5), tube->CreateParam(3.5, 5)))},
               {"spline on a surface", Whole(onSurface)},
               {"part of a spline on a surface", Part(onSurface, 0.1, 0.9)},
               {"beyond the limits of a spline", Part(middle, 0.1, 0.9)},
               {"beyond the limits of a line on a surface", Part(across, 0.1, 0.7)}};
  // Covers both ends growing, each mixture, both shrinking, one end left alone, and a growth of 30
  // that is long beside some of the wires.
  const double lengths[][2] = {{2, 3}, {-2, 3}, {2, -3}, {-2, -3}, {0, 30}, {15, 15}, {0, -4}};
  const int before = factory.GetNumberOfObjects();
  for (const auto& [name, wire] : wires)
    for (const int isParametric : {0, 1})
      for (const auto& [start, end] : lengths) {
        SCOPED_TRACE(std::string(name) + (isParametric ? " parametric " : " ") + std::to_string(start) + " " +
                     std::to_string(end));
        const double length = LengthOf(wire);
        Reached reached;
        VEXBody* made = Extend(wire, start, end, isParametric, reached);
        ASSERT_TRUE(made);
        EXPECT_NEAR(reached.start, start, 0.002);
        EXPECT_NEAR(reached.end, end, 0.002);
        EXPECT_NEAR(LengthOf(made), length + start + end, 0.005);
        EXPECT_EQ(made->GetNumberOfDomains(), 1);
        for (const int side : {0, 1}) { // as far away as the way is long, and on its own side
          // The straight distance between old and new end cannot exceed the way along the curve,
          // and half of it is the least allowed. For an end moved by 30 it has to lie between 15
          // and 30.005.
          const double moved = side ? end : start, distance = EndOf(made, side).DistanceTo(EndOf(wire, side));
          EXPECT_LE(distance, std::abs(moved) + 0.005);
          EXPECT_GE(distance, 0.5 * std::abs(moved));
        }
        factory.Remove(made, 1);
        EXPECT_EQ(factory.GetNumberOfObjects(), before);
        // Compared exactly, since the input wire must not be altered at all.
        EXPECT_EQ(LengthOf(wire), length);
      }
}

TEST_F(ExtendCurve, ACurveOnAFaceKeepsItsOwnPartThere) {
  VEXNurbsSurface* surface = Bumps();
  VEXBody* wire = Whole(SplineOn(surface));
  // Growth adds an edge at its end, shrinking adds none: 4 and 5 give three edges, -4 and 5 two,
  // -4 and -5 one.
  for (const auto& [start, end, edges] : {std::tuple(4.0, 5.0, 3), {-4.0, 5.0, 2}, {-4.0, -5.0, 1}}) {
    Reached reached;
    const VEXBody* made = Extend(wire, start, end, 0, reached);
    EXPECT_EQ(All(made, 1).Size(), edges);
    int onSurface = 0;
    for (VEXCell* edge : All(made, 1))
      if (const auto* curve = dynamic_cast<VEXPCurve*>(GetFirstCurve(static_cast<VEXEdge*>(edge)))) {
        ++onSurface;
        EXPECT_EQ(curve->GetSurface(), surface);
      }
    EXPECT_EQ(onSurface, 1);
    for (int i = 2; i <= edges; ++i) {
      // The list counts from 1. Neighbours in it are taken as neighbours along the wire, joined at
      // the end vertex of the earlier one.
      auto *edge = static_cast<VEXEdge*>(All(made, 1)[i - 1]), *next = static_cast<VEXEdge*>(All(made, 1)[i]);
      EXPECT_EQ(edge->GetContinuity(next, edge->GetEndVertex(), 0.002), 2); // tangent
    }
  }
}

TEST_F(ExtendCurve, ABorderOfTwoFacesMoves) {
  VEXListPtrVEXBody squares;
  squares.Append(Square(0)), squares.Append(Square(10));
  const VEXBody* sheet = Run(VEXCreateTopAssemble(&factory, &data, squares));
  // Looks for the one border used by both squares. It is 10 long, so growing by 2 and shrinking by
  // 3 leaves 9. The return ends the test there, and FAIL is reached only if no such edge turns up.
  for (VEXCell* edge : All(sheet, 1)) {
    VEXListPtrVEXCell faces;
    edge->GetUsers(sheet, faces);
    VEXBody* wire = nullptr;
    if (faces.Size() != 2 || !CreateBodyFromCell(&factory, edge, 0, wire))
      continue;
    Reached reached;
    EXPECT_NEAR(LengthOf(Extend(wire, 2, -3, 0, reached)), 9, 1e-3);
    return;
  }
  FAIL() << "the squares share no border";
}

TEST_F(ExtendCurve, AWireOfSeveralEdgesOnlyGrows) {
  const std::vector<VEXMathPoint> corners = {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {20, 10, 0}};
  for (const std::size_t count : {3u, 4u}) {
    // Three corners make a path of two edges, four a path of three.
    VEXBody* path = Path({corners.begin(), corners.begin() + static_cast<std::ptrdiff_t>(count)});
    const double length = LengthOf(path);
    auto* wire = static_cast<VEXWire*>(path->GetDomain(1));
    const int before = factory.GetNumberOfObjects();
    for (const int isParametric : {0, 1})
      for (const auto& [start, end] : {std::pair(5.0, 7.0), {0.0, 7.0}, {5.0, -3.0}, {-2.0, -3.0}})
        for (const int from : {0, 1}) {
          Reached reached;
          VEXBody* made = Extend(path, start, end, isParametric, reached, GetExtremity(wire, from));
          // On a wire of several edges a negative length counts as 0: 5 and -3 reach 5 and 0.
          EXPECT_NEAR(reached.start, std::max(start, 0.0), 1e-3);
          EXPECT_NEAR(reached.end, std::max(end, 0.0), 1e-3);
          // Growth goes into the outer edges, so the numbers of edges and vertices stay as they
          // were.
          EXPECT_EQ(All(made, 1).Size(), static_cast<int>(count) - 1);
          EXPECT_EQ(All(made, 0).Size(), static_cast<int>(count));
          EXPECT_NEAR(LengthOf(made), length + reached.start + reached.end, 1e-3);
          // The first edge leaves the origin along +x, so growing that end moves it to negative x.
          // With lengths 5 and 7 it lands at -5 when the start vertex is passed, at -7 when the
          // end vertex is.
          EXPECT_NEAR(EndOf(made, 0).x, -(from ? reached.end : reached.start), 1e-3);
          for (const VEXCell* cell : All(path, 0)) {
            const auto lasts = LastsOf(cell);
            ASSERT_EQ(lasts.size(), 1u);
            EXPECT_TRUE(lasts[0]->BelongsTo(made));
          }
          factory.Remove(made, 1);
          EXPECT_EQ(factory.GetNumberOfObjects(), before);
        }
  }
}

TEST_F(ExtendCurve, SomethingIsLeftOfAShortWire) {
  // A length of 1 remains in the first two cases. Type 1 keeps the -6 at the start and holds the
  // end to -3; type 2 takes 4.5 from both. A growing end counts towards what may be cut: 10 - 12 +
  // 3 = 1 is accepted, 10 - 14 + 3 = -1 is not, and the start then stays put while the end still
  // grows. The wire of 0.5 is not shortened at all.
  const struct {
    double length, start, end;
    int type;
    Reached reached;
  } cases[] = {{10, -6, -4.5, 1, {-6, -3}}, {10, -6, -4.5, 2, {-4.5, -4.5}},
               {10, -9.5, -9.5, 1, {0, 0}}, // the ends would pass each other
               {10, -12, 3, 1, {-12, 3}},   // into what has just grown
               {10, -14, 3, 1, {0, 3}},     {0.5, -0.2, -0.1, 1, {0, 0}},
               {0.5, -0.2, 3, 1, {0, 3}}};
  for (const auto& c : cases) {
    Reached reached;
    const VEXBody* made = Extend(Path({{0, 0, 0}, {c.length, 0, 0}}), c.start, c.end, 0, reached, nullptr, c.type);
    EXPECT_NEAR(reached.start, c.reached.start, 1e-3);
    EXPECT_NEAR(reached.end, c.reached.end, 1e-3);
    EXPECT_NEAR(LengthOf(made), c.length + c.reached.start + c.reached.end, 1e-3);
  }
}

TEST_F(ExtendCurve, WhatCannotMoveIsTold) {
  Reached reached;
  VEXBody *path = Path({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}}), *line = Path({{0, 0, 0}, {10, 0, 0}}),
          *ring = Path({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 0, 0}}), *point = Point({3, 0, 0}),
          *circle = Whole(factory.CreateCircle(VEXMathPlane(), 20));
  // A vertex of another body, which is no end of the wires it is paired with below.
  auto* stranger = static_cast<VEXVertex*>(All(point, 0)[1]);
  // No result is due for closed wires, a body without edges, a foreign start vertex or a null
  // wire. The casts give the first pair its pointer types, which the bare nullptr in the later
  // ones relies on.
  for (const auto& [wire, start] : {std::pair(ring, (VEXVertex*)nullptr),
                                    {circle, nullptr},
                                    {point, nullptr},
                                    {path, stranger},
                                    {line, stranger},
                                    {(VEXBody*)nullptr, nullptr}}) {
    EXPECT_FALSE(Extend(wire, 2, 3, 0, reached, start));
    EXPECT_EQ(reached.start, 0);
    EXPECT_EQ(reached.end, 0);
  }
  EXPECT_TRUE(Extend(ring, 0.005, 0, 0, reached)); // next to nothing: a copy
  const int before = factory.GetNumberOfObjects();
  VEXKyExtendCurveOp* op = nullptr;
  VEXCreateTopKyExtendCurveOp(&factory, &data, line, nullptr, 0, op);
  EXPECT_EQ(op->SetStartLength(4), S_OK);
  EXPECT_EQ(op->SetStartLength(NAN), E_FAIL);
  EXPECT_EQ(op->SetEndLength(INFINITY), E_FAIL);
  op->Run();
  // The second run must dispose of the first result, and removing the operator of the second;
  // otherwise the count below would be higher.
  op->Run(); // the first result was not taken
  Remove(op);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  // The expectation spans building the path as well as extending it, so it holds whichever of the
  // two throws.
  EXPECT_THROW(Extend(Path({{0, 0, 0}, {0.0004, 0, 0}}), 0, 0, 0, reached), VEXInputError);
}

TEST_F(ExtendCurve, EdgeAndEndsAreKnownByThoseTheyCameFrom) {
  VEXBody* wires[] = {Path({{0, 0, 0}, {20, 0, 0}}), Whole(SplineOn(Bumps()))};
  for (VEXBody* wire : wires)
    for (const auto& [start, end] : {std::pair(2.0, 3.0), {-2.0, -3.0}, {0.0, -4.0}, {-2.0, 3.0}, {0.0, 0.0}}) {
      Reached reached;
      const VEXBody* made = Extend(wire, start, end, 0, reached);
      VEXListPtrVEXCell cells;
      wire->GetAllCells(cells);
      for (const VEXCell* cell : cells) {
        ASSERT_FALSE(LastsOf(cell).empty());
        // An edge may have several successors once pieces are added; the first one listed has to
        // be its own continuation.
        const VEXCell* first = LastsOf(cell)[0];
        EXPECT_TRUE(first->BelongsTo(made));
        EXPECT_EQ(first->GetDimension(), cell->GetDimension());
        VEXMathPoint was, is;
        cell->GetCentre(was), first->GetCentre(is);
        // No end moves by more than 4, and the middle of an edge by less. On the straight wire of
        // 20, an end confused with the other would be far outside this bound.
        EXPECT_LE(is.DistanceTo(was), 4.01);
      }
    }
}

TEST_F(ExtendCurve, AnArcStaysOnItsCircleAsFarAsThatRunsOn) {
  // Three quarters of a circle of radius 10 as a B-spline, so that its shape is known but its type
  // no longer says circle.
  const Handle(Geom_Curve) spline =
      GeomConvert::CurveToBSplineCurve(new Geom_TrimmedCurve(new Geom_Circle(gp_Ax2(), 10), 0, 1.5 * VEXPI));
  // The arc is 15 * pi long, about 47.1, and leaves a gap of 5 * pi, about 15.7. Added lengths
  // come to 15 at most, so the arc never closes or overlaps itself.
  const struct {
    VEXBody* arc;
    double atStart, atEnd;
  } cases[] = {{Part(factory.CreateCircle(VEXMathPlane(), 10), 0, 1.5 * VEXPI), 0, 12},
               {Part(factory.CreateCircle(VEXMathPlane(), 10), 0, 1.5 * VEXPI), 0, 15},
               {Whole(factory.Hold<VEXCurve>(VEXWrap(&factory, spline))), 12, 0},
               {Whole(factory.Hold<VEXCurve>(VEXWrap(&factory, spline))), 3, 12}};
  for (const auto& [arc, atStart, atEnd] : cases) {
    Reached reached;
    const VEXBody* longer = Extend(arc, atStart, atEnd, 0, reached);
    EXPECT_NEAR(LengthOf(longer), 15 * VEXPI + atStart + atEnd, 1e-4);
    for (VEXCell* cell : All(longer, 1)) {
      const auto* edge = static_cast<const VEXEdge*>(cell);
      VEXCrvParam start, end, at;
      edge->GetParams(start, end);
      // Takes 21 points from start to end of each edge, both included, and measures their distance
      // from the centre at the origin, so added pieces are tested as strictly as the old arc.
      for (int i = 0; i <= 20; ++i) {
        at.SetParam(i / 20.0, start, end);
        EXPECT_NEAR(edge->GetCurve()->EvalPoint(at).DistanceTo({}), 10, 1e-6);
      }
    }
  }
}
