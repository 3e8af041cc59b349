#pragma once

#include <string>

#include "VEXDrawnItem.h"
#include "VEXPalette.h"

// What the parts of an SVG picture are painted with, and how it is written.

std::string VEXSvgNumber(double); // at most two decimals
std::string VEXSvgAt(const VEXMathPoint&);
std::string VEXSvgHex(const VEXColour&);

VEXColour VEXColourOfRgba(unsigned rgba);
VEXColour VEXColourOf(const VEXDrawnItem&);
VEXColour VEXLitColour(const VEXColour&, double light); // 1: as it is; 0: black; 2: white
/// Of a text: as it is, or on a light ground so much darker that it can be read.
VEXColour VEXReadableColour(const VEXColour& text, const VEXColour& ground);
