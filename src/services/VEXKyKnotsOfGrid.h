#pragma once

#include <optional>
#include <vector>

#include "VEXKnotVector.h"
#include "VEXMathGridOfPoints.h"

/// The numbers at the control points of all patches, from those at the control points of the shape. U runs fastest.
std::vector<double> VEXKyTakeApart(const double* numbers, const VEXKnotVector& u, const VEXKnotVector* v);

/// What a grid of control points is written with. Where people want Bezier patches, it has more control points than the
/// knots of the shape tell: then these are the knots and weights of its patches.
class VEXKyKnotsOfGrid {
public:
  VEXKyKnotsOfGrid(const VEXMathGridOfPoints&, const VEXKnotVector* u, const VEXKnotVector* v, const double* weights);
  VEXKyKnotsOfGrid(const VEXKyKnotsOfGrid&) = delete;
  VEXKyKnotsOfGrid& operator=(const VEXKyKnotsOfGrid&) = delete;

  const VEXKnotVector *u, *v;
  const double* weights;

private:
  std::optional<VEXKnotVector> _u, _v;
  std::vector<double> _weights;
};
