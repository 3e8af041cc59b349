/*
 * Finds the middle of each boundary, averages these middles, and looks up the fill's normal at a
 * corner of its first face. GetContinuityPositions hands out what the last calculation stored, so
 * CalculateManipulatorsPositions or GetBarycenterPoint has to run before it, and the caller's
 * array needs room for up to 50 points.
 */
#include "VEXKyFillSpecOperator.h"

#include "VEXTopMeasures.h"

void VEXKyFillSpecOperator::CalculateManipulatorsPositions(VEXListPtrVEXBody* boundaries) {
  if (!boundaries)
    return;
  // A null boundary keeps its place in the array, so that position i still belongs to list entry i
  // + 1.
  _positions.assign(static_cast<std::size_t>(std::min(boundaries->Size(), 50)), {});
  for (std::size_t i = 0; i < _positions.size(); ++i)
    if (const VEXBody* boundary = (*boundaries)[static_cast<int>(i) + 1])
      VEXPGMStaticGlobalRatio::VEXMathPointFromGR(boundary, _data, 0.5, _positions[i]);
}

void VEXKyFillSpecOperator::GetBarycenterPoint(VEXMathPoint& barycentre, VEXListPtrVEXBody* boundaries) {
  if (!boundaries || boundaries->Size() == 0)
    return;
  CalculateManipulatorsPositions(boundaries);
  VEXMathVector sum(0, 0, 0);
  for (const VEXMathPoint& position : _positions)
    sum = sum + (position - VEXMathPoint(0, 0, 0));
  barycentre = VEXMathPoint(0, 0, 0) + sum * (1.0 / static_cast<double>(_positions.size()));
}

void VEXKyFillSpecOperator::GetContinuityPositions(VEXMathPoint positions[]) const {
  std::copy(_positions.begin(), _positions.end(), positions);
}

void VEXKyFillSpecOperator::GetNormalDirection(VEXMathDirection& normal, VEXBody* fill,
                                               const VEXMathPoint& corner) const {
  VEXListPtrVEXCell faces;
  if (fill)
    fill->GetAllCells(faces, 2);
  const VEXSurface* surface = faces.Size() > 0 ? static_cast<VEXFace*>(faces[1])->GetSurface() : nullptr;
  VEXSurLimits limits;
  if (surface)
    surface->GetLimits(limits);
  // The limits are filled only from a surface, so this test also has to stop the case without one.
  if (limits.GetStatus() != 0)
    return;
  double u[2], v[2];
  limits.GetExtremities(u[0], v[0], u[1], v[1]);
  // 0 picks the low limit and 1 the high one: {1, 0} is high u with low v. Where corners coincide,
  // the first in this order gives the normal.
  for (const auto& [highU, highV] : {std::pair{0, 0}, {1, 1}, {0, 1}, {1, 0}}) {
    const VEXSurParam at = surface->CreateParam(u[highU], v[highV]);
    if (surface->EvalPoint(at).DistanceTo(corner) <= _factory->GetResolution()) {
      surface->EvalNormal(at, normal);
      return;
    }
  }
}
