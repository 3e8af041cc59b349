/*
 * Keeps one direction in step between the manipulator in the view, a panel where it is typed and a
 * list of saved directions. A drag arrives as a notification of the manipulator, whose callback
 * stores the direction, shows it in the panel and tells the father. Typed and saved directions go
 * the other way, through Take, which sets the manipulator. The follower reports the viewer whose
 * keyboard is listened to. CleanUpDependencies takes all this apart and leaves _manipulator null,
 * which is why so many methods test it.
 */
#include "VEXKy3DDirectionTool.h"

#include <utility>

#include "VEXCleaner.h"
#include "VEXDlgCheckItem.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgRadioItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXFrmLayout.h"
#include "VEXKeybdEvent.h"
#include "VEXKyLightSourceDirectionPanel.h"
#include "VEXKyLightSourceNotifications.h"
#include "VEXKyOpenedMenu.h"
#include "VEXKySavedDirectionDialog.h"
#include "VEXKySphericLightSourceManipulator.h"
#include "VEXKyViewerFollower.h"
#include "VEXKyWindow.h"
#include "VEXScopeExit.h"
#include "VEXVueNotification.h"

// The array is indexed by Event, so the notifications must be created in the order of that enum.
VEXKy3DDirectionTool::VEXKy3DDirectionTool(VEXCommand* father, const VEXString& name, unsigned char followViewpoint)
    : VEXClass(father, name), _notifications{new VEXKyLightSourceModifyDirectionNotification,
                                             new VEXKyLightSourceEndModifyDirectionNotification,
                                             new VEXKyLightSourceModifyViewAxisNotification,
                                             new VEXKyLightSourceParametersNotification} {
  _texts.LoadMsgCatalog("VEXKy3DDirectionToolMsg");
  _manipulator =
      new VEXKySphericLightSourceManipulator(this, "DirectionManipulator", VEXMathDirection(1, 0, 0), followViewpoint);
  AddAnalyseNotificationCB(_manipulator, _manipulator->GetDirectionModifiedNotif(),
                           &VEXKy3DDirectionTool::ModifyDirectionByManipCB);
  AddAnalyseNotificationCB(_manipulator, _manipulator->GetDirectionEndModifiedNotif(),
                           &VEXKy3DDirectionTool::EndModifyDirectionByManipCB);
  AddAnalyseNotificationCB(_manipulator, VEXContext::ClassName(), &VEXKy3DDirectionTool::OpenContextualMenuCB);
  AddAnalyseNotificationCB(_manipulator, _manipulator->GetManipulationModeNotif(),
                           &VEXKy3DDirectionTool::ManipulationModeModifiedCB);
  // The callback holds the tool by a plain pointer, so it must not be called once the tool is
  // gone; CleanUpDependencies gives the follower up.
  _follower =
      VEXVar<VEXKyViewerFollower>::Take(new VEXKyViewerFollower([this](VEXViewer* viewer) { EnterViewer(viewer); }));
}

VEXKy3DDirectionTool::~VEXKy3DDirectionTool() { CleanUpDependencies(); }

void VEXKy3DDirectionTool::CleanUpDependencies() {
  // A null manipulator means that the clean-up has been done, so the destructor can follow an
  // earlier explicit call.
  if (!_manipulator)
    return;
  // The emptied slots make Tell silent from here on, whatever the calls below set off.
  for (VEXNotification*& notification : _notifications)
    VEXCleaner::DeleteOnTransactionEnd(std::exchange(notification, nullptr));
  _manipulator->CleanUp();
  // The member is null before the destruction is requested, so methods called in the meantime find
  // no manipulator.
  std::exchange(_manipulator, nullptr)->RequestDelayedDestruction();
  VEXKyEndPanel(_directionPanel);
  VEXKyEndPanel(_savedDialog);
  // The follower goes before the viewer is left: still alive, it could enter a viewer again after
  // the keyboard subscription was removed.
  _follower = nullptr;
  EnterViewer(nullptr);
}

void VEXKy3DDirectionTool::Tell(VEXNotification* notification) {
  if (notification && GetFather())
    SendNotification(GetFather(), notification);
}

// The direction

void VEXKy3DDirectionTool::SetDirection(const VEXMathDirection& direction, int notify) {
  _direction = direction;
  // The father is not told from here. With notify set, the manipulator's own notification comes
  // back through ModifyDirectionByManipCB, which tells it.
  if (_manipulator)
    _manipulator->SetDirection(VEXMathDirectionf(direction), notify);
  ShowInPanel(VEXMathDirectionf(direction));
}

