#pragma once

class VEXBaseUnknown;
class VEXCommand;

/// Something done that can be taken back and done again. Documents register them in the open step. When one throws, the
/// others of the step still run.
class VEXUndoItem {
public:
  virtual ~VEXUndoItem() = default;
  virtual void Undo() = 0;
  virtual void Redo() = 0;
  /// Of a later part of the same step, which then ends: true when this one does its work too.
  virtual bool TakeOver(VEXUndoItem&) { return false; }
  /// Forgets what came and went within it. False: nothing is left to take back.
  virtual bool Settle() { return true; }

  /// The document that it changed, with which it ends; null for others, which end with the editor of their step.
  virtual const VEXBaseUnknown* GetDocument() const { return nullptr; }
  /// The running command that went from one state to another; null for what was done to a document. Documents go back
  /// and forth first, so that a command finds them as they were.
  virtual const VEXCommand* GetCommand() const { return nullptr; }
  /// Whether a person has led the command there. What it did of its own accord belongs to its step before.
  virtual bool IsByPerson() const { return true; }
};
