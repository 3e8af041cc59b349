/*
 * Builds the panel's widgets, fills them from two sources and tells the father when the settings
 * change one of them. The shared user settings supply the limits, and a stored repository supplies
 * the values of an earlier session; either may be null, and defaults then stand in. The order of
 * the steps in the constructor matters, because limits, widgets and values build on one another.
 * Two callbacks follow later changes of the settings: they adjust the widgets, record which one
 * changed and notify the father where it has to react. WriteSettings stores the values for the
 * next panel.
 */
#include "VEXKyApproxManagerDialog.h"

#include <algorithm>
#include <cmath>

#include "VEXDlgFrame.h"
#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"
#include "VEXFrmWindow.h"
#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXMsgCatalog.h"
#include "VEXSysSettingRepository.h"

namespace {

// Names both the message catalogue of the titles and the resource file that GetResourceFilename
// gives for this class.
constexpr const char* catalogue = "VEXKyApproxManagerDialog";
constexpr int mostSegments = 100;
// A single bit of the dashboard style, switched by itself so that the other bits stay as they are.
constexpr unsigned keepInDashboard = 8;

unsigned long StateOf(bool on) { return on ? VEXDlgCheck : VEXDlgUncheck; }

// Gives the usual value when there is no repository, when the key can't be read, or when what was
// read isn't finite, so that no NaN or infinity reaches a spinner. It reads a double because
// WriteSettings writes doubles; the two must keep the same type.
double ReadStored(VEXSysSettingRepository* stored, const char* key, double usual) {
  double value = usual;
  return stored && stored->ReadAttr(key, &value) >= 0 && std::isfinite(value) ? value : usual;
}

// An empty value becomes a row of dashes after the title. That is how the result labels are
// cleared, and how BuildMore starts them.
VEXUnicodeString WriteResult(const char* key, const char* usual, const VEXUnicodeString& value) {
  const VEXUnicodeString title =
      VEXMsgCatalog::BuildMessage(catalogue, VEXString("MoreFrame.MorerightFrame.") + key, usual);
  return title + " " + (value.IsEmpty() ? VEXUnicodeString("-------------") : value);
}

} // namespace

VEXKyApproxManagerDialog::VEXKyApproxManagerDialog(VEXFrmWindow* parent, VEXCommand* father, double, double resolution,
                                                   double)
    : VEXClass(parent, "ApproxManagerDialogName", 0x1442c00),
      _settings(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()),
      _stored(VEXSysSettingRepository::GetRepository("VEXKySegmentation")), _resolution(resolution) {
  SetFather(father);
  SetDefaultOrientation(Vertical);
  SetDefaultButton(0);
  // Must come before the widgets are built: the builders use _greatestTolerance and _maxOrder as
  // the upper ends of their spinners.
  FollowSettings();

  auto* main = new VEXDlgFrame(this, "MainFrame", 0xc0000);
  main->SetGridConstraints(0, 0, 1, 1, 30);
  BuildTolerance(main);
  BuildOrders(main);
  BuildSegments(main);
  BuildKind(main);
  BuildMore();
  // Must come after the builders, since it writes into their widgets. It does so without
  // notifying, so the father hears nothing of the starting values.
  ReadSettings();
  Listen();
  SetVisibility(VEXDlgShow);
}

VEXKyApproxManagerDialog::~VEXKyApproxManagerDialog() {
  // These are the ids gathered in FollowSettings; without settings there are none. A subscription
  // left behind could call a panel that is gone.
  for (const int callback : _settingsCallbacks)
    RemoveCallback(nullptr, callback);
  // Opened separately for the control points, so its subscription isn't among the ids above.
  _controlPointsEar.Close(*this);
}

// Level 0 is this class. A higher level goes to the base class one lower, so level 2 here asks the
// base for its level 1.
const char* VEXKyApproxManagerDialog::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : catalogue;
}

// The widgets

