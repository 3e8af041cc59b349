/*
 * Calculates with ranges: a result bounds what the operation gives for numbers chosen from its
 * operands. Operands count as independent, so [0, 1] minus itself is [-1, 1]. The constructor does
 * not sort its ends, so low must not exceed high.
 */
#pragma once

#include <algorithm>

/// All numbers from low to high.
class VEXMathInterval {
public:
  VEXMathInterval(double low, double high) : _low(low), _high(high) {}
  double GetLow() const { return _low; }
  double GetHigh() const { return _high; }
  double GetWidth() const { return _high - _low; }

  friend VEXMathInterval operator+(const VEXMathInterval& a, const VEXMathInterval& b) {
    return {a._low + b._low, a._high + b._high};
  }
  friend VEXMathInterval operator-(const VEXMathInterval& a, const VEXMathInterval& b) {
    // Least minus greatest and the reverse: [1, 2] - [0, 5] is [-4, 2].
    return {a._low - b._high, a._high - b._low};
  }
  friend VEXMathInterval operator*(const VEXMathInterval& a, const VEXMathInterval& b) {
    // Signs decide which ends matter: [-1, 2] * [-3, 1] gives 3, -1, -6 and 2, hence [-6, 3].
    const double products[4] = {a._low * b._low, a._low * b._high, a._high * b._low, a._high * b._high};
    return {*std::min_element(products, products + 4), *std::max_element(products, products + 4)};
  }
  friend VEXMathInterval operator+(const VEXMathInterval& a, double b) { return {a._low + b, a._high + b}; }
  friend VEXMathInterval operator-(const VEXMathInterval& a, double b) { return {a._low - b, a._high - b}; }
  friend VEXMathInterval operator*(const VEXMathInterval& a, double b) { return a * VEXMathInterval(b, b); }
  friend VEXMathInterval operator*(double a, const VEXMathInterval& b) { return b * a; }

  VEXMathInterval Square() const { // tight: [-1, 2] gives [0, 4]
    const double a = _low * _low, b = _high * _high;
    // A product with itself would give [-2, 4] for [-1, 2].
    return {_low <= 0 && _high >= 0 ? 0 : std::min(a, b), std::max(a, b)};
  }

private:
  double _low, _high;
};
