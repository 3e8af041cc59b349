/*
 * Keeps the given features, their copies and the journals by place, and finds out which copies
 * people have worked on. A copy that loses its place waits with its journal until RecallFormer
 * appends it again. Work is found by comparison: NoteCopy records the shapes of a copy and its
 * original, and a feature that matches none of its recorded shapes counts as worked on. FindWork
 * draws from this what each original takes over, and GiveIdleCopies ends the round.
 */
#include "VEXKyKeptOriginals.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyJournalServices.h"

// Inputs

void VEXKyKeptOriginals::Forget() {
  RemoveJournals();
  features.RemoveAll();
  copies.RemoveAll();
  _former.clear();
  _noted.clear();
}

void VEXKyKeptOriginals::Take(int place, const VEXISpecObject_var& original) {
  MakeRoomForJournal(place);
  for (VEXListValVEXISpecObject_var* list : {&features, &copies})
    while (list->Size() < place)
      list->Append(nullptr);
  // Only a place with a copy is set aside. The exchanges leave null behind, so the journal has one
  // owner at a time.
  if (copies[place])
    _former.push_back({features[place], std::exchange(copies[place], nullptr),
                       std::unique_ptr<VEXHDKJournal>(std::exchange(journals[place], nullptr))});
  features[place] = original;
}

void VEXKyKeptOriginals::RecallFormer() {
  // The copy that lost its place last comes first. One without a container is skipped, and its
  // journal goes with the entry.
  for (; !_former.empty(); _former.pop_back()) {
    Former& former = _former.back();
    if (!former.copy->GetContainer())
      continue; // taken back
    features.Append(former.original);
    copies.Append(former.copy);
    MakeRoomForJournal(features.Size());
    // The journals may already reach further than the features, so one that stands at this place
    // is deleted first.
    delete std::exchange(journals[features.Size()], former.journal.release());
  }
}

void VEXKyKeptOriginals::MakeRoomForJournal(int place) {
  while (journals.Size() < place)
    journals.Append(nullptr);
}

void VEXKyKeptOriginals::AddToJournal(const VEXHDKJournalList& journal, int place) {
  auto* const own = static_cast<VEXHDKJournalList*>(journals[place]);
  // The sum needs a list of its own, since the old journal is read for it and may only be deleted
  // afterwards.
  auto sum = std::make_unique<VEXHDKJournalList>();
  VEXKyJournalServices().GetAddition(own, &journal, sum.get());
  delete own;
  if (place >= 1 && place <= journals.Size())
    journals[place] = sum.release();
  else
    journals.Append(sum.release());
}

void VEXKyKeptOriginals::RemoveJournals() {
  for (const VEXHDKJournal* journal : journals)
    delete journal;
  journals.RemoveAll();
}

// Work

VEXKyKeptOriginals::Seen::Shape::Shape(const VEXISpecObject_var& feature)
    : body(FindBodyInSpec(feature)), changes(body ? body->GetChangeCount() : 0) {
  VEXGeometry* geometry = nullptr;
  GetGeometryFromSpec(feature, geometry);
  VEXKyCPServices::DecodeGeometryGrid(geometry, net);
  const VEXKyCPNetData data(geometry);
  for (const VEXKnotVector* along : {data.u.get(), data.v.get()})
    if (along)
      knots.push_back(*along);
  if (data.weights)
    weights.assign(data.weights.get(), data.weights.get() + net.GetNbRows() * net.GetNbColumns());
}

// A shape without control points equals none, not even itself; body and change count alone decide
// for it.
bool VEXKyKeptOriginals::Seen::Shape::IsSameAs(const Shape& other) const {
  return body == other.body && net.GetNbRows() && VEXKyIsSameGrid(net, other.net) && knots == other.knots &&
         weights == other.weights;
}

void VEXKyKeptOriginals::Seen::AddShape() {
  if (!IsUntouched())
    _shapes.emplace_back(feature);
}

/// Undo brings control points back, but counts as a change. Only then are they compared: there may be many.
bool VEXKyKeptOriginals::Seen::IsUntouched() const {
  const VEXBody_var body = FindBodyInSpec(feature);
  const std::uint64_t changes = body ? body->GetChangeCount() : 0;
  // With count 5 when recorded and 7 after an edit and its undo, this test fails and the
  // comparison of the shapes decides.
  if (std::ranges::any_of(_shapes, [&](const Shape& one) { return one.body == body && one.changes == changes; }))
    return true;
  return std::ranges::any_of(_shapes, [now = Shape(feature)](const Shape& one) { return one.IsSameAs(now); });
}

void VEXKyKeptOriginals::NoteCopy(const VEXISpecObject_var& copy, const VEXISpecObject_var& original) {
  if (FindBodyInSpec(copy))
    _noted.push_back({Seen(copy), Seen(original)});
}

// The pointers lead into _noted, so they end with the next NoteCopy, Forget or GiveIdleCopies.
std::vector<VEXKyKeptOriginals::Seen*> VEXKyKeptOriginals::FindUntouched(const VEXISpecObject_var& feature) {
  std::vector<Seen*> untouched;
  for (auto& [copy, original] : _noted)
    for (Seen* one : {&copy, &original})
      if (one->feature == feature && one->IsUntouched())
        untouched.push_back(one);
  return untouched;
}

std::vector<VEXKyKeptOriginals::Work> VEXKyKeptOriginals::FindWork() const {
  std::vector<Work> works;
  std::unordered_map<const VEXBaseUnknown*, std::size_t> taken; // by each original
  // Take B as a copy of A, and C as a later copy of B. C comes first and is entered as what B
  // takes over; if C is done, B then counts as done too, and A can take it over in turn.
  for (const auto& [copy, original] : _noted | std::views::reverse) {
    const int place = copies.Locate(copy.feature);
    if (!place || !copy.feature->GetContainer() || !original.feature->GetContainer()) // one was removed meanwhile
      continue;
    const auto own = taken.find(copy.feature->GetImpl());
    works.push_back({place, !copy.IsUntouched() || (own != taken.end() && works[own->second].isDone), false});
    // An original that was itself worked on takes nothing over.
    if (!original.IsUntouched())
      continue;
    // Of several copies of one original the last noted is preferred, unless only an earlier one is
    // done. Indexes are kept because works may move as it grows.
    std::size_t& best = taken.emplace(original.feature->GetImpl(), works.size() - 1).first->second;
    if (works.back().isDone && !works[best].isDone)
      best = works.size() - 1;
  }
  for (const auto& [original, best] : taken)
    works[best].isTaken = true;
  return works;
}

std::vector<VEXISpecObject_var> VEXKyKeptOriginals::GiveIdleCopies() {
  std::vector<VEXISpecObject_var> idle;
  for (const auto& [copy, original] : std::exchange(_noted, {}))
    if (copy.IsUntouched())
      idle.push_back(copy.feature);
  return idle;
}
