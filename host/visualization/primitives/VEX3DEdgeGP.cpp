/*
 * Keeps just the points that an edge names, in its order, and numbers them anew.
 */
#include "VEX3DEdgeGP.h"

namespace {
std::vector<float> Pick(const float* vertices, const int* indices, int n) {
  std::vector<float> named;
  for (int i = 0; i < n; ++i)
    named.insert(named.end(), vertices + indices[i], vertices + indices[i] + 3);
  return named;
}
} // namespace

// The indices 6, 0 pick the third and the first point, which then have the offsets 0 and 3. The
// picked row lives until the base class has copied it.
VEX3DEdgeGP::VEX3DEdgeGP(const float* vertices, const int* indices, int n)
    : VEXClass(Pick(vertices, indices, n).data(), n), _indices(n) {
  for (int i = 0; i < n; ++i)
    _indices[i] = 3 * i;
}

void VEX3DEdgeGP::Get(const float*& vertices, const int*& indices, int& n) const {
  vertices = GetPoints();
  indices = _indices.data();
  n = GetNbPoints();
}

void VEX3DEdgeGP::DrawOn(VEXRender& render) { render.DrawPolyline(GetPoints(), GetNbPoints()); }
