// What all states of a command have in common: its ends, the edition of analyses, the way into a conversion.

#include "VEXApplicationFrame.h"
#include "VEXDlgDialog.h"
#include "VEXFrmEditor.h"
#include "VEXGmoInputDescriptionSwitch.h"
#include "VEXIEdit.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXIKyEditableFeature.h"
#include "VEXIMf3DBehavior.h"
#include "VEXIUpdateError.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyFeatureEditionAgent.h"
#include "VEXKyToldErrors.h"
#include "VEXKyUpdateFeatures.h"
#include "VEXMsgCatalog.h"
#include "VEXObject.h"

namespace {

// Gives the states of a command their common ways out. Init makes the agents that _agentFlags ask
// for, and BuildGraph has to come after it, as it wires the agents it finds: OK and cancel to the
// end, a picked feature back to the same state, the approximation there and back. Exit passes the
// panel's answer to LeaveByOK, which may refuse to end, or to LeaveByCancel. Cancel cleans up and
// puts back what editing had changed; for some notifications it runs Exit as a cancel first.
constexpr std::uint64_t Kept = 0x20, EndsForGood = 0x40;

/// The editor that the workbench has for what stands in an object of this type.
VEXIEdit_var FindEditorOfWorkbench(VEXPathElement& path) {
  // From the leaf, the next object up is the one in which the element stands.
  path.InitToLeafObject();
  const VEXBaseUnknown* father = path.NextFatherObject();
  VEXApplicationFrame* const frame = VEXApplicationFrame::GetFrame();
  const VEXFrmWorkbench* workbench = frame ? frame->GetCurrentWorkbench() : nullptr;
  if (!father || !workbench || workbench->GetName().IsEmpty())
    return {};
  // A father of type A in workbench B gives "A_B". If an object of that type has no VEXIEdit, the
  // result is null, which EditFeature checks.
  const VEXString type = VEXString(father->IsA()) + "_" + workbench->GetName();
  return VEXBaseUnknown_var::Take(new VEXObject(type.ConvertToChar()));
}

void Open(VEXIEdit& editor, VEXPathElement* path) {
  VEXCommand* const command = editor.Activate(path);
  if (VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance(); selector && command)
    selector->StartCommand(command);
}

/// The path for which such an editor was opened last, by whatever command. Never destroyed: its end would come after
/// that of the documents.
VEXPathElement_var& LastEditedPath() {
  static auto& path = *new VEXPathElement_var;
  return path;
}

} // namespace

// Agents

VEXDialogAgent_var VEXKyBaseStateCommand::MakePanelAgent(const char* suffix) const {
  return VEXDialogAgent_var::Take(new VEXDialogAgent(GetName() + suffix, 16, VEXCommandMsgUndefined));
}

// An agent that exists already is kept and still connected to the panel. Without a panel the
// agents are connected to nothing here.
void VEXKyBaseStateCommand::Init() {
  _readablePanel = _panel;
  if ((_agentFlags & WithOKAndCancel) && !_okAgent)
    _okAgent = MakePanelAgent("_OKAgent");
  if ((_agentFlags & WithOKAndCancel) && !_cancelAgent)
    _cancelAgent = MakePanelAgent("_CANCELAgent");
  if (_panel && _okAgent)
    _okAgent->AcceptOnNotify(_panel, _panel->GetDiaOKNotification());
  if (_panel && _cancelAgent) {
    _cancelAgent->AcceptOnNotify(_panel, _panel->GetDiaCANCELNotification());
    // Closing the window counts as a cancel.
    _cancelAgent->AcceptOnNotify(_panel, _panel->GetWindCloseNotification());
  }
  if ((_agentFlags & WithEditFeatureAgent) && !_editFeatureAgent) {
    _editFeatureAgent = new VEXKyFeatureEditionAgent("VEXKyBaseStateCommand_EditFeature");
    _editFeatureAgent->SetElementType(VEXIKyDynAnalysis::ClassName());
  }
  if ((_agentFlags & WithApproximation) && !_approximationAgent)
    _approximationAgent = new VEXAcquisitionAgent("VEXKyBaseStateCommand_ApproxManagerAcqu", 0);
}

// These three succeed even without an agent, so the caller has to check the pointer.
HRESULT VEXKyBaseStateCommand::GetOKAgent(VEXDialogAgent*& agent) const { return agent = _okAgent, S_OK; }
HRESULT VEXKyBaseStateCommand::GetCancelAgent(VEXDialogAgent*& agent) const { return agent = _cancelAgent, S_OK; }
HRESULT VEXKyBaseStateCommand::GetEditFeatureAgent(VEXKyFeatureEditionAgent*& agent) const {
  return agent = _editFeatureAgent, S_OK;
}

