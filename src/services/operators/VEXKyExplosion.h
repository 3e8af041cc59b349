#pragma once

#include <memory>
#include <vector>

#include "VEXKnotVector.h"
#include "VEXKyCloneManager.h"
#include "VEXTemporary.h"

// What the operators that take NURBS geometry apart have in common.

/// The knots between the ends of a range: there the geometry falls apart.
inline std::vector<double> VEXKyGetInnerKnots(const VEXKnotVector& knots, double low, double high) {
  std::vector<double> inner;
  const double near = 1e-9 * (high - low);
  for (const double knot : knots.GetKnots())
    if (knot > low + near && knot < high - near)
      inner.push_back(knot);
  return inner;
}

/// Takes over the array in which a NURBS form hands out its pieces.
template <class Form> std::vector<std::unique_ptr<Form>> VEXKyTakePieces(Form** pieces, int count) {
  const std::unique_ptr<Form*[]> array(pieces);
  return {pieces, pieces + count};
}

/// A copy of geometry that is one piece already.
template <class Geometry> VEXTemporary<Geometry> VEXKyCopyWhole(VEXGeoFactory* factory, Geometry* source) {
  VEXKyCloneManager clones(factory, nullptr, 1);
  clones.Add(source);
  clones.Run();
  return VEXTemporary<Geometry>(dynamic_cast<Geometry*>(clones.ReadImage(source)));
}
