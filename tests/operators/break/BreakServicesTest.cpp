/*
 * Checks the services that give a face or an edge a new geometry ending where the cell ends, and
 * the one that tells whether two bodies meet. Inputs are built through the factory or with Open
 * CASCADE, go through Relimit, and the result is measured against the input by size and by
 * IsWhole. Several tests also count the factory's objects before and after, so that a refused body
 * leaves nothing behind. The last two tests call the services directly, for a list of bodies and
 * for pairs.
 */
#include "VEXHybAssemble.h"
#include "VEXKernelBridge.h"
#include "VEXKyBreakServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/TopOperators.h"

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <gp_Circ.hxx>
#include <gp_Pln.hxx>

namespace {

class BreakServices : public TopOperators {
protected:
  struct Made {
    int answer;
    VEXBody* body;
    double deviation;
  };
  // Starts from answer 0 and a null body, so a call that writes nothing reads as a refusal. The
  // body made stays in the factory, and a test that counts objects must remove it.
  Made Relimit(VEXBody* body) {
    Made made{0, nullptr, 0};
    VEXMathPoint at;
    made.answer = VEXKyBreakServices::BreakBody(&factory, &data, body, 11, 11, made.body, 1, made.deviation, at, 0);
    return made;
  }
  VEXNurbsSurface* Hill() { // 90 by 90
    VEXMathGridOfPoints net(4, 4);
    // i % 3 is nonzero for 1 and 2, so the poles (1, 1) and (2, 2) rise to 60 and the other
    // fourteen stay at 0. The border is therefore flat and the bulge lies inside.
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        net(i, j) = {30.0 * i, 30.0 * j, i == j && i % 3 ? 60.0 : 0.0};
    return factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, net, nullptr);
  }
  /// Inside corners in (u, v).
  VEXBody* Face(VEXSurface* surface, const std::vector<std::pair<double, double>>& corners) {
    std::vector<VEXPCurve*> lines;
    std::vector<VEXCrvLimits> limits(corners.size());
    const std::vector<short> senses(corners.size(), 1);
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const auto &from = corners[i], &to = corners[(i + 1) % corners.size()];
      lines.push_back(factory.CreatePLine(surface, surface->CreateParam(from.first, from.second),
                                          surface->CreateParam(to.first, to.second)));
      lines.back()->GetLimits(limits[i]);
    }
    VEXBody* body = Run(VEXCreateTopSkin(&factory, &data, surface, static_cast<int>(lines.size()), lines.data(),
                                         limits.data(), const_cast<short*>(senses.data())));
    // The lines served as input to the skin operator and are removed once it has run.
    for (VEXPCurve* line : lines)
      factory.Remove(line);
    return body;
  }
  // Area for a face body, length for anything of another dimension, so input and result can be
  // compared by one number.
  static double SizeOf(const VEXBody* body) {
    const VEXMassProperties3D mass(body);
    return body->GetDimension() == 2 ? mass.GetArea() : mass.GetLength();
  }
  // True when the body has a single cell of its own dimension and that cell passes IsABasicCell.
  // An edge that uses just part of its curve fails, as AnEdgeGetsACurveThatEndsWithIt checks on
  // its input.
  static bool IsWhole(const VEXBody* body) {
    const VEXListPtrVEXCell cells = All(body, body->GetDimension());
    return cells.Size() == 1 && IsABasicCell(cells[1]);
  }
};

} // namespace

