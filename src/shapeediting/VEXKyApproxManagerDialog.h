/*
 * Gives the father access to a set of widgets and keeps a little state beside them. The father
 * subscribes to the notifications handed out here, asks which widget changed, reads the values,
 * and writes back states, sensitivities and result texts. Limits and wanted values are held apart
 * from the widgets, because a spinner may show something else while its option is unchecked. Most
 * access functions go straight to widgets that the constructor makes, so they need a fully
 * constructed panel.
 */
#pragma once

#include "VEXDlgCheckButton.h"
#include "VEXDlgRadioButton.h"
#include "VEXFrmDialog.h"
#include "VEXKyDlgSpinner.h"
#include "VEXKyNotification.h"
#include "VEXKySettingEar.h"

class VEXDlgFrame;
class VEXDlgLabel;
class VEXDlgPushButton;
class VEXFrmWindow;
class VEXSysSettingRepository;

/// The panel of a conversion into splines: how exact the result is, its orders and segments, what is shown of it. It
/// computes nothing. Each change is told to the father by the notification of the widget concerned, and which one it
/// was can be asked. States are those of the widgets, orders and numbers of segments whole numbers.
class VEXKyApproxManagerDialog : public VEXClass<VEXKyApproxManagerDialog, VEXFrmDialog> {
public:
  // The values travel as callback data and come back from GetCheckSender. NoCheck must stay 0,
  // since AddCheck takes 0 to mean that no handler is wanted.
  enum Check {
    NoCheck,
    ToleranceCheck,
    OrdersCheck,
    SegmentsCheck,
    SingleSegmentCheck,
    InformationCheck,
    ControlPointsCheck,
    In3DCheck,
    AutomaticCheck
  };
  // The same for the spinners: the id given when a handler is added names the spinner that
  // GetSpinnerSender reports.
  enum Spinner { NoSpinner, ToleranceSpinner, OrderUSpinner, OrderVSpinner, SegmentsUSpinner, SegmentsVSpinner };

  // The resolution becomes both the least value and the starting value of the tolerance spinner.
  // The greatest tolerance comes from the settings or, without them, from the stored values.
  VEXKyApproxManagerDialog(VEXFrmWindow* parent, VEXCommand* father, double tolerance, double resolution,
                           double infiniteLength);
  // A copy would hold the same subscription ids and widget pointers, and its destructor would
  // remove the callbacks a second time.
  VEXKyApproxManagerDialog(const VEXKyApproxManagerDialog&) = delete;
  ~VEXKyApproxManagerDialog() override;
  const char* GetResourceFilename(int level) const override;

  VEXNotification* GetTolerSpinnerNotif() { return _tolerance->GetSpinnerModifyNotification(); }
  VEXNotification* GetOrderUSpinnerNotif() { return _u.order->GetSpinnerModifyNotification(); }
  VEXNotification* GetOrderVSpinnerNotif() { return _v.order->GetSpinnerModifyNotification(); }
  VEXNotification* GetNbSegmentsUSpinnerNotif() { return _u.segments->GetSpinnerModifyNotification(); }
  VEXNotification* GetNbSegmentsVSpinnerNotif() { return _v.segments->GetSpinnerModifyNotification(); }
  VEXNotification* GetTolerCheckNotif() { return _hasTolerance->GetChkBModifyNotification(); }
  VEXNotification* GetOrdersCheckNotif() { return _hasOrders->GetChkBModifyNotification(); }
  VEXNotification* GetSegmentsCheckNotif() { return _hasSegments->GetChkBModifyNotification(); }
  VEXNotification* GetMonoCheckNotif() { return _isSingle->GetChkBModifyNotification(); }
  VEXNotification* GetInformationCheckNotif() { return _showsInformation->GetChkBModifyNotification(); }
  VEXNotification* GetAutoCheckNotif() { return _isAutomatic->GetChkBModifyNotification(); }
  VEXNotification* GetPriorityNotif() { return _ordersFirst->GetChkBModifyNotification(); }
  // The father gets the notification of the 3D button to subscribe to, although both buttons are
  // handled by ConversionModified.
  VEXNotification* GetRadButtonNotif() { return _in3D->GetRadBModifyNotification(); }
  // Not the notification of the check button but one of the panel's own, since control points can
  // also be switched in the settings. FurtiveDisplayModified sends it after such a change.
  VEXNotification* GetControlPointsCheckNotif() { return Event<VEXKyNotification>(); }
  // Meant to be asked while a notification is being handled: the sender is recorded before the
  // notification goes out, and it stays until the next change or a reset.
  short GetCheckSender() const { return _checkSender; } // what has changed last
  short GetSpinnerSender() const { return _spinnerSender; }
  void CheckSenderReinit() { _checkSender = NoCheck; }
  void SpinnerSenderReinit() { _spinnerSender = NoSpinner; }

