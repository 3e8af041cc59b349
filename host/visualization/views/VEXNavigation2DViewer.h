#pragma once

#include "VEX2DViewer.h"

/// A flat view in which people move about.
class VEXNavigation2DViewer : public VEXClass<VEXNavigation2DViewer, VEX2DViewer> {
public:
  using VEXClass::VEXClass;
};
