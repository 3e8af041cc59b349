// Shapes that can't be edited as they are become polynomial splines, in a panel of their own.

#include "VEXDiaNoEngine.h"
#include "VEXDlgDialog.h"
#include "VEXIAlias.h"
#include "VEXKyApproxManager.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyElementCells.h"
#include "VEXKyEndComponent.h"
#include "VEXKyErrorManager.h"
#include "VEXKyModelServices.h"
#include "VEXKyToldErrors.h"

// Takes a conversion from the request to its end. A request notes its flags and sets the value of
// _approximationAgent, which leads the command into the approximation state; there Convert hands
// the bodies to an approximation manager, whose notifications keep _results up to date. Setting
// the agent's value once more is the sign to leave, and on the way out the results are written
// into features or become new datums. _conversionState is 1 while results wait to be taken, and
// _results and _toConvert belong together by position.
unsigned char VEXKyBaseStateCommand::RunObjectsConversion(VEXListValVEXISpecObject_var* excluded, int mode, int flags) {
  _conversionMode = mode;
  _conversionFlags = flags;
  _excludedFromConversion = excluded ? *excluded : VEXListValVEXISpecObject_var();
  _createdDatumCount = 0;
  if (_approximationAgent)
    _approximationAgent->SetValuation();
  return 1;
}

// Meanwhile

void VEXKyBaseStateCommand::Convert(const VEXListPtrVEXBody& bodies) {
  _conversionState = 1;
  StartOfConversion();
  VEXKyEndComponent(_approximationManager);
  _approximationManager = new VEXKyApproxManager(this, 0, GetTopData());
  const VEXVar<VEXKyApproxManager> manager = _approximationManager;
  manager->SetKeepCheckSensitivity(VEXDlgEnable);
  // The bodies come in the order of _toConvert, and TakeOverResults relies on it to find the
  // feature for a result.
  manager->SetElementsToConvert(bodies, VEXListPtrVEXCell());
  manager->SetVisibility(VEXKyApproxManager::Shown, 0);
  manager->SetPanelVisibility(VEXDlgShow);
  manager->Set3DConversionCheckState(_conversionFlags & In3D ? VEXDlgCheck : VEXDlgUncheck);
  if ((_conversionFlags & In3D) && (_conversionFlags & Unasked)) {
    manager->SetVisibility(VEXKyApproxManager::Hidden, 0);
    manager->SetAutoRunMode();
  }
  manager->Set3DConversionCheckSensitivity(VEXDlgDisable);
  AddAnalyseNotificationCB(manager, manager->GetDiaOKNotification(), &VEXKyBaseStateCommand::CallbackOKConversion);
  AddAnalyseNotificationCB(manager, manager->GetDiaCANCELNotification(),
                           &VEXKyBaseStateCommand::CallbackCANCELConversion);
  AddAnalyseNotificationCB(manager, manager->GetApproxModifyNotification(),
                           &VEXKyBaseStateCommand::CallbackConversionModification);
  if (_agentFlags & Isolates)
    manager->SetIsolateMode(1);
  manager->Run();
  _approximationRunMode = manager->GetRunModeConvertion();
  TakeResults();
  // Mode 1 doesn't wait for people, so the value that leads out of the state is set here.
  // Otherwise EndApproximation sets it, and only for mode 0, so that it isn't set twice.
  if (_approximationRunMode != 1)
    return; // its panel tells when it goes on
  manager->SetPanelVisibility(VEXDlgHide);
  _approximationAgent->SetValuation();
}

/// The manager leaves former results to the command.
void VEXKyBaseStateCommand::TakeResults() {
  const VEXListPtrVEXBody bodies = _approximationManager->GetListOfBodies();
  // A body that the manager still lists must not go when the old temporaries are cleared. With A
  // and B before and B and C now, B is kept, A goes, and B and C get new temporaries.
  for (VEXTemporary<VEXBody>& former : _results)
    if (bodies.Locate(former))
      former.Keep();
  _results.clear();
  for (VEXBody* body : bodies)
    _results.emplace_back(body, 1);
}

void VEXKyBaseStateCommand::EndApproximation() {
  if (!_approximationManager)
    return;
  _approximationRunMode = _approximationManager->GetRunModeConvertion();
  VEXKyEndComponent(_approximationManager);
  ShowPanels(); // people may have closed the command's meanwhile
  if (_approximationRunMode == 0 && _approximationAgent)
    _approximationAgent->SetValuation();
}

void VEXKyBaseStateCommand::CallbackOKConversion(VEXCommand*, VEXNotification*, void*) { EndApproximation(); }

void VEXKyBaseStateCommand::CallbackCANCELConversion(VEXCommand*, VEXNotification*, void*) {
  // Set before EndApproximation, which may open the way to StateApproximationOff, where TakeOver
  // reads it.
  _isConversionCancelled = 1;
  EndApproximation();
  GiveUpDatums();
}

void VEXKyBaseStateCommand::CallbackConversionModification(VEXCommand*, VEXNotification*, void*) {
  if (_approximationManager)
    TakeResults();
}

/// The datums that this conversion has made.
void VEXKyBaseStateCommand::GiveUpDatums() {
  if (!_createdDatumCount || _createdDatums.Size() < _createdDatumCount)
    return;
  // This conversion's datums are the last of the list, so they go from the end: with 5 in the list
  // and a count of 2, the fifth and the fourth are deleted and 3 older ones stay.
  for (; _createdDatumCount > 0; --_createdDatumCount) {
    if (const VEXISpecObject_var datum = _createdDatums[_createdDatums.Size()]; datum && _datumFactory)
      _datumFactory->Delete(datum);
    _createdDatums.RemovePosition(_createdDatums.Size());
  }
  _results.clear();
  _conversionResult = 1;
  // With 0, StateApproximationOff has nothing left to take over.
  _conversionState = 0;
}

