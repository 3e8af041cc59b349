#include "VEXKyFreePoint.h"

#include "VEX3DLineRep.h"
#include "VEXKyPartsAlong.h"
#include "VEXKyPointTranslator.h"

std::unique_ptr<VEXKyPointSupport> VEXKyFreePoint::Create(VEXGeometry* geometry) {
  return geometry ? nullptr : std::make_unique<VEXKyFreePoint>();
}

bool VEXKyFreePoint::Eval(const VEXKyPlace& place, VEXMathPoint& point) const {
  point = std::get<VEXMathPoint>(place);
  return true;
}

bool VEXKyFreePoint::Place(VEXKyTranslatedPoint& point, const VEXKyPlace& place) {
  _place = place;
  point._Axis.SetOrigin(std::get<VEXMathPoint>(place));
  return true;
}

void VEXKyFreePoint::MoveBy(VEXKyTranslatedPoint& point, const VEXMathVector&, bool) {
  Place(point, point._Axis.GetOrigin() + point.GetWayAlongDirections());
}

std::optional<VEXKyPlace> VEXKyFreePoint::GetPlaceAfter(const VEXKyTranslatedPoint& point) const {
  const double(&d)[4] = point._DeltaValues;
  return point._Axis.GetOrigin() + (point._DirectionMode ? point.GetWayAlongDirections()
                                                         : point._Directions[0] * d[0] + point._Directions[1] * d[1]);
}

void VEXKyFreePoint::MeasureWayTo(VEXKyTranslatedPoint& point, const VEXKyPlace& place, short direction) const {
  const VEXMathVector way = std::get<VEXMathPoint>(place) - point._Axis.GetOrigin();
  double(&d)[4] = point._DeltaValues;
  if (point._DirectionMode == 1)
    std::tie(d[0], d[1]) = VEXKyGetPartsAlong(way, point._Directions[0], point._Directions[1]);
  else if (const int i = point._DirectionMode == 0 ? 0 : direction; i >= 0)
    d[i] = way * point._Directions[i];
}

void VEXKyFreePoint::SnapTo(VEXKyPointTranslator& point, const VEXMathPoint& target, short direction,
                            const VEXCurve_var&, VEXMathPoint& result, VEXKyPlace& place) const {
  result = target;
  if (!point.IsControlKeyOn())
    point.GetSnapTargetPosition(target, direction, result);
  place = result;
}

void VEXKyFreePoint::ShowIn(VEXKyPointTranslatorDialog& panel, const VEXKyTranslatedPoint& point, bool full) const {
  if (point._DirectionMode != 2)
    panel.SetDirections(&point._Directions[0], point._DirectionMode == 1 ? &point._Directions[1] : nullptr);
  panel.Refresh(point._Axis.GetOrigin());
  if (full)
    panel.SetInitialPosition(point._InitialAxis.GetOrigin());
}

std::vector<VEX3DRep*> VEXKyFreePoint::DrawWay(const VEXKyTranslatedPoint& point) const {
  const VEXMathPoint from = point._InitialAxis.GetOrigin(), to = point._Axis.GetOrigin();
  std::vector<VEX3DRep*> lines;
  const auto draw = [&](const VEXMathPoint& a, const VEXMathPoint& b) {
    lines.push_back(new VEX3DLineRep(VEXMathPointf(a), VEXMathPointf(b)));
  };
  if (point._DirectionMode == 0)
    draw(from, to);
  if (point._DirectionMode != 1)
    return lines;
  const VEXMathDirection &first = point._Directions[0], &second = point._Directions[1];
  const auto [along1, along2] = VEXKyGetPartsAlong(to - from, first, second);
  for (const VEXMathPoint& corner : {from + first * along1, from + second * along2}) {
    draw(from, corner);
    draw(corner, to);
  }
  return lines;
}
