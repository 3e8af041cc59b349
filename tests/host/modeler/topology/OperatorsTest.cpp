/*
 * Checks the topological operators on small bodies whose results can be worked out by hand or
 * compared with the OpenCASCADE kernel. The tests take factory, data and journal from their
 * fixture: the factory makes and counts the geometry, data goes to the operators, and the journal
 * tells afterwards which new cells came from an old one. An operator goes either through Run,
 * which hands back the result body or null where nothing came out, or through Own, where the test
 * itself sets options and reads the answers. All(body, n) lists the cells of dimension n, and
 * these lists count from 1.
 */
#include <gtest/gtest.h>

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>

#include <ctime>
#include <random>

#include "Bodies.h"
#include "TopOperators.h"
#include "VEXCloneManager.h"
#include "VEXEventScope.h"
#include "VEXFacePosition.h"
#include "VEXHybAssemble.h"
#include "VEXHybIntersect.h"
#include "VEXKernelBridge.h"
#include "VEXReadBodies.h"
#include "VEXSearch.h"
#include "VEXTessellate.h"
#include "VEXTopCreation.h"
#include "VEXTopCrvToNurbsCrvOperator.h"
#include "VEXTopExtract.h"
#include "VEXTopMeasures.h"
#include "VEXTopologicalOperator.h"

TEST_F(TopOperators, WiresKeepTheirDirection) {
  // The -1 turns the line round, so the edge begins at x = 10 with parameter 10. Ratios follow
  // that direction: 0.25 of the way lies at 10 - 0.25 * 10 = 7.5.
  VEXBody* body = Line({0, 0, 0}, {10, 0, 0}, -1);
  auto* edge = static_cast<VEXEdge*>(body->GetDomain(1)->GetCell(1));
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  EXPECT_EQ(start.GetParam(), 10);
  EXPECT_EQ(edge->GetStartVertex()->GetMathPoint(), VEXMathPoint(10, 0, 0));
  VEXMathPoint quarter;
  VEXPGMStaticGlobalRatio::VEXMathPointFromGR(body, nullptr, 0.25, quarter);
  EXPECT_LE(quarter.DistanceTo({7.5, 0, 0}), 1e-7);
  double ratio = 0, local = 0;
  // The point lies 3 beside the line and counts by its foot at x = 7.5, so its ratio is 0.25
  // again.
  VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(body, nullptr, {7.5, 3, 0}, ratio);
  EXPECT_NEAR(ratio, 0.25, 1e-9);
  VEXEdge* there = nullptr;
  // The wire has one edge, so the ratio on that edge equals the ratio on the whole wire.
  EXPECT_EQ(VEXPGMStaticGlobalRatio::VEXLocaleFromGR(body, 0.25, there, local), 1);
  EXPECT_EQ(there, edge);
  EXPECT_NEAR(local, 0.25, 1e-9);
}

TEST_F(TopOperators, AssemblyKeepsTheOrderAndSharesBorders) {
  VEXListPtrVEXBody bodies;
  // The first two squares don't touch. The third fills the gap from x = 10 to 20 between them, so
  // the three can become one shell only if it is joined to both.
  for (VEXBody* body : {Square(20), Square(0), Square(10, 0, true)})
    bodies.Append(body);
  VEXBody* all = Run(VEXCreateTopAssemble(&factory, &data, bodies));
  ASSERT_EQ(all->GetNumberOfDomains(), 1);
  VEXDomain* shell = all->GetDomain(1);
  ASSERT_EQ(shell->GetNumberOfCells(), 3);
  // Cells stand in the order in which the bodies were given, not by their place or by which
  // neighbour was joined first.
  const double lefts[3] = {20, 0, 10};
  for (int i = 1; i <= 3; ++i) {
    VEXMathBox box;
    shell->GetCell(i)->GetBoundingBox(box);
    EXPECT_NEAR(box.GetLow().x, lefts[i - 1], 1e-3);
  }
  EXPECT_NE(shell->GetCellOrientation(3), shell->GetCellOrientation(1));
  // Three squares bring 12 edges, and the third shares one with each neighbour: 12 - 2 = 10.
  EXPECT_EQ(All(all, 1).Size(), 10);
  VEXListPtrVEXGeometry lasts;
  journal.FindLasts(bodies[2]->GetDomain(1)->GetCell(1), lasts);
  ASSERT_EQ(lasts.Size(), 1);
  EXPECT_EQ(lasts[1], shell->GetCell(2));
  EXPECT_EQ(All(bodies[1], 1).Size(), 4); // the inputs stay as they were

  VEXListPtrVEXBody lines;
  // The first two lines end 0.0004 apart, close enough for a common vertex, so 6 ends become 5
  // vertices and the two lines one wire. The third lies far off and becomes a domain of its own.
  for (VEXBody* line : {Line({0, 0, 0}, {5, 0, 0}), Line({9, 9, 0}, {5.0004, 0, 0}), Line({50, 0, 0}, {60, 0, 0})})
    lines.Append(line);
  VEXBody* wires = Run(VEXCreateTopAssemble(&factory, &data, lines));
  EXPECT_EQ(wires->GetNumberOfDomains(), 2);
  EXPECT_EQ(All(wires, 0).Size(), 5);
}

