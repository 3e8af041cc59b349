/*
 * Puts points on a surface or curve and tells in which directions they can go from there. The
 * usual path is to search the nearest parameter, evaluate the support at it and hand out each
 * direction together with its opposite. For a move along a line, the search runs on a temporary
 * parameter line instead of the whole surface. Control points need no search, as their parameters
 * come from the knots. The work on a support runs inside VEXKyTry, so the helpers may throw.
 */
#include <array>
#include <memory>

#include "VEXDistanceMin.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyRoundAxis.h"
#include "VEXKyTangentPlane.h"
#include "VEXKyTry.h"
#include "VEXScopeExit.h"

namespace {

// The search and the curve factory want supports that aren't const, hence the const_cast. Null
// stays null, so callers test the result once for both a missing geometry and one of another kind.
VEXSurface* AsSurface(const VEXGeometry* geometry) {
  return dynamic_cast<VEXSurface*>(const_cast<VEXGeometry*>(geometry));
}
VEXCurve* AsCurve(const VEXGeometry* geometry) { return dynamic_cast<VEXCurve*>(const_cast<VEXGeometry*>(geometry)); }

// The class of the search differs between surfaces and curves, so decltype takes it from the
// matching overload. The support must not be null. The caller owns the search; used as a
// temporary, it lasts until the end of the statement.
template <class Support> auto FindNearest(const VEXMathPoint& point, Support* support) {
  return std::unique_ptr<std::remove_pointer_t<decltype(VEXCreateDistanceMin(nullptr, point, support))>>(
      VEXCreateDistanceMin(support->GetHome(), point, support));
}

// Appends from count on without checking the room: the caller sets count beforehand and provides
// two places for each way.
void GiveBothWays(std::initializer_list<VEXMathVector> ways, VEXMathVector* directions, short& count) {
  for (const VEXMathVector& way : ways) {
    directions[count++] = way;
    directions[count++] = -way;
  }
}

void StandOnSurface(const VEXSurface& surface, const VEXSurParam& param, VEXMathPoint& position,
                    VEXMathVector*& directions, short& count) {
  // Computed before a result is touched, so if this throws, position, directions and count are as
  // they were. The array made below goes to the caller.
  const VEXKyTangentPlane tangent(surface, param);
  position = surface.EvalPoint(param);
  directions = new VEXMathVector[4];
  count = 0;
  GiveBothWays({tangent.alongU, tangent.alongV}, directions, count);
}

/// The place on the line of constant V (type 1) or U through the reference.
VEXSurParam FindOnParameterLine(VEXSurface* surface, VEXGeoFactory* factory, const VEXMathPoint& reference,
                                const VEXMathPoint& current, VEXKyManipulationType type) {
  const VEXSurParam through = FindNearest(reference, surface)->GetParam();
  VEXSurLimits limits;
  surface->GetLimits(limits);
  // Both ends start at the reference, then one parameter is spread over its limits. With U from 0
  // to 10 and the reference at (3, 2), a drag along the first line searches from (0, 2) to (10,
  // 2), and V stays 2.
  double u[2] = {through.GetU(), through.GetU()}, v[2] = {through.GetV(), through.GetV()};
  if (type == VEXKyDragAlongFirstLine)
    u[0] = limits.GetLow().GetU(), u[1] = limits.GetHigh().GetU();
  else if (type == VEXKyDragAlongLaterLine)
    v[0] = limits.GetLow().GetV(), v[1] = limits.GetHigh().GetV();
  VEXPLine* line = factory->CreatePLine(surface, surface->CreateParam(u[0], v[0]), surface->CreateParam(u[1], v[1]));
  // The line exists in the factory just for this search. The guard removes it even when the search
  // throws, and after the temporary search that uses it is gone.
  const VEXScopeExit removal([&] { factory->Remove(line); });
  VEXSurParam found;
  line->EvalParam(FindNearest(current, static_cast<VEXCurve*>(line))->GetParam(), found);
  return found;
}

// Indices count from 0 and ranks from 1, so control point 0 asks for rank 1.
double GetParamOfPole(const VEXKnotVector* knots, int index) {
  if (!knots)
    throw VEXError("What has no knots has no control points");
  return knots->ParameterAssociatedToVertexRank(index + 1);
}

void GiveDirections(const VEXSurface& surface, const VEXSurParam& param, VEXKyPTSupportType support,
                    VEXMathVector* directions, short& count) {
  // A normal yields two directions and a tangent four, of length 1. For other support types
  // nothing is added, and count stays 0.
  const VEXKyTangentPlane tangent(surface, param);
  if (support == VEXKyElementNormal)
    GiveBothWays({tangent.normal}, directions, count);
  else if (support == VEXKyElementTangent)
    GiveBothWays({VEXMathDirection(tangent.alongU), VEXMathDirection(tangent.alongV)}, directions, count);
}

void GiveDirections(const VEXCurve& curve, const VEXCrvParam& param, VEXKyPTSupportType support,
                    VEXMathVector* directions, short& count) {
  if (support == VEXKyElementTangent)
    return GiveBothWays({VEXMathDirection(VEXKyGetTangent(curve, param))}, directions, count);
  const std::optional<VEXMathDirection> normal = VEXKyGetNormal(curve, param);
  // Checked only when the normal is wanted, so a straight curve can still give its tangent.
  if (support == VEXKyElementNormal && !normal)
    throw VEXError("A straight curve has no normal");
  if (support == VEXKyElementNormal)
    GiveBothWays({*normal}, directions, count);
}

} // namespace

