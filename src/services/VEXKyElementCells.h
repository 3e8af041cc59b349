#pragma once

#include <optional>

#include "VEXBody.h"

// The cells of a body that is converted, and places on them for tags.

VEXCell* VEXKyFirstCell(const VEXBody*); // of its first domain; null without one
int VEXKyCountCells(const VEXBody*);     // that its domains list

/// The faces of a body or, when it has none, its edges.
VEXListPtrVEXCell VEXKyFacesOrEdges(const VEXBody*);
VEXGeometry* VEXKyCarrierOf(const VEXCell*); // the surface of a face, the first curve of an edge, else null
/// The part of its surface that a face covers, or all of it where that can't be told.
VEXSurLimits VEXKyLimitsOfFace(const VEXFace*);
/// So far along an edge, or along both directions of a face. None for other cells.
std::optional<VEXMathPoint> VEXKyPlaceOn(VEXCell*, double ratio);