VEXDlgCheckButton* VEXKyApproxManagerDialog::AddCheck(VEXDialog* parent, const char* name, int column, Check id) {
  auto* check = new VEXDlgCheckButton(parent, name);
  check->SetGridConstraints(0, column, 1, 1, 2);
  // NoCheck is 0, so the two priority checks get no handler. The other checks share CheckModified,
  // which tells them apart by the id in the callback data.
  if (id)
    AddAnalyseNotificationCB(check, check->GetChkBModifyNotification(), &VEXKyApproxManagerDialog::CheckModified,
                             VEXDataOfInt(id));
  return check;
}

// Makes a spinner for whole numbers, without decimals and with a step of 1. These spinners share
// SpinnerModified and are told apart by the id. The tolerance has a spinner of another kind, with
// a length unit and a step of 0.01, and is therefore built separately.
VEXDlgSpinner* VEXKyApproxManagerDialog::AddNumber(VEXDialog* parent, const char* name, int row, int column, int least,
                                                   int most, Spinner id) {
  auto* spinner = new VEXDlgSpinner(parent, name, 0x60000);
  spinner->SetGridConstraints(row, column, 1, 1, 2);
  spinner->SetVisibleTextWidth(2);
  spinner->SetPrecision(0, 0);
  spinner->SetMinMaxStep(least, most, 1, 1);
  AddAnalyseNotificationCB(spinner, spinner->GetSpinnerModifyNotification(), &VEXKyApproxManagerDialog::SpinnerModified,
                           VEXDataOfInt(id));
  return spinner;
}

namespace {

// Places a new widget in one cell of its parent's grid. The pointer isn't kept here, so a caller
// that needs the widget later must store it.
template <class Widget = VEXDlgFrame>
Widget* Add(VEXDialog* parent, const char* name, int row, int column, std::uint64_t style = 0xc0000) {
  auto* widget = new Widget(parent, name, style);
  widget->SetGridConstraints(row, column, 1, 1, 30);
  return widget;
}

} // namespace

// The spinner starts disabled and at the resolution, which is also its least value. It gets no
// handler yet; Listen adds that once the starting values are in place.
void VEXKyApproxManagerDialog::BuildTolerance(VEXDlgFrame* main) {
  auto* frame = Add(main, "MainTolerFrame", 0, 0);
  _hasTolerance = AddCheck(frame, "TolerCheck", 0, ToleranceCheck);
  auto* value = Add(frame, "Tolerance", 1, 0, 0x40000);
  Add<VEXDlgLabel>(value, "ToleranceLabel", 0, 0, 0);
  _tolerance = new VEXKyDlgSpinner(value, "TolerSpinner", 0x60000, LengthUnit);
  _tolerance->SetGridConstraints(0, 1, 1, 1, 2);
  _tolerance->SetVisibleTextWidth(8);
  _tolerance->SetMinMaxStep(_resolution, _greatestTolerance, 0.01);
  _tolerance->SetValue(_resolution);
  _tolerance->SetSensitivity(VEXDlgDisable);
}

void VEXKyApproxManagerDialog::BuildOrders(VEXDlgFrame* main) {
  auto* frame = Add(main, "MainOrderFrame", 0, 1);
  _hasOrders = AddCheck(frame, "OrdersCheck", 0, OrdersCheck);
  _orderFrame = Add(frame, "OrderFrame", 1, 0, 0);
  _orderFrame->SetSensitivity(VEXDlgDisable);
  _ordersFirst = AddCheck(_orderFrame, "Priority1", 0, NoCheck);
  // Disabled by itself as well as through the frame: SetOrdersFrameSensitivity changes the frame
  // alone and leaves the state of this check as it is.
  _ordersFirst->SetSensitivity(VEXDlgDisable);
  _u.orderLabel = Add<VEXDlgLabel>(_orderFrame, "OrderULabel", 1, 0, 0);
  _u.order = AddNumber(_orderFrame, "OrderUSpinner", 1, 1, lowestOrder, _maxOrder, OrderUSpinner);
  _v.orderLabel = Add<VEXDlgLabel>(_orderFrame, "OrderVLabel", 2, 0, 0);
  _v.order = AddNumber(_orderFrame, "OrderVSpinner", 2, 1, lowestOrder, _maxOrder, OrderVSpinner);
}

