/*
 * Checks the journals that tell which cells came from which, and the services that add, subtract,
 * turn and filter them. A journal is a chain of entries leading from source objects to results,
 * and the tests read it in two ways: LastsOf follows one object to its final results, ItemsOf
 * walks the entries themselves. Apart from the clones, which write their own, the journals are
 * filled by hand, passed to a service, and the answer is compared with the expected history. The
 * last test carries numbers from the cells of one body to those of another.
 */
#include "Model.h"

#include <BRepPrimAPI_MakeCylinder.hxx>

#include "VEXKyCloneManager.h"
#include "VEXKyJournalServices.h"
#include "VEXKyTopologyServices.h"

namespace {

using Journal = VEXHDKJournalList;

class JournalServices : public Model {
protected:
  VEXKyJournalServices services;

  static VEXListPtrVEXGeometry List(const std::vector<VEXGeometry*>& objects) {
    VEXListPtrVEXGeometry list;
    for (VEXGeometry* object : objects)
      list.Append(object);
    return list;
  }
  static std::vector<VEXGeometry*> LastsOf(const Journal& journal, const VEXGeometry* first) {
    VEXListPtrVEXGeometry lasts;
    journal.FindLasts(first, lasts);
    return {lasts.begin(), lasts.end()};
  }
  // Next without an argument gives the first entry, and null ends the walk. An entry of another
  // type than VEXHDKJournalItem would show as null in the list.
  static std::vector<const VEXHDKJournalItem*> ItemsOf(const Journal& journal) {
    std::vector<const VEXHDKJournalItem*> items;
    for (VEXHDKJournal* order = journal.Next(); order; order = journal.Next(order))
      items.push_back(dynamic_cast<VEXHDKJournalItem*>(order));
    return items;
  }
};

using Geometries = std::vector<VEXGeometry*>;

} // namespace

TEST_F(JournalServices, ClonesAreReportedCellByCell) {
  VEXBody* body = BodyOf(BRepPrimAPI_MakeCylinder(5, 20).Shape());
  Journal journal;
  VEXTopData data(nullptr, &journal);
  VEXKyCloneManager clones(&factory, &data, 100);
  clones.Add(body);
  clones.Run();
  const auto cells = All<VEXCell>(body);
  ASSERT_FALSE(cells.empty());
  for (VEXCell* cell : cells)
    EXPECT_EQ(LastsOf(journal, cell), Geometries{clones.ReadImage(cell)});
  EXPECT_EQ(ItemsOf(journal).size(), cells.size());
  EXPECT_EQ(services.IsValid(&journal, body, static_cast<VEXBody*>(clones.ReadImage(body)), 6), 1);
  EXPECT_EQ(clones.ReadImage(BodyOf(BRepPrimAPI_MakeCylinder(1, 1).Shape())), nullptr);
  // Without top data there is no journal to write to: the clone is made all the same, and the
  // count of entries stays as it was.
  VEXKyCloneManager silent(&factory, nullptr, 100);
  silent.Add(body);
  silent.Run();
  EXPECT_NE(silent.ReadImage(body), nullptr);
  EXPECT_EQ(ItemsOf(journal).size(), cells.size());
}