  unsigned long GetTolerCheckState() const { return _hasTolerance->GetState(); }
  unsigned long GetOrdersCheckState() const { return _hasOrders->GetState(); }
  unsigned long GetSegmentsCheckState() const { return _hasSegments->GetState(); }
  unsigned long GetMonoCheckState() const { return _isSingle->GetState(); }
  unsigned long GetAutoCheckState() const { return _isAutomatic->GetState(); }
  unsigned long Get3DConversionCheckState() const { return _in3D->GetState(); }
  unsigned long GetInformationCheckState() const { return _showsInformation->GetState(); }
  unsigned long GetControlPointsCheckState() const { return _showsControlPoints->GetState(); }
  unsigned long GetKeepCheckState() const; // of the settings: the originals are kept
  // This setter and the two after it are silent, so a father that corrects a state isn't notified
  // of its own change. Where a notify argument follows, the caller decides.
  void SetTolerCheckState(unsigned long state) { _hasTolerance->SetState(state, 0); }
  void SetOrdersCheckState(unsigned long state) { _hasOrders->SetState(state, 0); }
  void SetSegmentsCheckState(unsigned long state) { _hasSegments->SetState(state, 0); }
  void SetMonoCheckState(unsigned long state, int notify) { _isSingle->SetState(state, notify); }
  void SetInformationCheckState(unsigned long state, int notify) { _showsInformation->SetState(state, notify); }
  void SetControlPointsCheckState(unsigned long state, int notify) { _showsControlPoints->SetState(state, notify); }
  // Unlike the setters above, this one asks for a notification without leaving a choice, so a call
  // from the father can come back to the father's own handler.
  void SetAutoCheckState(unsigned long state) { _isAutomatic->SetState(state, 1); }
  void SetInformationDisplayMode(int mode);
  void SetControlPointsDisplayMode(int mode);
  void Set3DConversionCheckState(unsigned long state);

  double GetTolerSpinnerValue() const { return _tolerance->GetValue(); }
  double GetOrderUSpinnerValue() const { return _u.order->GetValue(); }
  double GetOrderVSpinnerValue() const { return _v.order->GetValue(); }
  double GetNbSegmentsUSpinnerValue() const { return _u.segments->GetValue(); }
  double GetNbSegmentsVSpinnerValue() const { return _v.segments->GetValue(); }
  void SetTolerSpinnerValue(double value) { _tolerance->SetValue(value); }
  // Decimals are cut off, and orders below lowestOrder are raised to it; the numbers of segments
  // below are treated likewise, with 1 as their least.
  void SetOrderUSpinnerValue(double value, int notify) { SetOrder(_u, value, notify); }
  void SetOrderVSpinnerValue(double value, int notify) { SetOrder(_v, value, notify); }
  void SetNbSegmentsUSpinnerValue(double value) { SetSegments(_u, value); }
  void SetNbSegmentsVSpinnerValue(double value) { SetSegments(_v, value); }

  void SetToleranceSpinnerSensitivity(unsigned long state) { _tolerance->SetSensitivity(state); }
  void SetOrdersFrameSensitivity(unsigned long state);
  void SetSegmentsFrameSensitivity(unsigned long state);
  void SetNbSegmentsFrameSensitivity(unsigned long state);
  void Set3DConversionCheckSensitivity(unsigned long state);
  void SetControlPointsDisplaySensitivity(unsigned long state) { _showsControlPoints->SetSensitivity(state); }
  void SetNotCurveDataSensitivity(unsigned long state); // what only surfaces have: V
  void SetKeepCheckSensitivity(unsigned long state);    // in the dashboard
  void SetDashboardCWStyle(unsigned int style, int notify);

  // Results; none when empty
  void SetMaxDevEditorValue(const VEXUnicodeString&);
  void SetMinMaxRadiusEditorValue(const VEXUnicodeString& minimum, const VEXUnicodeString& maximum);

