#include "VEXFeatureChange.h"

#include <algorithm>
#include <utility>

#include "VEXMMUpdateSettings.h"
#include "VEXScopeExit.h"
#include "VEXXHContext.h"

namespace {
VEXFeatureChange* theCurrent = nullptr;
constexpr int mostTurns = 100; // what doesn't rest by then stays as it is
} // namespace

VEXFeatureChange::VEXFeatureChange() : _outer(std::exchange(theCurrent, this)) {}

VEXFeatureChange::~VEXFeatureChange() { theCurrent = _outer; }

bool VEXFeatureChange::IsBuilding() const { return _atWork && _atWork->IsBuilding(); }

bool VEXFeatureChange::IsFollowing(const VEXSpecObject* feature) {
  return theCurrent && theCurrent->_isFollowing && (theCurrent->_atWork == feature || theCurrent->IsBuilding());
}

bool VEXFeatureChange::IsUpdating(const VEXSpecObject* feature) { return theCurrent && theCurrent->_atWork == feature; }

int VEXFeatureChange::GetTurn() {
  return theCurrent && theCurrent->_atWork ? theCurrent->_turns[theCurrent->_atWork] : 1;
}

void VEXFeatureChange::Spread(VEXSpecObject& changed) {
  if (theCurrent && theCurrent->IsBuilding())
    return theCurrent->EnterFromBuild(changed);
  VEXFeatureChange change;
  change.Enter(changed);
  change.FollowUp();
  change._errors.Throw();
}

void VEXFeatureChange::SpreadReplayed(const Features& changed, const Features& placed, const Features& followed,
                                      bool isOver) {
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
  if (isOver)
    change.GoBack();
  change.FollowUp();
  change._errors.Throw();
}

void VEXFeatureChange::Update(const Features& asked) {
  VEXFeatureChange change;
  change._due.insert(asked.begin(), asked.end());
  Features ordered = asked;
  if (asked.size() > 1) {
    for (const VEXSpecObject* feature : asked)
      change._users.Read(feature->GetPartContainer());
    ordered = change._users.InOrder(asked);
    std::erase_if(ordered, [wanted = change._due](const VEXSpecObject* feature) { return !wanted.contains(feature); });
  }
  change.Run(ordered);
  VEXFirstError failures = std::exchange(change._failures, {}); // those of who follows don't count
  change.FollowUp();
  change._errors.Throw();
  failures.Throw();
}

void VEXFeatureChange::Enter(VEXSpecObject& feature) {
  _changed.emplace_back(&feature);
  _untold.emplace_back(&feature);
  FollowBody(feature);
  _together.insert(&feature);
  // One that builds may have got its result in the middle of what is taken back, unless it would fail again.
  if (!feature.HasBuild() || feature.GetError())
    _turns[&feature] = mostTurns;
}

void VEXFeatureChange::EnterFromBuild(VEXSpecObject& feature) {
  _users.Read(feature.GetPartContainer());
  for (VEXSpecObject* user : _users.After(&feature))
    if (_users.GetMoved(_atWork) != &feature || _users.GetMoved(user) != &feature) // those move it together
      SetDue(*user, true);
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

void VEXFeatureChange::SetDue(VEXSpecObject& feature, bool isNewToo) {
  const auto turns = _turns.find(&feature);
  const bool canFollow =
      turns == _turns.end() ? isNewToo && VEXMMUpdateSettings::IsAutomatic() : turns->second < mostTurns;
  if (canFollow && _due.insert(&feature).second)
    _next.push_back(&feature);
}

/// Who stood on one that only came back is as it was. What came back together with the one that writes into it has been
/// written already.
bool VEXFeatureChange::IsRightAlready(VEXSpecObject& changed, VEXSpecObject& user) const {
  const VEXSpecObject* moved = _users.GetMoved(&user);
  if (_placed.contains(&changed) && !moved && !user.GetError())
    return true;
  return _together.contains(&changed) && _together.contains(&user) && (&changed == &user || moved == &changed);
}

/// In circles only this leads back exactly: what somebody follows there depends on himself.
void VEXFeatureChange::GoBack() {
  _isFollowing = true;
  Features first;
  for (const VEXSpecObject_var& changed : _changed) {
    _users.Read(changed->GetPartContainer());
    const Features after = _users.After(changed);
    first.insert(first.end(), after.begin(), after.end());
  }
  for (VEXSpecObject* feature : _users.InOrder(first))
    if (_users.GetMoved(feature) && !feature->GetError()) {
      const VEXScopeExit over([this] { _atWork = nullptr; });
      _atWork = feature;
      VEXXHContext::Run([&] { feature->Update(); });
      SetDue(*feature, true);
    }
}

void VEXFeatureChange::FollowUp() {
  _isFollowing = true;
  while (!_changed.empty() || !_next.empty() || !_untold.empty() || _writtenIn) {
    std::vector<VEXSpecObject_var> untold = std::exchange(_untold, {});
    if (const VEXPartContainer_var part = std::exchange(_writtenIn, {}))
      for (const VEXSpecObject_var& neighbour : part->FindWritten()) {
        _changed.push_back(neighbour);
        untold.push_back(neighbour);
      }
    for (const VEXSpecObject_var& changed : std::exchange(_changed, {})) {
      _users.Read(changed->GetPartContainer());
      for (VEXSpecObject* user : _users.After(changed))
        if (!IsRightAlready(*changed, *user))
          SetDue(*user, true);
    }
    const Features ordered = _users.InOrder(std::exchange(_next, {}));
    _together.clear();
    _placed.clear();
    const VEXFeatureUsers::Set updated(ordered.begin(), ordered.end());
    std::erase_if(untold, [&](const VEXSpecObject_var& feature) {
      if (updated.contains(feature) && feature->CanUpdate())
        return false; // it publishes its new result
      Publish(*feature);
      return true;
    });
    const VEXFeatureUsers::Set renewed = Run(ordered);
    for (const VEXSpecObject_var& feature : untold)
      if (!renewed.contains(feature))
        Publish(*feature);
  }
}

bool VEXFeatureChange::HasFailedInput(const VEXSpecObject& feature) const {
  const Features inputs = feature.GetInputs();
  return std::any_of(inputs.begin(), inputs.end(), [this](VEXSpecObject* input) { return _failed.contains(input); });
}

VEXFeatureUsers::Set VEXFeatureChange::Run(const Features& ordered) {
  const std::vector<VEXSpecObject_var> kept(ordered.begin(), ordered.end());
  VEXFeatureUsers::Set renewed;
  for (VEXSpecObject* feature : ordered) {
    if (!_due.erase(feature))
      continue;
    ++_turns[feature];
    const VEXScopeExit over([this] { _atWork = nullptr; });
    _atWork = feature;
    const bool isRight = !HasFailedInput(*feature) &&
                         VEXXHContext::Run([&] { feature->Update(); }, [&](const VEXError&) { _failures.Keep(); });
    if (isRight) {
      _failed.erase(feature);
      renewed.insert(feature);
    } else
      _failed.insert(feature);
    for (VEXSpecObject* user : _users.Of(feature))
      SetDue(*user, _isFollowing);
  }
  return renewed;
}
