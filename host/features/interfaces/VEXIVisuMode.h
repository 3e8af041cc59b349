#pragma once

#include "VEXClass.h"

class VEXSurfacicRep;

/// Base of the interfaces that stand for a further way of showing a feature.
class VEXIVisuMode : public VEXClass<VEXIVisuMode, VEXBaseUnknown> {
public:
  virtual void Draw(VEXSurfacicRep&) = 0; // adds to what shows the feature
};
