/*
 * Moves a command through its graph of states and records each move so that it can be taken back.
 * Hear notes a valuation and puts off GoOn, which repeats TakeNextTransition; Take then spends the
 * values, runs the action, stores a Step and calls Enter or End. Begin, Take and GoBack all reach
 * a state through Enter, where agents are prepared and switched and the prompt is shown. Undoing a
 * Step goes straight to GoBack, without asking any condition. Commands and agents point at each
 * other without owning, so the destructor and Forget must clear those links.
 */
#include "VEXStateCommand.h"

#include <algorithm>
#include <cstring>

#include "VEXApplicationFrame.h"
#include "VEXDiaNoEngine.h"
#include "VEXFrmEditor.h"
#include "VEXScopeExit.h"
#include "VEXVueNotification.h"

namespace {

constexpr std::uint64_t Kept = 0x20, EndsForGood = 0x40;

template <class T> bool Contains(const std::vector<T>& list, const T& one) {
  return std::find(list.begin(), list.end(), one) != list.end();
}

// A command counts as below itself; the climb ends at null, which gives false.
bool IsBelow(const VEXCommand* command, const VEXCommand* other) {
  while (command && command != other)
    command = command->GetFather();
  return command;
}

/// Which of the commands that were started it is; 0 when it doesn't run.
int StartOf(const VEXCommand* command) {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  return selector ? selector->GetStartOf(command) : 0;
}

/// The one that people work with, even while its agents are off.
bool IsOnTop(const VEXCommand* command) {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  return selector && selector->GetRunningCommand() == command;
}

/// Without a running command, what is selected looks so, and nothing else.
void HighlightSelected() {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  if (editor && !(selector && selector->GetRunningCommand()))
    editor->GetHSO()->AddSO(editor->GetCSO(), 1);
}

/// Next to a corner that no agent wants, the border is meant, and next to a border the face.
bool GoOnToNextMeant(VEXNotification& notification) {
  const auto* event = dynamic_cast<VEXVueNotification*>(&notification);
  return event && event->GetAct() && event->GetAct()->GoOnToNextMeant();
}

// Compares the exact class name, so an agent of a derived class with its own name counts as led by
// a person.
bool SpeaksForTheCommand(const VEXDialogAgent& agent) {
  return std::strcmp(agent.IsA(), VEXAcquisitionAgent::ClassName()) == 0;
}

} // namespace

/// A way from one state to another, as people take it back.
class VEXStateCommand::Step : public VEXUndoItem {
public:
  // Must be built before Enter, since it reads the state being left and the one before it from the
  // command. One spent agent that doesn't speak for the command is enough to make the step a
  // person's; with no spent agents it is the command's own.
  Step(VEXStateCommand& command, VEXDialogState* to, const VEXDiaAction* action,
       const std::vector<VEXDialogAgent_var>& spent)
      : _command(command._self), _outermost(command.GetOutermost()), _from(command._current),
        _before(command._previous), _to(to), _action(action) {
    for (VEXDialogAgent* agent : spent) {
      _isByPerson |= !SpeaksForTheCommand(*agent);
      if (auto trace = agent->GiveTrace())
        _traces.push_back(std::move(trace));
    }
  }

  // The command owns the only lasting reference behind the weak pointer, so once it is destroyed
  // the step does nothing. Traces go back first, so that the undo method and the agents find the
  // earlier values.
  void Undo() override {
    const auto command = _command.lock();
    if (!command)
      return;
    for (const auto& trace : _traces)
      trace->Undo();
    (*command)->GoBack(_from, _before, _action ? _action->undo : nullptr, &VEXDialogAgent::AfterUndo);
  }
  // For a way from A to A with Z before it, Z stays the previous state, just as Enter leaves it;
  // for a way from A to B it is A.
  void Redo() override {
    const auto command = _command.lock();
    if (!command)
      return;
    for (const auto& trace : _traces)
      trace->Redo();
    (*command)->GoBack(_to, _from == _to ? _before : _from, _action ? _action->redo : nullptr,
                       &VEXDialogAgent::AfterRedo);
  }
  const VEXCommand* GetCommand() const override { return _outermost; }
  bool IsByPerson() const override { return _isByPerson; }

private:
  std::weak_ptr<VEXStateCommand*> _command;
  const VEXCommand* _outermost;
  VEXDialogState *_from, *_before, *_to;
  const VEXDiaAction* _action;
  bool _isByPerson = false;
  std::vector<std::unique_ptr<VEXUndoItem>> _traces;
};

