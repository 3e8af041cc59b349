#pragma once

/// Something done that can be taken back and done again. Documents register them in the open step. When one throws, the
/// others of the step still run.
class VEXUndoItem {
public:
  virtual ~VEXUndoItem() = default;
  virtual void Undo() = 0;
  virtual void Redo() = 0;
  /// Of a later part of the same step, which then ends: true when this one does its work too.
  virtual bool TakeOver(VEXUndoItem&) { return false; }
};
