/*
 * Builds the field in which a parameter is edited: a label, if wanted, and a spinner with the
 * value in the user's unit. Typed text and arrows both pass through Store, which applies the
 * range, to SetStoredValue. The callback of the parameter then leads to FollowValue, so changes
 * made elsewhere show up here as well.
 */
#include <algorithm>

#include "VEXDlgLabel.h"
#include "VEXDlgSpinner.h"
#include "VEXFillDictionary.h"
#include "VEXIPqxParamFrame.h"
#include "VEXParameter.h"

namespace {

/// Shows a parameter and changes it. Nobody else hears of what is typed: the parameter tells of its change.
class ParameterFrame : public VEXDlgFrame {
public:
  ParameterFrame(VEXDialog* parent, const VEXString& name, int options, VEXParameter* parameter)
      : VEXDlgFrame(parent, name, 0x80000), _parameter(parameter) {
    SetDefaultOrientation(Horizontal);
    if (!(options & VEXPqxNoLabel))
      (new VEXDlgLabel(this, "Name"))->SetTitle(parameter->GetName());
    _field = new VEXDlgSpinner(this, "Value");
    _field->SetUnit(121); // a text: it bears the unit of the parameter
    Show();
    AddAnalyseNotificationCB(_field, _field->GetSpinnerModifyNotification(), &ParameterFrame::TakeText);
    for (const auto& [arrow, direction] :
         {std::pair{_field->GetSpinnerArrowUpNotification(), 1}, {_field->GetSpinnerArrowDownNotification(), -1}})
      AddAnalyseNotificationCB(_field, arrow, &ParameterFrame::Step, VEXDataOfInt(direction));
    AddCallback(parameter, VEXIPqxParm::VALUE_CHANGED(), &ParameterFrame::FollowValue);
  }

private:
  void Show() { _field->SetText(_parameter->GetText(), 0); }
  void FollowValue(const char*, void*, VEXNotification*, void*, int) { Show(); }

  void TakeText(VEXCommand*, VEXNotification*, void*) {
    double base = 0;
    const VEXIPqxMagnitude_var magnitude = _parameter->GetMagnitude();
    // The shown text is rounded to the displayed decimals; reading it back unchanged would cost
    // the stored value its further digits.
    if (!(_field->GetText() == _parameter->GetText()) && magnitude &&
        magnitude->ConvertToValue(_field->GetText(), base) == VEXPqx::True)
      Store(_parameter->ToStored(base));
    // Needed without a change too: refused text gives way to the parameter's value, and accepted
    // text gets its usual form.
    Show();
  }
  void Step(VEXCommand*, VEXNotification*, void* direction) {
    double value = 0;
    // An unset parameter leaves the 0 in place, so the first step counts from there.
    _parameter->GetStoredValue(value);
    Store(value + VEXIntOfData(direction) * _parameter->GetStep());
    Show();
  }
  /// What lies beyond the range becomes its end, if that belongs to it.
  void Store(double value) {
    const VEXParameter::Range& range = _parameter->GetRange();
    // With a range from 0 to 10, 12 becomes 10; if 10 is excluded, Contains refuses it and the
    // parameter keeps its value.
    value = std::max(std::min(value, range.high), range.low);
    if (range.Contains(value))
      _parameter->SetStoredValue(value);
  }

  VEXVar<VEXParameter> _parameter;
  VEXDlgSpinner* _field;
};

class FrameOfParameter : public VEXTIE<VEXIPqxParamFrame, VEXParameter> {
public:
  using VEXTIE::VEXTIE;
  static VEXBaseUnknown* Create(VEXBaseUnknown* parameter) { return new FrameOfParameter(parameter); }
  VEXDlgFrame* CreateEditorFrame(VEXDialog* parent, const VEXString& name, int options) override {
    return new ParameterFrame(parent, name, options, Self());
  }
};
const VEXFillDictionary bound(VEXParameter::MetaObject(), VEXIPqxParamFrame::MetaObject(), &FrameOfParameter::Create);

} // namespace
