#pragma once

#include "VEXClass.h"

/// A feature that takes back its own changes.
class VEXIKyUndoRedoFeature : public VEXClass<VEXIKyUndoRedoFeature, VEXBaseUnknown> {
public:
  virtual HRESULT UndoRedo(int direction, int data) = 0; // 0 undo, 1 redo; what the change was made with
};
using VEXIKyUndoRedoFeature_var = VEXVar<VEXIKyUndoRedoFeature>;
