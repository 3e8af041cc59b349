/*
 * Finds the colour in which attributes are seen, from an index, from their own parts or from the
 * highlight, and packs it into one number.
 */
#include "VEXPalette.h"

VEXColour VEXPalette::GetColour(unsigned index) {
  switch (index) {
  case SteelBlue:
    return {112, 146, 190};
  case Red:
    return {214, 39, 40};
  case Green:
    return {46, 160, 67};
  case Amber:
    return {255, 191, 0};
  case Brown:
    return {140, 86, 45};
  case Teal:
    return {0, 139, 139};
  case Crimson:
    return {190, 20, 70};
  case Indigo:
    return {63, 61, 170};
  case Olive:
    return {128, 128, 32};
  case Highlight:
    return {255, 127, 14}; // orange
  case Grey:
    return {145, 150, 156};
  case Words:
    return {28, 32, 38}; // near black
  case Violet:
    return {148, 87, 190};
  default: {
    // Other indices are levels of grey, 100 giving 100, 100, 100; LightGrey, 242, comes here as
    // well.
    const auto grey = static_cast<unsigned char>(index);
    return {grey, grey, grey};
  }
  }
}

VEXColour VEXPalette::GetColour(const VEXGraphicAttributeSet& attributes) {
  // The highlight goes before index and parts, and replaces their alpha too.
  if (attributes.IsHighlight())
    return GetColour(Highlight);
  if (attributes.GetColor() != ByParts)
    return GetColour(attributes.GetColor());
  unsigned r, g, b, a;
  attributes.GetColorRGBA(r, g, b, a);
  return {static_cast<unsigned char>(r), static_cast<unsigned char>(g), static_cast<unsigned char>(b),
          static_cast<unsigned char>(a)};
}

unsigned VEXPalette::GetRgba(const VEXGraphicAttributeSet& attributes) {
  const VEXColour colour = GetColour(attributes);
  // Widened before the shift, because a red part above 127 would reach the sign bit of an int:
  // 214, 39, 40 and 255 give 0xD62728FF.
  return unsigned(colour.red) << 24 | unsigned(colour.green) << 16 | unsigned(colour.blue) << 8 | colour.alpha;
}
