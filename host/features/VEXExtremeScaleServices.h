#pragma once

#include "VEXIPrtContainer.h"

class VEXGeoFactory;

/// Lengths of documents at a scale of their own.
struct VEXExtremeScaleServices {
  static double GetScaleFactor(VEXGeoFactory*);
  static double GetScaleFactor(const VEXISpecObject_var& part);
  static double ScaleTheValue(double value, VEXGeoFactory* factory) { return value * GetScaleFactor(factory); }
  static double ScaleTheValue(double value, const VEXIPrtContainer_var&);
};