TEST_F(TopOperators, IntersectionsGivePointsWiresOrNothing) {
  VEXBody* plate =
      VEXBodyOf(&factory, BRepAlgoAPI_Cut(BRepPrimAPI_MakeBox(40, 40, 2).Shape(),
                                          BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(20, 20, -1), gp::DZ()), 5, 9).Shape())
                              .Shape());
  // A line through the material meets the plate at its bottom and its top, which gives two points
  // in two domains. One through the hole, of radius 5 about (20, 20), and one beside the plate
  // give a null body, which counts as 0.
  struct {
    VEXMathPoint from, to;
    int points;
  } const lines[] = {{{5, 5, -9}, {5, 5, 9}, 2}, {{20, 20, -9}, {20, 20, 9}, 0}, {{60, 0, 0}, {60, 9, 9}, 0}};
  for (const auto& line : lines) {
    VEXBody* common = Run(VEXCreateTopIntersect(&factory, &data, plate, Line(line.from, line.to)));
    EXPECT_EQ(common ? common->GetNumberOfDomains() : 0, line.points);
  }
  VEXBody* a = Square(0);
  // This face is made without limits, so it is the square that ends the common line: at x = 3 from
  // y = 0 to 10.
  VEXBody* across = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(3, 0, 0), gp::DX())).Shape());
  VEXBody* wire = Run(VEXCreateTopIntersect(&factory, &data, a, across));
  ASSERT_TRUE(wire);
  EXPECT_NEAR(static_cast<VEXEdge*>(All(wire, 1)[1])->GetLength(), 10, 1e-6);
  EXPECT_FALSE(Run(VEXCreateTopIntersect(&factory, &data, a, Square(0, 5))));
}

TEST_F(TopOperators, BordersOfABallBecomeSplinesWithoutItsPoles) {
  // A slice of the sphere with v from pole to pole. Two of its borders are half circles of length
  // 10 pi, the other two shrink to the poles. An edge made from one of those would have length 0
  // and fail in the loop below.
  VEXBody* ball =
      VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Sphere(gp::XOY(), 10), 0, 1, -VEXPIBY2, VEXPIBY2).Shape());
  const auto convert = Own(VEXCreateTopCrvToNurbsCrvOperator(&factory, &data, ball, VEXListPtrVEXCell()));
  convert->Set3DMode(1);
  ASSERT_EQ(convert->Run(), 0);
  for (const VEXCell* edge : All(convert->GetResult(), 1))
    EXPECT_NEAR(static_cast<const VEXEdge*>(edge)->GetLength(), 10 * VEXPI, 0.01);
}

