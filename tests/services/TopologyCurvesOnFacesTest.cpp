/*
 * Tests curves laid on faces: lines along the border of a surface, straight curves with a chosen
 * degree, wires at a constant parameter, and cuts that split a face. Curves are mostly set up in
 * the surface's parameters, turned into edges or wires, and then measured in space or read back as
 * u and v. Splitting changes the body in place, so its faces are collected anew afterwards. Where
 * a call should fail or its result is erased, the factory's object count must not change.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepGProp.hxx>
#include <BRepLib.hxx>
#include <GCE2d_MakeSegment.hxx>
#include <GProp_GProps.hxx>
#include <Geom2d_Circle.hxx>
#include <Geom_CylindricalSurface.hxx>

#include "VEXKyCloneManager.h"
#include "VEXKyJournalServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"

namespace {

class TopologyCurvesOnFaces : public Model {
protected:
  /// A patch over [0, 10] × [0, 20], bent upwards.
  VEXNurbsSurface* Patch() {
    VEXMathGridOfPoints grid(3, 3);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j)
        grid(i, j) = {5.0 * i, 10.0 * j, i == 1 ? 3.0 : 0.0};
    return factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, grid, nullptr);
  }
  /// A face between parameters of a surface.
  VEXBody* FaceOn(VEXSurface* surface, double u0, double u1, double v0, double v1) {
    return BodyOf(BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), u0, u1, v0, v1, 1e-7).Face());
  }
  // Gives the u and v of the curve's low or high end, whatever range the curve itself runs over.
  static VEXMathPoint2D At(const VEXPCurve* curve, bool end) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    VEXSurParam param;
    curve->EvalParam(end ? limits.GetHigh() : limits.GetLow(), param);
    return {param.GetU(), param.GetV()};
  }
};

} // namespace

TEST_F(TopologyCurvesOnFaces, ALineRunsAlongTheBorderNextToAnEdge) {
  VEXNurbsSurface* surface = Patch();
  const struct {
    double u0, v0, u1, v1; // of the line on the surface
    VEXMathPoint2D from, to;
  } cases[] = {
      {0.1, 0.2, 0.1, 0.8, {0, 0}, {0, 1}}, // at low u
      {0.2, 0.1, 0.8, 0.1, {0, 0}, {1, 0}}, // at low v
      {0.9, 0.2, 0.9, 0.8, {1, 0}, {1, 1}}, // at high u
      {0.2, 0.9, 0.8, 0.9, {0, 1}, {1, 1}}, // at high v
      {0.2, 0.5, 0.8, 0.5, {0, 1}, {1, 1}}, // halfway counts as high
  };
  for (const auto& c : cases) {
    VEXPCurve* curve = factory.CreatePLine(surface, surface->CreateParam(c.u0, c.v0), surface->CreateParam(c.u1, c.v1));
    VEXEdge* edge = nullptr;
    ASSERT_TRUE(CreateEdgeFromCurve(&factory, curve, edge));
    // The same line is expected from the bare curve and from the edge made of it, although no face
    // is named for the edge.
    for (const VEXPLine* line :
         {CreatePLineOnBasicSurface(&factory, curve), CreatePLineOnBasicSurface(&factory, edge, nullptr)}) {
      ASSERT_TRUE(line);
      EXPECT_EQ(line->GetSurface(), surface);
      EXPECT_EQ(At(line, false), c.from);
      EXPECT_EQ(At(line, true), c.to);
    }
  }
}

TEST_F(TopologyCurvesOnFaces, OfTwoBordersOnOneSideTheNearerHasIt) {
  // By distance to the middle alone, the borders at v = 0.1 and v = 0.4 would both go to v = 0.
  // The nearer one gets it and the other is sent to v = 1; the borders at u = 0 and u = 1 stay
  // where they are.
  const VEXFace* face = All<VEXFace>(FaceOn(Patch(), 0, 1, 0.1, 0.4))[0]; // both borders along u lie nearer low v
  for (const auto& border : face->GetBorders()) {
    auto* edge = static_cast<VEXEdge*>(border.cell);
    const VEXPCurve* own = edge->GetPCurve(face);
    const VEXPLine* line = CreatePLineOnBasicSurface(&factory, edge, const_cast<VEXFace*>(face));
    ASSERT_TRUE(line);
    if (At(own, false).y == At(own, true).y)
      EXPECT_EQ(At(line, false).y, At(own, false).y < 0.2 ? 0 : 1);
    else
      EXPECT_EQ(At(line, false).x, At(own, false).x);
  }
}

TEST_F(TopologyCurvesOnFaces, AStraightCurveHasEvenControlPoints) {
  VEXNurbsSurface* surface = Patch();
  const VEXSurParam first = surface->CreateParam(0.1, 0.9), second = surface->CreateParam(0.7, 0.3);
  // Degree 3 gives 4 control points in three equal steps of 0.2: u goes 0.1, 0.3, 0.5, 0.7 and v
  // goes 0.9, 0.7, 0.5, 0.3. Degree 0 gives no curve.
  const VEXPNurbs* curve = CreatePNurbsCurve(&factory, first, second, surface, 3);
  ASSERT_EQ(curve->GetKnotVector()->GetNumberOfVertices(), 4);
  for (int i = 0; i < 4; ++i) {
    VEXSurParam pole;
    curve->GetOneControlPoint(i + 1, pole);
    EXPECT_NEAR(pole.GetU(), 0.1 + 0.2 * i, 1e-12);
    EXPECT_NEAR(pole.GetV(), 0.9 - 0.2 * i, 1e-12);
  }
  EXPECT_FALSE(CreatePNurbsCurve(&factory, first, second, surface, 0));
}

TEST_F(TopologyCurvesOnFaces, AnIsoparametricWireEndsAtTheBordersRoundThePoint) {
  // The drill runs along x from -9 to 9 and so pierces the tube's wall on both sides, which gives
  // the round face inner borders to stop at.
  const gp_Ax2 across(gp_Pnt(-9, 0, 10), gp::DX());
  const TopoDS_Shape tube =
      BRepAlgoAPI_Cut(BRepPrimAPI_MakeCylinder(5, 20).Shape(), BRepPrimAPI_MakeCylinder(across, 2, 18).Shape());
  std::vector<VEXFace*> faces = All<VEXFace>(BodyOf(bodies::Plate(2, 2)));
  for (VEXFace* face : All<VEXFace>(BodyOf(tube)))
    faces.push_back(face);
  const int before = factory.GetNumberOfObjects();
  for (VEXFace* face : faces) {
    const VEXSurParam middle = VEXCXTools::EstimateCenterParamOnFace(face);
    const VEXMathPoint picked = face->GetSurface()->EvalPoint(middle);
    TopoDS_Compound borders;
    BRep_Builder().MakeCompound(borders);
    for (const auto& border : face->GetBorders())
      BRep_Builder().Add(borders, VEXShape(border.cell));
    for (const int direction : {1, 2}) {
      VEXBody* wire = CreateIsoparameter(face, middle, picked, direction);
      ASSERT_TRUE(wire);
      const std::vector<VEXEdge*> edges = All<VEXEdge>(wire);
      ASSERT_EQ(edges.size(), 1u);
      const TopoDS_Shape shape = VEXShape(edges[0]);
      // On a face with holes a line can fall into several pieces; the one wanted has to pass
      // through the picked point.
      EXPECT_LE(BRepExtrema_DistShapeShape(shape, BRepBuilderAPI_MakeVertex(ToKernel(picked)).Shape()).Value(), 1e-5);
      const auto toBorder = [&](const VEXMathPoint& p) {
        return BRepExtrema_DistShapeShape(borders, BRepBuilderAPI_MakeVertex(ToKernel(p)).Shape()).Value();
      };
      const bool closed =
          edges[0]->GetStartVertex()->GetMathPoint().DistanceTo(edges[0]->GetEndVertex()->GetMathPoint()) < 1e-6;
      EXPECT_LE(toBorder(edges[0]->GetStartVertex()->GetMathPoint()), 1e-5);
      EXPECT_LE(toBorder(edges[0]->GetEndVertex()->GetMathPoint()), 1e-5);
      VEXMathPoint half;
      edges[0]->GetCentre(half);
      // Both ends lie on a border, so a middle that is clear of it shows that the wire crosses the
      // face instead of running along its edge. A wire that closes on itself is let off.
      EXPECT_TRUE(closed || toBorder(half) > 1e-3);
      EraseBody(wire);
    }
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(TopologyCurvesOnFaces, ACurveTooShortLeavesNothing) {
  VEXFace* face = All<VEXFace>(FaceOn(Patch(), 0, 1, 0, 1))[0];
  VEXSurface* surface = face->GetSurface();
  // In space this curve is about 20 × 0.00001 = 0.0002 long. It is made before the count, so the
  // failed calls alone are measured.
  VEXPCurve* curve = factory.CreatePLine(surface, surface->CreateParam(0.5, 0.5), surface->CreateParam(0.5, 0.50001));
  const int before = factory.GetNumberOfObjects();
  int status = 0;
  EXPECT_FALSE(CreateWireOnFace(face, curve, {}, status));
  EXPECT_FALSE(CreateWireOnFace(nullptr, curve, {}, status));
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(TopologyCurvesOnFaces, CurvesOfOneKindGiveWayToAStraightLine) {
  struct Kind : VEXPCurve {
    using VEXPCurve::VEXPCurve;
    unsigned GetTypeCode() const override { return 0x03740004; }
  };
  VEXNurbsSurface* surface = Patch();
  VEXFace* face = All<VEXFace>(FaceOn(surface, 0, 1, 0, 1))[0];
  const Handle(Geom2d_Curve) circle = new Geom2d_Circle(gp_Ax2d(gp_Pnt2d(0.5, 0.5), gp_Dir2d(1, 0)), 0.3);
  const VEXVar<VEXPCurve> curve = VEXVar<VEXPCurve>::Take(new Kind(VEXKernelRef(circle.get()), surface));
  factory.Adopt(curve, circle.get(), surface);
  curve->SetLimits(VEXCrvLimits(curve->CreateParam(0), curve->CreateParam(VEXPI)));
  int status = 0;
  VEXBody* wire = CreateWireOnFace(face, curve, {}, status);
  ASSERT_TRUE(wire);
  VEXMathPoint middle;
  All<VEXEdge>(wire)[0]->GetCentre(middle);
  // The half circle runs from (0.8, 0.5) to (0.2, 0.5) by way of (0.5, 0.8). A wire with its
  // middle at (0.5, 0.5) therefore follows the straight line between the ends and not the arc.
  EXPECT_LE(middle.DistanceTo(surface->EvalPoint(surface->CreateParam(0.5, 0.5))), 1e-9);
}

/// A strip, 1 high, that rises by 3 while it winds round a tube one and a half times.
TEST_F(TopologyCurvesOnFaces, ALineCrossesAThreadFromBorderToBorder) {
  const Handle(Geom_Surface) tube = new Geom_CylindricalSurface(gp_Ax3(), 8);
  // Corners in u and v of the tube: the lower border climbs from 0 to 3 over 3 pi, and the upper
  // one runs 1 above it.
  const double turns = 3 * VEXPI, corners[][2] = {{0.5, 0}, {0.5 + turns, 3}, {0.5 + turns, 4}, {0.5, 1}};
  BRepBuilderAPI_MakeWire outline;
  for (int i = 0; i < 4; ++i) {
    const gp_Pnt2d from(corners[i][0], corners[i][1]), to(corners[(i + 1) % 4][0], corners[(i + 1) % 4][1]);
    outline.Add(BRepBuilderAPI_MakeEdge(GCE2d_MakeSegment(from, to).Value(), tube).Edge());
  }
  TopoDS_Shape thread = BRepBuilderAPI_MakeFace(tube, outline.Wire()).Shape();
  // The edges were made from curves in the parameter plane alone, so their curves in space have to
  // be built before the face is measured.
  BRepLib::BuildCurves3d(thread);
  VEXFace* face = All<VEXFace>(BodyOf(thread))[0];
  VEXSurface* surface = face->GetSurface();
  for (const double height : {1.2, 2.0, 2.6}) { // the line there is a third of the way long
    // At a given height the strip reaches from its upper border to its lower one, a third of its
    // turns, and this u is halfway between. At height 2 that is from 0.5 + pi to 0.5 + 2 pi, past
    // the seam at 2 pi, so the line must not be broken there. Its length is 8 × pi.
    const VEXSurParam at = surface->CreateParam(0.5 + (height - 0.5) / 3 * turns, height);
    VEXBody* wire = CreateIsoparameter(face, at, surface->EvalPoint(at), 2);
    ASSERT_TRUE(wire) << height;
    ASSERT_EQ(All<VEXEdge>(wire).size(), 1u) << height;
    EXPECT_NEAR(All<VEXEdge>(wire)[0]->GetLength(), 8 * turns / 3, 1e-3) << height;
  }
}

TEST_F(TopologyCurvesOnFaces, OnlyACurveAcrossTheFaceSplitsIt) {
  const struct {
    double v0, v1;
    unsigned char split;
  } cases[] = {{0, 1, 1}, {0.2, 0.8, 0}, {0, 0.5, 0}};
  for (const auto& c : cases) {
    VEXNurbsSurface* surface = Patch();
    VEXBody* body = FaceOn(surface, 0, 1, 0, 1);
    VEXPCurve* cut = factory.CreatePLine(surface, surface->CreateParam(0.5, c.v0), surface->CreateParam(0.5, c.v1));
    // The cut has to reach the border at both ends. One that floats inside, or stops halfway,
    // returns 0 and leaves the single face whole and valid.
    EXPECT_EQ(SplitCell(All<VEXFace>(body)[0], cut), c.split);
    EXPECT_EQ(All<VEXFace>(body).size(), c.split + 1u);
    for (const VEXFace* part : All<VEXFace>(body))
      EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(part)).IsValid());
  }
}

TEST_F(TopologyCurvesOnFaces, ASolidHasThePiecesOfItsSplitFace) {
  VEXBody* solid = BodyOf(BRepPrimAPI_MakeCylinder(5, 20).Shape());
  const std::vector<VEXFace*> faces = All<VEXFace>(solid);
  // A cylinder has one face that is not a plane, so the search cannot come back empty.
  VEXFace* round = *std::find_if(faces.begin(), faces.end(),
                                 [](VEXFace* face) { return !dynamic_cast<VEXPlane*>(face->GetSurface()); });
  VEXSurface* surface = round->GetSurface();
  // A full ring at height 8 cuts the round face into two bands, which with the two caps makes 4
  // faces.
  ASSERT_EQ(
      SplitCell(round, factory.CreatePLine(surface, surface->CreateParam(0, 8), surface->CreateParam(VEXPI * 2, 8))),
      1);
  EXPECT_EQ(All<VEXFace>(solid).size(), 4u);

  // What is made from the solid afterwards has them too, each from its own.
  VEXHDKJournalList journal;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal);
  VEXKyCloneManager clones(&factory, &data, 100);
  clones.Add(solid);
  clones.Run();
  auto* clone = static_cast<VEXBody*>(clones.ReadImage(solid));
  EXPECT_EQ(All<VEXFace>(clone).size(), 4u);
  // The journal must account for the clone's faces from those the solid has now, after the split.
  EXPECT_TRUE(VEXKyJournalServices().IsValid(&journal, solid, clone, VEXKyFirstObjects | VEXKyLastObjects));
  GProp_GProps volume;
  BRepGProp::VolumeProperties(VEXShape(solid), volume);
  // Splitting a face moves no material, so the volume is still that of radius 5 and height 20.
  EXPECT_NEAR(volume.Mass(), VEXPI * 25 * 20, 1e-6);
}
