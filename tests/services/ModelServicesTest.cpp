/*
 * Checks the services that lead between features, their bodies and cells, and the paths held by
 * the editor's selection. The fixture opens a solid plate in a document; sheets, wires and points
 * are added as needed. Results are often read back through a second route: a path built from a
 * feature and a cell must equal the one made by a click, and a label must lead back to its cell.
 * Bodies are also copied, taken apart, joined and given new edge curves, with cell counts, end
 * points and areas as the measure. The icon test at the end needs no document.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>

#include <filesystem>
#include <fstream>

#include "VEXCloudOfPoints.h"
#include "VEXDriver.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXIMfBRep.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIPHKFactory.h"
#include "VEXIPathAccess.h"
#include "VEXISubElements.h"
#include "VEXIVisProperties.h"
#include "VEXKernelBridge.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDiscretiseOper.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXPlane.h"
#include "VEXSpecObject.h"
#include "VEXTemporary.h"
#include "host/modeler/topology/Bodies.h"

namespace {

/// What the part stands in.
class Assembly : public VEXClass<Assembly, VEXIPathAccess> {
public:
  explicit Assembly(VEXBaseUnknown* part) : _part(part) {}
  // The path is new on each call and goes to the caller. It runs from the assembly to the part,
  // and so puts the assembly in front of the part in paths built while it is the active object.
  VEXPathElement* GetPath() override {
    auto* path = new VEXPathElement(this);
    path->AddChild(_part);
    return path;
  }

private:
  VEXBaseUnknown_var _part;
};

class ModelServicesTest : public testing::Test {
protected:
  // The order of these members matters: the driver opens the plate, and the body and the selection
  // are read from them.
  VEXDriver driver;
  VEXISpecObject_var plate = driver.Open(bodies::File(bodies::Plate(1, 1)).name)[0];
  VEXBody* body = FindBodyInSpec(plate);
  VEXCSO* selection = driver.Editor()->GetCSO();

  // A flat sheet of 10 by 10 at height z, with one face and free borders on all four sides.
  VEXISpecObject_var Patch(double z = 0) {
    VEXMathGridOfPoints poles(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        poles.SetPoint(i, j, {10.0 * i, 10.0 * j, z});
    return driver.AddSurface(poles);
  }
  // Lists of cells count from 1, so [1] is the first one. Dimension 0 asks for vertices, 1 for
  // edges and 2 for faces.
  VEXListPtrVEXCell CellsOf(const VEXBody* of, int dimension) {
    VEXListPtrVEXCell cells;
    of->GetAllCells(cells, dimension);
    return cells;
  }
  static VEXSpecObject* Own(const VEXISpecObject_var& feature) {
    return static_cast<VEXSpecObject*>(feature->GetImpl());
  }
};

} // namespace

TEST_F(ModelServicesTest, WhatIsAddedToTheSelectionIsWhatAClickSelects) {
  driver.Look({0, 0, -1}, {0, 1, 0});
  driver.Click(VEXSpot(2, 2, 5));
  ASSERT_EQ(selection->GetSize(), 1);
  const VEXPathElement_var picked(selection->GetElement(1));
  VEXCell_var cell;
  VEXBody_var found;
  GetBodyAndCellFromPath(picked, cell, found);
  EXPECT_EQ(found, VEXBody_var(body));
  // With the clicked path out of the selection, finding it there again shows that the path made
  // from feature and cell alone equals it.
  selection->Empty();
  EXPECT_EQ(AddElementToCSO(plate, nullptr, cell), 1);
  EXPECT_TRUE(selection->IsMember(picked));
  // No cell but a dimension: all edges of the body come in beside the face already selected.
  EXPECT_EQ(AddElementToCSO(plate, body, nullptr, 1), 1);
  EXPECT_EQ(selection->GetSize(), 1 + CellsOf(body, 1).Size());
  EXPECT_EQ(RemoveElementToCSO(*picked), 1);
  EXPECT_FALSE(selection->IsMember(picked));
  const auto whole = VEXPathElement_var::Take(BuildPathFromSpec(plate));
  EXPECT_EQ(whole->GetSize(), 2);
  EXPECT_EQ(GetFeature(whole), plate);
  EXPECT_TRUE(IsGeometryInPath(picked, "VEXPlane"));
  EXPECT_FALSE(IsGeometryInPath(picked, "VEXCurve"));
}

TEST_F(ModelServicesTest, InAnAssemblyPathsStartWithIt) {
  VEXBaseUnknown* part = driver.Document()->GetPartContainer()->GetPart();
  const auto assembly = VEXVar<Assembly>::Take(new Assembly(part));
  // From here on paths begin at the assembly, which makes three elements: assembly, part and
  // feature.
  driver.Editor()->SetActiveObject(assembly);
  const auto path = VEXPathElement_var::Take(BuildPathFromSpec(plate));
  ASSERT_EQ(path->GetSize(), 3); // without the document
  EXPECT_EQ(path->GetElement(1), assembly->GetImpl());
  EXPECT_EQ(path->GetElement(2), part);
  driver.Look({0, 0, -1}, {0, 1, 0});
  driver.Click(VEXSpot(2, 2, 5));
  const VEXPathElement_var picked(selection->GetElement(1));
  VEXCell_var cell;
  VEXBody_var found;
  GetBodyAndCellFromPath(picked, cell, found);
  selection->Empty();
  AddElementToCSO(plate, nullptr, cell);
  EXPECT_TRUE(selection->IsMember(picked));
  selection->Empty();
  // The assembly is a local object and the editor outlives it, so the part becomes active again
  // first.
  driver.Editor()->SetActiveObject(part);
}

TEST_F(ModelServicesTest, ListsOfTheSelectionGoInStep) {
  VEXISpecObject_var patch = Patch();
  AddElementToCSO(plate, nullptr, CellsOf(body, 1)[3]);
  AddElementToCSO(patch);
  VEXISpecObject_var point = VEXIPHKFactory_var(driver.Document()->GetPartContainer())->CreatePoint({}, {}, {});
  AddElementToCSO(point);
  VEXListValVEXISpecObject_var features;
  VEXListPtrVEXBody bodies;
  VEXListPtrVEXCell cells;
  VEXListPtrVEXGeometry geometries;
  VEXListPtrVEXPathElement paths;
  // Three elements are selected and two are found, for the point gives no entry here. The edge
  // keeps its own dimension, and the whole patch comes in through its face.
  EXPECT_EQ(FindGeometryInCSO(nullptr, features, bodies, cells, geometries, 6, &paths), 2);
  for (const int size : {features.Size(), bodies.Size(), cells.Size(), geometries.Size(), paths.Size()})
    EXPECT_EQ(size, 2);
  EXPECT_EQ(cells[1]->GetDimension(), 1);
  EXPECT_EQ(cells[2]->GetDimension(), 2);
  EXPECT_EQ(features[2], patch);

  VEXListPtrVEXPathElement more;
  VEXListValVEXISpecObject_var owners;
  VEXListPtrVEXBody theirs;
  VEXListPtrVEXCell faces;
  EXPECT_EQ(FindTopologyInCSO(nullptr, more, owners, 2, theirs, faces, 4), 1); // the solid is no surface
  const GUID surfaces = VEXSurface::ClassId(), curves = VEXCurve::ClassId();
  VEXListPtrVEXGeometry objects;
  EXPECT_EQ(GetListOfObjectsInCSO(nullptr, objects, 2, &surfaces, &curves), 2);
  const GUID any = VEXISpecObject::ClassId(), sheets = VEXIMfBiDimResult::ClassId();
  // A point is a feature as well, so three objects come back where surfaces and curves gave two.
  // The patch, selected second, stays in second place.
  EXPECT_EQ(GetListOfObjectsInCSO(nullptr, objects, 2, &any, &sheets), 3); // features too, each once
  EXPECT_EQ(static_cast<VEXBaseUnknown*>(objects[2]), patch->GetImpl());
}

TEST_F(ModelServicesTest, ABodyIsSelectedByItsFaces) {
  // With neither cell nor dimension given, the body stands for its faces, not for its edges or for
  // itself.
  AddElementToCSO(plate, body);
  EXPECT_EQ(selection->GetSize(), CellsOf(body, 2).Size());
}

TEST_F(ModelServicesTest, APickedFaceBecomesAFeatureOfItsOwn) {
  VEXBaseUnknown_var face = VEXBaseUnknown_var::Take(VEXISubElements_var(plate)->GetSubElement(CellsOf(body, 2)[1]));
  const auto path = VEXPathElement_var::Take(VEXIPathAccess_var(face)->GetPath());
  VEXISpecObject_var extracted, support;
  unsigned char created = 0;
  // A face of the plate is no feature yet, so one is made, and created tells the caller so. For
  // the path of a whole feature further down, that feature itself comes back and created returns
  // to 0.
  ASSERT_EQ(GetSpecFromPath(path, extracted, support, created), S_OK);
  EXPECT_EQ(created, 1);
  EXPECT_EQ(support, plate);
  EXPECT_TRUE(VEXIMfBiDimResult_var(extracted));
  VEXISpecObject_var patch = Patch();
  const auto whole = VEXPathElement_var::Take(BuildPathFromSpec(patch));
  ASSERT_EQ(GetSpecFromPath(whole, extracted, support, created), S_OK);
  EXPECT_EQ(created, 0);
  EXPECT_EQ(extracted, patch);
}

TEST_F(ModelServicesTest, TheRimOfADiscIsNotTheDisc) {
  const gp_Circ rim(gp_Ax2(gp_Pnt(50, 0, 0), gp::DZ()), 10);
  const TopoDS_Wire wire = BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(rim));
  const VEXISpecObject_var disc = driver.Add(VEXBodyOf(driver.Factory(), BRepBuilderAPI_MakeFace(wire).Shape()));
  const VEXBaseUnknown_var edge =
      VEXBaseUnknown_var::Take(VEXISubElements_var(disc)->GetSubElement(CellsOf(FindBodyInSpec(disc), 1)[1]));
  const auto path = VEXPathElement_var::Take(VEXIPathAccess_var(edge)->GetPath());
  VEXISpecObject_var extracted, support;
  unsigned char created = 0;
  ASSERT_EQ(GetSpecFromPath(path, extracted, support, created), S_OK);
  EXPECT_EQ(created, 1);
  // The rim is a closed edge, which could also bound a face; dimension 1 shows that the edge was
  // extracted and neither the disc nor a filled rim.
  EXPECT_EQ(FindBodyInSpec(extracted)->GetDimension(), 1);
}

TEST_F(ModelServicesTest, FeaturesAreShownHiddenAndModifiable) {
  const VEXIVisProperties_var properties(plate);
  // show starts as shown, so a feature reads as visible if GetShow leaves the value untouched.
  const auto isHidden = [&] {
    VEXVisPropertiesValues values;
    VEXShowAttribut show = VEXShown;
    properties->GetPropertiesAtt(values, VEXIVisProperties::Show);
    values.GetShow(show);
    return show == VEXHidden;
  };
  HideSpec(plate);
  EXPECT_TRUE(isHidden());
  driver.Look({0, 0, -1}, {0, 1, 0});
  driver.Click(VEXSpot(2, 2, 5));
  EXPECT_EQ(selection->GetSize(), 0);
  ShowSpec(plate);
  EXPECT_FALSE(isHidden());

  ErrorType error;
  EXPECT_EQ(IsFeatureModifiable(plate, error), 1);
  EXPECT_EQ(IsBodyModifiable(plate), 1);
  // The reasons are tried one at a time. The property is cleared before isDatum is set to 0, or
  // the first reason could hide the second.
  Own(plate)->properties["datum_with_bridge"] = 1;
  EXPECT_EQ(IsFeatureModifiable(plate, error), 0);
  EXPECT_EQ(error, ErrorType::DatumSharedWithSeveralDocuments);
  Own(plate)->properties.clear();
  Own(plate)->isDatum = 0;
  EXPECT_EQ(IsFeatureModifiable(plate, error), 0);
  EXPECT_EQ(error, ErrorType::DatumIsAResultFeature);
  const auto other = VEXDocument_var::Take(VEXDocument::CreatePart("Other"));
  const VEXISpecObject_var stranger = VEXIPHKFactory_var(other->GetPartContainer())->CreatePoint({}, {}, {});
  EXPECT_EQ(IsFeatureModifiable(stranger, error), 0);
  EXPECT_EQ(error, ErrorType::DatumNotInTheActivePart);
}

TEST_F(ModelServicesTest, AFeatureThatOutlivesItsPartHasNothingToShow) {
  // Not const, since the document is let go further down. The handles on feature, body and edge
  // keep these alive beyond it, and the calls after that meet a feature without its part.
  auto other = VEXDocument_var::Take(VEXDocument::CreatePart("Other"));
  const VEXISpecObject_var left = VEXIPHKFactory_var(other->GetPartContainer())
                                      ->CreateDatum(VEXBodyOf(other->GetGeoFactory(), bodies::Plate(1, 1)));
  const VEXBody_var skin = FindBodyInSpec(left);
  const VEXEdge_var edge = dynamic_cast<VEXEdge*>(CellsOf(skin, 1)[1]);
  other = VEXDocument_var();
  VEXKyDiscretiseOper points;
  points.AddElement(left);
  VEXTopData data;
  VEXMathPoint beside;
  EXPECT_EQ(GetPointClosestToEdgeAndOnFace(driver.Factory(), &data, edge, skin, beside), E_FAIL);
}

TEST_F(ModelServicesTest, AnAnalysisIsHiddenWithItsRoot) {
  VEXPartContainer* container = driver.Document()->GetPartContainer();
  const VEXISpecObject_var root(container->Create(*VEXStartUp::Find("KyDynAnalysisRootNodeFeature"), "Analyses"));
  const VEXISpecObject_var analysis = Patch();
  // Starts at the opposite of what is expected, so a call that leaves it alone would be caught.
  VEXShowAttribut show = VEXHidden;
  EXPECT_EQ(GetAnalysisShowAttribute(analysis, show), S_OK);
  EXPECT_EQ(show, VEXShown);
  // As a child of the root the analysis is reported hidden when the root is, though it is not
  // hidden itself.
  Own(analysis)->SetFather(Own(root));
  HideSpec(root);
  EXPECT_EQ(GetAnalysisShowAttribute(analysis, show), S_OK);
  EXPECT_EQ(show, VEXHidden);
  show = VEXShown;
  EXPECT_EQ(GetAnalysisRootNodeShowAttribute(show), S_OK);
  EXPECT_EQ(show, VEXHidden);
  ShowSpec(root);
  // The other way round: the root is visible again and the analysis is hidden by its own setting.
  HideSpec(analysis);
  EXPECT_EQ(GetAnalysisShowAttribute(analysis, show), S_OK);
  EXPECT_EQ(show, VEXHidden);
  ShowSpec(analysis);
  Own(analysis)->SetFather(nullptr);
  // Without a father the analysis is not reported as shown, although it was just made visible;
  // show still held hidden on entry.
  EXPECT_EQ(GetAnalysisShowAttribute(analysis, show), S_OK);
  EXPECT_EQ(show, VEXHidden);
  EXPECT_EQ(GetAnalysisShowAttribute({}, show), S_OK);
}

TEST_F(ModelServicesTest, FeaturesAreEqualWhenTheyShareTheirCells) {
  VEXBody* same = driver.Factory()->CreateBody();
  // The twin gets the very domains of the plate, not copies, so both bodies consist of the same
  // cells. That sharing is what makes the features equal.
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    same->AddDomain(body->GetDomain(i));
  const VEXISpecObject_var twin = driver.Add(same);
  EXPECT_EQ(IsEqualTo(plate, twin), 1);
  EXPECT_EQ(IsEqualTo(plate, Patch()), 0);
  EXPECT_EQ(IsEqualTo(plate, {}), 0);
  for (int dimension = 0; dimension <= 2; ++dimension)
    for (VEXCell* cell : CellsOf(body, dimension)) {
      VEXCell_var given = cell, found;
      VEXNamingReference* label = nullptr;
      // There and back: a label made from a vertex, edge or face must lead to that same cell. A
      // cell of another body gets no label.
      ASSERT_EQ(GetLabelFromElement(plate, given, label), 1);
      EXPECT_EQ(GetElementFromLabel(plate, label, found), 1);
      EXPECT_EQ(found, given);
    }
  VEXCell_var stranger = CellsOf(FindBodyInSpec(Patch()), 2)[1];
  VEXNamingReference* label = nullptr;
  EXPECT_EQ(GetLabelFromElement(plate, stranger, label), 0);
}

TEST_F(ModelServicesTest, AnExtractedBorderLiesOnItsSurface) {
  const VEXISpecObject_var patch = Patch(), wire = driver.AddCurve({{0, 0, 3}, {10, 0, 3}});
  const VEXBaseUnknown_var border =
      VEXBaseUnknown_var::Take(VEXISubElements_var(patch)->GetSubElement(CellsOf(FindBodyInSpec(patch), 1)[2]));
  const auto path = VEXPathElement_var::Take(VEXIPathAccess_var(border)->GetPath());
  VEXISpecObject_var extracted, support = plate;
  ASSERT_EQ(GetSpecFromPath(path, extracted), S_OK);
  EXPECT_EQ(IsLyingOn(extracted), 1);
  EXPECT_EQ(GetSupport(extracted, support), S_OK);
  // The support is not the patch itself but a feature that refers to it, so one more step leads
  // there.
  EXPECT_EQ(VEXIMfBRep_var(support)->GetSupport(), patch);
  VEXGeometry* geometry = nullptr;
  EXPECT_EQ(GetGeometryFromSpec(extracted, geometry), S_OK);
  EXPECT_TRUE(dynamic_cast<VEXPCurve*>(geometry)); // not the curve that gathers it

  EXPECT_EQ(IsLyingOn(wire), 0);
  EXPECT_EQ(GetSupport(wire, support), E_FAIL);
  // A failed call clears the support found before instead of leaving it to be used by mistake.
  EXPECT_FALSE(support);
  EXPECT_EQ(GetGeometryFromSpec(wire, geometry), E_INVALIDARG); // not null on entry
  geometry = nullptr;
  EXPECT_EQ(GetGeometryFromSpec(plate, geometry), S_OK);
  EXPECT_FALSE(geometry); // of several faces none stands for all
  EXPECT_EQ(GetGeometryFromSpec({}, geometry), E_INVALIDARG);
}

TEST_F(ModelServicesTest, ADeactivatedFeatureShowsNothingUnlessItHasAMainInput) {
  VEXStartUp& type = VEXStartUp::Declare("TestUser", "Test.feat").Attribute("Input", 23, 1);
  for (const bool hasInput : {false, true}) {
    const VEXSpecObject_var feature = driver.Document()->GetPartContainer()->Create(type, "");
    const VEXISpecObject_var given(feature);
    feature->SetBody(FindBodyInSpec(Patch()));
    if (hasInput)
      feature->GetAttribute("Input")->values = {plate};
    EXPECT_EQ(ComputeDeactivatedBuild(given), E_FAIL); // it is active
    feature->isInactive = 1;
    EXPECT_EQ(ComputeDeactivatedBuild(given), S_OK);
    // Without input the deactivated feature loses the body it was given; with the plate as input
    // it still has one.
    EXPECT_EQ(FindBodyInSpec(given) != nullptr, hasInput);
  }
  EXPECT_EQ(ComputeDeactivatedBuild({}), E_FAIL);
}

TEST_F(ModelServicesTest, TheHighestDimensionCounts) {
  const VEXIPHKFactory_var shapes(driver.Document()->GetPartContainer());
  VEXListValVEXISpecObject_var features;
  EXPECT_EQ(GetMaxDimensionListeSpecs(features), -1);
  VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(driver.Factory());
  VEXCldBody* scans = clouds->CreateCldBody(nullptr);
  VEXCldScan* scan = clouds->CreateCldScan(scans);
  scan->AddPoint(1, 2, 3);
  scan->Close();
  scans->AddCell(scan);
  const VEXGeometry_var cloud = VEXGeometry_var::Take(new VEXCloudOfPoints(VEXMathSetOfPointsND(3)));
  // Sorted by rising dimension: the list grows by one feature a step, and the newest one must set
  // the maximum. A cloud at 1.8 thus counts above a curve and below a sheet, and a plane at 2.1
  // comes between sheet and solid.
  const std::pair<VEXISpecObject_var, double> steps[] = {
      {shapes->CreatePoint({}, {}, {}), 0},
      {driver.Add(scans), 0.5},
      {driver.AddCurve({{0, 0, 0}, {1, 0, 0}}), 1},
      {shapes->CreateDatum(cloud), 1.8},
      {Patch(), 2},
      {shapes->CreatePlane({}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0)), 2.1},
      {plate, 3}};
  for (const auto& [feature, dimension] : steps) {
    features.Append(feature);
    EXPECT_EQ(GetMaxDimensionListeSpecs(features), dimension);
  }
}

TEST_F(ModelServicesTest, DuplicatesLeaveTheOriginalAlone) {
  for (const VEXISpecObject_var& feature : {Patch(), plate}) {
    VEXBody* const original = FindBodyInSpec(feature);
    // Body and cell go in as the originals and come out as their counterparts in the copy, which
    // is why the originals are kept in separate constants.
    VEXBody* copy = original;
    VEXCell* cell = CellsOf(original, 2)[1];
    VEXGeometry* geometry = cell->GetGeometry();
    VEXCell* const was = cell;
    DuplicateBody(driver.Factory(), copy, cell, geometry);
    EXPECT_NE(copy, original);
    EXPECT_NE(cell, was);
    EXPECT_TRUE(cell->BelongsTo(copy));
    EXPECT_EQ(cell->GetGeometry(), geometry);
    EXPECT_EQ(CellsOf(copy, 2).Size(), CellsOf(original, 2).Size());
  }
}

TEST_F(ModelServicesTest, APointIsCopiedToo) {
  const VEXTemporary<VEXBody> point(CreateVertexFromPoint(driver.Factory()->CreatePoint({1, 2, 3})));
  for (const bool withCell : {false, true}) {
    VEXBody* copy = point;
    // A cell that is null on entry stays null, while a given vertex is replaced by the one in the
    // copy.
    VEXCell* cell = withCell ? CellsOf(point, 0)[1] : nullptr;
    VEXGeometry* geometry = nullptr;
    DuplicateBody(driver.Factory(), copy, cell, geometry);
    ASSERT_TRUE(copy);
    EXPECT_NE(copy, point);
    EXPECT_EQ(cell, withCell ? CellsOf(copy, 0)[1] : nullptr);
    EXPECT_EQ(GetPointFromBody(copy)->GetMathPoint().z, 3);
  }
}

TEST_F(ModelServicesTest, CopiesKeepWhatTheGivenCellIsNotPartOf) {
  VEXGeoFactory* factory = driver.Factory();
  const TopoDS_Edge ring = BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 5));
  const TopoDS_Face disc = BRepBuilderAPI_MakeFace(BRepBuilderAPI_MakeWire(ring));
  TopoDS_Compound mixed;
  BRep_Builder().MakeCompound(mixed);
  BRep_Builder().Add(mixed, disc);
  BRep_Builder().Add(mixed, BRepBuilderAPI_MakeEdge(gp_Pnt(20, 0, 0), gp_Pnt(30, 0, 0)).Edge());
  // Each given cell is of lower dimension than its body or only one piece of it. In mixed, the
  // free edge from x = 20 to 30 has no link with the given face, so copying from the face outward
  // would lose it.
  const struct {
    TopoDS_Shape shape;
    int dimension;
  } cases[] = {{disc, 1}, {ring, 0}, {mixed, 2}, {BRepPrimAPI_MakeSphere(5).Shape(), 2}};
  for (const auto& c : cases) {
    VEXBody* const original = VEXBodyOf(factory, c.shape);
    VEXBody* copy = original;
    VEXCell* cell = CellsOf(original, c.dimension)[1];
    VEXGeometry* geometry = nullptr;
    DuplicateBody(factory, copy, cell, geometry);
    ASSERT_NE(copy, original);
    EXPECT_TRUE(cell->BelongsTo(copy));
    for (int dimension = 0; dimension <= 3; ++dimension)
      EXPECT_EQ(CellsOf(copy, dimension).Size(), CellsOf(original, dimension).Size());
  }
}

TEST_F(ModelServicesTest, BodiesComeApartAndTogetherAgain) {
  VEXTopData data;
  VEXListPtrVEXBody parts;
  EXPECT_EQ(DisassembleBody(driver.Factory(), &data, body, parts, 0), S_OK);
  // Each face becomes a body with borders of its own, so an edge between two faces exists twice
  // until they are joined.
  EXPECT_EQ(parts.Size(), CellsOf(body, 2).Size());
  VEXBody* joined = nullptr;
  EXPECT_EQ(GetAssembledBody(driver.Factory(), &data, parts, joined, 1, 0), S_OK);
  ASSERT_TRUE(joined);
  EXPECT_EQ(CellsOf(joined, 1).Size(), CellsOf(body, 1).Size());  // borders are shared again
  EXPECT_EQ(RemoveBody(driver.Factory(), &data, joined), E_FAIL); // without a journal
  VEXHDKJournalList journal;
  data.SetJournal(&journal);
  EXPECT_EQ(RemoveBody(driver.Factory(), &data, joined), S_OK);
}

TEST_F(ModelServicesTest, OnlyBodiesOfOneGeometryDeformAsAWhole) {
  ErrorType error;
  EXPECT_EQ(CheckBodyDeformation(nullptr, nullptr, error), 0);
  EXPECT_EQ(error, ErrorType::NoElement);
  EXPECT_EQ(CheckBodyDeformation(body, nullptr, error), 0);
  EXPECT_EQ(error, ErrorType::MultiFacesBodyWithSeveralGeometry);
  EXPECT_EQ(CheckBodyDeformation(body, dynamic_cast<VEXEdge*>(CellsOf(body, 1)[1]), error), 0);
  EXPECT_EQ(error, ErrorType::EdgeOwnedByAMultiFaceBody);
  EXPECT_EQ(CheckBodyDeformation(FindBodyInSpec(Patch()), nullptr, error), 1);
  EXPECT_EQ(error, ErrorType::None);
}

TEST_F(ModelServicesTest, ABorderOfOneFaceGetsASplineOnTheSurface) {
  const VEXBody* patch = FindBodyInSpec(Patch());
  auto* face = dynamic_cast<VEXFace*>(CellsOf(patch, 2)[1]);
  auto* edge = dynamic_cast<VEXEdge*>(CellsOf(patch, 1)[1]);
  const VEXMathPoint start = edge->GetStartVertex()->GetMathPoint(), end = edge->GetEndVertex()->GetMathPoint();
  VEXCrvParam from, to;
  EXPECT_EQ(ReplaceEdgeCurve(driver.Factory(), face, edge, from, to), 1);
  // The edge's own curve gathers others, so the spline is found behind it through GetNext.
  EXPECT_TRUE(dynamic_cast<VEXPNurbs*>(edge->GetCurve()->GetNext()));
  EXPECT_LT(edge->GetStartVertex()->GetMathPoint().DistanceTo(start), 1e-9);
  EXPECT_LT(edge->GetEndVertex()->GetMathPoint().DistanceTo(end), 1e-9);
  EXPECT_EQ(ReplaceEdgeCurve(driver.Factory(), face, edge, from, to), 0); // is one already
  for (VEXCell* cell : CellsOf(body, 1)) { // between two faces, or a seam: the other side needs its own
    int count = 0;
    auto* shared = dynamic_cast<VEXEdge*>(cell);
    // GetFaces hands over an array that the caller must delete, hence the unique_ptr.
    const std::unique_ptr<VEXFace*[]> faces(GetFaces(shared, body, count));
    ASSERT_GE(count, 1);
    EXPECT_EQ(ReplaceEdgeCurve(driver.Factory(), faces[0], shared, from, to), 0);
  }
}

TEST_F(ModelServicesTest, AnEdgeTakesOnlyCurvesThatRunItsWayOnTheFace) {
  // The area is measured within the borders, so an edge that runs the wrong way or misses the
  // surface shows up in it.
  const auto area = [](const VEXFace* face) {
    GProp_GProps properties;
    BRepGProp::SurfaceProperties(VEXShape(face), properties);
    return properties.Mass();
  };
  // A circle that starts at a quarter turn and ends beyond a full one.
  const TopoDS_Edge ring = BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 5), M_PI / 2, M_PI * 5 / 2);
  const VEXBody* disc =
      VEXBodyOf(driver.Factory(), BRepBuilderAPI_MakeFace(gp_Pln(), BRepBuilderAPI_MakeWire(ring)).Face());
  auto* face = dynamic_cast<VEXFace*>(CellsOf(disc, 2)[1]);
  VEXCrvParam from, to;
  EXPECT_EQ(ReplaceEdgeCurve(driver.Factory(), face, dynamic_cast<VEXEdge*>(CellsOf(disc, 1)[1]), from, to), 1);
  // A disc of radius 5 has 25 pi, about 78.54. The spline only comes close to the circle, hence a
  // coarser tolerance than the 1e-6 for straight borders.
  EXPECT_NEAR(area(face), 25 * M_PI, 1e-3);

  const VEXBody* patch = FindBodyInSpec(Patch());
  face = dynamic_cast<VEXFace*>(CellsOf(patch, 2)[1]);
  VEXSurface *surface = face->GetSurface(), *other = VEXVar<VEXSurface>(Patch(5));
  for (VEXCell* cell : CellsOf(patch, 1)) {
    auto* edge = dynamic_cast<VEXEdge*>(cell);
    const VEXMathPoint p = edge->GetStartVertex()->GetMathPoint(), q = edge->GetEndVertex()->GetMathPoint();
    const auto replace = [&](VEXSurface* on, const VEXMathPoint& a, const VEXMathPoint& b, bool backwards) {
      // The patch is 10 wide and its parameters run from 0 to 1: the corner (10, 0) has the
      // parameters (1, 0).
      VEXPNurbs* curve = CreatePNurbsCurve(driver.Factory(), on->CreateParam(a.x / 10, a.y / 10),
                                           on->CreateParam(b.x / 10, b.y / 10), on, 3);
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      // Backwards, the limits swap: the curve drawn from q to p then starts at p and ends at q as
      // the edge does, but is run through against its own direction.
      VEXCrvParam start = backwards ? limits.GetHigh() : limits.GetLow(),
                  end = backwards ? limits.GetLow() : limits.GetHigh();
      return ReplaceEdgeCurve(driver.Factory(), face, edge, start, end, curve);
    };
    // Refusals come first because the accepted curve changes the edge. The reversed curve has the
    // right ends but the wrong direction, and the other one lies on a surface 5 above the face.
    EXPECT_EQ(replace(surface, q, p, true), 0);
    EXPECT_EQ(replace(other, p, q, false), 0);
    EXPECT_EQ(replace(surface, p, q, false), 1);
    EXPECT_NEAR(area(face), 100, 1e-6);
  }
}

TEST_F(ModelServicesTest, BordersOfAFilletLeadToTheFacesBesideIt) {
  VEXGeoFactory* factory = driver.Factory();
  VEXStartUp& type = VEXStartUp::Declare("TestFillet", "Test.feat").Attribute("Input", 23, 1);
  const VEXSpecObject_var fillet = driver.Document()->GetPartContainer()->Create(type, "");
  fillet->GetAttribute("Input")->values = {plate};
  // A ribbon of 1 by 9 with four edges and four corners. Edges 1 and 3 lie opposite each other,
  // and each comes from another face of the plate.
  VEXBody* ribbon = VEXBodyOf(factory, BRepBuilderAPI_MakeFace(gp_Pln(), 0, 1, 0, 9).Face());
  const VEXListPtrVEXCell edges = CellsOf(ribbon, 1), corners = CellsOf(ribbon, 0), beside = CellsOf(body, 2);
  const VEXHDKJournalInfo label(7);
  VEXHDKJournalList journal;
  for (const int i : {1, 3}) {
    journal.ReportCreation(beside[i], edges[i], &label);
    journal.ReportCreation(beside[i], corners[i], &label);
  }
  fillet->SetBody(ribbon, &journal);

  VEXTopData data;
  VEXListPtrVEXCell neighbours, borders;
  VEXListPtrVEXDomain domains;
  const VEXISpecObject_var feature(fillet);
  EXPECT_EQ(GetEdgeFilletData(factory, &data, feature, neighbours, borders, domains), S_OK);
  ASSERT_EQ(neighbours.Size(), 2);
  ASSERT_EQ(borders.Size(), 2);
  ASSERT_EQ(domains.Size(), 2); // they do not touch
  for (const int i : {1, 2}) {
    EXPECT_EQ(neighbours[i], beside[2 * i - 1]);
    EXPECT_EQ(borders[i], edges[2 * i - 1]);
    EXPECT_EQ(domains[i]->GetCell(1), borders[i]);
  }

  VEXListValVEXISpecObject_var features;
  features.Append(feature);
  VEXListPtrVEXCell cells = edges, kept, removed;
  // Four edges and four corners make eight cells. Edges 1 and 3 carry the same name, so one goes
  // and seven are kept.
  cells.Append(corners);
  EXPECT_EQ(RemoveDuplicateCellsWithSameGenericNaming(cells, features, kept, removed), S_OK);
  ASSERT_EQ(removed.Size(), 1); // of the edges, the one nearer the end stays; corners are no duplicates
  EXPECT_EQ(removed[1], edges[1]);
  EXPECT_EQ(kept.Size(), 7);
  EXPECT_EQ(cells.Size(), 7);
}

TEST_F(ModelServicesTest, CrossingsAreCountedCommonEndsAreNot) {
  const auto edgeOf = [&](std::vector<VEXMathPoint> poles) {
    return dynamic_cast<VEXEdge*>(CellsOf(FindBodyInSpec(driver.AddCurve(poles)), 1)[1]);
  };
  VEXEdge* edge = edgeOf({{0, 0, 0}, {10, 0, 0}});
  VEXListPtrVEXEdge others;
  others.Append(edgeOf({{10, 0, 0}, {10, 10, 0}}));
  EXPECT_EQ(GetNumberOfIntersections(driver.Factory(), edge, &others), 0);
  others.Append(edgeOf({{5, -5, 0}, {5, 5, 0}}));
  EXPECT_EQ(GetNumberOfIntersections(driver.Factory(), edge, &others), 1);
  // Starts and ends at y = -5 and rises above 0 in between, so it crosses twice: 1 + 2 = 3.
  others.Append(edgeOf({{1, -5, 0}, {5, 20, 0}, {9, -5, 0}}));
  EXPECT_EQ(GetNumberOfIntersections(driver.Factory(), edge, &others), 3);
  EXPECT_EQ(GetNumberOfIntersections(driver.Factory(), nullptr, &others), -1);
  VEXListPtrVEXEdge loop; // one vertex is both its ends
  loop.Append(edgeOf({{5, 0, 0}, {9, -9, 0}, {20, 0, 0}, {9, 9, 0}, {5, 0, 0}}));
  // The edge starts within the loop and leaves it once on the far side, at a place that is no end
  // of either.
  VEXEdge* fromInside = edgeOf({{9, 0, 0}, {30, 0, 0}});
  EXPECT_EQ(GetNumberOfIntersections(driver.Factory(), fromInside, &loop), 1);
}

TEST(IconServicesTest, VariantsAreNamedAndFoundAlongTheFolders) {
  for (const auto& [type, name] : {std::pair(VEXKyPlainIcon, "I_KyError.bmp"),
                                   {VEXKyP2Icon, "I_KyErrorP2.bmp"},
                                   {VEXKyFIcon, "IF_KyError.bmp"},
                                   {VEXKyPIcon, "IP_KyError.bmp"}})
    EXPECT_EQ(BuildIconName("I_KyError.bmp", type), VEXString(name));
  EXPECT_EQ(BuildIconName("plain", VEXKyP2Icon), VEXString("plain"));
  unsetenv("VEXGraphicPath");
  // With no folder to search, the plain name comes back, not the variant asked for.
  EXPECT_EQ(FindImagePath("I_A.bmp", VEXKyPIcon), VEXString("I_A.bmp"));
  // The process number keeps runs at the same time out of each other's folders.
  const auto root = std::filesystem::temp_directory_path() / ("icons-" + std::to_string(getpid()));
  for (const char* folder : {"one", "two"}) {
    std::filesystem::create_directories(root / folder / "normal");
    std::ofstream(root / folder / "normal" / "IP_A.bmp") << "x";
  }
  setenv("VEXGraphicPath", ((root / "one").string() + ":" + (root / "two").string()).c_str(), 1);
  // Both folders hold the file; the first in the list wins, and the search looks into normal below
  // it.
  EXPECT_EQ(FindImagePath("I_A.bmp", VEXKyPIcon), VEXString((root / "one/normal/IP_A.bmp").c_str()));
  EXPECT_EQ(FindImagePath("I_A.bmp", VEXKyFIcon), VEXString("I_A.bmp"));
  // 300 characters are too many for a prefix, and the answer is an empty string rather than a cut
  // one.
  EXPECT_TRUE(AddPrefix(std::string(300, 'a').c_str(), "folder").IsEmpty());
  // The variable belongs to the whole process and would lead later tests to a removed folder.
  unsetenv("VEXGraphicPath");
  std::filesystem::remove_all(root);
}
