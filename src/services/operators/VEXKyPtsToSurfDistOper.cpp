/*
 * Collects the points that need measuring, has them all searched on the surface in one call, then
 * stores the outcomes in point order while it tracks the nearest and the farthest. The constructor
 * does everything, and only if factory, surface and points are all there; otherwise the arrays
 * stay untouched.
 */
#include "VEXKyPtsToSurfDistOper.h"

#include "VEXNearestPlaces.h"
#include "VEXXHContext.h"

VEXKyPtsToSurfDistOper::VEXKyPtsToSurfDistOper(VEXGeoFactory* factory, VEXSurface* surface,
                                               VEXMathSetOfPointsND* points, double* distances,
                                               VEXMathSetOfPointsND* projections, int* selection, double tolerance)
    : _factory(factory), _surface(surface), _points(points), _reuse(4 * tolerance * tolerance), _distances(distances),
      _projections(projections), _selection(selection) {
  if (_factory && _surface && _points)
    Run();
}

VEXMathPoint VEXKyPtsToSurfDistOper::GetPoint(int i) const {
  VEXMathPoint point;
  _points->GetPoint(i, point);
  return point;
}

bool VEXKyPtsToSurfDistOper::IsWanted(int i) const {
  if (!_selection)
    return true;
  // Point 37 is bit 5 of entry 1.
  const bool isChosen = (static_cast<unsigned>(_selection[i / 32]) >> (i % 32)) & 1u;
  return isChosen && _distances[i] == -1;
}

void VEXKyPtsToSurfDistOper::Run() {
  std::vector<int> wanted;
  std::vector<VEXMathPoint> points;
  points.reserve(static_cast<std::size_t>(_points->GetNumberOfPoints()));
  for (int i = 0; i < _points->GetNumberOfPoints(); ++i)
    if (IsWanted(i)) {
      wanted.push_back(i);
      points.push_back(GetPoint(i));
    }
  std::vector<VEXNearestPlace> places;
  // The set of places may still be empty after a failed run; it is brought to one per point so
  // that the loop below still stores something for each.
  if (!VEXXHContext::Run([&] { places = VEXFindNearestPlaces(_surface, points, _reuse); }))
    places.resize(points.size());
  if (_projections && !_selection)
    _projections->Reset();
  // A point without a projection stands in for itself, which keeps a rebuilt set in step with the
  // points.
  for (std::size_t k = 0; k < places.size(); ++k)
    Store(wanted[k], places[k].distance, places[k].distance == -1 ? points[k] : places[k].point);
}

void VEXKyPtsToSurfDistOper::Store(int i, double distance, const VEXMathPoint& projection) {
  _distances[i] = distance;
  if (_projections && !_selection)
    _projections->AddPoint(projection);
  else if (_projections && distance != -1)
    _projections->ReplacePoint(i, projection);

  const double least = _factory->GetToleranceObject().GetComparisonTolerance();
  // Among near equals the first stays: distances 2, 5, 5 give index 1.
  if (i == 0 || distance > (_max < 0 ? -1 : _distances[_max]) + least)
    _max = i;
  if (distance != -1 && (_min < 0 || distance < _distances[_min] - least))
    _min = i;
}
