/*
 * Draws its points through DrawLines when _kind is 0 and through DrawPolyline for any other value.
 */
#include "VEX3DLineGP.h"

#include "VEXRender.h"

void VEX3DLineGP::DrawOn(VEXRender& render) {
  if (_kind == 0)
    render.DrawLines(GetPoints(), GetNbPoints());
  else
    render.DrawPolyline(GetPoints(), GetNbPoints());
}
