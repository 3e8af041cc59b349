/*
 * Builds the state graph of a command fed by picks and manages it from start to cleanup.
 * InitCommand makes the agents, then CreateSelectionStates makes the states and gives each the
 * agents that its flags ask for. Picks and emptying are transitions from a state to itself. A
 * change of state goes through one shared agent, with IsTransitionOKCB as the gate and
 * StateTransition or its replay as the action. A state's number, from 1, finds its selection and
 * must match its place in GetStates. Cancel either resets the selections for another start or
 * releases everything.
 */
#include "VEXKySelectionBaseStateCommand.h"

#include "VEXCommandSelector.h"
#include "VEXFrmEditor.h"
#include "VEXIDocEvents.h"
#include "VEXIFeaturize.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXKyEndAgent.h"
#include "VEXKyMadeForPicks.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKyToldErrors.h"
#include "VEXKyTransitionNotification.h"

VEXKySelectionBaseStateCommand::VEXKySelectionBaseStateCommand(const VEXString& name, std::uint64_t behaviour,
                                                               VEXCommandMode mode)
    : VEXClass(name, behaviour, mode, nullptr) {}

// Virtual calls no longer reach a derived class here, so an override of CleanCommand doesn't run
// from this destructor.
VEXKySelectionBaseStateCommand::~VEXKySelectionBaseStateCommand() { VEXKySelectionBaseStateCommand::CleanCommand(); }

// Agents

void VEXKySelectionBaseStateCommand::InitCommand() {
  // CreateSelectionAgent is virtual, so a derived class gets its own agent only if InitCommand
  // runs after the constructor of this base. A second call keeps the agents that are there.
  if (!_featureAgent)
    _featureAgent = CreateSelectionAgent();
  if (!_emptyAgent)
    _emptyAgent = new VEXKyEmptyAgent("EmptyAgent");
  if (!_transitionAgent) {
    _transitionAgent = new VEXDialogAgent("TransitionAgent", 16, VEXCommandMode(3));
    _transitionAgent->AcceptOnNotify(nullptr, VEXKyTransitionNotification::ClassName());
  }
  Init();
}

VEXKyFeatureImportAgent* VEXKySelectionBaseStateCommand::CreateSelectionAgent() {
  const std::uint64_t behaviour = VEXKyRWQLevelManager::GetNewTrapSelectionMode() ? 0x20000841000 : 0xa0000801000;
  return new VEXKyFeatureImportAgent("FeatureAgent", VEXIMfBiDimResult::ClassName(), behaviour, MfNoFeaturization,
                                     nullptr, 2);
}

void VEXKySelectionBaseStateCommand::CleanCommand() {
  _records.clear();
  VEXKyEndAgent(_featureAgent);
  for (StateSelection& selection : _selections)
    for (VEXDialogAgent* agent : selection.extraAgents)
      agent->RequestDelayedDestruction();
  VEXKyEndAgent(_emptyAgent);
  VEXKyEndAgent(_transitionAgent);
  // The managers let go of what they show and remember before the list drops them. From then on
  // Find gives null for every state.
  for (StateSelection& selection : _selections)
    selection.manager->CleanDependencies();
  _selections.clear();
}

/// A command that starts on top begins with a selection of its own. What is left to be converted returns with this one.
VEXStatusChangeRC VEXKySelectionBaseStateCommand::Desactivate(VEXCommand* by, VEXNotification* notification) {
  const bool isCovered = by && !notification; // else it ends or converts
  if (const StateSelection* own = isCovered ? Find(GetCurrentPosition()) : nullptr)
    own->manager->Hide();
  const VEXStatusChangeRC result = VEXKyBaseStateCommand::Desactivate(by, notification);
  if (isCovered && GetConversionState() == 1)
    EmptySO();
  return result;
}

/// Back from another command it shows its own selection again, unless that one has selected something that it takes:
/// that is a pick.
VEXStatusChangeRC VEXKySelectionBaseStateCommand::Activate(VEXCommand* by, VEXNotification* notification) {
  // The base class goes first; whether a pick has arrived is read from the agent only afterwards.
  const VEXStatusChangeRC result = VEXKyBaseStateCommand::Activate(by, notification);
  const auto* start = dynamic_cast<VEXStateActivateNotification*>(notification);
  const bool isBack = start && start->GetType() == 1, isPick = _featureAgent && _featureAgent->IsOutputSet();
  const StateSelection* const own = isBack ? Find(GetCurrentPosition()) : nullptr;
  if (own && !isPick)
    own->manager->ShowIfChanged();
  // This runs after a pick, too, since features may also have gone or come back while the other
  // command was active.
  if (own)
    TellChanges();
  return result;
}

