#pragma once

#include "VEXCommandLink.h"
#include "VEXGuiCommandStackNotification.h"
#include "VEXKyContextualMenuData.h"
#include "VEXMmuIntraPartAgent.h"
#include "VEXPHKUISelectorMulti.h"

/// A field for several features that leads a state command, as VEXKyUISelector does for one. The command hears of what
/// people do in its list by the same events as from a VEXKyDlgMultiSelector. If it takes none of them, what was removed
/// goes to the agent with which it picks. From the menu people can empty the field, and make or edit curves.
class VEXKyUISelectorMulti : public VEXPHKUISelectorMulti {
public:
  VEXKyUISelectorMulti(VEXCommand* stateCommand, VEXDialog* parent, const VEXString& name, int targetState,
                       int stateAfter, std::uint64_t style1, std::uint64_t style2, VEXPHKUISelectorStyle,
                       VEXGuiContextualMenuData menu, VEXPHKUISelectionViewStyle, unsigned char option);

  // The command
  void SetTargetState(int state) { _targetState = _stateAfter = state; }
  void SetActiveStateAgent(VEXMmuIntraPartAgent* agent) { _agent = agent; } // stays the command's
  void SelectCB(VEXCommand*, VEXNotification*, void*);
  virtual void SendNotif(VEXCommand* sender, VEXNotification* notification, void* data) {
    SelectCB(sender, notification, data);
  }

  // Features
  virtual void SetFeature(const VEXISpecObject_var&, unsigned char flag, unsigned char send); // adds it
  /// In place of all, in this order. A single one after "Replace" comes only in place of the one replaced, if the
  /// command has not heard of that.
  virtual void SetFeatureList(const VEXListValVEXISpecObject_var&, unsigned char flag, unsigned char send);
  virtual void ClearSelection(VEXCommand*, VEXNotification*, void*);

  // The list
  void GetMultiSelectionBagOpenState(int& open) const { open = _isOpen; }
  void CloseMultiBag() { // silently
    VEXPHKUISelectorMulti::ClosePanelFeatureList(nullptr, nullptr, nullptr);
    _isOpen = false;
  }
  void SetEditPushButton(unsigned char show); // 0: the button that opens the list goes
  void SetVisibleTextWidth(int width);
  void OpenPanelFeatureList(VEXCommand*, VEXNotification*, void*) override;
  void ClosePanelFeatureList(VEXCommand*, VEXNotification*, void*) override;
  void RemoveElementFromList(VEXCommand*, VEXNotification*, void*) override;
  void ReplaceElementFromList(VEXCommand*, VEXNotification*, void*) override;

  // The menu
  const char* GetResourceFilename(int level) const override;
  void SetMenu(VEXKyContextualMenuData mask) {
    _mask = mask;
  } // items that it offers: 1 isoparametric curve, 2 3D curve
  void SetContextualMenu(VEXGuiContextualMenuData menu) override;
  void ContextualMenuActivation(VEXCommand*, VEXNotification*, void*) override;
  void AddCtxItem(VEXKyContextualMenuData data, const VEXUnicodeString& selectedType, const VEXUnicodeString& itemType,
                  const VEXUnicodeString& itemName, VEXString icon, int featureSelected, int& separatorPending,
                  VEXDlgContextualMenu* menu, int item);
  void ContextualCallBack(VEXCommand*, VEXNotification*, void* item);
  void ContextualCallBackEdit(VEXCommand*, VEXNotification*, void*);

protected:
  void RemoveSelection() override {} // ClearSelection does, if the command comes to the state

private:
  void AskFor(int state);
  bool Lead();
  template <class Event> bool Tell(const std::function<void(Event&)>& fill = {});
  VEXListValVEXISpecObject_var GetFeatures() const;
  void StartCommand(VEXGuiCommandStackInfo&);

  const VEXCommandLink<> _stateCommand;
  int _targetState, _stateAfter;
  bool _isOpen = false;
  VEXCommandLink<VEXMmuIntraPartAgent> _agent;
  bool _isReplacing = false; // until the next list is set
  VEXISpecObject_var _replaced;
  VEXKyContextualMenuData _mask{0};
  bool _hasRemoveItem = false; // of the host
  VEXGuiCommandStackInfo _creation{VEXGuiCommandStackInfo::Creation, nullptr, "", ""};
  VEXGuiCommandStackInfo _edition{VEXGuiCommandStackInfo::Creation, nullptr, "", ""};
};
