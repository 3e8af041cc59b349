#pragma once

#include "VEXClass.h"

/// Says of a feature what its display may draw, whatever its modes are. It is found with the data of the feature, by
/// the type "VEXDressUpDataCurveExt" or "VEXDressUpDataSurfaceExt".
class VEXIKyDressUpVisuTunning : public VEXClass<VEXIKyDressUpVisuTunning, VEXBaseUnknown> {
public:
  virtual HRESULT SetControlPointsDrawn(int) = 0; // 1 at first
  virtual int AreControlPointsDrawn() = 0;
};
using VEXIKyDressUpVisuTunning_var = VEXVar<VEXIKyDressUpVisuTunning>;
