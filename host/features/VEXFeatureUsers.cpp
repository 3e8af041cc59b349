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
  const VEXSpecObject* moved = GetMoved(feature);
  const VEXSpecObject* changed = moved ? moved : feature;
  Features after = Of(changed);
  std::stable_partition(after.begin(), after.end(),
                        [&](const VEXSpecObject* user) { return GetMoved(user) == changed; });
  if (moved) {
    std::erase(after, feature);
    after.insert(after.end(), Of(feature).begin(), Of(feature).end());
  }
  return after;
}

/// Walks each way to its end; the order in which the ways are left, turned round, is the one wanted.
VEXFeatureUsers::Features VEXFeatureUsers::InOrder(const Features& first) const {
  struct Place {
    VEXSpecObject* feature;
    Features ahead;
  };
  Set seen;
  Features ordered;
  std::vector<Place> way{{nullptr, first}};
  while (!way.empty()) {
    if (Features& ahead = way.back().ahead; !ahead.empty()) {
      VEXSpecObject* next = ahead.back();
      ahead.pop_back();
      if (seen.insert(next).second)
        way.push_back({next, After(next)});
      continue;
    }
    if (way.back().feature)
      ordered.push_back(way.back().feature);
    way.pop_back();
  }
  std::reverse(ordered.begin(), ordered.end());
  return GatherMovers(ordered);
}

/// Where the last of those that write into a feature stands, or after it where that is built later: a build would undo
/// their work.
VEXFeatureUsers::Features VEXFeatureUsers::GatherMovers(const Features& ordered) const {
  std::unordered_map<const VEXSpecObject*, Features> movers;
  std::unordered_map<const VEXSpecObject*, const VEXSpecObject*> last; // of those, or the feature itself
  for (VEXSpecObject* feature : ordered)
    if (const VEXSpecObject* moved = GetMoved(feature)) {
      movers[moved].push_back(feature);
      last[moved] = feature;
    } else
      last[feature] = feature;
  Features gathered;
  for (VEXSpecObject* feature : ordered) {
    const VEXSpecObject* moved = GetMoved(feature);
    if (!moved)
      gathered.push_back(feature);
    if (const VEXSpecObject* written = moved ? moved : feature; last[written] == feature)
      gathered.insert(gathered.end(), movers[written].begin(), movers[written].end());
  }
  return gathered;
}

bool VEXFeatureUsers::Reaches(const VEXSpecObject* from, const VEXSpecObject* to) const {
  std::vector<const VEXSpecObject*> reached{from};
  Set seen;
  for (std::size_t i = 0; i < reached.size(); ++i)
    for (const VEXSpecObject* user : Of(reached[i])) {
      const VEXSpecObject* moved = GetMoved(user);
      const VEXSpecObject* next = moved ? moved : user;
      if (next == reached[i] || user->isInactive) // it writes into what it stands on, and no further
        continue;
      if (next == to)
        return true;
      if (seen.insert(next).second)
        reached.push_back(next);
    }
  return false;
}
