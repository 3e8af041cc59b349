#pragma once

#include "VEXKyCPMeshLinks.h"
#include "VEXMathGridOfPoints.h"

/// Links two meshes along the one border of each whose points agree. Those that agree along several are not linked, nor
/// a curve to a surface.
void VEXKyLinkMeshes(const VEXMathGridOfPoints& first, VEXKyCPMeshLinks& linksOfFirst,
                     const VEXMathGridOfPoints& second, VEXKyCPMeshLinks& linksOfSecond, double resolution);
