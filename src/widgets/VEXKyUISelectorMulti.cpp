/*
 * Ties a field for several features, with its list panel and context menu, to the states of a
 * command. Clearing, removing and replacing first ask for this field's state through Lead, and are
 * dropped or undone if the command stays in another. The command is then offered the change
 * through Tell; if it doesn't take it, the field falls back on its agent, or remembers the feature
 * to be replaced until SetFeatureList brings the new one. The added menu items start commands by
 * way of the father.
 */
#include "VEXKyUISelectorMulti.h"

#include "VEXDlgSeparatorItem.h"
#include "VEXIKyFeature.h"
#include "VEXKyCurveItem.h"
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXKyModelServices.h"
#include "VEXKyTransitionNotification.h"
#include "VEXKyUISelector.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr const char* Catalogue = "VEXKyUISelectorMulti";
// Callback data that marks events from the lines of the list, so that ContextualMenuActivation
// fills the list's menu and not the field's.
constexpr int MenuOfList = 2;

VEXSO_var MakeSet(const VEXListValVEXISpecObject_var& features) {
  const auto set = VEXSO_var::Take(new VEXSO);
  // The features count from 1 and are added from the last to the first; an empty list gives an
  // empty set.
  for (int i = features.Size(); i >= 1; --i)
    set->AddElement(VEXPathElement_var::Take(BuildPathFromSpec(features[i])), 1);
  return set;
}

} // namespace

VEXKyUISelectorMulti::VEXKyUISelectorMulti(VEXCommand* stateCommand, VEXDialog* parent, const VEXString& name,
                                           int targetState, int stateAfter, std::uint64_t style1, std::uint64_t style2,
                                           VEXPHKUISelectorStyle style, VEXGuiContextualMenuData menu,
                                           VEXPHKUISelectionViewStyle view, unsigned char option)
    : VEXPHKUISelectorMulti(parent, name, style1, style2, style, menu, view, option, 1, 1, 1),
      _stateCommand(stateCommand), _targetState(targetState), _stateAfter(stateAfter) {
  SetListSelectorTitle("List");
  if (VEXDlgSelectorList* editor = GetEditor())
    AddAnalyseNotificationCB(editor, GetSelectNotification(), &VEXKyUISelectorMulti::SelectCB);
  AddAnalyseNotificationCB(this, GetRemoveNotification(), &VEXKyUISelectorMulti::ClearSelection);
  // The list and its control may each be missing; then the field works without this callback.
  const VEXPHKUISelectorList* list = GetPHKSelectorList();
  if (VEXDlgSelectorList* lines = list ? list->GetControl() : nullptr)
    AddAnalyseNotificationCB(lines, lines->GetListSelectNotification(), &VEXKyUISelectorMulti::ContextualMenuActivation,
                             VEXDataOfInt(MenuOfList));
}

// The command

void VEXKyUISelectorMulti::AskFor(int state) {
  auto* transition = Event<VEXKyTransitionNotification>();
  transition->SetValue(state);
  SendNotification(GetFather(), transition);
}

void VEXKyUISelectorMulti::SelectCB(VEXCommand*, VEXNotification*, void*) {
  if (VEXKyUISelector::IsElsewhere(_stateCommand, _targetState))
    AskFor(_targetState);
}

/// To the state of this field. False: the command may not leave another one, whose elements it would change.
bool VEXKyUISelectorMulti::Lead() {
  // The state is asked for first and checked afterwards, since the father may leave the command
  // where it is. SelectCB doesn't use its arguments, so nulls will do.
  SelectCB(nullptr, nullptr, nullptr);
  return VEXKyUISelector::IsFor(_stateCommand, _targetState);
}

