/*
 * Fits one spline arc to a row of points. The points are copied flat into _row, and Run cuts them
 * to the number that counts, lifts them onto a surface if one is set, and keeps the result for
 * GetNurbs.
 */
#include "VEXFitting.h"

#include <numeric>

#include "VEXPointSets.h"
#include "VEXSplineApproximation.h"
#include "VEXSplines.h"

VEXFitting::VEXFitting(const VEXMathSetOfPointsND& points, double tolerance)
    : _number(points.GetNumberOfPoints()), _tolerance(tolerance) {
  SetPoints(1, points);
}

void VEXFitting::SetPoints(int, const VEXMathSetOfPointsND& points) {
  std::vector<int> coordinates(points.GetDimension() > 2 ? 3 : 2);
  std::iota(coordinates.begin(), coordinates.end(), 0);
  // _number is left alone here, so after a larger set SetNumberOfPoints must be called for the
  // added points to count.
  _row = VEXRowOf(points, coordinates);
}

int VEXFitting::Run() {
  VEXPointRow row = _row;
  // The row is flat, so 4 points in space keep 12 numbers. Cutting a copy leaves _row whole for a
  // later run with more points.
  row.points.resize(std::min(row.points.size(), static_cast<std::size_t>(std::max(_number, 0) * row.dimension)));
  if (_surface)
    row = VEXRowOn(*_surface, std::move(row));
  _made = VEXSplineOf(VEXFollowPoints(row, {.degree = _degree, .mostArcs = 1, .tolerance = _tolerance}));
  return 0;
}

VEXFrFNurbsMultiForm* VEXFitting::GetNurbs() const {
  return _made.Get() ? new VEXFrFNurbsMultiForm(_made, nullptr) : nullptr;
}

VEXFitting* CreateFitting(const VEXMathSetOfPointsND& points, double tolerance, VEXSkillValue skill) {
  if (points.GetNumberOfPoints() < 2)
    return nullptr;
  return VEXReady(std::make_unique<VEXFitting>(points, tolerance), skill);
}
