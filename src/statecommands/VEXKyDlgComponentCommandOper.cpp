/*
 * Passes the visibility and sensitivity that a command declares on to its dialog and to the
 * interactors of its components. Each update first asks the command for the interface that holds
 * the wanted state, then for its parallel command, which leads to the dialog or the components.
 * The state is read afresh on each call, and a command that lacks the first interface is left as
 * it is.
 */
#include "VEXKyDlgComponentCommandOper.h"

#include "VEXDialog.h"
#include "VEXIKyInteractor.h"
#include "VEXIKyParallelCommand.h"
#include "VEXIKyParallelCommandDialogBox.h"
#include "VEXIKyParallelCommandManipulator.h"
#include "VEXStateCommand.h"

namespace {

// The object must not be null. QueryInterface hands over a reference, which Take adopts without
// adding another; the answer is null if the interface is not supported.
template <class Interface> HRESULT Ask(VEXBaseUnknown* object, VEXVar<Interface>& answer) {
  void* found = nullptr;
  const HRESULT result = object->QueryInterface(Interface::ClassId(), &found);
  answer = VEXBaseUnknown_var::Take(static_cast<VEXBaseUnknown*>(found));
  return result;
}

} // namespace

VEXKyDlgComponentCommandOper::VEXKyDlgComponentCommandOper(VEXStateCommand* command)
    : VEXClass(nullptr, "VEXKyDlgComponentCommandOper"), _command(command) {}

// The command pointer is shared, not copied: both objects then act on the same command.
VEXKyDlgComponentCommandOper& VEXKyDlgComponentCommandOper::operator=(const VEXKyDlgComponentCommandOper& other) {
  _command = other._command;
  _manipulatorsVisibility = other._manipulatorsVisibility;
  _dialogBoxVisibility = other._dialogBoxVisibility;
  _manipulatorsSensitivity = other._manipulatorsSensitivity;
  return *this;
}

HRESULT VEXKyDlgComponentCommandOper::UpdateDialogBoxVisibility() {
  if (!_command)
    return E_FAIL;
  VEXIKyParallelCommandDialogBox_var box;
  if (const HRESULT result = Ask(_command, box); !box)
    return result;
  // Stands unless the box writes another value.
  unsigned long visibility = VEXDlgShow;
  box->GetVisibility(visibility);
  VEXIKyParallelCommand_var parallel;
  const HRESULT result = Ask(_command, parallel);
  VEXDialog* dialog = nullptr;
  if (parallel)
    parallel->GetDialog(dialog);
  // Values other than show and hide leave the dialog as it is.
  if (dialog && (visibility == VEXDlgShow || visibility == VEXDlgHide))
    dialog->SetVisibility(visibility);
  return result;
}

/// The answer is that of the last question.
template <class Apply> HRESULT VEXKyDlgComponentCommandOper::ForEachInteractor(Apply apply) const {
  // Callers check _command first, as Ask needs an object. A null component is passed over and
  // leaves the result alone. If the first of two components has an interactor and the second has
  // none, the first is still changed, yet the result is that of the second question.
  VEXIKyParallelCommand_var parallel;
  HRESULT result = Ask(_command, parallel);
  VEXListPtrVEXCommand components;
  if (parallel)
    parallel->GetComponents(components);
  for (VEXCommand* component : components) {
    VEXIKyInteractor_var interactor;
    if (component)
      result = Ask(component, interactor);
    if (interactor)
      apply(*interactor);
  }
  return result;
}

HRESULT VEXKyDlgComponentCommandOper::UpdateManipulatorsVisibility() {
  if (!_command)
    return E_FAIL;
  VEXIKyParallelCommandManipulator_var manipulators;
  if (const HRESULT result = Ask(_command, manipulators); !manipulators)
    return result;
  unsigned long visibility = VEXDlgShow;
  manipulators->GetVisibility(visibility);
  return ForEachInteractor([visibility](VEXIKyInteractor& interactor) {
    // Show gives mode 1 and hide gives 0; any other value changes no interactor.
    if (visibility == VEXDlgShow || visibility == VEXDlgHide)
      interactor.SetShowMode(visibility == VEXDlgShow);
  });
}

HRESULT VEXKyDlgComponentCommandOper::UpdateManipulatorsSensitivity() {
  if (!_command)
    return E_FAIL;
  VEXIKyParallelCommandManipulator_var manipulators;
  if (const HRESULT result = Ask(_command, manipulators); !manipulators)
    return result;
  unsigned long sensitivity = VEXDlgEnable;
  manipulators->GetSensitivity(sensitivity);
  return ForEachInteractor([this, sensitivity](VEXIKyInteractor& interactor) {
    // Two separate tests, so a value that is neither enable nor disable leaves the interactors
    // untouched.
    if (sensitivity == VEXDlgEnable)
      interactor.Enable(this, nullptr);
    else if (sensitivity == VEXDlgDisable)
      interactor.Disable(this, nullptr);
  });
}
