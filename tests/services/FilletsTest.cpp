#include "Model.h"

#include "VEXBRepAccess.h"
#include "VEXDocument.h"
#include "VEXIFeaturize.h"
#include "VEXIGeometricalElement.h"
#include "VEXIPHKFactory.h"
#include "VEXKyTopoFilletServices.h"
#include "VEXKyTopologyServices.h"

namespace {

/// A part with a box, and features that stand for its faces and edges.
class Fillets : public testing::Test {
protected:
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXGeoFactory* factory = document->GetGeoFactory();
  VEXIPHKFactory_var shapes{document->GetPartContainer()};
  VEXBody* box = VEXBodyOf(factory, BRepPrimAPI_MakeBox(10, 20, 30).Shell());
  VEXISpecObject_var feature = shapes->CreateDatum(box);
  VEXHDKJournalList journal;
  VEXTopData data{VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal};

  VEXISpecObject_var StandFor(VEXCell* cell) {
    const VEXVar<VEXIFeaturize> access(VEXBRepDecode(VEXCell_var(cell), VEXIGeometricalElement_var(feature)));
    return access ? access->Featurize(0) : VEXISpecObject_var();
  }
  std::vector<VEXFace*> Faces(const VEXBody* body) const {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, 2);
    std::vector<VEXFace*> faces;
    for (VEXCell* cell : cells)
      faces.push_back(static_cast<VEXFace*>(cell));
    return faces;
  }
  VEXEdge* EdgeAt(const VEXMathPoint& middle) const {
    VEXListPtrVEXCell edges;
    box->GetAllCells(edges, 1);
    for (VEXCell* edge : edges) {
      VEXMathPoint centre;
      edge->GetCentre(centre);
      if (centre.DistanceTo(middle) < 1e-6)
        return static_cast<VEXEdge*>(edge);
    }
    return nullptr;
  }
};

} // namespace

TEST_F(Fillets, AFaceOfABoxHasFourSharpEdges) {
  VEXIMfBRep_var reference(StandFor(Faces(box)[0]));
  ASSERT_TRUE(reference);
  VEXListPtrVEXCell sharp;
  VEXKyTopoFilletServices::GetSharpEdgesFromFace(reference, sharp);
  EXPECT_EQ(sharp.Size(), 4);

  VEXListValVEXISpecObject_var selected;
  selected.Append(StandFor(Faces(box)[0]));
  selected.Append(StandFor(EdgeAt({0, 0, 15})));
  VEXListPtrVEXEdge edges;
  VEXBody_var support;
  VEXKyTopoFilletServices::GetSharpEdgesAndSupportBodyFromSpec(selected, edges, support);
  EXPECT_EQ(edges.Size(), 5);
  EXPECT_EQ(support, box);
}

TEST_F(Fillets, TheFacesBesideAnEdgeAreItsSides) {
  VEXListValVEXISpecObject_var selected;
  VEXEdge* edge = EdgeAt({0, 0, 15});
  ASSERT_TRUE(edge);
  selected.Append(StandFor(edge));
  const int before = factory->GetNumberOfObjects();
  VEXTopData* context = &data;
  VEXListPtrVEXBody side1, side2, others;
  VEXKyTopoFilletServices::GetAllListsForEdgeFillet(selected, factory, context, side1, side2, others);
  ASSERT_EQ(side1.Size(), 1);
  ASSERT_EQ(side2.Size(), 1);
  EXPECT_EQ(others.Size(), 4);
  VEXListPtrVEXCell neighbours;
  edge->GetUsers(box, neighbours);
  EXPECT_TRUE(neighbours.Locate(Faces(side1[1])[0]));
  EXPECT_TRUE(neighbours.Locate(Faces(side2[1])[0]));
  EXPECT_NE(Faces(side1[1])[0], Faces(side2[1])[0]);
  for (const auto* list : {&side1, &side2, &others})
    for (VEXBody* body : *list)
      factory->Remove(body);
  EXPECT_EQ(factory->GetNumberOfObjects(), before);
  VEXGeoFactory* none = nullptr;
  side1.RemoveAll();
  VEXKyTopoFilletServices::GetAllListsForEdgeFillet(selected, none, context, side1, side2, others);
  EXPECT_EQ(side1.Size(), 0);
}

TEST_F(Fillets, TheRimOfAFaceHasTheFaceOnOneSide) {
  VEXListValVEXISpecObject_var selected;
  VEXFace* top = Faces(box)[0];
  selected.Append(StandFor(top));
  VEXTopData* context = &data;
  VEXListPtrVEXBody side1, side2, others;
  VEXKyTopoFilletServices::GetAllListsForEdgeFillet(selected, factory, context, side1, side2, others);
  EXPECT_EQ(others.Size(), 1) << "the face opposite";
  VEXListPtrVEXBody& alone = side1.Size() == 1 ? side1 : side2;
  VEXListPtrVEXBody& round = side1.Size() == 1 ? side2 : side1;
  ASSERT_EQ(alone.Size(), 1);
  EXPECT_EQ(Faces(alone[1])[0], top);
  EXPECT_EQ(round.Size(), 4);
}

TEST_F(Fillets, EndsAreFoundOnAReferenceCurve) {
  VEXCurve* line = factory->CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(100, 0, 0));
  VEXCurve* part = factory->CreateLine(VEXMathPoint(20, 3, 0), VEXMathPoint(30, 3, 0));
  part->SetLimits(VEXCrvLimits(part->CreateParam(0), part->CreateParam(10)));
  VEXCrvParam start, end;
  EXPECT_EQ(ComputeInitialLimits(factory, part, line, start, end), S_OK);
  EXPECT_NEAR(line->EvalPoint(start).x, 20, 1e-6);
  EXPECT_NEAR(line->EvalPoint(end).x, 30, 1e-6);
  const VEXCrvParam kept = start;
  EXPECT_EQ(ComputeInitialLimits(factory, part, nullptr, start, end), E_FAIL);
  EXPECT_EQ(start, kept);

  // Opposite edges of a box, by the features that stand for them.
  VEXCurve* reference = nullptr;
  const VEXISpecObject_var here = StandFor(EdgeAt({0, 0, 15})), there = StandFor(EdgeAt({10, 0, 15}));
  ASSERT_EQ(ComputeInitialLimits(factory, here, there, nullptr, reference, start, end), S_OK);
  const VEXMathPoint atStart = reference->EvalPoint(start), atEnd = reference->EvalPoint(end);
  EXPECT_NEAR(std::abs(atStart.z - atEnd.z), 30, 1e-6);
  EXPECT_NEAR(atStart.x, 10, 1e-6);
  EXPECT_EQ(ComputeInitialLimits(factory, here, feature, nullptr, reference, start, end), E_FAIL);
}
