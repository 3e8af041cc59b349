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

void VEXFeatureChange::Spread(VEXSpecObject& changed) {
  if (theCurrent && theCurrent->IsBuilding())
    return theCurrent->EnterFromBuild(changed);
  VEXFeatureChange change;
  change.Enter(changed);
  change.FollowUp();
}

void VEXFeatureChange::SpreadReplayed(const Features& changed, const Features& placed, const Features& followed) {
  VEXFeatureChange change;
  for (VEXSpecObject* feature : changed)
    change.Enter(*feature);
  for (VEXSpecObject* feature : placed)
    if (!change._together.contains(feature)) {
      change._placed.insert(feature);
      change.Enter(*feature);
    }
  std::copy_if(followed.begin(), followed.end(), std::back_inserter(change._untold),
               [&](const VEXSpecObject* feature) { return !change._together.contains(feature); });
  change.FollowUp();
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
  failures.Throw();
}

void VEXFeatureChange::Enter(VEXSpecObject& feature) {
  // One that builds may have got its result in the middle of what is taken back, unless it would fail again.
  if (!feature.HasBuild() || feature.GetError())
    _done.insert(&feature);
  _written.emplace_back(&feature, ++_time);
  _untold.emplace_back(&feature);
  FollowBody(feature);
  _together.insert(&feature);
}

void VEXFeatureChange::EnterFromBuild(VEXSpecObject& feature) {
  _done.insert(_atWork);
  _written.emplace_back(&feature, ++_time);
  Publish(feature);
}

void VEXFeatureChange::FollowBody(VEXSpecObject& feature) {
  if (feature.FollowBody() && feature.GetPartContainer())
    _writtenIn = feature.GetPartContainer();
}

void VEXFeatureChange::Publish(VEXSpecObject& feature) {
  FollowBody(feature);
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
  while (!_written.empty() || !_untold.empty() || _writtenIn) {
    std::vector<VEXSpecObject_var> untold = std::exchange(_untold, {});
    if (const VEXPartContainer_var part = std::exchange(_writtenIn, {}))
      for (const VEXSpecObject_var& neighbour : part->FindWritten()) {
        _written.emplace_back(neighbour, ++_time);
        untold.push_back(neighbour);
      }
    const Features ordered = TakeFollowers();
    _together.clear();
    _placed.clear();
    const VEXFeatureUsers::Set updated(ordered.begin(), ordered.end());
    std::erase_if(untold, [&](const VEXSpecObject_var& feature) {
      if (updated.contains(feature) && feature->CanUpdate())
        return false; // it publishes its new result
      Publish(*feature);
      return true;
    });
    Run(ordered);
    for (const VEXSpecObject_var& feature : untold)
      if (_failed.contains(feature))
        Publish(*feature);
  }
  _errors.Throw();
}

VEXFeatureChange::Features VEXFeatureChange::TakeFollowers() {
  Features first;
  for (const auto& [feature, time] : std::exchange(_written, {})) {
    if (!VEXMMUpdateSettings::IsAutomatic())
      continue;
    _users.Read(feature->GetPartContainer());
    for (VEXSpecObject* user : _users.After(feature)) {
      const auto at = _updated.find(user);
      if ((at == _updated.end() || at->second < time) && !IsRightAlready(*feature, *user))
        first.push_back(user);
    }
  }
  return _users.InOrder(first, _done);
}

/// Who stood on one that only came back is as it was. What came back together with the one that writes into it has been
/// written already.
bool VEXFeatureChange::IsRightAlready(VEXSpecObject& feature, VEXSpecObject& user) const {
  if (_placed.contains(&feature) && !_users.IsMover(&user) && !user.GetError())
    return true;
  return _together.contains(&feature) && _together.contains(&user) &&
         (&feature == &user || user.GetMoved() == &feature);
}