/// Over a helmet. Such a curve runs unevenly towards its ends.
TEST_F(TopOperators, ACurveWithEvenControlPointsIsMadeSimpler) {
  std::vector<VEXMathPoint> poles;
  for (int i = 0; i < 24; ++i) {
    const double x = -80 + 160.0 * i / 23, rest = 1 - x * x / 16900;
    poles.push_back({x, 0, 120 * std::sqrt(rest) + 5 * rest});
  }
  // Degree 3 over 21 spans needs 3 + 21 = 24 control points.
  VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3, 0, 21), 0, {24, poles.data()}, nullptr);
  const struct {
    double from, to, tolerance;
    int segments, poles;
  } cases[] = {{0, 1, 1, 3, 8}, {0, 1, 0.3, 3, 8}, {0, 1, 0.05, 8, 14}, {0, 0.6, 0.05, 8, 14}, {0.2, 1, 0.05, 8, 14}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.tolerance);
    VEXCrvLimits limits(curve->CreateParam(c.from), curve->CreateParam(c.to));
    VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, nullptr));
    const auto convert = Own(VEXCreateTopCrvToNurbsCrvOperator(&factory, &data, wire, VEXListPtrVEXCell()));
    convert->SetTolerance(c.tolerance);
    convert->SetMaxDegree(5);
    convert->SetMaxSegments(c.segments);
    ASSERT_EQ(convert->Run(), 0);
    const auto* made = static_cast<VEXEdge*>(All(convert->GetResult(), 1)[1]);
    EXPECT_LE(made->GetCurve()->GetReferenceCurve()->GetKnotVector()->GetNumberOfVertices(), c.poles);
    VEXCrvParam start, end, at;
    made->GetParams(start, end);
    // The ends must stay in place within 1e-6 even where the tolerance is 1, as edges next to each
    // other in a wire would come apart otherwise.
    EXPECT_LE(made->GetCurve()->EvalPoint(start).DistanceTo(curve->EvalPoint(curve->CreateParam(c.from))), 1e-6);
    EXPECT_LE(made->GetCurve()->EvalPoint(end).DistanceTo(curve->EvalPoint(curve->CreateParam(c.to))), 1e-6);
    for (int i = 0; i <= 300; ++i) {
      at.SetParam(i / 300.0, start, end);
      // Each of 301 points of the new curve is compared with the nearest one of the whole old
      // curve, so the two needn't run at the same pace.
      EXPECT_LE(VEXSearch(curve).Find(made->GetCurve()->EvalPoint(at)).distance, c.tolerance) << i;
    }
  }
}

TEST_F(TopOperators, ACurveOfThousandsOfControlPointsIsMadeSimplerSoon) {
  const auto simplify = [&](int number) { // a spiral, which runs faster and faster
    std::vector<VEXMathPoint> poles;
    for (int i = 0; i < number; ++i) {
      // The angle grows with the square of t, up to 5 radians, so even steps of the parameter
      // cover more and more of the curve.
      const double t = double(i) / (number - 1), angle = 5 * t * t;
      poles.push_back({100 * std::cos(angle), 100 * std::sin(angle), 30 * t});
    }
    VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3, 0, number - 3), 0, {number, poles.data()}, nullptr);
    VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &curve, nullptr, nullptr));
    const auto convert = Own(VEXCreateTopCrvToNurbsCrvOperator(&factory, &data, wire, VEXListPtrVEXCell()));
    convert->SetTolerance(0.5);
    convert->SetMaxSegments(12);
    // The clock starts after the curve and the wire are made, so the time is that of the
    // conversion alone.
    const std::clock_t start = std::clock();
    EXPECT_EQ(convert->Run(), 0);
    return std::clock() - start;
  };
  const std::clock_t some = simplify(1000);
  // Five times the control points may take seven times as long, where growth with the square would
  // take 25 times. Comparing two runs keeps the limit free of the speed of the machine.
  EXPECT_LT(simplify(5000), 7 * some); // not with the square of their number
}

