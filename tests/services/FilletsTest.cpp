#include "Model.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <gp_Circ.hxx>

#include "VEXBRepAccess.h"
#include "VEXDocument.h"
#include "VEXFeatureFace.h"
#include "VEXIFeaturize.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyApproximation.h"
#include "VEXIKySoftwareConfigLevel.h"
#include "VEXIKyTopoFillet.h"
#include "VEXIPHKFactory.h"
#include "VEXKyTopoFilletServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXMathGridOfPoints.h"
#include "VEXPartContainer.h"
#include "VEXTopCreation.h"

namespace {

// A fillet between two features, and its approximation.

VEXStartUp& FilletType() {
  static VEXStartUp& type = VEXStartUp::Declare("FilletForTests", "Tests.feat")
                                .Attribute("First", VEXSpecObject::Attribute::Feature, 1)
                                .Attribute("Second", VEXSpecObject::Attribute::Feature, 1)
                                .Attribute("Edge", VEXSpecObject::Attribute::Feature, 1);
  return type;
}

VEXStartUp& ApproximationType() {
  static VEXStartUp& type = VEXStartUp::Declare("ApproximationForTests", "Tests.feat")
                                .Attribute("Input", VEXSpecObject::Attribute::Feature, 1);
  return type;
}

class FilletOfFeature : public VEXFeatureFace<FilletOfFeature, VEXIKyTopoFillet> {
public:
  static constexpr const char* Extends = "FilletForTests";
  int GetKind() override { return Feature().GetAttribute("Edge")->values.empty() ? 2 : 1; }
  HRESULT GetInputList(int n, VEXListValVEXISpecObject_var& features) override {
    const char* name = n == 1 ? "First" : n == 2 ? "Second" : n == 7 ? "Edge" : nullptr;
    if (name)
      features.Append(Feature().GetAttribute(name)->values[0]);
    return S_OK;
  }
};

class ApproximationOfFeature : public VEXFeatureFace<ApproximationOfFeature, VEXIKyApproximation> {
public:
  static constexpr const char* Extends = "ApproximationForTests";
  int IsApproximation(const VEXISpecObject_var&) override { return 1; }
  VEXISpecObject_var GetInput() override { return Feature().GetAttribute("Input")->values[0]; }
  int GetApproximationType() override { return 3; }
};

class LevelOfFeature : public VEXFeatureFace<LevelOfFeature, VEXIKySoftwareConfigLevel> {
public:
  static constexpr const char* Extends = "ApproximationForTests";
  int GetLevel() override { return 6; }
};

const VEXFillDictionary bindings[] = {VEXBind<LevelOfFeature, VEXIKySoftwareConfigLevel>(),
                                      VEXBind<FilletOfFeature, VEXIKyTopoFillet>(),
                                      VEXBind<ApproximationOfFeature, VEXIKyApproximation>()};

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

