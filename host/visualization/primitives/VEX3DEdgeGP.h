#pragma once

#include "VEX3DPointsGP.h"

/// A line along an edge of a face.
class VEX3DEdgeGP : public VEXClass<VEX3DEdgeGP, VEX3DPointsGP> {
public:
  /// Indices are offsets into the coordinates of the vertices: 0, 3, 6. Only the vertices that they name are kept.
  VEX3DEdgeGP(const float* vertices, const int* indices, int n);
  void Get(const float*& vertices, const int*& indices, int& n) const;

protected:
  void DrawOn(VEXRender&) override;

private:
  std::vector<int> _indices;
};
