/*
 * Records which objects came from which, and follows these records forwards and backwards. Each
 * order names the objects it starts from and those it ends in, and an index from object to orders
 * makes the search quick. The index covers only the journal's own orders, so once another journal
 * is inserted the searches walk through all orders instead. Surfaces and curves are found through
 * the faces and edges that carry them. Composing at the end replaces all steps by orders that lead
 * straight from the starts to what is left.
 */
#include "VEXHDKJournal.h"

#include <algorithm>
#include <functional>
#include <set>
#include <unordered_set>

#include "VEXBody.h"

namespace {

using Item = VEXHDKJournalItem;
using Objects = VEXListPtrVEXGeometry;

bool Replaces(VEXHDKJournal::Type type) { // the former object is gone
  return type == VEXHDKJournal::Modification || type == VEXHDKJournal::Division || type == VEXHDKJournal::Merge;
}

// The sequence counts: the same objects in another order are not the same list.
bool Same(const Objects& a, const Objects& b) {
  return a.Size() == b.Size() && std::equal(a.begin(), a.end(), b.begin());
}

// Null gives an empty list, so an order can be reported without a source.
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

VEXHDKJournalItem::VEXHDKJournalItem(Type type, const Objects& first, const Objects& last,
                                     const VEXHDKJournalInfo* info)
    : _type(type), _first(first), _last(last), _info(info ? std::make_unique<VEXHDKJournalInfo>(*info) : nullptr) {
  // The two lists hold plain pointers; these references keep the objects alive as long as the
  // order, even when the model has dropped them.
  for (VEXGeometry* object : _first)
    _kept.emplace_back(object);
  for (VEXGeometry* object : _last)
    _kept.emplace_back(object);
}

// Goes through the other constructor, so the copy has references and information of its own.
VEXHDKJournalItem::VEXHDKJournalItem(const VEXHDKJournalItem& other)
    : VEXHDKJournalItem(other._type, other._first, other._last, other._info.get()) {}

// Remembers the place of the last answer, so a walk from order to order need not search each time.
// If the given order is not at that place it is looked up, and one that is not in the list ends
// the walk with null.
VEXHDKJournal* VEXHDKJournalList::Next(VEXHDKJournal* after) const {
  if (!after) {
    _next = 0;
  } else if (_next >= _orders.size() || _orders[_next].get() != after) { // another walk
    const auto place =
        std::find_if(_orders.begin(), _orders.end(), [after](const auto& order) { return order.get() == after; });
    _next = static_cast<std::size_t>(place - _orders.begin()) + 1;
  } else {
    ++_next;
  }
  return _next < _orders.size() ? _orders[_next].get() : nullptr;
}

// Inserted journals are opened where they stand, so the items come in the order of the whole. The
// journals still own them.
std::vector<Item*> VEXHDKJournalList::Items() const {
  std::vector<Item*> items;
  for (const auto& order : _orders) {
    if (auto* item = dynamic_cast<Item*>(order.get()))
      items.push_back(item);
    else if (const auto* list = dynamic_cast<const VEXHDKJournalList*>(order.get()))
      for (Item* nested : list->Items())
        items.push_back(nested);
  }
  return items;
}

std::vector<Item*> VEXHDKJournalList::ItemsAbout(const VEXGeometry* object) const {
  const auto known = _mentions.find(object);
  // The index knows nothing of inserted journals, so with any of these all items are gathered and
  // then filtered.
  std::vector<Item*> items = !_nested.empty()           ? Items()
                             : known == _mentions.end() ? std::vector<Item*>()
                                                        : known->second;
  std::erase_if(items, [sought = const_cast<VEXGeometry*>(object)](const Item* item) {
    return !item->GetFirstObjects().Locate(sought) && !item->GetLastObjects().Locate(sought);
  });
  return items;
}

void VEXHDKJournalList::GetOrders(const VEXGeometry* about, VEXListPtrVEXHDKJournal& orders) const {
  orders.RemoveAll();
  for (Item* item : ItemsAbout(about))
    orders.Append(item);
}

void VEXHDKJournalList::Append(std::unique_ptr<Item> item) {
  // An object in both lists of an item would be entered twice. As the item's objects are entered
  // in one go, it is enough to compare with the last entry.
  for (const Objects* objects : {&item->GetFirstObjects(), &item->GetLastObjects()})
    for (const VEXGeometry* object : *objects)
      if (std::vector<Item*>& about = _mentions[object]; about.empty() || about.back() != item.get())
        about.push_back(item.get());
  _orders.push_back(std::move(item));
}

// An equal order names the same objects, so the orders about one of them are enough to search. The
// information is not compared: a repeated report with other information is dropped.
bool VEXHDKJournalList::Holds(Type type, const Objects& first, const Objects& last) const {
  const auto known = _mentions.find(first.Size() > 0 ? first[1] : last[1]);
  return (known != _mentions.end() && std::any_of(known->second.begin(), known->second.end(),
                                                  [&](const Item* item) {
                                                    return item->GetType() == type &&
                                                           Same(item->GetFirstObjects(), first) &&
                                                           Same(item->GetLastObjects(), last);
                                                  })) ||
         std::any_of(_nested.begin(), _nested.end(),
                     [&](const VEXHDKJournalList* list) { return list->Holds(type, first, last); });
}

void VEXHDKJournalList::Report(Type type, const Objects& first, const Objects& last, const VEXHDKJournalInfo* info) {
  if (!Holds(type, first, last))
    Append(std::make_unique<Item>(type, first, last, info));
}

void VEXHDKJournalList::ReportCreation(const Objects& from, VEXGeometry* made, const VEXHDKJournalInfo* info) {
  Report(Creation, from, One(made), info);
}
void VEXHDKJournalList::ReportCreation(VEXGeometry* from, VEXGeometry* made, const VEXHDKJournalInfo* info) {
  Report(Creation, One(from), One(made), info);
}
// The kept object stands in the first list and the last list stays empty; the searches rely on
// this.
void VEXHDKJournalList::ReportKeeping(VEXGeometry* kept) { Report(Keeping, One(kept), {}); }
void VEXHDKJournalList::ReportDeletion(const Objects& gone, const VEXHDKJournalInfo* info) {
  Report(Deletion, gone, {}, info);
}

namespace {

// The place in the result matters: a face has its surface at 0, an edge its curve at 0 and the
// curve's members from 1 on. Searches match what two cells carry by this place.
std::vector<VEXGeometry*> CarriedBy(VEXGeometry* cell) {
  std::vector<VEXGeometry*> carried;
  if (const auto* face = dynamic_cast<VEXFace*>(cell))
    carried.push_back(face->GetSurface());
  else if (const auto* edge = dynamic_cast<VEXEdge*>(cell); edge && edge->GetCurve()) {
    carried.push_back(edge->GetCurve());
    for (VEXCurve* member = edge->GetCurve()->GetNext(); member; member = edge->GetCurve()->GetNext(member))
      carried.push_back(member);
  }
  return carried;
}

} // namespace

/// Nobody reports surfaces and curves: they are known through the cells that carry them.
template <class Find>
void VEXHDKJournalList::FindThroughCells(const VEXGeometry* geometry, bool isFirst, Find find, Objects& found) const {
  // Cells are followed directly, and so is geometry that some order names itself.
  if (dynamic_cast<const VEXCell*>(geometry) || !geometry || !ItemsAbout(geometry).empty())
    return;
  std::unordered_set<const VEXGeometry*> seen;
  for (const Item* item : Items())
    for (VEXGeometry* cell : isFirst ? item->GetFirstObjects() : item->GetLastObjects()) {
      // A cell named by several orders is looked at once; later it carries nothing and is passed
      // over.
      const std::vector<VEXGeometry*> carried =
          seen.insert(cell).second ? CarriedBy(cell) : std::vector<VEXGeometry*>();
      const auto place = std::find(carried.begin(), carried.end(), geometry) - carried.begin();
      Objects others;
      if (place < std::ssize(carried))
        find(cell, others);
      // What stands at the same place in the cells found is the answer: a curve at place 2 of one
      // edge leads to those at place 2 of the others. Cells that carry fewer are left out.
      for (VEXGeometry* other : others)
        if (const std::vector<VEXGeometry*> its = CarriedBy(other); place < std::ssize(its))
          AppendOnce(found, its[static_cast<std::size_t>(place)]);
    }
}

void VEXHDKJournalList::FindFirsts(const VEXGeometry* last, Objects& firsts) const {
  firsts.RemoveAll();
  std::set<const VEXGeometry*> seen;
  // Returns whether the object was made or kept by some order. If not, nothing lies behind it and
  // the caller lists it as a first. With A to B and B to C, climbing from C passes B and lists A.
  const std::function<bool(VEXGeometry*)> climb = [&](VEXGeometry* object) {
    // Met before, so it is dealt with already; this also ends circles.
    if (!seen.insert(object).second)
      return true;
    bool mentioned = false;
    for (const Item* item : ItemsAbout(object)) {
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
  // The answer is not used: an object that no order names has no firsts, not itself.
  climb(const_cast<VEXGeometry*>(last));
  FindThroughCells(
      last, false, [this](VEXGeometry* cell, Objects& found) { FindFirsts(cell, found); }, firsts);
}

// Without a chain only the direct results are listed. With one, each is followed to its end: for A
// to B and B to C, A gives B without a chain and C with it.
void VEXHDKJournalList::FindLasts(const VEXGeometry* first, Objects& lasts, int chain) const {
  lasts.RemoveAll();
  std::set<const VEXGeometry*> seen;
  const std::function<void(VEXGeometry*, int)> descend = [&](VEXGeometry* object, int depth) {
    if (!seen.insert(object).second)
      return;
    bool goesOn = false, gone = false, kept = false;
    for (const Item* item : ItemsAbout(object)) {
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
    // The end of a chain counts only if it was not deleted or replaced, and the object asked about
    // is not its own result. A kept object is listed in any case, even if others came from it.
    if ((!goesOn && !gone && depth > 0) || kept)
      AppendOnce(lasts, object);
  };
  descend(const_cast<VEXGeometry*>(first), 0);
  FindThroughCells(
      first, true, [&](VEXGeometry* cell, Objects& found) { FindLasts(cell, found, chain); }, lasts);
}

void VEXHDKJournalList::Copy(const VEXHDKJournalList* other, int) {
  if (!other || other == this)
    return;
  // Takes over copies of all items, those of inserted journals included, without looking for equal
  // ones. The other journal stays as it is.
  for (const Item* item : other->Items())
    Append(std::make_unique<Item>(*item));
}

void VEXHDKJournalList::InsertJournal(VEXHDKJournalList* inserted) {
  if (!inserted || inserted == this)
    return;
  // This journal owns the inserted one from here on; the second list only points to it.
  _orders.emplace_back(inserted);
  _nested.push_back(inserted);
}

void VEXHDKJournalList::Deactivate(VEXHDKJournal* order) {
  // Orders that are thrown out one after the other mostly follow each other.
  const std::size_t near = std::min(_next, _orders.size());
  const auto isIt = [order](const auto& other) { return other.get() == order; };
  auto place = std::find_if(_orders.begin() + static_cast<std::ptrdiff_t>(near), _orders.end(), isIt);
  if (place == _orders.end())
    place = std::find_if(_orders.begin(), _orders.end(), isIt);
  // Not an order of this journal itself, so the inserted ones are asked.
  if (place == _orders.end()) {
    for (VEXHDKJournalList* list : _nested)
      list->Deactivate(order);
    return;
  }
  std::erase(_nested, order);
  if (auto* item = dynamic_cast<Item*>(order))
    for (const Objects* objects : {&item->GetFirstObjects(), &item->GetLastObjects()})
      for (const VEXGeometry* object : *objects)
        std::erase(_mentions[object], item);
  // Set aside and not destroyed, so pointers that callers still have to the order stay valid. The
  // index and the list of inserted journals were cleared of it before.
  _inactive.push_back(std::move(*place));
  _orders.erase(place);
}

namespace {

/// The orders of a journal by what they start from and by what they end in.
struct Steps {
  std::vector<Item*> items;
  std::unordered_map<const VEXGeometry*, std::vector<const Item*>> from, to;

  explicit Steps(std::vector<Item*> all) : items(std::move(all)) {
    for (const Item* item : items) {
      for (const VEXGeometry* object : item->GetFirstObjects())
        from[object].push_back(item);
      for (const VEXGeometry* object : item->GetLastObjects())
        to[object].push_back(item);
    }
  }

  // What the journal made and what it later replaced or deleted are steps between; the rest are its ends.
  bool IsMade(const VEXGeometry* object) const { return to.contains(object); }
  bool IsGone(const VEXGeometry* object) const {
    const auto known = from.find(object);
    if (known == from.end())
      return false;
    const auto any = [&](auto is) { return std::any_of(known->second.begin(), known->second.end(), is); };
    // Replacement always counts as gone, while a deletion does not if the same object is also
    // reported as kept.
    return any([](const Item* item) { return Replaces(item->GetType()); }) ||
           (any([](const Item* item) { return item->GetType() == VEXHDKJournal::Deletion; }) &&
            !any([](const Item* item) { return item->GetType() == VEXHDKJournal::Keeping; }));
  }

  /// The starts behind an object, through all that was made on the way.
  Objects StartsOf(VEXGeometry* object) const {
    Objects starts;
    std::unordered_set<const VEXGeometry*> seen;
    const std::function<void(VEXGeometry*)> climb = [&](VEXGeometry* step) {
      if (!seen.insert(step).second)
        return;
      const auto known = to.find(step);
      if (known == to.end())
        return AppendOnce(starts, step);
      for (const Item* item : known->second)
        for (VEXGeometry* parent : item->GetFirstObjects())
          climb(parent);
    };
    climb(object);
    return starts;
  }

  /// The order that made an object: the last one with a number, else the last one.
  const Item* MakerOf(const VEXGeometry* object) const {
    // The object must be made by some order, or this throws; the caller passes only results.
    const std::vector<const Item*>& makers = to.at(object);
    const auto numbered =
        std::find_if(makers.rbegin(), makers.rend(), [](const Item* item) { return item->GetInfo(); });
    return numbered == makers.rend() ? makers.back() : *numbered;
  }
};

} // namespace

void VEXHDKJournalList::Tass() {
  // These steps point to items the journal owns, so the journal may be emptied only when all new
  // orders are composed.
  const Steps steps(Items());
  std::vector<std::unique_ptr<Item>> composed;
  std::unordered_set<const VEXGeometry*> done;
  for (const Item* item : steps.items)
    for (VEXGeometry* result : item->GetLastObjects())
      if (!steps.IsGone(result) && done.insert(result).second) {
        // Type and information come from one maker, while the starts are gathered over all of
        // them.
        const Item* maker = steps.MakerOf(result);
        composed.push_back(
            std::make_unique<Item>(maker->GetType(), steps.StartsOf(result), One(result), maker->GetInfo()));
      }
  for (const Item* item : steps.items)
    for (VEXGeometry* object : item->GetFirstObjects()) {
      // Deletions and keepings have no result and are carried over here, but only for objects the
      // journal did not make: what was made and deleted again leaves no trace. A keeping also
      // falls away if the object was replaced.
      const bool ends = item->GetType() == Deletion || (item->GetType() == Keeping && !steps.IsGone(object));
      if (ends && !steps.IsMade(object))
        composed.push_back(std::make_unique<Item>(item->GetType(), One(object), Objects(), item->GetInfo()));
    }
  // Emptying the orders destroys inserted journals too, so the pointers to them and the index must
  // go with it. The composed items hold their own references to the objects they name.
  _orders.clear();
  _nested.clear();
  _mentions.clear();
  for (std::unique_ptr<Item>& item : composed)
    Append(std::move(item));
}