HRESULT ComputePosition(const VEXGeometry* geometry, const VEXMathPoint& first, const VEXMathPoint& second, double a,
                        double b, VEXMathPoint& position) {
  if (!geometry) {
    // The two weights are independent and add up to 1 only if a equals b. With both 0.25, the way
    // from 0 to 8 gives 2.
    position = VEXMathO + (first - VEXMathO) * (1 - a) + (second - VEXMathO) * b;
    return S_OK;
  }
  VEXSurface* surface = AsSurface(geometry);
  return !surface ? E_FAIL : VEXKyTry([&] {
    const auto nearest = FindNearest(first, surface);
    // Read before the same search is run again for the second point.
    const VEXSurParam from = nearest->GetParam();
    nearest->SetPoint(second);
    nearest->Run();
    const VEXSurParam to = nearest->GetParam();
    // On an axis that closes on itself, the way goes across the seam where that is shorter. With a
    // period of 360, from 350 to 30 and a = b = 0.5, the second becomes 390, the middle is 370,
    // and it is brought back in as 10.
    const auto between = [a, b](const VEXKyRoundAxis& axis, double first, double second) {
      return axis.BringIn((1 - a) * first + b * axis.BringNear(second, first));
    };
    position =
        surface->EvalPoint(surface->CreateParam(between(VEXKyRoundAxis(*surface, true), from.GetU(), to.GetU()),
                                                between(VEXKyRoundAxis(*surface, false), from.GetV(), to.GetV())));
    return S_OK;
  });
}

HRESULT ComputePositionOnCurve(const VEXCurve* curve, const VEXMathPoint& point, VEXMathPoint& position,
                               VEXMathVector*& directions, short& count) {
  return !curve ? E_FAIL : VEXKyTry([&] {
    const VEXCrvParam at = FindNearest(point, AsCurve(curve))->GetParam();
    // As on a surface, the tangent comes first, so a failure there leaves the results alone.
    const VEXMathVector along = VEXKyGetTangent(*curve, at);
    position = curve->EvalPoint(at);
    directions = new VEXMathVector[2];
    count = 0;
    GiveBothWays({along}, directions, count);
    return S_OK;
  });
}

HRESULT ComputePositionOnSurface(const VEXSurface* surface, const VEXMathPoint& point, VEXMathPoint& position,
                                 VEXMathVector*& directions, short& count) {
  return !surface ? E_FAIL : VEXKyTry([&] {
    StandOnSurface(*surface, FindNearest(point, AsSurface(surface))->GetParam(), position, directions, count);
    return S_OK;
  });
}

HRESULT GetElementDirections(const VEXGeometry* geometry, const VEXMathPoint& reference, const VEXMathPoint& current,
                             VEXKyPTSupportType support, VEXKyManipulationType type, VEXMathPoint& position,
                             VEXMathVector*& directions, short& count) {
  VEXSurface* surface = AsSurface(geometry);
  // A null geometry ends here too: AsCurve then gives null, and the answer is E_FAIL. On a curve
  // the reference and both types play no part.
  if (!surface)
    return ComputePositionOnCurve(AsCurve(geometry), current, position, directions, count);
  // A move along the compass normal is held to a line whatever the type; one in the compass or
  // screen plane is, unless it is a drag in the plane. Other supports search the whole surface.
  const bool isAlongLine = support == VEXKyCompassNormal ||
                           ((support == VEXKyCompassPlane || support == VEXKyScreenPlane) && type != VEXKyDragInPlane);
  if (!isAlongLine)
    return ComputePositionOnSurface(surface, current, position, directions, count);
  VEXGeoFactory* factory = surface->GetContainer();
  return !factory ? E_FAIL : VEXKyTry([&] {
    StandOnSurface(*surface, FindOnParameterLine(surface, factory, reference, current, type), position, directions,
                   count);
    return S_OK;
  });
}

HRESULT GetElementDirections(const VEXGeometry* geometry, int row, int column, VEXKyPTSupportType support,
                             VEXMathVector* directions, short& count) {
  // Must be 0 before the helpers append. A surface takes row for U and column for V; a curve uses
  // row alone.
  count = 0;
  return VEXKyTry([&] {
    if (const VEXSurface* surface = AsSurface(geometry))
      GiveDirections(*surface,
                     surface->CreateParam(GetParamOfPole(surface->GetKnotVectorU(), row),
                                          GetParamOfPole(surface->GetKnotVectorV(), column)),
                     support, directions, count);
    else if (const VEXCurve* curve = AsCurve(geometry))
      GiveDirections(*curve, curve->CreateParam(GetParamOfPole(curve->GetKnotVector(), row)), support, directions,
                     count);
    else
      return E_FAIL;
    return S_OK;
  });
}
