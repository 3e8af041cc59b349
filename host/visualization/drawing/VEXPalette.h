#pragma once

#include "VEXGraphicAttributeSet.h"

struct VEXColour {
  unsigned char red = 0, green = 0, blue = 0, alpha = 255;
  friend constexpr bool operator==(const VEXColour&, const VEXColour&) = default;
};

/// The colours that attributes name by an index.
namespace VEXPalette {

constexpr unsigned SteelBlue = 210, Red = 240, Green = 241, LightGrey = 242, Amber = 244, Brown = 245, Teal = 246,
                   Crimson = 247, Indigo = 248, Olive = 250, Highlight = 251, Grey = 252, Words = 253, Violet = 254;
constexpr unsigned ByParts = 255; // as attributes give it by red, green and blue

VEXColour GetColour(unsigned index);
VEXColour GetColour(const VEXGraphicAttributeSet&); // what is seen: highlighted or not, by index or by parts
unsigned GetRgba(const VEXGraphicAttributeSet&);    // the same as 0xRRGGBBAA

} // namespace VEXPalette
