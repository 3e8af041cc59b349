#include "VEXFeatureUsers.h"

#include <algorithm>

#include "VEXFeatureOf.h"
#include "VEXPartContainer.h"

namespace {

/// Cells of a feature stand for the feature itself.
const VEXSpecObject* OwnerOf(VEXSpecObject* input) {
  const VEXSpecObject* owner = VEXOwnerOf(VEXBaseUnknown_var(input));
  return owner ? owner : input;
}

/// One that has left the part goes on moving with what it lies on, though it no longer tells of it.
VEXFeatureUsers::Features InputsOf(const VEXSpecObject& feature) {
  VEXFeatureUsers::Features inputs = feature.GetInputs();
  VEXFeatureUsers::Set gone;
  for (std::size_t i = 0; i < inputs.size(); ++i)
    if (const VEXSpecObject* input = inputs[i]; !input->GetPartContainer() && gone.insert(input).second) {
      const VEXFeatureUsers::Features below = input->GetInputs();
      inputs.insert(inputs.end(), below.begin(), below.end());
    }
  return inputs;
}

} // namespace

void VEXFeatureUsers::Read(const VEXPartContainer* container) {
  if (!container || !_read.insert(container).second)
    return;
  const Features& followers = container->GetFollowers();
  _features.insert(_features.end(), followers.begin(), followers.end());
  for (VEXSpecObject* feature : followers) {
    const VEXSpecObject* moved = feature->GetMoved();
    if (moved)
      _moved[feature] = moved;
    for (VEXSpecObject* input : moved ? feature->GetInputs() : InputsOf(*feature))
      if (Features& users = _users[moved ? OwnerOf(input) : input]; users.empty() || users.back() != feature)
        users.push_back(feature);
  }
}

const VEXFeatureUsers::Features& VEXFeatureUsers::Of(const VEXSpecObject* feature) const {
  static const Features none;
  const auto found = _users.find(feature);
  return found == _users.end() ? none : found->second;
}

VEXFeatureUsers::Features VEXFeatureUsers::After(const VEXSpecObject* feature) const {
  const auto movedBy = [this](const VEXSpecObject* user) {
    const auto moved = _moved.find(user);
    return moved == _moved.end() ? nullptr : moved->second;
  };
  const VEXSpecObject* moved = movedBy(feature);
  const VEXSpecObject* changed = moved ? moved : feature;
  Features after = Of(changed);
  std::stable_partition(after.begin(), after.end(),
                        [&](const VEXSpecObject* user) { return movedBy(user) == changed; });
  if (const auto own = std::find(after.begin(), after.end(), feature); own != after.end())
    after.erase(after.begin(), own); // of those that move the same feature the last one has the last word
  if (moved)
    after.insert(after.end(), Of(feature).begin(), Of(feature).end());
  return after;
}

/// Walks each way to its end; the order in which the ways are left, turned round, is the one wanted. What is built once
/// more has lost what those that are done have written into it: they follow again.
VEXFeatureUsers::Features VEXFeatureUsers::InOrder(const Features& first, const Set& done) const {
  struct Place {
    VEXSpecObject* feature;
    Features ahead;
  };
  const auto wroteInto = [this](const VEXSpecObject* built, const VEXSpecObject* user) {
    const auto moved = built && built->HasBuild() ? _moved.find(user) : _moved.end();
    return moved != _moved.end() && moved->second == built;
  };
  Set seen;
  Features ordered;
  std::vector<Place> way{{nullptr, first}};
  while (!way.empty()) {
    if (Features& ahead = way.back().ahead; !ahead.empty()) {
      VEXSpecObject* next = ahead.back();
      ahead.pop_back();
      if ((!done.contains(next) || wroteInto(way.back().feature, next)) && seen.insert(next).second)
        way.push_back({next, After(next)});
      continue;
    }
    if (way.back().feature)
      ordered.push_back(way.back().feature);
    way.pop_back();
  }
  std::reverse(ordered.begin(), ordered.end());
  // In a circle one that moves another may come before that is built, which would undo its work.
  for (auto mover = ordered.end(); mover != ordered.begin();) {
    const auto moved = _moved.find(*--mover);
    const auto later = moved == _moved.end() || !moved->second->HasBuild()
                           ? ordered.end()
                           : std::find(mover, ordered.end(), moved->second);
    if (later != ordered.end())
      std::rotate(mover, mover + 1, later + 1);
  }
  return ordered;
}
