/*
 * Converts model values into text and numbers in the user's current units, and finds the host's
 * code for such a unit. Inverse lengths derive both their factor and their text from the length
 * conversion, so they follow the current length unit.
 */
#include "VEXKyUnitDisplay.h"

#include "VEXKyUnitServices.h"

namespace {

/// How many current length units, to the power of -1 or -2, make one of the model. 1 without a current unit.
double GetInverseLengthFactor(TypeOfUnit kind) {
  // With centimetres as the current unit 1 becomes 10, so 0.5 per mm is 5 per cm, and the factor
  // for the power of -2 is 100.
  double millimetres = 1;
  GetLengthInMM(1, millimetres);
  return kind == InverseLength2Unit ? millimetres * millimetres : millimetres;
}

} // namespace

double VEXKyInverseLengthToCurrentUnit(double perMM, TypeOfUnit kind) { return perMM * GetInverseLengthFactor(kind); }
double VEXKyInverseLengthToModel(double perUnit, TypeOfUnit kind) { return perUnit / GetInverseLengthFactor(kind); }

VEXUnicodeString VEXKyWriteInCurrentUnit(double value, TypeOfUnit kind) {
  VEXUnicodeString text;
  switch (kind) {
  case LengthUnit:
    GetLengthInCurrentUnit(value, text, VEXKyWithUnitSuffix);
    break;
  case AngleUnit:
    GetAngleInCurrentUnit(value, text, VEXKyWithUnitSuffix);
    break;
  case InverseLengthUnit:
  case InverseLength2Unit: { // the text of a length with this number, and the power behind it
    double length = VEXKyInverseLengthToCurrentUnit(value, kind);
    // Back to millimetres, so that the next call arrives at the same number: 0.02 per mm is 0.2
    // per cm, taken as 0.2 cm = 2 mm, and written as 0.2.
    GetLengthInMM(length, length);
    GetLengthInCurrentUnit(length, text, VEXKyWithUnitSuffix);
    text += kind == InverseLengthUnit ? "-1" : "-2";
    break;
  }
  case NumberUnit:
    GetNumberInCurrentNumericalNotation(value, text);
    break;
  default:
    break;
  }
  if (text.IsEmpty())
    text.BuildFromNum(value);
  return text;
}

int VEXKyGetHostUnit(TypeOfUnit kind) {
  constexpr int none = 121;
  static constexpr struct {
    const char* symbol;
    int code;
  } units[] = {{"mm", 45}, {"m", 43},   {"cm", 46},  {"km", 47},  {"in", 48},
               {"ft", 49}, {"deg", 11}, {"rad", 12}, {"grad", 15}};
  VEXUnicodeString symbol;
  if (kind == LengthUnit || kind == InverseLengthUnit || kind == InverseLength2Unit)
    GetCurrentLengthUnit(symbol);
  else if (kind == AngleUnit)
    GetCurrentAngleUnit(symbol);
  // A NumberUnit leaves the symbol empty and so ends at none, like a unit missing from the table.
  for (const auto& unit : units)
    if (symbol == VEXUnicodeString(unit.symbol))
      return unit.code;
  return none;
}
