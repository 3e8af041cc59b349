#pragma once

#include "VEXTopOperator.h"

/// Cuts bodies with another one, which usually holds the plane faces of a set of planes. Run answers 1 when there is a
/// section. All sections together are one body, the caller's: wires with as few edges as they can have.
class VEXKyCuttingPlanesOper : public VEXTopOperator {
public:
  VEXKyCuttingPlanesOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}
  virtual HRESULT SetCuttingBody(VEXBody*) = 0; // null changes nothing
  virtual HRESULT AddBodyToCut(VEXBody*) = 0;   // null is passed over
};

VEXKyCuttingPlanesOper* VEXCreateTopKyCuttingPlanesOp(VEXGeoFactory*, VEXTopData*); // null without either
