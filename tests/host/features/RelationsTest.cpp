/*
 * Checks how features know of each other: which accesses lie on which feature, what surrounds a
 * cell, who points at whom, and how a reported result replaces a body. The fixture holds two
 * sheets of the same shape, so a relation found for one and not for the other must come from the
 * construction and not from the position. Access() turns the first cell of a feature's body into
 * the access that most tests start from.
 */
#include "FeatureTest.h"

#include "VEXBRepDecode.h"
#include "VEXIFeaturize.h"
#include "VEXIMfProcReport.h"
#include "VEXIMfRsur.h"
#include "VEXIParentChildrenList.h"
#include "VEXIReplace.h"
#include "VEXISpecScan.h"
#include "VEXISpecVisibleChild.h"
#include "VEXUpdateUI.h"

namespace {

class RelationsTest : public FeatureTest {
protected:
  VEXISpecObject_var sheet = shapes->CreateDatum(Skin(Patch())), other = shapes->CreateDatum(Skin(Patch()));

  // Draws a line at half the second parameter across the sheet's own surface object. Sharing that
  // surface is what ties the curve to sheet and not to other, though both have the same shape.
  VEXISpecObject_var CurveOnSheet() {
    VEXSurface* surface = VEXVar<VEXSurface>(sheet);
    VEXEdgeOperator edge(factory, &data,
                         factory->CreatePLine(surface, surface->CreateParam(0, 0.5), surface->CreateParam(1, 0.5)));
    edge.Run();
    return shapes->CreateDatum(edge.GetResult());
  }
  // The cell list counts from 1, so this is the first cell of the given dimension; the body must
  // have one.
  static VEXIBRepAccess_var Access(const VEXISpecObject_var& feature, int dimension) {
    VEXListPtrVEXCell cells;
    Own(feature)->GetBody()->GetAllCells(cells, dimension);
    return VEXIBRepAccess_var(VEXBRepDecode(VEXCell_var(cells[1]), VEXIGeometricalElement_var(feature)));
  }
  static int CountRelated(const VEXIBRepAccess_var& access, const VEXISpecObject_var& to) {
    VEXListValVEXBaseUnknown_var related;
    access->GetAccessesRelativeTo(to, 1, related);
    return related.Size();
  }
};

} // namespace

TEST_F(RelationsTest, ACurveBelongsToItsSurfaceAndAPointToItsCurve) {
  const VEXISpecObject_var curve = CurveOnSheet();
  EXPECT_EQ(CountRelated(Access(curve, 1), sheet), 1);
  EXPECT_EQ(CountRelated(Access(curve, 1), other), 0);
  const VEXISpecObject_var point = shapes->CreatePointOnCurve(curve, {}, {}, 1, 0);
  EXPECT_EQ(CountRelated(Access(point, 0), curve), 1);
  EXPECT_EQ(CountRelated(Access(point, 0), other), 0);
  const VEXISpecObject_var onSheet = shapes->CreatePointOnSurface(sheet, {}, {}, {});
  EXPECT_EQ(CountRelated(Access(onSheet, 0), sheet), 1);
}

TEST_F(RelationsTest, AnAccessKnowsWhatLiesAroundItsCell) {
  const VEXIBRepAccess_var face = Access(sheet, 2), edge = Access(sheet, 1), corner = Access(sheet, 0);
  const auto count = [](const VEXIBRepAccess_var& access, int dimension) {
    VEXListPtrVEXCell cells;
    access->GetCells(cells, dimension);
    return cells.Size();
  };
  // A four-sided patch has 4 edges and 4 corners around its face. Seen the other way, an edge has
  // 1 face and 2 ends, and a corner has 2 edges and 1 face.
  EXPECT_EQ((std::vector{count(face, -1), count(face, 1), count(face, 0)}), (std::vector{1, 4, 4}));
  EXPECT_EQ((std::vector{count(edge, 2), count(edge, 0), count(corner, 1), count(corner, 2)}),
            (std::vector{1, 2, 2, 1}));
}

TEST_F(RelationsTest, AFeatureThatStandsForAFaceIsSeenThrough) {
  const VEXISpecObject_var face = VEXIFeaturize_var(Access(sheet, 2))->Featurize(0);
  EXPECT_TRUE(VEXIMfRsur_var(face));
  EXPECT_FALSE(VEXIMfRsur_var(sheet));
  VEXListValVEXBaseUnknown_var inputs;
  // The face feature names the sheet as its one parent, which is how the relation can be traced
  // back.
  VEXIParentChildrenList_var(face)->GetParents(inputs);
  ASSERT_EQ(inputs.Size(), 1);
  EXPECT_EQ(inputs[1], sheet);
  int status = 0;
  VEXISpecVisibleChild_var(sheet)->GetStatus(face, status);
  EXPECT_EQ(status, 2);
}

TEST_F(RelationsTest, WhoeverRefersToAFeatureCanReferToAnother) {
  const VEXISpecObject_var curve = CurveOnSheet(), instead = CurveOnSheet();
  const VEXISpecObject_var point = shapes->CreatePointOnCurve(curve, {}, {}, 1, 0);
  VEXListPtrVEXISpecAttribute attributes;
  VEXISpecScan_var(curve)->GetPointingAttributes(attributes);
  // The point alone refers to curve; instead was made the same way but nobody points at it yet.
  ASSERT_EQ(attributes.Size(), 1);
  const auto attribute = VEXISpecAttribute_var::Take(attributes[1]);
  EXPECT_EQ(attribute->GetOwner(), point);
  // The owner and the attribute name come from the scan, so the caller need not know what kind of
  // feature refers to the curve.
  VEXIReplace_var(attribute->GetOwner())->Replace(attribute->GetName(), curve, instead);
  EXPECT_EQ(Own(point)->GetInputs(), std::vector{Own(instead)});
}

TEST_F(RelationsTest, AReportBringsAResultAndTheNamesOfItsCells) {
  const VEXIBRepAccess_var face = Access(sheet, 2);
  VEXBody* body = Skin(Patch());
  VEXListPtrVEXCell after;
  body->GetAllCells(after, 2);
  const VEXIMfProcReport_var report(sheet);
  ASSERT_TRUE(report);
  // The journal says which new cell follows from the old face. This lets the access taken before
  // the change find after[1] at the end.
  report->GetJournal()->ReportCreation(VEXCell_var::Take(face->GetSelectedCell()), after[1]);
  report->StoreBody(body, 7);
  // Storing only hands the body over. The feature keeps its former one until the update below
  // runs.
  EXPECT_NE(Own(sheet)->GetBody(), body);
  VEXUpdateUI* update = VEXUpdateUI::CreateUpdateUI();
  update->AddElement(sheet);
  update->Run();
  update->Release();
  EXPECT_EQ(Own(sheet)->GetBody(), body);
  EXPECT_EQ(VEXCell_var::Take(face->GetSelectedCell()), after[1]);
  EXPECT_FALSE(VEXIMfProcReport_var(shapes->CreatePointOnSurface(sheet, {}, {}, {}))); // it builds itself
}
