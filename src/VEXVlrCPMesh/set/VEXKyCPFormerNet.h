#pragma once

#include "VEXKyCPVisualAid.h"
#include "VEXMathGridOfPoints.h"

/// The control points that an element had when its editing began.
class VEXKyCPFormerNet : public VEXKyCPVisualAid {
public:
  explicit VEXKyCPFormerNet(const VEXMathGridOfPoints&);
};
