/*
 * Keeps up to four directions of a point and the way they add up to. Mode 0 is a line, mode 1 two
 * directions with their opposites, mode 2 four directions given one by one.
 */
#include "VEXKyTranslatedPoint.h"

void VEXKyTranslatedPoint::SetDirections(const VEXMathDirection& first, const VEXMathDirection& second) {
  _Directions[0] = first;
  _Directions[1] = second;
  _Directions[2] = -_Directions[0];
  _Directions[3] = -_Directions[1];
}

void VEXKyTranslatedPoint::SetDirectionsOfLine(const VEXMathDirection& along) {
  _DirectionMode = 0;
  SetDirections(along, along);
}

void VEXKyTranslatedPoint::DeriveDirections(const VEXMathDirection* d1, const VEXMathDirection* d2,
                                            const VEXMathDirection* d3, const VEXMathDirection* d4) {
  if (!d1)
    return;
  const bool isLine = !d2 || d1->IsParallel(*d2);
  if (d2 && d3 && d4)
    _DirectionMode = isLine && d1->IsParallel(*d3) && d2->IsParallel(*d4) ? 0 : 2;
  else if (!d3)
    _DirectionMode = isLine ? 0 : 1;
  const VEXMathDirection first = *d1, second = _DirectionMode && d2 ? *d2 : *d1; // they may be its own
  const VEXMathDirection third = _DirectionMode == 2 && d3 ? *d3 : -first,
                         fourth = _DirectionMode == 2 && d4 ? *d4 : -second;
  // This fills the last two with opposites, so third and fourth have to be written afterwards.
  SetDirections(first, second);
  _Directions[2] = third;
  _Directions[3] = fourth;
}

VEXMathVector VEXKyTranslatedPoint::GetWayAlongDirections() const {
  VEXMathVector way;
  for (int i = 0; i < 4; ++i)
    way += _Directions[i] * _DeltaValues[i];
  return way;
}
