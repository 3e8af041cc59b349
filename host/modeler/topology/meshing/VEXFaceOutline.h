#pragma once

#include <gp_Pnt2d.hxx>

#include <vector>

#include "VEXFace.h"
#include "VEXNearestOnSurface.h"

/// The borders of a face in the parameters of its surface, as polygons: quick to ask, and as exact as a picture.
class VEXFaceOutline {
public:
  explicit VEXFaceOutline(const VEXFace&);
  const VEXNearestOnSurface::Limits& GetBox() const { return _box; }
  const std::vector<gp_Pnt2d>& GetPoints() const { return _points; } // none where the face is without end
  bool Contains(double u, double v) const;

private:
  void AddLoop(const VEXFace&, const VEXLoop&);
  void AddEdge(const VEXFace&, const VEXEdge&, short orientation);

  std::vector<gp_Pnt2d> _points;
  std::vector<std::pair<gp_Pnt2d, gp_Pnt2d>> _pieces;
  VEXNearestOnSurface::Limits _box = {1e300, -1e300, 1e300, -1e300};
};
