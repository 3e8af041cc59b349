#pragma once

#include "VEXISpecObject.h"
#include "VEXMathVector.h"

/// A plane through the origin of the part, as the menus of fields offer it.
struct VEXPartPlane {
  const char *menu, *title;
  VEXMathDirection first, second;

  static const VEXPartPlane* Find(const std::string& menu); // null for other items
  /// In the part that is edited; null without one. Made hidden when the part has none yet.
  VEXISpecObject_var GetFeature() const;
};
