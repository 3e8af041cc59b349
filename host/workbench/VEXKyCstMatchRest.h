#pragma once

#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "VEXKyCstMatchSeen.h"

/// Kept with a curve or surface that is matched: how it comes to rest. In a circle each one would move again because of
/// the others. It does only by what can be seen, and as long as that gets less: where neighbours want different things,
/// going on would crumple them.
class VEXKyCstMatchRest {
public:
  using Matches = std::vector<VEXKyCstMatchSeen>;
  static constexpr double VisibleGap = 1e-3;

  bool IsToMove(const Matches&, double far, bool closesOnly, const std::function<bool()>& isInCircle);
  bool HasMoved(const Matches&) const; // by these, in the update at work

private:
  int _update = 0;                                            // in which it moved last
  std::map<std::pair<std::vector<int>, bool>, double> _moves; // how far constraints went last in that update
};
