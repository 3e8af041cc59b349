#pragma once

#include <Geom_Surface.hxx>

#include <memory>
#include <vector>

#include "VEXMathLine.h"

/// Where a line meets a surface.
struct VEXPiercing {
  double t; // the length from the line's origin
  double u, v;
  VEXMathPoint point;
  bool touches; // without crossing: the line is tangent there, or runs along the surface
};

/// A surface prepared for lines that pierce it. On splines, whose poles hold each patch between them, only few patches
/// are searched.
class VEXPierce {
public:
  explicit VEXPierce(const Handle(Geom_Surface) &);
  /// All places between two lengths of the line, in their order. Of a line along the surface one.
  std::vector<VEXPiercing> Find(const VEXMathLine&, double low, double high) const;

private:
  struct Patches;
  Handle(Geom_Surface) _surface;
  std::shared_ptr<const Patches> _patches; // null: no spline
};
