#pragma once

#include <vector>

#include "VEXCurveMesh.h"
#include "VEXSurface.h"

/// How much a surface bends along one of its parameters, at most, in stretches one after the other.
struct VEXBends {
  struct Stretch {
    double end;    // where it begins is the end of the one before
    double second; // derivative
    double twist;  // mixed derivative
    double turn;   // of the tangent in a unit of the parameter
    double speed;  // first derivative
  };
  double start = 0;
  std::vector<Stretch> stretches;
  std::vector<double> creases; // where it is not smooth
};

struct VEXSurfaceBends {
  struct Box {
    double uLow, uHigh, vLow, vHigh;
  };
  VEXBends u, v;
  /// Of a spline the whole surface, by its control points; of others the part within the box.
  VEXSurfaceBends(const VEXSurface*, const Box&);

private:
  void ReadSpline(const class VEXNurbsSurface&);
  void ReadPlaces(const VEXSurface&, const Box&);
};
