/*
 * Copies the arrays of a curve into vectors of its own, so the caller may free them afterwards.
 */
#include "VEXKy2DDiagramCurveData.h"

namespace {
// Null or a count of 0 or less gives an empty vector.
template <class Value> std::vector<Value> Copy(const Value* values, int count) {
  return values && count > 0 ? std::vector<Value>(values, values + count) : std::vector<Value>();
}
} // namespace

// Points are pairs, so three of them take six floats.
VEXKy2DDiagramCurveData::VEXKy2DDiagramCurveData(const float* xy, int pointCount, const int* particular,
                                                 int particularCount, unsigned colour, unsigned featureColour,
                                                 int number, int planar, int showMode)
    : _points(Copy(xy, 2 * pointCount)), _particular(Copy(particular, particularCount)), _colour(colour),
      _featureColour(featureColour), _number(number), _planar(planar), _showMode(showMode) {}

// Replaces earlier limits; null clears them.
void VEXKy2DDiagramCurveData::SetCrvLimitIndexPts(const int* indices, int count) { _limits = Copy(indices, count); }
