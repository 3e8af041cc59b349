#pragma once

#include "VEXBody.h"
#include "VEXMassProperties1D.h"

/// The parameter at a part of an edge's length from its start vertex.
inline VEXCrvParam VEXKyGetParamAtRatio(const VEXEdge* edge, double ratio) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  const VEXMassProperties1D lengths(edge->GetCurve(), nullptr);
  return lengths.GetParamFromLength(start, ratio * lengths.GetLengthFromParams(start, end));
}
