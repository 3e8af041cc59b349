/*
 * Checks the curves and wires in which planes cut solids, shells and sheets. PutPlanes and Knife
 * set the shared planes, which then go two ways: VEXKyPlaneSurfIntersection gives curves on the
 * faces of a feature, and VEXKyCuttingPlanesOper cuts bodies with a body of faces into a new body
 * of wires. Cut runs one shape through both and returns both lengths. Expected lengths follow from
 * the shapes by plain geometry, and counts of the factory's objects show that removed sections
 * leave nothing behind.
 */
#include <BRepAlgoAPI_Common.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepPrimAPI_MakeCone.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeTorus.hxx>
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXKernelBridge.h"
#include "VEXKyCuttingPlanesOper.h"
#include "VEXKyPlaneSurfIntersection.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXReadBodies.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/Bodies.h"

namespace {

class BodySections : public testing::Test {
protected:
  // factory is taken from hand and planes from factory, so the three must keep this order.
  VEXDriver hand;
  VEXGeoFactory* factory = hand.Factory();
  VEXKySetOfPlanes planes{factory};

  void PutPlanes(const std::vector<double>& heights) {
    VEXRawColldouble distances;
    for (const double height : heights)
      distances.Append(height);
    planes.Update(VEXMathPlane(), distances);
  }
  // Puts the face of each plane into one body, so heights {2, 9, 20} give a knife of three
  // domains.
  VEXBody* Knife(const std::vector<double>& heights) { // all of them in one body
    PutPlanes(heights);
    VEXListPtrVEXBody faces;
    planes.GetPlaneBodies(faces);
    VEXBody* knife = factory->CreateBody();
    for (const VEXBody* face : faces)
      knife->AddDomain(face->GetDomain(1));
    return knife;
  }
  /// How long the sections of a body by one plane are: as curves on its faces, and as wires.
  std::pair<double, double> Cut(const TopoDS_Shape& shape, const VEXMathPlane& plane) {
    VEXRawColldouble here;
    here.Append(0);
    planes.Update(plane, here);
    // The shape reaches the factory by way of a file. The temporary File lives to the end of the
    // statement, so its name is good during the read.
    VEXBody* body = VEXReadBodies(factory, bodies::File(shape).name).front();
    VEXISpecObject_var feature = hand.Add(body);
    VEXKyPlaneSurfIntersection sections(feature);
    sections.Update(&planes);
    double onFaces = 0;
    for (int i = 1; i <= sections.GetNumberOfCurves(); ++i)
      onFaces += VEXMassProperties1D((*sections.GetCurves())[i], nullptr).GetLength();
    VEXListPtrVEXBody knives;
    planes.GetPlaneBodies(knives);
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    VEXTopData data(configuration);
    const std::unique_ptr<VEXKyCuttingPlanesOper> cut(VEXCreateTopKyCuttingPlanesOp(factory, &data));
    cut->AddBodyToCut(body);
    cut->SetCuttingBody(knives[1]);
    // When the cut fails its length is 0, so no result is measured and the comparison in the test
    // fails.
    return {onFaces, cut->Run() ? VEXMassProperties3D(cut->GetResult()).GetLength() : 0};
  }
  static int Count(const VEXBody* body, int dimension) {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, dimension);
    return cells.Size();
  }
};

} // namespace

