/*
 * Records what became of objects during an operation and answers where they came from and where
 * they went. A list owns its orders, which are single items or further lists; the searches first
 * flatten this tree with Items and then follow objects from the last ones of an item to its first
 * ones, or the other way. Tass replaces the whole tree by a flat one that leaves out the steps
 * between. Pointers got from Items are borrowed and hold as long as their orders do.
 */
#include "VEXHDKJournal.h"

#include <algorithm>
#include <functional>
#include <set>

namespace {

using Item = VEXHDKJournalItem;
using Objects = VEXListPtrVEXGeometry;

// Deletion is not among these, because a Keeping can overrule it and the callers weigh it
// separately.
bool Replaces(VEXHDKJournal::Type type) { // the former object is gone
  return type == VEXHDKJournal::Modification || type == VEXHDKJournal::Division || type == VEXHDKJournal::Merge;
}

// The order counts: the same two objects the other way round are not the same list.
bool Same(const Objects& a, const Objects& b) { return a.Size() == b.Size() && std::equal(a.begin(), a.end(), b.begin()); }

// Null gives an empty list, so a creation out of nothing has no first objects.
Objects One(VEXGeometry* object) {
  Objects one;
  if (object)
    one.Append(object);
  return one;
}

void AppendOnce(Objects& list, VEXGeometry* object) {
  if (!list.Locate(object))
    list.Append(object);
}

} // namespace

// The info is copied, so the caller's may go once the item is made.
VEXHDKJournalItem::VEXHDKJournalItem(Type type, const Objects& first, const Objects& last, const VEXHDKJournalInfo* info)
    : _type(type), _first(first), _last(last), _info(info ? std::make_unique<VEXHDKJournalInfo>(*info) : nullptr) {
  for (VEXGeometry* object : _first)
    _kept.emplace_back(object);
  for (VEXGeometry* object : _last)
    _kept.emplace_back(object);
}

VEXHDKJournalItem::VEXHDKJournalItem(const VEXHDKJournalItem& other)
    : VEXHDKJournalItem(other._type, other._first, other._last, other._info.get()) {}

// Null asks for the first order. The last order, or one that this list does not hold directly,
// gives null.
VEXHDKJournal* VEXHDKJournalList::Next(VEXHDKJournal* after) const {
  auto place = _orders.begin();
  if (after)
    place = std::find_if(_orders.begin(), _orders.end(), [after](const auto& order) { return order.get() == after; });
  if (after && place != _orders.end())
    ++place;
  return place == _orders.end() ? nullptr : place->get();
}

// Nested lists are opened in their place, so the items come in the order of the tree, depth first.
// Orders of another kind are passed over.
std::vector<const Item*> VEXHDKJournalList::Items() const {
  std::vector<const Item*> items;
  for (const auto& order : _orders) {
    if (const auto* item = dynamic_cast<const Item*>(order.get()))
      items.push_back(item);
    else if (const auto* list = dynamic_cast<const VEXHDKJournalList*>(order.get()))
      for (const Item* nested : list->Items())
        items.push_back(nested);
  }
  return items;
}

void VEXHDKJournalList::GetOrders(const VEXGeometry* about, VEXListPtrVEXHDKJournal& orders) const {
  orders.RemoveAll();
  auto* object = const_cast<VEXGeometry*>(about);
  for (const Item* item : Items())
    if (item->GetFirstObjects().Locate(object) || item->GetLastObjects().Locate(object))
      orders.Append(const_cast<Item*>(item));
}

// A report with the same type and objects as an earlier one, also in a nested list, is dropped
// even if its info differs: the first info stays.
void VEXHDKJournalList::Report(Type type, const Objects& first, const Objects& last, const VEXHDKJournalInfo* info) {
  for (const Item* item : Items())
    if (item->GetType() == type && Same(item->GetFirstObjects(), first) && Same(item->GetLastObjects(), last))
      return;
  _orders.push_back(std::make_unique<Item>(type, first, last, info));
}

