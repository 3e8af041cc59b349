/*
 * Hands the cross symbol to its base class, which does all the work.
 */
#pragma once

#include "VEXKy3DBodyArcVisuRep.h"

/// The same with crosses.
class VEXKy3DBodyArcLimitsRep : public VEXKy3DBodyArcVisuRep {
public:
  explicit VEXKy3DBodyArcLimitsRep(VEXBody& body) : VEXKy3DBodyArcVisuRep(body, VEXSymbolCross) {}
};
