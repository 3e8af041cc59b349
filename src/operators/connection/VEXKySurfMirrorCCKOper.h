#pragma once

#include "VEXFace.h"
#include "VEXKySurfCCKOper.h"
#include "VEXPCurve.h"
#include "VEXPlane.h"

/// How a surface meets its own mirror image along a border. The image has its border on the plane, which it leaves at a
/// right angle.
class VEXKySurfMirrorCCKOper : public VEXKySurfCCKOper {
public:
  using VEXKySurfCCKOper::VEXKySurfCCKOper;
  const char* GetClassNameW() override { return "VEXKySurfMirrorCCKOper"; }

  virtual HRESULT SetBorderPCurve(VEXPCurve*) = 0; // along a parameter line, else the run throws a VEXFrFOpeInputError
  virtual HRESULT SetMirrorPlane(VEXPlane*) = 0;
  virtual HRESULT SetFace(VEXFace*) = 0; // on whose side of the border the surface counts; null: on the farther one
};

/// Run answers 1 when the border was measured, else 0.
HRESULT VEXCreateKySurfMirrorCCKOper(VEXGeoFactory*, VEXTopData*, VEXKySurfMirrorCCKOper*&);
