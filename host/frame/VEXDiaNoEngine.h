#pragma once

#include <functional>

#include "VEXUndoRequest.h"

class VEXFrmEditor;

/// Keeps the steps that can be undone and redone. A step is open inside an event while a command runs, and from
/// NewTransaction to the end of the event; empty ones vanish.
class VEXDiaNoEngine {
public:
  static VEXDiaNoEngine* GetNoEngine();

  VEXUndoRequest* GetLastUndoRequest() const;                     // the step that would be undone next; null possible
  static VEXUndoRequest* NewTransaction();                        // the open step, if there is one
  static VEXUndoRequest* GetCurrentTransaction();                 // null when no step is open
  std::shared_ptr<const VEXUndoOutcome> GetOutcomeAtWork() const; // of the step that what is done now leads to
  static void CommitTransaction(VEXUndoRequest*);                 // everything after it becomes one step with it
  void Add(std::unique_ptr<VEXUndoItem>);                         // into the open step; without one it is dropped

  // A hand; false when there is nothing to take back or do again, and in the middle of a drag. While a command runs,
  // only its own steps.
  bool UserUndo();
  bool UserRedo();
  bool UndoStep(); // the same by a command
  /// What was undone last stays so: a redo leads its command the same way again, but brings back nothing else.
  void KeepUndone();

  /// Undoes the steps from that number on, for the command with that start. They can only be done again if one that
  /// started later has made some of them.
  void TakeBack(int fromNumber, int start);
  /// The steps from that number on become one, without what came and went in them. Those undone are forgotten.
  void Gather(int fromNumber);

  void Forget(const VEXFrmEditor*);     // what was done to its document, which is closed
  void ForgetWaysOf(const VEXCommand*); // from state to state: it has ended
  /// Whether a step that the command has taken goes back or forth.
  bool IsReplaying(const VEXCommand*) const;
  bool IsReplaying() const { return _replaying; }
  bool IsRedoing(const VEXUndoOutcome&) const; // the step that it belongs to
  /// Runs a function when no step is going back or forth, else at once.
  void AfterReplay(std::function<void()>);

private:
  friend class VEXUndoRequest;
  struct EndLater { // holders may still read it in this event
    void operator()(VEXUndoRequest*) const;
  };
  using Step = std::unique_ptr<VEXUndoRequest, EndLater>;

  void Open(VEXUndoRequest*);
  void Close();
  void Join(VEXUndoRequest&, int fromNumber);
  void JoinToPerson();
  void Run(VEXUndoRequest&, void (VEXUndoRequest::*act)());
  bool Replay(std::vector<Step>& from, std::vector<Step>& to, void (VEXUndoRequest::*act)());
  /// Items out of all steps. A step that loses its last one goes, too, unless it is open.
  void TakeOut(const std::function<bool(const VEXUndoRequest&, const VEXUndoItem&)>& isToGo);

  std::vector<Step> _done;   // the last one is undone first
  std::vector<Step> _undone; // the last one is redone first
  bool _open = false;        // the last one done
  const std::shared_ptr<const VEXUndoOutcome> _beginning = std::make_shared<VEXUndoOutcome>();
  std::shared_ptr<VEXUndoOutcome> _coming = std::make_shared<VEXUndoOutcome>(1); // of the step that closes next
  const VEXUndoRequest* _replaying = nullptr;
  std::vector<std::function<void()>> _afterReplay;
};
