/*
 * Writes the value of a tooth as the text of its label, and turns arrays of values into
 * logarithms. WriteLabel adds the texts around the result of WriteValue, which picks the way of
 * writing by the comb's state. Lengths and curvatures are inverses of each other, so
 * WriteCurvature takes a radius and inverts it itself.
 */
#include "VEXKy3DCombGP.h"
#include "VEXKyUnicodeString.h"
#include "VEXKyUnitServices.h"

namespace {

constexpr const char* infinite = "Infinite";

double Invert(double value) {
  // 0 and infinite change places here, so nothing is divided by 0.
  if (value == 0)
    return VEXMathInfinite;
  return VEXKyCombValues::IsInfinite(value) ? 0 : 1 / value;
}

/// The sign says on which side of 1 a value lies: below it a positive one becomes negative.
double ToLogarithm(double value) {
  const double logarithm = std::log10(std::abs(value) + 1);
  // 9 gives 1 and 0.5 gives about -0.18, while -0.5 gives 0.18 and -9 gives -1.
  return value >= 1 || (value > -1 && value < 0) ? logarithm : value == 0 ? 0 : -logarithm;
}

} // namespace

void VEXKy3DCombGP::TransFormToLog(float* values, int count) {
  for (int i = 0; i < count; ++i)
    values[i] = static_cast<float>(ToLogarithm(values[i]));
}

VEXUnicodeString VEXKy3DCombGP::WriteLabel(const VEXUnicodeString& before, double value) const {
  VEXUnicodeString text = WriteValue(value);
  // An infinite value stands without the text before it, but the additional text still follows.
  if (!(text == infinite))
    text = before + text;
  return Has(VEXKyCombAdditionalText) ? text + _additionalText : text;
}

VEXUnicodeString VEXKy3DCombGP::WriteValue(double value) const {
  const bool isInverted = Has(VEXKyCombInverseValues);
  if (Has(VEXKyCombLengths))
    return isInverted ? WriteCurvature(value) : WriteLength(value);
  // WriteCurvature expects a radius, so a curvature is inverted here and inverted back there.
  if (Has(VEXKyCombCurvatures))
    return isInverted ? WriteLength(Invert(value)) : WriteCurvature(Invert(value));
  const double written = isInverted ? Invert(value) : value;
  if (VEXKyCombValues::IsInfinite(written))
    return infinite;
  VEXUnicodeString text;
  if (Has(VEXKyCombAngles))
    GetAngleInCurrentUnit(written, text, VEXKyWithUnitSuffix);
  else
    VEXKyUnicodeString::CreateNumericalText(written, text);
  return Has(VEXKyCombPercent) && !Has(VEXKyCombAngles) ? text + "%" : text;
}

VEXUnicodeString VEXKy3DCombGP::WriteLength(double length) const {
  if (VEXKyCombValues::IsInfinite(length))
    return infinite;
  VEXUnicodeString text;
  GetLengthInCurrentUnit(_isLogarithmic ? ToLogarithm(length) : length, text, VEXKyWithUnitSuffix);
  return text;
}

VEXUnicodeString VEXKy3DCombGP::WriteCurvature(double radius) const {
  double curvature = Invert(radius);
  if (VEXKyCombValues::IsInfinite(curvature))
    return infinite;
  VEXUnicodeString text, unit;
  double shown = curvature;
  const bool hasOwnUnit = Has(VEXKyCombCurvatureUnit);
  if (hasOwnUnit) {
    GetCurvatureInCurrentUnit(curvature, shown);
    GetCurrentCurvatureUnit(unit);
  } else { // one over the unit of lengths: a length is written that shows the same number
    // With metres as the unit, a radius of 2000 mm becomes 2 and shows 0.5. As a length that is
    // 500 mm, which WriteLength writes as 0.5 m before "-1" is added.
    GetLengthInCurrentUnit(radius, radius);
    shown = Invert(radius);
    GetLengthInMM(shown, curvature);
    GetCurrentLengthUnit(unit);
    unit += "-1";
  }
  if (constexpr double small = 0.01; shown != 0 && std::abs(shown) < small && !_isLogarithmic) {
    text.BuildFromNum(shown, "%.3g"); // with the decimals of lengths a large shape would seem straight
    return text + unit;
  }
  if (!hasOwnUnit)
    return WriteLength(curvature) + "-1";
  GetCurvatureInCurrentUnit(_isLogarithmic ? ToLogarithm(curvature) : curvature, text, VEXKyWithUnitSuffix);
  return text;
}
