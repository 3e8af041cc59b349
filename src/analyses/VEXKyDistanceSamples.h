#pragma once

#include <vector>

/// Distances measured along a curve, as a diagram shows them. Samples count from 0.
class VEXKyDistanceSamples {
public:
  int GetSize() const { return static_cast<int>(_samples.size()); }
  void Clear() { _samples.clear(); }
  void Add(double way, double distance) { _samples.push_back({way, distance}); } // the way from the first sample
  double GetWay(int sample) const { return _samples[static_cast<std::size_t>(sample)].way; }

  /// Pairs of way and distance. Distances too small or too great for the part are 0.
  std::vector<float> GetPairs() const;
  /// The sample within a third of a step from there, or -1. The start itself counts only when asked for.
  int FindNear(float way, bool withStart) const;

private:
  struct Sample {
    double way, distance;
  };
  std::vector<Sample> _samples;
};
