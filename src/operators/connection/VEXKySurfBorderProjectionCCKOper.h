#pragma once

#include "VEXFace.h"
#include "VEXKySurfCCKOper.h"

/// How a border of one face meets another face that it lies on or beside, be it in the middle of that.
class VEXKySurfBorderProjectionCCKOper : public VEXKySurfCCKOper {
public:
  using VEXKySurfCCKOper::VEXKySurfCCKOper;
  const char* GetClassNameW() override { return "VEXKySurfBorderProjectionCCKOper"; }

  virtual HRESULT SetFaces(VEXFace* first, VEXFace* second) = 0; // both, or none
  virtual HRESULT SetBorderEdge(VEXEdge*) = 0;                   // of the first face; it is projected onto the second
  virtual HRESULT SetEdges(VEXEdge* first, VEXEdge* second) = 0; // both, or none; so nothing needs to be projected
};

/// Null without factory or data. Run answers 1 when the border was measured, else 0.
VEXKySurfBorderProjectionCCKOper* VEXCreateKySurfBorderProjectionCCKOper(VEXGeoFactory*, VEXTopData*);
