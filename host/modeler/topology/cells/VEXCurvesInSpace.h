#pragma once

#include <Geom_Curve.hxx>

#include <vector>

#include "VEXPCurve.h"

/// Kept with a curve on a surface: the curves in space that edges on parts of it have in the kernel. One serves all
/// edges within its range, as long as the curve and its surface stay as they are.
class VEXCurvesInSpace {
public:
  struct Run {
    Handle(Geom_Curve) curve; // with the same parameters
    double low, high;
    double distance; // at most, from the curve on the surface
  };
  static Run Find(const VEXPCurve*, double low, double high); // made when none is known
  static void Keep(const VEXPCurve*, const Run&);             // as it came from elsewhere
  static void Copy(const VEXPCurve* from, const VEXPCurve* to);

private:
  static VEXCurvesInSpace& Of(const VEXPCurve*);

  std::vector<Run> _runs;
  std::uint64_t _seen = 0; // the change count of the curve
};
