#pragma once

#include <Geom_Surface.hxx>

#include "VEXCellHistory.h"

/// A body of one face that covers a new surface.
VEXBody* VEXMakeWholeSkin(VEXGeoFactory*, const Handle(Geom_Surface) &);

/// The faces of a skin come from the edges that it was spanned between.
void VEXNoteSpannedFace(VEXCellHistory&, const std::vector<VEXCell*>& edges, const VEXBody* skin);
