/*
 * Runs the break operator in its special modes: pieces that get surfaces and curves of their own,
 * wires split evenly, trimming in one go with places to keep, and bodies taken apart into arcs and
 * patches. A mode is set on the operator before Break, and then pieces, reports, diagnostics and
 * deviation are read. Many tests check a balance: the sizes of the pieces, with those that only
 * the report holds, add up to the body that was given. Object counts are compared as well, since
 * pieces can belong to the caller or to a report.
 */
#include <numeric>

#include "GlobalBreak.h"
#include "VEXKernelBridge.h"
#include "VEXTopSurToNurbsSurOperator.h"

#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_ListOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Circ.hxx>
#include <gp_Cylinder.hxx>
#include <gp_Pln.hxx>

TEST_F(GlobalBreak, PiecesGetGeometryOfTheirOwn) {
  VEXBody *two = Joined(List({Square(0), Square(10)})), *along = Line({0, 3, 0}, {20, 3, 0});
  // The middle cut lies on the joint at x = 10, so no piece extends over both squares and each can
  // get one surface.
  VEXBody *first = Line({4, 0, 0}, {4, 10, 0}), *middle = Line({10, 0, 0}, {10, 10, 0});
  const int before = factory.GetNumberOfObjects();
  oper->SetRelimitationMode(1);
  EXPECT_EQ(Break({two}, {first, middle}), 1);
  EXPECT_EQ(oper->GetDiagnostic(), 8);
  // Starts far from any fitting value, so a call that doesn't set it makes the check fail.
  double deviation = 9;
  VEXMathPoint at;
  oper->GetMaxDeviation(deviation, at);
  EXPECT_NEAR(deviation, 0, 0.001); // not the width of a sheet
  // The cut along y = 3 crosses the joint, so both pieces lie on two surfaces. Diagnostic 5 marks
  // that none could be given.
  EXPECT_EQ(Break({two}, {along}), 1);
  EXPECT_EQ(Result(1), Sizes()); // one surface can't replace two
  EXPECT_EQ(oper->GetDiagnostic(), 5);
  oper.reset();
  EXPECT_EQ(factory.GetNumberOfObjects(), before); // the pieces went with the report
}

/// Seen from above, the cut runs faster and faster where the face turns upright.
TEST_F(GlobalBreak, PiecesOfAQuarterTubeGetGeometryOfTheirOwn) {
  VEXMathGridOfPoints net(3, 2);
  std::vector<double> weights;
  // With a weight of sqrt(0.5) on the middle one, these three poles make an exact quarter circle
  // of radius 10. Over a length of 30 the area is 5 * pi * 30 = 150 * pi.
  const VEXMathPoint2D corners[] = {{10, 0}, {10, 10}, {0, 10}};
  for (int j = 0; j < 2; ++j)
    for (int i = 0; i < 3; ++i) {
      net(i, j) = {corners[i].x, 30.0 * j, corners[i].y};
      weights.push_back(i == 1 ? std::sqrt(0.5) : 1);
    }
  VEXFace* face = nullptr;
  VEXBody* tube = CreateFaceFromSurface(
      &factory, factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(1), 1, net, weights.data()), face);
  const VEXMathDirection down(0, 0, -1);
  oper->SetDirectionMode(1);
  oper->SetDirection(&down);
  oper->SetRelimitationMode(1);
  Break({tube}, {Line({-1, 5, 30}, {11, 20, 30})});
  VEXListPtrVEXBody pieces;
  oper->GetResult(1, pieces);
  ASSERT_EQ(pieces.Size(), 2);
  EXPECT_NEAR(SizeOf(pieces[1]) + SizeOf(pieces[2]), 150 * VEXPI, 0.01);
  for (const VEXBody* piece : pieces)
    EXPECT_TRUE(IsABasicCell(All(piece, 2)[1]));
  double deviation = 9;
  VEXMathPoint at;
  oper->GetMaxDeviation(deviation, at);
  EXPECT_LT(deviation, 0.001);
}

