// What is selected in the states of a command, by picks and in the list of its panel.

#include <ranges>

#include "VEXCommandSelector.h"
#include "VEXDiaNoEngine.h"
#include "VEXIKyBaseClassAgent.h"
#include "VEXIKySupportPathAccess.h"
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXKyMadeForPicks.h"
#include "VEXKyModelServices.h"
#include "VEXKySelectionBaseStateCommand.h"
#include "VEXKyToldErrors.h"
#include "VEXMouseEvent.h"
#include "VEXPathElementAgent.h"
#include "VEXScopeExit.h"

namespace {

using Features = VEXListValVEXISpecObject_var;
} // namespace

// Both lists match by position, counted from 1. For a state without a selection they are left as
// they were.
HRESULT VEXKySelectionBaseStateCommand::GetSelection(short state, Features& features, Features& supports) const {
  const StateSelection* selection = Find(state);
  if (!selection)
    return E_FAIL;
  selection->manager->GetSelection(features);
  selection->manager->GetSupports(supports);
  return S_OK;
}

// Sets the selection without calling FeatureSelected. Noting it as told keeps TellChanges from
// reporting it later as a change.
HRESULT VEXKySelectionBaseStateCommand::SetSelection(short state, const Features& features, const Features& supports) {
  StateSelection* selection = Find(state);
  if (!selection)
    return E_FAIL;
  selection->manager->AddOrRemoveElements(features, supports, 0, 0, 0, 0, 0);
  selection->told = features;
  const StateSelection* current = GetCurrentState() ? Find(GetCurrentPosition()) : nullptr;
  if (current && current != selection)
    current->manager->Activate(); // people go on seeing that one
  return S_OK;
}

// Files the features under _pseudoState, so callers set that first. Whatever is told here also
// ends an unfinished pick.
void VEXKySelectionBaseStateCommand::Tell(const Features& features, const Features& supports, bool isUndoRedo) {
  // Resets the flag however FeatureSelected ends; it can be read as set only during that call.
  const VEXScopeExit told([this] { _isSelectedFromUndoRedo = 0; });
  _isSelectedFromUndoRedo = isUndoRedo;
  _isPickUnfinished = false;
  if (StateSelection* selection = Find(_pseudoState))
    selection->told = features;
  // Comes after told is noted, so a selection whose handling fails still counts as told and
  // TellChanges does not repeat it.
  VEXKyTellErrors([&] { FeatureSelected(features, supports); });
}

unsigned char VEXKySelectionBaseStateCommand::FilterSelectionCB(VEXDialogAgent* agent, void*) {
  return SUCCEEDED(FilterSelection(GetCurrentPosition(), agent));
}

// Picks

unsigned char VEXKySelectionBaseStateCommand::FeatureSelection(void* data) {
  // Handles one pick in the current state: RetrieveSelection brings it into the manager, then it
  // is told, or converted first if the state converts picks. The answer is 0 if nothing was
  // picked, as in EmptySelection where 0 stands for no step.
  VEXDialogAgent* agent = nullptr;
  if (const auto* record = static_cast<VEXKyData*>(data))
    record->GetAgent(agent);
  if (!agent)
    return 1;
  // Holds the agent until the end, since it is used again after Tell or Convert.
  const VEXDialogAgent_var kept = agent;
  const short state = GetCurrentPosition();
  const StateSelection* const selection = Find(state);
  // Has to be read now: RetrieveSelection takes list.kept away.
  const bool isKept = selection && selection->list.kept; // and so has been converted
  const bool converts = selection && (selection->flags & ConvertsPicks) && !isKept;
  Features before, features, supports;
  // The selection without the pick; Convert excludes it, and after RetrieveSelection it could no
  // longer be told apart.
  if (converts) {
    _stateBeforeConversion = state;
    selection->manager->GetSelection(before);
  }
  SetPseudoState(state);
  HRESULT isRetrieved = E_FAIL;
  if (!VEXKyTellErrors([&] { isRetrieved = RetrieveSelection(agent, features, supports); }))
    return 0; // nothing was picked
  // S_FALSE passes for success in the FAILED test below, so an empty pick has to be sorted out
  // here.
  if (isRetrieved == S_FALSE) {
    if (selection)
      selection->manager->Activate(); // and nothing else looks so
    return 0;
  }
  // Stays set until Tell or TakeConverted clears it. An undo that comes before that uses
  // UndoForGood.
  _isPickUnfinished = true;
  // Fails when there is no current state; what was put into the manager is then emptied again. If
  // converting a pick fails, the pick is undone.
  if (FAILED(isRetrieved) && selection)
    selection->manager->Empty(1);
  else if (selection && !converts)
    Tell(features, supports);
  else if (converts && !VEXKyTellErrors([&] { Convert(before, features, supports); }))
    RequestLocalUndo(1);
  agent->InitializeAcquisition();
  return 1;
}

