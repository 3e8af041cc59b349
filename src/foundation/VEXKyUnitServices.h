#pragma once

#include "VEXKyUnitSuffixDisplay.h"
#include "VEXResult.h"
#include "VEXUnicodeString.h"

// Between the values of the model (millimetres, degrees, curvatures per millimetre) and the units that the user has
// chosen. Without the unit the answer is E_FAIL and the result stays as it was.

HRESULT GetLengthInCurrentUnit(double lengthInMM, double& length);
HRESULT GetLengthInMM(double length, double& lengthInMM);
HRESULT GetAngleInCurrentUnit(double angleInDegrees, double& angle);
HRESULT GetAngleInDegrees(double angle, double& angleInDegrees);
HRESULT GetCurvatureInCurrentUnit(double curvaturePerMM, double& curvature);
HRESULT GetCurvatureIn_MM(double curvature, double& curvaturePerMM);
/// Many lengths at once, in place too. Those equal to the marker stay as they are.
HRESULT GetLengthsInCurrentUnit(int count, const double* lengthsInMM, double* lengths, const double* marker = nullptr);

// As a text. Where the host cannot show units, the answer is E_FAIL and the text is the plain number.
HRESULT GetLengthInCurrentUnit(double lengthInMM, VEXUnicodeString& text, VEXKyUnitSuffixDisplay);
HRESULT GetAngleInCurrentUnit(double angleInDegrees, VEXUnicodeString& text, VEXKyUnitSuffixDisplay);
HRESULT GetCurvatureInCurrentUnit(double curvaturePerMM, VEXUnicodeString& text, VEXKyUnitSuffixDisplay);

// The symbols of the units
HRESULT GetCurrentLengthUnit(VEXUnicodeString& symbol);
HRESULT GetCurrentAngleUnit(VEXUnicodeString& symbol);
HRESULT GetCurrentCurvatureUnit(VEXUnicodeString& symbol);

/// A plain number with the decimals that the user has chosen for lengths.
HRESULT GetNumberInCurrentNumericalNotation(double value, VEXUnicodeString& text);
/// Rounds half away from zero. A value too large to round stays as it is.
void GetValueRoundedToDecimal(double& value, int decimals);
