#pragma once

#include "VEXBody.h"
#include "VEXMathDirection.h"

/// Measures how far a body has moved away from another, fast enough for every move of a hand. The bodies stay the
/// caller's. It measures when it is asked for a result, and only when something has changed since.
class VEXIKyMaxDeviationOp : public VEXClass<VEXIKyMaxDeviationOp, VEXBaseUnknown> {
public:
  virtual HRESULT SetReference(VEXBody*) = 0;
  virtual HRESULT SetCurrent(VEXBody*) = 0;
  virtual HRESULT SetQuality(int quality, int) = 0; // 1 normal, 3 fine
  virtual HRESULT Show(int, int, int) = 0;          // from now on a line leads to the worst place of each result
  virtual HRESULT Hide() = 0;

  // E_FAIL when there is nothing to compare. The position is on the current body; the first direction leads there from
  // the reference, the second is perpendicular to it.
  virtual HRESULT GetMaximum(double&) = 0;
  virtual HRESULT GetMaximumPosition(VEXMathPoint&) = 0;
  virtual HRESULT GetMaximumDirections(VEXMathDirection& first, VEXMathDirection& second) = 0;
};
using VEXIKyMaxDeviationOp_var = VEXVar<VEXIKyMaxDeviationOp>;