// The agents may outlive the command, and the engine may still hold its steps, so both have to
// drop it here.
VEXStateCommand::~VEXStateCommand() {
  for (VEXDialogAgent* agent : _agents)
    std::erase(agent->_waiting, this);
  VEXDiaNoEngine::GetNoEngine()->ForgetWaysOf(this);
}

// The graph

VEXDialogState* VEXStateCommand::GetInitialState(const VEXString& name) {
  if (!_initial)
    _initial = AddDialogState(name);
  return _initial;
}

VEXDialogState* VEXStateCommand::AddDialogState(const VEXString& name) {
  _owned.push_back(VEXVar<VEXDialogState>::Take(new VEXDialogState(*this, name)));
  _states.push_back(_owned.back());
  return _states.back();
}

// The position stays at the end once reached, so further calls keep giving null until
// InitStateList.
VEXDialogState* VEXStateCommand::GetNextState() { return _next < _states.size() ? _states[_next++] : nullptr; }

// Without a source or a condition nothing is added. The agents of the condition are registered
// even if no state lists them, as only registered agents are reset and spent.
void VEXStateCommand::AddTransition(VEXDialogState* from, VEXDialogState* to, VEXStateCondition condition,
                                    VEXDiaAction* action) {
  if (!from || !condition.holds)
    return;
  for (VEXDialogAgent* agent : condition.agents)
    WaitFor(agent);
  from->_transitions.push_back({to, std::move(condition), action});
}

// Each action has its own allocation, so the pointers held by transitions and steps stay valid
// when the list grows.
VEXDiaAction* VEXStateCommand::Own(VEXDiaAction action) {
  _actions.push_back(std::make_unique<VEXDiaAction>(std::move(action)));
  return _actions.back().get();
}

// Conditions

bool VEXStateCommand::IsSet(VEXDialogAgent& agent) {
  // The mark is set even when the answer is no; SpendValuations later reads it to learn which
  // agents the condition asked about.
  agent._isLookedAt = true;
  return agent._isUnspent && agent.IsOutputSet();
}

VEXStateCondition VEXStateCommand::IsOutputSetCondition(VEXDialogAgent* agent) {
  if (!agent)
    return {[] { return false; }, {}};
  return {[agent] { return IsSet(*agent); }, {agent}};
}

VEXStateCondition VEXStateCommand::IsLastModifiedAgentCondition(VEXDialogAgent* agent, VEXNotificationKey key) {
  if (!agent)
    return {[] { return false; }, {}};
  return {[this, agent, key] {
            const VEXNotification* by = agent->GetNotification();
            // IsSet comes last, so the agent is marked as looked at only when it was valued last
            // and by a matching notification.
            return _lastModified == agent && by && key.Matches(*by) && IsSet(*agent);
          },
          {agent}};
}

VEXStateCondition VEXStateCommand::AndCondition(VEXStateCondition first, VEXStateCondition second) {
  // The agents are copied before the functions are moved out. When the first condition fails, the
  // agents of the second are not marked as looked at.
  std::vector<VEXDialogAgent*> agents = first.agents;
  agents.insert(agents.end(), second.agents.begin(), second.agents.end());
  return {[first = std::move(first.holds), second = std::move(second.holds)] { return first() && second(); },
          std::move(agents)};
}

// Agents

void VEXStateCommand::WaitFor(VEXDialogAgent* agent) {
  if (Contains(_agents, agent))
    return;
  _agents.push_back(agent);
  agent->_waiting.push_back(this);
}

// Transitions that name the agent go as well, because their conditions hold a plain pointer to it.
void VEXStateCommand::Forget(VEXDialogAgent* agent) {
  std::erase(_agents, agent);
  std::erase(_active, agent);
  std::erase(_selectionClients, agent);
  for (VEXDialogState* state : _states) {
    std::erase(state->_agents, agent);
    std::erase_if(state->_transitions,
                  [agent](const auto& transition) { return Contains(transition.condition.agents, agent); });
  }
}

