#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "VEXFace.h"

/// The parts of a straight way in the parameters of a face that lie in it, as ratios of the way; rising. Null when it
/// runs on beyond the parameters of a face on a closed surface, which may lead back to it.
std::optional<std::vector<std::pair<double, double>>> VEXPartsOfStraightWay(const VEXFace*, const VEXSurParam& from,
                                                                            const VEXSurParam& to);