HRESULT VEXKySelectionBaseStateCommand::RetrieveSelection(const VEXDialogAgent* agent, Features& features,
                                                          Features& supports) {
  // Without a current state the first one is used and its selection is still read into the lists,
  // but the answer is a failure.
  short state = 1;
  const HRESULT isMet = GetCurrentState() ? GetStatePosition(GetCurrentState(), state) : E_FAIL;
  StateSelection* const selection = Find(state);
  // What the list of the field has kept goes before the pick. Taking it out makes it count for one
  // call, and an empty list counts too, meaning that nothing is kept.
  if (const auto kept = selection ? std::exchange(selection->list.kept, std::nullopt) : std::nullopt) {
    KeepOnly(*selection, *kept);
  } else {
    Features pickedSupports;
    const unsigned keys = ReadPick(agent, pickedSupports);
    // Leaves before _replaced is taken, so an empty pick does not use up a replacement that was
    // begun in the list.
    if (!_lastPicked.Size())
      return S_FALSE;
    // Taken even if it belongs to another state; it is then dropped and the pick is handled as an
    // ordinary one.
    const auto replaced = std::exchange(_replaced, std::nullopt);
    if (selection) {
      const bool replaces = replaced && replaced->state == state;
      selection->manager->GetSelection(features);
      // If A, B, C are selected and B is to be replaced, position is 2, and the pick is passed on
      // as if both keys were held.
      const int position = replaces ? features.Locate(replaced->feature) : 0; // 0: it is gone, the pick is simply added
      selection->manager->AddOrRemoveElements(_lastPicked, pickedSupports, _isControlOn || replaces,
                                              (keys & VEXShift) || replaces, 1, position != 0,
                                              static_cast<unsigned>(position));
    }
  }
  // Read back from the manager, so the caller gets the whole selection after the pick and not just
  // what was picked.
  GetSelection(state, features, supports);
  return isMet;
}

/// The keys that were held.
unsigned VEXKySelectionBaseStateCommand::ReadPick(const VEXDialogAgent* agent, Features& supports) {
  // Reads the keys and the picked paths through the interface of the agent, or else from a path
  // element agent. An agent that is neither gives no keys and an empty _lastPicked, which
  // RetrieveSelection answers with S_FALSE.
  const VEXIKyBaseClassAgent_var source = const_cast<VEXDialogAgent*>(agent);
  VEXSO_var picked;
  int keys = 0;
  if (source) {
    source->GetModifierKey(keys);
    source->GetSelection(*picked.Out());
  } else if (const auto* other = dynamic_cast<const VEXPathElementAgent*>(agent)) {
    keys = other->GetModifier();
    picked = VEXSO_var::Take(new VEXSO);
    if (VEXSO* values = other->GetListOfValues())
      picked->Gather(values);
    else
      picked->AddElement(other->GetValue());
  }
  // An open list counts as a held Control key, so picks are added to what it shows.
  _isControlOn = (keys & VEXControl) || GetForceCTRLKeyForSelection();
  _lastPicked.RemoveAll();
  for (const VEXPathElement_var& path :
       picked ? std::vector(picked->GetElements()) : std::vector<VEXPathElement_var>()) {
    VEXISpecObject_var feature, support;
    // A path without a feature is left out of both lists, and a missing support is entered as
    // null, so that _lastPicked and supports stay paired.
    if (FAILED(GetSelectedObject(path, feature)))
      continue;
    if (FAILED(GetSupportFromPath(path, support)))
      support = nullptr;
    _lastPicked.Append(feature);
    supports.Append(support);
    if (VEXKyIsMadeForPick(feature))
      _madeForPicks.Append(feature);
  }
  return static_cast<unsigned>(keys);
}

/// With their supports, whatever key is held.
void VEXKySelectionBaseStateCommand::KeepOnly(StateSelection& selection, const Features& kept) {
  // The supports are read before the manager is changed. Each kept feature has to be selected at
  // this time, as its position there leads to its support.
  Features before, supportsBefore, supports;
  selection.manager->GetSelection(before);
  selection.manager->GetSupports(supportsBefore);
  for (const VEXISpecObject_var& feature : kept)
    supports.Append(supportsBefore[before.Locate(feature)]);
  selection.manager->AddOrRemoveElements(kept, supports, 0, 0, 1, 0, 0);
}

