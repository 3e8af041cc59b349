#pragma once

#include "VEX3DViewer.h"

/// The view of a document.
class VEXNavigation3DViewer : public VEXClass<VEXNavigation3DViewer, VEX3DViewer> {
public:
  using VEXClass::VEXClass;
};
