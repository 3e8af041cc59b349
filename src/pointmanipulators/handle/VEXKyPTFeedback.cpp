/*
 * Shows how far the point has moved or where it stands, and offers the contextual menu and the
 * dialog for typing coordinates. The feedback is one object in the interactive set, drawn from
 * _startPosition and the current position and replaced as a whole. The menu's Edit item opens the
 * dialog; a change typed there arrives in EditDialogModified, which moves the point and reports a
 * complete manipulation to the father.
 */
#include "VEX3DCustomRep.h"
#include "VEX3DPolylineGP.h"
#include "VEXApplicationFrame.h"
#include "VEXDlgCheckItem.h"
#include "VEXDlgContextualMenu.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKy3DAnnotationTextGP.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyPT.h"
#include "VEXKyPTEditDialog.h"
#include "VEXKyShowInPart.h"
#include "VEXKyUnitServices.h"
#include "VEXLineType.h"
#include "VEXMsgCatalog.h"

namespace {

enum FeedbackType { NoFeedback = -1, LengthOfMove = 1, Move = 2, Position = 3 };
// Travels as callback data with the menu item and comes back in ContextualMenuItemSelected, so the
// values must differ from one another.
enum Item { Edit = -1, Freeze = -2, Drop = -3 };

VEXUnicodeString Write(double length) {
  VEXUnicodeString text;
  GetLengthInCurrentUnit(length, text, VEXKyWithoutUnitSuffix);
  return text;
}

VEXUnicodeString Write(double x, double y, double z) {
  VEXUnicodeString text = "x=";
  text.Append(Write(x));
  text.Append("; y=");
  text.Append(Write(y));
  text.Append("; z=");
  text.Append(Write(z));
  return text;
}

// The two kinds that describe a move start with "D: ", while Position builds a text of its own
// without it. For a move of (3, 4, 0), LengthOfMove writes the norm 5 and Move writes the three
// components, both in the current unit. An unknown type gives an empty text.
VEXUnicodeString WriteFeedback(int type, const VEXMathPoint& position, const VEXMathVector& move) {
  VEXUnicodeString text = "D: ";
  switch (type) {
  case LengthOfMove:
    text.Append(Write(move.Norm()));
    return text;
  case Move:
    text.Append("(");
    text.Append(Write(move.x, move.y, move.z));
    text.Append(")");
    return text;
  case Position:
    return Write(position.x, position.y, position.z);
  default:
    return {};
  }
}

} // namespace

// What the last move was

HRESULT VEXKyPT::CreateFeedbackRep() {
  // Done before the checks, so that an early return also clears a feedback that no longer applies.
  RemoveFeedbackRep();
  VEXMathPoint position;
  const bool isDragged = _manipulationState == 2 || _manipulationState == 3;
  // A free point shows feedback in states 2 and 3 alone, one that is not free in whatever state it
  // is. S_OK therefore does not mean that something was drawn.
  if (_feedbackType == NoFeedback || (IsFree() && !isDragged) || !_InteractiveSet || FAILED(GetPosition(position)))
    return S_OK;
  _feedbackObject = VEXKy3DISO_var::Take(new VEXKy3DISO(DrawFeedback(position)));
  _InteractiveSet->AddElement(_feedbackObject);
  return S_OK;
}

VEX3DRep* VEXKyPT::DrawFeedback(const VEXMathPoint& position) const {
  const VEXMathVector move = position - _startPosition;
  // Both kinds of move are written halfway along the line: from (0, 0, 0) to (10, 0, 0) the text
  // stands at (5, 0, 0).
  const VEXMathPoint place = _feedbackType == LengthOfMove || _feedbackType == Move ? position - move / 2
                             : _feedbackType == Position                            ? position
                                                                                    : VEXMathO;
  auto* rep = new VEX3DCustomRep;
  VEXGraphicAttributeSet attributes;
  rep->AddGP(new VEXKyCircleOnScreenGP(_startPosition, 1), attributes);
  rep->AddGP(new VEXKy3DAnnotationTextGP(place, WriteFeedback(_feedbackType, position, move), VEXMathI, 0,
                                         VEXAnchorPoint(3), 0, 0, 0),
             attributes);
  // The polyline gets the address of the first coordinate and a count of two points, so the array
  // has to lie in memory as six consecutive floats.
  const VEXMathPointf ends[] = {VEXMathPointf(_startPosition), VEXMathPointf(position)};
  attributes.SetLineType(VEXLineType::Dashed);
  rep->AddGP(new VEX3DPolylineGP(&ends[0].x, 2), attributes);
  VEXKyShowInPart(rep);
  return rep;
}

HRESULT VEXKyPT::RemoveFeedbackRep() {
  if (_InteractiveSet && _feedbackObject)
    _InteractiveSet->RemoveElement(_feedbackObject);
  _feedbackObject = nullptr;
  return S_OK;
}

void VEXKyPT::FeedbackTypeModified(const char*, void*, VEXNotification*, void*, int) {
  auto* dashboard = dynamic_cast<VEXKyDashboardSettings*>(static_cast<VEXKyGlobalUserSettings*>(_Settings));
  // Settings that are not dashboard settings leave the type as it is; the exchange below then
  // finds no difference and nothing is redrawn.
  const int chosen = dashboard ? dashboard->GetFeedbackType() : _feedbackType;
  if (std::exchange(_feedbackType, chosen) != chosen) // others have changed in its batch
    CreateFeedbackRep();
}