TEST_F(BodySections, OfSeveralBodiesAreOneBodyOfWires) {
  VEXHDKJournalList journal;
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXTopData data(configuration, &journal);
  EXPECT_FALSE(VEXCreateTopKyCuttingPlanesOp(nullptr, &data));
  EXPECT_FALSE(VEXCreateTopKyCuttingPlanesOp(factory, nullptr));
  const std::unique_ptr<VEXKyCuttingPlanesOper> cut(VEXCreateTopKyCuttingPlanesOp(factory, &data));
  const TopoDS_Shape tube = BRepAlgoAPI_Cut(BRepPrimAPI_MakeCylinder(5, 9).Shape(), BRepPrimAPI_MakeCylinder(3, 9));
  cut->AddBodyToCut(VEXBodyOf(factory, tube));
  cut->AddBodyToCut(nullptr);
  EXPECT_EQ(cut->Run(), 0);
  EXPECT_FALSE(cut->GetResult());

  VEXBody* knife = Knife({2, 9, 20});
  // Counted with the knife already made, so that removing the result must lead back to this
  // number.
  const int before = factory->GetNumberOfObjects();
  cut->SetCuttingBody(knife);
  // A null knife must not displace the one just set, or the run below would have nothing to cut
  // with.
  cut->SetCuttingBody(nullptr);
  EXPECT_EQ(cut->Run(), 1);
  // Through the middle, and at the upper end, whose face lies in the plane.
  EXPECT_EQ(cut->GetResult()->GetNumberOfDomains(), 4);
  EXPECT_EQ(cut->GetResult()->GetDimension(), 1);
  // The circles at one level measure 2 pi (5 + 3) = 16 pi together, and levels 2 and 9 count while
  // 20 passes above.
  EXPECT_NEAR(VEXMassProperties3D(cut->GetResult()).GetLength(), 2 * 16 * std::acos(-1.0), 1e-4);
  VEXListPtrVEXCell cells;
  cut->GetResult()->GetAllCells(cells);
  for (const VEXCell* cell : cells) {
    VEXListPtrVEXHDKJournal orders;
    journal.GetOrders(cell, orders);
    ASSERT_EQ(orders.Size(), 1);
    EXPECT_EQ(static_cast<VEXHDKJournalItem*>(orders[1])->GetType(), VEXHDKJournal::Creation);
  }
  factory->Remove(cut->GetResult(), 1);
  EXPECT_EQ(factory->GetNumberOfObjects(), before);

  // Only the plane at 2 meets this box, in a square: one wire more makes 5, and its four sides
  // join the four circles to make 8 edges.
  cut->AddBodyToCut(VEXBodyOf(factory, BRepPrimAPI_MakeBox(gp_Pnt(20, 0, 0), 4, 4, 4).Shape()));
  cut->AddBodyToCut(VEXBodyOf(factory, BRepPrimAPI_MakeBox(gp_Pnt(30, 0, 30), 4, 4, 4).Shape())); // missed
  EXPECT_EQ(cut->Run(), 1);
  EXPECT_EQ(cut->GetResult()->GetNumberOfDomains(), 5);
  EXPECT_EQ(Count(cut->GetResult(), 1), 8);
}