/// Across the joints of its arcs no slanting cut can be followed exactly: what strays there grows with the tube.
TEST_F(GlobalBreak, PiecesOfATubeGetGeometryOfTheirOwnHoweverLargeItIs) {
  oper->SetRelimitationMode(1);
  for (const double radius : {10.0, 2000.0}) {
    const auto sheet = [&](const VEXKnotVector& around, const VEXMathGridOfPoints& net, const double* weights) {
      return factory.CreateNurbsSurface(around, VEXKnotVector(1), weights != nullptr, net, weights);
    };
    VEXMathGridOfPoints half(5, 2), plane(2, 2);
    std::vector<double> weights;
    // In units of the radius: two quarter circles that meet at (0, 1), where the knot 0.5 is
    // double.
    const VEXMathPoint2D corners[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}};
    for (int j = 0; j < 2; ++j)
      for (int i = 0; i < 5; ++i) {
        half(i, j) = {radius * corners[i].x, 3 * radius * j, radius * corners[i].y};
        weights.push_back(i % 2 ? std::sqrt(0.5) : 1);
      }
    // i / 2 picks the end and i % 2 the height. The plane stands upright and slants from y = 0.5
    // to 2.5 radii while x goes from -2 to 2, so it crosses the tube at y between 1 and 2 radii,
    // well inside its length of 3.
    for (int i = 0; i < 4; ++i)
      plane(i / 2, i % 2) = {radius * (i / 2 ? 2 : -2), radius * (i / 2 ? 2.5 : 0.5), radius * (i % 2 ? 2 : -1)};
    VEXNurbsSurface* tube = sheet(VEXKnotVector(2, {0, 0.5, 1}, {3, 2, 3}), half, weights.data());
    // Limits of 0.1 to 0.9 keep the borders of the face inside its surface.
    VEXBody* face = Run(VEXCreateTopSkin(&factory, &data, tube,
                                         VEXSurLimits(tube->CreateParam(0.1, 0.1), tube->CreateParam(0.9, 0.9))));
    VEXFace* cutting = nullptr;
    Break({face}, {CreateFaceFromSurface(&factory, sheet(VEXKnotVector(1), plane, nullptr), cutting)});
    VEXListPtrVEXBody pieces;
    oper->GetResult(1, pieces);
    ASSERT_EQ(pieces.Size(), 2) << radius;
    // Compared as a ratio, so that one tolerance suits both radii, whose areas differ by a factor
    // of 40000.
    EXPECT_NEAR((SizeOf(pieces[1]) + SizeOf(pieces[2])) / SizeOf(face), 1, 1e-5) << radius;
    for (const VEXBody* piece : pieces)
      EXPECT_TRUE(IsABasicCell(All(piece, 2)[1])) << radius;
  }
}

