#pragma once

#include "VEXKyParticularTeeth.h"
#include "VEXMathPoint.h"

/// How long the teeth of a comb are drawn: so long a value of 1 or, with logarithms, one of 9.
struct VEXKyToothScale {
  double length = 1; // below 0 they stand on the other side
  bool isLogarithmic = false;

  /// With it, a reference value takes a quarter of the window's smaller side, which is given as a length of the model.
  static double Fit(double reference, bool isLogarithmic, double window) {
    const double value = std::abs(reference);
    return window / 4 / (isLogarithmic ? std::log10(1 + value) : value);
  }
  /// What is drawn of a tooth; nothing of an infinite one.
  VEXMathVector GetDrawn(const VEXMathVector& way) const {
    const double value = way.Norm();
    if (value == 0 || VEXKyCombValues::IsInfinite(value))
      return {};
    return way * (isLogarithmic ? length * std::log10(1 + value) / value : length);
  }
};
