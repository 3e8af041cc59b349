#pragma once

#include "VEXDlgFrame.h"
#include "VEXKyDlgSpinner.h"

class VEXDlgLabel;
class VEXDlgPushButton;

/// A spinner for values that span orders of magnitude: two buttons double and halve its value between bounds.
class VEXKyDlgFastSpinner : public VEXDlgFrame {
public:
  /// Frame style 0x40000000: without the buttons. Spinner style 0x20000: the value keeps double precision.
  VEXKyDlgFastSpinner(VEXDialog* parent, const VEXString& name, const VEXUnicodeString& shortHelp,
                      const VEXString& icon, std::uint64_t frameStyle, std::uint64_t spinnerStyle);
  VEXKyDlgFastSpinner(const VEXKyDlgFastSpinner&) = delete;

  VEXNotification* GetModifyNotification() { return Event<VEXDlgSpinnerModifyNotification>(); }
  double GetValue() { return _spinner->GetValue(); }
  float GetCurrentValue() { return _spinner->GetCurrentValue(); }
  void SetValue(double value, int notify) { _spinner->SetValue(value, notify); }
  float SetCurrentValue(float value) { return _spinner->SetCurrentValue(value, 0); }
  void SetTypeOfUnit(TypeOfUnit kind) { _spinner->SetTypeOfUnit(kind); }
  void SetFormat(const char* format) { _spinner->SetFormat(format); }
  void SetShortHelp(const VEXUnicodeString&);
  void SetLongHelp(const VEXUnicodeString&);

  // The bounds may come in any order; equal ones change nothing.
  void SetMinMaxStep(double minimum, double maximum, double step);
  void SetRange(float minimum, float maximum, int steps); // and back to the lower bound

  const char* GetResourceFilename(int level) const override;
  void Actions(VEXCommand* sender, VEXNotification*, void*); // the spinner or a button was worked

private:
  void BuildButtons(VEXDlgFrame* beside);
  double ReadValue();
  void WriteValue(double);
  std::vector<VEXDialog*> GetParts() const;

  VEXKyDlgSpinner* _spinner = nullptr;
  VEXDlgPushButton* _multiply = nullptr; // null without buttons
  VEXDlgPushButton* _divide = nullptr;
  VEXDlgLabel* _icon = nullptr; // null without icon
  double _lowerBound = 0, _upperBound = 10;
  std::uint64_t _spinnerStyle;
};
