#pragma once

#include <Geom2d_Curve.hxx>

#include <vector>

#include "VEXBody.h"

/// A part of an edge, with all faces that it lies on and its curves in their parameters. These run over the parameters
/// of the edge.
struct VEXLaidPart {
  struct Support {
    VEXFace* face;
    Handle(Geom2d_Curve) curve;
    bool operator==(const Support&) const = default;
  };
  double low, high;
  std::vector<Support> on;
};

/// What of an edge lies on faces, in the order of its parameters: nearer than the tolerance, and within their borders.
/// Parts end at borders, holes, seams and poles; neighbours have the same bound. Where the edge only pierces a face,
/// nothing lies on it.
std::vector<VEXLaidPart> VEXFindLaidParts(const VEXEdge*, const std::vector<VEXFace*>&, double tolerance);
