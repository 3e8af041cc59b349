/*
 * Cuts each part down to the parameters where no overlapping part is nearer, by testing single
 * parameters and leaving the search for the borders to VEXPartsWhere.
 */
#include "VEXNearestParts.h"

#include "VEXPartsWhere.h"

std::vector<std::vector<std::pair<double, double>>> VEXNearestParts(const std::vector<VEXDistantPart>& all,
                                                                    double tolerance) {
  std::vector<std::vector<std::pair<double, double>>> left;
  for (const VEXDistantPart& part : all) {
    std::vector<const VEXDistantPart*> rivals;
    for (const VEXDistantPart& other : all)
      if (&other != &part && other.low < part.high && other.high > part.low)
        rivals.push_back(&other);
    const auto isNearest = [&](double t) {
      const double own = part.distance(t);
      // The earlier part wins within the tolerance: with 0.1, distances 5.05 and 5 leave the
      // earlier one, since 5 > 5.05 - 0.1.
      for (const VEXDistantPart* other : rivals)
        if (t >= other->low && t <= other->high && own > other->distance(t) + (&part < other ? tolerance : -tolerance))
          return false;
      return true;
    };
    left.push_back(rivals.empty() ? std::vector{std::pair(part.low, part.high)}
                                  : VEXPartsWhere(isNearest, part.low, part.high));
  }
  return left;
}
