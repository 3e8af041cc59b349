#pragma once

#include "VEXViewer.h"

/// A view into space. In a panel it shows everything at first.
class VEX3DViewer : public VEXClass<VEX3DViewer, VEXViewer> {
public:
  VEX3DViewer(VEXDialog* parent, const VEXString& name, std::uint64_t style, int width, int height, unsigned long = 0)
      : VEXClass(parent, name, style, width, height) {
    FrameAtFirst(parent != nullptr);
  }
};
