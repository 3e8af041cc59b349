/*
 * Writes numbers, points and colours as SVG attributes take them, and works out the colours that
 * things are painted in. Mix blends two colours and carries both the paling of lowlighted items
 * and VEXLitColour, which VEXReadableColour steps through until the contrast with the ground
 * suffices. Nothing is kept between calls.
 */
#include "VEXSvgPaint.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

namespace {
// Share 0 gives from and 1 gives to; what lies beyond is clamped. Alpha stays that of from, so
// callers put the wanted alpha there.
VEXColour Mix(const VEXColour& from, const VEXColour& to, double share) {
  const auto mix = [share](unsigned char a, unsigned char b) {
    return static_cast<unsigned char>(std::lround(a + (b - a) * std::clamp(share, 0.0, 1.0)));
  };
  return {mix(from.red, to.red), mix(from.green, to.green), mix(from.blue, to.blue), from.alpha};
}

/// How bright people see it, from 0 to 1.
double GetLuminance(const VEXColour& colour) {
  // Undoes the sRGB curve, since only linear light may be weighted and added.
  const auto linear = [](unsigned char part) {
    const double share = part / 255.0;
    return share <= 0.04045 ? share / 12.92 : std::pow((share + 0.055) / 1.055, 2.4);
  };
  return 0.2126 * linear(colour.red) + 0.7152 * linear(colour.green) + 0.0722 * linear(colour.blue);
}

double GetContrast(const VEXColour& one, const VEXColour& other) {
  const auto [dark, bright] = std::minmax({GetLuminance(one), GetLuminance(other)});
  // The 0.05 keeps black from dividing by zero: white on black gives 1.05 / 0.05 = 21.
  return (bright + 0.05) / (dark + 0.05);
}
} // namespace

std::string VEXSvgNumber(double value) {
  char text[32];
  const auto [end, error] = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, 2);
  std::string number(text, error == std::errc() ? end : text);
  // 2.50 becomes 2.5, 3.00 becomes 3, and -0.001 goes from -0.00 to -0 and then 0. A number too
  // long for the buffer leaves an empty text, also written as 0.
  number.erase(number.find_last_not_of('0') + 1);
  if (number.ends_with('.'))
    number.pop_back();
  return number == "-0" || number.empty() ? "0" : number;
}

std::string VEXSvgAt(const VEXMathPoint& p) { return VEXSvgNumber(p.x) + " " + VEXSvgNumber(p.y); }

std::string VEXSvgHex(const VEXColour& colour) {
  char text[8];
  std::snprintf(text, sizeof text, "#%02x%02x%02x", colour.red, colour.green, colour.blue);
  return text;
}

VEXColour VEXColourOfRgba(unsigned rgba) {
  return {static_cast<unsigned char>(rgba >> 24), static_cast<unsigned char>(rgba >> 16),
          static_cast<unsigned char>(rgba >> 8), static_cast<unsigned char>(rgba)};
}

VEXColour VEXColourOf(const VEXDrawnItem& item) {
  const VEXColour colour = VEXPalette::GetColour(item.attributes);
  return item.attributes.IsLowlight() ? Mix(colour, {226, 231, 238}, 0.6) : colour;
}

VEXColour VEXLitColour(const VEXColour& colour, double light) {
  // Light 0.5 is halfway from black to the colour, 1.3 is 0.3 of the way from the colour to white.
  return light < 1 ? Mix({0, 0, 0, colour.alpha}, colour, light) : Mix(colour, {255, 255, 255}, light - 1);
}

VEXColour VEXReadableColour(const VEXColour& text, const VEXColour& ground) {
  constexpr double least = 4.5, step = 0.02;
  // If even black has too little contrast, the ground is dark and darkening would not help. Past
  // this test the loop below must find an end, as black suffices.
  if (GetContrast({0, 0, 0}, ground) < least)
    return text;
  double light = 1;
  while (light > 0 && GetContrast(VEXLitColour(text, light), ground) < least)
    light -= step;
  return VEXLitColour(text, light);
}