/// What can't have geometry of its own is in the report, and nothing is in both.
TEST_F(GlobalBreak, PiecesWithNewGeometryAndThoseInTheReportAreTheWhole) {
  VEXMathGridOfPoints net(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      net(i, j) = {30.0 * i, 30.0 * j, i == j && i % 3 ? 60.0 : 0.0};
  VEXSurface* humped = factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, net, nullptr);
  const auto circle = [](double x, double radius) {
    return BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(gp_Pnt(x, 0, 0), gp::DZ()), radius))).Wire();
  };
  const auto punched = [&](const TopoDS_Wire& outline) {
    // A plane through the origin with z as its normal. The inner circle is reversed because a hole
    // has to run against the outline.
    BRepBuilderAPI_MakeFace face(gp_Pln(), outline);
    face.Add(TopoDS::Wire(circle(10, 3).Reversed()));
    return VEXBodyOf(&factory, face.Face());
  };
  BRepBuilderAPI_MakePolygon plate; // with a fifth corner on the left
  for (const auto& [x, y] : {std::pair(-20, -10), {20, -10}, {20, 10}, {-20, 10}, {-20, 0}})
    plate.Add(gp_Pnt(x, y, 0));
  plate.Close();
  VEXBody* arc = VEXBodyOf(&factory, circle(0, 20));
  // The wall at x = 0 halves the disc of radius 20 into 628.319 each, and the hole of radius 3
  // takes 28.274 from the right one, which leaves 600.044. Neither half gets geometry of its own.
  // The left half of the plate does in spite of its fifth corner, while the right one, 400 -
  // 28.274 = 371.726, is only in the report.
  const struct {
    const char* name;
    VEXBody* body;
    double x; // of the plane that cuts
    std::size_t made;
    Sizes reported;
  } cases[] = {{"a slanted line on a sheet", LineOn(humped, {0.1, 0.1}, {0.9, 0.8}), 45, 2, {}},
               {"a line of constant parameter", LineOn(humped, {0.1, 0.4}, {0.9, 0.4}), 45, 2, {}},
               {"a line in space", Line({0, 0, 0}, {10, 0, 0}), 4, 2, {}},
               {"a circle in space", arc, 0, 1, {62.832}},
               {"a disc with a hole", punched(circle(0, 20)), 0, 0, {600.044, 628.319}},
               {"a plate with a hole", punched(plate.Wire()), 0, 1, {371.726}}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const gp_Pln wall(gp_Pnt(c.x, 0, 0), gp::DX());
    oper->SetRelimitationMode(1);
    Break({c.body}, {VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(wall, -200, 200, -200, 200).Face())});
    const Sizes made = Result(1), reported = NotRelimited();
    EXPECT_EQ(made.size(), c.made);
    EXPECT_EQ(reported, c.reported);
    // Made and reported pieces together must have the size of the body; a piece that was lost or
    // in both lists would show here.
    EXPECT_NEAR(std::accumulate(made.begin(), made.end(), std::accumulate(reported.begin(), reported.end(), 0.0)),
                SizeOf(c.body), 0.01);
  }
}

/// The part of a tube below a cut has four borders, but two of them are one rim. On a spline it gets no geometry of its
/// own.
TEST_F(GlobalBreak, AFaceOfFourBordersWithoutNewGeometryIsInTheReport) {
  TopTools_ListOfShape tube, corner;
  tube.Append(BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), 0, VEX2PI, 0, 30).Face());
  // The point lies on the bottom rim opposite the seam, which is at x = 10. Splitting by it turns
  // the rim into two edges without changing the area.
  corner.Append(BRepBuilderAPI_MakeVertex(gp_Pnt(-10, 0, 0)).Vertex());
  BRepAlgoAPI_Splitter splitter;
  splitter.SetArguments(tube);
  splitter.SetTools(corner);
  splitter.Build();
  const gp_Pln level(gp_Pnt(0, 0, 10), gp::DZ());
  oper->SetRelimitationMode(1);
  VEXBody* whole = VEXBodyOf(&factory, TopExp_Explorer(splitter.Shape(), TopAbs_FACE).Current());
  // The cylinder is converted first, because the case is about a spline surface. The cut at height
  // 10 then leaves the split rim in the lower part.
  Break({Run(VEXCreateTopSurToNurbsSurOperator(&factory, &data, whole, VEXListPtrVEXCell()))},
        {VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(level, -50, 50, -50, 50).Face())});
  const Sizes made = Result(1), reported = NotRelimited();
  // The whole tube measures 2 * pi * 10 * 30 = 600 * pi, however it is divided between pieces and
  // report.
  EXPECT_NEAR(std::accumulate(made.begin(), made.end(), std::accumulate(reported.begin(), reported.end(), 0.0)),
              600 * VEXPI, 0.1);
}

