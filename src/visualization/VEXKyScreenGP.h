#pragma once

#include "VEXDynamicGP.h"
#include "VEXKyScreenFrame.h"

/// A figure around a point of the model whose sizes are millimetres of the screen.
class VEXKyScreenGP : public VEXDynamicGP {
public:
  VEXKyScreenGP() = default;
  VEXKyScreenGP(const VEXKyScreenGP&) = delete;

  void ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport*) override {
    if (const auto* view = dynamic_cast<const VEX3DViewpoint*>(viewpoint))
      DrawFigure(render, VEXKyScreenFrame(render, *view, GetAnchor()));
  }

protected:
  virtual VEXMathPointf GetAnchor() const = 0; // where its millimetres are measured
  virtual void DrawFigure(VEXRender&, const VEXKyScreenFrame&) = 0;
};