// The menu

void VEXKyPT::HandleContext(VEXCommand*, VEXNotification* notification, void*) {
  const auto* context = dynamic_cast<VEXContext*>(notification);
  if (_Enabled) {
    HandleContextCalled();
    if (VEXDlgContextualMenu* menu = context ? context->GetContextualMenu() : nullptr) {
      // Items already in the menu are discarded before the new ones are added, so that they do not
      // pile up.
      for (VEXDialog* item : menu->GetChildren())
        item->RequestDelayedDestruction();
      const auto add = [&](auto* item, const char* catalogue, const char* key, VEXNotification* chosen, Item which) {
        item->SetTitle(VEXMsgCatalog::BuildMessage(catalogue, key));
        item->SetFather(this);
        AddAnalyseNotificationCB(item, chosen, &VEXKyPT::ContextualMenuItemSelected, VEXDataOfInt(which));
      };
      auto* edit = new VEXDlgPushItem(menu, "Edit");
      add(edit, "VEXKyPTEditDialog", "Title", edit->GetMenuIActivateNotification(), Edit);
      auto* freeze = new VEXDlgCheckItem(menu, "Freeze");
      // Set before the callback is attached, so that showing the present state cannot be taken for
      // a choice and toggle the mode.
      freeze->SetState(_remoteMode == 1 ? VEXDlgCheck : VEXDlgUncheck, 0);
      add(freeze, "VEXKyPTEditDialog", "Freeze", freeze->GetMenuIModifyNotification(), Freeze);
      (new VEXDlgSeparatorItem(menu, "EditSeparator"))->SetFather(this);
      auto* drop = new VEXDlgPushItem(menu, "Drop");
      add(drop, "VEXKyCurvatureDialog", "ContextualMenuDropAnalysis.Message", drop->GetMenuIActivateNotification(),
          Drop);
    }
    UpdateVisu();
  }
  // Sent even when the handle is disabled. It has to come after the menu was emptied, or the
  // father's items would be destroyed with the old ones.
  SendNotification(GetFather(), notification); // which may add items
}

void VEXKyPT::ContextualMenuItemSelected(VEXCommand*, VEXNotification*, void* item) {
  VEXMathPoint position;
  // Drop alone uses this value, but without a position none of the items does anything.
  if (FAILED(GetPosition(position)))
    return;
  switch (VEXIntOfData(item)) {
  case Edit:
    if (!GetEditDialog()) {
      const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
      _editDialog = VEXVar<VEXKyPTEditDialog>(new VEXKyPTEditDialog(frame ? frame->GetMainWindow() : nullptr, this));
      _editDialog->SetVisibility(VEXDlgShow);
      _editDialog->SetPosition(_previousPosition); // not led through the scene and back: no bit is lost
      // Attached after the spinners were filled, so that the first fill does not arrive in
      // EditDialogModified as typed input.
      AddAnalyseNotificationCB(_editDialog, _editDialog->GetDiaOKNotification(), &VEXKyPT::EditDialogClosed);
      // Caught by class name, because the dialog forwards the notification of whichever spinner
      // was changed.
      AddAnalyseNotificationCB(_editDialog, VEXDlgSpinnerModifyNotification::ClassName(), &VEXKyPT::EditDialogModified);
    }
    break;
  case Freeze:
    SetRemoteMode(!_remoteMode);
    break;
  case Drop:
    if (const auto factory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr))) {
      factory->CreatePoint(position);
      SendNotification(GetFather(), _endNotification);
    }
    break;
  }
}

void VEXKyPT::EditDialogModified(VEXCommand*, VEXNotification*, void*) {
  VEXMathPoint typed;
  if (!GetEditDialog() || FAILED(_editDialog->GetPosition(typed)))
    return;
  const VEXMathPoint before = _previousPosition;
  // Places the typed point, corrected to what the directions allow. _previousPosition then holds
  // where the point really went, which may differ from what was typed.
  SetPosition(typed, 1, 0, 0);
  if (_previousPosition.DistanceTo(before) <= VEXGetDefaultTolerance().GetSmallLength())
    return; // it can't go there
  ChooseArrowAlong(_previousPosition - before);
  // State 0 stands for a typed move; VEXKyPTOnSpec::HandleManipulated takes it as the sign to
  // renew its reference position.
  _manipulationState = 0;
  HandleManipulated();
  // Taken after HandleManipulated, which may have placed the point elsewhere, for example back on
  // its support.
  _moveVector = _previousPosition - before;
  SendNotification(GetFather(), _beginNotification);
  SendNotification(GetFather(), _modifyNotification);
  SendNotification(GetFather(), _endNotification);
}

void VEXKyPT::EditDialogClosed(VEXCommand*, VEXNotification*, void*) { CloseEditDialog(); }

void VEXKyPT::CloseEditDialog() {
  // Delayed, because EditDialogClosed gets here from the dialog's own notification, while the
  // dialog is still in use. The pointer is cleared at once, which leaves the next Edit free to
  // build a new dialog.
  if (_editDialog)
    _editDialog->RequestDelayedDestruction();
  _editDialog = nullptr;
}