TEST_F(GlobalBreak, WiresAreSplitEvenly) {
  VEXBody *wire = Line({0, 0, 0}, {30, 0, 0}),
          *bent = Joined(List({Line({0, 0, 0}, {5, 0, 0}), Line({5, 0, 0}, {5, 5, 0})}));
  const int before = factory.GetNumberOfObjects();
  oper->SetWireSplitMode(1);
  oper->SetNbWirePieces(3);
  // No cutting body is needed here: the 30 are divided into three pieces of 10, with their middles
  // at 5, 15 and 25. The wire of two edges gets no pieces.
  EXPECT_EQ(Break({wire, bent}, {}), 1);
  VEXListPtrVEXBody pieces;
  oper->GetResult(1, pieces);
  ASSERT_EQ(pieces.Size(), 3);
  for (int i = 1; i <= 3; ++i) {
    VEXMathPoint middle;
    All(pieces[i], 1)[1]->GetCentre(middle);
    EXPECT_NEAR(middle.DistanceTo({10.0 * i - 5, 0, 0}), 0, 1e-6);
    factory.Remove(pieces[i], 1);
  }
  EXPECT_EQ(Result(2), Sizes());
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(GlobalBreak, SurfacesAreTrimmedInOneGo) {
  // The variable holds for the whole process, so it is taken back at the end for the tests that
  // follow.
  setenv("VEXKyBreakFeature", "1", 1);
  VEXBody* wire = Line({-1, 3, 0}, {31, 3, 0});
  // Shell 3 is the square at x = 20, since the null body counts as the second. The point (25, 1)
  // lies below the cut at y = 3, in the part of 10 * 3 = 30.
  auto* kept = new VEXPieceToKeep(3, {25, 1, 0});
  VEXListPtrVEXPieceToKeep toKeep;
  toKeep.Append(kept);
  oper->SetPiecesToKeep(toKeep);
  EXPECT_EQ(Break({Square(0), nullptr, Square(20)}, {wire}), 1);
  EXPECT_EQ(Result(1), Sizes{30}); // all that is kept
  // Now results are kept apart by body, so the third one hands out both of its pieces, with a
  // place for each.
  oper->SetPiecesPerBodyMode(1);
  EXPECT_EQ(oper->Run(), 1);
  EXPECT_EQ(Result(2), Sizes());
  VEXListPtrVEXBody pieces;
  VEXListPtrVEXPieceToKeep places;
  oper->GetResultAndPieces(3, pieces, places);
  EXPECT_EQ(pieces.Size(), 2);
  ASSERT_EQ(places.Size(), 2);
  EXPECT_EQ(places[1]->GetShellIndex(), 3);
  // The operator gets back places that it handed out itself. They must survive this and the
  // clearing of the bodies, which the index read afterwards shows.
  oper->SetPiecesToKeep(places); // its own ones
  oper->SetElementsToBreak({});
  EXPECT_EQ(places[2]->GetShellIndex(), 3);
  unsetenv("VEXKyBreakFeature");
}

TEST_F(GlobalBreak, ASurfaceWithoutACutMayBeTheOneToKeep) {
  setenv("VEXKyBreakFeature", "1", 1);
  oper->SetGlobalCuttingMode(1);
  const auto keep = [&](int shell) {
    VEXListPtrVEXPieceToKeep toKeep;
    toKeep.Append(new VEXPieceToKeep(shell, {25, 1, 0}));
    oper->SetPiecesToKeep(toKeep);
    // The cut ends at x = 11 and so touches only the first square. The point to keep lies on the
    // second, which comes back whole with its 100.
    return Break({Square(0), Square(20)}, {Line({-1, 3, 0}, {11, 3, 0})});
  };
  EXPECT_EQ(keep(2), 1);
  EXPECT_EQ(Result(1), Sizes{100});
  // There are only two surfaces, so a place on the fifth keeps nothing and the run returns 0.
  EXPECT_EQ(keep(5), 0); // on no surface
  EXPECT_EQ(Result(1), Sizes());
  unsetenv("VEXKyBreakFeature");
}

TEST_F(GlobalBreak, BodiesComeApartIntoTheirArcsAndPatches) {
  VEXMathGridOfPoints net(7, 4);
  VEXMathSetOfPoints poles(6);
  for (int i = 0; i < 7; ++i)
    for (int j = 0; j < 4; ++j)
      net(i, j) = {10.0 * i, 10.0 * j, 3.0 * (i % 2)};
  for (int i = 0; i < 6; ++i)
    poles.SetPoint(i, {10.0 * i, 5.0 * (i % 2), 0});
  VEXFace* face = nullptr;
  VEXEdge* edge = nullptr;
  // Degree 3 with four spans takes 4 + 3 = 7 poles, which gives four patches along u and one along
  // v. The curve has three spans and 6 poles, thus three arcs.
  VEXBody* sheet = CreateFaceFromSurface(
      &factory, factory.CreateNurbsSurface(VEXKnotVector(3, 0, 4), VEXKnotVector(3), 0, net, nullptr), face);
  VEXBody* wire =
      CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve(VEXKnotVector(3, 0, 3), 0, poles, nullptr), edge);
  const int before = factory.GetNumberOfObjects();
  oper->SetExplodeMode(1);
  oper->SetWireSplitMode(1); // has no say
  EXPECT_EQ(Break({sheet, nullptr, wire}, {}), 1);
  // The null body keeps number 2, so the arcs of the wire are found under 3.
  const Sizes patches = Result(1), arcs = Result(3);
  EXPECT_EQ(patches.size(), 4u);
  EXPECT_NEAR(std::accumulate(patches.begin(), patches.end(), 0.0), SizeOf(sheet), 0.01);
  EXPECT_EQ(Result(2), Sizes());
  EXPECT_EQ(arcs.size(), 3u);
  EXPECT_NEAR(std::accumulate(arcs.begin(), arcs.end(), 0.0), SizeOf(wire), 0.01);
  RemoveResults();
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  EXPECT_EQ(Break({nullptr}, {}), 0);
}

