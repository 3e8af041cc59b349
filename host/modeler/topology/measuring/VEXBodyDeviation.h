#pragma once

#include <optional>

#include "VEXBody.h"

/// The place of a body that lies farthest from another one. Where it has drawn back from one of its kind, what it has
/// left counts.
struct VEXBodyDeviation {
  VEXMathPoint point, foot; // on the body, and what is nearest to it on the other one
  double distance = -1;
};

/// Looks at so many by so many points of each face, or that many squared of each edge of a wire, and goes up from the
/// farthest. What was written in place since the other body was copied from this one is found however small it is.
/// Nothing when one of them is empty.
std::optional<VEXBodyDeviation> VEXFindDeviation(const VEXBody*, const VEXBody* from, int density);
