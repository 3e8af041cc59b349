#pragma once

#include "VEXDlgFrame.h"
#include "VEXKyNotifications.h"
#include "VEXRawColl.h"

class VEXDlgSpinner;
class VEXKyDlgSpinner;

/// What the items of an options frame are.
enum VEXKyOptionsFrameStyle : int {
  OptionsPushButtons = 1,
  OptionsRadioButtons = 2,
  OptionsCheckButtons = 4,
  OptionsEditors = 8,
  OptionsRealSpinners = 16,
  OptionsIntSpinners = 32,
  OptionsLengthSpinners = 64,
  OptionsAngleSpinners = 128
};

// What happened to an item; the frame tells which it was.
class VEXKyLMPushedNotification : public VEXKyLightNotification<VEXKyLMPushedNotification> {}; // push or radio button
class VEXKyCheckedNotification : public VEXKyLightNotification<VEXKyCheckedNotification> {};
class VEXKyEditedNotification : public VEXKyLightNotification<VEXKyEditedNotification> {};
class VEXKySpinnedNotification : public VEXKyLightNotification<VEXKySpinnedNotification> {};

/// A column of buttons, or of labels with editors or spinners, made from a list of names. Items count from 1; what
/// concerns no item, or one of another kind, changes nothing and reads as 0.
class VEXKyOptionsFrame : public VEXDlgFrame {
public:
  VEXKyOptionsFrame(VEXDialog* parent, const VEXString& name, const VEXListValVEXString& items, VEXKyOptionsFrameStyle,
                    Orientation, std::uint64_t frameStyle);
  VEXKyOptionsFrame(const VEXKyOptionsFrame&) = delete;

  VEXNotification* GetStLMPushedNotification() { return Event<VEXKyLMPushedNotification>(); }
  VEXNotification* GetStCheckedNotification() { return Event<VEXKyCheckedNotification>(); }
  VEXNotification* GetStEditedNotification() { return Event<VEXKyEditedNotification>(); }
  VEXNotification* GetStSpinnedNotification() { return Event<VEXKySpinnedNotification>(); }
  int GetLastModifiedItem() const { return _lastItem; }

  unsigned long GetCheckButtonState(int item) const;
  void SetCheckButtonState(int item, unsigned long state, int notify);
  double GetEditorValue(int item) const;
  void SetEditorValue(int item, double value, int notify);
  int GetSpinnerIValue(int item) const;
  double GetSpinnerRValue(int item) const;
  void SetSpinnerValue(int item, int value, int notify);
  void SetSpinnerValue(int item, double value, int notify);
  void SetItemSensitivity(int item, int sensitivity);

  void SetParams(int item);                         // the radio button that is on, and the last item
  void SetParams(int width, int maximumCharacters); // of editors
  // Of spinners. Without values they keep theirs; without a format, too.
  void SetParams(int width, int minimum, int maximum, const VEXRawCollint* values);
  void SetParams(int width, const char* format, double minimum, double maximum, double step,
                 const VEXRawColldouble* values);

  /// Adds a spinner that sets the step of all others, to plain spinners only and once.
  void AddStepSpinner(double increment, double initialStep);
  double GetStepValue() const;
  void SetStepValue(double);

private:
  void AddItem(const VEXString& name);
  VEXDialog* MakeWidget(const VEXString& name);
  template <class W> W* FindItem(int item) const;
  template <class W, class F> void ForEach(F act) const;

  void Actions(VEXCommand*, VEXNotification*, void* item);
  void ChangeSpinnersStep(VEXCommand*, VEXNotification*, void*);

  VEXKyOptionsFrameStyle _style;
  VEXDlgSpinner* _stepSpinner = nullptr;
  int _lastItem = 1;
  VEXString _realFormat = "%5.2f";
  int _width = 5;
  double _realMinimum = 0, _realMaximum = 1000, _realStep = 0.1;
  std::vector<int> _children; // numbers of the items' widgets
};
