/*
 * Draws a filled triangle whose size is worked out again at each draw, so that it follows the
 * zoom.
 */
#include "VEX2DArrowSymbolGP.h"

void VEX2DArrowSymbolGP::ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport*) {
  const VEXMathPointf tip(_point.x, _point.y, 0);
  const float length = _length * render.GetMMFromModelRatio(tip);
  // Length is in model units by now. With length 2 and width 0.4 the base is 0.8 mm wide.
  const float half = (_width > 1 ? _width * render.GetPixelFromModelRatio(tip) : _width * length) / 2;
  const VEXMathVectorf ahead(static_cast<float>(_direction.x), static_cast<float>(_direction.y), 0),
      aside(-ahead.y, ahead.x, 0);
  const VEXMathPointf corners[] = {tip, tip - ahead * length + aside * half, tip - ahead * length - aside * half};
  render.DrawTriangles(&corners[0].x, 3, {0, 1, 2});
}
