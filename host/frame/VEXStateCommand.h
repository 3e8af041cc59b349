#pragma once

#include <type_traits>

#include "VEXDialogState.h"

class VEXCSO;

/// A command as a graph: in each state its agents wait for people, and what they get leads to another state.
///
/// What an agent gets is only noted; the command goes on when the delivery of that event is over. The transitions that
/// leave the state are then tried in the order in which they were added, and the first one whose condition holds is
/// taken: its action runs, then its target is current. This goes on until none holds. A valuation leads to one
/// transition only.
///
/// A state command is an agent itself: inside another one its end values it.
class VEXStateCommand : public VEXClass<VEXStateCommand, VEXDialogAgent> {
public:
  using VEXClass::VEXClass;
  VEXStateCommand(const VEXStateCommand&) = delete;
  VEXStateCommand& operator=(const VEXStateCommand&) = delete;
  ~VEXStateCommand() override;

  // The graph
  virtual void BuildGraph() {}                       // called once, before the first activation
  VEXDialogState* GetInitialState(const VEXString&); // makes it at first
  VEXDialogState* AddDialogState(const VEXString&);
  VEXDialogState* GetCurrentState() const { return _current; }   // null before the start and after the end
  VEXDialogState* GetPreviousState() const { return _previous; } // another one than the current; null possible
  void InitStateList() { _next = 0; }
  VEXDialogState* GetNextState(); // in order of creation, null past the end
  const std::vector<VEXDialogState*>& GetStates() const { return _states; }
  /// To null: the command ends after the action.
  void AddTransition(VEXDialogState* from, VEXDialogState* to, VEXStateCondition, VEXDiaAction* = nullptr);

  // Conditions, actions and filters. The methods are members of the derived command, private ones too; 0 means no, and
  // an action that answers so leaves the command in its state.
  VEXStateCondition IsOutputSetCondition(VEXDialogAgent*);
  VEXStateCondition IsLastModifiedAgentCondition(VEXDialogAgent*, VEXNotificationKey); // valued last, by this
  VEXStateCondition AndCondition(VEXStateCondition, VEXStateCondition); // the second is asked only if the first holds
  template <class C, class R> VEXStateCondition Condition(R (C::*method)(void*), void* data = nullptr) {
    return {Bind<C>(method, data), {}};
  }
  template <class C, class R>
  VEXDiaAction* Action(R (C::*method)(void*), std::type_identity_t<R (C::*)(void*)> undoMethod = nullptr,
                       std::type_identity_t<R (C::*)(void*)> redoMethod = nullptr, void* data = nullptr) {
    return Own({Bind<C>(method, data), Bind<C>(undoMethod, data), Bind<C>(redoMethod, data)});
  }
  template <class C>
  VEXAcquisitionFilter Filter(unsigned char (C::*method)(VEXDialogAgent*, void*), void* data = nullptr) {
    return [self = static_cast<C*>(this), method, data](VEXDialogAgent* agent) {
      return (self->*method)(agent, data) != 0;
    };
  }

  // The life of the command. Flags of its behaviour: 0x20 with a start mode other than 0: kept after its end, to be
  // started again; 0x40: not even then; 0x800000000: parallel.
  int GetStartMode() const { return _startMode; } // 0 ordinary; 1 and 3 are compared, nothing else
  void SetStartMode(int mode) { _startMode = mode; }
  bool IsKeptAfterEnd() const override;
  bool IsParallel() const override { return GetBehavior() & 0x800000000; }
  VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  void InitializeAcquisition() override; // back to the initial state
  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;

  // What is selected
  VEXCSO* GetCSO() const; // null without an open document
  void EmptySO();
  void AddCSOClient(VEXAcquisitionAgent*); // gets what is selected when the command starts or comes back

  // Undo
  void RequestLocalUndo(int steps);                 // as soon as no transition holds any more
  void ExecuteUndoAtEnd() { _undoesAtEnd = true; }  // all since the start, after Cancel; see TakeBack
  void GatherStepsAtEnd() { _gathersAtEnd = true; } // all since the start is one step then, if anything is left of it

private:
  friend class VEXDialogAgent;
  friend class VEXDialogState;
  class Step;

  template <class C, class R> std::function<bool()> Bind(R (C::*method)(void*), void* data) {
    if (!method)
      return {};
    return [self = static_cast<C*>(this), method, data] { return (self->*method)(data) != 0; };
  }
  VEXDiaAction* Own(VEXDiaAction);

  // For the agents and states.
  void WaitFor(VEXDialogAgent*);
  void Forget(VEXDialogAgent*);
  void Hear(VEXDialogAgent&, bool isNews);

  static bool IsSet(VEXDialogAgent&);
  void Build();
  void Begin();
  void Enter(VEXDialogState*);
  void PrepareAgents();
  void SwitchOn();
  void SwitchOff();
  void SwitchAgents();
  void ShowPrompt() const;
  void GoOnLater();
  void GoOn();
  bool TakeNextTransition();
  std::vector<VEXDialogAgent_var> SpendValuations();
  void Take(const VEXDialogState::Transition&);
  void End();
  void GoBack(VEXDialogState* to, VEXDialogState* previous, const std::function<bool()>& method,
              void (VEXDialogAgent::*tell)());
  bool IsRunning() const;
  VEXStateCommand* GetOutermost();

  std::shared_ptr<VEXStateCommand*> _self = std::make_shared<VEXStateCommand*>(this); // steps hold it weakly
  std::vector<VEXVar<VEXDialogState>> _owned;
  std::vector<VEXDialogState*> _states;
  std::vector<std::unique_ptr<VEXDiaAction>> _actions;
  std::vector<VEXDialogAgent*> _agents; // of all states and conditions
  std::vector<VEXDialogAgent*> _active; // those switched on
  std::vector<VEXAcquisitionAgent*> _selectionClients;
  VEXDialogState *_initial = nullptr, *_current = nullptr, *_previous = nullptr;
  const VEXDialogAgent* _lastModified = nullptr;
  std::size_t _next = 0;
  int _startMode = 0;
  int _stepsToUndo = 0;
  int _firstStep = 0; // of those that it makes
  bool _isBuilt = false, _isOn = false, _isGoing = false, _hasNews = false, _undoesAtEnd = false, _gathersAtEnd = false;
};
using VEXStateCommand_var = VEXVar<VEXStateCommand>;
