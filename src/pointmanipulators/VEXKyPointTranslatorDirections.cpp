/*
 * Settles how the hand leads a point: which directions are open to it, in which plane its handles
 * are dragged, which direction a move follows, and which lines of the surface run through it.
 * UpdateDirections takes the directions from the compass where it is followed, lets LeadHandles
 * derive the drag plane from them and then turns the arrows to match. _Directions and
 * _DirectionMode are shared by these steps, so they must be settled before the handles are led.
 */
#include <cmath>

#include "VEXKyPointTranslator.h"
#include "VEXKyRatios.h"
#include "VEXXHContext.h"

namespace {

/// What is left of the sight across a direction: the plane with it as normal holds the direction and turns as much of
/// its face to the eye as it can.
VEXMathVector GetAcross(const VEXMathVector& sight, const VEXMathVector& direction) {
  // Holds for a direction of unit length. A sight straight along the direction leaves nothing, and
  // GetDragNormal then passes over the zero vector.
  return sight - direction * (sight * direction);
}

VEXMathDirection2D GetSeen(const VEXMathVector& v, const VEXMathPlane& plane, double vScale) {
  return VEXMathVector2D(v * plane.GetFirstDirection(), vScale * (v * plane.GetSecondDirection()));
}

} // namespace

// How the handles are led

void VEXKyPointTranslator::UpdateDirections(unsigned char refresh) {
  if (!_Handle)
    return;
  if (!_Geometry && _Compass && GetState(FollowsCompassPlane | FollowsCompassNormal)) {
    VEXMathPlane plane;
    GetCompassPlane(plane);
    plane = _part.ToPart(plane);
    if (GetState(FollowsCompassPlane)) {
      _DirectionMode = 1;
      _Directions[0] = plane.GetFirstDirection();
      _Directions[1] = plane.GetSecondDirection();
      // The last two directions are the opposites of the first two, so an index and the one 2
      // above it lie on the same line.
      _Directions[2] = -_Directions[0];
      _Directions[3] = -_Directions[1];
    } else
      SetDirectionsOfLine(plane.GetNormal());
  }
  LeadHandles();
  if (GetState(IsVisible)) {
    ShowArrows(GetState(HasArrows));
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
  // In the plane mode this is the second choice, used when the plane of the directions is seen too
  // flat. Without a chosen direction the first one serves.
  if (_TranslationIndex >= 0 || _DirectionMode == 0)
    wanted.push_back(GetAcross(sight, _Directions[std::max<short>(_TranslationIndex, 0)]));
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
  // Without a start the move goes from the axis origin to the handle; with a start alone, from the
  // handle to that point.
  const VEXMathVector move = !from ? handle - _Axis.GetOrigin() : !to ? *from - handle : *to - *from;
  const VEXMathDirection2D seen = GetSeen(move, plane, vScale);
  // With a sign, a move against a direction does not count for it; without one, opposite
  // directions fit equally well.
  const bool isSigned = _DirectionMode == 2 || _ShiftKeyOn;
  double best = 0;
  short index = -1;
  // Counting down with a strict comparison lets the higher index win a tie. If nothing fits better
  // than 0, the index stays -1.
  for (short i = 3; i >= 0; --i) {
    const double along = seen * GetSeen(_Directions[i], plane, vScale);
    if (const double fit = isSigned ? along : std::abs(along); fit > best) {
      best = fit;
      index = i;
    }
  }
  // On a single line without the shift key, an opposite direction is led back to its counterpart:
  // 2 becomes 0 and 3 becomes 1.
  return _DirectionMode == 0 && !_ShiftKeyOn && index >= 2 ? static_cast<short>(index - 2) : index;
}

void VEXKyPointTranslator::ComputeAxisHandle(VEXMathAxis& axis, VEXMathDirection& direction, VEXMathAxis& result) {
  // The direction is expressed in the coordinates of the given axis, and the result starts at the
  // origin with that as its first direction. The plane across it supplies the other two.
  const VEXMathDirection inAxis = VEXMathTransformation(axis, VEXMathOIJK) * direction;
  const VEXMathPlane across(VEXMathO, inAxis);
  result = VEXMathAxis(VEXMathO, inAxis, across.GetFirstDirection(), across.GetSecondDirection());
}

// The lines of a surface through the point, on which lengths are measured

unsigned char VEXKyPointTranslator::ComputeIntersectionsLineRectangle(VEXMathPoint2D& point,
                                                                      VEXMathDirection2D& direction,
                                                                      VEXMathPoint2D& low, VEXMathPoint2D& high,
                                                                      VEXMathPoint2D& first, VEXMathPoint2D& second) {
  // The sides at low and high x fill first and second; the sides at low and high y then take the
  // place still free, or write a shared corner again.
  bool hasFirst = false, hasSecond = false;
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
    // For the direction (1,2) through (0.5,0.5) in the unit square, the x sides are missed. The
    // low side then gives second = (0.25,0) and the high one first = (0.75,1), so the ends may
    // come out against the direction.
    if (atLow >= low.x && atLow <= high.x) {
      (hasSecond ? first : second) = {atLow, low.y};
      (hasSecond ? hasFirst : hasSecond) = true;
    }
    if (atHigh >= low.x && atHigh <= high.x) {
      (hasFirst ? second : first) = {atHigh, high.y};
      (hasFirst ? hasSecond : hasFirst) = true;
    }
  }
  // A line that touches just a corner finds the same point twice and is refused for its length.
  return hasFirst && hasSecond && first.DistanceTo(second) >= VEXGetDefaultTolerance().GetSmallLength();
}

