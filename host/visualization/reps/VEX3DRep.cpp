/*
 * Folds matrix and placement into the one transformation of the rep, and tests visibility by its
 * sphere.
 */
#include "VEX3DRep.h"

#include "VEXRender.h"

void VEX3DRep::Arrange() { Place(VEX4x4Matrix(GetMatrix().GetTransformation() * GetPlacement().GetTransformation())); }

bool VEX3DRep::IsSeenBy(VEXRender& render) { return render.IsVisible3D(GetGraphicAttributeSet(), _bounding, this); }
