#pragma once

#include <Geom2d_BSplineCurve.hxx>
#include <Geom_Surface.hxx>

#include <vector>

#include "VEXCellHistory.h"

/// A body of one face that covers a new surface.
VEXBody* VEXMakeWholeSkin(VEXGeoFactory*, const Handle(Geom_Surface) &);

/// Likewise, inside curves in the parameters of the surface.
VEXBody* VEXMakeSkinWithin(VEXGeoFactory*, const Handle(Geom_Surface) &,
                           const std::vector<Handle(Geom2d_BSplineCurve)>&);

/// The faces of a skin come from the edges that it was spanned between.
void VEXNoteSpannedFace(VEXCellHistory&, const std::vector<VEXCell*>& edges, const VEXBody* skin);

/// Likewise, for borders that each have a wire.
template <class Borders>
void VEXNoteSpannedBorders(VEXCellHistory& history, const Borders& borders, const VEXBody* skin) {
  std::vector<VEXCell*> edges;
  for (const auto& border : borders) {
    VEXListPtrVEXCell own;
    border.wire->GetAllCells(own, 1);
    edges.insert(edges.end(), own.begin(), own.end());
  }
  VEXNoteSpannedFace(history, edges, skin);
}
