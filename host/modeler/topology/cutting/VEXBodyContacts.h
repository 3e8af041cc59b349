#pragma once

#include <optional>
#include <vector>

#include "VEXBody.h"

/// A place where two bodies meet, with the cells that do.
struct VEXBodyContact {
  VEXMathPoint point;
  VEXCell_var cells[2];
  VEXCrvParam param; // on the first that is an edge
  VEXSurParam place; // on the one that is a face, when the place lies inside
  bool isInside = false;
};

/// Where bodies of points, wires and faces come within a tolerance, each place as often as cells meet there, in the
/// order of the first body. Nothing when they have more than points in common.
std::optional<std::vector<VEXBodyContact>> VEXFindBodyContacts(const VEXBody*, const VEXBody*, double tolerance);
