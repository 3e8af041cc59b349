#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Does the normal of a surface turn over from one place to the next, so that it runs back over itself?
class VEXTwistAnalysis : public VEXGeoOperator {
public:
  VEXTwistAnalysis(VEXGeoFactory*, VEXSoftwareConfiguration* configuration, VEXSurface* surface,
                   const VEXSurLimits& limits)
      : VEXGeoOperator(configuration), _surface(surface), _limits(limits) {}
  int Run() override;
  int IsTwisted();

private:
  VEXSurface_var _surface;
  VEXSurLimits _limits;
  int _twisted = -1;
};
