/*
 * Checks that VEXKySegmentationOper and VEXKyOffsetOper produce spline bodies that stay close
 * enough to their source. The fixture makes arcs, lines and faces, and compares a result with its
 * source through the modelling kernel, by distance and by length or area, so that the operators
 * are not judged by their own figures. The segmentation operator has several constructors, chosen
 * by argument types: a number of segments, a tolerance, a list of bodies, or cells inside a body.
 * Some tests call Run first and others go straight to GetResult. Where the bounds cannot be met,
 * the expected result is null.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <GeomAPI_ProjectPointOnSurf.hxx>
#include <GeomConvert.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>

#include "VEXKyOffsetOper.h"
#include "VEXKySegmentationOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXMathGridOfPoints.h"
#include "VEXTopCreation.h"
#include "host/modeler/geometry/RoundLid.h"

namespace {

// The deviation allowed in most tests, in the units of the model.
constexpr double tolerance = 0.01;

class Segmentation : public Model {
protected:
  /// How far points of a body stray from another one, found by the kernel.
  static double StrayFrom(const VEXBody* reference, const VEXBody* body) {
    const TopoDS_Shape shape = VEXShape(reference);
    double most = 0;
    const auto measure = [&](const VEXMathPoint& point) {
      BRepExtrema_DistShapeShape distance(BRepBuilderAPI_MakeVertex(ToKernel(point)).Vertex(), shape);
      most = std::max(most, distance.Value());
    };
    // An edge is measured at 61 points and a face on a grid of 13 by 13, ends and borders
    // included.
    constexpr int n = 12;
    if (body->GetDimension() == 1) {
      for (const VEXEdge* edge : All<VEXEdge>(body)) {
        VEXCrvParam start, end, at;
        edge->GetParams(start, end);
        for (int i = 0; i <= 5 * n; ++i) {
          at.SetParam(i / (5.0 * n), start, end);
          measure(edge->GetCurve()->EvalPoint(at));
        }
      }
      return most;
    }
    for (const VEXFace* face : All<VEXFace>(body)) {
      VEXSurLimits limits;
      face->GetLimits(limits);
      for (int i = 0; i <= n; ++i)
        for (int j = 0; j <= n; ++j) {
          VEXSurParam at;
          at.SetParam(i / double(n), j / double(n), limits);
          // The limits of a face enclose it in parameters only, so grid points may fall into a
          // hole or beyond a trimmed border. Those with a position above 0 are left out, since
          // they do not belong to the body.
          if (VEXTopologicalOperator::CalculatePosition(at, const_cast<VEXFace*>(face)) <= 0)
            measure(face->GetSurface()->EvalPoint(at));
        }
    }
    return most;
  }
  // The length of a wire or the area of faces, both of which the kernel returns as the mass.
  static double SizeOf(const VEXBody* body) {
    GProp_GProps size;
    if (body->GetDimension() == 1)
      BRepGProp::LinearProperties(VEXShape(body), size);
    else
      BRepGProp::SurfaceProperties(VEXShape(body), size, 1e-7);
    return size.Mass();
  }
  void ExpectSame(const VEXBody* source, const VEXBody* result, double within) {
    // A null result ends this helper but not the test that called it.
    ASSERT_TRUE(result);
    EXPECT_LE(StrayFrom(source, result), within + 1e-7);
    // One percent is enough to notice a missing piece or one that is covered twice.
    EXPECT_NEAR(SizeOf(result), SizeOf(source), 0.01 * SizeOf(source));
  }
  VEXBody* Arc(double radius, double to) { return BodyOf(BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(), radius), 0, to)); }
  VEXBody* Line() { return BodyOf(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(30, 0, 0))); }
  VEXBody* Plane() { return BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(), 0, 10, 0, 5).Face()); }
  /// A face of a cylinder with a hole in it.
  VEXBody* Pierced() {
    // The wedge has radius 20, height 30 and an angle of 1.5. The drill of radius 4 leaves its
    // axis at half height in the direction of 45 degrees, close to the middle of the outer face,
    // so the hole stays clear of the borders.
    const TopoDS_Shape pipe =
        BRepAlgoAPI_Cut(BRepPrimAPI_MakeCylinder(20, 30, 1.5).Shape(),
                        BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(0, 0, 15), gp_Dir(1, 1, 0)), 4, 40).Shape());
    for (TopExp_Explorer face(pipe, TopAbs_FACE); face.More(); face.Next())
      if (BRep_Tool::Surface(TopoDS::Face(face.Current()))->IsKind(STANDARD_TYPE(Geom_CylindricalSurface)) &&
          TopExp_Explorer(face.Current(), TopAbs_WIRE).More()) {
        // The wall of the drilled hole is a cylindrical face too. The outer face has about 20 *
        // 1.5 * 30 - 50 = 850, the wall about 430, so the limit of 500 tells them apart.
        GProp_GProps area;
        BRepGProp::SurfaceProperties(face.Current(), area);
        if (area.Mass() > 500)
          return BodyOf(face.Current());
      }
    return nullptr;
  }
  VEXBody* Wavy(int arcs) {
    // Degree 3 gives 3 + arcs poles in each direction, 6 by 6 for three arcs. The sine makes z = 0
    // in the first row, and the test of isolated results relies on that for the first pole.
    const VEXKnotVector u(3, 0, arcs), v(3, 0, arcs);
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {10.0 * i, 10.0 * j, 2 * std::sin(i * 0.7) * std::cos(j * 0.6)};
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(&factory, factory.CreateNurbsSurface(u, v, 0, grid, nullptr), face);
  }
};

} // namespace

TEST_F(Segmentation, EdgesAreCutIntoPolynomialSegments) {
  for (VEXBody* wire : {Arc(20, 4), Line()}) {
    // An integer as third argument is the number of segments; a tolerance in its place, as below,
    // selects another constructor.
    VEXKySegmentationOper byNumber(&factory, wire, 6, 0, 0, tolerance);
    // For a wire the number of segments is known only after the run. A wire has one direction, and
    // afterwards U and V both report its number.
    EXPECT_EQ(byNumber.GetNbSegmentsU(), 0);
    byNumber.Run();
    EXPECT_EQ(byNumber.GetNbSegmentsU(), 6);
    EXPECT_EQ(byNumber.GetNbSegmentsV(), 6);
    VEXBody* result = byNumber.GetResult();
    ExpectSame(wire, result, 0.001);
    EXPECT_TRUE(IsANupbsBody(result, 1));

    VEXKySegmentationOper byTolerance(&factory, wire, tolerance, 1, 0, 0, 0);
    byTolerance.Run();
    ExpectSame(wire, byTolerance.GetResult(), tolerance);
    // The one difference from the operator above is the 2 in place of the 1, and with it no result
    // is made.
    VEXKySegmentationOper notAsked(&factory, wire, tolerance, 2, 0, 0, 0);
    notAsked.Run();
    EXPECT_FALSE(notAsked.GetResult());
  }
}

TEST_F(Segmentation, ABorderKeepsItsSurface) {
  VEXBody* box = BodyOf(BRepPrimAPI_MakeBox(10, 20, 30).Shell());
  VEXEdge* border = All<VEXEdge>(box)[0];
  VEXBody* wire = factory.CreateBody();
  VEXDomain* domain = wire->CreateDomain(1);
  // The domain takes the edge of the box itself and not a copy, so the edge keeps its curve on the
  // faces of the box.
  domain->AddCell(border);
  wire->AddDomain(domain);
  VEXKySegmentationOper segmentation(&factory, wire, tolerance, 1, 0, 0, 0);
  segmentation.Run();
  VEXBody* result = segmentation.GetResult();
  ExpectSame(wire, result, tolerance);
  // The segment must still be a curve on a surface, and on the same surface object as the first
  // curve of the border.
  const auto* made = dynamic_cast<VEXPNurbs*>(GetFirstCurve(All<VEXEdge>(result)[0]));
  ASSERT_TRUE(made);
  EXPECT_EQ(made->GetSurface(), static_cast<VEXPCurve*>(GetFirstCurve(border))->GetSurface());
}

TEST_F(Segmentation, SeveralBodiesKeepTheirOrder) {
  VEXListPtrVEXBody bodies;
  for (VEXBody* body : {Arc(20, 3), Plane(), Line()})
    bodies.Append(body);
  // The list counts from 1 but results count from 0. The plane is passed over and takes no number,
  // so the arc is result 0 and the line, third in the list, is result 1.
  VEXKySegmentationOper segmented(&factory, bodies, 4, 1);
  segmented.Run();
  EXPECT_EQ(segmented.GetNbSegments(1), 4);
  ExpectSame(bodies[1], segmented.GetResult(0), 0.001 * 2);
  ExpectSame(bodies[3], segmented.GetResult(1), 0.001);
  // An index past the last result gives 0 segments and a null body.
  EXPECT_EQ(segmented.GetNbSegments(2), 0);
  EXPECT_FALSE(segmented.GetResult(2));

  VEXKySegmentationOper converted(&factory, bodies, tolerance, 0, 1, 14, 1);
  converted.Run();
  EXPECT_EQ(converted.GetNbSegments(0), 1);
  ExpectSame(bodies[1], converted.GetResult(0), tolerance);
  // The deviation the operator reports must agree with the one measured here. It cannot be 0,
  // because no polynomial curve follows a circle exactly.
  EXPECT_NEAR(converted.GetDeviation(), StrayFrom(bodies[1], converted.GetResult(0)), 0.0011);
  EXPECT_GT(converted.GetDeviation(), 0);
  // Isolation is switched on after the run and still takes effect: two calls for the same result
  // then give bodies with different curves.
  converted.SetIsolateMode(1);
  VEXBody *first = converted.GetResult(0), *second = converted.GetResult(0);
  ExpectSame(bodies[1], first, tolerance);
  EXPECT_NE(GetFirstCurve(All<VEXEdge>(first)[0]), GetFirstCurve(All<VEXEdge>(second)[0]));
  // The arc spans 3 radians at radius 20, so its chord misses it by 20 * (1 - cos 1.5), about
  // 18.6, far beyond the tolerance.
  VEXKySegmentationOper impossible(&factory, bodies, tolerance, 0, 1, 1, 1); // an arc as one straight line
  impossible.Run();
  EXPECT_FALSE(impossible.GetResult());
}

TEST_F(Segmentation, AnEdgeOfAWireLeavesTheRestOfItsCurve) {
  const gp_Circ circle(gp_Ax2(), 20);
  VEXListPtrVEXBody wires;
  wires.Append(BodyOf(
      BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(circle, 0, 1), BRepBuilderAPI_MakeEdge(circle, 1, 3)).Wire()));
  VEXKySegmentationOper converted(&factory, wires, tolerance, 0, 0, 14, 1);
  // Both edges lie on the same circle. Result 0 must cover only the first, an angle of 1 and so a
  // length of 20, and not the whole wire of length 60.
  ExpectSame(Arc(20, 1), converted.GetResult(0), tolerance);
}

TEST_F(Segmentation, BordersOfAFaceComeInSpaceWhenAsked) {
  VEXListPtrVEXBody wires;
  wires.Append(factory.CreateBody());
  VEXDomain* domain = wires[1]->CreateDomain(1);
  for (VEXEdge* border : All<VEXEdge>(Plane()))
    domain->AddCell(border);
  wires[1]->AddDomain(domain);
  VEXKySegmentationOper converted(&factory, wires, tolerance, 0, 0, 14, 1);
  ASSERT_TRUE(converted.GetResult(0));
  // The borders lie on a plane, yet the result has to be a free curve in space, unlike the one in
  // ABorderKeepsItsSurface.
  EXPECT_TRUE(dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(All<VEXEdge>(converted.GetResult(0))[0])));
}

TEST_F(Segmentation, AFaceBecomesOnePatchOrNothing) {
  VEXBody* wavy = Wavy(3);
  VEXKySegmentationOper one(&factory, wavy, 1, 12, 12, tolerance);
  // For a face the number asked for is reported even before the run, whereas a wire reports 0
  // until then.
  EXPECT_EQ(one.GetNbSegmentsU(), 1);
  one.Run();
  VEXBody* patch = one.GetResult();
  ExpectSame(wavy, patch, tolerance);
  const VEXSurface* surface = GetSurfaceFromBody(patch);
  // The source has 3 by 3 patches. Merging them into one is possible only because the degree may
  // rise, here up to 12.
  EXPECT_EQ(surface->GetNumberOfPatchesU() * surface->GetNumberOfPatchesV(), 1);
  EXPECT_LE(surface->GetKnotVectorU()->GetDegree(), 12);

  VEXKySegmentationOper tooLow(&factory, wavy, 1, 2, 2, 0.001);
  tooLow.Run();
  EXPECT_FALSE(tooLow.GetResult());
  VEXKySegmentationOper three(&factory, wavy, 3, 0, 0, tolerance);
  three.Run();
  // This constructor divides wires into several segments, but a face asked for three gives
  // nothing.
  EXPECT_FALSE(three.GetResult());
}

TEST_F(Segmentation, FacesAreConvertedAtOnceWithinTheTolerance) {
  int number = 0;
  VEXBody* pipe = BodyOf(BRepBuilderAPI_MakeFace(gp_Cylinder(gp_Ax3(), 20), 0, 1.5, 0, 30).Face());
  for (VEXBody* body : {Wavy(4), Plane(), BodyOf(BRepPrimAPI_MakeSphere(7).Shell()), pipe})
    for (const bool one : {false, true}) {
      // The trace number is twice the position of the body plus one for a single patch: 5 is the
      // sphere as one patch.
      SCOPED_TRACE(number++);
      VEXKySegmentationOper segmentation(&factory, body, tolerance, 0, one, 14, 20);
      VEXBody* result = segmentation.GetResult();
      ExpectSame(body, result, tolerance);
      if (one) {
        // Only a conversion to one patch fixes the number of segments; otherwise the operator may
        // use as many as it needs.
        EXPECT_EQ(segmentation.GetNbSegmentsU() * segmentation.GetNbSegmentsV(), 1);
      }
    }
}

TEST_F(Segmentation, NothingButTheResultStaysInTheFactory) {
  for (VEXBody* body : {Wavy(3), Plane()})
    for (const bool one : {false, true}) {
      const int before = factory.GetNumberOfObjects();
      {
        // The inner block ends the life of the operator before the objects are counted, so
        // whatever its destructor removes is already gone.
        VEXKySegmentationOper segmentation(&factory, body, tolerance, 0, one, 12, 12);
        segmentation.Run();
        VEXBody* result = segmentation.GetResult(0);
        ASSERT_TRUE(result);
        // The result belongs to the caller and has to be removed here, or it would be counted as
        // left behind.
        factory.Remove(result, 1);
      }
      EXPECT_EQ(factory.GetNumberOfObjects(), before) << one;
    }
}

TEST_F(Segmentation, WithoutAFactoryThereIsNoResult) {
  VEXEdge* edge = nullptr;
  const VEXMathPoint ends[] = {{0, 0, 0}, {10, 0, 0}};
  VEXCurve* spline = factory.CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, ends), nullptr);
  // The spline and the single patch are polynomial already. They show that a body needing no
  // conversion is not handed back either.
  for (VEXBody* body : {Arc(20, 1), CreateEdgeFromCurve(&factory, spline, edge), Plane(), Wavy(1)}) {
    VEXKySegmentationOper byNumber(nullptr, body, 1, 5, 5, tolerance);
    VEXKySegmentationOper byTolerance(nullptr, body, tolerance, 1, 1, 5, 5);
    VEXListPtrVEXBody bodies;
    bodies.Append(body);
    VEXKySegmentationOper several(nullptr, bodies, 3, 1);
    for (VEXKySegmentationOper* segmentation : {&byNumber, &byTolerance, &several}) {
      segmentation->Run();
      EXPECT_FALSE(segmentation->GetResult());
    }
  }
}

TEST_F(Segmentation, CellsAreConvertedInsideTheirBody) {
  VEXHDKJournalList journal;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal);
  int number = 0;
  for (VEXBody* body : {Pierced(), BodyOf(BRepPrimAPI_MakeBox(10, 20, 30).Shell()), Arc(20, 5), Line()}) {
    SCOPED_TRACE(number++);
    ASSERT_TRUE(body);
    VEXKySegmentationOper segmentation(&factory, body, nullptr, 1, 6, 6, tolerance, 0, 0, 1, &data);
    segmentation.SetIsolateMode(1);
    segmentation.Run();
    VEXBody* result = segmentation.GetResult();
    // The sizes compared here also show that the hole of the pierced face is still there.
    ExpectSame(body, result, tolerance);
    EXPECT_TRUE(IsANupbsBody(result, 1));
    EXPECT_TRUE(IsABodyIsolated(result));
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(result)).IsValid());
    // Cells are converted one for one: none may be split, merged or lost.
    EXPECT_EQ(All<VEXCell>(result).size(), All<VEXCell>(body).size());
    for (VEXCell* cell : All<VEXCell>(body)) {
      VEXListPtrVEXGeometry lasts;
      journal.FindLasts(cell, lasts);
      // The journal must lead from each source cell to exactly one descendant, and that one has to
      // be in the result. Naming cells across the operation depends on this.
      ASSERT_EQ(lasts.Size(), 1);
      EXPECT_TRUE(static_cast<VEXCell*>(lasts[1])->BelongsTo(result));
    }
    int report = -1;
    VEXKySegmentationOper exact(&factory, body, nullptr, report, nullptr);
    ExpectSame(body, exact.GetResult(), 0.001);
    // The counter has already moved on, so 1 stands for the first body, the pierced cylinder. It
    // still gets a result close enough to pass the check above; only the report differs.
    EXPECT_EQ(report, number == 1 ? 0 : 1) << "a cylinder has no exact form of the same pace";
  }
}

TEST_F(Segmentation, AnIsolatedResultMovesAlone) {
  // Works for both kinds of body in this test: a face is asked for its spline surface, and a wire
  // falls back to the curve of its first edge.
  const auto poleOf = [](VEXBody* body) { // the first, of what carries the body
    VEXMathPoint pole;
    if (const auto* surface = dynamic_cast<VEXNurbsSurface*>(GetSurfaceFromBody(body)))
      surface->GetOneControlPoint(1, 1, pole);
    else
      dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(All<VEXEdge>(body)[0]))->GetOneControlPoint(1, pole);
    return pole;
  };
  const auto raise = [](VEXBody* body) {
    if (auto* surface = dynamic_cast<VEXNurbsSurface*>(GetSurfaceFromBody(body)))
      surface->SetOneControlPoint(1, 1, {0, 0, 50});
    else
      dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(All<VEXEdge>(body)[0]))->SetOneControlPoint(1, {0, 0, 50});
  };
  VEXEdge* edge = nullptr;
  const VEXMathPoint ends[] = {{0, 0, 0}, {10, 0, 0}};
  VEXBody* spline = CreateEdgeFromCurve(
      &factory, factory.CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, ends), nullptr), edge);
  for (VEXBody* body : {Wavy(2), spline}) {
    // Here the operator could return the source as it stands. Isolation has to copy it all the
    // same, or raising a pole would move the source.
    VEXKySegmentationOper converted(&factory, body, nullptr, 1, 0, 0, 0.001, 0, 0, 0,
                                    nullptr); // already as it should be
    VEXKySegmentationOper cut(&factory, body, 0.001, 1, 0, 0, 0);
    for (VEXKySegmentationOper* segmentation : {&converted, &cut}) {
      segmentation->SetIsolateMode(1);
      segmentation->Run();
    }
    // The second operator is asked twice, because two results of one operator must not share their
    // geometry either.
    VEXBody* results[] = {converted.GetResult(), cut.GetResult(), cut.GetResult()};
    for (VEXBody* moved : results) {
      raise(moved);
      EXPECT_EQ(poleOf(moved).z, 50);
      EXPECT_EQ(poleOf(body).z, 0);
      // Results are raised in order, so when the second moves the third has not been touched and
      // must still be at 0.
      if (moved == results[1]) {
        EXPECT_EQ(poleOf(results[2]).z, 0);
      }
    }
  }
}

TEST_F(Segmentation, OnlyListedCellsChange) {
  VEXListPtrVEXBody parts;
  VEXCurve* curves[3];
  VEXCrvLimits limits[3];
  short along[] = {1, -1, 1};
  for (int i = 0; i < 3; ++i) { // the second runs backwards
    // The segments cover 0 to 10, 10 to 20 and 20 to 30 on the x axis. The second line is drawn
    // from 20 to 10, and the -1 in along turns it round within the wire.
    const int from = i == 1 ? 2 : i, to = i == 1 ? 1 : i + 1;
    curves[i] = factory.CreateLine(VEXMathPoint(from * 10.0, 0, 0), VEXMathPoint(to * 10.0, 0, 0));
    limits[i] = VEXCrvLimits(curves[i]->CreateParam(0), curves[i]->CreateParam(10));
  }
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(&factory, nullptr, 3, curves, limits, along));
  wire->Run();
  VEXListPtrVEXCell listed;
  // Cells of a domain count from 1, so this is the segment that runs backwards.
  listed.Append(wire->GetResult()->GetDomain(1)->GetCell(2));
  VEXKySegmentationOper some(&factory, &listed, wire->GetResult(), 1, 0, 0, 0.001, 0, 0, 1, nullptr, 0);
  VEXBody* result = some.GetResult();
  ExpectSame(wire->GetResult(), result, 0.001);
  const std::vector<VEXEdge*> edges = All<VEXEdge>(result);
  ASSERT_EQ(edges.size(), 3u);
  for (int i = 0; i < 3; ++i) {
    // Only the listed edge, at position 1, becomes a spline; its neighbours keep their lines.
    EXPECT_EQ(dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(edges[i])) != nullptr, i == 1);
    // The edges start at 0, 10 and 20. The second one does so although its line was drawn from 20,
    // so the conversion must not lose its direction.
    EXPECT_NEAR(edges[i]->GetStartVertex()->GetMathPoint().x, 10 * i, 1e-9);
  }
  // One cell given by itself comes alone.
  VEXKySegmentationOper alone(&factory, wire->GetResult(), listed[1], 1, 0, 0, 0.001, 0, 0, 1, nullptr);
  ASSERT_TRUE(alone.GetResult());
  EXPECT_EQ(All<VEXEdge>(alone.GetResult()).size(), 1u);
  // Bounds that cannot hold the tolerance give nothing.
  VEXKySegmentationOper impossible(&factory, Arc(50, 3), nullptr, 1, 2, 0, 1e-3, 2, 0, 1, nullptr);
  EXPECT_FALSE(impossible.GetResult());
}

TEST_F(Segmentation, BesideAWireTheRestStays) {
  TopoDS_Compound both;
  BRep_Builder().MakeCompound(both);
  BRep_Builder().Add(both, BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(), 5), 0, 2));
  const VEXBody* faces = BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(0, 0, 9), gp::DZ()), 0, 10, 0, 5).Face());
  VEXBody* body = BodyOf(both);
  // Now the body has two domains, a wire first and a face second, which share no point: the face
  // lies at z = 9.
  body->AddDomain(faces->GetDomain(1));
  VEXKySegmentationOper segmentation(&factory, nullptr, body, 1, 0, 0, 0.001, 0, 0, 1, nullptr, 0);
  const VEXBody* result = segmentation.GetResult();
  ASSERT_TRUE(result);
  ASSERT_EQ(result->GetNumberOfDomains(), 2);
  EXPECT_EQ(result->GetDomain(1)->GetDimension(), 1);
  EXPECT_TRUE(dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(static_cast<VEXEdge*>(result->GetDomain(1)->GetCell(1)))));
  EXPECT_EQ(All<VEXFace>(result).size(), 1u);
  // The face is not converted, but it must still be a new cell in the result and not the one of
  // the source.
  EXPECT_FALSE(result->GetDomain(2)->GetCell(1)->BelongsTo(body));
}

TEST_F(Segmentation, AnOffsetIsAsFarAwayAsAsked) {
  VEXBody* wavy = Wavy(2);
  double offsets[] = {3, 3, 3, 3};
  for (const bool light : {false, true}) {
    VEXKyOffsetOper offset(&factory, wavy, offsets, tolerance, 12.9, 11.2, 0, nullptr);
    double deviation = 0, degreeU = 0, degreeV = 0;
    // Before a run there is no body, and the three figures are those given to the constructor.
    EXPECT_FALSE(offset.GetResult(&deviation, &degreeU, &degreeV));
    EXPECT_EQ((std::array{deviation, degreeU, degreeV}), (std::array{tolerance, 12.9, 11.2}));
    // Both ways of running have to meet the same demands.
    light ? offset.LightRun() : offset.Run();
    VEXBody* result = offset.GetResult(&deviation, &degreeU, &degreeV);
    ASSERT_TRUE(result);
    EXPECT_LE(deviation, tolerance);
    // The bound of 11.2 is not a whole number, so the highest degree it allows is 11.
    EXPECT_LE(degreeV, 11);
    const Handle(Geom_Surface) source = BRep_Tool::Surface(TopoDS::Face(VEXShape(All<VEXFace>(wavy)[0])));
    const Handle(Geom_Surface) made = BRep_Tool::Surface(TopoDS::Face(VEXShape(All<VEXFace>(result)[0])));
    double u0, u1, v0, v1;
    made->Bounds(u0, u1, v0, v1);
    // Only inner points are projected, since on the border the foot of a perpendicular may be
    // missed.
    for (int i = 1; i < 10; ++i)
      for (int j = 1; j < 10; ++j) {
        GeomAPI_ProjectPointOnSurf foot(made->Value(u0 + (u1 - u0) * i / 10, v0 + (v1 - v0) * j / 10), source);
        EXPECT_NEAR(foot.LowerDistance(), 3, tolerance);
      }
  }
  // Another offset at each corner, on a plane where the answer is known.
  VEXKyOffsetOper tilted(&factory, Plane(), offsets, tolerance, 3, 3, 0, nullptr);
  // These replace the values from the constructor. They go along x first: 1 at (0, 0), 2 at (10,
  // 0), 3 at (0, 5) and 4 at (10, 5).
  double corners[] = {1, 2, 3, 4};
  tilted.SetOffsetValues(corners);
  tilted.Run();
  VEXBody* result = tilted.GetResult(nullptr, nullptr, nullptr);
  ASSERT_TRUE(result);
  for (const VEXVertex* vertex : All<VEXVertex>(result)) {
    const VEXMathPoint at = vertex->GetMathPoint();
    // The plane is 10 by 5, so the offset is linear in both directions: at (10, 5) it is 1 + 1 + 2
    // = 4.
    EXPECT_NEAR(at.z, 1 + at.x / 10 + 2 * at.y / 5, 1e-6);
  }
}

TEST_F(Segmentation, ALidHasAnOffsetAtItsFlatCorners) {
  const VEXKnotVector knots(2);
  VEXFace* face = nullptr;
  VEXBody* lid =
      CreateFaceFromSurface(&factory, factory.CreateNurbsSurface(knots, knots, 0, RoundLid().lid, nullptr), face);
  double upwards[] = {2, 2, 2, 2};
  VEXKyOffsetOper offset(&factory, lid, upwards, 0.05, 9, 9, 0, nullptr);
  offset.Run();
  const VEXBody* result = offset.GetResult(nullptr, nullptr, nullptr);
  ASSERT_TRUE(result);
  // The area is compared because a wrong normal at a corner would pull the surface away and
  // stretch it.
  EXPECT_NEAR(SizeOf(result), SizeOf(lid), 1);
}

TEST_F(Segmentation, RationalTubesHaveOffsetsToo) {
  // Turning a circular cylinder into a spline surface gives it weights, which makes the source
  // rational.
  const Handle(Geom_Surface) half = GeomConvert::SurfaceToBSplineSurface(
      new Geom_RectangularTrimmedSurface(new Geom_CylindricalSurface(gp_Ax3(), 10), 0.0, VEXPI, 0.0, 30.0));
  double outwards[] = {2, 2, 2, 2};
  VEXKyOffsetOper offset(&factory, BodyOf(BRepBuilderAPI_MakeFace(half, 1e-7)), outwards, 0.001, 9, 9, 0, nullptr);
  offset.Run();
  const VEXBody* result = offset.GetResult(nullptr, nullptr, nullptr);
  ASSERT_TRUE(result);
  EXPECT_EQ(All<VEXFace>(result).size(), 1u);
  // A tube of radius 10 moved outwards by 2 has its corners at a distance of 12 from the axis.
  for (const VEXVertex* vertex : All<VEXVertex>(result))
    EXPECT_NEAR(std::hypot(vertex->GetMathPoint().x, vertex->GetMathPoint().y), 12, 1e-6);
}
