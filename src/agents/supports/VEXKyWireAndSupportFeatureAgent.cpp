/*
 * Runs a dialog of three states that yields a wire and its support. A picked wire either ends it
 * at once with the default support or, when the remote agent asks for it, opens a menu of all
 * candidates. From the menu one candidate is taken, another surface is picked in a third state, or
 * the choice is given up and the wire picked again. The transition actions hand the result on in
 * _wire and _support, and they must read an agent's value before they reset that agent.
 */
#include "VEXKyWireAndSupportFeatureAgent.h"

#include "VEXElemAndSuppAcquType.h"
#include "VEXFrmEditor.h"
#include "VEXIFeaturize.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXKyCircleTextMenu.h"
#include "VEXKyDetectionNotifications.h"
#include "VEXKyFeatureImportAgent.h"
#include "VEXKyRemoteAndDirectWireAgent.h"
#include "VEXKyStillThere.h"

namespace {
constexpr std::uint64_t ExplicitBehaviour = 0x821000;
} // namespace

VEXKyWireAndSupportFeatureAgent::VEXKyWireAndSupportFeatureAgent(const VEXString& name, unsigned long featurizationMode,
                                                                 std::uint64_t, unsigned options)
    : VEXClass(name, 0, VEXCommandMode(3)), _mode(featurizationMode), _options(options) {}

VEXKyWireAndSupportFeatureAgent::~VEXKyWireAndSupportFeatureAgent() { CleanUpDependencies(); }

void VEXKyWireAndSupportFeatureAgent::CleanUpDependencies() {
  // Has to come first: it takes both paths out of the highlighted set, which is let go at the end.
  DropValues();
  // The agents are asked to end later instead of being deleted here. With the pointers null, a
  // second call, such as the destructor's after an explicit one, finds nothing left to do.
  const auto end = [](auto& agent) {
    if (agent)
      agent->RequestDelayedDestruction();
    agent = nullptr;
  };
  if (_remoteWire)
    _remoteWire->CleanUpDependencies();
  if (_menu)
    _menu->CleanUpDependencies();
  end(_remoteWire);
  end(_menu);
  end(_explicitSelect);
  end(_clickNotifier);
  _importManager = nullptr;
  _highlighted = nullptr;
}

void VEXKyWireAndSupportFeatureAgent::BuildGraph() {
  using Agent = VEXKyWireAndSupportFeatureAgent;
  _remoteWire = new VEXKyRemoteAndDirectWireAgent("RemoteWire", _options);
  _menu = new VEXKyCircleTextMenu("CircleMenu");
  _clickNotifier = new VEXDialogAgent("ClickNotifier", 0, VEXCommandMode(3));
  _clickNotifier->AcceptOnNotify(nullptr, VEXActivate::ClassName());
  _explicitSelect = new VEXKyFeatureImportAgent("ExplicitSelectAgent", nullptr, ExplicitBehaviour, MfNoFeaturization,
                                                VEXBaseUnknown_var(), 0);
  _explicitSelect->SetSurfaceAcq();

  VEXDialogState* select = GetInitialState("SelectState");
  select->AddDialogAgent(_remoteWire);
  VEXDialogState* choose = _choosing = AddDialogState("AmbiguityRaiseState");
  choose->AddDialogAgent(_menu);
  choose->AddDialogAgent(_clickNotifier);
  VEXDialogState* pick = AddDialogState("ExplicitSelectionState");
  pick->AddDialogAgent(_explicitSelect);

  // The three methods are the action, its undo and its redo. Undo hides the menu and redo shows it
  // again without filling it anew.
  AddTransition(
      select, choose, IsLastModifiedAgentCondition(_remoteWire, VEXKyRaiseAmbiguityRequestNotif::ClassName()),
      Action(&Agent::RequestAmbiguityRaising, &Agent::ReturnToElementSelection, &Agent::GoBackToAmbiguityRaising));
  AddTransition(select, nullptr, IsOutputSetCondition(_remoteWire), Action(&Agent::AcceptValue));
  // The menu and the explicit selection can stay open while the wire is deleted. These transitions
  // are defined ahead of the others that wait for the same outputs, because those do not look at
  // the wire.
  const auto startAnewWithoutWire = [&](VEXDialogState* from, VEXDialogAgent* agent) {
    AddTransition(from, select, AndCondition(IsOutputSetCondition(agent), Condition(&Agent::IsWireGone)),
                  Action(&Agent::CancelAmbiguityRaising));
  };
  startAnewWithoutWire(choose, _menu);
  startAnewWithoutWire(pick, _explicitSelect);
  // The menu's output has two meanings: with a value it is the chosen support, without one it asks
  // for the explicit selection. The two conditions therefore exclude each other.
  AddTransition(choose, nullptr, AndCondition(IsOutputSetCondition(_menu), Condition(&Agent::IsSupportSelected)),
                Action(&Agent::SupportSelectedInMenu));
  AddTransition(choose, pick, AndCondition(IsOutputSetCondition(_menu), Condition(&Agent::IsExplicitSelectionRequest)),
                Action(&Agent::RequestExplicitSupportSelection, &Agent::ReturnToAmbiguityRaising,
                       &Agent::RequestExplicitSupportSelection));
  AddTransition(choose, select, IsOutputSetCondition(_clickNotifier), Action(&Agent::CancelAmbiguityRaising));
  AddTransition(pick, nullptr, IsOutputSetCondition(_explicitSelect), Action(&Agent::ExplicitSupportSelected));
}

