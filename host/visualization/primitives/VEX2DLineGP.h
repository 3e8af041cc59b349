/*
 * Draws separate segments from x y pairs, which the base class copies and raises to z = 0.
 */
#pragma once

#include "VEX2DPointsGP.h"

/// Segments: the points two by two.
class VEX2DLineGP : public VEXClass<VEX2DLineGP, VEX2DPointsGP> {
public:
  VEX2DLineGP(const float* points, int n, int = 1, int = 0) : VEXClass(points, n) {}

protected:
  void DrawOn(VEXRender& render) override { render.DrawLines(GetPoints(), GetNbPoints()); }
};
