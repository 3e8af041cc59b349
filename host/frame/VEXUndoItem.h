#pragma once

/// Something done that can be taken back and done again. Documents register them in the open step.
class VEXUndoItem {
public:
  virtual ~VEXUndoItem() = default;
  virtual void Undo() = 0;
  virtual void Redo() = 0;
};
