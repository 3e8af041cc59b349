#pragma once

#include "VEXMmuPartAgent.h"

/// Waits for a feature that a shape is designed with.
class VEXPHKUIFeatureAgent : public VEXClass<VEXPHKUIFeatureAgent, VEXMmuPartAgent> {
public:
  VEXPHKUIFeatureAgent(const VEXString& name, const char* type, std::uint64_t behaviour, unsigned long mode,
                       const VEXBaseUnknown_var& filter = {}, int implicitSelection = 0, int connexSelection = 0,
                       unsigned long extra = 0, int contextualCreation = 0)
      : VEXClass(name, type, behaviour, mode, filter, extra), _implicitSelection(implicitSelection),
        _connexSelection(connexSelection), _contextualCreation(contextualCreation) {}
  int GetImplicitSelection() const { return _implicitSelection; }
  int GetConnexSelection() const { return _connexSelection; }
  int GetContextualCreation() const { return _contextualCreation; }

private:
  int _implicitSelection, _connexSelection, _contextualCreation;
};