VEXStatusChangeRC VEXKySelectionBaseStateCommand::Cancel(VEXCommand* by, VEXNotification* notification) {
  if (!IsParallel()) // others have made steps meanwhile
    GatherStepsAtEnd();
  if (GetConversionState() == 1)
    EmptySO();
  if (IsKeptAfterEnd()) { // its next start needs all of this
    // Flags, extra agents and list data stay. Only the managers are exchanged, which drops each
    // selection together with its history, and what the command was last told is forgotten with
    // them.
    for (StateSelection& selection : _selections) {
      selection.manager = VEXKySelManager_var::Take(new VEXKySelManager);
      selection.told.RemoveAll();
    }
    _pseudoState = _stateCount ? 1 : 0;
    _replaced.reset();
    SetCurrentAgentBehavior(1);
  } else {
    CleanCommand();
  }
  VEXKyBaseStateCommand::Cancel(by, notification);
  // The member is emptied before the loop starts, so a second Cancel finds nothing to end again.
  for (const VEXISpecObject_var& feature : std::exchange(_madeForPicks, {}))
    VEXKyEndMadeForPick(feature);
  return VEXStatusChangeRCCompleted;
}

// Level 0 is this class, and each level above asks one class further down the bases: level 1
// becomes level 0 of VEXKyBaseStateCommand.
const char* VEXKySelectionBaseStateCommand::GetResourceFilename(int level) const {
  return level > 0 ? VEXKyBaseStateCommand::GetResourceFilename(level - 1) : "VEXKySelectionBaseStateCommand";
}

// States

void VEXKySelectionBaseStateCommand::BuildGraph() {
  using Self = VEXKySelectionBaseStateCommand;
  AddAnalyseNotificationCB(nullptr, VEXKyDlgSelectorReplaceElemEventNotification::ClassName(),
                           &Self::ReplaceElementFromListCB);
  for (const char* removed :
       {VEXKyDlgSelectorRemoveElemEventNotification::ClassName(), VEXKyDlgSelectorClearEventNotification::ClassName()})
    AddAnalyseNotificationCB(nullptr, removed, &Self::MultiSelDialogRemoveCB);
  AddAnalyseNotificationCB(nullptr, VEXKyDlgSelectorOpenEventNotification::ClassName(), &Self::MultiBagOpenOrCloseCB,
                           VEXDataOfInt(1));
  AddAnalyseNotificationCB(nullptr, VEXKyDlgSelectorCloseEventNotification::ClassName(), &Self::MultiBagOpenOrCloseCB,
                           VEXDataOfInt(0));
  VEXKyBaseStateCommand::BuildGraph();
}

HRESULT VEXKySelectionBaseStateCommand::CreateSelectionStates(short count, const int flags[]) {
  if (_stateCount || count < 1)
    return E_FAIL;
  _stateCount = count;
  _pseudoState = 1;
  // Without flags of its own a state gets 2 + 4 + 8 = 14, or 30 when the command has
  // WithApproximation.
  const int usual = TakesFeatures | CanBeEmptied | CanBeLeft | (_agentFlags & WithApproximation ? ConvertsPicks : 0);
  // The list gets its full size at once, so pointers from Find stay valid while the states are
  // being made.
  _selections = std::vector<StateSelection>(static_cast<std::size_t>(count));
  AddCSOClient(_featureAgent);
  for (int i = 1; i <= count; ++i) {
    const VEXString name = VEXString("SelectionState") + VEXString(i);
    // States are made in ascending order because GetStatePosition derives the number from the
    // place in GetStates.
    VEXDialogState* const state = i == 1 ? GetInitialState(name) : AddDialogState(name);
    // The array needs one entry for each state: state 1 reads flags[0], state 3 reads flags[2].
    const int has = Find(i)->flags = flags ? flags[i - 1] : usual;
    if (has & TakesFeatures)
      AddSelection(state, _featureAgent);
    if (has & CanBeEmptied)
      AddEmptying(state);
    if (has & CanBeLeft)
      state->AddDialogAgent(_transitionAgent);
  }
  // The command starts in state 1, so the common agent gets the types of that one.
  SetCurrentAgentBehavior(1);
  if (_featureAgent)
    _featureAgent->SetFilter(Filter(&VEXKySelectionBaseStateCommand::FilterSelectionCB));
  // This has to follow the loop, as it links the states that exist by now.
  AddStateTransitions();
  if (const VEXIDocEvents_var document = GetEditor() ? GetEditor()->GetDocument() : nullptr)
    AddCallback(document, document->GetUndoRedoEvent(), &VEXKySelectionBaseStateCommand::FeaturesWentBackOrForth);
  return S_OK;
}

