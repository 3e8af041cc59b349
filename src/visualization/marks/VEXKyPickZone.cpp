/*
 * Outside a pick it returns before anything is drawn, which keeps the zone unseen.
 */
#include "VEXKyPickZone.h"

#include "VEX3DFaceGP.h"
#include "VEXRender.h"

void VEXKyDrawPickZone(VEXRender& render, std::span<const VEXMathPointf> corners, const VEXMathVectorf& normal) {
  if (!render.IsPicking())
    return;
  // Offsets into the coordinates, three per point; corners after the tenth are ignored.
  static constexpr int fan[] = {0, 3, 6, 9, 12, 15, 18, 21, 24, 27};
  const int size = static_cast<int>(std::min(corners.size(), std::size(fan)));
  VEX3DPlanarFaceGP zone(&corners[0].x, 3 * size, &normal.x, 3, nullptr, 0, nullptr, 0, nullptr, fan, 1, &size);
  render.DrawPrimitive(&zone);
}