/// Tells the command that it leads. True: that has taken it.
template <class Notification> bool VEXKyUISelectorMulti::Tell(const std::function<void(Notification&)>& fill) {
  VEXCommand* const command = _stateCommand;
  // False without a command, or with one that is ending, so the caller goes on as if the event
  // hadn't been taken.
  if (!command || command->IsEnding())
    return false;
  auto* event = Event<Notification>();
  // Events without details come with no function, and calling an empty one would throw.
  if (fill)
    fill(*event);
  bool isTaken = false;
  RunAsDelivery([&] { isTaken = command->Receive(this, event); });
  return isTaken;
}

// Features

VEXListValVEXISpecObject_var VEXKyUISelectorMulti::GetFeatures() const {
  VEXListValVEXISpecObject_var features;
  if (const VEXPHKUISelectorList* list = GetPHKSelectorList())
    list->GetFeatures(features);
  return features;
}

void VEXKyUISelectorMulti::SetFeature(const VEXISpecObject_var& feature, unsigned char flag, unsigned char send) {
  VEXPHKUISelectorMulti::SetFeature(feature, flag, "");
  // While the panel is open, features can be added without moving the command on.
  // ClosePanelFeatureList asks for that state once, at the end.
  if (!_isOpen && send == 1)
    AskFor(_stateAfter);
}

void VEXKyUISelectorMulti::SetFeatureList(const VEXListValVEXISpecObject_var& given, unsigned char flag,
                                          unsigned char send) {
  // A copy, since the replaced feature may be taken out of it.
  VEXListValVEXISpecObject_var features = given;
  // Both members are reset before anything else, so a replacement counts for one call only and
  // isn't met again by what runs further down.
  const bool isReplacing = std::exchange(_isReplacing, false);
  const VEXISpecObject_var replaced = std::exchange(_replaced, VEXISpecObject_var());
  if (isReplacing && features.Size() > 1) // alone it was picked again in its own place
    features.RemoveValue(replaced);
  // Say A is being replaced. Given A and B, only B is left by now: A alone leaves the field, and B
  // joins the rest. Given A, B and C, two are left: the field is emptied and holds B and C
  // afterwards. Given just A, it is removed and set again.
  if (isReplacing && features.Size() == 1)
    RemoveFeature(replaced);
  else
    RemoveAllFeatures();
  RunAsDelivery([&] { // who hears of the first one may end the field
    for (const VEXISpecObject_var& feature : features)
      SetFeature(feature, flag, send);
  });
}

void VEXKyUISelectorMulti::ClearSelection(VEXCommand*, VEXNotification*, void*) {
  if (!Lead())
    return;
  // Empties the field before the command is told, and also ends a replacement that is still
  // waiting, as SetFeatureList resets it.
  SetFeatureList({}, 1, 0);
  VEXMmuIntraPartAgent* agent = _agent;
  if (Tell<VEXKyDlgSelectorClearEventNotification>() || !agent)
    return;
  // Reached only if the command hasn't taken the event and there is an agent, which is then reset
  // and accepted in its place.
  agent->InitializeAcquisition();
  agent->Accept();
}

// The list

void VEXKyUISelectorMulti::SetEditPushButton(unsigned char show) {
  if (!show)
    GetFrame()->ResetAttachment(GetPushButton());
}

void VEXKyUISelectorMulti::SetVisibleTextWidth(int width) {
  if (VEXDlgSelectorList* editor = GetEditor())
    editor->SetVisibleTextWidth(width);
}

void VEXKyUISelectorMulti::OpenPanelFeatureList(VEXCommand* sender, VEXNotification* notification, void* data) {
  // Set before the command is told, so that a feature it sets in answer doesn't move it on to the
  // state after.
  _isOpen = true;
  if (Lead())
    Tell<VEXKyDlgSelectorOpenEventNotification>();
  // The father hears of it and the panel opens even if the command stayed in another state.
  SendNotification(GetFather(), notification);
  VEXPHKUISelectorMulti::OpenPanelFeatureList(sender, notification, data);
}

