/*
 * Finds the cells of a body that a given cell lies on. The cell is reduced to a few marks, points
 * that may also know an edge curve and the parameter on it, and a candidate of the body counts as
 * a carrier only when it carries all of them. Distances are compared with one resolution, which
 * comes from the body that is searched.
 */
#include <algorithm>

#include "VEXEdgeSearch.h"
#include "VEXFacePosition.h"
#include "VEXPartTolerance.h"

namespace {

/// A place by which a cell is recognised on another one. Edges know theirs in the parameters of the surfaces that they
/// stand on.
struct Mark {
  VEXMathPoint point;
  const VEXEdgeCurve* curve = nullptr;
  VEXCrvParam at;
};

/// A little inside the ends of an edge: where it was laid, these may lie just beyond the border of what carries it.
double FindMargin(const VEXEdge* edge, const VEXCrvParam& start, const VEXCrvParam& end, double near) {
  VEXCrvParam middle;
  middle.SetParam(0.5, start, end);
  const VEXMathPoint half = edge->GetCurve()->EvalPoint(middle);
  // Measured by way of the middle, because the ends of a closed edge coincide and would give no
  // length.
  const double length =
      half.DistanceTo(edge->GetCurve()->EvalPoint(start)) + half.DistanceTo(edge->GetCurve()->EvalPoint(end));
  // A share of the parameter range, about three tolerances long: with near 0.001 and a length of
  // 10 it is 0.0003. An edge shorter than near would get 3, hence the cap of 0.1, which also keeps
  // the marks in order.
  return std::min(0.1, 3 * near / std::max(length, near));
}

std::vector<Mark> MarksOf(const VEXCell* cell, double near) {
  std::vector<Mark> marks;
  const auto add = [&marks](const VEXEdgeCurve* curve, const VEXCrvParam& at) {
    marks.push_back({curve->EvalPoint(at), curve, at});
  };
  if (const auto* edge = dynamic_cast<const VEXEdge*>(cell)) {
    VEXCrvParam start, end, at;
    edge->GetParams(start, end);
    const double margin = FindMargin(edge, start, end, near);
    for (const double ratio : {margin, 0.21, 0.5, 0.77, 1 - margin}) {
      at.SetParam(ratio, start, end);
      add(edge->GetCurve(), at);
    }
    return marks;
  }
  // The first edge that knows the vertex lends its curve, so that IsIn can work in surface
  // parameters. Without one, the mark is a bare point.
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(cell))
    for (const VEXCell* user : vertex->GetUserCells()) {
      VEXCrvParam at;
      if (const VEXCurve* curve = vertex->GetParam(static_cast<const VEXEdge*>(user), at)) {
        add(static_cast<const VEXEdgeCurve*>(curve), at);
        return marks;
      }
    }
  cell->GetCentre(marks.emplace_back().point);
  return marks;
}

bool IsIn(const VEXFace* face, const Mark& mark, double near) {
  // A curve that is known on this very surface gives the place directly, and that answer is final.
  // Otherwise the point is projected, and one near foot inside the face is enough.
  if (const VEXPCurve* on = mark.curve ? mark.curve->GetCurveOn(face->GetSurface()) : nullptr) {
    VEXCrvParam there;
    VEXSurParam place;
    mark.curve->GetParamOn(on, mark.at, there);
    on->EvalParam(there, place);
    return VEXPositionOnFace(face, place.GetU(), place.GetV()) <= 0;
  }
  for (const auto& foot : VEXSearch(face->GetSurface()).FindFeet(mark.point, near))
    if (foot.distance <= near && VEXPositionOnFace(face, foot.u, foot.v) <= 0)
      return true;
  return false;
}

bool Carries(const VEXCell* carrier, const Mark& mark, double near) {
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(carrier))
    return vertex->GetMathPoint().DistanceTo(mark.point) <= near;
  VEXMathBox box;
  if (!carrier->IsInfinite()) {
    carrier->GetBoundingBox(box);
    if (!box.IsIntersecting(VEXMathBox(mark.point, mark.point), near))
      return false;
  }
  if (const auto* edge = dynamic_cast<const VEXEdge*>(carrier))
    return VEXSearch(edge).Find(mark.point).distance <= near;
  if (IsIn(static_cast<const VEXFace*>(carrier), mark, near))
    return true;
  const auto borders = carrier->GetBorders(); // what lies along one may lie just beyond the face
  return std::any_of(borders.begin(), borders.end(),
                     [&](const auto& border) { return Carries(border.cell, mark, near); });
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
  const std::vector<Mark> marks = MarksOf(this, near);
  // Goes from the cell's own dimension up to faces and stops after the first that yields carriers:
  // a vertex on an edge reports the edge, not the faces beside it.
  for (int dimension = GetDimension(); dimension <= 2 && carriers.Size() == 0; ++dimension) {
    VEXListPtrVEXCell candidates;
    body->GetAllCells(candidates, dimension);
    for (VEXCell* candidate : candidates)
      if (std::all_of(marks.begin(), marks.end(), [&](const Mark& mark) { return Carries(candidate, mark, near); }))
        carriers.Append(candidate);
  }
}