void VEXKy3DDirectionTool::ShowInPanel(const VEXMathDirectionf& direction) {
  // When the panel is the source, Take makes the manipulator notify, and that leads back here.
  // Writing to the panel then would change its fields in the middle of its own notification.
  if (_directionPanel && !_isPanelTelling)
    _directionPanel->SetDirection(direction);
}

VEXMathDirection VEXKy3DDirectionTool::GetDirection(int inView) const {
  const VEX3DViewpoint* view = _viewer ? _viewer->GetMain3DViewpoint() : nullptr;
  // All three conditions are needed; if one fails, for instance because no viewer has been
  // entered, the caller gets the direction in the model.
  const bool isOfView = inView && view && _mode == VEXKyLightManipulatorMode::AttachedToView;
  return isOfView ? VEXKyViewFrame(*view).ToView(_direction) : _direction;
}

void VEXKy3DDirectionTool::SetMode(VEXKyLightManipulatorMode::Mode mode) {
  // Kept here as well as in the manipulator, because GetDirection decides by it.
  _mode = mode;
  if (_manipulator)
    _manipulator->SetAttachedToViewpoint(mode == VEXKyLightManipulatorMode::AttachedToView);
}

void VEXKy3DDirectionTool::SetShowMode(unsigned char shown) {
  if (_manipulator)
    _manipulator->SetShowMode(shown);
}

unsigned char VEXKy3DDirectionTool::GetShowMode() const { return _manipulator ? _manipulator->GetShowMode() : 1; }

unsigned char VEXKy3DDirectionTool::GetOnSpaceManipulationMode() const {
  if (!_manipulator)
    return 0;
  // 1 to 3 are the rotations about X, Y and Z, in the order of the menu; 0 is free manipulation,
  // and -1 is set when no item is checked. Outside 1 to 3 only a locked circle counts.
  const int axis = _manipulator->GetRotationAxis();
  return (axis >= 1 && axis <= 3) || _manipulator->IsLocked();
}

void VEXKy3DDirectionTool::SetRotationPoint(const VEXMathPoint& point) {
  if (_manipulator)
    _manipulator->SetRotationPoint(point);
}

VEXMathPoint VEXKy3DDirectionTool::GetRotationPoint() const {
  return _manipulator ? _manipulator->GetRotationPoint() : VEXMathPoint();
}

void VEXKy3DDirectionTool::ModifyDirectionByManipCB(VEXCommand*, VEXNotification*, void*) {
  // Stored before the father is told, so that a father that answers by calling GetDirection gets
  // the new value.
  _direction = VEXMathDirection(VEXMathVector(_manipulator->GetDirection()));
  ShowInPanel(_manipulator->GetDirection());
  Tell(_notifications[Modify]);
}

void VEXKy3DDirectionTool::EndModifyDirectionByManipCB(VEXCommand*, VEXNotification*, void*) {
  Tell(_notifications[EndModify]);
}

/// The manipulator tells of it, and once more the panel does.
void VEXKy3DDirectionTool::Take(const VEXMathDirectionf& direction) {
  // Stored first, so that the direction is right even without a manipulator and before either
  // notification goes out.
  _direction = VEXMathDirection(VEXMathVector(direction));
  if (_manipulator)
    _manipulator->SetDirection(direction, 1);
  Tell(_notifications[Modify]);
}

// The menu

template <class Item>
Item* VEXKy3DDirectionTool::AddItem(VEXDlgContextualMenu* menu, const char* name, const char* key) {
  // The item is placed in the menu but has this tool as its father. Separators pass no key and so
  // get no title.
  auto* item = new Item(menu, name);
  item->SetFather(this);
  if (key)
    item->SetTitle(_texts.GetCatalogMsg(key));
  return item;
}