void VEXHDKJournalList::ReportCreation(const Objects& from, VEXGeometry* made, const VEXHDKJournalInfo* info) {
  Report(Creation, from, One(made), info);
}
void VEXHDKJournalList::ReportCreation(VEXGeometry* from, VEXGeometry* made, const VEXHDKJournalInfo* info) {
  Report(Creation, One(from), One(made), info);
}
// A kept object stands among the first objects and has no last ones; the searches rely on this and
// look for Keeping there.
void VEXHDKJournalList::ReportKeeping(VEXGeometry* kept) { Report(Keeping, One(kept), {}); }
void VEXHDKJournalList::ReportDeletion(const Objects& gone, const VEXHDKJournalInfo* info) { Report(Deletion, gone, {}, info); }

// Climbs from an object to those that no item names as a result or as kept. With A to B and B to C
// reported, C leads through B to A. An object that nothing mentions gives an empty list, not
// itself.
void VEXHDKJournalList::FindFirsts(const VEXGeometry* last, Objects& firsts) const {
  firsts.RemoveAll();
  const std::vector<const Item*> items = Items();
  std::set<const VEXGeometry*> seen;
  const std::function<bool(VEXGeometry*)> climb = [&](VEXGeometry* object) {
    // Answering true for an object already visited ends circles and keeps the caller from entering
    // it as a start.
    if (!seen.insert(object).second)
      return true;
    bool mentioned = false;
    for (const Item* item : items) {
      if (item->GetType() == Keeping && item->GetFirstObjects().Locate(object)) {
        AppendOnce(firsts, object);
        mentioned = true;
      }
      if (!item->GetLastObjects().Locate(object))
        continue;
      mentioned = true;
      for (VEXGeometry* parent : item->GetFirstObjects())
        if (!climb(parent))
          AppendOnce(firsts, parent);
    }
    return mentioned;
  };
  climb(const_cast<VEXGeometry*>(last));
}

// Without chain the answer holds the direct results; with it the search goes on to the ends. For A
// to B, B divided into C and D, and C deleted, it is B without chain and D with it.
void VEXHDKJournalList::FindLasts(const VEXGeometry* first, Objects& lasts, int chain) const {
  lasts.RemoveAll();
  const std::vector<const Item*> items = Items();
  std::set<const VEXGeometry*> seen;
  const std::function<void(VEXGeometry*, int)> descend = [&](VEXGeometry* object, int depth) {
    if (!seen.insert(object).second)
      return;
    bool goesOn = false, gone = false, kept = false;
    for (const Item* item : items) {
      if (!item->GetFirstObjects().Locate(object))
        continue;
      gone |= item->GetType() == Deletion || Replaces(item->GetType());
      kept |= item->GetType() == Keeping;
      for (VEXGeometry* child : item->GetLastObjects()) {
        goesOn = true;
        if (chain)
          descend(child, depth + 1);
        else
          AppendOnce(lasts, child);
      }
    }
    // An end is an object that leads nowhere and was neither replaced nor deleted. The depth keeps
    // the object asked about out of its own answer, unless it was kept.
    if ((!goesOn && !gone && depth > 0) || kept)
      AppendOnce(lasts, object);
  };
  descend(const_cast<VEXGeometry*>(first), 0);
}

// Nested lists arrive flattened, as copies of their items. The test for doubles in Report is not
// applied here.
void VEXHDKJournalList::Copy(const VEXHDKJournalList* other, int) {
  if (!other || other == this)
    return;
  for (const Item* item : other->Items())
    _orders.push_back(std::make_unique<Item>(*item));
}

// The list now owns what is inserted, which must therefore come from new and have no other owner.
// It is not copied, so what is reported to it later shows here too.
void VEXHDKJournalList::InsertJournal(VEXHDKJournalList* inserted) {
  if (inserted && inserted != this)
    _orders.emplace_back(inserted);
}

