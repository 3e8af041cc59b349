#pragma once

#include "VEXCommand.h"

class VEXFrmEditor;

/// What waits for an input on behalf of a command: it is valued when the input has come.
class VEXDialogAgent : public VEXClass<VEXDialogAgent, VEXCommand> {
public:
  explicit VEXDialogAgent(const VEXString& name, std::uint64_t behaviour = 0,
                          VEXCommandMode mode = VEXCommandMsgUndefined)
      : VEXClass(nullptr, name, mode), _behaviour(behaviour) {}

  VEXFrmEditor* GetEditor() const; // the current one; null possible

  void AcceptOnNotify(VEXCommand* sender, VEXNotificationKey); // cumulative; null as sender means any
  void Accept(VEXNotification* = nullptr, int = 0);            // valued from now on
  /// The one accepted last. It is its sender's, so once the event is over this is null.
  VEXNotification* GetNotification() const { return _accepted ? *_accepted : nullptr; }

  virtual void InitializeAcquisition(); // ready for a new value
  virtual unsigned char IsOutputSet() { return _valued; }
  virtual void AfterUndo() {}
  virtual void AfterRedo() {}

  std::uint64_t GetBehavior() const { return _behaviour; }
  void SetBehavior(std::uint64_t behaviour) { _behaviour = behaviour; }

private:
  void AcceptNotified(VEXCommand*, VEXNotification* notification, void*) { Accept(notification); }

  std::uint64_t _behaviour;
  bool _valued = false;
  std::shared_ptr<VEXNotification*> _accepted;
};
using VEXDialogAgent_var = VEXVar<VEXDialogAgent>;
using VEXListPtrVEXDialogAgent = VEXListPtr<VEXDialogAgent>;
