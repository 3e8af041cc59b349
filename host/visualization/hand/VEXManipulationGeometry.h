#pragma once

#include "VEXMathTransformation.h"
#include "VEXMouseMovement.h"

/// How a hand moves a handle or a manipulator in space.
class VEXManipulationGeometry {
public:
  enum ManipulationStyle {
    NoManipulation = 0,
    AlongDirection = 1,
    InPlane = 2, // parallel to it
    AboutLine = 4,
    AboutPoint = 5
  };

  // In the scene, read anew at each event.
  void SetTranslationDirection(const VEXMathDirection& direction) { _direction = direction; }
  const VEXMathDirection& GetTranslationDirection() const { return _direction; }
  void SetTranslationPlane(const VEXMathPlane& plane) { _plane = plane; }
  const VEXMathPlane& GetTranslationPlane() const { return _plane; }
  void SetRotationLine(const VEXMathLine& line) { _line = line; }
  const VEXMathLine& GetRotationLine() const { return _line; }
  void SetRotationPoint(const VEXMathPoint& point) { _point = point; }
  const VEXMathPoint& GetRotationPoint() const { return _point; }

protected:
  VEXMathTransformation GetMotion(ManipulationStyle, const VEXMouseMovement&) const;

private:
  VEXMathDirection _direction;
  VEXMathPlane _plane;
  VEXMathLine _line;
  VEXMathPoint _point;
};
