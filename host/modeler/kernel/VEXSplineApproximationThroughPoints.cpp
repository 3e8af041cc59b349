#include "VEXSplineApproximation.h"

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

struct Sample {
  double at;
  std::vector<double> value; // empty: not yet known
};

/// By the cubic through the four samples around a place, as far as there is no corner.
std::vector<double> Predict(const std::vector<Sample>& samples, const std::vector<bool>& isCorner, std::size_t after,
                            double at) {
  std::size_t from = after - 1, to = after;
  for (int more = 0; more < 2; ++more) {
    if (to - from < 3 && !isCorner[from])
      --from;
    if (to - from < 3 && !isCorner[to])
      ++to;
  }
  std::vector<double> value(samples[from].value.size());
  for (std::size_t i = from; i <= to; ++i) {
    double weight = 1;
    for (std::size_t k = from; k <= to; ++k)
      if (k != i)
        weight *= (at - samples[k].at) / (samples[i].at - samples[k].at);
    for (std::size_t c = 0; c < value.size(); ++c)
      value[c] += weight * samples[i].value[c];
  }
  return value;
}

const VEXFitBreak* FindBreak(const VEXFitSource& source, double at) {
  const auto one = std::find_if(source.breaks.begin(), source.breaks.end(),
                                [at](const VEXFitBreak& other) { return other.at == at; });
  return one == source.breaks.end() ? nullptr : &*one;
}

std::vector<bool> FindCorners(const VEXFitSource& source, const std::vector<Sample>& samples) {
  std::vector<bool> isCorner;
  for (const Sample& sample : samples) {
    const VEXFitBreak* one = FindBreak(source, sample.at);
    isCorner.push_back(&sample == &samples.front() || &sample == &samples.back() || (one && one->continuity < 2));
  }
  return isCorner;
}

/// Takes a middle among the samples where they don't tell it. False: they tell all, or are too many or too near.
bool Refine(const VEXFitSource& source, double tolerance, std::vector<Sample>& samples, std::vector<Sample>& middles) {
  constexpr std::size_t most = 4000;
  const double shortest = 4e-9 * (samples.back().at - samples.front().at); // knots are told apart from 1e-9 on
  const std::vector<bool> isCorner = FindCorners(source, samples);
  std::vector<Sample> next = {samples.front()}, between;
  bool grows = false;
  for (std::size_t i = 1; i < samples.size(); ++i) {
    Sample& middle = middles[i - 1];
    if (middle.value.empty()) {
      middle.at = (samples[i - 1].at + samples[i].at) / 2;
      middle.value = source.eval(middle.at, 0);
    }
    // What the spline itself will stray is a small part of this.
    const double stray = source.distance(middle.at, Predict(samples, isCorner, i, middle.at));
    if (stray > tolerance && samples[i].at - samples[i - 1].at > shortest && next.size() < most) {
      next.push_back(std::move(middle));
      between.resize(between.size() + 2);
      grows = true;
    } else {
      between.push_back(std::move(middle));
    }
    next.push_back(samples[i]);
  }
  samples = std::move(next);
  middles = std::move(between);
  return grows;
}

/// With a knot at each sample.
VEXSpline Join(const VEXFitSource& source, const std::vector<Sample>& samples, const std::vector<Sample>& middles) {
  std::vector<VEXFitBreak> joints;
  std::vector<double> places, values;
  const auto add = [&](const Sample& sample) {
    places.push_back(sample.at);
    values.insert(values.end(), sample.value.begin(), sample.value.end());
  };
  const std::vector<bool> isCorner = FindCorners(source, samples);
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const VEXFitBreak* one = FindBreak(source, samples[i].at);
    joints.push_back({samples[i].at, one ? one->continuity : 2});
    add(samples[i]);
    if (i == middles.size())
      break;
    if (isCorner[i] && isCorner[i + 1]) { // then no neighbour helps to tell the four control points between them
      const double quarter = (samples[i].at + middles[i].at) / 2;
      add({quarter, source.eval(quarter, 0)});
    }
    add(middles[i]);
  }
  const VEXSplineKnots knots = VEXFitKnots(3, joints);
  return {knots, source.dimension,
          VEXFitPoles(knots, source.dimension, places, values,
                      {{samples.front().at, 0, samples.front().value}, {samples.back().at, 0, samples.back().value}})};
}

} // namespace

VEXSpline VEXPassThrough(const VEXFitSource& source, const std::vector<double>& at, double tolerance) {
  return VEXGuard([&] {
    std::vector<Sample> samples, middles(at.size() - 1);
    for (const double t : at)
      samples.push_back({t, source.eval(t, 0)});
    while (Refine(source, tolerance, samples, middles))
      ;
    return Join(source, samples, middles);
  });
}
