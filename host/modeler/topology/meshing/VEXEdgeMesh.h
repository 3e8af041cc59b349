#pragma once

#include <memory>

#include "VEXBody.h"
#include "VEXCurveMesh.h"

/// The points of an edge, from its low to its high parameter. All faces round it take the same, so their meshes join:
/// there is one wherever the edge crosses a line between which one of them is meshed.
///
/// The same object as long as no point moves.
std::shared_ptr<const VEXCurveMesh> VEXMeshOf(const VEXEdge*, const VEXMeshLimits&);

/// Round a few points of the edge, for who only needs to know how large it is.
const VEXMathBox& VEXRoughBoxOf(const VEXEdge*);
