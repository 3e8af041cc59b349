#pragma once

#include "VEXBody.h"
#include "VEXKyLocalRep.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXSymbolType.h"

/// Marks where the arcs of all wires of a body begin and end, each place once.
class VEXKy3DBodyArcVisuRep : public VEXKyLocalRep {
public:
  VEXKy3DBodyArcVisuRep(VEXBody&, VEXSymbolType);
  void Modify(VEXBody&);
  void GetPoints(VEXMathSetOfPointsND& points) const { points = _points; } // in the order of its reps

private:
  VEXMathSetOfPointsND _points{3};
  const VEXSymbolType _symbol;
};
