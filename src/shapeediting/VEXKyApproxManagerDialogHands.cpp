/*
 * Turns clicks and spinner changes in the panel into panel state, then tells the father. The
 * handlers of checks and spinners note which control acted before they send, because the father
 * asks for that when the notification arrives. Switching a limit on or off also changes which
 * fields are open, the values they show and the range of the orders, so that part comes before the
 * sending. Values typed by the user are put aside while a limit is off and come back with it.
 */
#include <algorithm>

#include "VEXDlgFrame.h"
#include "VEXDlgLabel.h"
#include "VEXDlgPushButton.h"
#include "VEXGeoFactory.h"
#include "VEXKyApproxManagerDialog.h"
#include "VEXKyDocumentServices.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr int lowestOrderOfSegments = 4;

bool IsOn(const VEXDlgCheckButton* check) { return check->GetState() == VEXDlgCheck; }
void Turn(VEXDlgCheckButton* check, bool on) { check->SetState(on ? VEXDlgCheck : VEXDlgUncheck, 0); }
unsigned long Allow(bool allowed) { return allowed ? VEXDlgEnable : VEXDlgDisable; }

} // namespace

void VEXKyApproxManagerDialog::CheckModified(VEXCommand*, VEXNotification* notification, void* check) {
  _checkSender = static_cast<short>(VEXIntOfData(check));
  switch (_checkSender) {
  case ToleranceCheck:
    ToleranceChecked();
    break;
  case OrdersCheck:
    OrdersChecked();
    break;
  case SegmentsCheck:
  case SingleSegmentCheck:
    SegmentsChecked();
    break;
  case ControlPointsCheck:
    // Leaves here because ControlPointsChecked chooses its own way to tell the father; going on
    // would send a second notification.
    return ControlPointsChecked();
  }
  SendNotification(GetFather(), notification);
}

/// Left open, a result is as exact as the part.
void VEXKyApproxManagerDialog::ToleranceChecked() {
  if (IsOn(_hasTolerance)) {
    _tolerance->SetValue(_wantedTolerance);
  } else {
    // Has to be read before the field is overwritten. Example: with 0.05 typed, switching off
    // shows the resolution, and switching on again brings back 0.05.
    _wantedTolerance = _tolerance->GetValue();
    const auto factory = GetCurrentGeoFactory();
    _tolerance->SetValue(factory ? factory->GetResolution() : 0.001);
  }
  _tolerance->SetSensitivity(Allow(IsOn(_hasTolerance)));
}

void VEXKyApproxManagerDialog::OrdersChecked() {
  ShowPriorities();
  for (Direction* direction : {&_u, &_v})
    if (IsOn(_hasOrders)) {
      SetOrder(*direction, direction->wantedOrder, 0);
    } else {
      // The wanted order is saved before the highest one takes its place in the field.
      direction->wantedOrder = direction->order->GetValue();
      SetOrder(*direction, _maxOrder, 0);
    }
  _orderFrame->SetSensitivity(Allow(IsOn(_hasOrders)));
}

void VEXKyApproxManagerDialog::SegmentsChecked() {
  ShowPriorities();
  LimitOrders();
  _isSingle->SetSensitivity(Allow(IsOn(_hasSegments)));
  // With a single segment there is nothing to count, so the numbers stay closed.
  _segmentFrame->SetSensitivity(Allow(IsOn(_hasSegments) && !IsOn(_isSingle)));
}

/// Which of two limits is kept when both can't be: segments go before orders.
void VEXKyApproxManagerDialog::ShowPriorities() {
  // With both limits on, the segments win: this one goes off and the other on. With neither, both
  // are off.
  Turn(_ordersFirst, IsOn(_hasOrders) && !IsOn(_hasSegments));
  Turn(_segmentsFirst, IsOn(_hasSegments));
}

/// Several segments join smoothly from order 4 on.
void VEXKyApproxManagerDialog::LimitOrders() {
  for (Direction* direction : {&_u, &_v}) {
    const bool isSplit = IsOn(_hasSegments) && !IsOn(_isSingle) && direction->segments->GetValue() > 1;
    SetLowestOrder(*direction, isSplit ? lowestOrderOfSegments : lowestOrder);
  }
}

void VEXKyApproxManagerDialog::SetLowestOrder(Direction& direction, int lowest) {
  // The smaller of the two keeps the range from turning over: with a highest order of 3, a lowest
  // of 4 becomes 3.
  direction.order->SetMinMaxStep(std::min(lowest, _maxOrder), _maxOrder, 1, 1);
  // The new range may have moved the value. Reading it back keeps SpinnerModified from taking that
  // for a change by hand.
  direction.shownOrder = direction.order->GetValue();
}

/// The setting tells the father, unless it is as wanted already.
void VEXKyApproxManagerDialog::ControlPointsChecked() {
  const bool shown = IsOn(_showsControlPoints);
  if (_settings && (_controlPointsShown != 0) != shown)
    _settings->SetControlPointShowMode(shown, 1);
  else
    SendNotification(GetFather(), GetControlPointsCheckNotif());
}

void VEXKyApproxManagerDialog::ConversionModified(VEXCommand*, VEXNotification*, void*) {
  _checkSender = In3DCheck;
  SendNotification(GetFather(), GetRadButtonNotif());
}

void VEXKyApproxManagerDialog::SpinnerModified(VEXCommand*, VEXNotification* notification, void* spinner) {
  const int id = VEXIntOfData(spinner);
  Direction& direction = id == OrderUSpinner || id == SegmentsUSpinner ? _u : _v;
  if (id != ToleranceSpinner) {
    const bool isOrder = id == OrderUSpinner || id == OrderVSpinner;
    double& shown = isOrder ? direction.shownOrder : direction.shownSegments;
    const double now = (isOrder ? direction.order : direction.segments)->GetValue();
    // An unchanged number ends here, so the father doesn't convert again for nothing.
    if (now == shown)
      return;
    shown = now;
    // Going from 1 segment to 2 makes a joint, which raises the lowest order to 4.
    if (!isOrder)
      LimitOrders();
  }
  _spinnerSender = static_cast<short>(id);
  SendNotification(GetFather(), notification);
}

void VEXKyApproxManagerDialog::MoreCB(VEXCommand*, VEXNotification* notification, void*) {
  const bool appears = _more->GetVisibility() == VEXDlgHide;
  _more->SetVisibility(appears ? VEXDlgShow : VEXDlgHide);
  _moreButton->SetTitle(appears ? VEXMsgCatalog::BuildMessage("VEXKyApproxManagerDialog", "BLESS", "Less...")
                                : VEXMsgCatalog::BuildMessage("VEXKyApproxManagerDialog", "BMORE", "More..."));
  SendNotification(GetFather(), notification);
}

void VEXKyApproxManagerDialog::EndCB(VEXCommand*, VEXNotification*, void* isOK) {
  // Hides before it sends, since the father's answer to a cancel is to let go of the panel.
  SetVisibility(VEXDlgHide);
  SendNotification(GetFather(), isOK ? GetDiaOKNotification() : GetDiaCANCELNotification());
}

void VEXKyApproxManagerDialog::ApplyCB(VEXCommand*, VEXNotification* notification, void*) {
  SendNotification(GetFather(), notification);
}
