/*
 * Draws the stored symbol at the points through the render's DrawMarkers.
 */
#include "VEX3DMarkerGP.h"

#include "VEXRender.h"

void VEX3DMarkerGP::DrawOn(VEXRender& render) { render.DrawMarkers(GetPoints(), GetNbPoints(), _symbol); }
