#pragma once

#include "VEXMathPoint.h"

/// Surely holds a rep: a radius in the model plus one on the screen, in millimetres. One never set holds everything.
class VEX3DBoundingSphere {
public:
  VEX3DBoundingSphere() = default;
  VEX3DBoundingSphere(const VEXMathPointf& centre, float modelRadius, float screenRadius = 0)
      : _centre(centre), _radius(modelRadius), _screenRadius(screenRadius), _set(true) {}

  int IsSet() const { return _set; }
  const VEXMathPointf& GetCenter() const { return _centre; }
  float GetRadius() const { return _radius; }
  float GetScreenRadius() const { return _screenRadius; }
  void Unite(const VEX3DBoundingSphere&);

  /// 2: sized on the screen, left out of reframing, drawn over the scene.
  void SetState(int state) { _state = state; }
  int GetState() const { return _state; }

private:
  VEXMathPointf _centre;
  float _radius = 0, _screenRadius = 0;
  int _state = 0;
  bool _set = false;
};
