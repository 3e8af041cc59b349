/*
 * Checks that a reference to a vertex, edge or face finds its cell again after the feature's body
 * has been replaced. References notes each cell together with its centre; a test then changes the
 * body and asks the references for their cells anew. Some changes come with a journal that says
 * what became of what, and Step wraps these so that undo and redo can run over them. Others come
 * without one, through SetBody or through build types that shift their shape with the stamp, and
 * there the cells must be matched from the old and new geometry.
 */
#include "FeatureTest.h"

#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepOffsetAPI_ThruSections.hxx>

#include "../modeler/topology/Bodies.h"
#include "VEXBRepDecode.h"
#include "VEXBodyDuplicate.h"
#include "VEXCloneManager.h"
#include "VEXDiaNoEngine.h"
#include "VEXEventScope.h"
#include "VEXHybIntersect.h"
#include "VEXIBRepAccess.h"
#include "VEXIFeaturize.h"
#include "VEXKernelBridge.h"
#include "VEXTopologicalOperator.h"

namespace {

VEXMathPoint CentreOf(const VEXCell* cell) {
  VEXMathPoint centre;
  cell->GetCentre(centre);
  return centre;
}

/// Where a body is cut by the plane through its middle.
void BuildSection(VEXSpecObject& feature) {
  const VEXSpecObject* input = feature.GetInputs().front();
  VEXGeoFactory* factory = feature.GetPartContainer()->GetGeoFactory();
  VEXMathBox box;
  input->GetBody()->GetBoundingBox(box);
  const VEXMathPoint middle = box.GetLow() + (box.GetHigh() - box.GetLow()) * 0.5;
  const gp_Pln plane(gp_Pnt(middle.x, middle.y, middle.z), gp::DZ());
  VEXBody* cut = VEXBodyOf(factory, BRepBuilderAPI_MakeFace(plane, -99, 99, -99, 99).Shape());
  // The operator writes into this journal through data, and SetBody receives it, so that the
  // section's cells are tied to the cells they came from.
  VEXHDKJournalList journal;
  VEXTopData data(nullptr, &journal);
  VEXHybIntersect section(factory, &data, input->GetBody(), cut);
  section.Run();
  feature.SetBody(section.GetResult(), &journal);
  factory->Remove(cut);
}
const VEXStartUp& section =
    VEXStartUp::Declare("TestSection", "Test.feat").Attribute("Input", 23, 1).Build(BuildSection);

/// A block, 100 × 60 × 40, with a notch that goes on to another edge each time.
void BuildNotched(VEXSpecObject& feature) {
  // The stamp picks the corner of a cube of 20: at 0 it bites the long edge at y 0, z 40, at 1 the
  // one at y 60, z 40, and at 5 the first again.
  const gp_Pnt notches[] = {{40, -10, 30}, {40, 50, 30}, {-10, 20, 30}, {90, 20, -10}, {-10, -10, 15}};
  const gp_Pnt& notch = notches[feature.GetUpdateStamp() % std::size(notches)];
  const TopoDS_Shape block = BRepPrimAPI_MakeBox(100, 60, 40).Shape(),
                     tool = BRepPrimAPI_MakeBox(notch, 20, 20, 20).Shape();
  feature.SetBody(VEXBodyOf(feature.GetPartContainer()->GetGeoFactory(), BRepAlgoAPI_Cut(block, tool).Shape()));
}
VEXStartUp& notched = VEXStartUp::Declare("TestNotched", "Test.feat").Build(BuildNotched);

/// Ten faces in a row, which moves along itself each time, at last also shrunk.
void BuildRow(VEXSpecObject& feature) {
  const int stamp = feature.GetUpdateStamp();
  BRepOffsetAPI_ThruSections row(false, true);
  for (const double z : {0, 10}) {
    BRepBuilderAPI_MakePolygon corners;
    // Stamp 0 puts the corners at x 0 to 100 and stamp 1 at 20 to 120, so each face lands two
    // places on; at stamp 2 the pitch of 9 gives 40 to 130. The zigzag in y keeps neighbours from
    // lying in one plane.
    for (int i = 0; i <= 10; ++i)
      corners.Add(gp_Pnt(20 * stamp + (stamp < 2 ? 10 : 9) * i, i % 2, z));
    row.AddWire(corners.Wire());
  }
  feature.SetBody(VEXBodyOf(feature.GetPartContainer()->GetGeoFactory(), row.Shape()));
}
VEXStartUp& inARow = VEXStartUp::Declare("TestRow", "Test.feat").Build(BuildRow);

/// A plate with ten equal holes in a row, which goes on by one hole each time.
void BuildHoles(VEXSpecObject& feature) {
  TopoDS_Shape plate = BRepPrimAPI_MakeBox(200, 20, 5).Shape();
  for (int i = 1; i <= 10; ++i) {
    // At stamp 0 the holes stand at x 10 to 100, at stamp 1 at 20 to 110, so nine of the ten come
    // exactly where another was.
    const gp_Ax2 at(gp_Pnt(10 * (feature.GetUpdateStamp() + i), 10, -1), gp::DZ());
    plate = BRepAlgoAPI_Cut(plate, BRepPrimAPI_MakeCylinder(at, 3, 7).Shape()).Shape();
  }
  feature.SetBody(VEXBodyOf(feature.GetPartContainer()->GetGeoFactory(), plate));
}
VEXStartUp& holes = VEXStartUp::Declare("TestHoles", "Test.feat").Build(BuildHoles);

class NamesTest : public FeatureTest {
protected:
  // The engine comes from a static call and is not owned by the fixture. It forgets here, while
  // the document is still held, for a derived destructor runs before the members of the base go.
  ~NamesTest() override {
    const VEXEventScope act;
    engine->Forget(nullptr);
  }
  // The scope opens before the transaction and closes when act has returned, so that what act does
  // falls into one step for UserUndo and UserRedo.
  template <class F> void Step(F act) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    act();
  }
  static VEXIBRepAccess_var Refer(VEXSpecObject* feature, VEXCell* cell) {
    return VEXIBRepAccess_var(VEXBRepDecode(VEXCell_var(cell), VEXIGeometricalElement_var(feature)));
  }
  VEXSpecObject_var Extract(VEXSpecObject* of, VEXCell* cell) {
    const auto extract =
        VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(VEXIFeaturize_var(Refer(of, cell))->Featurize(0), 3));
    const VEXISpecObject_var made(extract);
    made->Update();
    return Own(made);
  }
  static VEXListPtrVEXCell All(const VEXSpecObject* feature, int dimension) {
    VEXListPtrVEXCell cells;
    feature->GetBody()->GetAllCells(cells, dimension);
    return cells;
  }
  static VEXListPtrVEXCell CellsOf(const VEXIBRepAccess_var& access) {
    VEXListPtrVEXCell cells;
    access->GetCells(cells);
    return cells;
  }

  /// References to all cells of some features, with the place of each.
  struct References {
    std::vector<std::pair<VEXIBRepAccess_var, VEXMathPoint>> all;
    void Add(VEXSpecObject* feature) {
      for (int dimension = 0; dimension <= 2; ++dimension)
        for (VEXCell* cell : All(feature, dimension))
          all.emplace_back(Refer(feature, cell), CentreOf(cell));
    }
    int CountLost(const VEXMathVector& moved) const {
      int lost = 0;
      for (const auto& [access, place] : all) {
        const VEXListPtrVEXCell cells = CellsOf(access);
        // The size is tested first, so the centre is read when there is exactly one cell; none or
        // several count as lost.
        lost += cells.Size() != 1 || CentreOf(cells[1]).DistanceTo(place + moved) > 1e-3;
      }
      return lost;
    }
  };
  VEXDiaNoEngine* engine = VEXDiaNoEngine::GetNoEngine();
};

} // namespace