void VEXKyApproxManagerDialog::BuildSegments(VEXDlgFrame* main) {
  auto* frame = Add(main, "MainSegmentFrame", 0, 2);
  _hasSegments = AddCheck(frame, "SegmentCheck", 0, SegmentsCheck);
  auto* segmentation = Add(frame, "Segmentation", 1, 0, 0);
  auto* checks = Add(segmentation, "CheckSegmentFrame", 0, 0);
  _segmentsFirst = AddCheck(checks, "Priority2", 0, NoCheck);
  _segmentsFirst->SetSensitivity(VEXDlgDisable);
  // Lies beside _segmentFrame and not in it, so that the check and the numbers can be enabled
  // independently.
  _isSingle = AddCheck(checks, "SingleCheck", 1, SingleSegmentCheck);
  _isSingle->SetSensitivity(VEXDlgDisable);
  _segmentFrame = Add(segmentation, "SegmentFrame", 0, 1);
  _segmentFrame->SetSensitivity(VEXDlgDisable);
  auto* inU = Add(_segmentFrame, "NbSegmentsUFrame", 0, 0);
  _u.segmentsLabel = Add<VEXDlgLabel>(inU, "SegmentULabel", 0, 0, 0);
  _u.segments = AddNumber(inU, "SegmentUSpinner", 0, 1, 1, mostSegments, SegmentsUSpinner);
  auto* inV = Add(_segmentFrame, "NbSegmentsVFrame", 1, 0);
  _v.segmentsLabel = Add<VEXDlgLabel>(inV, "SegmentVLabel", 0, 0, 0);
  _v.segments = AddNumber(inV, "SegmentVSpinner", 0, 1, 1, mostSegments, SegmentsVSpinner);
}

void VEXKyApproxManagerDialog::BuildKind(VEXDlgFrame* main) {
  auto* frame = Add(main, "3DConversionFrame", 0, 3);
  _kindFrame = Add(frame, "3DConversionRadioFrame", 0, 0);
  _kindFrame->SetSensitivity(VEXDlgDisable);
  _in3D = Add<VEXDlgRadioButton>(_kindFrame, "3DConversionRadio", 0, 0, 0);
  _in2D = Add<VEXDlgRadioButton>(_kindFrame, "2DConversionRadio", 1, 0, 0);
  _in3D->SetState(VEXDlgCheck, 0);
  _moreButton = Add<VEXDlgPushButton>(frame, "PushMORE", 1, 0, 0);
  _moreButton->SetTitle(VEXMsgCatalog::BuildMessage(catalogue, "BMORE", "More..."));
}

// This part starts hidden, but its widgets exist from the beginning. States and results can
// therefore be read and written whether or not it has been opened.
void VEXKyApproxManagerDialog::BuildMore() {
  _more = Add(this, "MoreFrame", 0, 1);
  _more->SetVisibility(VEXDlgHide);
  auto* shown = Add(_more, "DisplayFrame", 0, 0, 0);
  _showsInformation = AddCheck(shown, "InformationCheck", 0, InformationCheck);
  _showsControlPoints = AddCheck(shown, "ControlPointsCheck", 1, ControlPointsCheck);
  auto* results = Add(Add(_more, "MoreRightFrame", 1, 0), "MaxDev", 0, 0);
  _deviation = Add<VEXDlgLabel>(results, "MaxDevLabel", 0, 0, 0);
  _minRadius = Add<VEXDlgLabel>(results, "MinRadiusLabel", 0, 1, 0);
  _maxRadius = Add<VEXDlgLabel>(results, "MaxRadiusLabel", 0, 2, 0);
  _isAutomatic = AddCheck(results, "AutoCheck", 3, AutomaticCheck);
  _isAutomatic->SetState(VEXDlgCheck, 0);
  SetMaxDevEditorValue("");
  SetMinMaxRadiusEditorValue("", "");
}

