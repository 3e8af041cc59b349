#pragma once

#include <optional>

#include "VEXISpecObject.h"
#include "VEXIVisProperties.h"

/// Whether a feature is shown; nothing when it doesn't say.
inline std::optional<VEXShowAttribut> VEXKyReadShow(const VEXISpecObject_var& feature) {
  const VEXIVisProperties_var properties(feature);
  VEXVisPropertiesValues values;
  VEXShowAttribut show = VEXShown;
  if (!properties || FAILED(properties->GetPropertiesAtt(values, VEXIVisProperties::Show)) ||
      FAILED(values.GetShowAttr(show)))
    return std::nullopt;
  return show;
}
