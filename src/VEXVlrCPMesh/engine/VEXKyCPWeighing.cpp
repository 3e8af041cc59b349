/*
 * Turns a ratio of squared distances into a weight. Make and MakeAdjusted choose a kind of curve
 * and its exponent from the law, and Bend applies them to the root of the ratio, which is the
 * ratio of the distances themselves. Plain alone takes the ratio as it is.
 */
#include "VEXKyCPWeighing.h"

#include <cmath>

namespace {

double Bias(double exponent, double w) {
  return std::abs(w - 0.5) < 1e-6 ? 0.5 : w > 0 && w < 1 ? std::pow(w, exponent) : w;
}

/// Pulls both halves of the way towards the middle or the ends; the quarters stay.
double BendHalves(double exponent, double s) {
  if (s > 0 && s < 0.5)
    return 0.5 * Bias(exponent, 2 * s);
  // The upper half mirrors the lower one: with exponent 2, 0.4 becomes 0.5 * 0.64 = 0.32, and 0.6
  // becomes 0.68.
  if (s > 0.5 && s < 1)
    return 1 - 0.5 * Bias(exponent, 2 - 2 * s);
  return s;
}

/// A quarter of a wave to each side of the middle.
double Swing(double exponent, double s) {
  const double turn = s * VEXPI - VEXPIBY2;
  const double swing = std::pow(std::max(std::sin(std::abs(turn)), 0.), exponent);
  return turn < 0 ? 0.5 - 0.5 * swing : 0.5 + 0.5 * swing;
}

} // namespace

VEXKyCPShape VEXKyCPShape::Make(int law, double tension, bool isFixed) {
  const auto gain = [](double p) { return VEXKyCPShape(Gain, std::log(1 - p) / std::log(0.5)); };
  if (law < VEXKyCPLinearLaw || law > VEXKyCPBellLaw)
    return Root;
  if (law == VEXKyCPBellLaw)
    return gain(isFixed ? 0.7 : tension);
  if (isFixed)
    return law == VEXKyCPConcaveLaw  ? VEXKyCPShape(Power, 2.3333333333333335)
           : law == VEXKyCPConvexLaw ? VEXKyCPShape(Complement, 2.333333333333333)
                                     : Root;
  // The tension alone chooses here, not the law: 0.25 gives Power with 3, and 0.75 gives
  // Complement with 3. The fixed exponents above are those of 0.3 and 0.7.
  return tension < 0.5   ? VEXKyCPShape(Power, 1 / tension - 1)
         : tension > 0.5 ? VEXKyCPShape(Complement, 1 / (1 - tension) - 1)
                         : Root;
}

VEXKyCPShape VEXKyCPShape::MakeAdjusted(int law, double exponent) {
  switch (law) {
  case VEXKyCPLinearLaw:
    return Root;
  case VEXKyCPConcaveLaw:
    // Plain is the square of the distance ratio, so a missing exponent acts like 2, as it does
    // with 0.5 for the convex law.
    return exponent ? VEXKyCPShape(Power, exponent) : Plain;
  case VEXKyCPConvexLaw:
    return {Power, exponent ? 1 / exponent : 0.5};
  case VEXKyCPBellLaw:
    return {Wave, exponent ? 1 / exponent : 1};
  default:
    return Plain;
  }
}

double VEXKyCPShape::Bend(double ratio) const {
  if (_kind == Plain)
    return ratio;
  const double s = std::sqrt(ratio);
  switch (_kind) {
  case Power:
    return std::pow(s, _exponent);
  case Complement:
    return 1 - std::pow(std::abs(1 - s), _exponent);
  case Gain:
    return BendHalves(_exponent, s);
  case Wave:
    return Swing(_exponent, s);
  default:
    return s;
  }
}
