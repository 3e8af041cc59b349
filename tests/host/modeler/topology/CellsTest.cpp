/*
 * Exercises the body, face, edge and vertex layer against the OpenCASCADE kernel beneath it.
 * Kernel shapes enter through VEXBodyOf, or through a file and VEXReadBodies, and the tests then
 * walk the resulting cells and edit some of them. VEXShape leads back to the kernel shape, so that
 * BRepCheck_Analyzer, TopExp and BRepGProp can give an independent answer. Object identity matters
 * as much as geometry: many checks compare addresses, object counts and containers, to show that
 * cells are shared, kept or dropped as expected. One test stands apart and feeds a journal of
 * creations, divisions and deletions.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <BRepAdaptor_Curve.hxx>
#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>

#include <fstream>

#include "Bodies.h"
#include "VEXBodyDuplicate.h"
#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXReadBodies.h"
#include "VEXTopMeasures.h"

namespace {

// The members' order matters: act is constructed before factory and destroyed after it, so the
// factory lives entirely inside the event scope.
class Cells : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  // Dimension 0 gives vertices, 1 edges and 2 faces, which is what the callers' static casts rely
  // on. The returned list is indexed from 1.
  static VEXListPtrVEXCell All(const VEXBody* body, int dimension) {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, dimension);
    return cells;
  }
};

// The paths are relative to the working directory. Files that are not there are skipped, so the
// result may be empty.
std::vector<std::string> RealFiles() {
  std::vector<std::string> files;
  const std::filesystem::path folder = "../shared/data";
  for (const char* name : {"hammer.brep", "bottle.brep", "CrankArm.brep"})
    if (std::filesystem::exists(folder / name))
      files.push_back((folder / name).string());
  return files;
}

} // namespace

// Walks every face and its borders twice and records the addresses met. Equal sequences show that
// surfaces, curves, parameter curves and vertices are handed out as the same objects each time,
// not made anew per call.
TEST_F(Cells, ARealBodyAnswersTheSameObjectsAndLeavesNothing) {
  const bodies::File plate(bodies::Plate(5, 5));
  std::vector<std::string> files = RealFiles();
  // The generated plate gives the loop something to read even when none of the sample files is
  // found.
  files.push_back(plate.name);
  for (const std::string& file : files) {
    const std::vector<VEXBody*> read = VEXReadBodies(&factory, file);
    ASSERT_FALSE(read.empty());
    std::vector<const void*> first;
    for (int time = 0; time < 2; ++time) {
      std::vector<const void*> met;
      for (VEXBody* body : read)
        for (VEXCell* cell : All(body, 2)) {
          auto* face = static_cast<VEXFace*>(cell);
          VEXSurLimits limits;
          face->GetLimits(limits);
          VEXMathPoint centre;
          face->GetCentre(centre);
          met.insert(met.end(), {face, face->GetSurface()});
          const std::unique_ptr<VEXCellIterator> borders(face->CreateBoundaryIterator());
          while (VEXCell* border = borders->Next()) {
            auto* edge = static_cast<VEXEdge*>(border);
            VEXListPtrVEXCell around;
            edge->GetUsers(body, around);
            // Adjacency has to hold both ways: a face that lists an edge as its border must be
            // among the users of that edge.
            EXPECT_TRUE(around.Locate(face));
            VEXCrvParam start, end;
            VEXPCurve* on = edge->GetPCurve(face, 0, &start, &end);
            EXPECT_TRUE(on);
            // The curve on the face, evaluated at its start parameter, must land on the edge's
            // start vertex. The 1e-3 is wider than the 1e-9 used for the exact triangle further
            // down, as files may carry looser geometry.
            EXPECT_LE(on->EvalPoint(start).DistanceTo(edge->GetStartVertex()->GetMathPoint()), 1e-3);
            met.insert(met.end(), {edge, edge->GetCurve(), on, face->GetNeighbour(edge, body), edge->GetStartVertex(),
                                   edge->GetEndVertex()});
          }
        }
      // The first round only sets the reference and compares equal to itself; the second round is
      // the real check.
      if (time == 0)
        first = met;
      EXPECT_EQ(met, first) << file;
    }
    for (VEXBody* body : read)
      factory.Remove(body, 1);
    // The factory serves all files in turn, so anything left over from one would also spoil the
    // count for the next.
    EXPECT_EQ(factory.GetNumberOfObjects(), 0) << file;
  }
}

TEST_F(Cells, CurvesOnAFaceEndWhereTheEdgeEnds) {
  VEXBody* body = VEXBodyOf(&factory, BRepPrimAPI_MakeBox(1, 2, 3).Shape());
  for (VEXCell* cell : All(body, 2)) {
    const std::unique_ptr<VEXCellIterator> borders(cell->CreateBoundaryIterator());
    while (const auto* edge = static_cast<VEXEdge*>(borders->Next())) {
      VEXCrvParam start, end;
      const VEXPCurve* on = edge->GetPCurve(static_cast<VEXFace*>(cell), 0, &start, &end);
      VEXCrvLimits limits;
      on->GetLimits(limits);
      // Start and end follow the edge, which may run against its curve, so start can be the larger
      // parameter. The limits are ordered, hence the min and max.
      EXPECT_EQ(limits.GetLow(), std::min(start, end, std::less<>()));
      EXPECT_EQ(limits.GetHigh(), std::max(start, end, std::less<>()));
    }
  }
}

// The plane y = 0 cuts a cylinder wall of radius 5 into two halves that meet at angles 0 and pi.
// Angle 0 is also 2 pi, so the edge there needs one parameter curve at the low end for one half
// and another at the high end for the other half.
TEST_F(Cells, FacesThatMeetAtASeamHaveTheirOwnSideOfIt) {
  const TopoDS_Shape pipe = BRepPrimAPI_MakeCylinder(5, 10).Face(), cut = BRepBuilderAPI_MakeFace(gp_Pln(gp::ZOX()));
  BRepAlgoAPI_Splitter splitter;
  TopTools_ListOfShape pipes, cuts;
  pipes.Append(pipe), cuts.Append(cut);
  splitter.SetArguments(pipes), splitter.SetTools(cuts);
  splitter.Build();
  VEXBody* body = VEXBodyOf(&factory, splitter.Shape());
  const VEXListPtrVEXCell halves = All(body, 2);
  ASSERT_EQ(halves.Size(), 2);
  // Evaluates the edge's curve on the face halfway along and asks whether that surface parameter
  // falls within the face's limits. A curve from the wrong side of the seam would be a full turn
  // away. The mean does not depend on which of start and end is larger.
  const auto isOnItsFace = [](const VEXEdge* edge, const VEXFace* face) {
    VEXCrvParam start, end;
    VEXSurParam uv;
    VEXSurLimits limits;
    face->GetLimits(limits);
    const VEXPCurve* on = edge->GetPCurve(face, 0, &start, &end);
    on->EvalParam(on->CreateParam((start.GetParam() + end.GetParam()) / 2), uv);
    return limits.IsContaining(uv, 1e-6);
  };
  VEXListPtrVEXCell shared;
  halves[1]->GetCommonBorder(halves[2], shared);
  // Two straight edges join the halves, one at each cut angle.
  ASSERT_EQ(shared.Size(), 2);
  for (VEXCell* cell : shared) {
    auto* edge = static_cast<VEXEdge*>(cell);
    for (VEXCell* half : halves) {
      auto* face = static_cast<VEXFace*>(half);
      EXPECT_TRUE(isOnItsFace(edge, face));
      const VEXPCurve* line = edge->GetPCurve(face); // exchanged for one like it
      VEXSurParam ends[2];
      VEXCrvLimits limits;
      line->GetLimits(limits);
      line->EvalParam(limits.GetLow(), ends[0]), line->EvalParam(limits.GetHigh(), ends[1]);
      // The replacement runs between the same two surface parameters and keeps the edge's side, so
      // nothing should move.
      edge->SetPCurve(face, factory.CreatePLine(line->GetSurface(), ends[0], ends[1]), edge->GetSide(face));
      // Both halves are checked after each exchange, because setting the curve for one face must
      // not overwrite the one belonging to the other.
      for (VEXCell* each : halves)
        EXPECT_TRUE(isOnItsFace(edge, static_cast<VEXFace*>(each)));
    }
  }
  EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(body)).IsValid());
}

// The edges first get new lines, then a face is built on their kernel wire. The face must reuse
// those edges and have a parameter curve for each that agrees with the vertices.
TEST_F(Cells, AnEdgeOnAnotherCurveGetsOneOnEachNewFace) {
  BRepBuilderAPI_MakePolygon triangle(gp_Pnt(0, 0, 0), gp_Pnt(10, 0, 0), gp_Pnt(5, 10, 0), true);
  const VEXBody* wire = VEXBodyOf(&factory, triangle.Wire());
  for (VEXCell* cell : All(wire, 1)) {
    auto* edge = static_cast<VEXEdge*>(cell);
    VEXVertex *start = edge->GetStartVertex(), *end = edge->GetEndVertex();
    const VEXMathPoint from = start->GetMathPoint(), to = end->GetMathPoint();
    VEXCurve* line = factory.CreateLine(from, to);
    // The parameter runs with distance from the start vertex: the side from (0, 0, 0) to (10, 0,
    // 0) is limited to 0 to 10.
    line->SetLimits({line->CreateParam(0), line->CreateParam(from.DistanceTo(to))});
    edge->SetCurve(line, 1, start, end);
  }
  const VEXBody* plate = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(TopoDS::Wire(VEXShape(wire->GetDomain(1)))));
  ASSERT_EQ(All(plate, 1).Size(), 3);
  for (VEXCell* cell : All(plate, 1)) {
    const auto* edge = static_cast<VEXEdge*>(cell);
    // The plate's edges must be the very cells of the wire, not copies of them.
    EXPECT_TRUE(All(wire, 1).Locate(cell));
    VEXCrvParam start, end;
    const VEXPCurve* on = edge->GetPCurve(static_cast<VEXFace*>(All(plate, 2)[1]), 0, &start, &end);
    ASSERT_TRUE(on);
    EXPECT_LE(on->EvalPoint(start).DistanceTo(edge->GetStartVertex()->GetMathPoint()), 1e-9);
    EXPECT_LE(on->EvalPoint(end).DistanceTo(edge->GetEndVertex()->GetMathPoint()), 1e-9);
  }
}

TEST_F(Cells, AskingAVertexForItsPointsChangesNothingInThePart) {
  const VEXBody* plate = VEXBodyOf(&factory, bodies::Plate(3, 3));
  // Counted before the analysis and the vertex queries, so that any object they add to the factory
  // shows up at the end.
  const int objects = factory.GetNumberOfObjects();
  const VEXIsolateAnalysis analysis(const_cast<VEXBody*>(plate));
  EXPECT_TRUE(analysis.IsIsolated(static_cast<VEXFace*>(All(plate, 2)[1])->GetSurface()));
  for (VEXCell* vertex : All(plate, 0)) {
    const auto* gathered = dynamic_cast<VEXMacroPoint*>(vertex->GetGeometry());
    // A vertex answers with a macro point that gathers points. It must hold at least one, and its
    // position must match the vertex.
    ASSERT_TRUE(gathered && gathered->GetNext());
    EXPECT_EQ(gathered->GetMathPoint(), static_cast<VEXVertex*>(vertex)->GetMathPoint());
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), objects);
}

// Moves the end of an edge from its vertex at x = 10 to another vertex at x = 8. The vertex that
// loses the edge, the one that gains it and the body around the edge must all count a change.
TEST_F(Cells, VerticesCountTheirEdgesAsChanges) {
  VEXBody* body = VEXBodyOf(&factory, BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(10, 0, 0)).Shape());
  const VEXEdge_var edge = All(body, 1)[1];
  const VEXVertex_var former = edge->GetEndVertex(),
                      now = factory.CreateBody()->AddVertex(factory.CreatePoint({8, 0, 0}));
  // Read after the setup, since only the increase caused by the next call is of interest.
  const std::uint64_t ofFormer = former->GetChangeCount(), ofNow = now->GetChangeCount(),
                      ofBody = body->GetChangeCount();
  // The -1 selects the end of the edge, the side where the former vertex sits.
  now->SetPointOnEdge(edge, -1, edge->GetCurve(), edge->GetCurve()->CreateParam(8));
  EXPECT_GT(former->GetChangeCount(), ofFormer);
  EXPECT_GT(now->GetChangeCount(), ofNow);
  EXPECT_GT(body->GetChangeCount(), ofBody);
}

TEST_F(Cells, NeighboursAgreeWithTheKernel) {
  const bodies::File file(bodies::Plate(3, 3));
  VEXBody* body = VEXReadBodies(&factory, file.name).front();
  TopTools_IndexedDataMapOfShapeListOfShape facesOfEdge;
  const TopoDS_Shape shape = VEXShape(body);
  EXPECT_TRUE(BRepCheck_Analyzer(shape).IsValid());
  TopExp::MapShapesAndAncestors(shape, TopAbs_EDGE, TopAbs_FACE, facesOfEdge);
  const VEXListPtrVEXCell edges = All(body, 1);
  // The kernel map holds each distinct edge once, so equal counts mean that no edge was doubled or
  // lost in reading.
  EXPECT_EQ(edges.Size(), facesOfEdge.Extent());
  for (VEXCell* cell : edges) {
    const auto* edge = static_cast<VEXEdge*>(cell);
    VEXListPtrVEXCell faces;
    edge->GetUsers(body, faces);
    std::set<const void*> expected, found;
    // Faces are compared by their underlying TShape, which leaves orientation out of the
    // comparison. Sets also make order and repeats irrelevant.
    for (const TopoDS_Shape& face : facesOfEdge.FindFromKey(VEXShape(edge)))
      expected.insert(face.TShape().get());
    for (VEXCell* face : faces)
      found.insert(face->GetShape().Get());
    EXPECT_EQ(found, expected);
    GProp_GProps length;
    BRepGProp::LinearProperties(VEXShape(edge), length);
    // With linear properties the kernel's mass is the length of the edge.
    EXPECT_NEAR(edge->GetLength(), length.Mass(), 1e-5);
  }
}

// A read that fails must throw VEXError and leave no half-built objects in the factory.
TEST_F(Cells, BadFilesAddNothing) {
  const bodies::File good(bodies::Plate(2, 2));
  std::string content;
  {
    std::ifstream in(good.name);
    content.assign(std::istreambuf_iterator<char>(in), {});
  }
  const std::string name = good.name + ".bad";
  // Cut in half, cut just before the end, empty, the start of another format, and plain digits.
  // The second case needs a file longer than 40 characters, or the subtraction would wrap round
  // and keep the whole text.
  for (const std::string& bad : {content.substr(0, content.size() / 2), content.substr(0, content.size() - 40),
                                 std::string(), std::string("solid cube\nfacet"), std::string(5000, '7')}) {
    // The temporary stream is closed at the end of this statement, so the content is on disk
    // before the read. Opening it also discards the previous case.
    std::ofstream(name) << bad;
    EXPECT_THROW(VEXReadBodies(&factory, name), VEXError);
    EXPECT_EQ(factory.GetNumberOfObjects(), 0);
  }
  std::filesystem::remove(name);
  // With the file gone, a missing path must fail in the same way as a damaged one.
  EXPECT_THROW(VEXReadBodies(&factory, name), VEXError);
}

// Three loose edges form the chain v0, v1, v2, v3, but are added out of order and one is turned
// round. The wire must sort them and present each with orientation 1.
TEST_F(Cells, AWireReadsForward) {
  const gp_Pnt p[4] = {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 5}};
  BRep_Builder builder;
  TopoDS_Compound edges;
  builder.MakeCompound(edges);
  TopoDS_Vertex v[4];
  // The edges are built on these shared vertices, so they are connected by topology and not merely
  // by equal coordinates.
  for (int i = 0; i < 4; ++i)
    builder.MakeVertex(v[i], p[i], 1e-7);
  builder.Add(edges, BRepBuilderAPI_MakeEdge(v[1], v[2]).Shape());
  builder.Add(edges, BRepBuilderAPI_MakeEdge(v[1], v[0]).Shape()); // runs against the others
  builder.Add(edges, BRepBuilderAPI_MakeEdge(v[2], v[3]).Shape());
  VEXBody* body = VEXBodyOf(&factory, edges);
  auto* wire = dynamic_cast<VEXWire*>(body->GetDomain(1));
  ASSERT_TRUE(wire);
  VEXVertex *start = nullptr, *end = nullptr;
  wire->GetExtremities(start, end);
  EXPECT_EQ(wire->GetNumberOfVertices(), 4);
  for (int i = 1; i <= 3; ++i)
    EXPECT_EQ(wire->GetCellOrientation(i), 1);
  EXPECT_EQ(start, static_cast<VEXEdge*>(wire->GetCell(1))->GetStartVertex());
  EXPECT_EQ(wire->GetRank(end), 4);
  VEXCrvParam from, to;
  // The chain may be read from either extremity. The turned edge is the one touching v0, so it is
  // cell 1 if the wire starts at (0, 0) and cell 3 if it starts at v3, where y is 10.
  auto* turned =
      static_cast<VEXEdge*>(wire->GetCell(start->GetMathPoint().x == 0 && start->GetMathPoint().y == 0 ? 1 : 3));
  turned->GetParams(from, to);
  // Parameters fall along the edge exactly when its sense against the curve is negative.
  EXPECT_EQ(from > to, turned->GetSense() < 0);
}

// Moves poles of a surface under an existing face and expects the border edges, vertices and
// kernel shape to follow while the cells keep their identity.
TEST_F(Cells, AFaceFollowsItsPoles) {
  VEXMathGridOfPoints grid(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j)
      grid(i, j) = {10.0 * i, 10.0 * j, 0};
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 2}, {3, 0, 2}, 0, grid, nullptr);
  VEXBody* body = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 1e-7).Shape());
  // The face still uses the surface, so it must outlive this removal and go on being editable.
  factory.Remove(surface);
  auto* face = static_cast<VEXFace*>(body->GetDomain(1)->GetCell(1));
  EXPECT_EQ(face->GetSurface(), surface);
  const VEXListPtrVEXCell edges = All(body, 1);
  // Indices here count from 1, so (1, 3) is grid(0, 2), formerly (0, 20, 0). Both edited poles lie
  // on the border, which forces edges to change too.
  surface->SetOneControlPoint(1, 3, {0, 20, 3});
  surface->SetOneControlPoint(1, 1, {-2, 0, 1});
  const TopoDS_Shape after = VEXShape(body);
  EXPECT_TRUE(BRepCheck_Analyzer(after).IsValid());
  EXPECT_EQ(All(body, 1).Size(), edges.Size());
  for (int i = 1; i <= 4; ++i)
    EXPECT_EQ(All(body, 1)[i], edges[i]);
  // A large starting value for the search for the vertex nearest the moved corner pole; one vertex
  // must sit exactly on it.
  double corner = 1e9;
  for (VEXCell* vertex : All(body, 0))
    corner = std::min(corner, static_cast<VEXVertex*>(vertex)->GetMathPoint().DistanceTo({-2, 0, 1}));
  EXPECT_LE(corner, 1e-9);
  // Every edge of the kernel shape lies on the surface as it is now.
  for (VEXCell* cell : edges) {
    const auto* edge = static_cast<VEXEdge*>(cell);
    const BRepAdaptor_Curve curve(TopoDS::Edge(VEXShape(edge)));
    for (int i = 0; i <= 10; ++i) {
      const double t = curve.FirstParameter() + (curve.LastParameter() - curve.FirstParameter()) * i / 10;
      // The same t is used on both curves, so they must agree in parametrisation as well as in
      // shape.
      EXPECT_LE(VEXFromKernel(curve.Value(t)).DistanceTo(edge->GetCurve()->EvalPoint({t, 0, 0})), 1e-6);
    }
  }
  // Another net of knots: a new kernel surface behind the same face.
  surface->Set({2, 0, 3, 0, 7}, {3, 0, 2}, 0, grid, nullptr);
  EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(body)).IsValid());
  GProp_GProps area;
  BRepGProp::SurfaceProperties(VEXShape(body), area, 1e-6);
  // The unedited grid is flat and spans 0 to 40 both ways, so the area returns to 40 x 40 = 1600.
  EXPECT_NEAR(area.Mass(), 1600, 1e-3);
}

// A face taken from a box into a second body must survive the removal of the box, together with
// its surface.
TEST_F(Cells, BodiesShareCells) {
  const bodies::File file(BRepPrimAPI_MakeBox(1, 2, 3).Shape());
  VEXBody* box = VEXReadBodies(&factory, file.name).front();
  const VEXListPtrVEXCell faces = All(box, 2);
  VEXBody* part = factory.CreateBody();
  VEXDomain* shell = part->CreateDomain(2);
  part->AddDomain(shell);
  // Adding the same domain again has no effect: the count below stays at 1.
  part->AddDomain(shell);
  shell->AddCell(faces[3]);
  EXPECT_EQ(part->GetNumberOfDomains(), 1);
  VEXSurface* surface = static_cast<VEXFace*>(faces[3])->GetSurface();
  factory.Remove(box);
  EXPECT_EQ(All(part, 2)[1], faces[3]);
  EXPECT_EQ(faces[3]->GetState(), 0);
  // State 1 marks a face that went with the box, while the shared one stays at 0.
  EXPECT_EQ(faces[1]->GetState(), 1);
  EXPECT_EQ(surface->GetContainer(), &factory);
  VEXMathBox bounds;
  box->GetBoundingBox(bounds); // removed, still readable
  // The diagonal of a 1 x 2 x 3 box is the root of 1 + 4 + 9.
  EXPECT_NEAR(bounds.GetDiagonal(), std::sqrt(14.0), 1e-3);
  factory.Remove(box);

  const auto duplicate = std::unique_ptr<VEXBodyDuplicate>(factory.CreateBody()->CreateDuplicate(part, nullptr));
  duplicate->Run();
  auto* image = dynamic_cast<VEXFace*>(duplicate->GetImage(faces[3]));
  ASSERT_TRUE(image);
  EXPECT_NE(image, faces[3]);
  // Duplicating makes a new face but lets it rest on the same surface.
  EXPECT_EQ(image->GetSurface(), surface);
}

// Reports chains of events, composes them with Tass and asks which objects finally descend from a.
TEST(Journal, ComposesChains) {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXGeometry *a = factory.CreatePoint({}), *b = factory.CreatePoint({}), *c = factory.CreatePoint({}),
              *d = factory.CreatePoint({});
  const auto list = [](std::initializer_list<VEXGeometry*> objects) {
    VEXListPtrVEXGeometry all;
    for (VEXGeometry* object : objects)
      all.Append(object);
    return all;
  };
  using Journal = VEXHDKJournal;
  struct {
    const char* name;
    std::function<void(VEXHDKJournalList&)> orders;
    // What FindLasts must return for a, in any order; empty when nothing is left.
    std::vector<VEXGeometry*> lastsOfA;
  } const cases[] = {
      {"made, then divided",
       [&](auto& j) {
         // The division of b into d is reported before b itself is created from a. Both divisions
         // must still be followed, so a ends in c and d and no longer in b.
         j.Report(Journal::Division, list({b}), list({d})), j.ReportCreation(a, b),
             j.Report(Journal::Division, list({b}), list({c}));
       },
       {c, d}},
      {"deleted, then made from",
       [&](auto& j) { j.ReportCreation(a, b), j.ReportDeletion(list({b})), j.ReportCreation(b, c); },
       {c}},
      {"deleted", [&](auto& j) { j.ReportCreation(a, b), j.ReportDeletion(list({b})); }, {}},
      {"a parent that stays", [&](auto& j) { j.ReportCreation(a, b), j.ReportCreation(b, c); }, {b, c}},
  };
  // A fresh journal for each case keeps the reports apart. Creation from b leaves b among the
  // results, as the last case shows, unless b was deleted.
  for (const auto& one : cases) {
    VEXHDKJournalList journal;
    one.orders(journal);
    journal.Tass();
    VEXListPtrVEXGeometry lasts;
    journal.FindLasts(a, lasts);
    EXPECT_THAT(std::vector<VEXGeometry*>(lasts.begin(), lasts.end()), testing::UnorderedElementsAreArray(one.lastsOfA))
        << one.name;
  }
}

// One edge runs from x = 0 to 10, the other from 20 to 30. The first is stretched to end on the
// second's start vertex, by a new curve or by moving the point, and both ways must leave the same
// ownership.
TEST_F(Cells, AnEdgeOnOtherVerticesLeavesThemToTheirOtherUsers) {
  const auto line = [&](double x) {
    return VEXBodyOf(&factory, BRepBuilderAPI_MakeEdge(gp_Pnt(x, 0, 0), gp_Pnt(x + 10, 0, 0)).Shape());
  };
  for (const bool byCurve : {true, false}) {
    VEXBody *kept = line(20), *edited = line(0);
    const auto* neighbour = static_cast<VEXEdge*>(All(kept, 1)[1]);
    const VEXEdge_var edge = All(edited, 1)[1];
    const VEXVertex_var start = edge->GetStartVertex(), former = edge->GetEndVertex();
    VEXVertex* shared = neighbour->GetStartVertex();
    if (byCurve) {
      VEXCurve* curve = factory.CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(20, 0, 0));
      curve->SetLimits(VEXCrvLimits(curve->CreateParam(0), curve->CreateParam(20)));
      edge->SetCurve(curve, 1, start, shared);
      factory.Remove(curve);
    } else {
      shared->SetPointOnEdge(edge, -1, edge->GetCurve(), edge->GetCurve()->CreateParam(20));
    }
    // No edge uses the former end any more, so it must leave the factory and have no side on the
    // edge.
    EXPECT_EQ(former->GetContainer(), nullptr);
    EXPECT_EQ(former->GetSide(edge), 0);
    const TopoDS_Edge shape = TopoDS::Edge(VEXShape(edge));
    // The kernel edge must end on the shared vertex itself, not on a separate one at the same
    // place.
    EXPECT_TRUE(TopExp::LastVertex(shape).IsSame(VEXShape(shared)));
    EXPECT_TRUE(BRepCheck_Analyzer(shape).IsValid());
    factory.Remove(edited, 1);
    EXPECT_EQ(start->GetContainer(), nullptr);
    // Removing the edited body takes its own start vertex along, but the shared one stays until
    // the kept body goes too.
    EXPECT_EQ(shared->GetContainer(), &factory);
    EXPECT_EQ(All(kept, 0).Size(), 2);
    factory.Remove(kept, 1);
    EXPECT_EQ(shared->GetContainer(), nullptr);
  }
}
