/*
 * Gives back a reference to end a primitive, and leaves drawing to the render.
 */
#include "VEXGraphicPrimitive.h"

#include "VEXRender.h"

void VEXGraphicPrimitive::Destroy(VEXGraphicPrimitive* gp) {
  if (gp)
    gp->Release();
}

void VEXGraphicPrimitive::Draw(VEXRender& render) { render.DrawPrimitive(this); }
