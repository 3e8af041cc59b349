#pragma once

#include "VEXMathPoint.h"

/// The flat counterpart of a bounding sphere: a radius in the model plus one on the screen, in millimetres.
struct VEX2DBoundingSphere {
  VEX2DBoundingSphere(const VEXMathPoint2Df& centre, float modelRadius, float screenRadius)
      : centre(centre), radius(modelRadius), screenRadius(screenRadius) {}

  VEXMathPoint2Df centre;
  float radius, screenRadius;
};

/// Surely holds a flat rep. One never set holds everything.
class VEX2DBoundingBox {
public:
  VEX2DBoundingBox() = default;
  VEX2DBoundingBox(const VEX2DBoundingSphere& around)
      : _centre(around.centre), _radius(around.radius), _screenRadius(around.screenRadius), _set(true) {}

  int IsSet() const { return _set; }
  const VEXMathPoint2Df& GetCenter() const { return _centre; }
  float GetRadius() const { return _radius; }
  float GetScreenRadius() const { return _screenRadius; }

private:
  VEXMathPoint2Df _centre;
  float _radius = 0, _screenRadius = 0;
  bool _set = false;
};
