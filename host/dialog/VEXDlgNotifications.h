/*
 * Gives each event of windows, controls and menu items a class with an empty body, so that the
 * type alone says what happened. A widget names the class to Event to get its notification and
 * passes that to SendNotification. Deriving one of these from another would blur the match by
 * class.
 */
#pragma once

#include "VEXNotification.h"

// One class an event, none derived from another: subscriptions match by class and sender.

// Windows
class VEXDlgWindCloseNotification : public VEXClass<VEXDlgWindCloseNotification, VEXNotification> {};
class VEXDlgWindSizeNotification : public VEXClass<VEXDlgWindSizeNotification, VEXNotification> {};
// The ways to leave or apply a dialog are separate classes, so a receiver can subscribe to one
// without getting the others.
class VEXDlgDiaOKNotification : public VEXClass<VEXDlgDiaOKNotification, VEXNotification> {};
class VEXDlgDiaCANCELNotification : public VEXClass<VEXDlgDiaCANCELNotification, VEXNotification> {};
class VEXDlgDiaCLOSENotification : public VEXClass<VEXDlgDiaCLOSENotification, VEXNotification> {};
class VEXDlgDiaAPPLYNotification : public VEXClass<VEXDlgDiaAPPLYNotification, VEXNotification> {};
class VEXDlgTabSelectNotification : public VEXClass<VEXDlgTabSelectNotification, VEXNotification> {};

// Controls
class VEXDlgPushBActivateNotification : public VEXClass<VEXDlgPushBActivateNotification, VEXNotification> {};
// VEXDlgPushButton::UserHold sends it once for each repeat, without an activation.
class VEXDlgPushBRepetitiveNotification : public VEXClass<VEXDlgPushBRepetitiveNotification, VEXNotification> {};
class VEXDlgChkBModifyNotification : public VEXClass<VEXDlgChkBModifyNotification, VEXNotification> {};
class VEXDlgChkBDoubleClickNotification : public VEXClass<VEXDlgChkBDoubleClickNotification, VEXNotification> {};
// Also the template argument of the exclusive switch beneath VEXDlgRadioButton.
class VEXDlgRadBModifyNotification : public VEXClass<VEXDlgRadBModifyNotification, VEXNotification> {};
class VEXDlgEditorModifyNotification : public VEXClass<VEXDlgEditorModifyNotification, VEXNotification> {};
class VEXDlgEditorFocusInNotification : public VEXClass<VEXDlgEditorFocusInNotification, VEXNotification> {};
class VEXDlgSpinnerModifyNotification : public VEXClass<VEXDlgSpinnerModifyNotification, VEXNotification> {};
// The direction lies in the class: up and down are subscribed to separately.
class VEXDlgSpinnerArrowUpNotification : public VEXClass<VEXDlgSpinnerArrowUpNotification, VEXNotification> {};
class VEXDlgSpinnerArrowDownNotification : public VEXClass<VEXDlgSpinnerArrowDownNotification, VEXNotification> {};
class VEXDlgSliderDragNotification : public VEXClass<VEXDlgSliderDragNotification, VEXNotification> {};
class VEXDlgSliderModifyNotification : public VEXClass<VEXDlgSliderModifyNotification, VEXNotification> {};
class VEXDlgComboSelectNotification : public VEXClass<VEXDlgComboSelectNotification, VEXNotification> {};
// VEXDlgSelectorList sends it from UserSelect, after the selection has changed; its SetSelect
// sends nothing.
class VEXDlgListSelectNotification : public VEXClass<VEXDlgListSelectNotification, VEXNotification> {};

// Menu items
class VEXDlgMenuIActivateNotification : public VEXClass<VEXDlgMenuIActivateNotification, VEXNotification> {};
// Radio items send it when turned off as well as when turned on, so it does not by itself tell the
// state.
class VEXDlgMenuIModifyNotification : public VEXClass<VEXDlgMenuIModifyNotification, VEXNotification> {};
