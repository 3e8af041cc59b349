#pragma once

#include "VEXGraphicPrimitive.h"
#include "VEXRender.h"

/// A primitive that works out its figure at every draw and every pick, so it can keep its size on the screen.
class VEXDynamicGP : public VEXClass<VEXDynamicGP, VEXGraphicPrimitive> {
public:
  virtual void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) = 0;

protected:
  void DrawOn(VEXRender& render) override { ImmediateDraw(render, render.GetViewpoint(), render.GetViewport()); }
};
