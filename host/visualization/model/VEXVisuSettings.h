#pragma once

#include "VEXMathConstant.h"

/// How finely bodies are cut into triangles for display.
class VEXVisuSettings {
public:
  static double GetFixed3DAccuracy() { return 0.1; }        // mm
  static int Get3DAccuracyMode() { return 0; }              // 1: the fixed accuracy counts, else the proportional one
  static double GetProportional3DAccuracy() { return 0.1; } // percent of the size
  static double GetMaximumAngle() { return VEXPI / 6; }     // between neighbouring triangles
};
