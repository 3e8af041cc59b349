/*
 * Turns the raw arrays of a surface checker into readings that can be asked for by sample or as
 * extremes. Measuring sets up and runs the checker, fills a fresh set of quantities, puts searched
 * extremes in place of sampled ones where asked, and converts and cleans the values last. Only
 * then does the set replace the old one. The getters look up a place and write through their
 * argument only if it was measured. Sets of several parts can be joined afterwards, when their
 * values share the same units.
 */
#include "VEXKyBorderReadings.h"

#include <algorithm>
#include <memory>

#include "VEXKyBorderChecker.h"
#include "VEXKyCleanValue.h"
#include "VEXKyPairOfCurves.h"
#include "VEXMathConstant.h"

// Reading

void VEXKyBorderReadings::Place::GetValue(double& out, unsigned char flag) const {
  // A flag above 1 is ignored and leaves the argument as it was, like a place that wasn't
  // measured.
  if (isMeasured && flag <= 1)
    out = flag ? folded : value;
}

void VEXKyBorderReadings::Place::GetPoint(double* xyz) const {
  if (isMeasured)
    point.GetCoord(xyz);
}

void VEXKyBorderReadings::Place::GetTip(double* xyz, unsigned char flag) const {
  // For a gap the vector has unit length, so a gap of 0.2 moves the point by 0.2 onto the second
  // side. A value cleaned to 0 puts the tip on the point itself.
  if (isMeasured && flag <= 1)
    (point + vector * (flag ? folded : value)).GetCoord(xyz);
}

const VEXKyBorderReadings::Place& VEXKyBorderReadings::Quantity::At(int i) const {
  // Stands in for an index out of range: as it isn't measured, the getters leave their arguments
  // alone and callers need no check of their own.
  static const Place none{.isMeasured = false};
  return i >= 0 && i < static_cast<int>(samples.size()) ? samples[static_cast<std::size_t>(i)] : none;
}

void VEXKyBorderReadings::GetFlag(const std::vector<unsigned char>& flags, int i, unsigned char& flag) {
  if (i >= 0 && i < static_cast<int>(flags.size()))
    flag = flags[static_cast<std::size_t>(i)];
}

bool VEXKyBorderReadings::HasGapAbove(double tolerance) const {
  const double most = tolerance * (1 + 1e-9); // where borders part, their common part ends at the tolerance
  // Looks at the samples, not at the extremes, so it is false once the samples are forgotten.
  return std::any_of(_gap.samples.begin(), _gap.samples.end(),
                     [most](const Place& place) { return place.value > most; });
}

void VEXKyBorderReadings::ForgetSamples() {
  for (Quantity* quantity : {&_gap, &_angle, &_curvature, &_comb})
    quantity->samples.clear();
  _overlaps.clear();
  _convexities.clear();
}

void VEXKyBorderReadings::Quantity::JoinExtremes(const Quantity& other) {
  // Folded extremes are joined apart from the places, as they may belong to other ones. With a
  // maximum of 80 here and one of 170, folded 10, there, the place of 170 wins but the folded
  // maximum stays 80. They are read first because the assignments below overwrite them.
  const auto [leastFolded, mostFolded] =
      std::pair(std::min(min.folded, other.min.folded), std::max(max.folded, other.max.folded));
  if (other.min.value < min.value)
    min = other.min;
  if (other.max.value > max.value)
    max = other.max;
  min.folded = leastFolded;
  max.folded = mostFolded;
}

void VEXKyBorderReadings::Join(const VEXKyBorderReadings& other) {
  // A copy, since both sets are still read in the loop. It brings the samples, overlaps and
  // convexities of the part with the wider gap, of this one if they are equal. Joining a set with
  // its own extremes changes nothing.
  VEXKyBorderReadings worse = other._gap.max.value > _gap.max.value ? other : *this;
  for (const VEXKyBorderReadings* one : std::initializer_list<const VEXKyBorderReadings*>{this, &other}) {
    worse._gap.JoinExtremes(one->_gap);
    worse._angle.JoinExtremes(one->_angle);
    worse._curvature.JoinExtremes(one->_curvature);
    worse._comb.JoinExtremes(one->_comb);
  }
  *this = std::move(worse);
}

