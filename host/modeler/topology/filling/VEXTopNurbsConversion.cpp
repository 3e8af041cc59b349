/*
 * Keeps the settings, the chosen cells and the pairs of old and new cells that the spline
 * converters share. A setter that refuses a value answers 1 and leaves the old one in force.
 */
#include "VEXTopNurbsConversion.h"

VEXTopNurbsConversion::VEXTopNurbsConversion(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body)
    : VEXTopOperator(factory, data), _body(body) {}

int VEXTopNurbsConversion::SetTolerance(double tolerance) {
  // Put as a negation so that NaN is refused too.
  if (!(tolerance > 0))
    return 1;
  _tolerance = tolerance;
  return 0;
}

int VEXTopNurbsConversion::SetContinuity(int continuity) {
  if (continuity < 0 || continuity > 2)
    return 1;
  _continuity = continuity;
  return 0;
}

int VEXTopNurbsConversion::Bound(int& bound, int value) {
  if (value < 1)
    return 1;
  bound = value;
  return 0;
}

int VEXTopNurbsConversion::GetReport(int& exact) const {
  // Start sets _exact before anything is made, so there has to be a result as well.
  exact = Result() && _exact;
  return 0;
}

bool VEXTopNurbsConversion::IsListed(const VEXCell* cell) const {
  return _cells.empty() || std::find(_cells.begin(), _cells.end(), cell) != _cells.end();
}

void VEXTopNurbsConversion::Start() {
  SetResult(nullptr);
  _made.clear();
  _exact = true;
}

void VEXTopNurbsConversion::Report(VEXHDKJournalList* journal) {
  for (const auto& [from, to] : _made)
    journal->ReportCreation(from, to);
}