TEST_F(BodySections, AreWholeJustBelowAnEdgeAndBesideAFlatFace) {
  BRepBuilderAPI_MakePolygon hexagon;
  for (int i = 0; i < 6; ++i)
    hexagon.Add(gp_Pnt(26.75 * std::cos(i * M_PI / 3), 26.75 * std::sin(i * M_PI / 3), 0));
  hexagon.Close();
  // The cone's radius shrinks by sqrt(3) for each unit of height and is 26.75 at 18, where it
  // starts to take off the corners. At 18.5 it is about 25.88, leaving six straight pieces of
  // 23.09 and six arcs of 3.17, together 157.57.
  const TopoDS_Shape prism = BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(hexagon.Wire()), gp_Vec(0, 0, 20)),
                     cone = BRepPrimAPI_MakeCone(26.75 + 18 * std::sqrt(3), 26.75 - 2 * std::sqrt(3), 20).Shape(),
                     nut = BRepAlgoAPI_Common(prism, cone);
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(60, 40, 30).Shape();
  // Rounding by 6 leaves a flat top of 48 by 28, so the outline at z = 30 is 2 (48 + 28) = 152.
  BRepFilletAPI_MakeFillet round(box);
  for (TopExp_Explorer edge(box, TopAbs_EDGE); edge.More(); edge.Next())
    round.Add(6, TopoDS::Edge(edge.Current()));
  // A quarter is cut out of the ring, and one of its flat ends lies in y = 0. The plane passes
  // 1e-9 beside it and cuts the ring in two circles of radius 6, 2 * 12 pi = 24 pi.
  const TopoDS_Shape ring =
      BRepAlgoAPI_Cut(BRepPrimAPI_MakeTorus(20, 6).Shape(), BRepPrimAPI_MakeBox(gp_Pnt(0, 0, -10), 30, 30, 20).Shape());
  // The tops meet along x = 10. Only the outline of 20 by 10 counts, 60 in length, and the seam
  // must not be added.
  const TopoDS_Shape pair = BRepAlgoAPI_Fuse(BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), 10, 10, 5).Shape(),
                                             BRepPrimAPI_MakeBox(gp_Pnt(10, 0, 0), 10, 10, 5).Shape());
  const struct {
    const char* name;
    TopoDS_Shape solid;
    VEXMathPlane plane;
    double length;
  } cases[] = {{"nut", nut, {{0, 0, 18.5}, VEXMathI, VEXMathJ}, 157.57},
               {"block", round.Shape(), {{0, 0, 30 - 0.0005}, VEXMathI, VEXMathJ}, 152},
               {"above it", round.Shape(), {{0, 0, 30 + 0.0005}, VEXMathI, VEXMathJ}, 152},
               {"two boxes side by side", pair, {{0, 0, 5}, VEXMathI, VEXMathJ}, 60},
               {"ring", ring, {{0, 1e-9, 0}, VEXMathK, VEXMathI}, 24 * M_PI}};
  for (const auto& c : cases)
    for (const TopoDS_Shape& shape : {c.solid, TopExp_Explorer(c.solid, TopAbs_SHELL).Current()}) {
      const auto [onFaces, asWires] = Cut(shape, c.plane);
      EXPECT_NEAR(onFaces, c.length, 0.01) << c.name;
      EXPECT_NEAR(asWires, c.length, 0.01) << c.name;
    }
}

TEST_F(BodySections, FollowThePlanesThroughASheet) {
  VEXMathGridOfPoints net(5, 6);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 6; ++j)
      net(i, j) = {10.0 * i, 4.0 * std::sin(i + j), 10.0 * j};
  VEXISpecObject_var feature = hand.AddSurface(net, 3, 3);
  VEXKyPlaneSurfIntersection sections(feature);
  PutPlanes({-5, 12, 30, 50});
  const int before = factory->GetNumberOfObjects();
  sections.Update(&planes);
  ASSERT_EQ(sections.GetNumberOfCurves(), 3); // the last one is a border
  ASSERT_EQ(sections.GetPlanesForCurves()->Size(), 3);
  EXPECT_EQ(sections.GetNumberOfEdges(), 0);
  for (int i = 1; i <= 3; ++i) {
    VEXPCurve* curve = (*sections.GetCurves())[i];
    EXPECT_EQ((*sections.GetNewCurves())[i], curve);
    VEXCrvLimits limits;
    VEXCrvParam param;
    curve->GetLimits(limits);
    for (const double ratio : {0.0, 0.4, 1.0}) {
      param.SetParam(ratio, limits);
      EXPECT_NEAR(curve->EvalPoint(param).z, (*sections.GetPlanesForCurves())[i]->GetOrigin().z, 2e-5);
    }
    // The sheet is 40 wide in x, so a curve right across it can't be shorter.
    EXPECT_GE(VEXMassProperties1D(curve, nullptr).GetLength(), 40);
  }
  sections.Update(nullptr);
  EXPECT_EQ(sections.GetNumberOfCurves(), 0);
  EXPECT_EQ(factory->GetNumberOfObjects(), before);
}

