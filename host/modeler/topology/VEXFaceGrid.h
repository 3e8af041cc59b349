#pragma once

#include <optional>

#include "VEXFaceMesh.h"

/// The mesh of a face that fills a whole spline surface and has no neighbour: points of the surface on a
/// grid along its parameters, as dense as its control points demand for the sag and the angle. None for any other face.
std::optional<VEXFaceMesh> VEXMeshFaceByGrid(const VEXFace*, double sag, double angle);
