#pragma once

#include "VEXBody.h"

struct VEXGmoUtilitiesBody {
  static int IsAContinuousWire(const VEXGeoFactory_var&, const VEXBody_var&); // 1: one wire, tangent at every joint
};
