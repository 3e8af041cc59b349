/*
 * Reads, joins, reverses and filters journals, whose orders tell which objects came from which.
 * The methods flatten a journal or look up the orders about one object, and then go by an order's
 * first objects and its results. The combining ones write into a journal that the caller supplies,
 * the cleaning ones hand out a new one. The naming reports add creations without parents, to
 * attach numbers to cells.
 */
#include "VEXKyJournalServices.h"

#include <array>
#include <charconv>
#include <memory>
#include <optional>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "VEXBrpNode.h"
#include "VEXMfGNServices.h"
#include "VEXXHContext.h"

namespace {

using Item = VEXHDKJournalItem;
using Geometries = VEXListPtrVEXGeometry;

// Items of a nested list take the place of that list: a, a list of b and c, then d give a, b, c,
// d. A null journal gives nothing.
std::vector<Item*> ItemsOf(const VEXHDKJournalList* journal) { // those of nested lists too
  std::vector<Item*> items;
  for (VEXHDKJournal* order = journal ? journal->Next() : nullptr; order; order = journal->Next(order)) {
    if (auto* item = dynamic_cast<Item*>(order))
      items.push_back(item);
    else if (const auto* nested = dynamic_cast<VEXHDKJournalList*>(order))
      for (Item* further : ItemsOf(nested))
        items.push_back(further);
  }
  return items;
}

std::vector<const Item*> ItemsAbout(const VEXHDKJournalList* journal, const VEXGeometry* object) {
  VEXListPtrVEXHDKJournal orders;
  if (journal)
    journal->GetOrders(object, orders);
  std::vector<const Item*> items;
  for (const VEXHDKJournal* order : orders)
    if (const auto* item = dynamic_cast<const Item*>(order))
      items.push_back(item);
  return items;
}

// Returns a reference into the item, so it must not outlive the item. Other orders without last
// objects, such as deletions, have no results.
const Geometries& ResultsOf(const Item& item) { // what is kept results in itself
  const bool kept = item.GetType() == VEXHDKJournal::Keeping && item.GetLastObjects().Size() == 0;
  return kept ? item.GetFirstObjects() : item.GetLastObjects();
}

bool AreSame(const Geometries& some, const Geometries& others) { // in any order
  return some.Size() == others.Size() &&
         std::all_of(some.begin(), some.end(), [&](VEXGeometry* object) { return others.Locate(object) != 0; });
}

std::vector<int> DimensionsOf(const Geometries& objects) {
  std::vector<int> dimensions;
  for (const VEXGeometry* object : objects)
    if (const auto* cell = dynamic_cast<const VEXCell*>(object))
      dimensions.push_back(cell->GetDimension());
  // Sorted so that a face and an edge compare equal to an edge and a face: both give 1, 2.
  std::sort(dimensions.begin(), dimensions.end());
  return dimensions;
}

bool AreAlike(const Item& one, const Item& other) { // orders of one type with results of the same dimensions
  return one.GetType() == other.GetType() && ResultsOf(one).Size() == ResultsOf(other).Size() &&
         DimensionsOf(ResultsOf(one)) == DimensionsOf(ResultsOf(other));
}

/// The orders of a journal that tell what an order tells: from the same objects, of its type, with such results.
std::vector<const Item*> ItemsLike(const VEXHDKJournalList* journal, const Item& order) {
  std::vector<const Item*> like = ItemsAbout(journal, order.GetFirstObjects()[1]);
  std::erase_if(like, [&](const Item* item) {
    return !AreSame(item->GetFirstObjects(), order.GetFirstObjects()) || !AreAlike(*item, order);
  });
  return like;
}

std::unordered_set<const VEXGeometry*> CellsOf(const VEXBody* body) {
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells);
  return {cells.begin(), cells.end()};
}

} // namespace

HRESULT VEXKyJournalServices::GetObjects(const VEXHDKJournalList* journal, int objects, Geometries& found,
                                         int excludedType) const {
  found.RemoveAll();
  HRESULT result = E_FAIL;
  for (const Item* item : ItemsOf(journal)) {
    if (item->GetType() == excludedType)
      continue;
    if (objects & VEXKyFirstObjects)
      found.Append(item->GetFirstObjects());
    if (objects & VEXKyLastObjects)
      found.Append(ResultsOf(*item));
    result = S_OK;
  }
  return result;
}

HRESULT VEXKyJournalServices::GetAddition(const VEXHDKJournalList* first, const VEXHDKJournalList* second,
                                          VEXHDKJournalList* sum) const {
  if (!sum)
    return E_FAIL;
  Geometries between;
  GetObjects(first, VEXKyLastObjects, between, VEXHDKJournal::None);
  sum->Copy(first);
  // The results of the first journal are intermediate once the second follows, so their deletion
  // is reported after the orders that made them and before those of the second. Tass comes last,
  // when the sum is complete.
  if (between.Size() > 0)
    sum->ReportDeletion(between);
  sum->Copy(second);
  sum->Tass();
  return S_OK;
}

