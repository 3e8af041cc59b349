#pragma once

#include <algorithm>
#include <iterator>

#include "VEXKyManipulationFilter.h"
#include "VEXKyPTSupportType.h"

// The names of the panel's buttons. Supports: CompassNormalButton, MeshLinesButton, EltNormalButton,
// CompassPlaneButton, EltTgtButton, ScreenPlaneButton. Filters: FilterPointsButton, FilterMeshButton, FilterBothButton.
// Laws: ConstantLawButton, LinearLawButton, ConcavLawButton, ConvexLawButton, BellLawButton, those across with Cross
// before it, LinkButton. Others: SelectAllButton, SelectNoneButton, GlobalButton, SymmetryButton, HarmonizeButton,
// SmoothButton, LineProjectionButton, PlaneProjectionButton, InflexionsButton, DeviationButton,
// HarmonizationPlaneButton.

// The panel and the settings know supports and filters by their buttons, which count from 0.

inline constexpr int VEXKyCPSupportOfButton[] = {VEXKyCompassNormal, VEXKyMeshLines,      VEXKyElementNormal,
                                                 VEXKyCompassPlane,  VEXKyElementTangent, VEXKyScreenPlane};
inline constexpr int VEXKyCPFilterOfButton[] = {VEXKyPointsOnly, VEXKyMeshLinesOnly, VEXKyPointsAndMeshLines};

/// The button of what is stored, -1 when there is none.
template <class Codes> constexpr short VEXKyCPFindButton(const Codes& codes, int stored) {
  const auto found = std::find(std::begin(codes), std::end(codes), stored);
  return found == std::end(codes) ? short{-1} : static_cast<short>(found - std::begin(codes));
}