void VEXKyPointTranslator::CreatePLines(unsigned char ofReference) {
  VEXSurface* surface = GetSurface();
  if (!surface || !_GeoFactory || _HighU == _LowU)
    return;
  // The lines are worked out in ratios of the surface limits, so the rectangle is the unit square.
  // An empty range in u has been turned away above.
  VEXMathPoint2D at = VEXKyGetRatios(ofReference ? _InitialSurfaceParam : _SurfaceParam, _SurfaceLimits);
  VEXMathPoint2D low(0, 0), high(1, 1);
  VEXPLine** const lines[] = {ofReference ? &_InitialPLine1 : &_PLine1, ofReference ? &_InitialPLine2 : &_PLine2};
  for (int i = 0; i < 2; ++i) {
    VEXMathPoint2D ends[2];
    // A line that can't be worked out is skipped before the removal, so the former one stays. In
    // mode 0 the second line is removed and not made again.
    if (_DirectionMode != 0 || i == 0)
      if (!ComputeIntersectionsLineRectangle(at, _Directions2D[i], low, high, ends[0], ends[1]))
        continue;
    _GeoFactory->Remove(std::exchange(*lines[i], nullptr));
    if (_DirectionMode == 0 && i == 1)
      continue;
    // Reference lines run towards rising u for the first and rising v for the second, whichever
    // way the ends were found.
    if (ofReference && (i == 0 ? ends[1].x < ends[0].x : ends[1].y < ends[0].y))
      std::swap(ends[0], ends[1]);
    VEXSurParam from, to;
    from.SetParam(ends[0].x, ends[0].y, _SurfaceLimits);
    to.SetParam(ends[1].x, ends[1].y, _SurfaceLimits);
    VEXXHContext::Run([&] { *lines[i] = _GeoFactory->CreatePLine(surface, from, to); });
  }
  if (ofReference)
    RefreshPannel(0);
}

void VEXKyPointTranslator::RemovePLines(bool ofReferenceToo) {
  if (!_GeoFactory)
    return;
  // Each pointer is cleared as its line is removed, so a second call can't remove the same line
  // again. The two initial lines stay unless ofReferenceToo is set.
  for (VEXPLine** line : {&_PLine1, &_PLine2, &_InitialPLine1, &_InitialPLine2})
    if (ofReferenceToo || line == &_PLine1 || line == &_PLine2)
      _GeoFactory->Remove(std::exchange(*line, nullptr));
}