TEST_F(TopOperators, ClonesShareWhatTheirSourcesShare) {
  VEXBody* cylinder = VEXBodyOf(&factory, BRepPrimAPI_MakeCylinder(5, 20).Shape());
  VEXBody* box = VEXBodyOf(&factory, BRepPrimAPI_MakeBox(1, 2, 3).Shape());
  const auto* face = static_cast<VEXFace*>(All(cylinder, 2)[1]);
  VEXBody* two = factory.CreateBody(); // two faces on one surface
  VEXDomain* shell = two->CreateDomain(2);
  shell->AddCell(const_cast<VEXFace*>(face));
  // The twin lies on the kernel's form of the same surface, which shows below whether a shared
  // surface is copied once or once for each face.
  const VEXFace_var twin = VEXCellOf(
      &factory, BRepBuilderAPI_MakeFace(VEXKernelSurface(face->GetSurface()), 0.1, 1.0, 0.0, 5.0, 1e-7).Shape());
  shell->AddCell(twin);
  two->AddDomain(shell);
  VEXGeoFactory other;
  VEXCloneManager clones(&other, 100);
  // Adding the body is enough: its faces and their surface are copied along with it into the other
  // factory.
  clones.Add(two);
  clones.Run();
  auto* copy = dynamic_cast<VEXBody*>(clones.ReadImage(two));
  ASSERT_TRUE(copy);
  const VEXListPtrVEXCell faces = All(copy, 2);
  EXPECT_EQ(copy->GetContainer(), &other);
  EXPECT_EQ(static_cast<VEXFace*>(faces[1])->GetSurface(), static_cast<VEXFace*>(faces[2])->GetSurface());
  EXPECT_NE(static_cast<VEXFace*>(faces[1])->GetSurface(), face->GetSurface());
  EXPECT_EQ(clones.ReadImage(face->GetSurface()), static_cast<VEXFace*>(faces[1])->GetSurface());
  // The box was never added, so it has no image.
  EXPECT_EQ(clones.ReadImage(box), nullptr);

  for (const double scale : {1.0, 2.0}) {
    // A quarter turn about z times scale, then a shift of 100 along x. The centre of mass (0, 0,
    // 10) goes to (100, 0, 10 * scale), and the volume grows with the cube, by 8 for a scale of 2.
    VEXTransfoManager moves(VEXMathTransformation({0, scale, 0}, {-scale, 0, 0}, {0, 0, scale}, {100, 0, 0}), &factory,
                            10);
    moves.Add(cylinder);
    moves.Run();
    auto* moved = static_cast<VEXBody*>(moves.ReadImage(cylinder));
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(moved)).IsValid());
    GProp_GProps before, after;
    BRepGProp::VolumeProperties(VEXShape(cylinder), before);
    BRepGProp::VolumeProperties(VEXShape(moved), after);
    EXPECT_NEAR(after.Mass(), before.Mass() * scale * scale * scale, 1e-6 * after.Mass());
    EXPECT_LE(after.CentreOfMass().Distance(gp_Pnt(100, 0, 10 * scale)), 1e-6);
  }
  // This one stretches y by 3 and leaves x and z alone. The constructor refuses it, so nothing can
  // be added to such a manager.
  EXPECT_THROW(VEXTransfoManager(VEXMathTransformation({1, 0, 0}, {0, 3, 0}, {0, 0, 1}, {}), &factory, 10), VEXError);
}