// The last element of a path is the selected one. A null path gives a null feature and E_FAIL.
HRESULT VEXKySelectionBaseStateCommand::GetSelectedObject(VEXPathElement* path, VEXISpecObject_var& feature) {
  feature = path ? VEXISpecObject_var(path->GetElement(path->GetSize())) : nullptr;
  return feature ? S_OK : E_FAIL;
}

// The support is cleared first, so the early returns leave null and not the value of an earlier
// call.
HRESULT VEXKySelectionBaseStateCommand::GetSupportFromPath(const VEXPathElement* path, VEXISpecObject_var& support) {
  support = nullptr;
  if (!path)
    return E_FAIL;
  const VEXIKySupportPathAccess_var access = const_cast<VEXPathElement*>(path);
  if (!access)
    return E_NOINTERFACE;
  VEXPathElement_var found;
  const HRESULT result = access->GetSupportPath(*found.Out());
  support = GetFeature(found);
  return result;
}

// Empties the selection of the given state, or of the first one if data is null.
unsigned char VEXKySelectionBaseStateCommand::EmptySelection(void* data) {
  _emptyAgent->InitializeAcquisition();
  short state = 1;
  if (data)
    GetStatePosition(static_cast<VEXDialogState*>(data), state);
  SetPseudoState(state);
  Features before, supports;
  GetSelection(state, before, supports);
  // Also catches a state without a selection, for which GetSelection leaves the list empty; so
  // Find below does find one.
  if (!before.Size())
    return 0; // it is no step
  Find(state)->manager->Empty(1);
  Tell({}, {});
  return 1;
}

// Back and forth

/// A pick that was never finished is not finished by a redo either.
unsigned char VEXKySelectionBaseStateCommand::UndoFeatureSelection(void* data) {
  return ReplayFeatureSelection(data, _isPickUnfinished ? &VEXKySelManager::UndoForGood : &VEXKySelManager::Undo);
}

// The direction lies in step alone. Data is the record of a pick here, while ReplayEmptySelection
// is given the state itself.
unsigned char VEXKySelectionBaseStateCommand::ReplayFeatureSelection(void* data, void (VEXKySelManager::*step)()) {
  VEXDialogAgent* agent = nullptr;
  VEXDialogState* state = nullptr;
  if (const auto* record = static_cast<VEXKyData*>(data)) {
    record->GetAgent(agent);
    record->GetState(state);
  }
  Replay(agent, state, step);
  return 1;
}

unsigned char VEXKySelectionBaseStateCommand::ReplayEmptySelection(void* state, void (VEXKySelManager::*step)()) {
  Replay(_emptyAgent, static_cast<VEXDialogState*>(state), step);
  return 1;
}

// Repeats a step in the manager and tells what is selected afterwards. The pseudo state is set
// first because Tell files the features under it.
void VEXKySelectionBaseStateCommand::Replay(VEXDialogAgent* agent, const VEXDialogState* from,
                                            void (VEXKySelManager::*step)()) {
  if (agent)
    agent->InitializeAcquisition();
  short state = 0;
  GetStatePosition(from, state);
  SetPseudoState(state);
  const StateSelection* selection = Find(state);
  if (!selection)
    return;
  (selection->manager->*step)();
  Features features, supports;
  GetSelection(state, features, supports);
  Tell(features, supports, true);
}

/// A step of its own tells it of its selection anyway. In the other states nothing is lit that could tell what changed.
void VEXKySelectionBaseStateCommand::FeaturesWentBackOrForth(const char*, void*, VEXNotification*, void*, int) {
  // Nothing is done if the current state has no selection or another command is running.
  const short current = GetCurrentPosition();
  if (!Find(current) || VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand() != this)
    return;
  // Asked even while the command replays its own step, so that the display is brought up to date;
  // only the telling is left to Replay then.
  const bool isShownAnew = Find(current)->manager->ShowIfChanged();
  if (!VEXDiaNoEngine::GetNoEngine()->IsReplaying(this))
    TellChanges(isShownAnew);
}