TEST_F(NamesTest, ReferencesFollowThroughAChainOfOperators) {
  const VEXISpecObject_var base =
      shapes->CreateDatum(VEXBodyOf(factory, BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), 10, 20, 30).Shape()));
  const VEXSpecObject_var face = Extract(Own(base), All(Own(base), 2)[1]);
  const VEXSpecObject_var edge = Extract(face, All(face, 1)[2]);
  const VEXSpecObject_var cut = Make("TestSection", base);
  cut->Update();
  References references;
  for (VEXSpecObject* feature : {Own(base), static_cast<VEXSpecObject*>(face), static_cast<VEXSpecObject*>(edge),
                                 static_cast<VEXSpecObject*>(cut)})
    references.Add(feature);
  // The box has 8 + 12 + 6 = 26 cells, its face 4 + 4 + 1 = 9, the edge 2 + 1 = 3 and the section
  // 4 + 4 = 8, together 46.
  ASSERT_GE(references.all.size(), 46u);

  const VEXMathVector by(25, 25, 25);
  Step([&] {
    VEXMathTransformation move(VEXMathI, VEXMathJ, VEXMathK, by);
    VEXTransfoManager copies(move, factory, 1, nullptr);
    VEXBody* body = Own(base)->GetBody();
    copies.Add(body);
    copies.Run();
    VEXHDKJournalList journal;
    // Base alone is given a journal here; the extracts and the section are rebuilt from it, and
    // references to their cells must follow through their own operators.
    copies.WriteReport(&journal);
    Own(base)->SetBody(static_cast<VEXBody*>(copies.ReadImage(body)), &journal);
  });
  EXPECT_EQ(references.CountLost(by), 0);
  for (int i = 0; i < 2; ++i) {
    engine->UserUndo();
    EXPECT_EQ(references.CountLost({}), 0);
    engine->UserRedo();
    EXPECT_EQ(references.CountLost(by), 0);
  }
}

