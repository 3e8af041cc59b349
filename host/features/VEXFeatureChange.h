#pragma once

#include "VEXFeatureUsers.h"
#include "VEXFirstError.h"
#include "VEXPartContainer.h"

/// A change of features and all that follows from it, in an order found first. Each feature that follows is updated
/// once; again only when what it stands on was written later. One that writes into others follows again only when these
/// were built once more, so that circles come to rest. One that fails carries its error itself, and those that use it
/// stay as they are.
class VEXFeatureChange {
public:
  using Features = std::vector<VEXSpecObject*>;

  /// Publishes a feature that has changed already, then what shares its geometry; updates who stands on it, as long as
  /// updates are automatic. What a build says of other features belongs to the change that it is part of.
  static void Spread(VEXSpecObject& changed);
  /// The same for all that undo or redo has changed. Those that only came back, or have another place, moved nobody:
  /// only who failed without them, or writes into others, follows. Those that others have followed already are only
  /// published.
  static void SpreadReplayed(const Features& changed, const Features& placed, const Features& followed);
  /// Updates these alone, and whoever follows what they write into other features. The first error goes on at the end.
  static void Update(const Features& asked);
  /// Whether this feature gets its result because it, or the one whose build is under way, follows another.
  static bool IsFollowing(const VEXSpecObject*);

private:
  VEXFeatureChange();
  ~VEXFeatureChange();
  VEXFeatureChange(const VEXFeatureChange&) = delete;
  VEXFeatureChange& operator=(const VEXFeatureChange&) = delete;

  bool IsBuilding() const;
  void Enter(VEXSpecObject& changed); // before anybody follows
  void EnterFromBuild(VEXSpecObject& changed);
  void FollowBody(VEXSpecObject&);
  void Publish(VEXSpecObject&);
  void Run(const Features& ordered);
  void FollowUp(); // until nothing is left that stands on something newer; then the first error of listeners goes on
  Features TakeFollowers();
  bool IsRightAlready(VEXSpecObject& feature, VEXSpecObject& user) const;

  VEXFeatureChange* _outer; // a listener changes something else meanwhile
  VEXFeatureUsers _users;
  VEXFeatureUsers::Set _done, _failed;
  VEXFeatureUsers::Set _together; // changed at once, before anybody follows
  VEXFeatureUsers::Set _placed;   // of these, with the result that they had
  int _time = 0;
  std::vector<std::pair<VEXSpecObject_var, int>> _written; // and when
  std::vector<VEXSpecObject_var> _untold;                  // have changed, and not published yet
  std::unordered_map<const VEXSpecObject*, int> _updated;  // when
  VEXPartContainer_var _writtenIn; // some of its geometry, which features may share, was written in place
  bool _isFollowing = false;
  VEXSpecObject* _atWork = nullptr;
  VEXFirstError _errors, _failures; // of listeners, of updates
};