void VEXKySelectionBaseStateCommand::AddSelection(VEXDialogState* state, VEXDialogAgent* agent) {
  if (!agent)
    return;
  using Self = VEXKySelectionBaseStateCommand;
  // An action carries a single pointer, but a pick needs both its agent and its state, so the
  // record joins them. The action gets it as a raw pointer; _records keeps it alive until
  // CleanCommand.
  const auto record = VEXVar<VEXKyData>::Take(new VEXKyData);
  record->StoreAgent(agent);
  record->StoreState(state);
  _records.push_back(record);
  state->AddDialogAgent(agent);
  // The transition leads back to the same state, so a pick changes the selection but not the
  // state.
  AddTransition(state, state, IsOutputSetCondition(agent),
                Action(&Self::FeatureSelection, &Self::UndoFeatureSelection, &Self::RedoFeatureSelection,
                       static_cast<VEXKyData*>(record)));
}

void VEXKySelectionBaseStateCommand::AddEmptying(VEXDialogState* state) {
  if (!_emptyAgent)
    return;
  using Self = VEXKySelectionBaseStateCommand;
  state->AddDialogAgent(_emptyAgent);
  // All states share one agent for this, so the state alone is enough as data and no record is
  // needed.
  AddTransition(state, state, IsOutputSetCondition(_emptyAgent),
                Action(&Self::EmptySelection, &Self::UndoEmptySelection, &Self::RedoEmptySelection, state));
}

void VEXKySelectionBaseStateCommand::AddStateTransitions() {
  if (!_transitionAgent)
    return;
  using Self = VEXKySelectionBaseStateCommand;
  // Every ordered pair gets a transition of its own: 3 states give 6. They share one agent, so the
  // target passed to the condition tells them apart.
  for (VEXDialogState* from : GetStates())
    for (VEXDialogState* to : GetStates())
      if (from != to)
        AddTransition(from, to,
                      AndCondition(IsOutputSetCondition(_transitionAgent), Condition(&Self::IsTransitionOKCB, to)),
                      Action(&Self::StateTransition, &Self::UndoStateTransition, &Self::RedoStateTransition, to));
}

HRESULT VEXKySelectionBaseStateCommand::AddSelectionAgent(short state, VEXDialogAgent* agent) {
  StateSelection* selection = Find(state);
  if (!selection)
    return E_FAIL;
  // Find has already refused numbers below 1; a 0 would wrap round to a huge index here.
  const auto index = static_cast<std::size_t>(state) - 1;
  if (!agent || index >= GetStates().size())
    return S_OK;
  // CleanCommand goes through this list to request the destruction of the agent.
  selection->extraAgents.Append(agent);
  AddSelection(GetStates()[index], agent);
  return S_OK;
}

HRESULT VEXKySelectionBaseStateCommand::GetSelectionType(short, VEXListValVEXString& types) {
  types.Append(VEXIMfBiDimResult::ClassName());
  types.Append(VEXIMfMonoDimResult::ClassName());
  return S_OK;
}

HRESULT VEXKySelectionBaseStateCommand::SetCurrentAgentBehavior(short state) {
  // 0 stands for the current state, whose number is then written into the parameter itself.
  if (state == 0 && FAILED(GetStatePosition(GetCurrentState(), state)))
    return E_FAIL;
  VEXListValVEXString types;
  const HRESULT known = GetSelectionType(state, types);
  // When the types aren't known, the agent keeps those that it had before.
  if (SUCCEEDED(known) && _featureAgent)
    _featureAgent->SetOrderedTypeList(types);
  return known;
}

