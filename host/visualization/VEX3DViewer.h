#pragma once

#include "VEXViewer.h"

/// A view into space.
class VEX3DViewer : public VEXClass<VEX3DViewer, VEXViewer> {
public:
  using VEXClass::VEXClass;
};
