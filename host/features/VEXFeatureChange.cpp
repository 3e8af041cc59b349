/*
 * Carries changes on to the features that use what has changed. The static entry points put a
 * change object on the stack, fill it and call FollowUp, which turns changed features into due
 * users; Run gives these their turn, and Renew makes their own users due for the next. Errors are
 * collected on the way and thrown at the end, so that one failure doesn't stop the others. What a
 * build changes in other features joins the change at work through EnterFromBuild.
 */
#include "VEXFeatureChange.h"

#include <algorithm>
#include <utility>

#include "VEXFeatureResult.h"
#include "VEXMMUpdateSettings.h"
#include "VEXScopeExit.h"
#include "VEXXHContext.h"

namespace {
VEXFeatureChange* theCurrent = nullptr;
int theLast = 0;               // its number
constexpr int mostTurns = 100; // what doesn't rest by then stays as it is
// Likewise where a circle of builds closes between features that have read so many inputs by then.
constexpr int mostInputs = 2000;

/// Be it through others, but not through what somebody writes.
bool IsBuiltOn(const VEXSpecObject& feature, const VEXSpecObject& other) {
  std::vector<const VEXSpecObject*> below{&feature};
  VEXFeatureUsers::Set seen;
  // Goes by index, since the list grows while it is read. The set of those seen ends the search
  // where inputs form a circle.
  for (std::size_t i = 0; i < below.size(); ++i) {
    if (below[i]->HasInput(&other))
      return true;
    for (const VEXSpecObject* input : below[i]->GetInputs())
      if (seen.insert(input).second)
        below.push_back(input);
  }
  return false;
}

} // namespace

// A change may start while another is at work, for instance from a listener. It takes the place of
// the outer one until its destructor puts that back.
VEXFeatureChange::VEXFeatureChange() : _outer(std::exchange(theCurrent, this)), _number(++theLast) {}

VEXFeatureChange::~VEXFeatureChange() { theCurrent = _outer; }

bool VEXFeatureChange::IsBuilding() const { return _atWork && _atWork->IsBuilding(); }

bool VEXFeatureChange::IsFollowing(const VEXSpecObject* feature) {
  return theCurrent && theCurrent->_isFollowing && (theCurrent->_atWork == feature || theCurrent->IsBuilding());
}

bool VEXFeatureChange::IsUpdating(const VEXSpecObject* feature) { return theCurrent && theCurrent->_atWork == feature; }

bool VEXFeatureChange::IsGoingBack() { return theCurrent && theCurrent->_isGoingBack; }

bool VEXFeatureChange::Reaches(const VEXSpecObject* from, const VEXSpecObject* to) {
  if (!theCurrent)
    return false;
  theCurrent->_users.Read(from->GetPartContainer());
  return theCurrent->_users.Reaches(from, to);
}

int VEXFeatureChange::GetNumber() { return theCurrent ? theCurrent->_number : theLast; }

void VEXFeatureChange::Spread(VEXSpecObject& changed) {
  // Only a build joins the change at work. Anything else, such as a listener's change, gets one of
  // its own and is followed up at once.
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
      // A feature that is among the changed ones as well counts as changed, and its users follow.
      change._placed.insert(feature);
      change.Enter(*feature);
    }
  // These are only put down for publishing, not entered, so nobody becomes due because of them.
  std::copy_if(followed.begin(), followed.end(), std::back_inserter(change._untold),
               [&](const VEXSpecObject* feature) { return !change._together.contains(feature); });
  // Has to come before FollowUp, which empties the list of changed features that this starts from.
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
    // The order may name features that nobody asked for. The set is copied, as it has to stay
    // whole for Run.
    std::erase_if(ordered, [wanted = change._due](const VEXSpecObject* feature) { return !wanted.contains(feature); });
  }
  // Following is still off here, so Renew makes nobody due who hasn't had a turn in this change.
  change.Run(ordered, {});
  // Taken out before FollowUp, because updates of followers put their failures into the same
  // member.
  VEXFirstError failures = std::exchange(change._failures, {}); // those of who follows don't count
  change.FollowUp();
  change._errors.Throw();
  failures.Throw();
}

void VEXFeatureChange::Ask(VEXSpecObject& feature) {
  if (theCurrent)
    theCurrent->SetDue(feature, true);
}

void VEXFeatureChange::Enter(VEXSpecObject& feature) {
  _changed.emplace_back(&feature);
  _untold.emplace_back(&feature);
  FollowBody(feature);
  // Who is in this set is turned down by SetDue for the rest of the change.
  _together.insert(&feature);
  // One that builds may have got its result in the middle of what is taken back, unless it would fail again.
  if (!feature.HasBuild() || feature.GetError())
    _right.insert(&feature);
}

void VEXFeatureChange::EnterFromBuild(VEXSpecObject& feature) {
  _written.insert(&feature);
  _users.Read(feature.GetPartContainer());
  // If the feature at work writes into this one, others that write into the same one get no turn
  // because of it; its remaining users do. While going back, all of them may.
  const bool isMovedTogether = _users.GetMoved(_atWork) == &feature && !_isGoingBack;
  for (VEXSpecObject* user : _users.After(&feature))
    if (!isMovedTogether || _users.GetMoved(user) != &feature)
      SetDue(*user, true);
  Publish(feature);
}

void VEXFeatureChange::FollowBody(VEXSpecObject& feature) {
  if (feature.FollowBody() && feature.GetPartContainer())
    _writtenIn = feature.GetPartContainer();
}

void VEXFeatureChange::Publish(VEXSpecObject& feature) {
  FollowBody(feature);
  // An error of a listener is kept until the end, and the other features are still published.
  _errors.Run([&] { feature.Publish(); });
}