// Takes the results of the second journal one by one and looks for what the first journal made
// from the same parents. With F to A in the first and F to B in the second, the difference says A
// to B. A result for which no source is found is left out.
HRESULT VEXKyJournalServices::GetSubstraction(const VEXHDKJournalList* first, const VEXHDKJournalList* second,
                                              VEXHDKJournalList* difference) const {
  Geometries results;
  GetObjects(second, VEXKyLastObjects, results, VEXHDKJournal::None);
  if (!difference || results.Size() == 0)
    return E_FAIL;
  const auto sourcesOf = [first, second](const Item& order) {
    Geometries sources;
    // Equal numbers of like orders are paired by place. If the first journal divides F into A and
    // B and the second into C and D, with one order for each piece, the order of D has place 1 and
    // gets B.
    const std::vector<const Item*> older = ItemsLike(first, order), newer = ItemsLike(second, order);
    const auto place = static_cast<std::size_t>(std::find(newer.begin(), newer.end(), &order) - newer.begin());
    if (!older.empty() && older.size() == newer.size()) // pieces of one object follow each other
      return ResultsOf(*older[place]);
    // Unequal numbers allow no pairing, so the older results are taken together: with two older
    // pieces and three newer ones, each newer piece gets both older ones as sources.
    for (const Item* like : older)
      sources.Append(ResultsOf(*like));
    if (sources.Size() > 0)
      return sources;
    for (const VEXGeometry* parent : order.GetFirstObjects()) {
      Geometries made;
      for (const Item* item : ItemsAbout(first, parent))
        if (item->GetFirstObjects().Size() == 1)
          made.Append(ResultsOf(*item));
      made.RemoveDuplicates();
      sources.Append(made);
    }
    return sources;
  };
  HRESULT result = E_FAIL;
  for (VEXGeometry* made : results)
    for (const Item* order : ItemsAbout(second, made)) {
      if (!ResultsOf(*order).Locate(made)) // what came of it has its own turn
        continue;
      const Geometries sources = sourcesOf(*order);
      result = sources.Size() > 0 ? S_OK : E_FAIL;
      if (result != S_OK)
        continue;
      // Several sources cannot be told as a change of one object, and an order that kept its
      // object now names a source for it; both become creations. Otherwise the order keeps its
      // type.
      const bool created = sources.Size() > 1 || order->GetType() == VEXHDKJournal::Keeping;
      Geometries last;
      last.Append(made);
      difference->Report(created ? VEXHDKJournal::Creation : order->GetType(), sources, last);
    }
  difference->Tass();
  return result;
}

HRESULT VEXKyJournalServices::Inverse(const VEXHDKJournalList* journal, VEXHDKJournalList* inverse) const {
  const std::vector<Item*> items = ItemsOf(journal);
  if (items.empty() || !inverse)
    return E_FAIL;
  // Swaps Division and Merge and drops deletions, which have no result to start from. An order
  // with more first objects than results is dropped too, unless it turns into a division: a merge
  // of A and B into C becomes a division of C into A and B, but a creation of C from A and B (2 >
  // 1) has no inverse.
  const auto typeOf = [](const Item& item) {
    const VEXHDKJournal::Type turned = item.GetType() == VEXHDKJournal::Division   ? VEXHDKJournal::Merge
                                       : item.GetType() == VEXHDKJournal::Merge    ? VEXHDKJournal::Division
                                       : item.GetType() == VEXHDKJournal::Deletion ? VEXHDKJournal::None
                                                                                   : item.GetType();
    const bool manyFromFew = item.GetFirstObjects().Size() > ResultsOf(item).Size();
    return manyFromFew && turned != VEXHDKJournal::Division ? VEXHDKJournal::None : turned;
  };
  for (const Item* item : items) {
    const VEXHDKJournal::Type type = typeOf(*item);
    if (type == VEXHDKJournal::Keeping && item->GetLastObjects().Size() == 0)
      inverse->Report(type, item->GetFirstObjects(), {});
    else if (type != VEXHDKJournal::None)
      inverse->Report(type, ResultsOf(*item), item->GetFirstObjects());
  }
  return S_OK;
}

namespace {

/// A copy of a journal in which only the orders stay that each made one cell of a body.
struct Cleaned {
  // Owns the copy, while the orders below point into it. Releasing it to a caller keeps them
  // usable, deleting it does not.
  std::unique_ptr<VEXHDKJournalList> journal = std::make_unique<VEXHDKJournalList>();
  std::vector<Item*> orders;

