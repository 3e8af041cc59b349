#pragma once

#include "VEXViewer.h"

/// A flat view.
class VEX2DViewer : public VEXClass<VEX2DViewer, VEXViewer> {
public:
  VEX2DViewer(VEXDialog* parent, const VEXString& name, std::uint64_t style, int width, int height, unsigned long = 0)
      : VEXClass(parent, name, style, width, height, VEX2DViewpoint_var::Take(new VEX2DViewpoint)) {}

  /// Shows this range in the middle, as large as it goes; an empty one changes nothing.
  void ReframeOn(float xmin, float xmax, float ymin, float ymax) {
    float width, height;
    GetGraphicSize(width, height);
    GetMain2DViewpoint()->ShowRange({xmin, ymin}, {xmax, ymax}, width, height);
  }
};