TEST_F(BreakServices, AFaceGetsASurfaceThatEndsWithIt) {
  // Corners are (u, v) on the hill, whose parameters run from 0 to 1. The last outline is
  // L-shaped, with an inward corner at (0.5, 0.5), and is the one that must be refused.
  const struct {
    const char* what;
    std::vector<std::pair<double, double>> corners;
    bool isPossible;
  } cases[] = {{"whole", {{0, 0}, {1, 0}, {1, 1}, {0, 1}}, true},
               {"cut at one side", {{0, 0}, {0.6, 0}, {0.8, 1}, {0, 1}}, true},
               {"by a line of two edges", {{0, 0}, {0.6, 0}, {0.7, 0.5}, {0.8, 1}, {0, 1}}, true},
               {"at two sides, with a corner", {{0, 0}, {0.7, 0}, {0.7, 0.6}, {0, 0.6}}, true},
               {"all round", {{0.2, 0.2}, {0.7, 0.2}, {0.7, 0.6}, {0.2, 0.6}}, true},
               {"all round, turned", {{0.5, 0.1}, {0.9, 0.5}, {0.5, 0.9}, {0.1, 0.5}}, true},
               {"with a vertex in a border", {{0, 0}, {0.3, 0}, {0.6, 0}, {0.8, 1}, {0, 1}}, true},
               {"a corner is cut off", {{0, 0}, {1, 0}, {1, 0.6}, {0.6, 1}, {0, 1}}, true},
               {"all round, obliquely", {{0.2, 0.25}, {0.7, 0.2}, {0.75, 0.65}, {0.25, 0.6}}, true},
               {"a corner is missing", {{0, 0}, {1, 0}, {1, 0.5}, {0.5, 0.5}, {0.5, 1}, {0, 1}}, false}};
  for (const auto& c : cases) {
    VEXNurbsSurface* hill = Hill();
    VEXBody* face = Face(hill, c.corners);
    ASSERT_TRUE(face) << c.what;
    // Counted after the face is built, so the difference is what Relimit alone adds.
    const int before = factory.GetNumberOfObjects();
    const auto [answer, made, deviation] = Relimit(face);
    EXPECT_EQ(answer, c.isPossible) << c.what;
    EXPECT_EQ(made != nullptr, c.isPossible) << c.what;
    if (made) {
      EXPECT_TRUE(IsWhole(made)) << c.what;
      EXPECT_NE(GetSurfaceFromBody(made), hill) << c.what;
      EXPECT_NEAR(SizeOf(made), SizeOf(face), 0.05) << c.what;
      EXPECT_LT(deviation, 0.01) << c.what;
      VEXListPtrVEXGeometry lasts;
      // The journal must lead from each edge of the old face to at least one successor.
      for (const VEXCell* edge : All(face, 1)) {
        journal.FindLasts(edge, lasts);
        EXPECT_GT(lasts.Size(), 0) << c.what;
      }
    }
    // For the refused outline made is null here, and the count must match all the same.
    factory.Remove(made, 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.what;
  }
}

TEST_F(BreakServices, HalfAWasherGetsASurfaceHoweverItIsTurned) {
  // The same shape is turned by 0, a quarter turn and an angle along neither axis, so the result
  // cannot depend on lines parallel to x or y.
  for (const double turn : {0.0, VEXPIBY2, 0.4}) {
    const gp_Ax2 at(gp_Pnt(), gp::DZ(), gp_Dir(std::cos(turn), std::sin(turn), 0));
    const auto point = [&](double along) { return gp_Pnt(along * std::cos(turn), along * std::sin(turn), 0); };
    // Edges are added in an order in which each one touches the wire so far: outer arc from 20 to
    // -20, segment to -10, inner arc, which ends at -10 and starts at 10, then the segment back to
    // 20.
    BRepBuilderAPI_MakeWire outline(BRepBuilderAPI_MakeEdge(gp_Circ(at, 20), 0, M_PI).Edge());
    outline.Add(BRepBuilderAPI_MakeEdge(point(-20), point(-10)).Edge());
    outline.Add(BRepBuilderAPI_MakeEdge(gp_Circ(at, 10), 0, M_PI).Edge());
    outline.Add(BRepBuilderAPI_MakeEdge(point(10), point(20)).Edge());
    const Made made = Relimit(VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(), outline.Wire()).Shape()));
    ASSERT_EQ(made.answer, 1) << turn;
    // Half the ring between radii 10 and 20: (400 - 100) * pi / 2 = 150 * pi, about 471.
    EXPECT_NEAR(SizeOf(made.body), 150 * VEXPI, 0.5) << turn;
    EXPECT_TRUE(IsWhole(made.body)) << turn;
  }
}

TEST_F(BreakServices, AFaceKeepsItsHoleOrHasNoResult) {
  const TopoDS_Shape plate = BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), 0, 100, 0, 100).Face();
  for (const bool isRound : {true, false}) {
    // Both tools reach from z = -5 to z = 5, so they pass right through the plate at z = 0 and
    // leave an inner border, once round and once square.
    const TopoDS_Shape hole = isRound ? BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(50, 50, -5), gp::DZ()), 20, 10).Shape()
                                      : BRepPrimAPI_MakeBox(gp_Pnt(40, 40, -5), 20, 20, 10).Shape();
    VEXBody* body = VEXBodyOf(&factory, BRepAlgoAPI_Cut(plate, hole).Shape());
    const int before = factory.GetNumberOfObjects();
    EXPECT_EQ(Relimit(body).answer, 0) << isRound;
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(BreakServices, AFaceOfAShellIsCutOnItsOwnSurface) {
  VEXListPtrVEXBody sheets;
  for (const double from : {0.0, 25.0}) { // the first half of one surface, three quarters of the next
    VEXMathGridOfPoints net(2, 2);
    for (int i = 0; i < 4; ++i)
      net(i / 2, i % 2) = {from + 100.0 * (i / 2), 50.0 * (i % 2), 0};
    VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, net, nullptr);
    // Both surfaces are 100 long. The first face covers u from 0 to 0.5, so x from 0 to 50; the
    // second covers u from 0.25 to 1, so x from 25 + 25 = 50 to 125. They meet at x = 50.
    const double low = from == 0 ? 0 : 0.25;
    sheets.Append(Face(surface, {{low, 0}, {from == 0 ? 0.5 : 1, 0}, {from == 0 ? 0.5 : 1, 1}, {low, 1}}));
  }
  const VEXBody* shell = Run(VEXCreateTopAssemble(&factory, &data, sheets));
  // Two faces of four edges share one border: 4 + 4 - 1 = 7. Any other count means that the sheets
  // were not joined.
  ASSERT_EQ(All(shell, 1).Size(), 7);
  for (VEXCell* face : All(shell, 2)) {
    VEXBody* alone = nullptr;
    CreateBodyFromCell(&factory, face, 0, alone);
    const Made made = Relimit(alone);
    ASSERT_EQ(made.answer, 1);
    EXPECT_NEAR(SizeOf(made.body), SizeOf(alone), 1e-3);
    EXPECT_TRUE(IsWhole(made.body));
  }
}

