#include "VEXKyPointOnSurface.h"

#include <algorithm>
#include <cmath>

#include "VEXDistanceMin.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKyPointTranslator.h"
#include "VEXKyRatios.h"
#include "VEXKyTangentPlane.h"
#include "VEXMassProperties1D.h"
#include "VEXXHContext.h"

std::unique_ptr<VEXKyPointSupport> VEXKyPointOnSurface::Create(VEXGeometry* geometry) {
  auto* surface = dynamic_cast<VEXSurface*>(geometry);
  if (!surface)
    return nullptr;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  return std::make_unique<VEXKyPointOnSurface>(surface, limits);
}

VEXKyPointOnSurface::VEXKyPointOnSurface(VEXSurface* surface, const VEXSurLimits& limits)
    : VEXKyPointSupport(surface, limits.GetLow()), _limits(limits) {
  double lowU, lowV, highU, highV;
  _limits.GetExtremities(lowU, lowV, highU, highV);
  _spans = VEXMathVector2D(highU - lowU, highV - lowV);
}

bool VEXKyPointOnSurface::Eval(const VEXKyPlace& place, VEXMathPoint& point) const {
  return VEXXHContext::Run([&] { point = GetSurface()->EvalPoint(std::get<VEXSurParam>(place)); });
}

bool VEXKyPointOnSurface::Place(VEXKyTranslatedPoint& point, const VEXKyPlace& place) {
  const VEXSurParam param = std::get<VEXSurParam>(place);
  VEXMathPoint at;
  VEXMathVector alongU, alongV;
  if (!std::isfinite(param.GetU()) || !std::isfinite(param.GetV()) || !Eval(param, at) ||
      !VEXXHContext::Run([&] { GetSurface()->EvalFirstDeriv(param, alongU, alongV); }))
    return false;
  VEXXHContext::Run([&] {
    const VEXKyTangentPlane tangent(*GetSurface(), param);
    alongU = tangent.alongU, alongV = tangent.alongV;
  });
  _place = param;
  point._Axis.SetOrigin(at);
  const auto lead = [&](int i) {
    return VEXMathDirection(alongU * point._Directions2D[i].x + alongV * point._Directions2D[i].y);
  };
  point.SetDirections(lead(0), lead(1));
  if (point._DirectionMode == 2)
    std::copy(point._Directions, point._Directions + 2, point._Directions + 2);
  return true;
}

// Moving

VEXTemporary<VEXPLine> VEXKyPointOnSurface::DrawLine(const VEXSurParam& through,
                                                     const VEXMathDirection2D& along) const {
  VEXMathPoint2D at = VEXKyGetRatios(through, _limits), low(0, 0), high(1, 1), ends[2];
  VEXMathDirection2D direction = along;
  VEXGeoFactory* factory = GetSurface()->GetHome();
  if (!factory || !VEXKyPointTranslator::ComputeIntersectionsLineRectangle(at, direction, low, high, ends[0], ends[1]))
    return {};
  if ((ends[1] - ends[0]) * along < 0)
    std::swap(ends[0], ends[1]);
  VEXSurParam from, to;
  from.SetParam(ends[0].x, ends[0].y, _limits);
  to.SetParam(ends[1].x, ends[1].y, _limits);
  VEXPLine* line = nullptr;
  VEXXHContext::Run([&] { line = factory->CreatePLine(GetSurface(), from, to); });
  return VEXTemporary<VEXPLine>(line);
}

