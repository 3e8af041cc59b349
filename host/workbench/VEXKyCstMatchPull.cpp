#include "VEXKyCstMatchPull.h"

#include <algorithm>
#include <utility>

#include "VEXKyCstMatchedShape.h"

namespace {

constexpr double little = 0.2; // of a pull: it goes elsewhere

/// Whether a pull beside a corner goes straight off the surface, not along it.
bool IsOff(const VEXSurface& surface, bool isHighU, bool isHighV, const VEXMathVector& pull) {
  VEXSurLimits limits;
  surface.GetLimits(limits);
  VEXSurParam corner;
  corner.SetParam(isHighU, isHighV, limits);
  VEXMathDirection normal;
  return surface.EvalNormal(corner, normal) && (pull ^ normal).Norm() <= little * pull.Norm();
}

/// Beyond the net the last one.
VEXMathPoint GetPole(const VEXNurbsSurface& surface, int row, int column) {
  VEXMathPoint pole;
  surface.GetOneControlPoint(std::clamp(row, 1, surface.GetKnotVectorU()->GetNumberOfVertices()),
                             std::clamp(column, 1, surface.GetKnotVectorV()->GetNumberOfVertices()), pole);
  return pole;
}

/// Whether a pull has taken a control point too near to one of its neighbours, or past it. Short arcs bring them near
/// by themselves.
bool LeavesNoRoom(const VEXNurbsSurface& surface, int row, int column, const VEXMathVector& pull) {
  constexpr double least = 0.5; // of the room that the knots give
  for (const bool isAlongU : {false, true}) {
    const VEXKnotVector& knots = isAlongU ? *surface.GetKnotVectorU() : *surface.GetKnotVectorV();
    const auto knot = [&](int rank) { return knots.ParameterAssociatedToVertexRank(rank); };
    const auto get = [&](int rank) { return GetPole(surface, isAlongU ? rank : row, isAlongU ? column : rank); };
    const int own = isAlongU ? row : column, low = std::max(own - 1, 1),
              high = std::min(own + 1, knots.GetNumberOfVertices());
    for (const auto& [to, from] : {std::pair(low, high), {high, low}}) {
      const VEXMathVector between = get(to) - get(from), left = get(to) - get(own);
      const double share = (knot(to) - knot(own)) / (knot(to) - knot(from));
      if (pull * between > little * pull.Norm() * between.Norm() &&
          left * between < least * share * between.SquareNorm())
        return true;
    }
  }
  return false;
}

} // namespace

bool VEXKySlides(const VEXNurbsSurface& surface, bool isHighU, bool isHighV, int row, int column,
                 const VEXMathVector& pull) {
  return !IsOff(surface, isHighU, isHighV, pull) && !LeavesNoRoom(surface, row, column, pull);
}

VEXSurParam VEXKyPlaceOn(const VEXNurbsSurface& surface, const VEXSurfaceSide& side, double along) {
  VEXSurLimits limits;
  surface.GetLimits(limits);
  VEXSurParam place;
  place.SetParam(side.isAlongU ? along : side.isHigh, side.isAlongU ? side.isHigh : along, limits);
  return place;
}

bool VEXKyTurnsOver(const VEXNurbsSurface& surface, const VEXSurfaceSide& side, int row, int column,
                    const VEXMathVector& pull) {
  constexpr double more = 0.1; // of the way between its neighbours
  constexpr int samples = 20;
  const int i = !side.isAlongU, j = side.isAlongU;
  const double room = GetPole(surface, row + i, column + j).DistanceTo(GetPole(surface, row - i, column - j));
  const auto moveBy = [&](const VEXMathVector& way) {
    VEXVar<VEXNurbsSurface> moved = VEXKyCstMatchedShape<VEXNurbsSurface>::Copy(surface);
    moved->SetOneControlPoint(row, column, GetPole(surface, row, column) + way);
    return moved;
  };
  const VEXVar<VEXNurbsSurface> former = moveBy(pull * -1), beyond = moveBy(pull * (more * room / pull.Norm()));
  for (int k = 0; k <= samples; ++k) {
    const VEXSurParam at = VEXKyPlaceOn(surface, side, double(k) / samples);
    VEXMathDirection before, after;
    if (former->EvalNormal(at, before) && beyond->EvalNormal(at, after) && before * after < 0)
      return true;
  }
  return false;
}
