#pragma once

#include <Geom2d_BSplineCurve.hxx>

#include "VEXMathPlane.h"
#include "VEXSurfaceSamples.h"

/// A part of a surface prepared to be cut by planes: one that is dragged through it is met from the same samples each
/// time.
class VEXPlaneCut {
public:
  VEXPlaneCut(const Handle(Geom_Surface) & surface, const VEXSurfaceRange& range)
      : _surface(surface), _range(range), _samples(surface, range) {}

  /// The curves that the surface has in common with a plane, in its parameters: nowhere further from the plane than the
  /// tolerance. A line counts where the plane only touches the surface, or meets its border; a surface within the plane
  /// has none.
  std::vector<Handle(Geom2d_BSplineCurve)> Find(const VEXMathPlane&, double tolerance) const;

private:
  class Tracing;
  std::vector<Handle(Geom2d_BSplineCurve)> FindSlowly(const VEXMathPlane&, double tolerance) const;

  Handle(Geom_Surface) _surface;
  VEXSurfaceRange _range;
  VEXSurfaceSamples _samples;
};
