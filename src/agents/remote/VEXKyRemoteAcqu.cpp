#include "VEXKyRemoteAcqu.h"

#include "VEXSurface.h"

void VEXKyRemoteAcqu::SetSurfaceOnTheFlyMode() {
  SetBehavior(0x2000200000000);
  SetOrderedElementType(VEXSurface::ClassName());
}
