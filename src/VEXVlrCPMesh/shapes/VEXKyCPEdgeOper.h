#pragma once

#include "VEXMathGridOfPoints.h"
#include "VEXTopOperator.h"

/// Reshapes one edge of a skin by the control points of its curve. The edges beside it follow, and the faces are built
/// anew from them; the skin itself stays as it is.
class VEXKyCPEdgeOper : public VEXTopOperator {
public:
  VEXKyCPEdgeOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data) {}

  virtual HRESULT SetEdge(VEXBody*) = 0;          // of this one edge
  virtual HRESULT SetSkin(VEXBody*) = 0;          // that has it
  virtual HRESULT SetReferenceEdge(VEXBody*) = 0; // whose curve has the degree that the edge shall have
  virtual HRESULT SetControlPoints(const VEXMathGridOfPoints&) = 0; // in one column
};

/// Run answers 1 when there is a result, unlike the host's operators. Whoever calls GetResult owns the body.
VEXKyCPEdgeOper* VEXCreateKyCPEdgeOper(VEXGeoFactory*, VEXTopData*);
