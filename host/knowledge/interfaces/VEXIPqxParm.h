#pragma once

#include "VEXNotification.h"
#include "VEXUnicodeString.h"

struct VEXPqx {
  enum Boolean { False, True };
};

/// A unit of measure. Base units are metre, radian and 1/metre.
class VEXIPqxUnit : public VEXClass<VEXIPqxUnit, VEXBaseUnknown> {
public:
  virtual VEXUnicodeString GetSymbol() = 0;
  virtual double FromBase(double value) = 0;
  virtual double ToBase(double value) = 0;
};
using VEXIPqxUnit_var = VEXVar<VEXIPqxUnit>;

/// What is measured: "LENGTH", "ANGLE", "CURVATURE", or a plain "REAL", "INTEGER", "BOOLEAN".
class VEXIPqxMagnitude : public VEXClass<VEXIPqxMagnitude, VEXBaseUnknown> {
public:
  virtual const char* GetName() = 0;
  virtual VEXIPqxUnit_var GetCurrentUnit() = 0; // null for plain numbers
  /// Reads "45", "45deg", "50 grad"; a bare number is in the current unit. What it refuses leaves the value alone.
  virtual VEXPqx::Boolean ConvertToValue(const VEXUnicodeString&, double& base) = 0;
};
using VEXIPqxMagnitude_var = VEXVar<VEXIPqxMagnitude>;

/// Published by a parameter after a real change.
class VEXPqxValueNotification : public VEXClass<VEXPqxValueNotification, VEXNotification> {};

/// A named value that shows and reads itself in the user's units.
class VEXIPqxParm : public VEXClass<VEXIPqxParm, VEXBaseUnknown> {
public:
  virtual VEXUnicodeString GetName() = 0;
  virtual VEXIPqxMagnitude_var GetMagnitude() = 0;
  virtual void SetValue(double base) = 0;
  virtual double GetValue() = 0;
  virtual VEXUnicodeString GetText() = 0;
  virtual VEXUnicodeString GetTextWithoutUnit() = 0;

  /// What documents hold: millimetres for lengths, base units for all others. Answers 0 when unset.
  virtual int GetStoredValue(double&) = 0;
  virtual void SetStoredValue(double) = 0;
  virtual void Unset() = 0;

  /// In stored values, as the step. They bind who types into an editor, not SetValue.
  virtual void SetRange(double low, int lowIncluded, double high, int highIncluded) = 0;
  virtual void SetStep(double) = 0;

  static const char* VALUE_CHANGED() { return "VEXIPqxParm::VALUE_CHANGED"; }
};
using VEXIPqxParm_var = VEXVar<VEXIPqxParm>;

/// Makes parameters. Values are in base units, empty names are allowed.
class VEXIPqxParmFactory : public VEXClass<VEXIPqxParmFactory, VEXBaseUnknown> {
public:
  VEXIPqxParm_var CreateLength(const VEXUnicodeString& name, double value);
  VEXIPqxParm_var CreateAngle(const VEXUnicodeString& name, double value);
  VEXIPqxParm_var CreateReal(const VEXUnicodeString& name, double value);
  VEXIPqxParm_var CreateInteger(const VEXUnicodeString& name, int value);
  VEXIPqxParm_var CreateBoolean(const VEXUnicodeString& name, VEXPqx::Boolean value);
  virtual VEXIPqxParm_var CreateParm(const VEXUnicodeString& name, const VEXIPqxMagnitude_var&, double value) = 0;
};
using VEXIPqxParmFactory_var = VEXVar<VEXIPqxParmFactory>;
