#pragma once

#include "VEXIPqxParm.h"

/// How numbers are written for people.
class VEXPqxNumbersDisplay {
public:
  /// Fixed notation with a decimal point; an exponent from 1e15 on; empty for a value that is not finite.
  static VEXUnicodeString DoubleToUString(double value, int decimals, int trailingZeros);
  static int GetRWDecimalsNbProperty(const VEXIPqxMagnitude_var&);
  static int GetShowTrailingZerosProperty();
};

class VEXPqxContext {
public:
  static int AtoR(const VEXUnicodeString&, double&); // a plain number; untouched without one
};
