#pragma once

#include "VEX2DPointsGP.h"

/// A strip of quadrangles between two rows of points, which take turns. Each point has its colour: red, green, blue, 0
/// to 1.
class VEX2DQuadStripGP : public VEXClass<VEX2DQuadStripGP, VEX2DPointsGP> {
public:
  VEX2DQuadStripGP(const float* points, int n, const float* colours);

protected:
  void DrawOn(VEXRender& render) override {
    render.DrawTriangles(GetPoints(), GetNbPoints(), _corners, _colours.data());
  }

private:
  std::vector<int> _corners;
  std::vector<unsigned> _colours; // red, green, blue, alpha from the highest byte
};