void VEXStateCommand::Hear(VEXDialogAgent& agent, bool isNews) {
  _lastModified = &agent;
  // News makes a running GoOn go round once more, even if its last pass took no transition.
  _hasNews |= isNews;
  GoOnLater();
}

VEXNotifPropagationMode VEXStateCommand::AnalyseNotification(VEXCommand* sender, VEXNotification* notification) {
  if (!_current || (!_isOn && dynamic_cast<VEXVueNotification*>(notification)))
    return VEXNotifTransmit;
  // A copy, because an agent that takes the notification may change the state and with it the
  // list.
  const std::vector<VEXDialogAgent*> agents = _current->GetAgents();
  if (std::any_of(agents.begin(), agents.end(), [sender](VEXDialogAgent* agent) { return IsBelow(sender, agent); }))
    return VEXNotifTransmit; // they would hear one another without end
  // An agent has taken the notification if it says so, or if its count of acceptances changed
  // while it was receiving.
  const auto takes = [&](VEXDialogAgent* agent) {
    const int before = agent->_acceptances;
    return !agent->IsEnding() && (agent->Receive(sender, notification) || agent->_acceptances != before);
  };
  // The agents are asked again for each further thing that may be meant, but only in the running
  // command; an inner one leaves that to the command around it.
  do
    if (std::any_of(agents.begin(), agents.end(), takes))
      return VEXNotifDontTransmit;
  while (IsRunning() && GoOnToNextMeant(*notification));
  return VEXNotifTransmit;
}

/// Makes them ready for new values; those that no transition has used yet keep theirs.
void VEXStateCommand::PrepareAgents() {
  // The copies here and in the loops below keep the iteration valid when an agent changes the list
  // during the call.
  if (_current)
    for (VEXDialogAgent* agent : std::vector(_current->GetAgents()))
      if (!agent->_isUnspent)
        agent->InitializeAcquisition();
}

/// On are those of the current state, while the command is active. Many states share agents.
void VEXStateCommand::SwitchAgents() {
  // With a and b on and b and c wanted, a goes off, b is not touched and c goes on. The list of
  // active agents is changed before each call, so that a nested switch doesn't repeat it.
  const std::vector<VEXDialogAgent*> wanted =
      _isOn && _current ? _current->GetAgents() : std::vector<VEXDialogAgent*>();
  for (VEXDialogAgent* agent : std::vector(_active))
    if (!Contains(wanted, agent)) {
      std::erase(_active, agent);
      agent->Desactivate(this, nullptr);
      if (auto* inner = dynamic_cast<VEXStateCommand*>(agent))
        inner->SwitchOff(); // its override may leave that out
    }
  for (VEXDialogAgent* agent : wanted)
    if (!Contains(_active, agent)) {
      _active.push_back(agent);
      agent->Activate(this, nullptr);
      if (auto* inner = dynamic_cast<VEXStateCommand*>(agent))
        inner->SwitchOn();
    }
}

// The life of the command

bool VEXStateCommand::IsKeptAfterEnd() const {
  // Behaviour 0x20 gives 0x20 under the mask and passes; 0x60 gives 0x60 and fails. Start mode 0
  // fails in both cases.
  return (GetBehavior() & (Kept | EndsForGood)) == Kept && GetStartMode() != 0;
}

bool VEXStateCommand::IsRunning() const { return StartOf(this) != 0; }

// An inner command isn't running itself, so the search climbs through the first command that waits
// for it, until one runs or nobody waits.
VEXStateCommand* VEXStateCommand::GetOutermost() {
  return IsRunning() || _waiting.empty() ? this : _waiting.front()->GetOutermost();
}

