/*
 * Keeps the arrow directions, the plane in which the handles are dragged and the choice of an
 * arrow in step with each other. UpdateDirections may take new directions from the compass;
 * LeadHandles then gives the handles the plane that GetDragNormal finds, and ComputeAxisHandle
 * supplies the matrices of the arrows. ComputeTranslationIndex goes the other way, from a movement
 * as it is seen to one of the directions. That plane depends on _Directions, _DirectionMode,
 * _TranslationIndex and _SightDirection, so the handles must be led again once one of them has
 * changed.
 */
#include <cmath>

#include "VEXKyPointTranslator.h"

namespace {

/// What is left of the sight across a direction: the plane with it as normal holds the direction and turns as much of
/// its face to the eye as it can.
VEXMathVector GetAcross(const VEXMathVector& sight, const VEXMathVector& direction) {
  // For two vectors of length 1 the result is as long as the sine of the angle between them: sight
  // (0, 0, -1) and direction (0.6, 0, -0.8) give (-0.48, 0, -0.36), of length 0.6. A direction
  // along the sight leaves a zero vector.
  return sight - direction * (sight * direction);
}

VEXMathVector2D GetSeen(const VEXMathVector& v, const VEXMathPlane& plane, double vScale) {
  return VEXMathVector2D(v * plane.GetFirstDirection(), vScale * (v * plane.GetSecondDirection()));
}

} // namespace

// How the handles are led

void VEXKyPointTranslator::UpdateDirections(unsigned char refresh) {
  if (!_Handle)
    return;
  // The compass leads a point in free space only; on geometry the directions stay as they are.
  if (!GetGeometry() && _Compass && GetState(FollowsCompassPlane | FollowsCompassNormal)) {
    VEXMathPlane plane;
    GetCompassPlane(plane);
    plane = _part.ToPart(plane);
    if (GetState(FollowsCompassPlane)) {
      _DirectionMode = 1;
      SetDirections(plane.GetFirstDirection(), plane.GetSecondDirection());
    } else
      SetDirectionsOfLine(plane.GetNormal());
  }
  // Must follow any change of the directions, as the plane of the drag is computed from them.
  LeadHandles();
  if (GetState(IsVisible)) {
    ShowArrows(GetState(HasArrows));
    // A slot is null if the handles were created without HasArrows.
    for (int i = 0; i < 4; ++i)
      if (VEXMathAxis axis; _ArrowBagReps[i]) {
        ComputeAxisHandle(_Axis, _Directions[i], axis);
        _ArrowBagReps[i]->SetMatrix(VEX4x4Matrix(axis));
      }
    if (refresh)
      UpdateVisu();
  }
  RefreshPannel(0);
  ManageRelativeMode(1);
}

/// Of the plane in which the hand moves the point: the way of the hand along its directions is then that of the point.
VEXMathVector VEXKyPointTranslator::GetDragNormal() const {
  static const double cosOf80Degrees = std::cos(80 * VEXDegreeToRadian);
  const VEXMathDirection sight(_SightDirection);
  std::vector<VEXMathVector> wanted;
  if (_DirectionMode == 1)
    wanted.push_back(_Directions[0] ^ _Directions[1]);
  // With no arrow chosen the index is -1 and a line takes direction 0. In mode 1 a chosen arrow
  // adds a second candidate, for when the plane itself is seen from its edge.
  if (_TranslationIndex >= 0 || _DirectionMode == 0)
    wanted.push_back(GetAcross(sight, _Directions[std::max<short>(_TranslationIndex, 0)]));
  // The candidates need not have length 1, hence the factor Norm(). The vector from the example in
  // GetAcross passes with 0.36 against 0.174 * 0.6 = 0.104; a direction less than 10 degrees from
  // the sight fails, and so does a zero vector, since 0 is not greater than 0.
  for (const VEXMathVector& normal : wanted)
    if (std::abs(normal * sight) > cosOf80Degrees * normal.Norm()) // else it would be seen from its edge
      return normal;
  return sight;
}

void VEXKyPointTranslator::LeadHandles() {
  _Handle->SetTranslationPlane(VEXMathPlane(VEXMathO, VEXMathDirection(GetDragNormal())), 1);
  for (VEXKy3DVisuHandle* arrow : _ArrowHandles)
    if (arrow) // these are led in the scene
      arrow->SetTranslationPlane(_Handle->GetTranslationPlane(0), 0);
}

