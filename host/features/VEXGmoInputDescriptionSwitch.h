#pragma once

#include "VEXISpecObject.h"

/// How features describe their inputs while a command edits one. All descriptions are made when they are asked for, so
/// what commands say is only kept.
struct VEXGmoInputDescriptionSwitch {
  static void SetModeOfInputDescription(int to) { mode = to; }
  static void ManageInputDescriptionCache(const VEXISpecObject_var&, int action) { lastCacheAction = action; }
  static void SetCurrentEditedFeature(const VEXISpecObject_var& feature) { editedFeature = feature; }
  static inline int mode = 1, lastCacheAction = 0;
  static inline VEXISpecObject_var editedFeature;
};
