/*
 * These tests check topology queries (neighbours, vertices, extremities, curves of an edge,
 * centres) mostly against what the Open CASCADE kernel reports for the same shape, and otherwise
 * against positions worked out by hand. Shapes are built with the kernel, turned into bodies,
 * queried through the services and compared again through their kernel shapes. Queries that return
 * a raw array write its length into the fixture's shared count, which Take then reads while it
 * adopts the array. Each such call overwrites that count, so a result has to be taken before the
 * next query runs.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>

#include "VEXKyTopologyServices.h"

namespace {

class TopologyNavigation : public Model {
protected:
  VEXBody* plate = BodyOf(bodies::Plate(4, 4));
  int count = 0;

  // Owns the array for the length of the call and frees it with delete[] once the elements are
  // copied. The query stands in the argument, so it has already set count when this body reads it.
  // A null array gives an empty vector, whatever count says.
  template <class T> std::vector<T*> Take(T** array) {
    const std::unique_ptr<T*[]> own(array);
    return own ? std::vector<T*>(array, array + count) : std::vector<T*>();
  }
  /// A shell of a body's faces.
  VEXBody* ShellOf(const VEXBody* solid) {
    // The new body uses the same face objects as the solid, so the faces keep the edges they have
    // in common and no sewing is needed.
    VEXBody* shell = factory.CreateBody();
    VEXDomain* domain = shell->CreateDomain(2);
    for (VEXFace* face : All<VEXFace>(solid))
      domain->AddCell(face);
    shell->AddDomain(domain);
    return shell;
  }
  VEXBody* Corner(const gp_Pnt& start, const gp_Pnt& corner, const gp_Pnt& end) {
    return BodyOf(
        BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(start, corner), BRepBuilderAPI_MakeEdge(corner, end)));
  }
};

} // namespace

TEST_F(TopologyNavigation, NeighboursAreThoseOfTheKernel) {
  TopTools_IndexedDataMapOfShapeListOfShape facesAt, edgesAt;
  const TopoDS_Shape shape = VEXShape(plate);
  // The unique variant lists each ancestor once. A seam edge occurs twice in its round face, and
  // the plain variant would count that face twice and spoil the comparison of sizes.
  TopExp::MapShapesAndUniqueAncestors(shape, TopAbs_EDGE, TopAbs_FACE, facesAt);
  TopExp::MapShapesAndUniqueAncestors(shape, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
  // Keeps the loops below from passing on a body with few or no cells.
  ASSERT_GT(All<VEXFace>(plate).size(), 30u);
  for (VEXEdge* edge : All<VEXEdge>(plate)) {
    const auto faces = Take(GetFaces(edge, plate, count));
    const TopTools_ListOfShape& expected = facesAt.FindFromKey(VEXShape(edge));
    ASSERT_EQ(static_cast<int>(faces.size()), expected.Extent());
    // IsSame ignores orientation, which may differ between the face reached through the body and
    // the one listed by the map.
    for (VEXFace* face : faces)
      EXPECT_TRUE(std::any_of(expected.begin(), expected.end(),
                              [&](const TopoDS_Shape& one) { return one.IsSame(VEXShape(face)); }));
  }
  for (VEXVertex* vertex : All<VEXVertex>(plate)) {
    VEXListPtrVEXEdge edges;
    GetEdges(vertex, plate, edges);
    EXPECT_EQ(edges.Size(), edgesAt.FindFromKey(VEXShape(vertex)).Extent());
  }
  for (VEXFace* face : All<VEXFace>(plate)) {
    TopTools_IndexedMapOfShape edges;
    TopExp::MapShapes(VEXShape(face), TopAbs_EDGE, edges);
    // The answer stops at 30 edges: a face with 34 must give 30, a face with 4 gives 4. The map on
    // the kernel side holds each edge once, so a seam counts as one here too.
    EXPECT_EQ(static_cast<int>(Take(GetFaceBoundaries(face, count)).size()), std::min(edges.Extent(), 30));
  }
}

TEST_F(TopologyNavigation, AnswersHaveAMost) {
  EXPECT_EQ(Take(GetInternalEdges(ShellOf(plate), count)).size(), 10u);
  VEXBody* box = ShellOf(BodyOf(BRepPrimAPI_MakeBox(1, 2, 3).Shape()));
  const auto internal = Take(GetInternalEdges(box, count));
  EXPECT_EQ(internal.size(), 10u); // of 12
  VEXDomain* domain = box->GetDomain(1);
  // Asking for cell 1 each time takes the first face still left. Of the six faces three remain,
  // and the side meets the top and the bottom in one edge each, which makes 2.
  for (int i = 0; i < 3; ++i)
    domain->RemoveCell(domain->GetCell(1));
  EXPECT_EQ(Take(GetInternalEdges(box, count)).size(), 2u); // one side between top and bottom

  // A third face at an edge makes it no edge between two.
  const TopoDS_Edge common = BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(0, 0, 9));
  TopoDS_Compound fan;
  BRep_Builder builder;
  builder.MakeCompound(fan);
  for (const gp_Pnt& side : {gp_Pnt(9, 0, 0), gp_Pnt(0, 9, 0), gp_Pnt(-9, 0, 0)}) {
    // The end vertices come from the common edge itself, so each triangle closes on it and the
    // three faces really share that edge instead of having three equal ones.
    const TopoDS_Vertex low = TopExp::FirstVertex(common), high = TopExp::LastVertex(common);
    const TopoDS_Vertex out = BRepBuilderAPI_MakeVertex(side);
    const TopoDS_Wire wire =
        BRepBuilderAPI_MakeWire(common, BRepBuilderAPI_MakeEdge(high, out), BRepBuilderAPI_MakeEdge(out, low));
    builder.Add(fan, BRepBuilderAPI_MakeFace(wire).Face());
  }
  VEXBody* three = BodyOf(fan);
  EXPECT_EQ(All<VEXFace>(three).size(), 3u);
  for (VEXEdge* edge : All<VEXEdge>(three)) {
    VEXListPtrVEXCell faces;
    edge->GetUsers(three, faces);
    // GetFaces gives at most two faces: the common edge has three users and yields 2, an outer
    // edge has one and yields 1.
    EXPECT_EQ(static_cast<int>(Take(GetFaces(edge, three, count)).size()), std::min(faces.Size(), 2));
  }
  // The common edge has three faces and the outer edges have one, so none lies between exactly
  // two.
  EXPECT_EQ(Take(GetInternalEdges(three, count)).size(), 0u);
  EXPECT_EQ(Take(GetFaceBoundaries(nullptr, count)).size(), 0u);
  // Take returns an empty vector for a null array without looking at count, so the count needs its
  // own check.
  EXPECT_EQ(count, 0);
}

TEST_F(TopologyNavigation, VerticesAreListedOnceAndChosenByDistance) {
  VEXBody* body = Corner(gp_Pnt(0, 0, 0), gp_Pnt(10, 0, 0), gp_Pnt(10, 10, 0));
  auto* wire = dynamic_cast<VEXWire*>(body->GetDomain(1));
  ASSERT_TRUE(wire);
  auto edges = All<VEXEdge>(body);
  count = 7; // whatever stood there
  // Two edges have four ends, but the corner is shared and listed once. If the service added to
  // the old count instead of setting it, Take would read past the end of the array.
  EXPECT_EQ(Take(GetVertices(edges.data(), 2, count)).size(), 3u);
  VEXEdge* circle = All<VEXEdge>(BodyOf(BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 4))))[0];
  // A full circle starts and ends at the same vertex.
  EXPECT_EQ(Take(GetVertices(&circle, 1, count)).size(), 1u);

  VEXEdge* first = edges[0];
  // The squared distances are 26 to the start and 106 to the end.
  EXPECT_EQ(GetClosestVertex(first, {1, 5, 0}), first->GetStartVertex());
  // Both distances are the square root of 50, and a tie goes to the end vertex.
  EXPECT_EQ(GetClosestVertex(first, {5, 5, 0}), first->GetEndVertex()); // as far from both
  // Index 0 is the free start of the wire and 1 its free end; the corner between the edges is
  // neither.
  EXPECT_EQ(GetExtremity(wire, 0)->GetMathPoint(), VEXMathPoint(0, 0, 0));
  EXPECT_EQ(GetExtremity(wire, 1)->GetMathPoint(), VEXMathPoint(10, 10, 0));
  EXPECT_LE(GetExtremityPosition(first, 1).DistanceTo({10, 0, 0}), 1e-9);
  EXPECT_EQ(GetExtremityPosition(nullptr, 1), VEXMathPoint());
}

TEST_F(TopologyNavigation, CurvesOfAnEdgeAreFoundBySurface) {
  for (VEXEdge* edge : All<VEXEdge>(plate))
    for (VEXFace* face : Take(GetFaces(edge, plate, count))) {
      // An edge between two faces has a curve on the surface of each, and the surface passed in
      // picks the one that belongs to it. The cast gives null for anything that is not a curve on
      // a surface.
      const auto* on = dynamic_cast<VEXPCurve*>(GetRefCurve(edge, face->GetSurface()));
      ASSERT_TRUE(on);
      EXPECT_TRUE(on->GetSurface()->IsEqualTo(face->GetSurface()));
    }
  VEXEdge* edge = All<VEXEdge>(plate)[0];
  EXPECT_EQ(GetRefCurve(edge), edge->GetCurve()->GetReferenceCurve());
  VEXSurface* elsewhere = factory.CreatePlane(VEXMathPlane({0, 0, 99}, VEXMathK));
  // This edge has curves on its own faces only, so a plane at z = 99 finds none. The free edge
  // below has a single curve and gets it back even though the surface does not match.
  EXPECT_EQ(GetRefCurve(edge, elsewhere), nullptr);
  VEXEdge* free = All<VEXEdge>(BodyOf(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(1, 0, 0))))[0];
  EXPECT_EQ(GetRefCurve(free, elsewhere), GetFirstCurve(free)); // its only one, wherever it lies
}

TEST_F(TopologyNavigation, CentresLieWhereTheKernelPutsThem) {
  GProp_GProps mass;
  BRepGProp::VolumeProperties(VEXShape(plate), mass);
  // Starts far from any expected result, so a call that returns S_OK without writing the point
  // fails the next check.
  VEXMathPoint centre(99, 99, 99);
  ASSERT_EQ(GetCenterOfGravity(plate, centre), S_OK);
  EXPECT_LE(mass.CentreOfMass().Distance(ToKernel(centre)), 1e-6);
  EXPECT_EQ(GetCenterOfGravity(nullptr, centre), E_FAIL);

  for (VEXEdge* edge : All<VEXEdge>(plate)) {
    // GetCenter creates its point in the factory. After the test removes that point the number
    // must be back where it was, which shows that no helper objects stay behind.
    const int before = factory.GetNumberOfObjects();
    VEXPoint* middle = GetCenter(edge);
    ASSERT_TRUE(middle);
    double low, high;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(VEXShape(edge)), low, high);
    // The expected centre is the curve point halfway through the edge's parameter range.
    EXPECT_LE(curve->Value((low + high) / 2).Distance(ToKernel(middle->GetMathPoint())), 1e-5);
    factory.Remove(middle);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
  for (VEXFace* face : All<VEXFace>(plate)) { // inside the outline, also where the face has holes
    VEXMathPoint point;
    EstimateCellGravity(&factory, face, point);
    VEXMathBox box;
    face->GetBoundingBox(box);
    EXPECT_TRUE(box.IsIntersecting(VEXMathBox(point, point), 1e-6));
  }
}

TEST_F(TopologyNavigation, AFaceOfAnEndlessSurfaceIsSampledWhereItLies) {
  const gp_Ax3 axes;
  // The mean of evenly spaced samples from 0.1 to 0.8 is 0.45 of the range. On the plane that
  // gives 10 + 0.45 * 10 = 14.5 and 0.45 * 40 = 18, on the cylinder a height of 10 + 0.45 * 20 =
  // 19.
  const struct {
    TopoDS_Shape shape;
    VEXMathPoint mean; // of samples from 0.1 to 0.8 of what is seen, all round on round faces
  } cases[] = {{BRepBuilderAPI_MakeFace(gp_Pln(axes), 10, 20, 0, 40).Face(), {14.5, 18, 0}},
               {BRepBuilderAPI_MakeFace(gp_Cylinder(axes, 5), 0, VEX2PI, 10, 30).Face(), {0, 0, 19}}};
  for (const auto& c : cases) {
    VEXMathPoint point;
    EstimateCellGravity(&factory, All<VEXFace>(BodyOf(c.shape))[0], point);
    EXPECT_LE(std::abs(point.z - c.mean.z), 1e-6);
    // Only the cylinder has a mean above z = 0. Its height is already checked tightly, so the
    // slack of 2 is for the distance from the axis, where the samples around need not cancel
    // exactly.
    EXPECT_LE(point.DistanceTo(c.mean), c.mean.z > 0 ? 2 : 1e-6);
  }
}

TEST_F(TopologyNavigation, EstimatesComeFromPointsOfTheShape) {
  VEXFace* face = nullptr;
  VEXMathGridOfPoints grid(2, 2);
  grid(0, 0) = {0, 0, 0}, grid(1, 0) = {10, 0, 0}, grid(0, 1) = {0, 20, 0}, grid(1, 1) = {10, 20, 0};
  VEXSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
  VEXBody* skin = CreateFaceFromSurface(&factory, surface, face);
  VEXMathPoint point(99, 99, 99);
  EstimateCellGravity(&factory, face, point);
  EXPECT_LE(point.DistanceTo({4.5, 9, 0}), 1e-9); // 8 by 8 samples from 0.1 to 0.8
  EstimateBodyGravity(nullptr, skin, point);
  // The estimate for the body gives the true middle, unlike the one for the face above, whose
  // samples lean towards the lower corner.
  EXPECT_LE(point.DistanceTo({5, 10, 0}), 1e-6);
  // The plane starts at the wrong height with the wrong normal, so both have to be replaced. The
  // sign of the normal is left open.
  VEXMathPlane plane({0, 0, 50}, VEXMathI);
  EstimateMedianPlane(nullptr, skin, plane);
  EXPECT_NEAR(std::abs(plane.GetNormal() * VEXMathK), 1, 1e-9);
  EXPECT_NEAR(plane.GetOrigin().z, 0, 1e-9);
  VEXBody* strip = BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(0, 0, 7), gp::DZ()), 0, 100, 0, 1));
  EstimateBodyGravity(nullptr, strip, point); // too narrow for points inside
  EXPECT_LE(point.DistanceTo({50, 0.5, 7}), 1e-6);

  // The wire is 30 + 10 = 40 long, so its middle lies 20 along the first edge, where the direction
  // is +X. The direction passed in points along Z and must be overwritten.
  VEXBody* wire = Corner(gp_Pnt(0, 0, 0), gp_Pnt(30, 0, 0), gp_Pnt(30, 10, 0));
  VEXMathDirection along(0, 0, 1);
  EstimateWireMiddle(wire, point, along);
  EXPECT_LE(point.DistanceTo({20, 0, 0}), 1e-6);
  EXPECT_GT(along * VEXMathI, 1 - 1e-9);
  EstimateWireMiddle(skin, point, along); // no wire: nothing is touched
  EXPECT_LE(point.DistanceTo({20, 0, 0}), 1e-6);
}
