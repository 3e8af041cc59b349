/*
 * Lets a matched shape that is in a circle move again within one update only while its gap keeps
 * shrinking.
 */
#include "VEXKyCstMatchRest.h"

#include "VEXFeatureChange.h"
#include "VEXMathConstant.h"

bool VEXKyCstMatchRest::IsToMove(const Matches& matches, double far, bool closesOnly,
                                 const std::function<bool()>& isInCircle) {
  const int update = VEXFeatureChange::GetNumber();
  if (std::exchange(_update, update) != update)
    _moves.clear();
  const auto [last, isFirst] = _moves.try_emplace({VEXKyGetNumbers(matches), closesOnly}, VEXMathInfinite);
  // The first call leaves infinity stored, so a second one passes with any visible gap; after 1.0,
  // the next has to be below 0.8.
  return isFirst || (far > VisibleGap && far < 0.8 * std::exchange(last->second, far)) || !isInCircle();
}

bool VEXKyCstMatchRest::HasMoved(const Matches& matches) const {
  return _update == VEXFeatureChange::GetNumber() && _moves.contains({VEXKyGetNumbers(matches), false});
}
