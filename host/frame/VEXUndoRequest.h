#pragma once

#include <memory>
#include <vector>

#include "VEXUndoItem.h"
#include "VEXUnicodeString.h"

class VEXDiaNoEngine;
class VEXFrmEditor;

/// Tells whoever keeps something that belongs to a step what has become of it.
struct VEXUndoOutcome {
  int number = 0; // later steps have higher ones
  bool stands = true;
};

/// A step that people take back at once. Made with new it is the engine's, and what is done until the end of the event
/// belongs to it.
class VEXUndoRequest {
public:
  VEXUndoRequest(const VEXUnicodeString& undoTitle, const VEXUnicodeString& redoTitle, VEXDiaNoEngine* = nullptr,
                 int = 0);
  VEXUndoRequest(const VEXUndoRequest&) = delete;
  VEXUndoRequest& operator=(const VEXUndoRequest&) = delete;
  virtual ~VEXUndoRequest();

  const VEXUnicodeString& GetUndoTitle() const { return _undoTitle; }
  const VEXUnicodeString& GetRedoTitle() const { return _redoTitle; }
  int GetUndoNumber() const { return _number; } // later steps have higher ones
  void AddUndoUntilNum(int number);             // the steps from that number on become one: this
  static int GetNextNumber();                   // of the step made next

private:
  friend class VEXDiaNoEngine;
  void Undo(); // the last item first; the first error goes on when all have run
  void Redo();
  std::vector<VEXUndoItem*> GetItems(bool ofCommands) const;
  const VEXCommand* GetCommandAtWork() const; // which went on of its own accord, without a person; null otherwise
  bool IsOf(const VEXCommand*) const;
  void SetStanding(bool);
  void Gather(); // steps that were joined have several items of one document

  VEXUnicodeString _undoTitle, _redoTitle;
  int _number;
  int _commandsStarted;        // before it
  int _startOfCommand;         // of the one that ran, of several the last; 0 without one
  const VEXFrmEditor* _editor; // in which the last one was started; without one that in front
  std::vector<std::unique_ptr<VEXUndoItem>> _items;
  std::vector<std::shared_ptr<VEXUndoOutcome>> _outcomes; // its own and those of the steps that became one with it
};