void VEXKy3DDirectionTool::OpenContextualMenuCB(VEXCommand*, VEXNotification* notification, void*) {
  VEXDlgContextualMenu* menu = VEXKyGetOpenedMenu(notification);
  if (!menu || !_manipulator)
    return;
  // Adds an entry and connects its activation to a method of this tool.
  const auto push = [&](const char* name, const char* key, auto method) {
    auto* item = AddItem<VEXDlgPushItem>(menu, name, key);
    AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(), method);
  };
  push("EditLightDir", "LightDirection", &VEXKy3DDirectionTool::OpenEditLightDirectionDialogCB);
  push("EditParamItem", "LightParameters", &VEXKy3DDirectionTool::SendNotifForLightParamtersCB);
  push("SaveDirItem", "SaveDirection", &VEXKy3DDirectionTool::OpenSaveDirectionDialogCB);
  AddItem<VEXDlgSeparatorItem>(menu, "Separator1");
  const int axis = _manipulator->GetRotationAxis();
  // Locking is offered only while no axis is chosen, and only if a circle is picked or one is
  // locked already and can be released.
  if ((axis < 1 || axis > 3) && (_manipulator->GetPickedCircle() || _manipulator->IsLocked())) {
    auto* lock = AddItem<VEXDlgCheckItem>(menu, "LockManipulator", "LockManipulator");
    lock->SetState(_manipulator->IsLocked() ? VEXDlgCheck : VEXDlgUncheck, 0);
    // The picked circle travels as the callback's data. It is read while the menu opens, so a pick
    // that changes before the click does not alter which circle gets locked.
    AddAnalyseNotificationCB(lock, lock->GetMenuIModifyNotification(), &VEXKy3DDirectionTool::LockSpecificManipulator,
                             VEXDataOfInt(_manipulator->GetPickedCircle()));
    AddItem<VEXDlgSeparatorItem>(menu, "Separator2");
  }
  // The position is the axis number that the manipulator gets, so the order must not change. Each
  // name is also the key of the title in the catalogue.
  constexpr const char* names[] = {"FreeManipulation", "XRotation", "YRotation", "ZRotation"};
  for (std::size_t i = 0; i < _rotationItems.size(); ++i) {
    // Overwritten each time a menu opens. SetRotationAxisForGlobal reads these pointers, so they
    // have to belong to the menu whose item called it.
    _rotationItems[i] = AddItem<VEXDlgRadioItem>(menu, names[i], names[i]);
    _rotationItems[i]->SetState(axis == static_cast<int>(i) ? VEXDlgCheck : VEXDlgUncheck, 0);
    AddAnalyseNotificationCB(_rotationItems[i], _rotationItems[i]->GetMenuIModifyNotification(),
                             &VEXKy3DDirectionTool::SetRotationAxisForGlobal);
  }
}

void VEXKy3DDirectionTool::LockSpecificManipulator(VEXCommand* from, VEXNotification*, void* circle) {
  const auto* item = dynamic_cast<VEXDlgCheckItem*>(from);
  // Unchecking releases the lock, and so does a sender that is no check item, since the cast then
  // gives null.
  if (_manipulator && item && item->GetState() == VEXDlgCheck)
    _manipulator->LockCircle(VEXIntOfData(circle));
  else if (_manipulator)
    _manipulator->UnlockCircle();
}

void VEXKy3DDirectionTool::SetRotationAxisForGlobal(VEXCommand*, VEXNotification*, void*) {
  int mode = -1;
  // Runs downwards so that the lowest checked item wins: with items 1 and 3 both checked, mode
  // becomes 3 and then 1. If none is checked it stays -1.
  for (int i = 3; i >= 0; --i)
    if (_rotationItems[static_cast<std::size_t>(i)]->GetState() == VEXDlgCheck)
      mode = i;
  if (_manipulator)
    _manipulator->SetRotationAxis(mode);
}

// The panel of the direction

void VEXKy3DDirectionTool::OpenEditLightDirectionDialogCB(VEXCommand*, VEXNotification*, void*) {
  // Ends a panel that is still open, so that the tool has one at most.
  VEXKyEndPanel(_directionPanel);
  _directionPanel = new VEXKyLightSourceDirectionPanel(VEXKyGetCurrentWindow(), this, "EditDirectionDialog");
  _directionPanel->SetStepValue(_step);
  _directionPanel->SetVisibility(VEXDlgShow);
  _directionPanel->SetDirection(_manipulator ? _manipulator->GetDirection() : VEXMathDirectionf(_direction));
  _directionPanel->SetRotationPoint(VEXMathPoint());
  // Connected only after the fields are filled, so that a notification sent by the filling is not
  // taken for an edit.
  AddAnalyseNotificationCB(_directionPanel, _directionPanel->GetModifFromDialogNotif(),
                           &VEXKy3DDirectionTool::ModifyDirectionByEditDialogCB);
  AddAnalyseNotificationCB(_directionPanel, _directionPanel->GetModifyStepValueNotif(),
                           &VEXKy3DDirectionTool::ModifySnappingStepValueCB);
  // Edits take effect as they are made, so OK and closing the window have nothing left to apply
  // and end alike.
  for (VEXNotification* closed : {_directionPanel->GetDiaOKNotification(), _directionPanel->GetWindCloseNotification()})
    AddAnalyseNotificationCB(_directionPanel, closed, &VEXKy3DDirectionTool::CloseEditLightDirectionDialogCB);
}

