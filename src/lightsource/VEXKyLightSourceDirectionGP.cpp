/*
 * Draws the light's arrow along the first axis, with an optional marker at its outer end and a
 * cross at the centre.
 */
#include "VEXKyLightSourceDirectionGP.h"

#include "VEXKyOriginHandleArea.h"

void VEXKyLightSourceDirectionGP::ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport* viewport) {
  const double r = ComputeRadius(render, viewport), s = 0.05 * r;
  if ((render.IsPicking() || _hasMarker) && render.TakeAttributes(_arrow))
    render.DrawMarkers(VEXKyFloatsOf({{r, 0, 0}}).data(), 1, VEXKyOriginHandleArea::Marker);
  DrawChain(render, _arrow, {{r, 0, 0}, {0.8 * r, 0, 0}});
  // With r = 100, s is 5: the tip lies at 80 and the barbs end at 85, 1 to either side.
  DrawChain(render, _arrow, {{0.8 * r + s, 0.2 * s, 0}, {0.8 * r, 0, 0}, {0.8 * r + s, -0.2 * s, 0}});
  if (render.IsPicking() || !_hasCross)
    return;
  DrawChain(render, _cross, {{s, -s, 0}, {-s, s, 0}});
  DrawChain(render, _cross, {{s, s, 0}, {-s, -s, 0}});
}
