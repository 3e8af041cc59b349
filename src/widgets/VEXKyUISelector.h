#pragma once

#include "VEXCommandLink.h"
#include "VEXPHKUISelector.h"

/// A field for one feature that leads a state command: a click into it asks the father for the state in which the
/// feature is picked, a feature that was set for the state after that. States count from 1 as the command lists them.
class VEXKyUISelector : public VEXPHKUISelector {
public:
  VEXKyUISelector(VEXCommand* stateCommand, VEXDialog* parent, const VEXString& name, int targetState,
                  int stateAfterSet, std::uint64_t style1, std::uint64_t style2, VEXPHKUISelectorStyle,
                  VEXGuiContextualMenuData menu, VEXPHKUISelectionViewStyle, unsigned char option);

  void SelectCB(VEXCommand*, VEXNotification*, void*);
  virtual void SetFeature(const VEXISpecObject_var&, unsigned char flag, unsigned char send);
  virtual void SendNotif(VEXCommand* sender, VEXNotification* notification, void* data) {
    SelectCB(sender, notification, data);
  }

  /// Whether a state command is in another state than this one. Below 1 there is none, so it always is.
  static bool IsElsewhere(const VEXCommand* stateCommand, int state);
  /// Whether what people do in a field for this state changes its own elements. In another one it would be those of
  /// that; without a state there are no others.
  static bool IsFor(const VEXCommand* stateCommand, int state) {
    return state < 1 || !IsElsewhere(stateCommand, state);
  }

protected:
  void RemoveSelection() override {} // RemoveCB does, if the command comes to the state

private:
  void AskFor(int state);
  void RemoveCB(VEXCommand*, VEXNotification*, void*);

  const VEXCommandLink<> _stateCommand;
  int _targetState, _stateAfterSet;
};
