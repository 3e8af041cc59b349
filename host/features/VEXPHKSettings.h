#pragma once

#include "VEXCallbackManager.h"

/// The settings of shape design.
class VEXPHKSettings : public VEXClass<VEXPHKSettings, VEXCallbackManager> {
public:
  static VEXPHKSettings* GetPHKSettings();
  static const char* KeepNoKeepModeCB() { return "VEXPHKSettings::KeepNoKeepMode"; }

  /// Whether the elements that an operation uses stay: 0 to 5.
  int GetRealKeepMode() const { return _keepMode; }
  void SetKeepMode(int mode, int now);                       // now: a change not published yet is published
  double GetTMMergingDistanceValue() const { return 0.001; } // millimetres

private:
  int _keepMode = 0;
  bool _isPublished = true;
};
