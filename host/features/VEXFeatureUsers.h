#pragma once

#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "VEXSpecObject.h"

/// Who stands on whom in a part, read once for all that follows a change.
class VEXFeatureUsers {
public:
  using Features = std::vector<VEXSpecObject*>;
  using Set = std::unordered_set<const VEXSpecObject*>;

  void Read(const VEXPartContainer*); // once, however often it is asked for

  bool IsMover(const VEXSpecObject* feature) const { return _moved.contains(feature); } // writes into another feature
  /// Who stands directly on a feature, or on what it writes into. Last come, the oldest first, those that only read it,
  /// because ways are taken from the end.
  Features After(const VEXSpecObject*) const;
  /// The first ones and what follows from them, each after what it stands on. Where features follow one another in a
  /// circle, the way round begins at the first. Features that are done end a way.
  Features InOrder(const Features& first, const Set& done) const;

private:
  const Features& Of(const VEXSpecObject*) const; // the oldest first

  std::unordered_set<const VEXPartContainer*> _read;
  std::vector<VEXSpecObject_var> _features; // kept: listeners may remove them meanwhile
  std::unordered_map<const VEXSpecObject*, Features> _users;
  std::unordered_map<const VEXSpecObject*, const VEXSpecObject*> _moved; // by movers
};
