/*
 * Turns measured values into places along the colour scale, as numbers from 0 to 1 across the
 * image. The active levels and tolerances are gathered once for a face, then each value is moved
 * onto or off a nearby level and placed by one of three ways: by value, by magnitude with signs,
 * or on the scale of five radii. They share the same arithmetic, which finds the share of the way
 * between two levels and applies it to their places. The levels must already be in the order that
 * the chosen way expects, since nothing here sorts them.
 */
#include <algorithm>
#include <cmath>

#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXKySurfCurvMap.h"

/// A scale, with what counts as equal to one of its levels.
struct VEXKySurfCurvMap::Levels {
  // Borrowed from the arrays of the map, so a scale must not outlive it, and a change of levels
  // shows through.
  const double* values;
  const float* places; // in the image
  int count;
  // Within epsilon a value is at a level; snap is the distance over which a value is moved, never
  // more than half the smallest gap.
  double epsilon, snap;

  double operator[](int i) const { return values[i]; }
  double Last() const { return values[count - 1]; }
  bool IsAt(double value, int i) const { return std::abs(value - values[i]) <= epsilon; }
  /// Between the levels k - 1 and k.
  float Between(int k, float share) const { return std::max(0.f, share) * (places[k] - places[k - 1]) + places[k - 1]; }
  float Between(int k, double value) const;
  float AcrossZero(int k, double value) const;         // likewise, where the lower level lies below zero
  float Before(int i, double value, double end) const; // from the start of the image, at `end`, to a level
  float After(int i, double value, double end) const;  // from a level to the end of the image
};

namespace {

/// How far a value is on the way. A way of no length is passed already, or not begun.
float Share(double value, double from, double to, float ofNoLength) {
  // Distances are absolute, so rising and falling scales both work, but a value behind the start
  // counts as if it lay ahead. Callers pick the right interval first.
  return from == to ? ofNoLength : static_cast<float>(std::abs(value - from) / std::abs(to - from));
}

/// The ends of the image belong to what lies beyond the scale.
float KeepInside(float place) { return place <= 0 ? 1e-5f : place >= 1 ? 0.9999f : place; }

bool IsNear(double a, double b, double distance) { return std::abs(a - b) <= distance; }

} // namespace

float VEXKySurfCurvMap::Levels::Between(int k, double value) const {
  return Between(k, Share(value, values[k - 1], values[k], 0));
}
/// By magnitude the levels grow towards the change of signs: values beyond them run on through infinity to the other
/// side, unless that has a level of its own.
float VEXKySurfCurvMap::Levels::AcrossZero(int k, double value) const {
  // Inverses make the way through infinity finite. From level -2 to level 4, the value -4 gives
  // (0.5 - 0.25) / 0.75, a third of the way, and an infinite radius about two thirds.
  const double from = values[k - 1], to = values[k];
  if (to == 0 || to >= VEXMathInfinite)
    return Between(k, value);
  return Between(k, Share(1 / value, 1 / from, 1 / to, 0));
}
float VEXKySurfCurvMap::Levels::Before(int i, double value, double end) const {
  // A level 10 at place 0.2 with the end at 0 puts the value 5 at 0.1. The cap keeps values past
  // the level from going beyond its place.
  return std::min(1.f, Share(value, end, values[i], 1)) * places[i];
}
float VEXKySurfCurvMap::Levels::After(int i, double value, double end) const {
  // A level 10 at place 0.8 with the end at 20 puts the value 15 at 0.9. There is no cap here, so
  // callers limit the result.
  return Share(value, values[i], end, 0) * (1 - places[i]) + places[i];
}

VEXKySurfCurvMap::Levels VEXKySurfCurvMap::GetLevels() const {
  const auto factory = GetCurrentGeoFactory();
  const VEXTolerance tolerance = factory ? factory->GetToleranceObject() : VEXTolerance();
  Levels levels{_active.data(), _coordinates.data(), _levelCount, tolerance.GetSmallLength(), 0};
  if (_quantity == SmallestRadius)
    levels = {_fiveRadii.data(), _fiveCoordinates.data(), FiveLevels, levels.epsilon, 0};
  if (levels.count < 2 || _quantity == Convexity)
    return levels;
  double gap = VEXMathInfinite;
  // The gap is taken between magnitudes, which is never more than the real distance. Levels -5 and
  // 5 therefore give 0, as equal levels do, and nothing is snapped.
  for (int i = 1; i < levels.count; ++i)
    gap = std::min(gap, std::abs(std::abs(levels[i]) - std::abs(levels[i - 1])));
  levels.snap = std::min(tolerance.GetResolution(), gap / 2);
  return levels;
}