// The graph

void VEXKyBaseStateCommand::BuildGraph() {
  // Taken before the approximation state is added, so that one gets neither exits nor the editing
  // of features: from there it goes back first.
  const std::vector<VEXDialogState*> states = GetStates();
  VEXDialogState* approximation = nullptr;
  if (_approximationAgent) {
    approximation = AddDialogState(ApproximationState);
    approximation->SetResourceID(VEXMsgCatalog::BuildMessage("VEXKyBaseStateCommand",
                                                             "VEXKyBaseStateCommand.StateApproximation.Message",
                                                             "Modify the options / accept or exit the approximation"));
    approximation->AddDialogAgent(_approximationAgent);
  }
  for (VEXDialogState* state : states) {
    AddExits(state);
    if (_editFeatureAgent) {
      state->AddDialogAgent(_editFeatureAgent);
      // Leads back into the same state, so the command goes on while the other feature is opened.
      AddTransition(state, state, IsOutputSetCondition(_editFeatureAgent), Action(&VEXKyBaseStateCommand::EditFeature));
    }
    if (approximation)
      AddApproximation(state, approximation);
  }
}

void VEXKyBaseStateCommand::AddExits(VEXDialogState* state) {
  const auto add = [&](VEXDialogAgent* agent, int isCancel) {
    if (!agent)
      return;
    state->AddDialogAgent(agent);
    // No target state means the end of the command. The number reaches Exit as its pointer
    // argument, null for 0.
    AddTransition(state, nullptr, IsOutputSetCondition(agent),
                  Action(&VEXKyBaseStateCommand::Exit, nullptr, nullptr, VEXDataOfInt(isCancel)));
  };
  add(_okAgent, 0);
  // In a parallel command this passes 0, so a cancel or the closing of its panel goes through
  // LeaveByOK.
  add(_cancelAgent, !IsParallel());
}

/// All ways back hold at once: the one to where it came from is taken.
void VEXKyBaseStateCommand::AddApproximation(VEXDialogState* state, VEXDialogState* approximation) {
  using Self = VEXKyBaseStateCommand;
  const auto action = [this](auto method) { return Action(method, &Self::UndoConversion, &Self::RedoConversion); };
  const VEXStateCondition isValued = IsOutputSetCondition(_approximationAgent);
  state->AddDialogAgent(_approximationAgent);
  AddTransition(state, approximation, isValued, action(&Self::StateApproximationOn));
  AddTransition(approximation, state, AndCondition(isValued, Condition(&Self::CameFrom, state)),
                action(&Self::StateApproximationOff));
}

// The state comes with the transition as its data. With three states there are three ways back,
// and the one whose state was left last holds.
unsigned char VEXKyBaseStateCommand::CameFrom(void* state) { return GetPreviousState() == state; }

// The ends

unsigned char VEXKyBaseStateCommand::Exit(void* isCancel) {
  if (!isCancel)
    return LeaveByOK();
  LeaveByCancel();
  return 1;
}

void VEXKyBaseStateCommand::LeaveByCancel() {
  _isCancelled = true;
  // Each step has its own guard, so the copies are dealt with even if the modification can't be
  // cancelled.
  VEXKyTellErrors([this] { CancelModification(); });
  VEXKyTellErrors([this] { RemoveIdleCopies(false); });
  // Kept gives way to EndsForGood and the other bits stay: 0x21 becomes 0x41.
  if ((GetBehavior() & Kept) && (GetStartMode() == 1 || GetStartMode() == 3))
    SetBehavior((GetBehavior() & ~Kept) | EndsForGood);
  if (IsParallel())
    return;
  VEXFrmEditor::UnsetRepeatedCommand();
  if (_agentFlags & UndoesAtCancel)
    ExecuteUndoAtEnd();
}

/// What people have put in isn't lost when it can't be done: they may change it. False: it goes on.
bool VEXKyBaseStateCommand::LeaveByOK() {
  if (!VEXKyTellErrors([this] { OkModification(); }) && !IsParallel()) // the latter's panel has no other way out
    return false;
  const VEXIMf3DBehavior_var behaviour = _editedFeature;
  const VEXIUpdateError_var error = _editedFeature;
  if (behaviour && FAILED(behaviour->IsDatum()) && error && error->GetError() == 1)
    UpdatePart();
  // One guard for both: if work can't be returned, no copy is removed after it. The command ends
  // all the same, as the modification itself is behind it.
  VEXKyTellErrors([this] {
    KeepOriginal();
    RemoveIdleCopies(true);
  });
  return true;
}

