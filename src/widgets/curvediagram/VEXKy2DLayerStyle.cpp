/*
 * Converts a layer's colour between three components and one RGBA number, and copies the
 * components into the graphic attributes.
 */
#include "VEXKy2DLayerStyle.h"
#include "VEXPalette.h"

unsigned VEXKy2DLayerStyle::GetColor() const {
  return static_cast<unsigned>(_red) << 24 | static_cast<unsigned>(_green) << 16 | static_cast<unsigned>(_blue) << 8 |
         255;
}

// 0xFF800040 gives red 255, green 128 and blue 0; the lowest byte, the opacity, is dropped.
void VEXKy2DLayerStyle::SetColor(unsigned rgba) {
  _red = static_cast<int>(rgba >> 24);
  _green = static_cast<int>(rgba >> 16 & 255);
  _blue = static_cast<int>(rgba >> 8 & 255);
  UpdateAttribute();
}

void VEXKy2DLayerStyle::UpdateAttribute() {
  _attributes.SetColor(VEXPalette::ByParts);
  _attributes.SetColorRGBA(static_cast<unsigned>(_red), static_cast<unsigned>(_green), static_cast<unsigned>(_blue));
}