  VEXISpecObject_var StandFor(VEXCell* cell) { return StandFor(cell, feature); }
  VEXISpecObject_var StandFor(VEXCell* cell, const VEXISpecObject_var& owner) {
    const VEXVar<VEXIFeaturize> access(VEXBRepDecode(VEXCell_var(cell), VEXIGeometricalElement_var(owner)));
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

TEST_F(Fillets, AChainRunsOnOverAnotherBody) {
  // Two angles, end to end: each has a floor and a wall.
  VEXListValVEXISpecObject_var selected;
  for (const double x : {0.0, 10.0}) {
    BRepPrimAPI_MakeBox corner(gp_Pnt(x, 0, 0), 10, 5, 5);
    BRepBuilderAPI_Sewing sewing;
    sewing.Add(corner.BottomFace());
    sewing.Add(corner.LeftFace());
    sewing.Perform();
    VEXBody* angle = VEXBodyOf(factory, sewing.SewedShape());
    ASSERT_EQ(Faces(angle).size(), 2u);
    VEXListPtrVEXCell common;
    Faces(angle)[0]->GetCommonBorder(Faces(angle)[1], common);
    ASSERT_EQ(common.Size(), 1);
    selected.Append(StandFor(common[1], shapes->CreateDatum(angle)));
  }
  const int before = factory->GetNumberOfObjects();
  VEXTopData* context = &data;
  VEXListPtrVEXBody side1, side2, others;
  VEXKyTopoFilletServices::GetAllListsForEdgeFillet(selected, factory, context, side1, side2, others);
  EXPECT_EQ(others.Size(), 0);
  ASSERT_EQ(side1.Size(), 2);
  ASSERT_EQ(side2.Size(), 2);
  for (const auto* side : {&side1, &side2}) { // one side is the floor, the other the wall
    VEXMathPoint centres[2];
    for (int i = 0; i < 2; ++i)
      Faces((*side)[i + 1])[0]->GetCentre(centres[i]);
    EXPECT_NEAR(std::abs(centres[0].x - centres[1].x), 10, 1e-6);
    EXPECT_NEAR(centres[0].z, centres[1].z, 1e-6);
  }
  for (const auto* list : {&side1, &side2})
    for (VEXBody* body : *list)
      factory->Remove(body);
  EXPECT_EQ(factory->GetNumberOfObjects(), before);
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
  EXPECT_EQ(reference, nullptr) << "none is left from the call before";
}

TEST_F(Fillets, EndsAreFoundAllAroundAClosedEdge) {
  const auto datumOf = [&](const TopoDS_Edge& edge) {
    VEXBody* body = VEXBodyOf(factory, BRepBuilderAPI_MakeWire(edge).Wire());
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, 1);
    return StandFor(cells[1], shapes->CreateDatum(body));
  };
  const VEXISpecObject_var circle = datumOf(BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 10)));
  const VEXISpecObject_var chord = datumOf(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 12, 0), gp_Pnt(-12, 0, 0)));
  VEXCurve* reference = nullptr;
  VEXCrvParam start, end;
  ASSERT_EQ(ComputeInitialLimits(factory, chord, circle, nullptr, reference, start, end), S_OK);
  EXPECT_LT(reference->EvalPoint(start).DistanceTo({0, 10, 0}), 1e-6);
  EXPECT_LT(reference->EvalPoint(end).DistanceTo({-10, 0, 0}), 1e-6);
  for (const auto& [from, to] : {std::pair(0.0, VEX2PI), {5.0, 8.0}, {1.0, 6.0}}) { // which part lies beside it
    VEXCurve* around = factory->CreateCircle(VEXMathPlane(), 11);
    around->SetLimits(VEXCrvLimits(around->CreateParam(from), around->CreateParam(to)));
    ASSERT_EQ(ComputeInitialLimits(factory, around, factory->CreateCircle(VEXMathPlane(), 10), start, end), S_OK);
    EXPECT_NEAR(end.GetParam() - start.GetParam(), to - from, 1e-6) << from;
    EXPECT_NEAR(start.GetParam(), from, 1e-6) << from;
  }
  const VEXMathPoint poles[] = {{10, 0, 0}, {10, 10, 0}, {-20, 10, 0}, {-20, -10, 0}, {10, -10, 0}, {10, 0, 0}};
  VEXCurve* ring = factory->CreateNurbsCurve(VEXKnotVector(5), 0, {6, poles}, nullptr); // which ends with its turn
  VEXCurve* around = factory->CreateCircle(VEXMathPlane({}, VEXMathJ, -VEXMathVector(VEXMathI)), 11);
  ASSERT_EQ(ComputeInitialLimits(factory, around, ring, start, end), S_OK);
  EXPECT_EQ(start.GetParam(), 0);
  EXPECT_EQ(end.GetParam(), 1);
  // Over its end it begins anew, and an edge may lie there.
  around->SetLimits({around->CreateParam(4.2), around->CreateParam(5.2)});
  ASSERT_EQ(ComputeInitialLimits(factory, around, ring, start, end), S_OK);
  EXPECT_GT(std::max(start, end).GetParam(), 1);
  VEXCrvLimits limits(std::min(start, end), std::max(start, end));
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(factory, nullptr, 1, &ring, &limits, nullptr));
  wire->Run();
  VEXListPtrVEXCell edges;
  wire->GetResult()->GetAllCells(edges, 1);
  ASSERT_EQ(edges.Size(), 1);
  VEXMathPoint middle;
  edges[1]->GetCentre(middle);
  EXPECT_LT(middle.DistanceTo({10, 0, 0}), 3);
  EXPECT_LT(static_cast<VEXEdge*>(edges[1])->GetLength(), 15);
}