TEST_F(GlobalBreak, PiecesTrimmedInOneGoGetGeometryOfTheirOwn) {
  setenv("VEXKyBreakFeature", "1", 1);
  VEXBody *bent = Joined(List({Square(0), Square(10)})), *flat = Square(30), *wire = Line({-1, 3, 0}, {41, 3, 0});
  const int before = factory.GetNumberOfObjects();
  oper->SetPiecesPerBodyMode(1);
  oper->SetRelimitationMode(1);
  // The flat square lies on one surface and falls into 30 and 70. The bent body is cut across its
  // joint at x = 10.
  EXPECT_EQ(Break({flat, bent}, {wire}), 1);
  EXPECT_EQ(Result(1), (Sizes{30, 70}));
  VEXListPtrVEXBody pieces;
  VEXListPtrVEXPieceToKeep places;
  oper->GetResultAndPieces(1, pieces, places);
  EXPECT_EQ(places.Size(), 2);
  for (const VEXBody* piece : pieces)
    EXPECT_TRUE(IsABasicCell(All(piece, 2)[1]));
  // The lists still hold the pieces of the first body; the call has to empty them, places
  // included.
  oper->GetResultAndPieces(2, pieces, places);
  EXPECT_EQ(pieces.Size(), 0); // one surface can't replace two
  EXPECT_EQ(places.Size(), 0);
  EXPECT_EQ(oper->GetDiagnostic(), 5);
  // The caller's pieces go first, then the operator with what its report still holds; only after
  // both can the count be right.
  RemoveResults();
  oper.reset();
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  unsetenv("VEXKyBreakFeature");
}

TEST_F(GlobalBreak, AMissingBodyLeavesTheOthersTheirPieces) {
  setenv("VEXKyBreakFeature", "1", 1);
  // The wire keeps number 2 behind the null body and is cut at x = 4.
  EXPECT_EQ(Break({nullptr, Line({0, 0, 0}, {10, 0, 0})}, {Line({4, -5, 0}, {4, 5, 0})}), 1);
  EXPECT_EQ(Result(2), (Sizes{4, 6}));
  // The line at y = 30 passes the square by, and a run without a cut returns 0.
  EXPECT_EQ(Break({Square(0)}, {Line({0, 30, 0}, {10, 30, 0})}), 0);
  unsetenv("VEXKyBreakFeature");
}