// The way out

unsigned char VEXKyBaseStateCommand::StateApproximationOff(void*) {
  // Without this the agent would still have its value, and the transition into the approximation
  // would hold again at once.
  _approximationAgent->InitializeAcquisition();
  // Read and reset in one step, so that results are taken over once at most. It is 0 already if
  // nothing had to be converted or the datums were given up.
  if (std::exchange(_conversionState, 0)) {
    const bool isTaken = VEXKyTellErrors([this] { TakeOverResults(); });
    _results.clear();
    if (!isTaken)
      TakeBackConversion();
    else if (_createdDatumCount)
      AnnounceConverted();
  }
  // Also done when nothing was converted, as the preparation may have made copies and datums of
  // its own.
  for (const auto& [former, present] : _replacements)
    _originals.NoteCopy(present, former);
  LeaveConversion();
  return 1;
}

void VEXKyBaseStateCommand::LeaveConversion() {
  // If an override fails, the base version still ends the manager.
  if (!VEXKyTellErrors([this] { EndOfConversion(); }))
    VEXKyBaseStateCommand::EndOfConversion();
}

/// People are back where they were before.
void VEXKyBaseStateCommand::TakeBackConversion() {
  _conversionResult = 0;
  RequestLocalUndo(1);
}

void VEXKyBaseStateCommand::TakeOverResults() {
  // With differing counts no result can be matched to its feature for certain, so none is taken.
  if (_results.size() != _toConvert.size() || !_datumFactory)
    return;
  for (std::size_t i = 0; i < _results.size(); ++i)
    TakeOver(_results[i], _toConvert[i]);
  _toConvert.clear();
}

void VEXKyBaseStateCommand::TakeOver(VEXTemporary<VEXBody>& result, const Converted& converted) {
  VEXCell* const cell = result ? VEXKyFacesOrEdges(result)[1] : nullptr;
  // After a cancel, an element that was there before keeps its shape; one made from a cell can
  // still take its result.
  if (!cell || !converted.feature || (!converted.isFromCell && _isConversionCancelled))
    return;
  RetrieveSubElements();
  _geometryModified = 1;
  VEXBody* const body = result;
  VEXISpecObject_var feature = converted.feature;
  // An element made from a cell is already the command's own and gets the new shape. Another one
  // stays as it is, and a datum stands in for it.
  if (converted.isFromCell) {
    WriteInto(feature, result);
  } else {
    feature = _datumFactory->CreateDatum("", result, 1, 1);
    if (!feature)
      return;
    result.Keep();
    _replacements.push_back({_originalFeatures[converted.index], feature});
    _createdDatums.Append(feature);
    ++_createdDatumCount;
  }
  AddElementToCSO(feature, body, cell, cell->GetDimension());
}

void VEXKyBaseStateCommand::AnnounceConverted() {
  const bool isIn3D = _conversionFlags & In3D, isSeveral = _createdDatumCount > 1;
  if (!isSeveral && isIn3D && (_conversionFlags & Unasked) && GetResponceFromCPWarning() == -1)
    return;
  // In mode 1 the panel was hidden without waiting for an OK, so this is where people can refuse.
  Announce(isSeveral ? ErrorType::NewDatumsCreated
           : isIn3D  ? ErrorType::ANewDatumCreatedBecauseOfNot3DNupbs
                     : ErrorType::ANewDatumCreatedBecauseOfNotNupbs,
           _approximationRunMode == 1);
}

/// Tells of new elements. Who doesn't want them is back where he was before.
void VEXKyBaseStateCommand::Announce(ErrorType what, bool mayRefuse) {
  const bool isQuestion = GetResponceFromCPWarning() == -1;
  const VEXIAlias_var named = _createdDatumCount == 1 ? _createdDatums[_createdDatums.Size()] : nullptr;
  const VEXUnicodeString name = named ? named->GetAlias() : "";
  int answer = 0;
  const VEXKyErrorManager told(isQuestion && mayRefuse ? 2 : 1, what, named ? &name : nullptr, MessageType::Information,
                               answer);
  if (isQuestion && answer == 2)
    TakeBackConversion();
}

void VEXKyBaseStateCommand::EndOfConversion() { VEXKyEndComponent(_approximationManager); }

// Back and forth

/// A conversion that still waits for its panel is over.
unsigned char VEXKyBaseStateCommand::UndoConversion(void*) {
  if (_approximationAgent)
    _approximationAgent->InitializeAcquisition();
  // A finished conversion has 0 here, and undoing it needs no more than the reset of the agent.
  if (_conversionState) {
    VEXDiaNoEngine::GetNoEngine()->KeepUndone(); // with what was made for it
    _conversionState = _conversionResult = 0;
    _toConvert.clear();
    LeaveConversion();
    _results.clear();
  }
  return 1;
}

/// A conversion that was never finished is not begun again: it leads back at once.
unsigned char VEXKyBaseStateCommand::RedoConversion(void*) {
  if (!_approximationAgent)
    return 1;
  if (GetCurrentState() && GetCurrentState()->GetName() == ApproximationState)
    _approximationAgent->SetValuation();
  else
    _approximationAgent->InitializeAcquisition();
  return 1;
}
