/*
 * Fills, reads and empties the record of a curve check. Numbers go into sets of points with three
 * values each; vectors go into lists that own them until `Reset` or the destructor deletes them.
 */
#include "VEXKyCCKResults.h"

namespace {
constexpr int room = 45; // for the samples of a usual check
}

VEXKyCCKResults::VEXKyCCKResults()
    : _projected(std::make_unique<VEXMathSetOfPointsND>(3, room)),
      _results(std::make_unique<VEXMathSetOfPointsND>(3, room)), _overlaps(std::make_unique<VEXRawCollint>(room)) {}

VEXKyCCKResults::~VEXKyCCKResults() { Reset(); }

void VEXKyCCKResults::AddDACResults(double distance, double angle, double curvature) {
  _results->AddPoint(VEXMathPoint(distance, angle, curvature));
}

void VEXKyCCKResults::AddDACVectors(VEXMathVector* gap, VEXMathVector* normal, VEXMathVector* curvature) {
  // A null leaves no gap in its list, so entries match the samples by position only when none was
  // null.
  for (const auto& [list, vector] : {std::pair(&_gaps, gap), {&_normals, normal}, {&_curvatures, curvature}})
    if (vector)
      list->Append(vector);
}

void VEXKyCCKResults::AddProjectedPoint(double* xyz) {
  if (xyz)
    _projected->AddPoint(xyz);
}

void VEXKyCCKResults::Reset() {
  _projected->Reset();
  _results->Reset();
  _overlaps->RemoveAll();
  for (VEXListPtrVEXMathVector* list : {&_gaps, &_normals, &_curvatures}) {
    for (const VEXMathVector* vector : *list)
      delete vector;
    list->RemoveAll();
  }
}

double VEXKyCCKResults::GetResult(int i, int coordinate) const {
  if (i < 0 || i >= _results->GetNumberOfPoints())
    return 0;
  // Three numbers per sample in a row: sample 2, angle (1) is number 7.
  return _results->GetCoord()[3 * i + coordinate];
}