void VEXKy3DDirectionTool::ModifyDirectionByEditDialogCB(VEXCommand*, VEXNotification*, void*) {
  if (!_directionPanel)
    return;
  _isPanelTelling = true;
  // Lowers the flag on every way out, even by an exception; left raised, it would cut the panel
  // off from later drags.
  const VEXScopeExit told([this] { _isPanelTelling = false; });
  Take(_directionPanel->GetDirection());
}

void VEXKy3DDirectionTool::ModifySnappingStepValueCB(VEXCommand*, VEXNotification*, void*) {
  // Kept in the tool because the panel is built anew at each opening and gets its step from here.
  if (_directionPanel)
    _step = _directionPanel->GetStepValue();
  if (_manipulator)
    _manipulator->SetStepValue(_step);
}

void VEXKy3DDirectionTool::CloseEditLightDirectionDialogCB(VEXCommand*, VEXNotification*, void*) {
  VEXKyEndPanel(_directionPanel);
}

// Saved directions

VEXUnicodeString VEXKy3DDirectionTool::GetNameOfSaved(std::size_t number) const {
  // The names are not stored but made from the position in _saved.
  return _texts.GetCatalogMsg("Direction") + std::to_string(number).c_str();
}

void VEXKy3DDirectionTool::OpenSaveDirectionDialogCB(VEXCommand*, VEXNotification*, void*) {
  VEXKyEndPanel(_savedDialog);
  _savedDialog = new VEXKySavedDirectionDialog(VEXKyGetCurrentWindow(), this, "SaveDirectionDialog");
  _savedDialog->SetVisibility(VEXDlgShow);
  for (std::size_t i = 1; i <= _saved.size(); ++i)
    _savedDialog->AddLine(GetNameOfSaved(i));
  AddAnalyseNotificationCB(_savedDialog, _savedDialog->GetAddNotif(), &VEXKy3DDirectionTool::AddSavedDirectionCB);
  AddAnalyseNotificationCB(_savedDialog, _savedDialog->GetSelectNotif(),
                           &VEXKy3DDirectionTool::ModifyDirectionBySaveDialogCB);
  for (VEXNotification* closed : {_savedDialog->GetDiaOKNotification(), _savedDialog->GetWindCloseNotification()})
    AddAnalyseNotificationCB(_savedDialog, closed, &VEXKy3DDirectionTool::CloseSaveDirectionDialogCB);
}

void VEXKy3DDirectionTool::AddSavedDirectionCB(VEXCommand*, VEXNotification*, void*) {
  // Appended before the line is added, so the new size is the number of the new direction.
  _saved.push_back(_manipulator ? _manipulator->GetDirection() : VEXMathDirectionf());
  if (_savedDialog)
    _savedDialog->AddLine(GetNameOfSaved(_saved.size()));
}

void VEXKy3DDirectionTool::ModifyDirectionBySaveDialogCB(VEXCommand*, VEXNotification*, void*) {
  const int line = _savedDialog ? _savedDialog->GetSelect() : -1;
  // Turns away both a negative line, as when there is no dialog, and one past the end.
  if (line < 0 || line >= static_cast<int>(_saved.size()))
    return;
  // Take gets a copy, so its reference does not point into _saved while the notifications run.
  Take(VEXMathDirectionf(_saved[static_cast<std::size_t>(line)]));
}

void VEXKy3DDirectionTool::CloseSaveDirectionDialogCB(VEXCommand*, VEXNotification*, void*) {
  VEXKyEndPanel(_savedDialog);
}

// The viewer

void VEXKy3DDirectionTool::EnterViewer(VEXViewer* viewer) {
  // The old subscription goes before the viewer changes; otherwise a key pressed in the viewer
  // just left would still switch the display. The number is reset to 0, which stands for no
  // subscription.
  RemoveCallback(nullptr, std::exchange(_keyboard, 0));
  _viewer = viewer;
  if (viewer)
    _keyboard = AddCallback(viewer->GetSupport(), VEXGraphicWindow::KEYBD_EVENT, &VEXKy3DDirectionTool::KeyPressed);
}

void VEXKy3DDirectionTool::KeyPressed(const char*, void*, VEXNotification* notification, void*, int) {
  constexpr int toggle = 0xF00000, pressed = 1;
  const auto* key = dynamic_cast<VEXKeybdEvent*>(notification);
  // Only the press counts: if the release were taken too, one stroke would switch twice and change
  // nothing.
  if (key && key->GetCode() == toggle && key->GetState() == pressed)
    SetShowMode(!GetShowMode());
}
