#pragma once

#include <Geom2d_BSplineCurve.hxx>
#include <Geom_Surface.hxx>

#include <vector>

#include "VEXMathGridOfPoints.h"
#include "VEXMathPlane.h"

/// A surface prepared to be cut by planes, within a rectangle of its parameters: a plane that is dragged through it is
/// met from the same samples each time.
class VEXPlaneCut {
public:
  struct Limits {
    double uLow, uHigh, vLow, vHigh;
    bool operator==(const Limits&) const = default;
  };
  VEXPlaneCut(const Handle(Geom_Surface) &, const Limits&);

  /// The curves that the surface has in common with a plane, in its parameters: nowhere further from the plane than the
  /// tolerance. A line counts where the plane only touches the surface, or meets its border; a surface within the plane
  /// has none.
  std::vector<Handle(Geom2d_BSplineCurve)> Find(const VEXMathPlane&, double tolerance) const;

private:
  class Tracing;

  /// The samples along one parameter, in which all curves are as long as in space, roughly.
  struct Lines {
    std::vector<double> at;
    std::vector<double> sharp; // where the surface has an edge
    double scale = 1;          // from the parameter
    double low = 0, high = 0;  // the true ends: where all of a border is one point the samples begin beside it
    bool isClosed = false;

    bool HasBorderAt(int rank) const {
      return (rank == 0 && at.front() == low) || (rank + 1 == Size() && at.back() == high);
    }

    int Size() const { return static_cast<int>(at.size()); }
    bool IsSharp(double place) const;
    void Insert(const std::vector<double>& more);
    void Halve();
  };
  struct Samples {
    Lines first, second;
    VEXMathGridOfPoints points;
    VEXMathPoint& At(int i, int j) { return points(i, j); }
  };
  void Sample(Samples&) const;
  static VEXMathPlane MoveToSurface(const Samples&, const VEXMathPlane&, double tolerance);

  Handle(Geom_Surface) _surface;
  Samples _samples;
};
