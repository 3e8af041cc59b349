#pragma once

#include "VEXKyCurveBasedServices.h"
#include "VEXTemporary.h"

/// A feature's geometry while it is read. What was made to leave out its extrapolation goes with this object.
class VEXKyGeometryReading {
public:
  VEXKyGeometryReading(const VEXISpecObject_var& feature, bool deextrapolated)
      : result(GetGeometryFromSpec(feature, geometry, deextrapolated)),
        _made(deextrapolated && result == S_OK ? geometry : nullptr) {}

  VEXGeometry* geometry = nullptr;
  HRESULT result;

private:
  VEXTemporary<VEXGeometry> _made;
};
