#pragma once

#include <algorithm>
#include <cmath>

#include "VEXDriver.h"

constexpr int ControlPointsAlong = 100;

/// The control points of a wavy surface; a phase moves them all.
inline VEXMathGridOfPoints WavyGrid(double phase = 0) {
  VEXMathGridOfPoints grid(ControlPointsAlong, ControlPointsAlong);
  for (int i = 0; i < ControlPointsAlong; ++i)
    for (int j = 0; j < ControlPointsAlong; ++j)
      grid(i, j) = {10.0 * i, 10.0 * j, 40 * std::sin(i * 0.11 + phase) * std::cos(j * 0.13)};
  return grid;
}

/// A part with such a surface as its only feature, shown in a view.
struct WavySurface {
  VEXDriver driver;
  VEXISpecObject_var feature = driver.AddSurface(WavyGrid(), 3, 3);
  VEXBody* body = static_cast<VEXSpecObject*>(feature->GetImpl())->GetBody();
  VEXFace* face = [this] {
    VEXListPtrVEXCell faces;
    body->GetAllCells(faces, 2);
    return static_cast<VEXFace*>(faces[1]);
  }();
  VEXNurbsSurface* surface = dynamic_cast<VEXNurbsSurface*>(face->GetSurface());
};
