/*
 * Passes all its points to the render as a single polyline.
 */
#include "VEX3DPolylineGP.h"

#include "VEXRender.h"

void VEX3DPolylineGP::DrawOn(VEXRender& render) { render.DrawPolyline(GetPoints(), GetNbPoints()); }
