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

  /// Into which feature another one writes; null for most.
  const VEXSpecObject* GetMoved(const VEXSpecObject* feature) const {
    const auto moved = _moved.find(feature);
    return moved == _moved.end() ? nullptr : moved->second;
  }
  const Features& Of(const VEXSpecObject*) const; // direct users, the oldest first
  /// Who stands directly on a feature, or on what it writes into. Last come, the oldest first, those that only read it,
  /// because ways are taken from the end.
  Features After(const VEXSpecObject*) const;
  /// The first ones and what follows from them, each after what it stands on. Where features follow one another in a
  /// circle, the way round begins at the first. Those that write into the same feature come together.
  Features InOrder(const Features& first) const;
  /// Whether what becomes of a feature comes to another one, or back to itself.
  bool Reaches(const VEXSpecObject* from, const VEXSpecObject* to) const;

private:
  Features GatherMovers(const Features& ordered) const;

  std::unordered_set<const VEXPartContainer*> _read;
  std::vector<VEXSpecObject_var> _features; // kept: listeners may remove them meanwhile
  std::unordered_map<const VEXSpecObject*, Features> _users;
  std::unordered_map<const VEXSpecObject*, const VEXSpecObject*> _moved; // by movers
};
