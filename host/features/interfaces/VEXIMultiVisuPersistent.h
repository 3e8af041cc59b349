#pragma once

#include "VEXModelNotifications.h"

/// Further ways in which a feature shows itself, each named after its interface, a VEXIVisuMode. They are off at first.
/// Viewers follow when the feature dispatches VEXModifyVisuMode, alone or in a batch, which switches the mode too.
class VEXIMultiVisuPersistent : public VEXClass<VEXIMultiVisuPersistent, VEXBaseUnknown> {
public:
  virtual VEXVisuModeType GetMode(const char* mode) = 0;
  virtual void SetMode(const char* mode, VEXVisuModeType) = 0;
};
using VEXIMultiVisuPersistent_var = VEXVar<VEXIMultiVisuPersistent>;
