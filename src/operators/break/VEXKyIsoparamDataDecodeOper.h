#pragma once

#include "VEXTopOperator.h"

/// Lists the faces of a body that meet a cell along its edges.
class VEXKyIsoparamDataDecodeOper : public VEXTopOperator {
public:
  VEXKyIsoparamDataDecodeOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}

  // E_FAIL for null, which is stored all the same.
  virtual HRESULT SetBody(VEXBody* const&) = 0;
  virtual HRESULT SetCell(VEXCell* const&) = 0; // whose edges count
  virtual HRESULT SetFace(VEXFace* const&) = 0; // which is left out
  virtual HRESULT GetNeighbourFaces(VEXListPtrVEXFace&) = 0;
};

/// Run answers 1, or 0 when something is missing or the cell has fewer than two edges. Null without factory or context.
VEXKyIsoparamDataDecodeOper* VEXCreateKyIsoparamDataDecodeOper(VEXGeoFactory*, VEXTopData*);
