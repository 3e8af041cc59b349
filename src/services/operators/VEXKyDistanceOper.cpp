/*
 * Finds for each point of a set the smallest distance to a list of curves and surfaces, and the
 * place where it is reached. The constructor does all the work, and the getters only read the
 * results. A single element is measured straight into the members; with several, bounding boxes
 * decide which points are worth asking about which element. A distance of -1 means "not measured"
 * throughout. The set of points is neither copied nor owned, so it has to outlive the operator.
 */
#include "VEXKyDistanceOper.h"

#include <algorithm>
#include <numeric>

#include "VEXDistanceToBox.h"
#include "VEXKyPtsToCrvDistOper.h"
#include "VEXKyPtsToSurfDistOper.h"
#include "VEXXHContext.h"

// The near-enough distance is at least a thousandth of the factory's resolution, so points that
// already lie on one surface but for rounding don't have the others searched.
VEXKyDistanceOper::VEXKyDistanceOper(VEXGeoFactory* factory, VEXListPtrVEXGeometry& geometry,
                                     VEXMathSetOfPointsND* points, double tolerance, double nearEnough)
    : _factory(factory), _points(points), _tolerance(tolerance),
      _nearEnough(std::max(nearEnough, factory ? factory->GetResolution() / 1000 : 0)) {
  if (_points)
    Run(geometry);
}

VEXMathPoint VEXKyDistanceOper::GetPoint(const VEXMathSetOfPointsND& points, int i) {
  VEXMathPoint point;
  points.GetPoint(i, point);
  return point;
}

namespace {

/// What bounds a surface; an empty one where that can't be told, and for other geometry.
VEXMathBox BoxOf(const VEXGeometry* element) {
  // An empty box means "unknown", not "nowhere": MeasureNearest asks such elements about every
  // point.
  VEXMathBox box;
  if (dynamic_cast<const VEXSurface*>(element))
    VEXXHContext::Run([&] { element->GetBoundingBox(box); });
  return box;
}

/// For each point the surface whose box is nearest, as its position from 0. Of several boxes around it the smallest one
/// tells most.
std::vector<std::size_t> FindNearestBoxes(const std::vector<VEXMathPoint>& points,
                                          const std::vector<VEXMathBox>& boxes) {
  std::vector<std::size_t> bySize(boxes.size()), nearest;
  std::iota(bySize.begin(), bySize.end(), 0);
  // From the smallest box to the largest; equal ones keep the order of the list. Empty boxes sort
  // as 0 but are passed over below.
  std::ranges::stable_sort(bySize, {}, [&](std::size_t k) { return boxes[k].IsEmpty() ? 0 : boxes[k].GetDiagonal(); });
  for (const VEXMathPoint& point : points) {
    double least = VEXMathInfinite;
    // Where no box is known, the first element begins.
    nearest.push_back(0);
    // The search stops at the first box around the point, which is the smallest such box: inside
    // boxes with diagonals 3 and 10, the one with 3 is taken.
    for (auto k = bySize.begin(); k != bySize.end() && least > 0; ++k)
      if (const double distance = VEXDistanceToBox(point, boxes[*k]); !boxes[*k].IsEmpty() && distance < least)
        least = distance, nearest.back() = *k;
  }
  return nearest;
}

} // namespace

void VEXKyDistanceOper::Run(const VEXListPtrVEXGeometry& geometry) {
  _distances.assign(static_cast<std::size_t>(_points->GetNumberOfPoints()), -1);
  // The list counts from 1. An empty list also goes to MeasureNearest, which then measures nothing
  // and leaves every distance at -1.
  if (geometry.Size() == 1)
    MeasureAlone(geometry[1]);
  else
    MeasureNearest(geometry);
  FindExtremes();
}

/// Many points are not copied to and fro: on some machines fresh memory costs as much as the search.
void VEXKyDistanceOper::MeasureAlone(VEXGeometry* element) {
  // Kept only on success, so GetProjectionPoints stays null when nothing was measured.
  auto projections = std::make_unique<VEXMathSetOfPointsND>(3, _points->GetNumberOfPoints());
  if (Measure(element, *_points, _distances, *projections))
    _projections = std::move(projections);
}

/// Each point begins with a surface that is likely the nearest. The others are asked only if they can be nearer, and
/// that matters.
void VEXKyDistanceOper::MeasureNearest(const VEXListPtrVEXGeometry& geometry) {
  std::vector<VEXMathPoint> points;
  for (int i = 0; i < _points->GetNumberOfPoints(); ++i)
    points.push_back(GetPoint(*_points, i));
  std::vector<VEXMathBox> boxes;
  for (const VEXGeometry* element : geometry)
    boxes.push_back(BoxOf(element));
  const std::vector<std::size_t> first = FindNearestBoxes(points, boxes);
  // The first pass measures each point against its likely surface, the second against the others.
  // No surface is nearer than its box, so with a distance of 5 a box 7 away is skipped and one 3
  // away is asked. Distances shrink during the second pass, so later elements are asked about
  // fewer points.
  for (const bool begins : {true, false})
    for (std::size_t k = 0; k < boxes.size(); ++k) {
      std::vector<int> asking;
      for (std::size_t i = 0; i < points.size(); ++i)
        if (begins ? first[i] == k
                   : first[i] != k &&
                         (boxes[k].IsEmpty() || _distances[i] == -1 ||
                          (_distances[i] > _nearEnough && VEXDistanceToBox(points[i], boxes[k]) < _distances[i])))
          asking.push_back(static_cast<int>(i));
      if (!asking.empty())
        Measure(geometry[static_cast<int>(k) + 1], asking);
    }
}

