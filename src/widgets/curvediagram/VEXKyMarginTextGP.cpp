/*
 * Draws the text with the margin's anchor if it fits between its point and the view's border, else
 * with the second one. Without a flat viewpoint nothing is drawn.
 */
#include "VEXKyMarginTextGP.h"

#include "VEX2DViewpoint.h"
#include "VEXTextWidth.h"

void VEXKyMarginTextGP::ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport*) {
  const auto* view = dynamic_cast<const VEX2DViewpoint*>(viewpoint);
  if (!view)
    return;
  const bool isOnRight = _inMargin % 3 == 0;
  const float width = render.GetGraphicWidth();
  float border, y;
  view->ComputeModelFromPixel(isOnRight ? width : 0, 0, width, render.GetGraphicHeight(), 1, 1, border, y);
  // The distance is in model units; the zoom brings it to the scale of the text's width.
  const float room = std::abs(border - _point.x) * view->GetZoom();
  render.Draw2DText(&_point.x, _text, VEXGetTextWidth(_text) <= room ? _inMargin : _withoutRoom);
}
