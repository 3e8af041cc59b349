#pragma once

#include <memory>

#include "VEXKyPairOfCurves.h"

/// The curve of an edge on the surface of a face. Of a seam, which has two, one other than the given one.
VEXPCurve* VEXKyGetCurveOnFace(VEXEdge*, VEXFace*, const VEXCurve* other = nullptr);

/// Two borders, each as long as its edge, without a tolerance where that is below 0. Null when one of them has no curve
/// on its face.
std::unique_ptr<VEXKyPairOfCurves> VEXKyCreatePairOfBorders(VEXEdge*, VEXFace*, VEXEdge*, VEXFace*, double tolerance);

/// Whether the borders of a pair run together within its tolerance, over a twentieth of the shorter edge at least. The
/// configuration says how the common part is measured.
bool VEXKyRunTogether(VEXKyPairOfCurves&, VEXSoftwareConfiguration*);
