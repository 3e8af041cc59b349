#include "VEXKyKeptOriginals.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyJournalServices.h"

// Inputs

int VEXKyKeptOriginals::LocateCopy(const VEXISpecObject_var& feature) const {
  const auto found = std::ranges::find(_inputs, feature, &Input::copy);
  return found == _inputs.end() ? 0 : static_cast<int>(found - _inputs.begin()) + 1;
}

void VEXKyKeptOriginals::MakeRoom(int place) {
  if (place > Size())
    _inputs.resize(static_cast<std::size_t>(place));
}

void VEXKyKeptOriginals::Take(int place, const VEXISpecObject_var& original) {
  MakeRoom(place);
  Input& input = (*this)[place];
  if (input.copy)
    _former.push_back(std::exchange(input, {}));
  input.original = original;
}

void VEXKyKeptOriginals::RecallFormer() {
  for (; !_former.empty(); _former.pop_back())
    if (_former.back().copy->GetContainer()) // else it was taken back
      _inputs.push_back(std::move(_former.back()));
}

void VEXKyKeptOriginals::AddToJournal(const VEXHDKJournalList& journal, int place) {
  std::unique_ptr<VEXHDKJournalList>& own =
      place >= 1 && place <= Size() ? (*this)[place].journal : _inputs.emplace_back().journal;
  auto sum = std::make_unique<VEXHDKJournalList>();
  VEXKyJournalServices().GetAddition(own.get(), &journal, sum.get());
  own = std::move(sum);
}

// Work

VEXKyKeptOriginals::Seen::Shape::Shape(const VEXISpecObject_var& feature)
    : body(FindBodyInSpec(feature)), changes(body ? body->GetChangeCount() : 0) {
  VEXGeometry* geometry = nullptr;
  GetGeometryFromSpec(feature, geometry);
  VEXKyCPServices::DecodeGeometryGrid(geometry, net);
  if (const VEXKyCPNetData data(geometry); data.weights)
    weights.assign(data.weights.get(), data.weights.get() + net.GetNbRows() * net.GetNbColumns());
}

/// Undo brings control points back, but counts as a change.
bool VEXKyKeptOriginals::Seen::Shape::operator==(const Shape& other) const {
  const bool hasSameNet = net.GetNbRows() && VEXKyIsSameGrid(net, other.net) && weights == other.weights;
  return body == other.body && (changes == other.changes || hasSameNet);
}

bool VEXKyKeptOriginals::Seen::IsUntouched() const { return std::ranges::count(_shapes, Shape(feature)) > 0; }

void VEXKyKeptOriginals::NoteCopy(const VEXISpecObject_var& copy, const VEXISpecObject_var& original) {
  if (FindBodyInSpec(copy))
    _copies.push_back({Seen(copy), Seen(original)});
}

std::vector<VEXKyKeptOriginals::Seen*> VEXKyKeptOriginals::FindUntouched(const VEXISpecObject_var& feature) {
  std::vector<Seen*> untouched;
  for (auto& [copy, original] : _copies)
    for (Seen* one : {&copy, &original})
      if (one->feature == feature && one->IsUntouched())
        untouched.push_back(one);
  return untouched;
}

std::vector<VEXKyKeptOriginals::Work> VEXKyKeptOriginals::FindWork() const {
  std::vector<Work> works;
  std::unordered_map<const VEXBaseUnknown*, std::size_t> taken; // by each original
  for (const auto& [copy, original] : _copies | std::views::reverse) {
    const int place = LocateCopy(copy.feature);
    if (!place || !copy.feature->GetContainer() || !original.feature->GetContainer()) // one was removed meanwhile
      continue;
    const auto own = taken.find(copy.feature->GetImpl());
    works.push_back({place, !copy.IsUntouched() || (own != taken.end() && works[own->second].isDone), false});
    if (!original.IsUntouched())
      continue;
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
  for (const auto& [copy, original] : std::exchange(_copies, {}))
    if (copy.IsUntouched())
      idle.push_back(copy.feature);
  return idle;
}
