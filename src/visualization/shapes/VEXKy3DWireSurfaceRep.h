#pragma once

#include "VEXKyWireFrameRep.h"

class VEXDocument;

/// Solid borders, dashed lines between them. Faces are cut in their own part, whatever document is named.
class VEXKy3DWireSurfaceRep : public VEXKyWireFrameRep {
public:
  VEXKy3DWireSurfaceRep(VEXBody* body, int isoU, int isoV, VEXKy3DWireSurfaceMode mode, VEXDocument*)
      : VEXKy3DWireSurfaceRep() {
    Modify(body, isoU, isoV, mode);
  }
  VEXKy3DWireSurfaceRep(VEXFace* face, int isoU, int isoV, VEXKy3DWireSurfaceMode mode, VEXDocument*)
      : VEXKy3DWireSurfaceRep() {
    Modify(face, isoU, isoV, mode);
  }
  VEXKy3DWireSurfaceRep(const VEXSurface* surface, const VEXSurLimits* limits, int isoU, int isoV,
                        VEXKy3DWireSurfaceMode mode, VEXDocument*)
      : VEXKy3DWireSurfaceRep() {
    Modify(surface, limits, isoU, isoV, mode);
  }

private:
  VEXKy3DWireSurfaceRep() : VEXKyWireFrameRep(2, 1) {}
};
