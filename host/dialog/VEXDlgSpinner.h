#pragma once

#include "VEXDlgControl.h"

/// A field with arrows. It shows a number, which it keeps in its range and format and steps itself. Once it has a unit
/// it shows a text: typed text stays as it is, arrows only send their event, and the subclass does the arithmetic.
class VEXDlgSpinner : public VEXClass<VEXDlgSpinner, VEXDlgControl> {
public:
  using VEXClass::VEXClass;

  double GetValue() const { return _value; }
  void SetValue(double, int notify);
  float GetCurrentValue() const { return static_cast<float>(_value); } // the same value
  float SetCurrentValue(float value, int notify);                      // answers what it has become

  // With redisplay 1 what is shown is brought into the range and rewritten at once. None of these sends.
  void SetMinMaxStep(double minimum, double maximum, double step, int redisplay);
  void GetMinMaxStep(double& minimum, double& maximum, double& step) const;
  void SetRange(float minimum, float maximum, int steps, int redisplay);
  void SetPrecision(int decimals, int redisplay);
  void SetFormat(const char* format); // of printf with exactly one floating conversion; what is none is ignored

  const VEXUnicodeString& GetText() const { return _text; }
  void SetText(const VEXUnicodeString&, int notify);

  VEXNotification* GetSpinnerModifyNotification() { return Event<VEXDlgSpinnerModifyNotification>(); }
  VEXNotification* GetSpinnerArrowUpNotification() { return Event<VEXDlgSpinnerArrowUpNotification>(); }
  VEXNotification* GetSpinnerArrowDownNotification() { return Event<VEXDlgSpinnerArrowDownNotification>(); }

  bool UserType(const VEXUnicodeString&); // replaces the text and presses Enter
  bool UserArrow(int steps);              // up or down by sign

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

private:
  bool ShowsText() const { return GetUnit() != 0; }
  double Clamp(double) const;
  void Show(double);
  void Redisplay(int wanted);
  void Send() { SendNotification(this, GetSpinnerModifyNotification()); }

  double _value = 0, _minimum = 0, _maximum = 100, _step = 1;
  VEXString _format; // empty: as many digits as the precision allows
  int _decimals = -1;
  VEXUnicodeString _text = "0";
};