/// As far as the hand has gone, along the line through the point and from where it is. Over a border it would go on as
/// on the whole line.
VEXMathVector2D VEXKyPointOnSurface::GetMove(const VEXSurParam& through, const VEXMathDirection2D& along,
                                             double length) const {
  const VEXTemporary<VEXPLine> line = length != 0 ? DrawLine(through, along) : VEXTemporary<VEXPLine>();
  double move = 0;
  if (line)
    VEXXHContext::Run([&] {
      VEXCrvLimits ends;
      line->GetLimits(ends);
      VEXSurParam start;
      line->EvalParam(ends.GetLow(), start);
      const VEXMathVector2D fromStart(through.GetU() - start.GetU(), through.GetV() - start.GetV());
      const VEXCrvParam from = line->CreateParam(fromStart.Norm());
      const VEXMassProperties1D ruler(line, nullptr);
      if (VEXXHContext::Run([&] { move = ruler.GetParamFromLength(from, length).GetParam() - from.GetParam(); }))
        return;
      const VEXCrvParam& end = length > 0 ? ends.GetHigh() : ends.GetLow();
      const double whole = ruler.GetLength(),
                   beyond = std::abs(length) - std::abs(ruler.GetLengthFromParams(from, end));
      if (whole > 0)
        move = end.GetParam() - from.GetParam() +
               std::copysign(beyond / whole * (ends.GetHigh().GetParam() - ends.GetLow().GetParam()), length);
    });
  return VEXMathVector2D(along.x * move, along.y * move);
}

void VEXKyPointOnSurface::MoveBy(VEXKyTranslatedPoint& point, const VEXMathVector&, bool staysInLimits) {
  const double(&d)[4] = point._DeltaValues;
  const auto getMove = [&](int i, const VEXSurParam& through) {
    return GetMove(through, point._Directions2D[i], d[i] != 0 ? d[i] : d[i + 2]);
  };
  VEXMathVector2D first = getMove(0, GetParam()), second = getMove(1, GetParam());
  // A side that has shrunk to a point leads nowhere: that way begins beside it.
  if (second == VEXMathVector2D())
    second = getMove(1, GetParam() + first);
  else if (first == VEXMathVector2D())
    first = getMove(0, GetParam() + second);
  GoBy(point, first, second, staysInLimits);
}

/// Never along both directions at once.
void VEXKyPointOnSurface::Step(VEXKyTranslatedPoint& point, double part, bool staysInLimits) {
  const double(&d)[4] = point._DeltaValues;
  const double first = d[0] != 0 ? d[0] : d[2], second = d[1] != 0 ? d[1] : d[3];
  const auto getMove = [&](int i, double sense) {
    const double length = part * ((sense > 0) - (sense < 0));
    return VEXMathVector2D(length * point._Directions2D[i].x * _spans.x, length * point._Directions2D[i].y * _spans.y);
  };
  GoBy(point, getMove(0, first), first != 0 ? VEXMathVector2D() : getMove(1, second), staysInLimits);
}

void VEXKyPointOnSurface::GoBy(VEXKyTranslatedPoint& point, const VEXMathVector2D& first, const VEXMathVector2D& second,
                               bool staysInLimits) {
  double(&d)[4] = point._DeltaValues;
  const VEXSurParam next = GetParam() + (first + second);
  if (next == GetParam())
    return;
  const bool isBound = staysInLimits && _limits.IsContaining(GetParam());
  const double rounding = 1e-6 * std::max(_spans.x, _spans.y); // of a way along the border
  if (isBound && !_limits.IsContaining(next, rounding))
    return std::fill(d, d + 4, 0);
  d[d[0] != 0 ? 0 : 2] = first * point._Directions2D[0];
  d[d[1] != 0 ? 1 : 3] = second * point._Directions2D[1];
  _place = next;
  if (isBound)
    BringIntoLimits(_place);
}

std::optional<VEXKyPlace> VEXKyPointOnSurface::GetPlaceAfter(const VEXKyTranslatedPoint& point) const {
  return GetParam() + (point._Directions2D[0] * point._DeltaValues[0] + point._Directions2D[1] * point._DeltaValues[1]);
}