// Measuring

void VEXKyBorderReadings::Quantity::SetSamples(int number, const double* values, const double* points,
                                               const double* vectors) {
  // Points and vectors come as packed triples, so sample 2 starts at index 6. Samples are
  // appended, hence the quantity must be empty before; the number must be above 0, as the extremes
  // below are dereferenced.
  for (int i = 0; i < number; ++i)
    samples.push_back({values[i], 0, VEXMathPoint(points + 3 * i), VEXMathVector(vectors + 3 * i)});
  const auto isLess = [](const Place& a, const Place& b) { return a.value < b.value; };
  min = *std::min_element(samples.begin(), samples.end(), isLess);
  max = *std::max_element(samples.begin(), samples.end(), isLess);
}

void VEXKyBorderReadings::Quantity::SetExtremes(double least, double most, const VEXMathPoint points[2],
                                                const VEXMathVector vectors[2]) {
  // The folded values are only placeholders until Clean derives them from the samples.
  min = {least, 0, points[0], vectors[0]};
  max = {most, 0, points[1], vectors[1]};
}

void VEXKyBorderReadings::Quantity::Clean(double unit, double least) {
  const auto clean = [least](double value) { return VEXKyCleanValue(value, least); };
  for (Place& place : samples) {
    place.value = clean(place.value * unit);
    // An angle of 135 folds to 45. The folded value is cleaned again, because an angle just short
    // of 180 leaves a tiny rest that should read 0. Gaps and curvatures pass through here too, but
    // their getters never ask for the folded value.
    place.folded = place.value <= 90 ? place.value : clean(180 - place.value);
  }
  min.value = clean(min.value * unit);
  max.value = clean(max.value * unit);
  const auto isLess = [](const Place& a, const Place& b) { return a.folded < b.folded; };
  // The folded extremes come from the samples even where the others were searched between them, so
  // there must be at least one sample.
  min.folded = std::min_element(samples.begin(), samples.end(), isLess)->folded;
  max.folded = std::max_element(samples.begin(), samples.end(), isLess)->folded;
}

namespace {

/// An array that the checker hands over.
template <class T> class Array {
public:
  // Gives the pointer itself, so that the checker can store its array in it, and later lets the
  // object be read like that array. Fill it only once: a second array would replace the first
  // without freeing it.
  operator T*&() { return _values; }
  Array() = default;
  Array(const Array&) = delete;
  ~Array() { delete[] _values; }

private:
  T* _values = nullptr;
};

/// Unit vectors from points to others, or null where they meet.
std::vector<double> GetDirections(int number, const double* from, const double* to, const double* distances) {
  std::vector<double> directions(static_cast<std::size_t>(3 * number));
  // Three coordinates share one distance: indices 3 to 5 use distance 1. A distance of 0 gives 0
  // instead of a division by zero.
  for (std::size_t i = 0; i < directions.size(); ++i)
    directions[i] = distances[i / 3] > 0 ? (to[i] - from[i]) / distances[i / 3] : 0;
  return directions;
}

} // namespace