TEST_F(JournalServices, JournalsAreAddedSubtractedAndTurned) {
  VEXGeometry* cell[6];
  // Each vertex comes from a body of its own, so the six cells are distinct objects although they
  // lie at one point.
  for (VEXGeometry*& each : cell)
    each = All<VEXCell>(BodyOf(BRepBuilderAPI_MakeVertex(gp_Pnt(0, 0, 0)).Shape()))[0];
  const auto [a, b, c, d, e, f] = cell;

  Journal first, second, sum;
  first.ReportCreation(a, b);
  first.ReportKeeping(f);
  second.Report(VEXHDKJournal::Division, List({b}), List({c}));
  second.Report(VEXHDKJournal::Division, List({b}), List({d}));
  // Goes through b: a gives b, b gives c and d, so the sum leads from a to c and d and no longer
  // has b as a source.
  EXPECT_EQ(services.GetAddition(&first, &second, &sum), S_OK);
  EXPECT_EQ(LastsOf(sum, a), (Geometries{c, d}));
  EXPECT_EQ(LastsOf(sum, b), Geometries());
  Journal alone;
  EXPECT_EQ(services.GetAddition(nullptr, &second, &alone), S_OK);
  EXPECT_EQ(LastsOf(alone, b), (Geometries{c, d}));

  // Both journals tell of one source: the second is told from the results of the first.
  Journal older, newer, difference;
  older.ReportCreation(a, b);
  older.ReportCreation(c, d);
  newer.ReportCreation(a, e);
  newer.ReportCreation(List({a, c}), f);
  // b stands for a, and d for c. Newer leads a to e and f, and c to f, hence b to e and f, and d
  // to f alone.
  EXPECT_EQ(services.GetSubstraction(&older, &newer, &difference), S_OK);
  EXPECT_EQ(LastsOf(difference, b), (Geometries{e, f}));
  EXPECT_EQ(LastsOf(difference, d), Geometries{f});
  EXPECT_EQ(services.GetSubstraction(&older, nullptr, &difference), E_FAIL);
  Journal chain, steps; // a result that is a source as well comes from its own sources alone
  chain.ReportCreation(a, c);
  chain.ReportCreation(c, e);
  EXPECT_EQ(services.GetSubstraction(&older, &chain, &steps), S_OK);
  EXPECT_EQ(LastsOf(steps, b), Geometries{c});
  EXPECT_EQ(LastsOf(steps, d), Geometries{e});

  // A face cut in two and computed again: each half leads to the half at its place, or both to all where there are
  // more.
  for (const int pieces : {2, 1}) {
    Journal cut, again, halves;
    cut.Report(VEXHDKJournal::Division, List({a}), List({b}));
    cut.Report(VEXHDKJournal::Division, List({a}), List({c}));
    // Two rounds give d then e, which pair with b and c in that order; a single round gives d, and
    // both halves lead to it.
    for (int i = 0; i < pieces; ++i)
      again.Report(VEXHDKJournal::Division, List({a}), List({i ? e : d}));
    EXPECT_EQ(services.GetSubstraction(&cut, &again, &halves), S_OK);
    EXPECT_EQ(LastsOf(halves, b), Geometries{d});
    EXPECT_EQ(LastsOf(halves, c), Geometries{pieces == 2 ? e : d});
  }

  Journal named, leading; // what was made from nothing comes from no older result
  named.ReportCreation(List({}), e);
  named.ReportCreation(a, f);
  EXPECT_EQ(services.GetSubstraction(&older, &named, &leading), S_OK);
  EXPECT_EQ(ItemsOf(leading).size(), 1u);
  EXPECT_EQ(LastsOf(leading, b), Geometries{f});

  Journal plain, turned;
  plain.Report(VEXHDKJournal::Division, List({a}), List({b}));
  plain.ReportDeletion(List({c}));
  plain.ReportCreation(List({d, e}), f); // many from one has no way back
  // Only the division of a can be turned: b then merges into a. A deletion has no result to start
  // from, so one entry is left of three.
  EXPECT_EQ(services.Inverse(&plain, &turned), S_OK);
  ASSERT_EQ(ItemsOf(turned).size(), 1u);
  EXPECT_EQ(ItemsOf(turned)[0]->GetType(), VEXHDKJournal::Merge);
  EXPECT_EQ(LastsOf(turned, b), Geometries{a});
  EXPECT_EQ(services.Inverse(nullptr, &turned), E_FAIL);

  VEXListPtrVEXGeometry objects;
  EXPECT_EQ(services.GetObjects(&first, 6, objects, VEXHDKJournal::Creation), S_OK);
  EXPECT_EQ(Geometries(objects.begin(), objects.end()), (Geometries{f, f})); // what is kept results in itself
  // A failing call still empties the list, which held two objects.
  EXPECT_EQ(services.GetObjects(nullptr, 6, objects, 0), E_FAIL);
  EXPECT_EQ(objects.Size(), 0);
}

