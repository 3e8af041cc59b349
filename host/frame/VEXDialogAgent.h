#pragma once

#include "VEXCommand.h"
#include "VEXUndoItem.h"

class VEXFrmEditor;
class VEXStateCommand;

/// What waits for an input on behalf of a command: it is valued when the input has come, and the command goes on after
/// the delivery of that event.
class VEXDialogAgent : public VEXClass<VEXDialogAgent, VEXCommand> {
public:
  explicit VEXDialogAgent(const VEXString& name, std::uint64_t behaviour = 0,
                          VEXCommandMode mode = VEXCommandMsgUndefined)
      : VEXClass(nullptr, name, mode), _behaviour(behaviour) {}
  VEXDialogAgent(const VEXDialogAgent& other) // the commands that wait for the other one do not wait for this
      : VEXClass(other), _behaviour(other._behaviour) {}
  ~VEXDialogAgent() override;

  VEXFrmEditor* GetEditor() const; // the current one; null possible

  void AcceptOnNotify(VEXCommand* sender, VEXNotificationKey); // cumulative; null as sender means any
  void Accept(VEXNotification* = nullptr, int = 0);            // valued from now on
  /// The one accepted last. It is its sender's, so once the event is over this is null.
  VEXNotification* GetNotification() const { return _accepted ? *_accepted : nullptr; }

  virtual void InitializeAcquisition(); // ready for a new value
  virtual unsigned char IsOutputSet() {
    _isLookedAt = true;
    return _valued;
  }
  virtual void AfterUndo() {} // of a step that brought the command back to a state with this agent
  virtual void AfterRedo() {}
  /// What is seen of the values that a step has used: it goes and comes back with that step. Null: nothing.
  virtual std::unique_ptr<VEXUndoItem> GiveTrace() { return nullptr; }

  std::uint64_t GetBehavior() const { return _behaviour; }
  void SetBehavior(std::uint64_t behaviour) { _behaviour = behaviour; }

protected:
  bool IsUntaken() const { return _isUnspent; } // valued, but no transition has used that yet

private:
  friend class VEXStateCommand;
  void AcceptNotified(VEXCommand*, VEXNotification* notification, void*) { Accept(notification); }

  std::uint64_t _behaviour;
  bool _valued = false;
  std::shared_ptr<VEXNotification*> _accepted;

  // For the commands that wait for it.
  std::vector<VEXStateCommand*> _waiting;
  bool _isUnspent = false;
  bool _isLookedAt = false; // by the condition under way
  int _acceptances = 0;
};
using VEXDialogAgent_var = VEXVar<VEXDialogAgent>;
using VEXListPtrVEXDialogAgent = VEXListPtr<VEXDialogAgent>;
