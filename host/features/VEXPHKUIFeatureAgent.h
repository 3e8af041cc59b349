#pragma once

#include "VEXMmuPartAgent.h"

/// Waits for a feature that a shape is designed with.
class VEXPHKUIFeatureAgent : public VEXClass<VEXPHKUIFeatureAgent, VEXMmuPartAgent> {
public:
  VEXPHKUIFeatureAgent(const VEXString& name, const char* type, std::uint64_t behaviour, unsigned long mode,
                       const VEXBaseUnknown_var& filter = {}, int = 0, int = 0, unsigned long extra = 0, int = 0)
      : VEXClass(name, type, behaviour, mode, filter, extra) {}
};
