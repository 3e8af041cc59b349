#pragma once

#include "VEXError.h"
#include "VEXPartContainer.h"

/// What all types of shape design have in common.
struct VEXPHKTypes {
  static constexpr const char* Catalogue = "VEXShapeDesignStartUps.feat";
  static VEXGeoFactory& FactoryOf(const VEXSpecObject& feature) {
    VEXPartContainer* container = feature.GetPartContainer();
    if (!container || !container->GetGeoFactory())
      throw VEXError("The feature is in no document.");
    return *container->GetGeoFactory();
  }
};
