/*
 * Samples a yes-or-no question at even steps and halves the way at each change of answer; a part
 * shorter than a step may fall between two samples.
 */
#include "VEXPartsWhere.h"

std::vector<std::pair<double, double>> VEXPartsWhere(const std::function<bool(double)>& holds, double low,
                                                     double high) {
  constexpr int steps = 100;
  std::vector<std::pair<double, double>> parts;
  double last = low;
  bool didHold = holds(low);
  if (didHold)
    parts.emplace_back(low, low);
  for (int i = 1; i <= steps; ++i) {
    const double t = i == steps ? high : low + (high - low) * i / steps;
    const bool doesHold = holds(t);
    if (doesHold != didHold) {
      double from = last, to = t;
      // from keeps the old answer and to takes the new one, so the end stored for a part is a
      // place where it holds.
      for (int half = 0; half < 40; ++half)
        (holds((from + to) / 2) == didHold ? from : to) = (from + to) / 2;
      if (doesHold)
        parts.emplace_back(to, to);
      else
        parts.back().second = from;
    }
    if (doesHold)
      parts.back().second = t;
    last = t;
    didHold = doesHold;
  }
  return parts;
}