VEXStatusChangeRC VEXKyWireAndSupportFeatureAgent::Activate(VEXCommand* by, VEXNotification* notification) {
  if (const VEXFrmEditor* editor = GetEditor()) {
    // Looked up at each activation, before the states run, since import and highlighting both
    // depend on what is being edited at that time.
    _activePath = editor->GetUIActivePath();
    _highlighted = editor->GetHSO();
    _importManager = VEXISpecImportManager_var(_activePath.Search(VEXISpecImportManager::ClassId()));
  }
  const VEXStatusChangeRC status = VEXStateCommand::Activate(by, notification);
  if (_menu && GetCurrentState() == _choosing) // another command has run meanwhile
    _menu->ShowMenu();
  return status;
}

VEXStatusChangeRC VEXKyWireAndSupportFeatureAgent::Desactivate(VEXCommand* by, VEXNotification* notification) {
  if (_menu)
    _menu->HideMenu();
  return VEXStateCommand::Desactivate(by, notification);
}

// Unlike Desactivate, which only hides the menu and keeps the wire for later, this gives up both
// results.
VEXStatusChangeRC VEXKyWireAndSupportFeatureAgent::Cancel(VEXCommand* by, VEXNotification* notification) {
  DropValues();
  if (_menu)
    _menu->CleanUpDependencies();
  return VEXStateCommand::Cancel(by, notification);
}

void VEXKyWireAndSupportFeatureAgent::InitializeAcquisition() {
  if (_menu && GetCurrentState()) { // given up before it was complete
    _menu->HideMenu();
    // The support needs no such step: it is set only by the actions that end the dialog. The wire
    // must leave the highlighted set before it is forgotten below.
    SetHighlighted(_wire, false);
  }
  VEXStateCommand::InitializeAcquisition();
  _wire = nullptr;
  _support = nullptr;
}

HRESULT VEXKyWireAndSupportFeatureAgent::GetSelection(VEXSO*& selection) const {
  // When the wire is no longer there, the caller's argument stays as it was.
  if (!VEXKyIsStillThere(_wire))
    return E_FAIL;
  selection = new VEXSO;
  selection->AddElement(_wire);
  return S_OK;
}

HRESULT VEXKyWireAndSupportFeatureAgent::GetModifierKey(int& key) const {
  key = 0;
  return S_OK;
}

// A null path is ignored, so callers may pass results that have not been set.
void VEXKyWireAndSupportFeatureAgent::SetHighlighted(VEXPathElement* path, bool on) {
  if (!_highlighted || !path)
    return;
  on ? _highlighted->AddElement(path) : _highlighted->RemoveElement(path);
  _highlighted->EndOfChanges();
}

void VEXKyWireAndSupportFeatureAgent::DropValues() {
  SetHighlighted(_wire, false);
  SetHighlighted(_support, false);
  _wire = nullptr;
  _support = nullptr;
}

// From state to state

unsigned char VEXKyWireAndSupportFeatureAgent::AcceptValue(void*) {
  _wire = _remoteWire->GetValue();
  _support = _remoteWire->GetDefaultSupportValue();
  // Only now, after both values have been read, may the agent be made ready for its next use.
  _remoteWire->InitializeAcquisition();
  SetHighlighted(_wire, true);
  SetHighlighted(_support, true);
  return 1;
}

