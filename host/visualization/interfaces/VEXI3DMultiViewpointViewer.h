#pragma once

#include "VEXViewpoint.h"

/// A viewer that shows its scene from several sides at once.
class VEXI3DMultiViewpointViewer : public VEXClass<VEXI3DMultiViewpointViewer, VEXBaseUnknown> {
public:
  virtual int GetState() = 0; // 0: just now from one side only
  virtual std::vector<VEXViewpoint*> GetViewpoints() = 0;
};
using VEXI3DMultiViewpointViewer_var = VEXVar<VEXI3DMultiViewpointViewer>;
