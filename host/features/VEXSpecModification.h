#pragma once

#include "VEXOsmSetOfVEXISpecObject.h"

/// A record of something done to features, which can take it back and do it again. Whoever makes one gives it to the
/// current transaction.
class VEXSpecModification : public VEXClass<VEXSpecModification, VEXBaseUnknown> {
public:
  // What they touch goes into the set, which may be null.
  virtual void mRedo(int, VEXOsmSetOfVEXISpecObject**) = 0;
  virtual void mRefuse(VEXOsmSetOfVEXISpecObject**) = 0;
  virtual void Dump() {}

protected:
  unsigned _state = 0; // bit 1: undone; kept by the subclass
};