void VEXFeatureChange::SetDue(VEXSpecObject& feature, bool isNewToo) {
  const auto turns = _turns.find(&feature);
  // One without a turn so far needs leave from the caller and automatic updates. One that had a
  // turn may come again in either case: after 99 turns it gets its hundredth, after 100 none.
  const bool canFollow =
      turns == _turns.end() ? isNewToo && VEXMMUpdateSettings::IsAutomatic() : turns->second < mostTurns;
  // Insertion fails for one that is due already, which keeps it from standing in the list twice.
  if (canFollow && !_right.contains(&feature) && _due.insert(&feature).second)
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
  if (!VEXMMUpdateSettings::IsAutomatic())
    return;
  // Builds learn of this through IsGoingBack. The flag falls when the function is left, even by an
  // error, so the followers' builds don't see it.
  _isFollowing = _isGoingBack = true;
  const VEXScopeExit over([this] { _isGoingBack = false; });
  Features first;
  for (const VEXSpecObject_var& changed : _changed) {
    _users.Read(changed->GetPartContainer());
    const Features after = _users.After(changed);
    first.insert(first.end(), after.begin(), after.end());
  }
  // Updated directly, without counting a turn or taking it off the due ones, so FollowUp can still
  // give it one.
  for (VEXSpecObject* feature : _users.InOrder(first))
    if (_users.GetMoved(feature))
      UpdateOne(*feature);
}

void VEXFeatureChange::FollowUp() {
  _isFollowing = true;
  while (!_changed.empty() || !_next.empty() || !_untold.empty() || _writtenIn) {
    // The lists are emptied before they are worked through, because listeners and builds may add
    // to them meanwhile; what they add is for the next round.
    std::vector<VEXSpecObject_var> untold = std::exchange(_untold, {});
    // Features that share geometry written in place have changed without an update of their own,
    // so they are published and their users become due as well.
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
    std::erase_if(_next, [this](const VEXSpecObject* feature) { return !_due.contains(feature); }); // has had its turn
    const Features ordered = _users.InOrder(std::exchange(_next, {}));
    // What was known of the features entered at the start holds for the first round only. A later
    // change of the same ones is followed like others.
    _together.clear();
    _placed.clear();
    const VEXFeatureUsers::Set followers(ordered.begin(), ordered.end());
    VEXFeatureUsers::Set waiting; // for their turn, in which they may get a new result
    for (const VEXSpecObject_var& feature : untold)
      if (followers.contains(feature) && feature->CanUpdate())
        waiting.insert(feature);
      else
        Publish(*feature);
    Run(ordered, waiting);
  }
}

bool VEXFeatureChange::HasFailedInput(const VEXSpecObject& feature) const {
  const Features inputs = feature.GetInputs();
  return std::any_of(inputs.begin(), inputs.end(), [this](VEXSpecObject* input) { return _failed.contains(input); });
}

void VEXFeatureChange::Run(const Features& ordered, const VEXFeatureUsers::Set& untold) {
  // Holds references, as an update or a listener may drop a feature that is still to come in the
  // plain pointers.
  const std::vector<VEXSpecObject_var> kept(ordered.begin(), ordered.end());
  // What was written into in the last turn counts as renewed in this one, which lets IsBuiltRound
  // see circles that close through writing.
  _renewed = std::exchange(_written, {});
  for (VEXSpecObject* feature : ordered) {
    // One that is no longer due is skipped. If there is no new result, an earlier change that
    // waited for this turn is published now.
    const bool isRenewed = _due.erase(feature) && Renew(*feature);
    if (!isRenewed && untold.contains(feature))
      Publish(*feature);
  }
}

/// Whether a circle in which features are built on each other ends here: it has come to rest, or takes too long.
bool VEXFeatureChange::IsBuiltRound(const VEXSpecObject& feature, const VEXSpecObject& user,
                                    const VEXBody* before) const {
  if (!_renewed.contains(&user) || !IsBuiltOn(feature, user))
    return false;
  const auto inputs = static_cast<int>(feature.GetInputs().size() + user.GetInputs().size());
  // With 50 inputs between the two, the circle is cut at the 41st turn, as 50 * 41 = 2050 is above
  // 2000. Otherwise it ends when the update has left the body the same.
  return inputs * _turns.at(&feature) > mostInputs || VEXFeatureResult::IsSame(before, feature.GetBody());
}

bool VEXFeatureChange::Renew(VEXSpecObject& feature) {
  ++_turns[&feature];
  _renewed.insert(&feature);
  // Held from before the update, which may give the feature another body; the comparison needs
  // both.
  const VEXBody_var before = feature.GetBody();
  // With a failed input the update isn't even tried, and the feature counts as failed itself. In
  // that way a failure passes down from user to user.
  const bool isRight = !HasFailedInput(feature) && UpdateOne(feature);
  if (isRight)
    _failed.erase(&feature);
  else
    _failed.insert(&feature);
  // Done after a failure, too: users that had failed or been updated before have to learn of it in
  // their next turn.
  for (VEXSpecObject* user : _users.Of(&feature))
    if (!IsBuiltRound(feature, *user, before))
      SetDue(*user, _isFollowing);
  return isRight;
}

bool VEXFeatureChange::UpdateOne(VEXSpecObject& feature) {
  // Clears the mark even if the update throws. IsUpdating, IsFollowing and IsBuilding go by it,
  // and would otherwise take later changes for part of this build.
  const VEXScopeExit over([this] { _atWork = nullptr; });
  _atWork = &feature;
  return VEXXHContext::Run([&] { feature.Update(); }, [&](const VEXError&) { _failures.Keep(); });
}
