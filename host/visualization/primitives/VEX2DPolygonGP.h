#pragma once

#include "VEX2DPointsGP.h"

/// A closed outline, or the area inside it.
class VEX2DPolygonGP : public VEXClass<VEX2DPolygonGP, VEX2DPointsGP> {
public:
  VEX2DPolygonGP(const float* points, int n, int filled);

protected:
  void DrawOn(VEXRender&) override;

private:
  std::vector<int> _corners; // of its triangles; none of an outline
};