void VEXHDKJournalList::Deactivate(VEXHDKJournal* order) {
  const auto place = std::find_if(_orders.begin(), _orders.end(), [order](const auto& other) { return other.get() == order; });
  if (place == _orders.end()) {
    for (const auto& other : _orders)
      if (auto* list = dynamic_cast<VEXHDKJournalList*>(other.get()))
        list->Deactivate(order);
    return;
  }
  // The order moves to the inactive ones before its empty place is erased. Items no longer finds
  // it, but pointers to it stay good as long as this list lives.
  _inactive.push_back(std::move(*place));
  _orders.erase(place);
}

// Composes the journal: each surviving result gets one item that leads straight from its starts. A
// created into B and B modified into C become one modification from A to C. Starts that were kept
// or deleted get an item of their own afterwards.
void VEXHDKJournalList::Tass() {
  const std::vector<const Item*> items = Items();
  // What the journal made and what it later replaced or deleted are steps between; the rest are its ends.
  const auto isMade = [&](VEXGeometry* object) {
    return std::any_of(items.begin(), items.end(), [object](const Item* item) { return item->GetLastObjects().Locate(object); });
  };
  // A replaced object is gone in any case; a deleted one is not if some item also keeps it.
  const auto isGone = [&](VEXGeometry* object) {
    const auto names = [object](const Item* item) { return item->GetFirstObjects().Locate(object) != 0; };
    return std::any_of(items.begin(), items.end(), [&](const Item* item) { return names(item) && Replaces(item->GetType()); }) ||
           (std::any_of(items.begin(), items.end(), [&](const Item* item) { return names(item) && item->GetType() == Deletion; }) &&
            std::none_of(items.begin(), items.end(), [&](const Item* item) { return names(item) && item->GetType() == Keeping; }));
  };
  // The starts behind an object, through all that was made on the way.
  const std::function<void(VEXGeometry*, Objects&, std::set<VEXGeometry*>&)> starts = [&](VEXGeometry* object, Objects& found, std::set<VEXGeometry*>& seen) {
    // Without this an object reported as made from itself would recurse without end.
    if (!seen.insert(object).second)
      return;
    if (!isMade(object)) {
      AppendOnce(found, object);
      return;
    }
    for (const Item* item : items)
      if (item->GetLastObjects().Locate(object))
        for (VEXGeometry* parent : item->GetFirstObjects())
          starts(parent, found, seen);
  };

  std::vector<std::unique_ptr<VEXHDKJournal>> composed;
  Objects done;
  for (const Item* item : items)
    for (VEXGeometry* result : item->GetLastObjects()) {
      if (isGone(result) || done.Locate(result))
        continue;
      done.Append(result);
      Objects first;
      std::set<VEXGeometry*> seen;
      starts(result, first, seen);
      const Item* last = item; // the last number given wins
      // Picks the latest item for this result that carries info, or the latest at all if none
      // does. With infos none, 7, none it is the second item, whose type is taken too.
      for (const Item* other : items)
        if (other->GetLastObjects().Locate(result) && (other->GetInfo() || !last->GetInfo()))
          last = other;
      composed.push_back(std::make_unique<Item>(last->GetType(), first, One(result), last->GetInfo()));
    }
  for (const Item* item : items)
    for (VEXGeometry* object : item->GetFirstObjects()) {
      const bool ends = item->GetType() == Deletion || item->GetType() == Keeping;
      // Keeping an object that was also replaced is contradictory, and the replacement wins.
      const bool replaced = isGone(object) && item->GetType() == Keeping;
      if (ends && !isMade(object) && !replaced)
        composed.push_back(std::make_unique<Item>(item->GetType(), One(object), Objects(), item->GetInfo()));
    }
  // This comes last because items points into the former orders, which are destroyed here together
  // with any nested lists.
  _orders = std::move(composed);
}
