#pragma once

#include "VEXFeatureUsers.h"
#include "VEXFirstError.h"
#include "VEXPartContainer.h"

/// A change of features and all that follows from it. It goes in turns: in each those features follow, in order, that
/// stand on something newer than themselves. So each follows once, and circles, where features write into one another,
/// go on until nothing moves any more. One that fails carries its error itself, and those that use it stay as they are.
class VEXFeatureChange {
public:
  using Features = std::vector<VEXSpecObject*>;

  /// Publishes a feature that has changed already, then what shares its geometry; updates who stands on it, as long as
  /// updates are automatic. What a build says of other features belongs to the change that it is part of.
  static void Spread(VEXSpecObject& changed);
  /// The same for all that undo or redo has changed. Those that only came back, or have another place, moved nobody:
  /// only who failed without them, or writes into others, follows. Those that others have followed already are only
  /// published. Some of it comes before the step is over, while features are there that will leave.
  static void SpreadReplayed(const Features& changed, const Features& placed, const Features& followed, bool isOver);
  /// Updates these alone, and whoever follows what they write into other features. The first error goes on at the end.
  static void Update(const Features& asked);
  /// One that depends on what the feature at work does, though it doesn't stand on it, gets a turn, too.
  static void Ask(VEXSpecObject&);
  /// Whether features that write into others go back to what these were at the end of a step, before anybody follows
  /// what undo or redo has changed.
  static bool IsGoingBack();
  /// Whether what becomes of a feature comes to another one, or back to itself, in the change at work.
  static bool Reaches(const VEXSpecObject* from, const VEXSpecObject* to);
  static int GetNumber(); // of the change at work: later ones have higher numbers
  /// Whether an update of this feature is part of a change already.
  static bool IsUpdating(const VEXSpecObject*);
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
  void SetDue(VEXSpecObject&, bool isNewToo);
  bool IsRightAlready(VEXSpecObject& changed, VEXSpecObject& user) const;
  void GoBack();   // those that write into others, before anybody follows
  void FollowUp(); // until nothing is left that stands on something newer
  void Run(const Features& ordered, const VEXFeatureUsers::Set& untold); // those that are due
  bool Renew(VEXSpecObject&);                                            // false: it is as it was
  bool IsBuiltRound(const VEXSpecObject&, const VEXSpecObject& user, const VEXBody* before) const;
  bool UpdateOne(VEXSpecObject&);
  bool HasFailedInput(const VEXSpecObject&) const;

  VEXFeatureChange* _outer; // a listener changes something else meanwhile
  const int _number;
  VEXFeatureUsers _users;
  Features _next; // who has become due, in this order
  VEXFeatureUsers::Set _due, _failed;
  VEXFeatureUsers::Set _right;                          // already: they stay as they are
  std::unordered_map<const VEXSpecObject*, int> _turns; // in which it was updated
  VEXFeatureUsers::Set _renewed;                        // in this turn, or written into in the one before
  VEXFeatureUsers::Set _written;                        // in this turn
  VEXFeatureUsers::Set _together;                       // changed at once, before anybody follows
  VEXFeatureUsers::Set _placed;                         // of these, with the result that they had
  std::vector<VEXSpecObject_var> _changed;              // nobody is due because of them yet
  std::vector<VEXSpecObject_var> _untold;               // have changed, and not published yet
  VEXPartContainer_var _writtenIn; // some of its geometry, which features may share, was written in place
  bool _isFollowing = false, _isGoingBack = false;
  VEXSpecObject* _atWork = nullptr;
  VEXFirstError _errors, _failures; // of listeners, of updates
};