unsigned char VEXKyWireAndSupportFeatureAgent::RequestAmbiguityRaising(void*) {
  _wire = _remoteWire->GetValue();
  VEXSO_var candidates;
  _remoteWire->GetAllSupports(*candidates.Out());
  _menu->SetPositionAndSupports(_remoteWire->GetMousePosition(), candidates);
  // The wire, the candidates and the mouse position have all been taken from the agent by now.
  _remoteWire->InitializeAcquisition();
  if (_options & VEXKyOffersAnotherSupport)
    _menu->AddExplicitButton("Explicit Support Selection");
  _menu->ShowMenu();
  SetHighlighted(_wire, true);
  return 1;
}

// _wire keeps its value here, because the remote agent has been reset and the redo needs the wire
// to highlight it again.
unsigned char VEXKyWireAndSupportFeatureAgent::ReturnToElementSelection(void*) {
  _menu->HideMenu();
  SetHighlighted(_wire, false);
  return 1;
}

unsigned char VEXKyWireAndSupportFeatureAgent::GoBackToAmbiguityRaising(void*) {
  _menu->ShowMenu();
  SetHighlighted(_wire, true);
  return 1;
}

unsigned char VEXKyWireAndSupportFeatureAgent::IsWireGone(void*) { return !VEXKyIsStillThere(_wire); }

unsigned char VEXKyWireAndSupportFeatureAgent::IsSupportSelected(void*) { return _menu->GetValue() != nullptr; }

unsigned char VEXKyWireAndSupportFeatureAgent::IsExplicitSelectionRequest(void*) { return !_menu->GetValue(); }

unsigned char VEXKyWireAndSupportFeatureAgent::SupportSelectedInMenu(void*) {
  // Held by a counted reference, as the menu may let go of its own when it is initialised below.
  const VEXPathElement_var chosen = _menu->GetValue();
  _menu->HideMenu();
  _menu->InitializeAcquisition();
  // An output left on the notifier would send the next ambiguity straight back to the first state.
  _clickNotifier->InitializeAcquisition();
  TakeSupport(chosen);
  return 1;
}

unsigned char VEXKyWireAndSupportFeatureAgent::RequestExplicitSupportSelection(void*) {
  // The request is used up here. Left set, it would still meet the transition's condition when
  // undo brings the menu back.
  _menu->InitializeAcquisition();
  _menu->HideMenu();
  return 1;
}

unsigned char VEXKyWireAndSupportFeatureAgent::ReturnToAmbiguityRaising(void*) {
  _menu->ShowMenu();
  return 1;
}

// Serves three transitions, all back to the first state: a click beside the menu, and a wire found
// gone either from the menu or from the explicit selection. _wire is not cleared; the next pick
// overwrites it.
unsigned char VEXKyWireAndSupportFeatureAgent::CancelAmbiguityRaising(void*) {
  _menu->HideMenu();
  _menu->CleanUpDependencies();
  _menu->InitializeAcquisition();
  _clickNotifier->InitializeAcquisition();
  SetHighlighted(_wire, false);
  return 1;
}

unsigned char VEXKyWireAndSupportFeatureAgent::ExplicitSupportSelected(void*) {
  const VEXPathElement_var picked = _explicitSelect->GetValue();
  _explicitSelect->InitializeAcquisition();
  TakeSupport(picked);
  return 1;
}

/// Wire and support are brought into the edited part; the results stay what was picked.
void VEXKyWireAndSupportFeatureAgent::TakeSupport(VEXPathElement* support) {
  _support = support;
  SetHighlighted(_support, true);
  ProcessPath(_support);
  ProcessPath(_wire);
}

// Import comes before featurization: a path that needs it is imported whatever the mode. Otherwise
// the path is featurized only if the mode is neither 0 nor has the MfNoFeaturization bit, and
// comes back unchanged if not. A null path or a missing import manager gives null.
VEXPathElement_var VEXKyWireAndSupportFeatureAgent::ProcessPath(VEXPathElement* path) {
  if (!path || !_importManager)
    return {};
  if (_importManager->NeedsImport(path, &_activePath))
    return VEXPathElement_var::Take(
        _importManager->ImportResult(path, &_activePath, VEXIMfMonoDimResult::ClassName(), -1, "", 0));
  if (_mode && !(_mode & MfNoFeaturization))
    return VEXPathElement_var::Take(_importManager->Featurize(path, _mode, {}, {}, {}));
  return path;
}
