#pragma once

#include "VEXBody.h"

// Where curves go on from edges.

/// An end of an edge, and how a curve that goes on from it leaves it.
struct VEXKyEdgeEnd {
  VEXCurve_var curve = nullptr; // null without such an end
  VEXCrvParam at = {};
  int way = 0; // 1 as the curve runs, -1 against it
};
VEXKyEdgeEnd GetEdgeEnd(const VEXEdge*, bool atStart);

/// The edge of a body that goes on from another one at a vertex; null without any, or when something is missing.
VEXEdge* FindContiguousEdge(VEXVertex*, const VEXEdge*, VEXBody*);
