#pragma once

#include "VEXCommand.h"

class VEXStateCommand;

/// Keeps the panel and the handles of a command that runs beside others as that command says. The values that are set
/// here are kept for whoever asks. Visibility: 2 shown, 4 hidden; sensitivity: 8 enabled, 16 disabled.
class VEXKyDlgComponentCommandOper : public VEXClass<VEXKyDlgComponentCommandOper, VEXCommand> {
public:
  explicit VEXKyDlgComponentCommandOper(VEXStateCommand*);
  VEXKyDlgComponentCommandOper& operator=(const VEXKyDlgComponentCommandOper&);
  VEXKyDlgComponentCommandOper(const VEXKyDlgComponentCommandOper&) = default;

  HRESULT GetRequiredDialogBoxVisibility(unsigned long& value) const { return value = _dialogBoxVisibility, S_OK; }
  HRESULT SetRequiredDialogBoxVisibility(unsigned long value) { return _dialogBoxVisibility = value, S_OK; }
  HRESULT GetRequiredManipulatorsVisibility(unsigned long& value) const {
    return value = _manipulatorsVisibility, S_OK;
  }
  HRESULT SetRequiredManipulatorsVisibility(unsigned long value) { return _manipulatorsVisibility = value, S_OK; }
  HRESULT GetRequiredManipulatorsSensitivity(unsigned long& value) const {
    return value = _manipulatorsSensitivity, S_OK;
  }
  HRESULT SetRequiredManipulatorsSensitivity(unsigned long value) { return _manipulatorsSensitivity = value, S_OK; }

  // Updates apply what the command says. A failure: it doesn't run beside others.
  HRESULT UpdateDialogBoxVisibility();
  HRESULT UpdateManipulatorsVisibility();
  HRESULT UpdateManipulatorsSensitivity();

private:
  template <class Apply> HRESULT ForEachInteractor(Apply) const;

  VEXStateCommand* _command; // not owned
  unsigned long _manipulatorsVisibility = 2, _dialogBoxVisibility = 2, _manipulatorsSensitivity = 8;
};
