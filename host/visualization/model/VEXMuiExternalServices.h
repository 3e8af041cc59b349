/*
 * Sets and resets passing looks of an object through its visual properties.
 */
#pragma once

#include "VEXVisProperties.h"

/// Looks that an object has for a time.
class VEXMuiExternalServices {
public:
  static void SetTemporaryVisProperties(VEXBaseUnknown* object, const VEXVisPropertiesValues& values, int kind) {
    if (VEXVisProperties* properties = Find(object))
      properties->SetTemporary(values, kind);
  }
  static void ResetAllTemporaryVisProperties(VEXBaseUnknown* object) {
    if (VEXVisProperties* properties = Find(object))
      properties->ResetTemporary();
  }

private:
  static VEXVisProperties* Find(VEXBaseUnknown* object) {
    const VEXIVisProperties_var properties(object);
    // Temporary values need VEXVisProperties itself. An object with another implementation of the
    // interface, or with none, gives null, and both callers then do nothing.
    return dynamic_cast<VEXVisProperties*>(static_cast<VEXIVisProperties*>(properties));
  }
};