TEST_F(BreakServices, AnEdgeGetsACurveThatEndsWithIt) {
  VEXMathSetOfPoints poles(4);
  const VEXMathPoint points[] = {{0, 0, 0}, {30, 50, 0}, {60, -50, 0}, {90, 0, 0}};
  for (int i = 0; i < 4; ++i)
    poles.SetPoint(i, points[i]);
  VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, poles, nullptr);
  // Cuts the curve at its end, at its start and at both.
  for (const auto& [from, to] : {std::pair(0.0, 0.6), {0.3, 1.0}, {0.2, 0.7}}) {
    VEXCrvLimits limits(curve->CreateParam(from), curve->CreateParam(to));
    short along = 1;
    VEXBody* part = Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &along));
    const Made made = Relimit(part);
    ASSERT_EQ(made.answer, 1);
    EXPECT_TRUE(IsWhole(made.body));
    EXPECT_FALSE(IsWhole(part));
    EXPECT_NEAR(SizeOf(made.body), SizeOf(part), 1e-6);
  }
  EXPECT_EQ(Relimit(Line({0, 0, 0}, {1, 0, 0})).answer, 0); // no NURBS curve
}

TEST_F(BreakServices, ABodyWithoutResultLosesItsOwnRecord) {
  VEXListPtrVEXBody bodies, made;
  auto* pieces = new VEXListPtrVEXPieceToKeep;
  VEXNurbsSurface* hill = Hill();
  // Bodies 1 and 3 are lines, which give no result; 2 and 4 are faces that do.
  for (const bool isPossible : {false, true, false, true}) {
    bodies.Append(isPossible ? Face(hill, {{0, 0}, {0.6, 0}, {0.8, 1}, {0, 1}}) : Line({0, 0, 0}, {1, 0, 0}));
    // The size is read after the append, so each record carries the position of its body, counted
    // from 1.
    pieces->Append(new VEXPieceToKeep(bodies.Size(), {}));
  }
  double deviation = 0;
  VEXMathPoint at;
  VEXKyBreakServices::RelimitBodiesGeometry(&factory, &data, bodies, 11, 11, made, 0, deviation, at, 0, &pieces);
  EXPECT_EQ(made.Size(), 2);
  ASSERT_EQ(pieces->Size(), 2);
  // Once record 1 is gone, record 3 has moved to position 2. Removing by the old position would
  // take the wrong one, and the indices left would not be 2 and 4.
  EXPECT_EQ((*pieces)[1]->GetShellIndex(), 2);
  EXPECT_EQ((*pieces)[2]->GetShellIndex(), 4);
  for (const VEXPieceToKeep* piece : *pieces)
    delete piece;
  delete pieces;
}

TEST_F(BreakServices, WhetherBodiesMeetIsAnsweredWithThePlace) {
  VEXBody* wire = Line({0, 0, 0}, {10, 0, 0});
  // Crossing wires and a point on a wire meet. Parallel wires, a square with a point, an empty
  // body and a null one answer 0.
  const struct {
    VEXBody *first, *second;
    int answer;
  } cases[] = {
      {wire, Line({4, -5, 0}, {4, 5, 0}), 1}, {wire, Line({0, 5, 0}, {10, 5, 0}), 0}, {wire, Point({4, 0, 0}), 1},
      {Square(0), Point({4, 4, 0}), 0},       {factory.CreateBody(), wire, 0},        {wire, nullptr, 0}};
  for (const auto& c : cases) {
    // Both start out non-null, so the checks below prove that the call overwrites them even when
    // it answers 0.
    VEXBody *onFirst = wire, *onSecond = wire;
    EXPECT_EQ(
        VEXKyBreakServices::DefineIntersectionObject(&factory, &data, 0, nullptr, c.first, c.second, onFirst, onSecond),
        c.answer);
    EXPECT_EQ(onFirst, nullptr);
    EXPECT_EQ(onSecond != nullptr, c.answer == 1);
  }
}
