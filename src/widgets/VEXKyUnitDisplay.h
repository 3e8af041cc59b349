#pragma once

#include "VEXKyDlgSpinner.h"

// How the widgets show values of the model to the user.

/// The text of a value in the user's current unit, with its symbol.
VEXUnicodeString VEXKyWriteInCurrentUnit(double value, TypeOfUnit);
/// Between values of the model and of the current length unit, to the power of -1 or -2.
double VEXKyInverseLengthToCurrentUnit(double perMM, TypeOfUnit);
double VEXKyInverseLengthToModel(double perUnit, TypeOfUnit);
/// The code for VEXDlgControl::SetUnit of the current length or angle unit.
int VEXKyGetHostUnit(TypeOfUnit);
