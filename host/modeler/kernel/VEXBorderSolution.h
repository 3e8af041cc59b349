#pragma once

#include "VEXBorderError.h"
#include "VEXBorderMatch.h"
#include "VEXKernelGuard.h"

/// Turns a surface so that a side of it lies at the low end of u and runs up v.
void VEXTurnToStart(const Handle(Geom_BSplineSurface) &, const VEXSide&);
void VEXTurnBack(const Handle(Geom_BSplineSurface) &, const VEXSide&);

/// One of several borders that a surface is matched at.
struct VEXMatchedBorder {
  VEXSide side;
  const VEXBorderTarget* target;
  VEXBorderMatch match;
};

/// What is done for one of several borders: an error carries its number.
template <class F> auto VEXAtBorder(std::size_t border, F work) -> std::invoke_result_t<F> {
  try {
    return VEXGuard(work);
  } catch (const VEXError& error) {
    throw VEXBorderError(error, border);
  }
}

/// The surface with all these borders on their targets, in one solution, so that their order doesn't matter. Where two
/// of them meet and their targets disagree, both give way. VEXBorderError if one cannot be kept.
Handle(Geom_BSplineSurface)
    VEXMatchBorders(const Handle(Geom_BSplineSurface) & surface, const std::vector<VEXMatchedBorder>&);