bool VEXKyBorderReadings::Measure(VEXConnectCheckerInterfaceOfSurfaces& checker, const Settings& settings,
                                  double resolution) {
  constexpr int numbers[] = {5, 15, 30, 45};
  const auto* known = std::find(std::begin(numbers), std::end(numbers), settings.numberOfPoints);
  // The checker takes the index, not the number: 45 becomes type 3. A number that isn't listed,
  // such as 20, falls back to type 0 with 5 points, and the arrays are then read with that length.
  const int type = known == std::end(numbers) ? 0 : static_cast<int>(known - numbers), number = numbers[type];
  const bool isExact = settings.isExact && type == 3;
  checker.SetExactG1MinMaxMode(isExact, 1);
  checker.SetTypeOfDiscretization(type);
  checker.SetTypeOfEvaluation(settings.evaluation);
  checker.SetNewSpecs(1);
  checker.Run();
  if (!checker.IsRunOK())
    return false;

  // Filled apart from this object, so that a failure or an exception on the way leaves the earlier
  // readings whole.
  VEXKyBorderReadings read;
  Array<double> gaps, onFirst, onSecond, angles, curvatures, combs, points[3], vectors[3];
  Array<unsigned char> overlaps, convexities;
  checker.GetAllPoints(gaps, onFirst, onSecond);
  // The checker gives points on both sides but no vector for a gap, so the direction is derived.
  // The temporary array lives until the call is over, and the samples keep their own copies.
  read._gap.SetSamples(number, gaps, onFirst, GetDirections(number, onFirst, onSecond, gaps).data());
  checker.GetAllTangency(angles, points[0], vectors[0]);
  read._angle.SetSamples(number, angles, points[0], vectors[0]);
  checker.GetAllCurvatureAndConvexities(curvatures, convexities, points[1], vectors[1]);
  read._curvature.SetSamples(number, curvatures, points[1], vectors[1]);
  read._convexities.assign(&convexities[0], &convexities[number]);
  checker.GetAllCurvatureCombAngles(combs, points[2], vectors[2]);
  read._comb.SetSamples(number, combs, points[2], vectors[2]);
  // Unless asked for, the overlaps stay empty and GetOverlap leaves its argument as it was.
  if (settings.evaluation & 8) {
    checker.GetOverlap(overlaps);
    read._overlaps.assign(&overlaps[0], &overlaps[number]);
  }
  // Has to come after the samples, which set extremes of their own, and before the cleaning, which
  // converts these angles to degrees as well.
  if (isExact)
    read.ReadExtremes(checker);
  read._gap.Clean(1, resolution);
  read._angle.Clean(VEXRadianToDegree, VEXKyLeastAngle);
  read._curvature.Clean(1, VEXKyLeastCurvature);
  read._comb.Clean(VEXRadianToDegree, VEXKyLeastCombAngle);
  *this = std::move(read);
  return true;
}

void VEXKyBorderReadings::ReadExtremes(const VEXConnectCheckerInterfaceOfSurfaces& checker) {
  double least = 0, most = 0;
  VEXMathPoint atMin[2], atMax[2], points[2];
  VEXMathVector vectors[2];
  checker.GetMinMaxGap(least, most, atMin, atMax);
  const VEXMathPoint onFirst[] = {atMin[0], atMax[0]};
  // Where the gap is 0, the tiny divisor keeps this from dividing by zero; any other gap gives a
  // unit vector, as for the samples.
  const VEXMathVector across[] = {(atMin[1] - atMin[0]) / std::max(least, 1e-300),
                                  (atMax[1] - atMax[0]) / std::max(most, 1e-300)};
  _gap.SetExtremes(least, most, onFirst, across);
  checker.GetMinMaxAngle(least, most, points, vectors);
  _angle.SetExtremes(least, most, points, vectors);
  checker.GetMinMaxCurvature(least, most, points, vectors);
  _curvature.SetExtremes(least, most, points, vectors);
  checker.GetMinMaxCurvatureCombAngles(least, most, points, vectors);
  _comb.SetExtremes(least, most, points, vectors);
}

bool VEXKyBorderReadings::Measure(const VEXKyPairOfCurves& pair, VEXCurve* on1, VEXCurve* on2,
                                  VEXSoftwareConfiguration* configuration, const Settings& settings) {
  short into2 = 1;
  pair.GetOrientationMat2(into2);
  const auto checker = VEXKyCreateBorderChecker(pair, on1, on2, into2, configuration, settings.needsLimits);
  // The resolution is that of the first curve's container, or of the second's if there is no
  // first, so one of the two must be given.
  return checker &&
         Measure(*checker, settings, on1 ? on1->GetHome()->GetResolution() : on2->GetHome()->GetResolution());
}
