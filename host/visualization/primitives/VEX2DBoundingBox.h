#pragma once

#include "VEXMathPoint.h"

/// The flat counterpart of a bounding sphere: a radius in the model plus one on the screen, in millimetres.
class VEX2DBoundingSphere {
public:
  VEX2DBoundingSphere(const VEXMathPoint2Df& centre, float modelRadius, float screenRadius)
      : _centre(centre), _radius(modelRadius), _screenRadius(screenRadius) {}

  const VEXMathPoint2Df& GetCenter() const { return _centre; }
  float GetRadius() const { return _radius; }
  float GetScreenRadius() const { return _screenRadius; }
  void SetState(int state) { _state = state; } // 2: in a drawing it hides nothing
  int GetState() const { return _state; }

private:
  VEXMathPoint2Df _centre;
  float _radius, _screenRadius;
  int _state = 0;
};

/// Surely holds a flat rep. One never set holds everything.
class VEX2DBoundingBox : public VEX2DBoundingSphere {
public:
  VEX2DBoundingBox() : VEX2DBoundingSphere({}, 0, 0) {}
  VEX2DBoundingBox(const VEX2DBoundingSphere& around) : VEX2DBoundingSphere(around), _set(true) {}
  int IsSet() const { return _set; }

private:
  bool _set = false;
};