TEST_F(Fillets, TheRibbonIsWhatComesFromBothSides) {
  auto* container = dynamic_cast<VEXSpecObject*>(feature->GetImpl())->GetPartContainer();
  const auto patch = [&](double x, int arcs) {
    const VEXKnotVector u(3, 0, arcs), v(2, 0, 1);
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {x + 10.0 * i / (grid.GetNbRows() - 1), 10.0 * j, 0};
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(factory, factory->CreateNurbsSurface(u, v, 0, grid, nullptr), face);
  };
  const auto join = [&](std::initializer_list<VEXBody*> parts) {
    VEXBody* body = factory->CreateBody();
    for (VEXBody* part : parts)
      body->AddDomain(part->GetDomain(1));
    return body;
  };
  VEXBody *left = patch(0, 1), *right = patch(40, 1);
  const VEXISpecObject_var first = shapes->CreateDatum(left), second = shapes->CreateDatum(right);

  // The fillet has the two sides, trimmed, and two faces of the ribbon between them.
  const VEXSpecObject_var fillet = container->Create(FilletType(), "Fillet");
  fillet->GetAttribute("First")->values = {first};
  fillet->GetAttribute("Second")->values = {second};
  VEXBody* sides[] = {patch(0, 1), patch(40, 1)};
  VEXBody* ribbon[] = {patch(10, 1), patch(20, 1)};
  VEXHDKJournalList made;
  made.ReportCreation(Faces(left)[0], Faces(sides[0])[0]);
  made.ReportCreation(Faces(right)[0], Faces(sides[1])[0]);
  VEXListPtrVEXGeometry both;
  both.Append(Faces(left)[0]);
  both.Append(Faces(right)[0]);
  for (const VEXBody* one : ribbon)
    made.ReportCreation(both, Faces(one)[0]);
  fillet->SetBody(join({sides[0], ribbon[0], ribbon[1], sides[1]}), &made);

  const VEXSpecObject_var approximation = container->Create(ApproximationType(), "Approximation");
  approximation->GetAttribute("Input")->values = {VEXISpecObject_var(static_cast<VEXISpecObject*>(fillet))};
  VEXBody* results[] = {patch(0, 1), patch(10, 4), patch(20, 2), patch(40, 9)};
  VEXHDKJournalList converted;
  converted.ReportCreation(Faces(sides[0])[0], Faces(results[0])[0]);
  converted.ReportCreation(Faces(ribbon[0])[0], Faces(results[1])[0]);
  converted.ReportCreation(Faces(ribbon[1])[0], Faces(results[2])[0]);
  converted.ReportCreation(Faces(sides[1])[0], Faces(results[3])[0]);
  approximation->SetBody(join({results[0], results[1], results[2], results[3]}), &converted);

  const VEXISpecObject_var asked(static_cast<VEXISpecObject*>(approximation));
  VEXListPtrVEXCell faces;
  EXPECT_EQ(GetTopoFilletRibbonFaces(asked, faces), S_OK);
  ASSERT_EQ(faces.Size(), 2);
  EXPECT_EQ(faces[1], Faces(results[1])[0]);
  EXPECT_EQ(faces[2], Faces(results[2])[0]);

  const int before = factory->GetNumberOfObjects();
  int number = 0, orderU = 0, orderV = 5, arcsU = 0, arcsV = 0, domains = -1;
  ComputeOutputResultParameter(factory, nullptr, nullptr, number, orderU, orderV, arcsU, arcsV, domains, asked);
  EXPECT_EQ((std::array{number, orderU, orderV, arcsU, arcsV, domains}), (std::array{2, 4, 5, 4, 1, -1}));
  ComputeOutputResultParameter(factory, &data, nullptr, number, orderU, orderV, arcsU, arcsV, domains, asked);
  EXPECT_EQ(domains, 1) << "they touch";
  EXPECT_EQ(factory->GetNumberOfObjects(), before);
  EXPECT_EQ(GetTopoFilletRibbonFaces(first, faces), S_OK);
  EXPECT_EQ(faces.Size(), 0);
}

TEST_F(Fillets, TheRibbonOfAnEdgeIsWhatComesFromTheEdge) {
  auto* container = dynamic_cast<VEXSpecObject*>(feature->GetImpl())->GetPartContainer();
  VEXEdge* edge = EdgeAt({0, 0, 15});
  VEXListPtrVEXCell sides;
  edge->GetUsers(box, sides);
  ASSERT_EQ(sides.Size(), 2);
  const auto make = [&] { return VEXBodyOf(factory, BRepPrimAPI_MakeBox(1, 1, 1).Shell()); };
  VEXBody *rounded = make(), *result = make();
  VEXHDKJournalList made, converted;
  made.ReportCreation(sides[1], Faces(rounded)[0]);
  made.ReportCreation(edge, Faces(rounded)[1]);
  made.ReportCreation(sides[2], Faces(rounded)[2]);
  for (int i = 0; i < 3; ++i)
    converted.ReportCreation(Faces(rounded)[i], Faces(result)[i]);

  const VEXSpecObject_var fillet = container->Create(FilletType(), "Fillet");
  fillet->GetAttribute("Edge")->values = {StandFor(edge)};
  fillet->SetBody(rounded, &made);
  const VEXSpecObject_var approximation = container->Create(ApproximationType(), "Approximation");
  approximation->GetAttribute("Input")->values = {VEXISpecObject_var(static_cast<VEXISpecObject*>(fillet))};
  approximation->SetBody(result, &converted);
  VEXListPtrVEXCell faces;
  GetTopoFilletRibbonFaces(VEXISpecObject_var(static_cast<VEXISpecObject*>(approximation)), faces);
  EXPECT_TRUE(faces.Locate(Faces(result)[1]));
  EXPECT_FALSE(faces.Locate(Faces(result)[0]));
  EXPECT_FALSE(faces.Locate(Faces(result)[2]));
}
