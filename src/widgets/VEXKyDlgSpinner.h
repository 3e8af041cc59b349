#pragma once

#include "VEXDlgSpinner.h"

/// What a number in a panel measures. The model has millimetres, degrees, and millimetres to the power of -1 or -2.
enum TypeOfUnit : int {
  NoUnit = 0,
  LengthUnit = 1,
  AngleUnit = 2,
  InverseLengthUnit = 3,
  NumberUnit = 4, // in the notation that the user has chosen
  PercentUnit = 6,
  InverseLength2Unit = 7
};

/// A spinner that shows and reads values of the model in the user's current units. A value set by program comes back
/// with all its digits as long as nobody has typed another. Of a typed text only the number counts: "2cm" is 2 of the
/// user's unit.
class VEXKyDlgSpinner : public VEXDlgSpinner {
public:
  VEXKyDlgSpinner(VEXDialog* parent, const VEXString& name, std::uint64_t style, TypeOfUnit);
  VEXKyDlgSpinner(const VEXKyDlgSpinner&); // stands in no panel yet

  void SetTypeOfUnit(TypeOfUnit);

  // The last argument of the setters has no meaning: neither sends.
  void SetValue(double value, int = 0);
  float SetCurrentValue(float value, int = 0); // answers 0
  double GetValue();
  float GetCurrentValue() { return static_cast<float>(GetValue()); }

  // Limits and step hold from the next display or reading on.
  void SetMinMaxStep(double minimum, double maximum, double step);
  void GetMinMaxStep(double& minimum, double& maximum, double& step) const;
  void SetRange(float minimum, float maximum, float step) { SetMinMaxStep(minimum, maximum, step); }
  void SetRange(float minimum, float maximum, int steps); // 0 steps: the step stays
  void GetRange(float& minimum, float& maximum, float& step) const;
  void GetRange(float& minimum, float& maximum, int& steps) const;

private:
  void Listen();
  void ValueTyped(VEXCommand*, VEXNotification*, void*);
  void ArrowPressed(VEXCommand*, VEXNotification*, void* direction);
  void ShowAndTell();
  void Show();
  void ConvertValueToString(double& value, VEXUnicodeString& text) const;
  bool ConvertStringToValue(const VEXUnicodeString& text, double& value) const;
  double Clamp(double) const;

  TypeOfUnit _kind;
  double _value = 0, _minimum = 0, _maximum = 1, _step = 1;
  VEXUnicodeString _shown; // the text of the value; any other was typed
};