void VEXKyApproxManagerDialog::Listen() {
  using Panel = VEXKyApproxManagerDialog;
  AddAnalyseNotificationCB(_tolerance, _tolerance->GetSpinnerModifyNotification(), &Panel::SpinnerModified,
                           VEXDataOfInt(ToleranceSpinner));
  // Either button may report a change of kind, so both lead to the same handler.
  for (VEXDlgRadioButton* radio : {_in3D, _in2D})
    AddAnalyseNotificationCB(radio, radio->GetRadBModifyNotification(), &Panel::ConversionModified);
  AddAnalyseNotificationCB(_moreButton, _moreButton->GetPushBActivateNotification(), &Panel::MoreCB);
  // One handler serves three ways of ending. The data is 1 for OK and 0 otherwise, so closing the
  // window counts as Cancel.
  AddAnalyseNotificationCB(this, GetDiaOKNotification(), &Panel::EndCB, VEXDataOfInt(1));
  AddAnalyseNotificationCB(this, GetDiaCANCELNotification(), &Panel::EndCB, VEXDataOfInt(0));
  AddAnalyseNotificationCB(this, GetWindCloseNotification(), &Panel::EndCB, VEXDataOfInt(0));
  AddAnalyseNotificationCB(this, GetDiaAPPLYNotification(), &Panel::ApplyCB);
}

// Values and states from outside

void VEXKyApproxManagerDialog::SetOrder(Direction& direction, double value, int notify) {
  // Cuts off decimals first and then applies the lower limit: 7.9 becomes 7, while 1.5 becomes 1
  // and then 2.
  direction.order->SetValue(std::max(std::trunc(value), double{lowestOrder}), notify);
  direction.shownOrder = direction.order->GetValue(); // what is typed then is news
}

// Never notifies, whereas SetOrder leaves that to its caller. Here 3.7 becomes 3 and 0 becomes 1.
// What is remembered as shown is read back from the spinner and not taken from the argument.
void VEXKyApproxManagerDialog::SetSegments(Direction& direction, double value) {
  direction.segments->SetValue(std::max(std::trunc(value), 1.0), 0);
  direction.shownSegments = direction.segments->GetValue();
}

// Modes from 1 up check the button, 0 and below uncheck it. This happens silently, as it does for
// the control points below.
void VEXKyApproxManagerDialog::SetInformationDisplayMode(int mode) {
  _showsInformation->SetState(StateOf(mode >= 1), 0);
}
void VEXKyApproxManagerDialog::SetControlPointsDisplayMode(int mode) {
  _showsControlPoints->SetState(StateOf(mode >= 1), 0);
}

// Checks one of the two buttons and doesn't uncheck the other: leaving 3D means checking 2D. Any
// state other than VEXDlgCheck chooses 2D.
void VEXKyApproxManagerDialog::Set3DConversionCheckState(unsigned long state) {
  (state == VEXDlgCheck ? _in3D : _in2D)->SetState(VEXDlgCheck, 0);
}

void VEXKyApproxManagerDialog::SetOrdersFrameSensitivity(unsigned long state) { _orderFrame->SetSensitivity(state); }
// The check for a single segment isn't inside the frame, so it has to be switched along with it.
void VEXKyApproxManagerDialog::SetSegmentsFrameSensitivity(unsigned long state) {
  _segmentFrame->SetSensitivity(state);
  _isSingle->SetSensitivity(state);
}
// Switches the numbers alone, so a single segment can stay on offer while they are disabled.
void VEXKyApproxManagerDialog::SetNbSegmentsFrameSensitivity(unsigned long state) {
  _segmentFrame->SetSensitivity(state);
}
void VEXKyApproxManagerDialog::Set3DConversionCheckSensitivity(unsigned long state) {
  _kindFrame->SetSensitivity(state);
}
// The labels go with their spinners, so that the V rows look disabled as a whole. The U rows are
// left alone.
void VEXKyApproxManagerDialog::SetNotCurveDataSensitivity(unsigned long state) {
  for (VEXDialog* widget : std::initializer_list<VEXDialog*>{_v.orderLabel, _v.order, _v.segmentsLabel, _v.segments})
    widget->SetSensitivity(state);
}

unsigned long VEXKyApproxManagerDialog::GetKeepCheckState() const {
  return StateOf(!_settings || _settings->GetKeepOriginal() != 0);
}