VEXStatusChangeRC VEXStateCommand::Activate(VEXCommand*, VEXNotification* notification) {
  const auto* start = dynamic_cast<VEXStateActivateNotification*>(notification);
  if (start && start->GetType() == 0) {
    if (_isBuilt) // it was kept, with what it got the last time
      for (VEXDialogAgent* agent : std::vector(_agents))
        agent->InitializeAcquisition();
    // The number that the next undo request will get, so Cancel can reach back to exactly what was
    // done since this start.
    _firstStep = VEXUndoRequest::GetNextNumber();
    // Makes SwitchOn begin anew; when a command only comes back, its state is kept.
    _current = nullptr;
  }
  SwitchOn();
  if (VEXCSO* selected = start ? GetCSO() : nullptr; selected && selected->GetSize())
    for (VEXAcquisitionAgent* client : std::vector(_selectionClients))
      client->TakeSelection(*selected);
  GoOnLater(); // some may have been valued before
  return VEXStatusChangeRCCompleted;
}

VEXStatusChangeRC VEXStateCommand::Desactivate(VEXCommand*, VEXNotification*) {
  SwitchOff();
  return VEXStatusChangeRCCompleted;
}

VEXStatusChangeRC VEXStateCommand::Cancel(VEXCommand*, VEXNotification* notification) {
  for (VEXDialogAgent* agent : std::vector(_agents))
    if (!agent->IsEnding())
      agent->Cancel(this, notification);
  VEXDiaNoEngine::GetNoEngine()->ForgetWaysOf(this);
  // Both flags are cleared, so they hold for one run only; if both were set, undoing wins over
  // gathering.
  const bool gathers = std::exchange(_gathersAtEnd, false);
  if (std::exchange(_undoesAtEnd, false))
    AfterDelivery([first = _firstStep, start = StartOf(GetOutermost())] {
      VEXDiaNoEngine::GetNoEngine()->TakeBack(first, start);
    });
  else if (gathers)
    AfterDelivery([first = _firstStep] { VEXDiaNoEngine::GetNoEngine()->Gather(first); });
  AfterDelivery(&HighlightSelected);
  return VEXStatusChangeRCCompleted;
}

void VEXStateCommand::SwitchOn() {
  // The flag is set before the graph is built, so a nested call can't build it twice.
  if (!std::exchange(_isBuilt, true))
    BuildGraph();
  // Has to precede Begin, because SwitchAgents turns agents on only while this is set.
  _isOn = true;
  if (!_current)
    Begin();
  SwitchAgents();
  ShowPrompt();
}

void VEXStateCommand::SwitchOff() {
  // Cleared first, so that SwitchAgents wants no agents and switches all active ones off.
  const bool wasOn = std::exchange(_isOn, false);
  if (wasOn)
    SwitchAgents();
  if (VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame(); frame && (wasOn ? IsRunning() : IsOnTop(this)))
    frame->SetPrompt("");
}

void VEXStateCommand::InitializeAcquisition() {
  VEXDialogAgent::InitializeAcquisition();
  if (_isBuilt)
    Begin();
}

void VEXStateCommand::Begin() {
  _current = _previous = nullptr;
  // Without an explicit initial state the first one added serves; without states the command stays
  // at null.
  if (VEXDialogState* first = _initial || _states.empty() ? _initial : _states.front())
    Enter(first);
}

void VEXStateCommand::Enter(VEXDialogState* state) {
  // Entering the same state again keeps the previous one, but the agents are still made ready for
  // new values.
  if (state != _current)
    _previous = std::exchange(_current, state);
  PrepareAgents();
  SwitchAgents();
  ShowPrompt();
}

void VEXStateCommand::ShowPrompt() const {
  VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  // The running command shows even an empty prompt; an inner one shows only a text of its own, so
  // that it doesn't wipe out the outer one's.
  if (frame && (_isOn || IsOnTop(this)) && _current && (IsRunning() || !_current->GetResourceID().IsEmpty()))
    frame->SetPrompt(_current->GetResourceID());
}

// The way from state to state

void VEXStateCommand::GoOnLater() {
  // The captured reference keeps the command alive until the call comes, first after any replay
  // and then after the delivery.
  VEXDiaNoEngine::GetNoEngine()->AfterReplay(
      [self = VEXStateCommand_var(this)] { AfterDelivery([self] { self->GoOn(); }); });
}