TEST_F(TopOperators, ClonesOfGeometryKeepMarginsAndLeaveNothing) {
  VEXBody* square = Square(0);
  auto* surface = static_cast<VEXNurbsSurface*>(All(square, 2)[1]->GetGeometry());
  // The limits stop at 0.8 along u and span the whole of v, so u gets a margin beyond 0.8 and v
  // none.
  surface->SetExtrapolated(1, VEXSurLimits(surface->CreateParam(0, 0), surface->CreateParam(0.8, 1)));
  EXPECT_EQ(surface->GetKnotVectorU()->GetExtrapolation(), 2);
  EXPECT_EQ(surface->GetKnotVectorV()->GetExtrapolation(), 0);
  // Counted before the line is made, so the number must come back once the line and the copies are
  // gone.
  const int before = factory.GetNumberOfObjects();
  VEXPLine* line = factory.CreatePLine(surface, {0, 0, 0, 0.5}, {0, 1, 0, 0.5});
  {
    VEXCloneManager clones(&factory, 1);
    clones.Add(line);
    clones.Add(square);
    EXPECT_EQ(clones.Run(), 0);
    auto* copy = static_cast<VEXPCurve*>(clones.ReadImage(line));
    EXPECT_NE(copy->GetSurface(), surface);
    EXPECT_TRUE(static_cast<VEXNurbsSurface*>(copy->GetSurface())->IsExtrapolated(1));
    auto* body = static_cast<VEXBody*>(clones.ReadImage(square));
    EXPECT_TRUE(static_cast<VEXNurbsSurface*>(All(body, 2)[1]->GetGeometry())->IsExtrapolated(1));
    // The copies stay in the factory when the manager goes, so they are removed by hand. What was
    // copied for them, such as their surface, must go with them, or the count below is too high.
    factory.Remove(copy);
    factory.Remove(body);
  }
  factory.Remove(line);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(TopOperators, AContextMayGoBeforeTheRun) {
  VEXBody* box = VEXBodyOf(&factory, BRepPrimAPI_MakeBox(1, 2, 3).Shape());
  auto* face = static_cast<VEXFace*>(All(box, 2)[2]);
  // The operator is declared outside the block and its data inside, so the data and the
  // configuration variable are gone when Run is called. The constructor must have kept whatever
  // Run needs.
  std::unique_ptr<VEXTopExtractFace> extract;
  {
    const VEXSoftwareConfiguration_var configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    VEXTopData shortLived(configuration);
    extract = std::make_unique<VEXTopExtractFace>(&factory, &shortLived, face);
  }
  // Run answers 1 here when it succeeds, unlike the curve converters above, which answer 0.
  EXPECT_EQ(extract->Run(), 1);
  VEXBody* copy = extract->GetResult(&journal);
  EXPECT_EQ(All(copy, 2).Size(), 1);
  VEXListPtrVEXGeometry lasts;
  journal.FindLasts(face, lasts);
  EXPECT_EQ(lasts[1], All(copy, 2)[1]);
}

TEST_F(TopOperators, DistancesNameTheLowestCell) {
  VEXBody* square = Square(0);
  struct {
    VEXMathPoint point;
    double distance;
    // Where the nearest point belongs to several cells, the one of lowest dimension is named. The
    // point of the square below (0, 5, 2) is part of the face and of its border at x = 0, which
    // gives the edge. From (-3, -4, 0) the corner is nearest, at the root of 9 + 16, which is 5.
    const char* cell;
  } const cases[] = {{{5, 5, 3}, 3, "VEXFace"},
                     {{-1, 5, 0}, 1, "VEXEdge"},
                     {{0, 5, 2}, 2, "VEXEdge"},
                     {{-3, -4, 0}, 5, "VEXVertex"},
                     {{0, 0, 7}, 7, "VEXVertex"}};
  for (const auto& c : cases) {
    auto distance = Own(VEXCreateDistanceMinTopo(&factory, &data, square, Point(c.point)));
    EXPECT_NEAR(distance->GetDistance(), c.distance, 1e-9);
    VEXCell *carrier = nullptr, *point = nullptr;
    distance->GetSupportCells(carrier, point);
    EXPECT_STREQ(carrier->IsA(), c.cell);
    VEXPoint *on = nullptr, *from = nullptr;
    distance->GetPoints(on, from);
    EXPECT_NEAR(on->GetMathPoint().DistanceTo(c.point), c.distance, 1e-6);
    EXPECT_EQ(dynamic_cast<VEXPointOnSurface*>(on) != nullptr, std::string(c.cell) == "VEXFace");
  }
  VEXMathGridOfPoints roof(3, 2); // a ridge inside one face
  for (int k = 0; k < 6; ++k)
    roof(k / 2, k % 2) = {10.0 * (k / 2), 20.0 * (k % 2), k / 2 == 1 ? 10.0 : 0.0};
  VEXSurface* bent = factory.CreateNurbsSurface(VEXKnotVector(1, 0, 2), VEXKnotVector(1), 0, roof, nullptr);
  VEXSurLimits all;
  bent->GetLimits(all);
  VEXBody* folded = Run(VEXCreateTopSkin(&factory, &data, bent, all));
  // The ridge at z = 10 lies 5 below the point. The perpendiculars to both slopes would meet them
  // beyond the ridge, so a search for such feet alone would miss the nearest point.
  EXPECT_NEAR(Own(VEXCreateDistanceMinTopo(&factory, &data, folded, Point({10, 10, 15})))->GetDistance(), 5, 1e-9);
  // A real body against the kernel.
  VEXBody* plate = VEXBodyOf(&factory, VEXShape(VEXBodyOf(&factory, bodies::Plate(2, 2))));
  VEXListPtrVEXCell faces = All(plate, 2);
  // The faces go into a shell without volume. For the kernel a point inside a solid has distance
  // 0, while a shell gives the distance to its faces.
  VEXBody* skin = factory.CreateBody();
  VEXDomain* shell = skin->CreateDomain(2);
  for (VEXCell* face : faces)
    shell->AddCell(face);
  skin->AddDomain(shell);
  std::mt19937 random(5);
  std::uniform_real_distribution<double> any(-10, 50);
  for (int i = 0; i < 30; ++i) {
    const VEXMathPoint p(any(random), any(random), any(random) / 3);
    BRepExtrema_DistShapeShape kernel(VEXShape(skin), BRepBuilderAPI_MakeVertex(gp_Pnt(p.x, p.y, p.z)).Shape());
    EXPECT_NEAR(Own(VEXCreateDistanceMinTopo(&factory, &data, skin, Point(p)))->GetDistance(), kernel.Value(), 1e-5);
  }
}

TEST_F(TopOperators, CutsAtTheBordersOfAFace) {
  VEXMathGridOfPoints grid(2, 2);
  VEXBody* plate =
      VEXBodyOf(&factory, BRepAlgoAPI_Cut(BRepPrimAPI_MakeBox(40, 40, 2).Shape(),
                                          BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(20, 20, -1), gp::DZ()), 5, 9).Shape())
                              .Shape());
  VEXFace* top = nullptr;
  for (VEXCell* cell : All(plate, 2)) {
    VEXMathBox box;
    cell->GetBoundingBox(box);
    // The top lies flat at z = 2 and the other faces reach down to z = 0, so the lowest z tells it
    // apart.
    if (box.GetLow().z > 1.9)
      top = static_cast<VEXFace*>(cell);
  }
  ASSERT_TRUE(top);
  EXPECT_EQ(top->GetNumberOfDomains(), 2);
  EXPECT_EQ(top->GetDomain(1)->GetLocation(), 1);
  VEXBody* wire = Line({-10, 20, 2}, {50, 20, 2});
  VEXCell** parts = nullptr;
  short* codes = nullptr;
  VEXTopologicalOperator edits(&factory, &data);
  // Along y = 20 the wire crosses the borders at x = 0, 15, 25 and 40. A code is 1 outside the
  // face and -1 on it, in order along the wire: outside, plate, hole, plate, outside. The wire
  // itself is split too and holds the five pieces afterwards.
  const int n = edits.SplitWire(static_cast<VEXWire*>(wire->GetDomain(1)), top, parts, codes);
  EXPECT_EQ(std::vector<short>(codes, codes + n), (std::vector<short>{1, -1, 1, -1, 1}));
  EXPECT_EQ(wire->GetDomain(1)->GetNumberOfCells(), 5);
  // The arrays belong to the caller, while the cells they point to stay in the wire.
  delete[] parts;
  delete[] codes;

  VEXBody* square = Square(0);
  auto* face = static_cast<VEXFace*>(All(square, 2)[1]);
  // The cut at y = 4 runs past both sides and leaves two faces of four edges. Each keeps its own
  // edge along the cut, hence 8 edges and not 7.
  EXPECT_EQ(edits.DisconnectFace(face, Line({-5, 4, 0}, {15, 4, 0})), 2);
  EXPECT_EQ(All(square, 2).Size(), 2);
  EXPECT_EQ(All(square, 1).Size(), 8); // nothing shared along the cut
  for (const VEXCell* part : All(square, 2))
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(part)).IsValid());
  EXPECT_EQ(edits.DisconnectFace(static_cast<VEXFace*>(All(square, 2)[1]), Line({2, 1, 0}, {5, 1, 0})),
            1); // cuts nothing off
  EXPECT_EQ(All(square, 1).Size(), 8);
  VEXListPtrVEXGeometry lasts;
  journal.FindLasts(face, lasts);
  EXPECT_EQ(lasts.Size(), 2);
}

