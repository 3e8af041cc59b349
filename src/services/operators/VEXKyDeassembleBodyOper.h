#pragma once

#include "VEXIProgressTaskUI.h"
#include "VEXTopOperator.h"

/// Takes a body apart: a body for each domain, or one for each face, else each edge, else each vertex.
class VEXKyDeassembleBodyOper : public VEXTopOperator {
public:
  VEXKyDeassembleBodyOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}

  virtual void SetBody(VEXBody*) = 0;
  virtual void SetMode(unsigned char mode) = 0; // 1: by domains
  virtual void SetProgressTask(VEXIProgressTaskUI*) = 0;
  /// The bodies are the caller's from now on. E_FAIL when there are none.
  virtual HRESULT GetResult(VEXListPtrVEXBody&, VEXListPtrVEXGeometry* failed) = 0;
  using VEXTopOperator::GetResult;
};

/// Run answers 1 when no cell failed.
VEXKyDeassembleBodyOper* VEXCreateTopKyDeassembleBodyOper(VEXGeoFactory*, VEXTopData*, VEXBody*, unsigned char mode,
                                                          VEXIProgressTaskUI*);
