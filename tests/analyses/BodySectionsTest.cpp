#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXKernelBridge.h"
#include "VEXKyCuttingPlanesOper.h"
#include "VEXKyPlaneSurfIntersection.h"
#include "VEXMassProperties1D.h"
#include "VEXTopMeasures.h"

namespace {

class BodySections : public testing::Test {
protected:
  VEXDriver hand;
  VEXGeoFactory* factory = hand.Factory();
  VEXKySetOfPlanes planes{factory};

  void PutPlanes(const std::vector<double>& heights) {
    VEXRawColldouble distances;
    for (const double height : heights)
      distances.Append(height);
    planes.Update(VEXMathPlane(), distances);
  }
  VEXBody* Knife(const std::vector<double>& heights) { // all of them in one body
    PutPlanes(heights);
    VEXListPtrVEXBody faces;
    planes.GetPlaneBodies(faces);
    VEXBody* knife = factory->CreateBody();
    for (const VEXBody* face : faces)
      knife->AddDomain(face->GetDomain(1));
    return knife;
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
  const int before = factory->GetNumberOfObjects();
  cut->SetCuttingBody(knife);
  cut->SetCuttingBody(nullptr);
  EXPECT_EQ(cut->Run(), 1);
  // Through the middle, and at the upper end, whose face lies in the plane.
  EXPECT_EQ(cut->GetResult()->GetNumberOfDomains(), 4);
  EXPECT_EQ(cut->GetResult()->GetDimension(), 1);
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

  cut->AddBodyToCut(VEXBodyOf(factory, BRepPrimAPI_MakeBox(gp_Pnt(20, 0, 0), 4, 4, 4).Shape()));
  cut->AddBodyToCut(VEXBodyOf(factory, BRepPrimAPI_MakeBox(gp_Pnt(30, 0, 30), 4, 4, 4).Shape())); // missed
  EXPECT_EQ(cut->Run(), 1);
  EXPECT_EQ(cut->GetResult()->GetNumberOfDomains(), 5);
  EXPECT_EQ(Count(cut->GetResult(), 1), 8);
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

TEST(BodySectionsAndTheirPlanes, MayEndAfterThePart) {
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
