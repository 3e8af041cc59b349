#pragma once

#include "VEXRender.h"

/// Lines, texts and arrow heads are not lit: the light is off as long as this lives.
class VEXKyLightOff {
public:
  explicit VEXKyLightOff(VEXRender& render) : _render(render), _before(render.GetLightMode()) {
    render.SetLightMode(0);
  }
  VEXKyLightOff(const VEXKyLightOff&) = delete;
  VEXKyLightOff& operator=(const VEXKyLightOff&) = delete;
  ~VEXKyLightOff() { _render.SetLightMode(_before); }

private:
  VEXRender& _render;
  const int _before;
};