TEST_F(TopOperators, PositionsAgainstAFaceWithAHole) {
  VEXBody* plate =
      VEXBodyOf(&factory, BRepAlgoAPI_Cut(BRepPrimAPI_MakeBox(40, 40, 2).Shape(),
                                          BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(20, 20, -1), gp::DZ()), 5, 9).Shape())
                              .Shape());
  for (VEXCell* cell : All(plate, 2)) {
    auto* face = static_cast<VEXFace*>(cell);
    VEXMathPoint centre;
    face->GetCentre(centre);
    VEXSurLimits limits;
    face->GetLimits(limits);
    VEXSurParam corner;
    corner.SetParam(0.5, 0, limits); // along u a cylinder begins anew
    // The middle of the limits wouldn't do: on the top and the bottom it lies in the hole. The
    // estimate must find a point in the material.
    const VEXSurParam inside = VEXCXTools::EstimateCenterParamOnFace(face);
    EXPECT_EQ(Own(VEXCreatePositionPtFaceOperator(&factory, nullptr, inside, face))->GetLocation(), 0); // not run yet
    // The answer is -1 inside, 0 on a border and 1 outside. One step down in v from the lowest
    // border leaves the face.
    EXPECT_EQ(VEXTopologicalOperator::CalculatePosition(inside, face), -1);
    EXPECT_EQ(VEXTopologicalOperator::CalculatePosition(corner, face), 0);
    EXPECT_EQ(VEXTopologicalOperator::CalculatePosition(corner + VEXMathVector2D(0, -1), face), 1);
  }
}

