/*
 * Draws a full circle when it is visible, and during picking even when it is not.
 */
#include "VEXKy2DHiddenAreaGP.h"

#include "VEX2DArcCircleGP.h"
#include "VEXRender.h"

void VEXKy2DHiddenAreaGP::ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport*) {
  if (!_isVisible && !render.IsPicking())
    return;
  VEX2DArcCircleGP circle(_centre, _radius, 0, VEX2PI, 1, 0);
  render.DrawPrimitive(&circle);
}