short VEXKyPointTranslator::ComputeTranslationIndex(VEXMathPoint* from, VEXMathPoint* to, VEXMathPlane* given,
                                                    float vScale) const {
  if (!_Handle)
    return -1;
  const VEXMathPlane plane = given ? *given : VEXMathPlane(_Axis.GetOrigin(), VEXMathDirection(_SightDirection));
  const VEXMathPoint handle = _Handle->GetPosition().GetOrigin();
  // Without from, the way the handle has gone from the point; with from alone, the way from the
  // handle to it; with both, the way between them.
  const VEXMathVector move = !from ? handle - _Axis.GetOrigin() : !to ? *from - handle : *to - *from;
  const VEXMathDirection2D way = GetSeen(move, plane, vScale);
  // Where the sign doesn't count, an arrow and its opposite fit equally well.
  const bool isSigned = _DirectionMode == 2 || _ShiftKeyOn;
  constexpr double leastSeen = 1e-3, alike = 1e-6;
  // Starting at alike makes the first threshold best - alike = 0. With signs, an arrow pointing
  // away from the movement is thus refused, and if no arrow passes, -1 is returned.
  double best = alike, bestLength = 0;
  short index = -1;
  for (short i = 3; i >= 0; --i) {
    const VEXMathVector2D seen = GetSeen(_Directions[i], plane, vScale);
    // For a direction seen from its end the length is near 0 and the quotient means nothing; the
    // test of the length drops it.
    const double length = seen.Norm(), along = way * seen / length, fit = isSigned ? along : std::abs(along);
    if (length < leastSeen || fit < best - alike || (fit < best + alike && length < bestLength + alike))
      continue; // of those that look alike the longest counts
    best = fit;
    bestLength = length;
    index = i;
  }
  // On a line both ends count as one unless Shift is down: 2 becomes 0 and 3 becomes 1.
  return _DirectionMode == 0 && !_ShiftKeyOn && index >= 2 ? static_cast<short>(index - 2) : index;
}

// Expresses the direction in the coordinates of axis and completes it to a frame. Its origin is
// VEXMathO because the arrows hang in the handle, which already carries the place.
void VEXKyPointTranslator::ComputeAxisHandle(VEXMathAxis& axis, VEXMathDirection& direction, VEXMathAxis& result) {
  const VEXMathDirection inAxis = VEXMathTransformation(axis, VEXMathOIJK) * direction;
  const VEXMathPlane across(VEXMathO, inAxis);
  result = VEXMathAxis(VEXMathO, inAxis, across.GetFirstDirection(), across.GetSecondDirection());
}

// Where a line on a surface meets the borders

unsigned char VEXKyPointTranslator::ComputeIntersectionsLineRectangle(VEXMathPoint2D& point,
                                                                      VEXMathDirection2D& direction,
                                                                      VEXMathPoint2D& low, VEXMathPoint2D& high,
                                                                      VEXMathPoint2D& first, VEXMathPoint2D& second) {
  bool hasFirst = false, hasSecond = false;
  // Edges parallel to the line are left out, which also keeps zero out of the divisor.
  if (direction.x != 0) {
    const double slope = direction.y / direction.x, atZero = point.y - slope * point.x;
    const double atLow = slope * low.x + atZero, atHigh = slope * high.x + atZero;
    if ((hasFirst = atLow >= low.y && atLow <= high.y))
      first = {low.x, atLow};
    if ((hasSecond = atHigh >= low.y && atHigh <= high.y))
      second = {high.x, atHigh};
  }
  if (direction.y != 0) {
    const double slope = direction.x / direction.y, atZero = point.x - slope * point.y;
    const double atLow = slope * low.y + atZero, atHigh = slope * high.y + atZero;
    if (atLow >= low.x && atLow <= high.x) {
      (hasSecond ? first : second) = {atLow, low.y};
      (hasSecond ? hasFirst : hasSecond) = true;
    }
    if (atHigh >= low.x && atHigh <= high.x) {
      (hasFirst ? second : first) = {atHigh, high.y};
      (hasFirst ? hasSecond : hasFirst) = true;
    }
  }
  return hasFirst && hasSecond && first.DistanceTo(second) >= VEXGetDefaultTolerance().GetSmallLength();
}