void VEXKySurfCurvMap::FindPlaces(const std::vector<double>& values, float* textureCoordinates) const {
  const Levels levels = GetLevels();
  // Three coordinates belong to a vertex and only the first is written; the others keep the zeros
  // set before the measuring.
  for (std::size_t i = 0; i < values.size(); ++i)
    textureCoordinates[3 * i] = PlaceOf(values[i], levels);
}

float VEXKySurfCurvMap::PlaceOf(double value, const Levels& levels) const {
  if (_quantity < Gaussian || _quantity > GaussianOnItsOwnScale)
    return 0;
  // Only the sign matters. Products that are negative by less than 1e-24 count as zero, so
  // rounding on a flat surface does not show as bending to both sides.
  if (_quantity == Convexity)
    return KeepInside(static_cast<float>(value) < -1e-24f ? 0.f : 1.f);
  if (_quantity == SmallestRadius)
    return KeepInside(PlaceOfRadius(static_cast<float>(value), levels));
  // With one level there is no interval to share out, and the functions below read levels[1].
  if (levels.count < 2)
    return levels.places[0];
  const bool isFirst = SnapToLevels(value, levels);
  if (_extremaMode == 0)
    return isFirst ? levels.places[0] : PlaceByValue(value, levels);
  return _extremaMode == 1 ? PlaceByMagnitude(value, levels) : 0;
}

/// Values next to the ends of the scale belong to it.
bool VEXKySurfCurvMap::SnapToLevels(double& value, const Levels& levels) const {
  if (_quantity == Gaussian)
    return false;
  const double first = levels[0], last = levels.Last(), snap = levels.snap;
  const bool isOneOfTwo = _quantity == Least || _quantity == Greatest || _quantity == Mean;
  // A value within one percent of an end is moved just inside the scale: with a first level of 2,
  // the value 1.985 becomes 2 + snap and is not coloured as lying outside. If both ends nearly
  // coincide, other values go there too.
  if (!isOneOfTwo || !_radiusMode) {
    const double near = std::abs(first) / 100;
    if (IsNear(first, value, near))
      value = first + snap;
    else if (IsNear(last, value, std::abs(last) / 100))
      value = last - snap;
    else if (IsNear(last, first, near))
      value = first + snap;
    return false;
  }
  // Numbers as large as an infinite radius have no fraction left.
  const auto isFlat = [&](double level) {
    return IsNear(value, VEXMathInfinite, 1) && IsNear(VEXMathInfinite, level, snap + 4096);
  };
  const auto isHalfFlat = [&](double level) { // the mean of an infinite radius and another one
    return IsNear(value, VEXMathInfinite / 2, 100) && IsNear(VEXMathInfinite / 2, level, snap + 2048);
  };
  if (IsNear(first, value, snap))
    value = first;
  else if (IsNear(last, value, snap))
    value = last;
  else if (IsNear(last, first, snap)) {
    // On a scale shrunk to one infinite level, comparing could put a flat vertex outside. The
    // answer true lets PlaceOf take the first place directly when levels go by value.
    if ((_quantity == Greatest && isFlat(first)) || (_quantity == Mean && isHalfFlat(first))) {
      value = first;
      return true;
    }
  } else if (_quantity == Greatest && isFlat(last))
    value = last;
  return false;
}

float VEXKySurfCurvMap::PlaceByValue(double value, const Levels& levels) const {
  const int last = levels.count - 1;
  if (levels.IsAt(value, 0))
    return levels.places[0];
  if (levels.IsAt(value, last))
    return levels.places[last];
  if (value < levels[0]) {
    // The colours below the scale run out one gap before the first level: with levels 10 and 20
    // the end is 0, so 5 has half the first place and -3 has 0.
    const double end = static_cast<float>(levels[0] - (levels[1] - levels[0]));
    return value > end ? levels.Before(0, value, end) : 0;
  }
  if (value >= levels[last]) {
    const double end = static_cast<float>(levels[last] + (levels[last] - levels[last - 1]));
    return value < end ? levels.After(last, value, end) : 1;
  }
  // An interval holds its upper level but not its lower one. Two equal levels make an empty
  // interval that no value enters.
  for (int k = last; k > 0; --k)
    if (levels[k - 1] < value && value <= levels[k])
      return levels.Between(k, value);
  return 0;
}

