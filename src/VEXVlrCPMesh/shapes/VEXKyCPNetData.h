/*
 * Reads knots and weights with the decoder that suits the source and owns them, so the bare
 * pointers passed on to other calls hold only as long as this object.
 */
#pragma once

#include <memory>

#include "VEXKnotVector.h"
#include "VEXKyCPServices.h"

/// Knots and weights read from a geometry or a feature; without knots where those have no control points.
struct VEXKyCPNetData {
  explicit VEXKyCPNetData(const VEXGeometry* geometry) {
    Take([&](auto&... out) { return VEXKyCPServices::DecodeGeometryData(geometry, out...); });
  }
  explicit VEXKyCPNetData(const VEXISpecObject_var& feature) {
    Take([&](auto&... out) { return VEXKyCPServices::DecodeSpecData(feature, out..., 1); });
  }
  bool Fits(const VEXMathGridOfPoints& grid) const {
    // A curve has no second knot vector and counts as one column, so 4 vertices fit a grid of 4 by
    // 1.
    return u && u->GetNumberOfVertices() == grid.GetNbRows() &&
           (v ? v->GetNumberOfVertices() : 1) == grid.GetNbColumns();
  }

  std::unique_ptr<VEXKnotVector> u, v;
  std::unique_ptr<double[]> weights;
  unsigned char rational = 0;

private:
  template <class F> void Take(F decode) {
    VEXKnotVector *knotsU = nullptr, *knotsV = nullptr;
    double* read = nullptr;
    decode(knotsU, knotsV, rational, read);
    u.reset(knotsU), v.reset(knotsV), weights.reset(read);
  }
};
