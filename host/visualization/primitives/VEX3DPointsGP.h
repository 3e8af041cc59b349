#pragma once

#include <vector>

#include "VEXGraphicPrimitive.h"
#include "VEXRender.h"

/// Base of the primitives that are made of points. They keep a copy of the coordinates.
class VEX3DPointsGP : public VEXClass<VEX3DPointsGP, VEXGraphicPrimitive> {
public:
  VEX3DPointsGP(const float* points, int n) : _coordinates(points, points + 3 * n) {}

  const float* GetPoints() const { return _coordinates.data(); } // x y z
  int GetNbPoints() const { return static_cast<int>(_coordinates.size() / 3); }

protected:
  explicit VEX3DPointsGP(std::vector<float> coordinates) : _coordinates(std::move(coordinates)) {}

private:
  std::vector<float> _coordinates;
};
