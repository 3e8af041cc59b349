#pragma once

#include "VEXKyIdentificator.h"

/// What a curve is picked for.
enum VEXKyCurveId : int {
  VEXKyProfileForLoft,
  VEXKyGuideForLoft,
  VEXKyProfileForSweep,
  VEXKySpineForSweep,
  VEXKyGuideForSweep,
  VEXKyRefProfilesForSweep,
  VEXKySpineForFillet,
  VEXKyFirstCrvOnSrfForFillet,
  VEXKySecondCrvOnSrfForFillet
};

/// Labels a curve. Those of a loft have two texts, of which a click chooses the plain or the dominant one.
class VEXKyCurveIdentificator : public VEXKyIdentificator {
public:
  VEXKyCurveIdentificator(VEXCommand* father, const VEXISpecObject_var&, const VEXKyCurveId& role);

private:
  static HRESULT ComputeIdTagPosition(const VEXISpecObject_var&, VEXMathPoint&, VEXMathDirection&);
  static HRESULT ComputeContTagPosition(const VEXISpecObject_var&, VEXMathPoint&, VEXMathDirection&);
};