TEST_F(NamesTest, WhatComesFromADividedFaceIsDividedToo) {
  const VEXISpecObject_var base = shapes->CreateDatum(Skin(Patch()));
  const VEXSpecObject_var copy = Extract(Own(base), All(Own(base), 2)[1]);
  const VEXSpecObject_var copyOfCopy = Extract(copy, All(copy, 2)[1]);
  const VEXIBRepAccess_var whole = Refer(copyOfCopy, All(copyOfCopy, 2)[1]);
  Step([&] {
    VEXHDKJournalList journal;
    // Both the duplicate and the division get reported, so the journal leads from the old face
    // over its copy to the two parts. The cutting line is made with the plain data, for it comes
    // from nothing in base.
    VEXTopData reported(nullptr, &journal);
    VEXBody* next = factory->CreateBody();
    const std::unique_ptr<VEXBodyDuplicate> duplicate(next->CreateDuplicate(Own(base)->GetBody(), &reported));
    duplicate->Run();
    VEXCurve* line = factory->CreateLine(VEXMathPoint(4, -1, 0), VEXMathPoint(4, 11, 0));
    line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(12)));
    VEXEdgeOperator across(factory, &data, line);
    across.Run();
    auto* face = static_cast<VEXFace*>(duplicate->GetImage(All(Own(base), 2)[1]));
    // A failed ASSERT returns from the lambda alone; SetBody is then skipped, and the test goes on
    // after Step.
    ASSERT_EQ(VEXTopologicalOperator(factory, &reported, next).DisconnectFace(face, across.GetResult()), 2);
    Own(base)->SetBody(next, &journal);
  });
  ASSERT_EQ(CellsOf(whole).Size(), 2);
  // The reference is made after the division, so undo takes its face away and it has no cell until
  // the redo.
  const VEXIBRepAccess_var second = Refer(copyOfCopy, CellsOf(whole)[2]);
  const VEXMathPoint place = CentreOf(CellsOf(second)[1]);
  for (int i = 0; i < 2; ++i) {
    engine->UserUndo();
    EXPECT_EQ(CellsOf(whole).Size(), 1);
    EXPECT_EQ(CellsOf(second).Size(), 0);
    engine->UserRedo();
    EXPECT_EQ(CellsOf(whole).Size(), 2);
    ASSERT_EQ(CellsOf(second).Size(), 1);
    EXPECT_LT(CentreOf(CellsOf(second)[1]).DistanceTo(place), 1e-3);
  }
}

TEST_F(NamesTest, WithoutAJournalAPointThatStaysKeepsItsName) {
  const auto wire = [&](const VEXMathPoint& from, const VEXMathPoint& to) {
    VEXCurve* line = factory->CreateLine(from, to);
    line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(from.DistanceTo(to))));
    VEXEdgeOperator edge(factory, &data, line);
    edge.Run();
    factory->Remove(line);
    return edge.GetResult();
  };
  const VEXISpecObject_var feature = shapes->CreateDatum(wire({0, 0, 0}, {10, 0, 0}));
  auto* edge = static_cast<VEXEdge*>(All(Own(feature), 1)[1]);
  const VEXIBRepAccess_var start = Refer(Own(feature), edge->GetStartVertex()),
                           end = Refer(Own(feature), edge->GetEndVertex());
  Own(feature)->SetBody(wire({12, 0, 0}, {10, 0, 0})); // 12 is nearer to 10 than to 0, but 10 stays
  // Going by the nearest point for each, both would end at 10, since the old point 0 is 10 away
  // from it and 12 away from the other. The end must take 10 and leave 12 for the start.
  EXPECT_EQ(CentreOf(CellsOf(end)[1]), VEXMathPoint(10, 0, 0));
  EXPECT_EQ(CentreOf(CellsOf(start)[1]), VEXMathPoint(12, 0, 0));
}

