/*
 * Turns the samples into float pairs for drawing and finds the sample meant by a place on the
 * axis. FindNear relies on ways that rise in the order of adding, as it stops at the first sample
 * that is no farther than the next.
 */
#include "VEXKyDistanceSamples.h"

#include <cmath>

#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"

std::vector<float> VEXKyDistanceSamples::GetPairs() const {
  double least = 0.001, greatest = 5000;
  if (const auto factory = GetCurrentGeoFactory(); factory) {
    least = factory->GetToleranceObject().GetResolution();
    greatest = factory->GetToleranceObject().GetModelSize() / 2;
  }
  std::vector<float> pairs;
  for (const Sample& sample : _samples) {
    const double size = std::abs(sample.distance);
    pairs.push_back(static_cast<float>(sample.way));
    pairs.push_back(size < least || size > greatest ? 0 : static_cast<float>(sample.distance));
  }
  return pairs;
}

int VEXKyDistanceSamples::FindNear(float way, bool withStart) const {
  const auto at = [this](int sample) { return static_cast<float>(GetWay(sample)); };
  if (_samples.empty())
    return -1;
  int nearest = 0;
  while (nearest + 1 < GetSize() && std::abs(way - at(nearest)) > std::abs(way - at(nearest + 1)))
    ++nearest;
  const float off = way - at(nearest);
  const bool isStart = withStart && nearest == 0 && off == 0;
  const int neighbour = off > 0 ? nearest + 1 : nearest - 1;
  if (neighbour < 0 || neighbour >= GetSize())
    return isStart ? nearest : -1;
  // With ways 0, 9 and 18, a place at 11.5 finds sample 1, being 2.5 off; 12.5 is 3.5 off and
  // finds none.
  return std::abs(off) <= std::abs(at(nearest) - at(neighbour)) / 3 ? nearest : -1;
}