float VEXKySurfCurvMap::PlaceByMagnitude(double value, const Levels& levels) const {
  const auto isFinite = [&levels](int i) { return std::abs(levels[i]) <= VEXMathInfinite; };
  int first = 0, last = levels.count - 1;
  // Ends beyond infinity cannot bound an interval, so they are skipped; an end equal to
  // VEXMathInfinite still counts. If at most one level remains, the place is 0.
  while (first < last && !isFinite(first))
    ++first;
  while (last > first && !isFinite(last))
    --last;
  if (first == last)
    return 0;
  const auto [lowest, highest] = std::minmax_element(levels.values, levels.values + levels.count);
  const bool isNegative = levels[first] < 0;
  if (isNegative != (levels[last] < 0))
    return KeepInside(PlaceAcrossZero(value, levels, first, last, *lowest, *highest));
  if (levels.IsAt(value, 0))
    return KeepInside(levels.places[0]);
  // Levels -1, -2, -4 become 1, 2, 4 for the comparison, so one pair of tests finds values outside
  // the scale on either side of zero.
  const double sign = isNegative ? -1 : 1; // by magnitude they increase
  if (sign * value < sign * levels[0])
    return KeepInside(levels.Before(0, value, *lowest));
  if (sign * value > sign * levels.Last())
    return KeepInside(levels.After(levels.count - 1, value, *highest));
  for (int k = levels.count - 1; k > 0; --k)
    if (isNegative ? levels[k] <= value && value < levels[k - 1] : levels[k - 1] < value && value <= levels[k])
      return KeepInside(levels.Between(k, value));
  return KeepInside(0);
}

/// The levels run from the least to the greatest magnitude below zero, then on above it.
float VEXKySurfCurvMap::PlaceAcrossZero(double value, const Levels& levels, int first, int last, double lowest,
                                        double highest) const {
  const double snap = levels.snap;
  // Take the levels -1, -5, 5, 1. Values between -1 and 0 go before the first level, those between
  // 0 and 1 after the last, and the loop handles the rest.
  if (levels.IsAt(value, first))
    return levels.places[first];
  if (levels[first] < value && value < 0)
    return levels.Before(first, value, lowest);
  if (0 < value && value < levels[last])
    return levels.After(last, value, highest);
  const bool flatHasMiddle = _greenIsFlat > 0 && _radiusMode > 0 && _quantity != Gaussian && _quantity != PlainGaussian;
  float place = 0;
  for (int k = first + 1; k <= last; ++k) {
    // A value close to a level is moved to a definite side of it, or exactly onto the last one, so
    // that rounding does not decide which interval takes it.
    if (flatHasMiddle && IsNear(value, levels[k], snap)) {
      if (k == last)
        value = levels[k];
      else if (value > 0)
        value = std::abs(value - VEXMathInfinite) < 0.1 ? VEXMathInfinite + snap : levels[k] - snap;
      else
        value = levels[k] + snap;
    }
    // With levels -1, -5, 5, 1 the value 3 lies halfway between the last two. Values of -10 and 10
    // fall in the gap between -5 and 5, at 0.25 and 0.75 of the way through infinity.
    if (levels[k] <= value && value < levels[k - 1])
      place = levels.Between(k, value);
    else if (levels[k - 1] < 0 && levels[k] >= 0 && (value < levels[k - 1] || value >= levels[k])) {
      // Where the change of signs is exactly in the middle of the scale and the level there is
      // infinite, a flat vertex takes the place of the last negative level.
      const bool isMiddle = flatHasMiddle && 2 * k == levels.count && IsNear(value, VEXMathInfinite, 2 * snap) &&
                            IsNear(VEXMathInfinite, levels[k], snap);
      place = isMiddle ? levels.places[k - 1] : levels.AcrossZero(k, value);
    }
  }
  return place;
}

float VEXKySurfCurvMap::PlaceOfRadius(float radius, const Levels& levels) const {
  // Radius 0 goes to the far end, which KeepInside then lowers to 0.9999.
  if (radius == 0)
    return 1;
  for (int i = 0; i < levels.count; ++i)
    if (std::abs(radius - levels[i]) <= levels.snap) // 0 where two levels are one
      return levels.places[i];
  const int last = levels.count - 1;
  if (radius < levels[0]) {
    const double end = static_cast<float>(levels[0] - (levels[1] - levels[0]));
    return radius > end ? levels.Before(0, radius, end) : 0;
  }
  if (radius > levels[last]) {
    const double end = static_cast<float>(levels[last] + (levels[last] - levels[last - 1]));
    return radius < end ? levels.After(last, radius, end) : 1;
  }
  for (int k = 1; k <= last; ++k)
    if (levels[k - 1] < radius && radius < levels[k])
      return levels.Between(k, double(radius));
  return 0;
}
