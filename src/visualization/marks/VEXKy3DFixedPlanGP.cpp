/*
 * Draws a rectangle's outline and, if wanted, its filling. Sizes in millimetres become lengths of
 * the model at each draw, so they follow the zoom.
 */
#include "VEXKy3DFixedPlanGP.h"

#include "VEXKyRectangle.h"
#include "VEXKyScreenFrame.h"

void VEXKy3DFixedPlanGP::ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport*) {
  VEXMathVectorf u = _first, v = _second;
  if (_isOnScreen) {
    const float millimetre = render.GetMMFromModelRatio(_origin);
    u *= millimetre;
    v *= millimetre;
    // Without a 3D viewpoint the sides are scaled but not squeezed.
    if (const auto* view = dynamic_cast<const VEX3DViewpoint*>(viewpoint)) {
      const VEXKyScreenFrame frame(render, *view, _origin);
      u = frame.Squeeze(u);
      v = frame.Squeeze(v);
    }
  }
  const VEXKyRectangle rectangle(_origin, u, v);
  rectangle.DrawOutline(render);
  if (_isFilled)
    rectangle.Fill(render);
}