TEST_F(NamesTest, WithoutAJournalCellsAreFoundAgainInTheirPieces) {
  const VEXISpecObject_var sheet = shapes->CreateDatum(Skin(Patch()));
  References references;
  references.Add(Own(sheet));
  const TopoDS_Shape strip = BRepPrimAPI_MakeBox(gp_Pnt(2, -1, -1), gp_Pnt(5, 11, 1)).Shape();
  Own(sheet)->SetBody(VEXBodyOf(factory, BRepAlgoAPI_Cut(VEXShape(Own(sheet)->GetBody()), strip).Shape()));
  for (const auto& [access, place] : references.all) {
    // The strip takes out x 2 to 5 and leaves 0 to 2 and 5 to 10. Cells with their centre at x 5
    // lose a piece and come in two; those at x 0 and 10 stay whole.
    const bool isDivided = place.x > 0 && place.x < 10; // the face and the borders along x
    const VEXListPtrVEXCell cells = CellsOf(access);
    ASSERT_EQ(cells.Size(), isDivided ? 2 : 1) << place.x << ' ' << place.y;
    for (VEXCell* cell : cells)
      EXPECT_TRUE(cell->GetDimension() == 2 || CentreOf(cell).y == place.y);
  }
  Own(sheet)->SetBody(Skin(Patch())); // whole again
  EXPECT_EQ(references.CountLost({}), 0);
}

TEST_F(NamesTest, WhatStaysWhereItIsKeepsItsNameThoughAsManyCellsComeAsGo) {
  const VEXSpecObject_var block = document->GetPartContainer()->Create(notched, "Block");
  block->Update();
  for (int i = 0; i < 5; ++i) {
    References references;
    references.Add(block);
    block->Update();
    int stayed = 0;
    for (const auto& [access, place] : references.all)
      for (VEXCell* cell : All(block, access->GetDimension()))
        if (CentreOf(cell).DistanceTo(place) < 1e-3) {
          const VEXListPtrVEXCell cells = CellsOf(access);
          ++stayed;
          EXPECT_TRUE(cells.Size() == 1 && cells[1] == cell)
              << i << ": " << place.x << ' ' << place.y << ' ' << place.z;
        }
    EXPECT_GE(stayed, 16);
  }
}

TEST_F(NamesTest, SmallFacesKeepTheirNamesThoughTheirBodyMovesALittleAndIsBored) {
  const TopoDS_Shape block = BRepPrimAPI_MakeBox(100, 60, 40).Shape();
  BRepFilletAPI_MakeFillet fillet(block);
  for (TopExp_Explorer edge(block, TopAbs_EDGE); edge.More(); edge.Next())
    fillet.Add(1, TopoDS::Edge(edge.Current()));
  const TopoDS_Shape rounded = fillet.Shape(),
                     drill = BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(30, 30, -9), gp::DZ()), 3, 99).Shape();
  const VEXISpecObject_var datum = shapes->CreateDatum(VEXBodyOf(factory, rounded));
  References references;
  references.Add(Own(datum));
  gp_Trsf aside;
  aside.SetTranslation(gp_Vec(0.5, 0.5, 0.5));
  const TopoDS_Shape moved = BRepBuilderAPI_Transform(rounded, aside, true).Shape();
  Own(datum)->SetBody(VEXBodyOf(factory, BRepAlgoAPI_Cut(moved, drill).Shape()));
  for (const auto& [access, place] : references.all)
    if (access->GetDimension() == 2) {
      const VEXListPtrVEXCell cells = CellsOf(access);
      ASSERT_EQ(cells.Size(), 1);
      // The move by 0.5 along each axis is about 0.87 long, nearly the radius 1 of the roundings,
      // so narrow faces come close to where their neighbours were. The limit of 1 leaves room for
      // the move and little more.
      EXPECT_LE(CentreOf(cells[1]).DistanceTo(place), 1) << place.x << ' ' << place.y << ' ' << place.z;
    }
}

TEST_F(NamesTest, FacesInARowKeepTheirNamesThoughEachComesWhereAnotherWas) {
  for (VEXStartUp* type : {&inARow, &holes}) {
    const VEXSpecObject_var row = document->GetPartContainer()->Create(*type, "Row");
    row->Update();
    for (int i = 0; i < 2; ++i) {
      References references;
      references.Add(row);
      row->Update();
      // Both types make their cells in the same order at each build, so the n-th reference must
      // lead to the n-th cell, though another cell may now lie where its own was.
      auto reference = references.all.begin();
      for (int dimension = 0; dimension <= 2; ++dimension)
        for (VEXCell* cell : All(row, dimension))
          EXPECT_EQ(CellsOf((reference++)->first)[1], cell) << type->GetMetaObject()->GetName() << i;
    }
  }
}
