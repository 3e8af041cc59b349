#pragma once

#include "VEXGraphicAttributeSet.h"

struct VEXColour {
  unsigned char red = 0, green = 0, blue = 0, alpha = 255;
  friend constexpr bool operator==(const VEXColour&, const VEXColour&) = default;
};

/// The colours that attributes name by an index.
namespace VEXPalette {

constexpr unsigned Highlight = 251, Words = 253;

VEXColour GetColour(unsigned index);
VEXColour GetColour(const VEXGraphicAttributeSet&); // what is seen: highlighted or not, by index or by parts
unsigned GetRgba(const VEXGraphicAttributeSet&);    // the same as 0xRRGGBBAA

} // namespace VEXPalette
