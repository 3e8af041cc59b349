#pragma once

#include "VEXPoint.h"

/// A position given as a mathematical point or as an object of the model.
class VEXWhere {
public:
  VEXWhere(const VEXMathPoint& point) : _point(point) {}
  VEXWhere(const VEXPoint* point) : _point(point->GetMathPoint()) {}
  operator const VEXMathPoint&() const { return _point; }

private:
  VEXMathPoint _point;
};
