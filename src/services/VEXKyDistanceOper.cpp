/*
 * Measures how far each point of a set lies from the nearest of several curves and surfaces, and
 * keeps the nearest projections. The constructor does all the work: Run measures one element at a
 * time and merges the results, then FindExtremes picks the nearest and farthest points. A distance
 * of -1 means that none is known, and each step has to respect that mark.
 */
#include "VEXKyDistanceOper.h"

#include "VEXKyPtsToCrvDistOper.h"
#include "VEXKyPtsToSurfDistOper.h"

VEXKyDistanceOper::VEXKyDistanceOper(VEXGeoFactory* factory, VEXListPtrVEXGeometry& geometry,
                                     VEXMathSetOfPointsND* points, double tolerance)
    : _factory(factory), _points(points), _tolerance(tolerance) {
  if (_points)
    Run(geometry);
}

VEXMathPoint VEXKyDistanceOper::GetPoint(const VEXMathSetOfPointsND& points, int i) {
  VEXMathPoint point;
  points.GetPoint(i, point);
  return point;
}

void VEXKyDistanceOper::Run(const VEXListPtrVEXGeometry& geometry) {
  const auto number = static_cast<std::size_t>(_points->GetNumberOfPoints());
  _distances.assign(number, -1);
  for (VEXGeometry* element : geometry) {
    std::vector<double> distances(number, -1);
    VEXMathSetOfPointsND projections(3, static_cast<int>(number));
    if (!Measure(element, distances, projections))
      continue;
    if (!_projections) {
      _distances = std::move(distances);
      _projections = std::make_unique<VEXMathSetOfPointsND>(projections);
      continue;
    }
    // The mark -1 is smaller than a real distance, so it is tested apart: 4 replaces -1, but -1
    // never replaces 4. Distance and projection change together to stay from the same element.
    for (std::size_t i = 0; i < number; ++i)
      if (_distances[i] == -1 || (distances[i] != -1 && distances[i] < _distances[i])) {
        _distances[i] = distances[i];
        _projections->ReplacePoint(static_cast<int>(i), GetPoint(projections, static_cast<int>(i)));
      }
  }
  FindExtremes();
}

bool VEXKyDistanceOper::Measure(VEXGeometry* element, std::vector<double>& distances,
                                VEXMathSetOfPointsND& projections) const {
  // Surfaces need the factory; without one they fail the cast to a curve below and are skipped.
  if (auto* surface = dynamic_cast<VEXSurface*>(element); surface && _factory) {
    VEXKyPtsToSurfDistOper(_factory, surface, _points, distances.data(), &projections, nullptr, _tolerance);
    return true;
  }
  auto* curve = dynamic_cast<VEXCurve*>(element);
  if (!curve)
    return false;
  VEXKyPtsToCrvDistOper toCurve(_factory, curve, _points, nullptr, nullptr, nullptr, nullptr, 1, 1, nullptr, nullptr,
                                nullptr, nullptr);
  if (!toCurve.Run())
    return false;
  const VEXKyCCKResults& results = *toCurve.GetResults();
  // The array holds three values for each point and the distance is the first, so point 2 reads
  // index 6.
  for (std::size_t i = 0; i < distances.size(); ++i)
    distances[i] = results.GetDACArray()->GetCoord()[3 * i];
  projections = *results.GetProjectedSetOfPoints();
  return true;
}

void VEXKyDistanceOper::FindExtremes() {
  const double least = _factory ? _factory->GetToleranceObject().GetComparisonTolerance() : 0;
  double min = VEXMathInfinite, max = -VEXMathInfinite;
  for (std::size_t i = 0; i < _distances.size(); ++i) {
    const double distance = _distances[i];
    if (distance == -1)
      continue;
    // A later point must win by more than the tolerance, so near ties keep the lowest index. With
    // 0.001 and distances 5, 4.9995 and 3, the minimum moves from index 0 straight to 2.
    if (distance < min - least)
      min = distance, _min = static_cast<int>(i);
    if (distance > max + least)
      max = distance, _max = static_cast<int>(i);
  }
}