void VEXKyUISelectorMulti::ClosePanelFeatureList(VEXCommand* sender, VEXNotification* notification, void* data) {
  // The base class closes the panel while _isOpen still holds, so features set on the way don't
  // each ask for the state after. The single request follows below.
  VEXPHKUISelectorMulti::ClosePanelFeatureList(sender, notification, data);
  _isOpen = false;
  Tell<VEXKyDlgSelectorCloseEventNotification>();
  AskFor(_stateAfter);
  SendNotification(GetFather(), notification);
}

void VEXKyUISelectorMulti::RemoveElementFromList(VEXCommand* sender, VEXNotification* notification, void* data) {
  // A replacement that was waiting is given up, as its feature may be among those that go now.
  _isReplacing = false;
  // Holds all the features at first; those that stay are taken out further down. With A, B and C
  // before and A and C after, B is left.
  VEXListValVEXISpecObject_var removed = GetFeatures();
  VEXPHKUISelectorMulti::RemoveElementFromList(sender, notification, data);
  const VEXListValVEXISpecObject_var kept = GetFeatures();
  // The base class has already changed the list, so the former features are put back if the
  // command stays in another state.
  if (!Lead())
    return SetFeatures(removed);
  // The command is told what stays, whereas the agent below gets what went.
  if (Tell<VEXKyDlgSelectorRemoveElemEventNotification>([&](auto& event) { event.SetListOfSpecToKeep(kept); }))
    return;
  for (const VEXISpecObject_var& one : kept)
    removed.RemoveValue(one);
  VEXMmuIntraPartAgent* agent = _agent;
  if (!agent)
    return;
  // If nothing has gone, the agent is accepted without a new set of values.
  if (!removed.Size())
    return agent->Accept();
  agent->SetListOfValues(MakeSet(removed));
  agent->SetValuation();
}

/// What comes instead is picked next.
void VEXKyUISelectorMulti::ReplaceElementFromList(VEXCommand*, VEXNotification*, void*) {
  const VEXPHKUISelectorList* list = GetPHKSelectorList();
  const std::vector<int> selected = list ? list->GetSelectedPositions() : std::vector<int>();
  const int position = selected.empty() ? 0 : selected.front() + 1;
  if (!Lead())
    return;
  // A command that takes the event sees to the replacement itself. Otherwise the feature is
  // remembered, and the next SetFeatureList puts the new one in its place.
  _isReplacing = !Tell<VEXKyDlgSelectorReplaceElemEventNotification>(
      [position](auto& event) { event.SetReplacedElementPosition(static_cast<unsigned>(position)); });
  _replaced = _isReplacing ? GetFeatures()[position] : VEXISpecObject_var();
}

// The menu

const char* VEXKyUISelectorMulti::GetResourceFilename(int level) const {
  // Level 0 is this class's catalogue; a higher level goes to the base class less one, so 1 here
  // is 0 there.
  return level == 0 ? Catalogue : VEXPHKUISelectorMulti::GetResourceFilename(level - 1);
}

void VEXKyUISelectorMulti::SetContextualMenu(VEXGuiContextualMenuData menu) {
  // Once set, the flag stays set, whatever menu is given later. It keeps ContextualMenuActivation
  // from adding its own item for clearing.
  _hasRemoveItem |= VEXGuiContextualMenuData(nullptr, "VEXPHKRemoveMenu", "", "", "") & menu;
  VEXGuiCommandStackFrame::SetContextualMenu(menu);
  if (VEXPHKUISelectorList* list = GetPHKSelectorList())
    list->SetContextualMenu(menu);
}