void VEXStateCommand::GoOn() {
  // A nested call returns at once; the loop already going picks up its news through the flag set
  // in Hear.
  if (_isGoing || !_current || IsEnding())
    return;
  RunAsDelivery([this] {
    _isGoing = true;
    const VEXScopeExit settled([this] { _isGoing = false; });
    VEXCommandSelector::RunInPlaceOf(GetOutermost(), [this] {
      do
        _hasNews = false;
      while (TakeNextTransition() || _hasNews);
    });
  });
  VEXDiaNoEngine& engine = *VEXDiaNoEngine::GetNoEngine();
  // Undo waits until the transitions have settled. The count is taken out first, so requests made
  // meanwhile add to a new one, and the loop stops early when there is no step left.
  for (int steps = std::exchange(_stepsToUndo, 0); steps > 0 && engine.UndoStep(); --steps)
    engine.KeepUndone();
}

/// False: none holds, or the command has ended.
bool VEXStateCommand::TakeNextTransition() {
  VEXDialogState* const from = _current;
  if (!from || IsEnding())
    return _hasNews = false;
  for (std::size_t i = 0; i < from->_transitions.size(); ++i) { // conditions may add some
    // Cleared before each condition, so that the values looked at by a condition that failed
    // aren't used up by the one that holds.
    for (VEXDialogAgent* agent : _agents)
      agent->_isLookedAt = false;
    const VEXDialogState::Transition& transition = from->_transitions[i];
    if (transition.condition.holds()) {
      Take(transition);
      return true;
    }
    // Asking the condition has itself changed the state; the rest of this list no longer applies,
    // and the caller starts over with the new state.
    if (_current != from)
      return true;
  }
  return false;
}

/// Uses up what the condition looked at: the values of these agents.
std::vector<VEXDialogAgent_var> VEXStateCommand::SpendValuations() {
  std::vector<VEXDialogAgent_var> spent;
  // An agent that was already spent is left out, so no value enters two steps. The references keep
  // the agents alive while the action runs.
  for (VEXDialogAgent* agent : _agents)
    if (agent->_isLookedAt && std::exchange(agent->_isUnspent, false))
      spent.emplace_back(agent);
  return spent;
}

void VEXStateCommand::Take(const VEXDialogState::Transition& transition) {
  const std::vector<VEXDialogAgent_var> spent = SpendValuations();
  const bool wasRunning = IsRunning();
  // After a refusal the values are spent all the same, so the agents are made ready again; the
  // state stays and no step is stored.
  if (transition.action && !transition.action->run())
    return PrepareAgents();
  if (IsEnding() || IsRunning() != wasRunning) // the action has ended it
    return;
  // The end of a running command is not a step, but that of an inner one is, as the command around
  // it goes on.
  if (transition.to || !wasRunning)
    VEXDiaNoEngine::GetNoEngine()->Add(std::make_unique<Step>(*this, transition.to, transition.action, spent));
  if (transition.to)
    Enter(transition.to);
  else
    End();
}

/// Inside another command it gives its value to that one.
void VEXStateCommand::End() {
  // Cleared before the end is announced, so a late GoOn finds no state and returns.
  _previous = std::exchange(_current, nullptr);
  if (IsRunning())
    VEXCommandSelector::GetCommandSelectorInstance()->EndCommand(this);
  else
    Accept();
}

void VEXStateCommand::GoBack(VEXDialogState* to, VEXDialogState* previous, const std::function<bool()>& method,
                             void (VEXDialogAgent::*tell)()) {
  Enter(to);
  // Enter has noted the state just left as the previous one, which is wrong for a way back, so it
  // is replaced by the recorded one.
  _previous = previous;
  if (method)
    method();
  if (_current)
    for (VEXDialogAgent* agent : std::vector(_current->GetAgents()))
      (agent->*tell)();
}

void VEXStateCommand::RequestLocalUndo(int steps) {
  // Requests add up, 2 and then 1 making 3; negative numbers count as none.
  _stepsToUndo += std::max(steps, 0);
  GoOnLater();
}

// What is selected

VEXCSO* VEXStateCommand::GetCSO() const { return GetEditor() ? GetEditor()->GetCSO() : nullptr; }

void VEXStateCommand::EmptySO() {
  if (VEXCSO* selected = GetCSO())
    selected->Empty();
}

void VEXStateCommand::AddCSOClient(VEXAcquisitionAgent* agent) {
  if (!agent || Contains(_selectionClients, agent))
    return;
  WaitFor(agent);
  _selectionClients.push_back(agent);
}
