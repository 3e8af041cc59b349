/*
 * Finds the cells of a body on which a given cell lies, by testing a few sample points of the cell
 * against candidates of the body. A cell that belongs to the body is its own and sole support.
 * Otherwise the dimensions are tried upwards from that of the cell, and the first one with a
 * carrier ends the search.
 */
#include "VEXFacePosition.h"
#include "VEXEdgeSearch.h"
#include "VEXPartTolerance.h"

namespace {

/// Points by which a cell is recognised on another one.
std::vector<VEXMathPoint> SamplesOf(const VEXCell* cell) {
  std::vector<VEXMathPoint> points;
  if (const auto* edge = dynamic_cast<const VEXEdge*>(cell)) {
    VEXCrvParam start, end, at;
    edge->GetParams(start, end);
    for (const double ratio : {0.0, 0.21, 0.5, 0.77, 1.0}) {
      at.SetParam(ratio, start, end);
      points.push_back(edge->GetCurve()->EvalPoint(at));
    }
  } else {
    cell->GetCentre(points.emplace_back());
  }
  return points;
}

bool Carries(const VEXCell* carrier, const VEXMathPoint& point, double near) {
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(carrier))
    return vertex->GetMathPoint().DistanceTo(point) <= near;
  if (const auto* edge = dynamic_cast<const VEXEdge*>(carrier))
    return VEXSearch(edge).Find(point).distance <= near;
  // Candidates have at most dimension 2, so what is neither vertex nor edge is a face.
  const auto* face = static_cast<const VEXFace*>(carrier);
  // The surface runs on past the face, so a near foot counts only if it is not outside the face's
  // borders.
  for (const auto& foot : VEXSearch(face->GetSurface()).FindFeet(point, near))
    if (foot.distance <= near && VEXPositionOnFace(face, foot.u, foot.v) <= 0)
      return true;
  return false;
}

} // namespace

void VEXCell::GetSupportCells(const VEXBody* body, VEXListPtrVEXCell& carriers) const {
  carriers.RemoveAll();
  if (!body)
    return;
  if (BelongsTo(body)) {
    carriers.Append(const_cast<VEXCell*>(this));
    return;
  }
  const double near = VEXToleranceOf(body).GetResolution();
  const std::vector<VEXMathPoint> samples = SamplesOf(this);
  // For a vertex in the middle of an edge, dimension 0 yields nothing and dimension 1 yields the
  // edge, so the adjoining faces are not reported.
  for (int dimension = GetDimension(); dimension <= 2 && carriers.Size() == 0; ++dimension) {
    VEXListPtrVEXCell candidates;
    body->GetAllCells(candidates, dimension);
    for (VEXCell* candidate : candidates)
      if (std::all_of(samples.begin(), samples.end(), [&](const VEXMathPoint& point) { return Carries(candidate, point, near); }))
        carriers.Append(candidate);
  }
}
