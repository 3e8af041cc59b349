#include "VEXPalette.h"

VEXColour VEXPalette::GetColour(unsigned index) {
  switch (index) {
  case 210:
    return {112, 146, 190}; // steel blue
  case 240:
    return {214, 39, 40}; // red
  case 241:
    return {46, 160, 67}; // green
  case 244:
    return {255, 191, 0}; // amber
  case 245:
    return {140, 86, 45}; // brown
  case 246:
    return {0, 139, 139}; // teal
  case 247:
    return {190, 20, 70}; // crimson
  case 248:
    return {63, 61, 170}; // indigo
  case 250:
    return {128, 128, 32}; // olive
  case Highlight:
    return {255, 127, 14}; // orange
  case 252:
    return {145, 150, 156}; // grey
  case 253:
    return {28, 32, 38}; // near black
  case 254:
    return {148, 87, 190}; // violet
  default: {
    const auto grey = static_cast<unsigned char>(index);
    return {grey, grey, grey};
  }
  }
}

VEXColour VEXPalette::GetColour(const VEXGraphicAttributeSet& attributes) {
  if (attributes.IsHighlight())
    return GetColour(Highlight);
  if (attributes.GetColor() != 255)
    return GetColour(attributes.GetColor());
  unsigned r, g, b, a;
  attributes.GetColorRGBA(r, g, b, a);
  return {static_cast<unsigned char>(r), static_cast<unsigned char>(g), static_cast<unsigned char>(b),
          static_cast<unsigned char>(a)};
}

unsigned VEXPalette::GetRgba(const VEXGraphicAttributeSet& attributes) {
  const VEXColour colour = GetColour(attributes);
  return unsigned(colour.red) << 24 | unsigned(colour.green) << 16 | unsigned(colour.blue) << 8 | colour.alpha;
}
