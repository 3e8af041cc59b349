/*
 * Fills the rectangle as a fan of its first four corners, but draws the outline through all five
 * to close it.
 */
#include "VEXKyRectangle.h"

#include "VEX3DFaceGP.h"
#include "VEXRender.h"

void VEXKyRectangle::Fill(VEXRender& render) const {
  const int fan[] = {0, 3, 6, 9}, size = 4;
  VEX3DPlanarFaceGP face(&_corners[0].x, 12, &_normal.x, 3, nullptr, 0, nullptr, 0, nullptr, fan, 1, &size);
  render.DrawPrimitive(&face);
}

void VEXKyRectangle::DrawOutline(VEXRender& render) const { render.DrawPolyline(&_corners[0].x, std::size(_corners)); }