TEST_F(BodySections, CrossRoundEndsThroughTheirMiddle) {
  const TopoDS_Shape tube = BRepAlgoAPI_Cut(BRepPrimAPI_MakeCylinder(5, 9).Shape(), BRepPrimAPI_MakeCylinder(3, 9));
  VEXISpecObject_var feature = hand.Add(VEXBodyOf(factory, tube));
  VEXKyPlaneSurfIntersection sections(feature);
  VEXRawColldouble middle;
  middle.Append(0);
  planes.Update({VEXMathO, VEXMathJ}, middle); // where the circles begin
  sections.Update(&planes);
  double length = 0;
  for (int i = 1; i <= sections.GetNumberOfCurves(); ++i)
    length += VEXMassProperties1D((*sections.GetCurves())[i], nullptr).GetLength();
  // The plane holds the axis and cuts the wall in two rectangles of 9 by 2.
  EXPECT_NEAR(length, 4 * 9 + 4 * 2, 1e-3);
}

TEST_F(BodySections, OfASheetInThePlaneAreItsBorders) {
  VEXMathGridOfPoints net(3, 3);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      net(i, j) = {10.0 * i, 10.0 * j, 4};
  VEXISpecObject_var feature = hand.AddSurface(net);
  VEXKyPlaneSurfIntersection sections(feature);
  PutPlanes({4});
  sections.Update(&planes);
  ASSERT_EQ(sections.GetNumberOfCurves(), 4);
  for (VEXPCurve* border : *sections.GetCurves())
    EXPECT_NEAR(VEXMassProperties1D(border, nullptr).GetLength(), 20, 1e-4);
}

TEST_F(BodySections, StayInsideTrimmedFaces) {
  // The hole has radius 5, so at z = 3 it is 2 sqrt(25 - 9) = 8 wide; that much is missing from
  // two sides of the block.
  const TopoDS_Shape block = BRepAlgoAPI_Cut(BRepPrimAPI_MakeBox(gp_Pnt(-10, -10, -10), 20, 20, 20).Shape(),
                                             BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(0, -20, 0), gp::DY()), 5, 40));
  VEXISpecObject_var feature = hand.Add(VEXBodyOf(factory, block));
  VEXKyPlaneSurfIntersection sections(feature);
  PutPlanes({3, 10});
  const int before = factory->GetNumberOfObjects();
  sections.Update(&planes);
  double lengths[2] = {};
  for (int i = 1; i <= sections.GetNumberOfCurves(); ++i)
    lengths[(*sections.GetPlanesForCurves())[i]->GetOrigin().z > 5] +=
        VEXMassProperties1D((*sections.GetCurves())[i], nullptr).GetLength();
  EXPECT_NEAR(lengths[0], 4 * 20 + 2 * 20 - 2 * 8, 1e-3); // round the block and along the hole, which parts two sides
  EXPECT_NEAR(lengths[1], 4 * 20, 1e-3);                  // where the sides end
  sections.RemoveIntersection();
  EXPECT_EQ(factory->GetNumberOfObjects(), before);
  VEXISpecObject_var none;
  EXPECT_THROW(VEXKyPlaneSurfIntersection(none).Update(&planes), VEXError);
}

