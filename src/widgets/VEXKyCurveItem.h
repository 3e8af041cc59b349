#pragma once

#include "VEXDlgContextualMenu.h"
#include "VEXDlgPushItem.h"
#include "VEXKyContextualMenuData.h"

/// A curve that people can make from the menu of a selector field, or edit when it is the one selected.
struct VEXKyCurveItem {
  enum Number { None = 0, IsoparamCurve = 1, Curve3D = 2 };
  static VEXKyCurveItem Get(int number); // without name and type for any other number

  VEXUnicodeString name, type; // of the feature
  VEXString icon;
  VEXKyContextualMenuData data;

  /// With the text that a catalogue has for the verb, "Create." or "Edit.", and the name of the feature.
  static VEXDlgPushItem* AddTo(VEXDlgContextualMenu*, const char* catalogue, const char* verb,
                               const VEXUnicodeString& name, const VEXString& icon);
};
