#pragma once

#include "VEXCommand.h"

/// Tells a command that it starts (0) or comes back from the stack (1).
class VEXStateActivateNotification : public VEXClass<VEXStateActivateNotification, VEXNotification> {
public:
  explicit VEXStateActivateNotification(int type) : _type(type) {}
  int GetType() const { return _type; }

private:
  int _type;
};

/// Tells a command that it ends: 0 normally, 1 from outside, 2 from outside as a parallel command.
class VEXStateCancelNotification : public VEXClass<VEXStateCancelNotification, VEXNotification> {
public:
  explicit VEXStateCancelNotification(int type) : _type(type) {}
  int GetType() const { return _type; }

private:
  int _type;
};

/// Starts, stacks and ends the commands that people run. These have no father; the selector is the last receiver of all
/// events and hands what reaches it down to the running one.
class VEXCommandSelector : public VEXClass<VEXCommandSelector, VEXCommand> {
public:
  VEXCommandSelector();
  ~VEXCommandSelector() override;
  static VEXCommandSelector* GetCommandSelectorInstance(); // null without an application

  void StartCommand(VEXCommand*,
                    bool stacked = true); // takes it over; not stacked: the running ones are cancelled first
  void EndCommand(VEXCommand*, bool fromOutside = false);
  void CancelAll(const VEXBaseUnknown* place = nullptr); // that were started there; null: wherever
  void ComeBack();                                       // the last one that is left, unless it never went
  VEXCommand* GetRunningCommand() const;
  void UnsetRepeated();                             // the running command ends for good, even one that would be kept
  int GetNumberOfStarts() const { return _starts; } // of commands, so far
  int GetStartOf(const VEXCommand*) const;          // which of them it was; 0 when it does not run
  const VEXBaseUnknown* GetPlaceOf(const VEXCommand*) const; // where it was started; null when it does not run
  /// A command works where it was started, whatever is in front.
  static void RunInPlaceOf(const VEXCommand*, const std::function<void()>& act);

  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;

  /// Where people work, as the frame knows it.
  static inline VEXBaseUnknown* (*FindPlace)() = nullptr;
  /// Another place is in front during the act.
  static inline void (*RunIn)(const VEXBaseUnknown* place, const std::function<void()>& act) = nullptr;

private:
  struct Started {
    VEXCommand_var command;
    bool isActive; // a parallel command stays so while others run above it
    int start;
    const VEXBaseUnknown* place; // it may be gone
    bool isFinishing = false, isForGood = false;
  };

  std::vector<Started>::iterator Find(const VEXCommand*);
  void Finish(VEXCommand*, bool fromOutside);
  void WakeLast();

  std::vector<Started> _stack;       // the last one runs
  std::vector<VEXCommand_var> _kept; // ended, to be started again
  int _starts = 0;
};