void VEXKyApproxManagerDialog::SetKeepCheckSensitivity(unsigned long state) {
  if (!_settings)
    return;
  const unsigned style = _settings->GetDashboardStyle();
  // Sets or clears the one bit and passes the whole style on: 5 becomes 13 when enabled, and 13
  // becomes 5 otherwise.
  SetDashboardCWStyle(state == VEXDlgEnable ? style | keepInDashboard : style & ~keepInDashboard, 1);
}

void VEXKyApproxManagerDialog::SetDashboardCWStyle(unsigned int style, int notify) {
  if (_settings)
    _settings->SetDashboardStyle(style, notify);
}

void VEXKyApproxManagerDialog::SetMaxDevEditorValue(const VEXUnicodeString& value) {
  _deviation->SetTitle(WriteResult("MaxDevLabel.Title", "Max dev:", value));
}

void VEXKyApproxManagerDialog::SetMinMaxRadiusEditorValue(const VEXUnicodeString& minimum,
                                                          const VEXUnicodeString& maximum) {
  _minRadius->SetTitle(WriteResult("MinCurvatureRadiusLabel.Title", "Min radius:", minimum));
  _maxRadius->SetTitle(WriteResult("MaxCurvatureRadiusLabel.Title", "Max radius:", maximum));
}

// Settings

void VEXKyApproxManagerDialog::FollowSettings() {
  // Without settings, the stored tolerance or else 0.1 serves both as the limit and as the wanted
  // value. With settings, the limit is replaced below.
  _greatestTolerance = _wantedTolerance = ReadStored(_stored, "Tol", _wantedTolerance);
  if (!_settings)
    return;
  // Never below lowestOrder, or the range of the order spinners would be upside down.
  _maxOrder = std::max(_settings->GetMaxOrderValue(), lowestOrder);
  _greatestTolerance = _settings->GetToleranceDevValue();
  // A stored tolerance of 0.5 under a limit of 0.1 is cut to 0.1.
  _wantedTolerance = std::min(_wantedTolerance, _greatestTolerance);
  _imposesTolerance = _settings->GetToleranceImposeMode();
  _controlPointsShown = _settings->GetControlPointShowMode();
  using Settings = VEXKyGlobalUserSettings;
  // One handler serves these events, since it reads the values anew whichever event came. The ids
  // are kept for the destructor.
  for (const char* event :
       {static_cast<const char*>(Settings::MultiModification), Settings::ToleranceDeviationModification(),
        Settings::ToleranceImposeModification(), static_cast<const char*>(Settings::KeepOriginalModification)})
    _settingsCallbacks.push_back(AddCallback(_settings, event, &VEXKyApproxManagerDialog::GlobalSettingsModified));
  // Followed separately because this change must switch a widget and be passed on to the father,
  // which GlobalSettingsModified doesn't do for control points.
  _controlPointsEar.Open(*this, _settings, Settings::ControlPointShowModification,
                         &VEXKyApproxManagerDialog::FurtiveDisplayModified);
}

void VEXKyApproxManagerDialog::ReadSettings() {
  // The stored orders go into wantedOrder and not into the spinners, which start at the greatest
  // order.
  _u.wantedOrder = ReadStored(_stored, "MaxOrderU", 7);
  _v.wantedOrder = ReadStored(_stored, "MaxOrderV", 7);
  for (Direction* direction : {&_u, &_v})
    SetOrder(*direction, _maxOrder, 0);
  SetSegments(_u, ReadStored(_stored, "NbSegU", 1));
  SetSegments(_v, ReadStored(_stored, "NbSegV", 1));
  // The settings win; the stored value counts only when there are none.
  const double single = _settings ? _settings->GetSingleSegmentMode() : ReadStored(_stored, "CheckSingleSegment", 0);
  _isSingle->SetState(StateOf(single != 0), 0);
  _showsInformation->SetState(StateOf(ReadStored(_stored, "CheckInformationDisplay", 0) != 0), 0);
  _showsControlPoints->SetState(StateOf(ReadStored(_stored, "CheckControlpoints", 0) != 0), 0);
}

