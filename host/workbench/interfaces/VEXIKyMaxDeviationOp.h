#pragma once

#include "VEXBody.h"
#include "VEXMathDirection.h"

/// Measures how far a body has moved away from another, fast enough for every move of a hand. The bodies stay the
/// caller's. It measures when it is asked for a result, or to show one, and something has changed.
class VEXIKyMaxDeviationOp : public VEXClass<VEXIKyMaxDeviationOp, VEXBaseUnknown> {
public:
  virtual HRESULT SetReference(VEXBody*) = 0;
  virtual HRESULT SetCurrent(VEXBody*) = 0;              // also when the same one has changed
  virtual HRESULT SetQuality(int quality, int mode) = 0; // 1 normal, 3 fine
  virtual HRESULT Show(int, int, int) = 0;               // a line at the worst place, as long as there is a deviation
  virtual HRESULT Hide() = 0;

  // E_FAIL when there is nothing to compare. The position is on the current body; the first direction leads there from
  // the reference, the second is perpendicular to it.
  virtual HRESULT GetMaximum(double&) = 0;
  virtual HRESULT GetMaximumPosition(VEXMathPoint&) = 0;
  virtual HRESULT GetMaximumDirections(VEXMathDirection& first, VEXMathDirection& second) = 0;
};
using VEXIKyMaxDeviationOp_var = VEXVar<VEXIKyMaxDeviationOp>;
