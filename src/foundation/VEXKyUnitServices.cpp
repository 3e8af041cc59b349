/*
 * Converts lengths, angles and curvatures between the model's units and the user's, as numbers or
 * as text. Length, Angle and Curvature each pair a magnitude with its factor to the base unit, and
 * the helpers below them do the work for whichever pair they get, so most public functions are one
 * call that joins the two. No state is kept between calls: the magnitude is looked up each time.
 */
#include "VEXKyUnitServices.h"

#include <cmath>
#include <cstdlib>

#include "VEXMathConstant.h"
#include "VEXParmDictionary.h"
#include "VEXPqxNumbersDisplay.h"

namespace {

/// A value of the model and what it is for the user's units, whose base units are metre, radian and 1/metre.
struct Quantity {
  VEXIPqxMagnitude_var magnitude;
  // Multiplying by it leads from the model to the base unit, dividing leads back. 180 degrees
  // times pi / 180 is pi radians.
  double base; // how much of the base unit the model's unit is

  VEXIPqxUnit_var GetUnit() const { return magnitude ? magnitude->GetCurrentUnit() : nullptr; }
};
Quantity Length() { return {VEXParmDictionary::LengthType(), 0.001}; }
Quantity Angle() { return {VEXParmDictionary::AngleType(), VEXPI / 180}; }
// A curvature is an inverse length, so its factor is inverted too: 0.02 per millimetre, a radius
// of 50 mm, is 20 per metre.
Quantity Curvature() { return {VEXParmDictionary::FindMagnitude("CURVATURE"), 1000}; }

HRESULT ToCurrentUnit(const Quantity& quantity, double value, double& result) {
  const VEXIPqxUnit_var unit = quantity.GetUnit();
  if (!unit)
    return E_FAIL;
  result = unit->FromBase(value * quantity.base);
  return S_OK;
}

HRESULT FromCurrentUnit(const Quantity& quantity, double value, double& result) {
  const VEXIPqxUnit_var unit = quantity.GetUnit();
  if (!unit)
    return E_FAIL;
  result = unit->ToBase(value) / quantity.base;
  return S_OK;
}

HRESULT Write(const Quantity& quantity, double value, VEXUnicodeString& text, VEXKyUnitSuffixDisplay suffix) {
  const VEXIPqxParmFactory_var factory = VEXParmDictionary::GetVolatileFactory();
  if (!factory) {
    // The value is both input and result. If there is no unit either, it keeps the model's number
    // and that is what gets written.
    ToCurrentUnit(quantity, value, value);
    text.BuildFromNum(value);
    return E_FAIL;
  }
  // The parameter takes the value in the base unit and does the conversion and the formatting
  // itself.
  const VEXIPqxParm_var parameter = factory->CreateParm("", quantity.magnitude, value * quantity.base);
  if (!parameter)
    return E_FAIL;
  text = suffix == VEXKyWithoutUnitSuffix ? parameter->GetTextWithoutUnit() : parameter->GetText();
  return S_OK;
}

HRESULT WriteUnit(const Quantity& quantity, VEXUnicodeString& symbol) {
  const VEXIPqxUnit_var unit = quantity.GetUnit();
  if (!unit)
    return E_FAIL;
  symbol = unit->GetSymbol();
  return S_OK;
}

} // namespace

HRESULT GetLengthInCurrentUnit(double mm, double& length) { return ToCurrentUnit(Length(), mm, length); }
HRESULT GetLengthInMM(double length, double& mm) { return FromCurrentUnit(Length(), length, mm); }
HRESULT GetAngleInCurrentUnit(double degrees, double& angle) { return ToCurrentUnit(Angle(), degrees, angle); }
HRESULT GetAngleInDegrees(double angle, double& degrees) { return FromCurrentUnit(Angle(), angle, degrees); }
HRESULT GetCurvatureInCurrentUnit(double perMM, double& curvature) {
  return ToCurrentUnit(Curvature(), perMM, curvature);
}
HRESULT GetCurvatureIn_MM(double curvature, double& perMM) { return FromCurrentUnit(Curvature(), curvature, perMM); }

HRESULT GetLengthsInCurrentUnit(int count, const double* mm, double* lengths, const double* marker) {
  const Quantity length = Length();
  const VEXIPqxUnit_var unit = length.GetUnit();
  if (!unit)
    return E_FAIL;
  // The unit is fetched once for the whole array. The marker is compared exactly and before
  // conversion, so it has to be given in millimetres.
  for (int i = 0; i < count; ++i)
    lengths[i] = marker && mm[i] == *marker ? mm[i] : unit->FromBase(mm[i] * length.base);
  return S_OK;
}

HRESULT GetLengthInCurrentUnit(double mm, VEXUnicodeString& text, VEXKyUnitSuffixDisplay suffix) {
  return Write(Length(), mm, text, suffix);
}
HRESULT GetAngleInCurrentUnit(double degrees, VEXUnicodeString& text, VEXKyUnitSuffixDisplay suffix) {
  return Write(Angle(), degrees, text, suffix);
}
HRESULT GetCurvatureInCurrentUnit(double perMM, VEXUnicodeString& text, VEXKyUnitSuffixDisplay suffix) {
  return Write(Curvature(), perMM, text, suffix);
}

HRESULT GetCurrentLengthUnit(VEXUnicodeString& symbol) { return WriteUnit(Length(), symbol); }
HRESULT GetCurrentAngleUnit(VEXUnicodeString& symbol) { return WriteUnit(Angle(), symbol); }
HRESULT GetCurrentCurvatureUnit(VEXUnicodeString& symbol) { return WriteUnit(Curvature(), symbol); }

HRESULT GetNumberInCurrentNumericalNotation(double value, VEXUnicodeString& text) {
  text = VEXPqxNumbersDisplay::DoubleToUString(
      value, VEXPqxNumbersDisplay::GetRWDecimalsNbProperty(VEXParmDictionary::LengthType()),
      VEXPqxNumbersDisplay::GetShowTrailingZerosProperty());
  return S_OK;
}

// Works on the absolute value and puts the sign back at the end. For -2.37 and 1 decimal: 2.37 +
// 0.05 is 2.42, times 10 is 24.2, the floor is 24, and the result is -2.4.
void GetValueRoundedToDecimal(double& value, int decimals) {
  // A negative count of decimals works like the positive one. The cast comes before the absolute
  // value because the lowest int has no positive counterpart.
  const double places = std::abs(static_cast<double>(decimals)), scale = std::pow(10, places);
  const double scaled = (std::abs(value) + 5 / std::pow(10, places + 1)) * scale;
  // The test is negated because comparisons with NaN are false. It also catches an infinite scale
  // from a huge count of decimals.
  if (!(scaled < 9223372036854775808.0)) // 2^63; nor for what is no number
    return;
  const double rounded = std::floor(scaled) / scale;
  value = value < 0 && rounded != 0 ? -rounded : rounded; // never -0
}