/// People are told what could not be updated.
void VEXKyBaseStateCommand::UpdatePart() const {
  const VEXISpecObject_var part = GetPart();
  VEXKyUpdateFeatures(part ? std::vector{part} : std::vector<VEXISpecObject_var>(), 3);
}

VEXStatusChangeRC VEXKyBaseStateCommand::Cancel(VEXCommand* command, VEXNotification* notification) {
  const VEXISpecObject_var edited = _editedFeature; // the clean-up may let go of it
  const bool wasHidden = _editMode == 1 && !_wasVisible;
  if (const VEXIKyEditableFeature_var editable = edited; editable)
    editable->SetEdited(1);
  if (VEXISpecObject_var previous; _editMode && _savedCurrent)
    SetSpecAsCurrent(_savedCurrent, previous);
  RestoreDashboard();
  // Type 1, or 2 in a parallel command, is treated like a cancel; for other notifications Exit
  // isn't run from here.
  if (const auto* end = dynamic_cast<VEXStateCancelNotification*>(notification);
      end && end->GetType() == (IsParallel() ? 2 : 1))
    Exit(VEXDataOfInt(1));
  if (VEXFrmEditor* editor = GetEditor(); editor && _editorObject)
    editor->GiveBackEditorObject(_editorObject, 1);
  CleanTemporaryAnalysis();
  Clean();
  if (GetDatumMode() == 2 && !_editMode) {
    // Any mode but 2 makes SetDatumMode end the temporary one.
    _datumMode = 0;
    SetDatumMode();
  }
  if (wasHidden)
    HideSpec(edited);
  ForEachChild(edited, &VEXKyBaseStateCommand::HideSpec);
  VEXGmoInputDescriptionSwitch::SetModeOfInputDescription(1);
  if (edited)
    VEXGmoInputDescriptionSwitch::ManageInputDescriptionCache(edited, 2);
  VEXGmoInputDescriptionSwitch::SetCurrentEditedFeature(nullptr);
  return VEXPHKUIStackStateCommand::Cancel(command, notification);
}

void VEXKyBaseStateCommand::RequestDelayedDestruction() {
  // Holds the command until this method is over, since EndCommand may let go of the last other
  // reference.
  const VEXCommand_var kept(this);
  VEXCommandSelector* const selector = VEXCommandSelector::GetCommandSelectorInstance();
  if (selector && !IsEnding() && selector->GetStartOf(this)) {
    // Set first, so that EndCommand already finds the bit.
    SetBehavior(GetBehavior() | EndsForGood);
    selector->EndCommand(this);
  }
  VEXPHKUIStackStateCommand::RequestDelayedDestruction();
}

// Another feature is edited meanwhile

unsigned char VEXKyBaseStateCommand::EditFeature(void*) {
  if (!_editFeatureAgent)
    return 1;
  const VEXPathElement_var path = _editFeatureAgent->GetValue();
  if (const VEXISpecObject_var feature = path ? path->Search(VEXISpecObject::ClassId()) : nullptr; feature) {
    // Feature and path are captured by value, since AfterDelivery may run this when the method is
    // over and the agent reset.
    const auto open = [feature, path] {
      VEXKyTellErrors([&] {
        if (const VEXIEdit_var editor = feature; editor)
          Open(*editor, path);
        else if (const VEXIEdit_var late = FindEditorOfWorkbench(*path); late)
          OpenAtEveryOtherPick(*late, path);
      });
    };
    if (GetDocumentFromSpec(feature) == GetPartDocument())
      open();
    else
      AfterDelivery(open); // in the part where it was picked
  }
  // Makes the agent ready for the next pick; with its old value the transition would hold again.
  _editFeatureAgent->InitializeAcquisition();
  return 1;
}

void VEXKyBaseStateCommand::OpenAtEveryOtherPick(VEXIEdit& editor, const VEXPathElement_var& path) {
  VEXPathElement_var& last = LastEditedPath();
  // Picking P, P, P opens the editor, skips it and opens it again, while P, Q, P opens it three
  // times. Paths are compared by content, and the last one is shared by all commands.
  const bool isAgain = last && *last == *path;
  last = isAgain ? nullptr : path;
  if (!isAgain)
    Open(editor, path);
}
