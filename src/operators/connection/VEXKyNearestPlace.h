#pragma once

#include <memory>

#include "VEXDistanceMin.h"

/// Finds the place of a part of a curve that is nearest to a point. The part may run either way.
std::unique_ptr<VEXDistanceMinPtCrv> VEXKyFindNearest(const VEXMathPoint&, VEXCurve*, const VEXCrvParam& start,
                                                      const VEXCrvParam& end);
