#pragma once

#include "VEXKnotVector.h"
#include "VEXMathGridOfPoints.h"
#include "VEXNurbs.h"

/// Knots and control points of a surface, as they were then.
struct Net {
  explicit Net(const VEXNurbsSurface* surface)
      : u(*surface->GetKnotVectorU()), v(*surface->GetKnotVectorV()),
        poles(u.GetNumberOfVertices(), v.GetNumberOfVertices()) {
    for (int i = 0; i < poles.GetNbRows(); ++i)
      for (int j = 0; j < poles.GetNbColumns(); ++j)
        surface->GetOneControlPoint(i + 1, j + 1, poles(i, j));
  }
  VEXKnotVector u, v;
  VEXMathGridOfPoints poles;
};
