#pragma once

#include <vector>

#include "VEXBody.h"

/// The parameters between which an edge lies on its curve.
struct VEXEdgeRange {
  double low, high;
};
VEXEdgeRange VEXRangeOf(const VEXEdge*);

/// A curve for an edge. The kernel's lines have no ends of their own, they end with their edge: one that ends elsewhere
/// is copied.
VEXCurve_var VEXLineOf(const VEXEdge*, VEXCurve*);

/// The pieces of an edge between parameters that rise, in the order of its curve and on the same curves. Neighbours
/// share their vertices.
std::vector<VEXEdge_var> VEXPartEdge(VEXGeoFactory*, const VEXEdge*, const std::vector<double>& at);

/// Puts cells where another one stood, in every domain that lists it.
void VEXPutInPlaceOf(VEXCell* old, const std::vector<VEXCell_var>& parts);
