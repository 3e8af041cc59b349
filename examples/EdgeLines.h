/*
 * Sets up the look of a line, and turns an edge into a polyline with that look.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "VEX3DCustomRep.h"
#include "VEX3DPolylineGP.h"
#include "VEXBody.h"
#include "VEXFaceMesh.h"
#include "VEXPalette.h"

// Edges as pictures show them, in colours of their own.

inline VEXGraphicAttributeSet Paint(unsigned red, unsigned green, unsigned blue, unsigned thickness = 1) {
  VEXGraphicAttributeSet paint;
  paint.SetColor(VEXPalette::ByParts);
  paint.SetColorRGBA(red, green, blue);
  paint.SetThickness(thickness);
  return paint;
}

inline void AddEdge(VEX3DCustomRep& rep, const VEXEdge* edge, const VEXGraphicAttributeSet& paint) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  // Start may have the greater parameter: 5 and 2 become 2 and 5. The braces matter, since this
  // form of minmax returns values and not references to temporaries.
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  std::vector<float> points;
  for (const VEXMathPoint& point : VEXMeshOf(edge->GetCurve(), low, high, {0.05, 0.1}).points)
    for (const double coordinate : {point.x, point.y, point.z})
      points.push_back(static_cast<float>(coordinate));
  // Three floats make a point, so 12 of them count as 4.
  rep.AddGP(new VEX3DPolylineGP(points.data(), static_cast<int>(points.size() / 3)), paint);
}