  Cleaned(const VEXHDKJournalList* source, const VEXBody* output) {
    journal->Copy(source);
    journal->Tass();
    const auto cells = CellsOf(output);
    for (Item* item : ItemsOf(journal.get())) {
      if (ResultsOf(*item).Size() == 1 && cells.contains(ResultsOf(*item)[1]))
        orders.push_back(item);
      else
        journal->Deactivate(item);
    }
  }
};

} // namespace

// Fails when no order survives, unlike the shorter overload, which then still hands out its
// journal. Parents that are not cells stay; with a null input, each parent that is a cell goes.
HRESULT VEXKyJournalServices::GetCleanJournal(const VEXHDKJournalList* journal, const VEXBody_var& input,
                                              const VEXBody_var& output, unsigned char checkDimensions,
                                              VEXHDKJournalList*& clean) const {
  clean = nullptr;
  if (!journal)
    return E_FAIL;
  Cleaned cleaned(journal, output);
  if (cleaned.orders.empty())
    return E_FAIL;
  const auto cells = CellsOf(input);
  for (Item* order : cleaned.orders) {
    const auto* result = static_cast<const VEXCell*>(ResultsOf(*order)[1]);
    const int dimension = result->GetDimension();
    // A copy, since RemoveFirst shortens the list that the loop would otherwise walk.
    const Geometries parents = order->GetFirstObjects();
    for (VEXGeometry* parent : parents)
      if (const auto* cell = dynamic_cast<const VEXCell*>(parent))
        if (!cells.contains(cell) || (checkDimensions == 1 && cell->GetDimension() != dimension))
          order->RemoveFirst(parent);
  }
  cleaned.journal->Tass();
  clean = cleaned.journal.release();
  return S_OK;
}

HRESULT VEXKyJournalServices::GetCleanJournal(const VEXHDKJournalList* journal, const VEXBody_var& output,
                                              VEXHDKJournalList*& clean) const {
  clean = nullptr;
  if (!journal)
    return E_FAIL;
  clean = Cleaned(journal, output).journal.release();
  clean->Tass();
  return S_OK;
}

// Without a journal there is nothing to check and the answer is 1. The flags choose the bodies: 2
// the input, 4 the output, 6 both. A null body has no cells and passes.
unsigned char VEXKyJournalServices::IsValid(const VEXHDKJournalList* journal, const VEXBody_var& input,
                                            const VEXBody_var& output, int objects) const {
  if (!journal)
    return 1;
  std::unordered_set<const VEXGeometry*> mentioned;
  for (const Item* item : ItemsOf(journal)) {
    mentioned.insert(item->GetFirstObjects().begin(), item->GetFirstObjects().end());
    mentioned.insert(item->GetLastObjects().begin(), item->GetLastObjects().end());
  }
  const auto allMentioned = [&](const VEXBody* body) {
    const auto cells = CellsOf(body);
    return std::all_of(cells.begin(), cells.end(), [&](const VEXGeometry* cell) { return mentioned.contains(cell); });
  };
  return (!(objects & VEXKyFirstObjects) || allMentioned(input)) &&
         (!(objects & VEXKyLastObjects) || allMentioned(output));
}

HRESULT VEXKyJournalServices::InsertBoundedCellsOrders(VEXHDKJournalList* journal, const VEXCell* cell,
                                                       const VEXBody* body) const {
  if (!journal || !cell || !body)
    return E_FAIL;
  HRESULT result = E_FAIL;
  VEXListPtrVEXCell bounded;
  cell->GetUsers(nullptr, bounded);
  // When an edge of the body also bounds a face outside it, that face is reported as created from
  // those of its borders that lie in the body, and then as deleted. The creation has to come
  // first, as the deletion ends the same cell.
  for (VEXCell* beyond : bounded) {
    if (beyond->BelongsTo(body))
      continue;
    Geometries borders;
    for (const VEXCellIterator::Entry& border : beyond->GetBorders())
      if (border.cell->BelongsTo(body))
        borders.Append(border.cell);
    if (borders.Size() == 0)
      continue;
    Geometries gone;
    gone.Append(beyond);
    journal->ReportCreation(borders, beyond);
    journal->ReportDeletion(gone);
    result = S_OK;
  }
  return result;
}

namespace {

/// The face of a body of one face, and the edges that hold the middles of its surface's four sides.
struct OrderedCells {
  VEXListPtrVEXCell faces, edges;

