#pragma once

#include <array>
#include <vector>

#include "VEXBody.h"
#include "VEXNurbs.h"
#include "VEXSurfaceSide.h"

/// Sums that tell one shape from another.
using VEXKyCstMatchSums = std::array<double, 3>;
VEXKyCstMatchSums VEXKySumUp(const VEXNurbsSurface&);
VEXKyCstMatchSums VEXKySumUp(const VEXNurbsCurve&);

/// A match constraint, and what it is matched with.
struct VEXKyCstMatchSeen {
  int constraint;
  std::vector<double> target; // numbers that are the same again when it is, be it after an undo

  bool operator==(const VEXKyCstMatchSeen&) const; // but for what nobody sees
  void Add(const VEXCell&);
  void AddSide(const VEXNurbsSurface&, const VEXSurfaceSide&, int rows); // of control points beside it
  void AddPointsOn(const VEXEdge&);
};
std::vector<int> VEXKyGetNumbers(const std::vector<VEXKyCstMatchSeen>&); // of the constraints
