/*
 * Lets the render judge visibility from the attributes and flat bounding box.
 */
#include "VEX2DRep.h"

#include "VEXRender.h"

bool VEX2DRep::IsSeenBy(VEXRender& render) { return render.IsVisible2D(GetGraphicAttributeSet(), _bounding, this); }