  void WriteSettings();

private:
  // The lower end of the order spinners, and also the least that _maxOrder may be, so that their
  // range is never empty.
  static constexpr int lowestOrder = 2;
  /// U or V.
  struct Direction {
    // Null until BuildOrders and BuildSegments have run. SetNotCurveDataSensitivity needs the
    // labels to disable them together with the spinners.
    VEXDlgLabel *orderLabel = nullptr, *segmentsLabel = nullptr;
    VEXDlgSpinner *order = nullptr, *segments = nullptr;
    // SetOrder and SetSegments bring these level with the spinners, so a spinner that differs
    // later holds something the father hasn't been told.
    double shownOrder = 0, shownSegments = 1; // what the father knows
    // Read from the repository, and written back unchanged by WriteSettings for as long as the
    // orders are unchecked.
    double wantedOrder = 7;                   // while the orders are left open
  };
  void ReadSettings();
  void FollowSettings();
  void BuildTolerance(VEXDlgFrame*);
  void BuildOrders(VEXDlgFrame*);
  void BuildSegments(VEXDlgFrame*);
  void BuildKind(VEXDlgFrame*);
  void BuildMore();
  void Listen();
  VEXDlgCheckButton* AddCheck(VEXDialog* parent, const char* name, int column, Check);
  VEXDlgSpinner* AddNumber(VEXDialog* parent, const char* name, int row, int column, int least, int most, Spinner);

  void SetOrder(Direction&, double value, int notify);
  void SetSegments(Direction&, double value);
  void SetLowestOrder(Direction&, int lowest);
  void LimitOrders();
  void ShowPriorities();
  void ToleranceChecked();
  void OrdersChecked();
  void SegmentsChecked();
  void ControlPointsChecked();
  void CheckModified(VEXCommand*, VEXNotification*, void* check);
  void SpinnerModified(VEXCommand*, VEXNotification*, void* spinner);
  void ConversionModified(VEXCommand*, VEXNotification*, void*);
  void MoreCB(VEXCommand*, VEXNotification*, void*);
  void EndCB(VEXCommand*, VEXNotification*, void* isOK);
  void ApplyCB(VEXCommand*, VEXNotification*, void*);
  void GlobalSettingsModified(const char*, void*, VEXNotification*, void*, int);
  void FurtiveDisplayModified(const char*, void*, VEXNotification*, void*, int);

  // May be null. Limits then come from the stored values and the defaults below, and there is
  // nothing to subscribe to.
  VEXVar<VEXKyGlobalUserSettings> _settings;
  // May be null as well: reading then gives the usual values, and writing does nothing.
  VEXSysSettingRepository* _stored;
  // Ids of the subscriptions to the settings, needed by the destructor to remove them.
  std::vector<int> _settingsCallbacks;
  VEXKySettingEar _controlPointsEar;
  const double _resolution;
  // The greatest one is the upper end of the spinner. The wanted one is remembered while the
  // tolerance is unchecked and is cut to the limit when that falls below it.
  double _greatestTolerance = 0.1, _wantedTolerance = 0.1;
  // Stands when there are no settings; otherwise their value replaces it, raised to lowestOrder if
  // need be.
  int _maxOrder = 16;
  // When the tolerance is imposed, a changed limit becomes the tolerance itself and not just its
  // upper bound.
  int _imposesTolerance = 0, _controlPointsShown = 0;
  short _checkSender = NoCheck, _spinnerSender = NoSpinner;

  // The widgets are created with a parent and kept here as plain pointers for later access; the
  // destructor doesn't delete them.
  VEXDlgFrame *_more = nullptr, *_orderFrame = nullptr, *_segmentFrame = nullptr, *_kindFrame = nullptr;
  VEXDlgPushButton* _moreButton = nullptr;
  VEXDlgCheckButton *_hasTolerance = nullptr, *_hasOrders = nullptr, *_hasSegments = nullptr, *_isSingle = nullptr,
                    *_showsInformation = nullptr, *_showsControlPoints = nullptr, *_isAutomatic = nullptr,
                    *_ordersFirst = nullptr, *_segmentsFirst = nullptr;
  VEXDlgRadioButton *_in3D = nullptr, *_in2D = nullptr;
  VEXKyDlgSpinner* _tolerance = nullptr;
  Direction _u, _v;
  VEXDlgLabel *_deviation = nullptr, *_minRadius = nullptr, *_maxRadius = nullptr;
};