TEST_F(TopOperators, TessellationKeepsSagAndStep) {
  VEXBody* plate = VEXBodyOf(&factory, bodies::Plate(2, 2));
  struct Store : VEXTessStore {
    // The points of each face. Edges and vertices refer to them by index, so GetFaces must come
    // before GetEdges and GetVertices.
    std::map<VEXFace*, std::vector<VEXMathPoint>> points;
    int edges = 0, vertices = 0;
    void AddFace(VEXFace* face, VEXTessPointIter& iterator) override {
      double xyz[3];
      while (iterator.Next(xyz))
        points[face].emplace_back(xyz);
    }
    // An edge comes with one list of indices for each face round it, since faces don't share
    // points. Its n points make n - 1 chords, and each must keep to the step of 3, with 0.001 for
    // rounding.
    void AddEdge(VEXEdge* edge, int faces, VEXFace** round, int n, const int** indices) override {
      ++edges;
      for (int f = 0; f < faces; ++f)
        for (int i = 0; i + 1 < n; ++i)
          EXPECT_LE(points[round[f]][indices[f][i]].DistanceTo(points[round[f]][indices[f][i + 1]]), 3.001);
    }
    // A vertex has one index for each face that meets it. Those points must all fall on the
    // vertex, or the meshes would gape at the corner.
    void AddVertex(VEXVertex* vertex, int n, VEXFace** faces, const int* indices) override {
      ++vertices;
      for (int i = 0; i < n; ++i)
        EXPECT_LE(points[faces[i]][indices[i]].DistanceTo(vertex->GetMathPoint()), 1e-5);
    }
  } store;
  VEXTessSettings settings(0.1, 3, 0.5);
  VEXTessellate tessellate(plate, &settings);
  tessellate.Run(store);
  tessellate.GetFaces(store);
  tessellate.GetEdges(store);
  tessellate.GetVertices(store);
  EXPECT_EQ(static_cast<int>(store.points.size()), All(plate, 2).Size());
  EXPECT_GE(store.edges, All(plate, 1).Size() - 2);
  EXPECT_EQ(store.vertices, All(plate, 0).Size());
}
