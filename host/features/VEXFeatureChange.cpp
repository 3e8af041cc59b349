#include "VEXFeatureChange.h"

#include <algorithm>
#include <utility>

#include "VEXMMUpdateSettings.h"
#include "VEXScopeExit.h"
#include "VEXXHContext.h"

namespace {
VEXFeatureChange* theCurrent = nullptr;
} // namespace

VEXFeatureChange::VEXFeatureChange() : _outer(std::exchange(theCurrent, this)) {}

VEXFeatureChange::~VEXFeatureChange() { theCurrent = _outer; }

bool VEXFeatureChange::IsBuilding() const { return _atWork && _atWork->IsBuilding(); }

bool VEXFeatureChange::IsFollowing(const VEXSpecObject* feature) {
  return theCurrent && theCurrent->_isFollowing && (theCurrent->_atWork == feature || theCurrent->IsBuilding());
}

void VEXFeatureChange::Spread(const Features& changed) {
  if (theCurrent && theCurrent->IsBuilding()) {
    theCurrent->_done.insert(theCurrent->_atWork);
    for (VEXSpecObject* feature : changed)
      theCurrent->Enter(*feature);
    return;
  }
  VEXFeatureChange change;
  for (VEXSpecObject* feature : changed) {
    change._done.insert(feature);
    change.Enter(*feature);
  }
  change.FollowUp();
  change._errors.Throw();
}

void VEXFeatureChange::Update(const Features& asked) {
  VEXFeatureChange change;
  for (const VEXSpecObject* feature : asked)
    change._users.Read(feature->GetPartContainer());
  Features ordered = change._users.InOrder(asked, {});
  const VEXFeatureUsers::Set wanted(asked.begin(), asked.end());
  std::erase_if(ordered, [&](const VEXSpecObject* feature) { return !wanted.contains(feature); });
  change.Run(ordered);
  VEXFirstError failures = std::exchange(change._failures, {}); // those of who follows don't count
  change.FollowUp();
  change._errors.Throw();
  failures.Throw();
}

void VEXFeatureChange::Enter(VEXSpecObject& feature) {
  _written.emplace_back(&feature, ++_time);
  Publish(feature);
}

void VEXFeatureChange::Publish(VEXSpecObject& feature) {
  if (feature.FollowBody() && feature.GetPartContainer())
    _writtenIn = feature.GetPartContainer();
  _errors.Run([&] { feature.Publish(); });
}

void VEXFeatureChange::Run(const Features& ordered) {
  const std::vector<VEXSpecObject_var> kept(ordered.begin(), ordered.end());
  const VEXScopeExit over([this] { _atWork = nullptr; });
  for (VEXSpecObject* feature : ordered) {
    const Features inputs = feature->GetInputs();
    if (std::any_of(inputs.begin(), inputs.end(), [this](VEXSpecObject* input) { return _failed.contains(input); })) {
      _failed.insert(feature);
      continue;
    }
    if (!_updated.insert_or_assign(feature, ++_time).second || _users.IsMover(feature))
      _done.insert(feature);
    _failed.erase(feature);
    _atWork = feature;
    VEXXHContext::Run([&] { feature->Update(); },
                      [&](const VEXError&) {
                        _failed.insert(feature);
                        _failures.Keep();
                      });
  }
}

void VEXFeatureChange::FollowUp() {
  _isFollowing = true;
  while (!_written.empty() || _writtenIn) {
    const VEXPartContainer_var part = std::exchange(_writtenIn, {});
    const auto neighbours = part ? part->FindWritten() : std::vector<VEXSpecObject_var>();
    for (VEXSpecObject* neighbour : neighbours)
      _written.emplace_back(neighbour, ++_time);
    const Features ordered = TakeFollowers();
    const VEXFeatureUsers::Set updated(ordered.begin(), ordered.end());
    for (VEXSpecObject* neighbour : neighbours)
      if (!updated.contains(neighbour) || !neighbour->CanUpdate())
        Publish(*neighbour);
      else
        _writtenIn = part; // it publishes its new result, or, when that fails, is found again
    Run(ordered);
  }
}

VEXFeatureChange::Features VEXFeatureChange::TakeFollowers() {
  Features first;
  for (const auto& [feature, time] : std::exchange(_written, {})) {
    if (!VEXMMUpdateSettings::IsAutomatic())
      continue;
    _users.Read(feature->GetPartContainer());
    for (VEXSpecObject* user : _users.After(feature))
      if (const auto at = _updated.find(user); at == _updated.end() || at->second < time)
        first.push_back(user);
  }
  return _users.InOrder(first, _done);
}