VEXKySelectionBaseStateCommand::StateSelection* VEXKySelectionBaseStateCommand::Find(int state) {
  return state >= 1 && state <= static_cast<int>(_selections.size()) ? &_selections[static_cast<std::size_t>(state) - 1]
                                                                     : nullptr;
}

HRESULT VEXKySelectionBaseStateCommand::GetPseudoState(int& state) const {
  const bool isKnown = _pseudoState >= 1 && _pseudoState <= _stateCount;
  state = isKnown ? _pseudoState : 0;
  return isKnown ? S_OK : E_FAIL;
}

HRESULT VEXKySelectionBaseStateCommand::SetPseudoState(int state) {
  if (state < 1 || state > _stateCount)
    return E_FAIL;
  _pseudoState = state;
  return S_OK;
}

// The position is written on failure, too, as one past the last: with 3 states an unknown one
// gives 4, for which Find returns null.
HRESULT VEXKySelectionBaseStateCommand::GetStatePosition(const VEXDialogState* state, short& position) const {
  const auto found = std::ranges::find(GetStates(), state);
  position = static_cast<short>(found - GetStates().begin() + 1);
  return found == GetStates().end() ? E_FAIL : S_OK;
}

short VEXKySelectionBaseStateCommand::GetCurrentPosition() const {
  short position = 1;
  if (const VEXDialogState* current = GetCurrentState())
    GetStatePosition(current, position);
  return position;
}

// From state to state

unsigned char VEXKySelectionBaseStateCommand::IsTransitionOKCB(void* target) {
  short from = 0, to = 0;
  if (FAILED(GetStatePosition(GetCurrentState(), from)) ||
      FAILED(GetStatePosition(static_cast<VEXDialogState*>(target), to)))
    return 0;
  // The value of the notification is the number of the state wished for; any other notification
  // counts as 0, which no state has.
  const auto* wish = dynamic_cast<VEXKyTransitionNotification*>(_transitionAgent->GetNotification());
  const int wanted = wish ? wish->GetValue() : 0;
  // A wish for the state that is already current is dropped, or the agent's output would stay set.
  if (from == wanted)
    _transitionAgent->InitializeAcquisition();
  // The condition is asked for one target at a time. In state 1 with a wish for 3, the transition
  // to 2 stops here and leaves the wish alone, and the one to 3 goes on.
  if (to != wanted || from == wanted)
    return 0;
  if (IsTransitionOK(from, to))
    return 1;
  _transitionAgent->InitializeAcquisition();
  // After a refusal the command is told the old state again, so that it can bring what it displays
  // back in line.
  TellState(from);
  return 0;
}

unsigned char VEXKySelectionBaseStateCommand::StateTransition(void* target) {
  // The wish is used up first, so that it can't set off a further transition from the new state.
  _transitionAgent->InitializeAcquisition();
  short state = 0;
  const HRESULT isMet = GetStatePosition(static_cast<VEXDialogState*>(target), state);
  SetCurrentAgentBehavior(state);
  if (const StateSelection* selection = Find(state))
    selection->manager->Activate();
  if (FAILED(isMet))
    return 1;
  // StateChanged runs before the new state is recorded, so GetPseudoState still gives the state
  // that was left during that call.
  TellState(state);
  SetPseudoState(state);
  return 1;
}

// Undo and redo share this. It takes no target but relies on the current state being the one
// already reached.
unsigned char VEXKySelectionBaseStateCommand::ReplayStateTransition(bool back) {
  _transitionAgent->InitializeAcquisition();
  SetCurrentAgentBehavior(0);
  short state = 0;
  const HRESULT isMet = GetStatePosition(GetCurrentState(), state);
  // Unlike in StateTransition, the state is recorded before the command is told, so StateChanged
  // already finds the new one. An unknown position is refused and the old record stays.
  SetPseudoState(state);
  if (const StateSelection* selection = Find(state))
    selection->manager->Activate();
  if (FAILED(isMet))
    return 1;
  TellState(state, back, !back);
  return 1;
}

// Both marks are written at each call, so an ordinary change clears what an undo or redo has left.
// They keep their values after the call, until the next one.
void VEXKySelectionBaseStateCommand::TellState(short state, bool isUndo, bool isRedo) {
  _isStateChangedFromUndo = isUndo;
  _isStateChangedFromRedo = isRedo;
  VEXKyTellErrors([&] { StateChanged(state); });
}
