/*
 * Writes a number by cutting its mantissa to a few digits and adding an exponent where the
 * magnitude calls for one.
 */
#include "VEXKyUnicodeString.h"

#include <cmath>

namespace {

/// Cuts the decimals off. What misses the next number only by the error of its computing has reached it.
double Cut(double value) {
  constexpr double error = 1e-12;
  return std::trunc(value * (1 + error));
}

} // namespace

void VEXKyUnicodeString::CreateNumericalText(double value, VEXUnicodeString& text) {
  const double size = std::abs(value);
  // Smaller sizes would need powers of ten beyond the range of a double further down; these, zero
  // and non-finite values skip the scaling.
  if (size < 1e-300 || !std::isfinite(value)) {
    text.BuildFromNum(size == 0 ? 0.0 : value);
    return;
  }
  const int magnitude = static_cast<int>(std::log(size) / std::log(10.0));
  double mantissa = 0;
  int exponent = 0;
  if (size >= 1) {
    if (magnitude > 3)
      exponent = magnitude / 3 * 3;
    mantissa = Cut(value / std::pow(10, magnitude - 4)) / std::pow(10, exponent - magnitude + 4);
  } else {
    // For 0.0000123456 places is 4, digits 5 and exponent -6: the value times 1e9 is cut to 12345
    // and divided by 1e3, giving 12.345e-6.
    const int places = -magnitude, digits = places > 3 ? 5 : 3;
    if (places > 3)
      exponent = -3 * (places / 3 + 1);
    mantissa = Cut(value * std::pow(10, places + digits)) / std::pow(10, places + exponent + digits);
  }
  text.BuildFromNum(mantissa);
  if (exponent != 0)
    text += VEXUnicodeString("e") + VEXUnicodeString(VEXString(exponent));
}
