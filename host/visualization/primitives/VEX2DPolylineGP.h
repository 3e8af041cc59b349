/*
 * Draws an open line through its points; to close it, repeat the first point last.
 */
#pragma once

#include "VEX2DPointsGP.h"

class VEX2DPolylineGP : public VEXClass<VEX2DPolylineGP, VEX2DPointsGP> {
public:
  VEX2DPolylineGP(const float* points, int n, int = 1) : VEXClass(points, n) {}

protected:
  void DrawOn(VEXRender& render) override { render.DrawPolyline(GetPoints(), GetNbPoints()); }
};
