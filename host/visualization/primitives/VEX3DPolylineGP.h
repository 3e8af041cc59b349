/*
 * Draws its points as one chain, from the copy that its base keeps.
 */
#pragma once

#include "VEX3DPointsGP.h"

class VEX3DPolylineGP : public VEXClass<VEX3DPolylineGP, VEX3DPointsGP> {
public:
  VEX3DPolylineGP(const float* points, int n, int = 1) : VEXClass(points, n) {}

protected:
  void DrawOn(VEXRender& render) override { render.DrawPolyline(GetPoints(), GetNbPoints()); }
};
