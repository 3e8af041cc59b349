#pragma once

#include <algorithm>

#include "VEXBorderRows.h"

// From knot to knot a border consists of arcs: by how much each of them is off, and which knots it lacks.

/// By how much two targets disagree where their borders meet: for each order of continuity, in parts of what is
/// allowed.
using VEXBorderDiscord = std::array<double, 4>;

/// Beside the start and the end of a border only those orders count on which others agree.
struct VEXBorderEnds {
  static constexpr double beside = 0.15; // of the border
  std::array<VEXBorderDiscord, 2> discords = {};
  int Count(double ratio) const { return ratio < beside ? CountAt(0) : ratio > 1 - beside ? CountAt(1) : 4; }
  int CountAt(int end) const {
    const VEXBorderDiscord& discord = discords[static_cast<std::size_t>(end)];
    const auto disagrees = [](double parts) { return parts > 1; };
    return static_cast<int>(std::find_if(discord.begin(), discord.end(), disagrees) - discord.begin());
  }
};

/// For each arc along the border the largest error, in parts of what is allowed. Jumps of curvature count by their
/// root: who sees one hardly sees how large it is.
std::vector<double> VEXMeasureBorder(const VEXBorderTarget&, const std::vector<VEXFitBreak>&,
                                     const Geom_BSplineSurface&, const VEXBorderMatch&, const VEXBorderEnds& = {});

/// What an arc along the border that is so far off lacks to follow a target of this degree: the joints that this has
/// there. An arc that has them, and the degree, is halved; beside a far longer one it takes what that one lacks.
std::vector<VEXBorderKnot> VEXSplitArc(const Geom_BSplineSurface&, int arc, double error, int degree,
                                       const std::vector<VEXFitBreak>&);
