#pragma once

#include <vector>

#include "VEXBody.h"
#include "VEXTopData.h"

/// The cells into which a body is taken apart: of each domain the faces, else the edges, else the vertices.
std::vector<VEXCell*> VEXKyGetPieces(const VEXBody*);
/// A new body of a copy of the cell; of a vertex the vertex itself. Null when it failed; VEXError passes on.
VEXBody* VEXKyExtractPiece(VEXGeoFactory*, VEXTopData*, VEXCell*);
