#pragma once

#include "VEXClass.h"

/// Shows how far a long operation has come.
class VEXIProgressTaskUI : public VEXClass<VEXIProgressTaskUI, VEXBaseUnknown> {
public:
  virtual void SetRange(int first, int last) = 0;
  virtual void SetPosition(int position) = 0;
};
