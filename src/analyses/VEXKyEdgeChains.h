#pragma once

#include <array>
#include <vector>

#include "VEXMathPoint.h"

/// A piece of a chain: reversed, the chain runs from its second end to the first.
struct VEXKyChainLink {
  int piece; // from 0
  bool isReversed;
};
using VEXKyChain = std::vector<VEXKyChainLink>;

/// Joins pieces that meet end to end, each given by its two ends. A chain has the direction of its first given piece; a
/// closed one begins with that. Where more than two pieces meet, chains end. Pieces of different groups stay apart.
std::vector<VEXKyChain> VEXKyFindChains(const std::vector<std::array<VEXMathPoint, 2>>& pieces,
                                        const std::vector<int>& groups, double tolerance);