void VEXKyPointOnSurface::MeasureWayTo(VEXKyTranslatedPoint& point, const VEXKyPlace& place, short) const {
  const auto& to = std::get<VEXSurParam>(place);
  const VEXMathVector2D way(to.GetU() - GetParam().GetU(), to.GetV() - GetParam().GetV());
  for (int i = 0; i < 2; ++i)
    point._DeltaValues[i] = way * point._Directions2D[i];
}

bool VEXKyPointOnSurface::BringIntoLimits(VEXKyPlace& place) const {
  if (_limits.GetStatus() != 0)
    return false;
  auto& param = std::get<VEXSurParam>(place);
  double lowU, lowV, highU, highV;
  _limits.GetExtremities(lowU, lowV, highU, highV);
  param = VEXSurParam(param.GetPatchU(), std::clamp(param.GetU(), lowU, highU), param.GetPatchV(),
                      std::clamp(param.GetV(), lowV, highV));
  return true;
}

void VEXKyPointOnSurface::SnapTo(VEXKyPointTranslator& point, const VEXMathPoint& target, short, const VEXCurve_var&,
                                 VEXMathPoint& result, VEXKyPlace& place) const {
  VEXSurParam param = GetParam();
  point.GetSnapTargetPosition(GetSurface(), target, result, param, VEXCurve_var());
  place = param;
}

void VEXKyPointOnSurface::FindNearest(const VEXSurface* surface, const VEXSurLimits* limits, const VEXMathPoint& target,
                                      VEXMathPoint& result, VEXSurParam& param) {
  VEXXHContext::Run([&] {
    VEXDistanceMinPtSur nearest(surface->GetHome(), nullptr, target, const_cast<VEXSurface*>(surface));
    if (limits)
      nearest.SetLimits(*limits);
    param = nearest.GetParam();
    result = nearest.GetMathPoint();
  });
}

// Showing

void VEXKyPointOnSurface::ShowIn(VEXKyPointTranslatorDialog& panel, const VEXKyTranslatedPoint& point,
                                 bool full) const {
  const bool hasPlane = point._DirectionMode == 1;
  const auto& reference = std::get<VEXSurParam>(_reference);
  const auto draw = [&](const VEXMathDirection2D& along) { // upwards
    const bool isDown = along.x < 0 || (along.x == 0 && along.y < 0);
    return DrawLine(reference, isDown ? VEXMathDirection2D(-along) : along);
  };
  const VEXTemporary<VEXPLine> first = draw(point._Directions2D[0]),
                               second = point._DirectionMode ? draw(point._Directions2D[1]) : VEXTemporary<VEXPLine>();
  panel.SetPLines(first, second);
  panel.Refresh(GetParam(), _limits);
  if (point._DirectionMode == 2)
    return;
  const auto inPlane = [&](int i) { return VEXMathDirection(point._Directions2D[i].x, point._Directions2D[i].y, 0); };
  const VEXMathDirection along1 = inPlane(0), along2 = inPlane(1);
  panel.SetDirections(&along1, hasPlane ? &along2 : nullptr);
  if (full)
    panel.SetInitialPosition(reference);
}

std::vector<VEX3DRep*> VEXKyPointOnSurface::DrawWay(const VEXKyTranslatedPoint& point) const {
  const auto& from = std::get<VEXSurParam>(_reference);
  std::vector<VEX3DRep*> lines;
  const auto draw = [&](const VEXSurParam& a, const VEXSurParam& b) {
    lines.push_back(new VEXKy3DPolylineRep(GetSurface(), a, b, nullptr, 100, 0));
  };
  if (point._DirectionMode == 0)
    draw(from, GetParam());
  if (point._DirectionMode != 1)
    return lines;
  const VEXMathVector2D way(GetParam().GetU() - from.GetU(), GetParam().GetV() - from.GetV());
  for (const VEXMathDirection2D& along : point._Directions2D) {
    const VEXSurParam corner = from + along * (way * along);
    draw(from, corner);
    draw(corner, GetParam());
  }
  return lines;
}
