#pragma once

#include <Geom_BSplineSurface.hxx>
#include <gp_Ax2.hxx>

#include <vector>

#include "VEXSpline.h"

/// What a lid is to keep to, over the plane of a contour.
struct VEXLidSample {
  double x, y, z;
  bool isTangent = false;
  double acrossX = 0, acrossY = 0, slope = 0; // of the border in the plane, and how the lid is to rise that way
  double turn = 1;                            // of the lid about the border, by its slope
  double trust = 1;                           // in the slope
  double awayX = 0, awayY = 0, bend = 0;      // where what is touched leads, and how it bends that way
};
using VEXLidSamples = std::vector<VEXLidSample>;

/// A direction of a lid, on even knots.
struct VEXLidAxis {
  struct Weights {
    int first, unused;
    std::vector<double> value, slope;
  };

  VEXLidAxis(double from, double size, int arcs);
  Weights At(double place) const;
  double GetPole(int i) const;
  VEXSplineKnots GetKnots() const;

  double from, step;
  int poles;
  VEXSplineKnots knots;
};

/// Heights over a rectangle, as a spline that keeps to the samples and else bends as evenly as what is round them.
class VEXLidHeights {
public:
  VEXLidHeights(VEXLidAxis x, VEXLidAxis y, const VEXLidSamples&);

  struct Deviation {
    double gap = 0, lean = 0;
  };
  Deviation GetDeviation(const VEXLidSamples&) const; // the worst
  /// Whether it leaves the heights of the samples by more than half of these, inside them.
  bool IsBowl(const VEXLidSamples&, double tolerance) const;
  /// The parameters of the lid are the places in the plane.
  Handle(Geom_BSplineSurface) MakeSurface(const gp_Ax2& plane) const;

private:
  double GetSlope(const VEXLidSample&) const;
  double Sum(double x, double y, bool slopeX, bool slopeY) const;

  VEXLidAxis _x, _y;
  std::vector<double> _poles;
};