  explicit OrderedCells(const VEXBody* body) {
    VEXListPtrVEXCell candidates;
    body->GetAllCells(faces, 2);
    if (faces.Size() != 1) {
      faces.RemoveAll();
      return;
    }
    const auto* face = static_cast<const VEXFace*>(faces[1]);
    body->GetAllCells(candidates, 1);
    VEXSurLimits limits;
    face->GetSurface()->GetLimits(limits);
    double uLow, vLow, uHigh, vHigh;
    limits.GetExtremities(uLow, vLow, uHigh, vHigh);
    // Scaled with the larger extent: for u from 0 to 10 and v from 0 to 2 the margin is 1e-6.
    const double near = 1e-7 * std::max(uHigh - uLow, vHigh - vLow);
    // The sides are visited as low v, high u, high v, low u, so that equal places in the lists of
    // two bodies mean equal sides. A side without a matching edge adds nothing, and later ones
    // move up.
    for (const auto& [ratioU, ratioV] : {std::pair(0.5, 0.0), {1.0, 0.5}, {0.5, 1.0}, {0.0, 0.5}}) {
      VEXSurParam middle;
      middle.SetParam(ratioU, ratioV, limits);
      for (VEXCell* edge : candidates)
        if (Holds(static_cast<VEXEdge*>(edge), face, middle, near)) {
          edges.Append(edge);
          // An edge serves for one side at most. The break has to follow, since the list being
          // walked has just changed.
          candidates.RemoveValue(edge);
          break;
        }
    }
  }

private:
  static bool Holds(const VEXEdge* edge, const VEXFace* face, const VEXSurParam& param, double near) {
    // Tests the edge's box in the parameters of the face, not the curve itself. If the box cannot
    // be computed, the edge does not match.
    VEXSurLimits box;
    return VEXXHContext::Run([&] { edge->GetBox(face, box); }) && box.IsContaining(param, near);
  }
};

/// The number with which a cell is reported, null when it is not or several times.
const VEXHDKJournalInfo* InfoAbout(const VEXHDKJournalList* journal, const VEXCell* cell) {
  const std::vector<const Item*> items = ItemsAbout(journal, cell);
  return items.size() == 1 ? items[0]->GetInfo() : nullptr;
}

} // namespace

HRESULT VEXKyJournalServices::CreateGenericNamingReportFromReferenceBody(VEXHDKJournalList*& journal, VEXBody*& result,
                                                                         VEXBody*& reference) const {
  if (!journal || !result || !reference)
    return E_FAIL;
  bool done = false;
  VEXXHContext::Run([&] {
    const OrderedCells made(result), named(reference);
    if (made.faces.Size() != named.faces.Size() || made.edges.Size() != named.edges.Size())
      return;
    const std::array all = {std::pair(&made.faces, &named.faces), std::pair(&made.edges, &named.edges)};
    std::vector<std::pair<VEXCell*, const VEXHDKJournalInfo*>> reports; // read before anything is written
    // The number comes from the cell of the result, but is reported for the cell of the reference
    // in the same place. A cell without a clear number is still reported, with null.
    for (const auto& [from, to] : all)
      for (int i = 1; i <= from->Size(); ++i)
        reports.emplace_back((*to)[i], InfoAbout(journal, (*from)[i]));
    for (const auto& [cell, info] : reports)
      journal->ReportCreation(Geometries(), cell, info);
    journal->Tass();
    done = true;
  });
  return done ? S_OK : E_FAIL;
}

namespace {

/// A label that is a whole number, and nothing else.
std::optional<int> NumberIn(const VEXUnicodeString& label) {
  const std::string_view text = label.ConvertToChar();
  int number = 0;
  // Reading has to stop exactly at the end of the text: 12 is a number, 12a stops at the letter
  // and gives nothing. An empty text or a number too large for an int sets the error.
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

} // namespace

HRESULT VEXKyJournalServices::CreateGenericNamingReportFromSpec(VEXHDKJournalList*& journal,
                                                                VEXISpecObject_var& feature) const {
  const VEXIGeometricalElement_var element(feature);
  const VEXBody* body = journal && element ? element->GetBody() : nullptr;
  VEXBrpScope* names = body ? VEXMfGNServices::GetScope(feature, nullptr, 0) : nullptr;
  if (!names)
    return E_FAIL;
  HRESULT result = E_FAIL;
  VEXXHContext::Run([&] {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells);
    for (int k = 1; k <= cells.Size(); ++k) {
      VEXListPtrVEXBrpNode nodes;
      VEXMfGNServices::GetNodes(names, cells[k], nodes);
      std::optional<int> number = nodes[1] ? NumberIn(nodes[1]->GetLabel()) : std::nullopt;
      // An edge without a number takes its place among the cells of the body, not among its edges:
      // in a list of one face and then two edges, the last edge gets 3. Cells of other dimensions
      // are then reported without a number.
      if (!number && cells[k]->GetDimension() == 1)
        number = k;
      const VEXHDKJournalInfo info(number.value_or(0));
      journal->ReportCreation(Geometries(), cells[k], number ? &info : nullptr);
      result = S_OK;
    }
  });
  return result;
}
