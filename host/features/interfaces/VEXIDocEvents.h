#pragma once

#include "VEXClass.h"

/// The names of what a document publishes.
class VEXIDocEvents : public VEXClass<VEXIDocEvents, VEXBaseUnknown> {
public:
  virtual const char* GetUndoRedoEvent() = 0;
  virtual const char* GetPasteEvent() = 0;
};
using VEXIDocEvents_var = VEXVar<VEXIDocEvents>;
