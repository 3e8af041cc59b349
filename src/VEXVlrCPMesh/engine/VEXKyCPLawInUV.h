#pragma once

#include "VEXKyCPLaw.h"

/// The law of meshes that are dragged as one: the move dies away towards limits that may lie in other meshes.
class VEXKyCPLawInUV : public VEXKyCPLaw {
public:
  using VEXKyCPLaw::VEXKyCPLaw;
  HRESULT Compute() override;

  /// The two limits of the line under the hand, in one column, and those of each line across it, a column for each.
  void SetMoveData(const VEXMathPoint& hand, const int& directionIndex, const VEXMathGridOfPoints& mainLimits,
                   const VEXMathGridOfPoints& crossLimits);

private:
  VEXMathGridOfPoints _mainLimits, _crossLimits;
  VEXMathPoint _hand;
  int _directionIndex = 0;
};
