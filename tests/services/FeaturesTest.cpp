#include "Model.h"

#include "VEXDocument.h"
#include "VEXIGeometricalElement.h"
#include "VEXIPHKFactory.h"
#include "VEXKyJournalServices.h"
#include "VEXKyTopologyServices.h"

namespace {

/// A part with features.
class Features : public testing::Test {
protected:
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXGeoFactory* factory = document->GetGeoFactory();
  VEXIPHKFactory_var shapes{document->GetPartContainer()};

  VEXISpecObject_var FeatureOf(const TopoDS_Shape& shape) { return shapes->CreateDatum(VEXBodyOf(factory, shape)); }
  static int NumberOf(const VEXHDKJournalList& journal, const VEXCell* cell) { // -1: reported without one
    VEXListPtrVEXHDKJournal orders;
    journal.GetOrders(cell, orders);
    const auto* item = dynamic_cast<VEXHDKJournalItem*>(orders[1]);
    return !item ? -2 : item->GetInfo() ? item->GetInfo()->GetNumber() : -1;
  }
};

} // namespace

TEST_F(Features, TheCurveOfAFeatureIsThatOfItsFirstEdge) {
  const VEXISpecObject_var wire = FeatureOf(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(9, 0, 0)));
  VEXBody* body = VEXIGeometricalElement_var(wire)->GetBody();
  const auto* edge = static_cast<VEXEdge*>(body->GetDomain(1)->GetCell(1));
  ASSERT_TRUE(GetRefCurve(wire));
  EXPECT_EQ(GetRefCurve(wire), edge->GetCurve()->GetReferenceCurve());
  EXPECT_EQ(GetRefCurve(FeatureOf(BRepPrimAPI_MakeBox(1, 2, 3).Shape())), nullptr);
  EXPECT_EQ(GetRefCurve(VEXISpecObject_var()), nullptr);
}

TEST_F(Features, CellsAreReportedByTheirNames) {
  VEXBody* square = VEXBodyOf(factory, BRepBuilderAPI_MakeFace(gp_Pln(), 0, 10, 0, 5).Face());
  VEXListPtrVEXCell cells;
  square->GetAllCells(cells);
  VEXHDKJournalList labels;
  const VEXHDKJournalInfo seventy(70);
  labels.ReportCreation(VEXListPtrVEXGeometry(), cells[3], &seventy);
  VEXISpecObject_var feature = shapes->CreateDatum(factory->CreateBody());
  VEXIGeometricalElement_var(feature)->SetBody(square, &labels);

  VEXHDKJournalList journal, *given = &journal, *none = nullptr;
  const VEXKyJournalServices services;
  ASSERT_EQ(services.CreateGenericNamingReportFromSpec(given, feature), S_OK);
  for (int k = 1; k <= cells.Size(); ++k)
    EXPECT_EQ(NumberOf(journal, cells[k]), k == 3 ? 70 : cells[k]->GetDimension() == 1 ? k : -1) << k;
  EXPECT_EQ(services.CreateGenericNamingReportFromSpec(none, feature), E_FAIL);
  VEXISpecObject_var nothing;
  EXPECT_EQ(services.CreateGenericNamingReportFromSpec(given, nothing), E_FAIL);
}