void VEXKyApproxManagerDialog::WriteSettings() {
  if (!_stored)
    return;
  const auto isOn = [](const VEXDlgCheckButton* check) { return check->GetState() == VEXDlgCheck; };
  // While the orders are unchecked the wanted one is stored, not the one displayed. With 7 stored
  // and the spinner at its start value of 16, 7 is written again. The tolerance below follows the
  // same rule.
  const auto getOrder = [&](const Direction& direction) {
    return isOn(_hasOrders) ? direction.order->GetValue() : direction.wantedOrder;
  };
  // Numbers and checks alike become doubles, a check being 0 or 1, to match what ReadStored reads.
  const std::pair<const char*, double> values[] = {
      {"Tol", isOn(_hasTolerance) ? _tolerance->GetValue() : _wantedTolerance},
      {"CheckTol", isOn(_hasTolerance)},
      {"CheckKeep", _settings ? _settings->GetKeepOriginal() : 0},
      {"MaxOrderU", getOrder(_u)},
      {"MaxOrderV", getOrder(_v)},
      {"CheckSingleSegment", isOn(_isSingle)},
      {"NbSegU", _u.segments->GetValue()},
      {"NbSegV", _v.segments->GetValue()},
      {"CheckInformationDisplay", isOn(_showsInformation)},
      {"CheckControlpoints", isOn(_showsControlPoints)},
  };
  for (const auto& [key, value] : values)
    _stored->WriteAttr(key, &value);
  _stored->SaveRepository();
}

// Subscribed to only when there are settings, so they need no null test here. The tolerance moves
// only if it must. With 0.08 wanted, a limit lowered to 0.05 gives 0.05; a limit of 0.2 changes
// nothing unless the tolerance is imposed, and then gives 0.2.
void VEXKyApproxManagerDialog::GlobalSettingsModified(const char*, void*, VEXNotification*, void*, int) {
  _maxOrder = std::max(_settings->GetMaxOrderValue(), lowestOrder);
  _greatestTolerance = _settings->GetToleranceDevValue();
  _imposesTolerance = _settings->GetToleranceImposeMode();
  _controlPointsShown = _settings->GetControlPointShowMode();
  const bool isChecked = _hasTolerance->GetState() == VEXDlgCheck;
  // While the tolerance is checked, the spinner may hold more than the wanted value, so the
  // greater of the two is held against the new limit.
  const double wanted = isChecked ? std::max(_wantedTolerance, _tolerance->GetValue()) : _wantedTolerance;
  double least, most, step;
  _tolerance->GetMinMaxStep(least, most, step);
  // The range changes before the value, because the new limit may lie above the old range.
  _tolerance->SetMinMaxStep(least, _greatestTolerance, step);
  if (wanted == _greatestTolerance || (!_imposesTolerance && wanted < _greatestTolerance))
    return;
  _wantedTolerance = _greatestTolerance;
  // With the tolerance unchecked, the new value is only remembered; neither the spinner's value
  // nor the father is concerned.
  if (!isChecked)
    return;
  _tolerance->SetValue(_greatestTolerance);
  // Set before sending, so that a father asking GetSpinnerSender on this notification learns which
  // spinner it was.
  _spinnerSender = ToleranceSpinner;
  SendNotification(GetFather(), GetTolerSpinnerNotif());
}

void VEXKyApproxManagerDialog::FurtiveDisplayModified(const char* event, void*, VEXNotification*, void*, int) {
  constexpr unsigned ofControlPoints = 0x8000;
  // A multiple change carries a mask of what it covers, and without this bit it is ignored: 0x4000
  // ends here, 0xC000 goes on.
  if (event == VEXKyGlobalUserSettings::MultiModification && !(_settings->GetMultiModifEvt() & ofControlPoints))
    return;
  _controlPointsShown = _settings->GetControlPointShowMode();
  // Changes the button silently; the father is told once, by the notification sent below.
  SetControlPointsDisplayMode(_controlPointsShown);
  _checkSender = ControlPointsCheck;
  SendNotification(GetFather(), GetControlPointsCheckNotif());
}