TEST_F(JournalServices, CleanJournalsLeadFromBodyToBody) {
  VEXBody* input = BodyOf(BRepPrimAPI_MakeBox(1, 2, 3).Shape());
  VEXBody* output = BodyOf(BRepPrimAPI_MakeBox(1, 2, 3).Shape());
  const auto from = All<VEXFace>(input), to = All<VEXFace>(output);
  const auto edges = All<VEXEdge>(input);
  const auto others = All<VEXFace>(BodyOf(BRepPrimAPI_MakeBox(1, 1, 1).Shape()));
  Journal journal;
  journal.ReportCreation(List({from[0], edges[0], others[0]}), to[0]);
  journal.ReportCreation(from[1], others[1]);
  journal.Report(VEXHDKJournal::Division, List({from[2]}), List({to[2], to[3]}));
  Journal* clean = nullptr;
  ASSERT_EQ(services.GetCleanJournal(&journal, input, output, 0, clean), S_OK);
  // The caller owns the journal it gets. The next successful call overwrites clean, while own
  // keeps the previous journal until reset frees it.
  std::unique_ptr<Journal> own(clean);
  EXPECT_EQ(ItemsOf(*clean)[0]->GetFirstObjects().Size(), 2); // without the stranger
  // The entry for from[1] is gone because its result is a face of another body.
  EXPECT_EQ(LastsOf(*clean, from[1]), Geometries());
  ASSERT_EQ(services.GetCleanJournal(&journal, input, output, 1, clean), S_OK);
  own.reset(clean);
  EXPECT_EQ(ItemsOf(*clean)[0]->GetFirstObjects().Size(), 1); // nor the edge
  EXPECT_EQ(services.IsValid(clean, input, output, 2), 0);
  // Without an input body only the results are tested, so face, edge and stranger all stay as
  // sources.
  ASSERT_EQ(services.GetCleanJournal(&journal, output, clean), S_OK);
  own.reset(clean);
  EXPECT_EQ(ItemsOf(*clean)[0]->GetFirstObjects().Size(), 3);
  clean = nullptr;
  EXPECT_EQ(services.GetCleanJournal(&journal, output, input, 0, clean), E_FAIL); // nothing leads there
  EXPECT_EQ(clean, nullptr);
}

TEST_F(JournalServices, NumbersGoFromOneFaceToAnother) {
  const auto patch = [&](double z) {
    VEXMathGridOfPoints grid(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {10.0 * i, 10.0 * j, z};
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr), face);
  };
  VEXBody *result = patch(0), *reference = patch(5);
  Journal journal, *given = &journal;
  const auto middleOf = [](const VEXEdge* edge) {
    VEXMathPoint middle;
    edge->GetCentre(middle);
    // Height is dropped, since the two patches lie 5 apart and only their outlines match.
    return VEXMathPoint(middle.x, middle.y, 0);
  };
  int number = 10;
  const VEXHDKJournalInfo faceNumber(number);
  journal.ReportCreation(List({}), All<VEXFace>(result)[0], &faceNumber);
  // The face carries 10 and its four edges 11 to 14, so a number names one cell of the result.
  for (VEXEdge* edge : All<VEXEdge>(result)) {
    const VEXHDKJournalInfo info(++number);
    journal.ReportCreation(List({}), edge, &info);
  }
  ASSERT_EQ(services.CreateGenericNamingReportFromReferenceBody(given, result, reference), S_OK);
  const auto numberOf = [&](VEXCell* cell) {
    VEXListPtrVEXHDKJournal orders;
    journal.GetOrders(cell, orders);
    auto* item = dynamic_cast<VEXHDKJournalItem*>(orders[1]);
    return item && item->GetInfo() ? item->GetInfo()->GetNumber() : 0;
  };
  EXPECT_EQ(numberOf(All<VEXFace>(reference)[0]), 10);
  // Compares each edge with each: numbers must agree exactly where the middles coincide, which
  // catches a missing number as well as a swapped one.
  for (VEXEdge* edge : All<VEXEdge>(result))
    for (VEXEdge* other : All<VEXEdge>(reference))
      EXPECT_EQ(numberOf(edge) == numberOf(other), middleOf(edge).DistanceTo(middleOf(other)) < 1e-9);
  VEXBody* none = nullptr;
  EXPECT_EQ(services.CreateGenericNamingReportFromReferenceBody(given, result, none), E_FAIL);
}
