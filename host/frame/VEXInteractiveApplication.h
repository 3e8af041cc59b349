#pragma once

#include "VEXBaseUnknown.h"
#include "VEXClass.h"

/// The application while it works for somebody.
class VEXInteractiveApplication : public VEXClass<VEXInteractiveApplication, VEXBaseUnknown> {
public:
  void UpdateDisplay(); // draws what is marked, and lets no event of the user through
};
