/*
 * Draws a grid of control points into one rep, row by row and then column by column, and can save
 * a view with such a net on top. Rows and columns go through the same helper, which adds a
 * polyline and its markers in one colour. The net is only a guest in the view: it is destroyed
 * after saving.
 */
#pragma once

#include <vector>

#include "VEX3DCustomRep.h"
#include "VEX3DMarkerGP.h"
#include "VEX3DPolylineGP.h"
#include "VEXDriver.h"
#include "VEXMathGridOfPoints.h"
#include "VEXPalette.h"

// Control points as pictures show them: marked, and joined along both directions.

inline void AddLine(VEX3DCustomRep& rep, const std::vector<VEXMathPoint>& points, unsigned colour) {
  std::vector<float> coordinates;
  for (const VEXMathPoint& point : points)
    for (const double coordinate : {point.x, point.y, point.z})
      coordinates.push_back(static_cast<float>(coordinate));
  VEXGraphicAttributeSet look;
  look.SetColor(colour);
  const int n = static_cast<int>(points.size());
  rep.AddGP(new VEX3DPolylineGP(coordinates.data(), n), look);
  rep.AddGP(new VEX3DMarkerGP(coordinates.data(), n, VEXSymbolFullCircle), look);
}

// A grid of 4 by 5 gives 9 lines, and each point is marked twice, once by its row and once by its
// column.
inline void AddNet(VEX3DCustomRep& rep, const VEXMathGridOfPoints& poles, unsigned colour) {
  for (int i = 0; i < poles.GetNbRows(); ++i) {
    std::vector<VEXMathPoint> line;
    for (int j = 0; j < poles.GetNbColumns(); ++j)
      line.push_back(poles(i, j));
    AddLine(rep, line, colour);
  }
  for (int j = 0; j < poles.GetNbColumns(); ++j) {
    std::vector<VEXMathPoint> line;
    for (int i = 0; i < poles.GetNbRows(); ++i)
      line.push_back(poles(i, j));
    AddLine(rep, line, colour);
  }
}

/// What the driver sees, with this net over it.
inline void SaveWithNet(VEXDriver& driver, const VEXMathGridOfPoints& poles, const std::string& file) {
  auto* net = new VEX3DCustomRep;
  AddNet(*net, poles, VEXPalette::Crimson);
  driver.View()->AddRep(net, 1);
  driver.View()->Draw();
  driver.Save(file);
  net->Destroy();
}