// Tells the states whose selection differs from what they were last told. For the current state
// hasCurrentChanged decides, if given; otherwise it is compared like the others.
void VEXKySelectionBaseStateCommand::TellChanges(std::optional<bool> hasCurrentChanged) {
  const short current = GetCurrentPosition();
  // Takes the value from before the loop, as each change told sets another pseudo state.
  const VEXScopeExit back([this, known = _pseudoState] { SetPseudoState(known); });
  for (short state = 1; state <= _stateCount; ++state) {
    Features features, supports;
    GetSelection(state, features, supports);
    const bool isKnown = state == current && hasCurrentChanged;
    // Compares in order: A, B against a told B, A is a change. Supports are not compared.
    if (isKnown ? !*hasCurrentChanged : std::ranges::equal(features, Find(state)->told))
      continue;
    SetPseudoState(state);
    Tell(features, supports, true);
  }
}

// The list of a field with several elements

void VEXKySelectionBaseStateCommand::MultiBagOpenOrCloseCB(VEXCommand* sender, VEXNotification*, void* open) {
  auto* const field = dynamic_cast<VEXPHKUISelectorMulti*>(sender);
  for (StateSelection& selection : _selections) // it may be closed from another state
    if (selection.list.field == field)
      selection.list.hasOpened = false;
  // Values other than 1 end here, after the field has been marked as closed in the states that
  // know it.
  StateSelection* const selection = Find(GetCurrentPosition());
  if (VEXIntOfData(open) != 1 || !selection)
    return;
  selection->list.hasOpened = true;
  selection->list.field = field;
}

/// A field whose list is closed by program doesn't tell.
bool VEXKySelectionBaseStateCommand::ListWishes::IsOpen() const {
  // hasOpened can outlast the list, so a known field is also asked whether its list is visible. If
  // the field is gone or was not known, hasOpened decides alone.
  const VEXPHKUISelectorMulti* known = field;
  return hasOpened && (!known || known->GetPHKSelectorList()->GetVisibility() == VEXDlgShow);
}

unsigned char VEXKySelectionBaseStateCommand::GetForceCTRLKeyForSelection() const {
  const StateSelection* selection = Find(GetCurrentPosition());
  return _isControlForced == 1 || (selection && selection->list.IsOpen());
}

void VEXKySelectionBaseStateCommand::ReplaceElementFromListCB(VEXCommand*, VEXNotification* notification, void*) {
  Features features, supports;
  unsigned position = 0;
  GetSelection(GetCurrentPosition(), features, supports);
  // Another kind of notification leaves position at 0, and an earlier replacement stays noted.
  if (const auto* replaced = dynamic_cast<VEXKyDlgSelectorReplaceElemEventNotification*>(notification))
    replaced->GetReplacedElementPosition(position);
  // Notes the feature and not its position, since the selection may change before the pick;
  // RetrieveSelection looks the position up again.
  if (position)
    _replaced = {GetCurrentPosition(), features[static_cast<int>(position)]};
}

/// Some were removed in the list, or all in the menu of the field.
void VEXKySelectionBaseStateCommand::MultiSelDialogRemoveCB(VEXCommand*, VEXNotification* notification, void*) {
  VEXDialogAgent* const agent = GetCurrentState() ? FindAgentForList() : nullptr;
  if (!agent)
    return;
  // Stays empty unless the notification says what to keep, which removes the whole selection.
  Features kept;
  if (const auto* removed = dynamic_cast<VEXKyDlgSelectorRemoveElemEventNotification*>(notification))
    removed->GetListOfSpecToKeep(kept);
  // Has to be set before Accept, because RetrieveSelection takes it in place of a pick.
  // FindAgentForList has found a selection for this state, so Find does too.
  Find(GetCurrentPosition())->list.kept = kept;
  agent->InitializeAcquisition();
  // An agent for paths also gets the kept features as its values, so that it does not go on
  // holding the removed ones.
  if (auto* picking = dynamic_cast<VEXPathElementAgent*>(agent)) {
    const auto paths = VEXSO_var::Take(new VEXSO);
    for (const VEXISpecObject_var& feature : kept)
      paths->AddElement(VEXPathElement_var::Take(BuildPathFromSpec(feature)), 1);
    picking->SetListOfValues(paths);
  }
  agent->Accept();
}

/// The agent of the state which speaks for its list: one added to it, else the common one.
VEXDialogAgent* VEXKySelectionBaseStateCommand::FindAgentForList() {
  // Null if the state has no selection, or no agent of its own and does not take features;
  // removing in the list then does nothing.
  const StateSelection* selection = Find(GetCurrentPosition());
  if (!selection)
    return nullptr;
  if (selection->extraAgents.Size())
    return selection->extraAgents[1];
  return selection->flags & TakesFeatures ? _featureAgent : nullptr;
}