void VEXKyUISelectorMulti::ContextualMenuActivation(VEXCommand* sender, VEXNotification* notification, void* data) {
  // The base class has its turn first; the items below are then added to the menu.
  VEXPHKUISelectorMulti::ContextualMenuActivation(sender, notification, data);
  const VEXPHKUISelectorList* list = GetPHKSelectorList();
  VEXDlgContextualMenu* menu = GetContextualMenu();
  // From the list it is the menu of the list's control that is filled; without a control there is
  // none, and nothing is added.
  if (list && VEXIntOfData(data) == MenuOfList)
    menu = list->GetControl() ? list->GetControl()->GetContextualMenu() : nullptr;
  if (!menu)
    return;
  const VEXISpecObject_var selected = GetFeature();
  const VEXUnicodeString type = selected ? selected->GetType() : VEXUnicodeString();
  // Says that a separator is due before the next curve item. AddCtxItem takes it by reference and
  // sets it to 0 when it draws the line, so two curve items in a row get one separator and not
  // two.
  int separatorPending = selected ? 1 : 0;
  if (GetFeatures().Size() && !_hasRemoveItem) {
    auto* clear = new VEXDlgPushItem(menu, "ClearSelection");
    clear->SetTitle(VEXMsgCatalog::BuildMessage(Catalogue, "ClearSelection"));
    AddAnalyseNotificationCB(clear, clear->GetMenuIActivateNotification(), &VEXKyUISelectorMulti::ClearSelection);
    separatorPending = 1;
  }
  for (const int item : {VEXKyCurveItem::IsoparamCurve, VEXKyCurveItem::Curve3D}) {
    const VEXKyCurveItem curve = VEXKyCurveItem::Get(item);
    AddCtxItem(curve.data, type, curve.type, curve.name, curve.icon, selected ? 1 : 0, separatorPending, menu, item);
  }
}

void VEXKyUISelectorMulti::AddCtxItem(VEXKyContextualMenuData data, const VEXUnicodeString& selectedType,
                                      const VEXUnicodeString& itemType, const VEXUnicodeString& itemName,
                                      VEXString icon, int featureSelected, int& separatorPending,
                                      VEXDlgContextualMenu* menu, int item) {
  // Has to come before the separator: an item that the mask leaves out doesn't use it up, so the
  // next one still gets it, and without curve items no line is drawn here.
  if (!menu || !(data & _mask))
    return;
  if (std::exchange(separatorPending, 0) == 1)
    new VEXDlgSeparatorItem(menu, "Separator", 0x40000);
  const auto add = [&](const char* verb, auto reaction) {
    VEXDlgPushItem* push = VEXKyCurveItem::AddTo(menu, Catalogue, verb, itemName, icon);
    // The item number travels as callback data, from which ContextualCallBack looks up the curve
    // again.
    AddAnalyseNotificationCB(push, push->GetMenuIActivateNotification(), reaction, VEXDataOfInt(item));
  };
  // Editing is offered only if the selected feature is of this item's type, creating whatever is
  // selected.
  if (featureSelected && selectedType == itemType)
    add("Edit.", &VEXKyUISelectorMulti::ContextualCallBackEdit);
  add("Create.", &VEXKyUISelectorMulti::ContextualCallBack);
}

void VEXKyUISelectorMulti::ContextualCallBack(VEXCommand*, VEXNotification*, void* item) {
  const VEXKyCurveItem curve = VEXKyCurveItem::Get(VEXIntOfData(item));
  // Kept in a member because StartCommand passes on its address; a local one would be gone once
  // this callback returns.
  _creation = VEXGuiCommandStackInfo(VEXGuiCommandStackInfo::Creation, nullptr, curve.type, curve.name);
  StartCommand(_creation);
}

void VEXKyUISelectorMulti::ContextualCallBackEdit(VEXCommand*, VEXNotification*, void*) {
  const VEXISpecObject_var selected = GetFeature();
  // Stops if nothing is selected or the selected feature doesn't have this interface.
  if (!VEXIKyFeature_var(selected))
    return;
  _edition = VEXGuiCommandStackInfo(VEXGuiCommandStackInfo::Edition, selected, "", "");
  StartCommand(_edition);
}

void VEXKyUISelectorMulti::StartCommand(VEXGuiCommandStackInfo& info) {
  // The notification refers to the caller's info by pointer, so that info must live on after this
  // call and not be overwritten while it is in use.
  SendNotification(GetFather(), new VEXGuiCommandStackNotification(&info, 1));
}
