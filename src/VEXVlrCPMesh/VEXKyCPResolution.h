#pragma once

#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"

/// Within which two points are one in the part that is edited.
inline double VEXKyGetPartResolution() {
  const auto factory = VEXGeoFactory_var::Take(GetGeometricalFactory(nullptr));
  return (factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance()).GetResolution();
}
