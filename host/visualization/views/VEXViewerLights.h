#pragma once

#include "VEX3DLightSourceRep.h"
#include "VEXLighting.h"

class VEX3DViewpoint;

/// The lights that a viewer has: at first two that follow the view.
class VEXViewerLights {
public:
  VEXViewerLights();
  VEXViewerLights(const VEXViewerLights&) = delete;
  VEXViewerLights& operator=(const VEXViewerLights&) = delete;
  ~VEXViewerLights() { Take(nullptr, nullptr); }

  void Take(VEX3DLightSourceRep* first, VEX3DLightSourceRep* second); // ends the former ones
  VEX3DLightSourceRep* Get(int i) const { return _lights[i]; }        // 0 or 1; null possible
  VEXLighting See(const VEX3DViewpoint*) const;

  std::array<float, 3> ambient;
  VEXVar<VEXBaseUnknown> texture;

private:
  VEX3DLightSourceRep* _lights[2] = {};
};
