#pragma once

#include <memory>

#include "VEXConnectCheckerInterfaceOfSurfaces.h"
#include "VEXKyPairOfCurves.h"

/// The host's checker along the merged curve of a pair, of which these are the curves on either surface. The orientation
/// of the second side may differ from that of the pair. Null when something is missing; throws a VEXError.
std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces>
    VEXKyCreateBorderChecker(const VEXKyPairOfCurves&, VEXCurve* on1, VEXCurve* on2, short into2,
                             VEXSoftwareConfiguration*, bool needsLimits);
