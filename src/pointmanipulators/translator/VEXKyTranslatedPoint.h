#pragma once

#include "VEXMathAxis.h"
#include "VEXMathVector.h"

/// Where a translated point is and how it can move from there.
struct VEXKyTranslatedPoint {
  VEXMathAxis _Axis, _InitialAxis; // their origins are the position and the reference
  VEXMathDirection _Directions[4];
  VEXMathDirection2D _Directions2D[2];    // on a surface
  int _DirectionMode = 0;                 // 0 one line, 1 a plane, 2 four directions of their own
  VEXMathVector _SightDirection{1, 0, 0}; // in the part, as the last drag began

  VEXMathVector _Delta;        // the last way
  double _DeltaValues[4] = {}; // its parts along the directions, on geometry in parameters

  void SetDirections(const VEXMathDirection& first, const VEXMathDirection& second); // both ways
  void SetDirectionsOfLine(const VEXMathDirection&);
  /// None, one, two or four of them, as an owner gives them.
  void DeriveDirections(const VEXMathDirection* d1, const VEXMathDirection* d2, const VEXMathDirection* d3,
                        const VEXMathDirection* d4);
  VEXMathVector GetWayAlongDirections() const;
};