TEST_F(BodySections, AreThereOnceAndWholeAtARimThatHardlyStrays) {
  // The walls follow y = x - x * x / 50, so the one of length 40 is the first part of the one of
  // 50: both pass (40, 8). With a stray of 3e-5 the upper border falls from height + 3e-5 to
  // height - 3e-5 and so crosses the plane at that height.
  const auto bentWall = [&](double length, double height, double stray) { // its upper border leans a little
    VEXMathGridOfPoints net(3, 2);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 2; ++j)
        net(i, j) = {i * length / 2, i * length / 2 * (i < 2 ? 1 : 1 - length / 50), j * (height + (1 - i) * stray)};
    VEXNurbsSurface* wall = factory->CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(1), 0, net, nullptr);
    return BRepBuilderAPI_MakeFace(VEXKernelSurface(wall), 1e-7).Face();
  };
  PutPlanes({5, 10});
  for (const double rim : {10.00003, 9.99997}) { // the upper wall is cut out for the lower one
    const TopoDS_Face lower = bentWall(40, 10, 3e-5);
    // The room takes the upper wall away below the rim as far as x = 40, so what remains lies
    // above the lower wall and goes on beyond its end.
    const TopoDS_Shape room = BRepPrimAPI_MakeBox(gp_Pnt(-1, -1, -1), gp_Pnt(40, 20, rim)).Shape(),
                       upper = TopExp_Explorer(BRepAlgoAPI_Cut(bentWall(50, 20, 0), room), TopAbs_FACE).Current();
    VEXBody* walls = factory->CreateBody();
    for (const TopoDS_Shape& wall : {TopoDS_Shape(lower), upper})
      walls->AddDomain(VEXBodyOf(factory, wall)->GetDomain(1));
    VEXISpecObject_var feature = hand.Add(walls);
    VEXKyPlaneSurfIntersection sections(feature);
    sections.Update(&planes);
    double lengths[2] = {};
    for (int i = 1; i <= sections.GetNumberOfCurves(); ++i)
      lengths[(*sections.GetPlanesForCurves())[i]->GetOrigin().z > 7] +=
          VEXMassProperties1D((*sections.GetCurves())[i], nullptr).GetLength();
    EXPECT_GT(lengths[0], 50);
    // At the rim the two walls leave a tiny gap or overlap, yet the section must be as long as at
    // 5, neither broken nor doubled.
    EXPECT_NEAR(lengths[1], lengths[0], 1e-3) << rim;
  }
}

TEST_F(BodySections, OfManyFacesTakeAsLongForEachAsThoseOfFew) {
  const auto measure = [&](int strips, int times) {
    VEXBody* body = factory->CreateBody();
    for (int i = 0; i < strips; ++i) {
      VEXMathGridOfPoints net(2, 2);
      for (int k = 0; k < 4; ++k)
        net(k / 2, k % 2) = {i + 0.5 * (k / 2), 0, 9.0 * (k % 2)};
      VEXNurbsSurface* strip = factory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, net, nullptr);
      VEXFace* face = nullptr;
      body->AddDomain(CreateFaceFromSurface(factory, strip, face)->GetDomain(1));
    }
    VEXISpecObject_var feature = hand.Add(body);
    VEXKyPlaneSurfIntersection sections(feature);
    sections.Update(&planes); // what is done only once
    const std::clock_t start = std::clock();
    for (int i = 0; i < times; ++i)
      sections.Update(&planes);
    EXPECT_EQ(sections.GetNumberOfCurves(), strips);
    return std::clock() - start;
  };
  PutPlanes({5});
  // Both runs cut 400 strips in sum, 20 * 20 and 400 * 1. Time that grew with the square of the
  // strips would make the second about 20 times as long.
  const std::clock_t few = measure(20, 20);
  EXPECT_LT(measure(400, 1), 2 * few);
}

TEST(BodySectionsAndTheirPlanes, MayEndAfterThePart) {
  // Held by pointer so that it can end while planes and sections, declared later, are still there;
  // their destructors then run without the part.
  auto hand = std::make_unique<VEXDriver>();
  VEXMathGridOfPoints net(2, 2);
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 2; ++j)
      net(i, j) = {10.0 * i, 10.0 * j, 10.0 * i};
  VEXISpecObject_var feature = hand->AddSurface(net);
  VEXKySetOfPlanes planes(hand->Factory());
  VEXRawColldouble distances;
  distances.Append(5);
  planes.Update(VEXMathPlane(), distances);
  VEXKyPlaneSurfIntersection sections(feature);
  sections.Update(&planes);
  EXPECT_EQ(sections.GetNumberOfCurves(), 1);
  feature = nullptr;
  hand.reset();
}
