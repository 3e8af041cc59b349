/*
 * Checks what a part holds after files are opened, geometry is added, and steps are undone and
 * redone. One way in is a shape written to a file and opened by the driver, giving features whose
 * bodies, cells and drawn items are inspected; the other is geometry added directly. Leftovers are
 * found by counting objects in the factory, features in a document or items drawn in the view.
 * Changes run inside an event scope, with a new transaction where the test needs a step of its
 * own.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakePolygon.hxx>
#include <TopoDS_Compound.hxx>
#include <fstream>

#include "../modeler/topology/Bodies.h"
#include "LifeCycleObject.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXFace.h"
#include "VEXFeatureTypes.h"
#include "VEXI3DGeoVisu.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfTriDimResult.h"
#include "VEXISubElements.h"
#include "VEXSpecObject.h"
#include "VEXSurfacicRep.h"

namespace {

// The cast is unchecked, so it holds only for features implemented by VEXSpecObject.
const VEXBody* BodyOf(const VEXISpecObject_var& feature) {
  return static_cast<VEXSpecObject*>(feature->GetImpl())->GetBody();
}

/// All that a body says about its cells: the objects in order, and the numbers.
class Answers {
public:
  // Asks the cells first and the picture afterwards, in a fixed order, so that two instances for
  // the same feature can be compared element by element.
  explicit Answers(const VEXISpecObject_var& feature) : _body(BodyOf(feature)), _parts(feature) {
    VEXListPtrVEXCell cells;
    _body->GetAllCells(cells);
    for (VEXCell* cell : cells)
      Ask(cell);
    const VEXI3DGeoVisu_var shown(feature);
    // Cast as a reference, so a picture of another type throws instead of giving a null pointer
    // that is used below.
    const auto* rep = &dynamic_cast<VEXSurfacicRep&>(*shown->GiveRep());
    for (const int kind : {VEXSurfacicRep::Face, VEXSurfacicRep::FaceBorder})
      for (int i = 0; i < rep->GeomNumberOfElt(kind); ++i)
        objects.push_back(rep->GeomElt(kind, i)->GetModelObject());
  }

  // Addresses for comparing only. Nothing is kept alive by them, so they must not be followed
  // later.
  std::vector<const void*> objects;
  std::vector<double> numbers;
  int faces = 0;

private:
  void Ask(VEXCell* cell) {
    for (const auto& border : cell->GetBorders())
      objects.push_back(border.cell);
    VEXListPtrVEXCell users;
    cell->GetUsers(_body, users);
    objects.insert(objects.end(), users.begin(), users.end());
    objects.push_back(cell->GetGeometry());
    // The handle ends with the statement and only the address stays. Equal lists therefore mean
    // that asking again gave the same object at the same address.
    objects.push_back(VEXBaseUnknown_var::Take(_parts->GetSubElement(cell)));
    if (auto* face = dynamic_cast<VEXFace*>(cell))
      AskFace(face);
    if (auto* edge = dynamic_cast<VEXEdge*>(cell)) {
      VEXCrvParam start, end;
      edge->GetParams(start, end);
      numbers.insert(numbers.end(), {start.GetParam(), end.GetParam(), edge->GetLength()});
    }
  }

  void AskFace(VEXFace* face) {
    ++faces;
    VEXSurLimits limits;
    face->GetLimits(limits);
    double box[4];
    limits.GetExtremities(box[0], box[1], box[2], box[3]);
    numbers.insert(numbers.end(), box, box + 4);
    for (const auto& border : face->GetBorders()) {
      auto* edge = dynamic_cast<VEXEdge*>(border.cell);
      // Null when no other face lies across the edge. On a cylinder, for example, the seam has the
      // same face on both sides, so its users are 1 and not 2.
      VEXFace* neighbour = face->GetNeighbour(edge, _body);
      VEXListPtrVEXCell users;
      edge->GetUsers(_body, users);
      EXPECT_EQ(users.Size(), neighbour ? 2 : 1); // the body is closed; a seam has the same face on both sides
      objects.push_back(neighbour);
      objects.push_back(edge->GetPCurve(face));
    }
  }

  const VEXBody* _body;
  VEXISubElements_var _parts;
};

} // namespace

TEST(Part, ALargeBodyAnswersTheSameTwiceAndLeavesNothingBehind) {
  const bodies::File file(bodies::Plate(10, 10));
  // Held outside the block, so that the objects can still be counted once the driver is gone.
  VEXGeoFactory_var factory;
  {
    VEXDriver driver;
    factory = driver.Factory();
    const std::vector<VEXISpecObject_var> features = driver.Open(file.name);
    ASSERT_EQ(features.size(), 1u);
    // Two rounds over the same feature; a difference would mean that cells or geometry are made
    // anew each time they are asked for.
    const Answers first(features[0]), second(features[0]);
    EXPECT_GT(first.faces, 200);
    EXPECT_EQ(first.objects, second.objects);
    EXPECT_EQ(first.numbers, second.numbers);
    EXPECT_GT(driver.View()->GetCore()->GetDrawnItems().size(), 400u); // faces and edges
  }
  EXPECT_EQ(factory->GetNumberOfObjects(), 0);
}

TEST(Part, AFileGivesAFeatureForEachSolidAndEachConnectedSet) {
  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeCompound(all);
  // Two connected edges that make a single feature. Wire, face and box lie apart from each other.
  builder.Add(all, BRepBuilderAPI_MakePolygon(gp_Pnt(0, 0, 9), gp_Pnt(5, 0, 9), gp_Pnt(5, 5, 9)).Wire());
  builder.Add(all, BRepBuilderAPI_MakeFace(gp_Pln(), 20, 30, 0, 10).Face());
  builder.Add(all, BRepPrimAPI_MakeBox(5, 5, 5).Solid());
  const bodies::File file(all);
  VEXDriver driver;
  const std::vector<VEXISpecObject_var> features = driver.Open(file.name);
  ASSERT_EQ(features.size(), 3u);
  // The order is solid, surface, curve, although the shapes were added the other way round.
  EXPECT_TRUE(VEXVar<VEXIMfTriDimResult>(features[0]));
  EXPECT_TRUE(VEXVar<VEXIMfBiDimResult>(features[1]));
  EXPECT_TRUE(VEXVar<VEXIMfMonoDimResult>(features[2]));
}

TEST(Part, AnEmptySolidIsNoFeature) {
  TopoDS_Solid empty;
  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeSolid(empty);
  builder.MakeCompound(all);
  builder.Add(all, empty);
  VEXDriver driver;
  // The temporary file object lasts until the end of the full expression, so its name can be used
  // throughout the call.
  EXPECT_THROW(driver.Open(bodies::File(all).name), VEXError);
  builder.Add(all, BRepPrimAPI_MakeBox(5, 5, 5).Solid());
  // The empty solid is still in the compound, but beside a real one it is passed over without an
  // error.
  EXPECT_EQ(driver.Open(bodies::File(all).name).size(), 1u);
}

TEST(Part, WhatLeavesThePartLeavesPictureAndSelection) {
  VEXDriver driver;
  const auto number = [&] { return driver.View()->GetCore()->GetDrawnItems().size(); };
  // Makes each act a step of its own, so that one undo takes back just that act.
  const auto step = [](auto act) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    act();
  };
  const VEXMathGridOfPoints flat = [] {
    VEXMathGridOfPoints poles(2, 2);
    // Runs through the grid with i / 2 as row and i % 2 as column: i = 3 sets point (1, 1) to (10,
    // 10, 0).
    for (int i = 0; i < 4; ++i)
      poles.SetPoint(i / 2, i % 2, {10.0 * (i / 2), 10.0 * (i % 2), 0});
    return poles;
  }();
  VEXISpecObject_var sheet;
  step([&] { sheet = driver.AddSurface(flat); });
  driver.Look({0, 0, -1}, {0, 1, 0});
  const std::size_t shown = number();
  ASSERT_GT(shown, 0u);
  driver.Click({5, 5, 0});
  ASSERT_EQ(driver.Editor()->GetCSO()->GetSize(), 1);

  // The sheet is selected at this moment, so undoing its creation has to clear the selection and
  // the highlight as well as the picture.
  driver.Undo(); // of its creation
  EXPECT_EQ(number(), 0u);
  EXPECT_EQ(driver.Editor()->GetCSO()->GetSize() + driver.Editor()->GetHSO()->GetSize(), 0);
  driver.Redo();
  EXPECT_EQ(number(), shown);
  // Now the other way round: the removal is the step, so undo brings the sheet back and redo takes
  // it away.
  step([&] { LifeCycleObject_var(sheet)->remove(); });
  EXPECT_EQ(number(), 0u);
  driver.Undo();
  EXPECT_EQ(number(), shown);
  driver.Redo();
  EXPECT_EQ(number(), 0u);
}

TEST(Part, AClosedOneTakesOnlyItsOwnPartOfTheStepsAlong) {
  VEXDriver driver;
  const auto count = [](const VEXDocument* document) { return document->GetPartContainer()->GetFeatures().size(); };
  const std::size_t empty = count(driver.Document());
  const auto other = VEXDocument_var::Take(VEXDocument::CreatePart("Other"));
  auto opened = VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->GetPart()));
  VEXISpecObject_var curve;
  { // one step in both
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    curve = driver.AddCurve({{0, 0, 0}, {10, 0, 0}});
    other->GetPartContainer()->Create(VEXFeatureTypes::Datum(), "Curve");
  }
  // Closing drops only this document's share of the common step. The undo that follows takes back
  // the curve in the driver's part and leaves the closed document as it was.
  opened->Close();
  driver.Undo();
  EXPECT_EQ(count(driver.Document()), empty);
  EXPECT_EQ(count(other), empty + 1) << "it is closed";
  driver.Redo();

  opened = VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->GetPart()));
  driver.Start(new VEXCommand(nullptr, "InTheOtherPart"));
  {
    // The curve of the driver's part is removed while the other part is open and a command runs.
    // Closing the other part must neither take the removal back nor lose its step: the count stays
    // the same, and one undo restores the curve.
    const VEXEventScope event;
    LifeCycleObject_var(curve)->remove();
  }
  opened->Close();
  EXPECT_EQ(count(driver.Document()), empty);
  driver.Undo();
  EXPECT_EQ(count(driver.Document()), empty + 1);
}

TEST(Part, BadFilesAreRefusedAndAddNothing) {
  const bodies::File file(bodies::Plate(1, 1));
  std::ifstream in(file.name);
  const std::string whole((std::istreambuf_iterator<char>(in)), {});
  // Replaces the first match only. The line breaks in the patterns tie them to the start of a
  // line, and a 9 put before a count turns 12, say, into 912. A pattern that is not found fails
  // the test, since the file would be unspoilt.
  const auto with = [&whole](const std::string& old, const std::string& now) {
    std::string text = whole;
    const std::size_t at = text.find(old);
    EXPECT_NE(at, std::string::npos) << old;
    return at == std::string::npos ? now : text.replace(at, old.size(), now);
  };
  std::string offset = whole; // the first plane curve follows one that is none
  // The inner search finds the heading, the outer one the end of that line, and one further is the
  // first character of the first plane curve.
  offset[offset.find('\n', offset.find("\nCurve2ds ") + 1) + 1] = '9';
  VEXDriver driver;
  // Something is in the part beforehand, so the count also shows whether a failed opening takes
  // away what was there.
  driver.AddCurve({{0, 0, 0}, {10, 0, 0}});
  const int before = driver.Factory()->GetNumberOfObjects();
  const std::pair<const char*, std::string> cases[] = {
      {"empty", ""},
      {"foreign", "Dear reader,\n"},
      {"breaks off early", whole.substr(0, 200)},
      {"breaks off in the middle", whole.substr(0, whole.size() / 2)},
      {"breaks off at the end", whole.substr(0, whole.rfind('+'))},
      {"more curves than there are", with("\nCurves ", "\nCurves 9")},
      {"a number that is none", with("\nSurfaces ", "\nSurfaces x")},
      {"brings the kernel's reader down", offset},
      {"an unknown kind of shape", with("\nFa\n", "\nXy\n")},
  };
  for (const auto& [name, text] : cases) {
    SCOPED_TRACE(name);
    std::ofstream(file.name) << text;
    EXPECT_THROW(driver.Open(file.name), VEXError);
    EXPECT_EQ(driver.Factory()->GetNumberOfObjects(), before);
  }
  EXPECT_THROW(driver.Open("/nowhere.brep"), VEXError);
}

TEST(Part, RefusedGeometryLeavesNothing) {
  VEXDriver driver;
  const VEXMathPoint p(1, 2, 3);
  EXPECT_ANY_THROW(driver.AddCurve({p, p, p}));
  EXPECT_ANY_THROW(driver.AddCurve({p, {}, {4, 5, 6}}, 3));
  // A single row of points spans no surface.
  EXPECT_ANY_THROW(driver.AddSurface(VEXMathGridOfPoints(1, 4)));
  // Whatever had been made before the refusal must be gone again, so the factory is as empty as at
  // the start.
  EXPECT_EQ(driver.Factory()->GetNumberOfObjects(), 0);
}