/// Takes what is nearer than before.
void VEXKyDistanceOper::Measure(VEXGeometry* element, const std::vector<int>& asking) {
  VEXMathSetOfPointsND points(3, static_cast<int>(asking.size())), projections = points;
  for (const int i : asking)
    points.AddPoint(GetPoint(*_points, i));
  std::vector<double> distances(asking.size(), -1);
  if (!Measure(element, points, distances, projections))
    return;
  // ReplacePoint needs an entry at every position, so the set starts as a copy of the points; one
  // that is never measured keeps itself as its projection.
  if (!_projections) {
    _projections = std::make_unique<VEXMathSetOfPointsND>(3, _points->GetNumberOfPoints());
    for (int i = 0; i < _points->GetNumberOfPoints(); ++i)
      _projections->AddPoint(GetPoint(*_points, i));
  }
  // Result k belongs to point asking[k]: with asking = {4, 9}, distances[1] is that of point 9. On
  // a tie the earlier element stays.
  for (std::size_t k = 0; k < asking.size(); ++k)
    if (double& least = _distances[static_cast<std::size_t>(asking[k])];
        distances[k] != -1 && (least == -1 || distances[k] < least)) {
      least = distances[k];
      _projections->ReplacePoint(asking[k], GetPoint(projections, static_cast<int>(k)));
    }
}

// The distances must already have one entry for each point, as they are written in place. A
// surface without a factory isn't measured and gives false.
bool VEXKyDistanceOper::Measure(VEXGeometry* element, VEXMathSetOfPointsND& points, std::vector<double>& distances,
                                VEXMathSetOfPointsND& projections) const {
  if (auto* surface = dynamic_cast<VEXSurface*>(element); surface && _factory) {
    VEXKyPtsToSurfDistOper(_factory, surface, &points, distances.data(), &projections, nullptr, _tolerance);
    return true;
  }
  auto* curve = dynamic_cast<VEXCurve*>(element);
  if (!curve)
    return false;
  VEXKyPtsToCrvDistOper toCurve(_factory, curve, &points, nullptr, nullptr, nullptr, nullptr, 1, 1, nullptr, nullptr,
                                nullptr, nullptr);
  // A failure with several points is tried again point by point. With a single point it is final,
  // which ends the recursion between Measure and MeasureEach.
  if (!toCurve.Run())
    return points.GetNumberOfPoints() > 1 && MeasureEach(element, points, distances, projections);
  const VEXKyCCKResults& results = *toCurve.GetResults();
  // The array holds three numbers for each point, and the distance is the first: entries 0, 3, 6
  // and so on.
  for (std::size_t i = 0; i < distances.size(); ++i)
    distances[i] = results.GetDACArray()->GetCoord()[3 * i];
  projections = *results.GetProjectedSetOfPoints();
  return true;
}

/// One point that is no place in the model doesn't cost the others theirs.
bool VEXKyDistanceOper::MeasureEach(VEXGeometry* element, const VEXMathSetOfPointsND& points,
                                    std::vector<double>& distances, VEXMathSetOfPointsND& projections) const {
  bool any = false;
  // The set is emptied, then gets exactly one entry for each point, the point itself where
  // measuring failed, so that positions keep matching.
  projections.Reset();
  for (std::size_t i = 0; i < distances.size(); ++i) {
    VEXMathSetOfPointsND point(3, 1), foot(3, 1);
    point.AddPoint(GetPoint(points, static_cast<int>(i)));
    std::vector<double> distance = {-1};
    const bool found = Measure(element, point, distance, foot);
    projections.AddPoint(GetPoint(found ? foot : point, 0));
    distances[i] = distance[0];
    any |= found;
  }
  return any;
}

void VEXKyDistanceOper::FindExtremes() {
  // A later point wins only by more than the tolerance, so among nearly equal distances the first
  // stays. With 0.001 and the distances 5, 4.9995 and 4, the second doesn't replace the first, but
  // the third does.
  const double least = _factory ? _factory->GetToleranceObject().GetComparisonTolerance() : 0;
  double min = VEXMathInfinite, max = -VEXMathInfinite;
  for (std::size_t i = 0; i < _distances.size(); ++i) {
    const double distance = _distances[i];
    // Counted in, -1 would be taken for the minimum. If nothing was measured, both positions stay
    // 0.
    if (distance == -1)
      continue;
    if (distance < min - least)
      min = distance, _min = static_cast<int>(i);
    if (distance > max + least)
      max = distance, _max = static_cast<int>(i);
  }
}
