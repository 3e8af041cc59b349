/*
 * Rounds to hundredths by flooring, 2.378 to 2.38, and leaves a value beyond the int range
 * unrounded.
 */
#include "VEXKyPercentText.h"

#include <cmath>
#include <limits>

VEXUnicodeString VEXKyPercentText(double percentage) {
  const double hundredths = std::floor((percentage + 0.005) * 100);
  const bool canRound = std::abs(hundredths) <= std::numeric_limits<int>::max();
  VEXUnicodeString text;
  text.BuildFromNum(canRound ? hundredths / 100 : percentage, "%g");
  return text;
}
