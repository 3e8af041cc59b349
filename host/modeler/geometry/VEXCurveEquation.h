#pragma once

#include <array>
#include <memory>

#include "VEXCurve.h"
#include "VEXMathFunctionX.h"

/// The three coordinates of a curve as functions of its parameter. It reads the curve, which keeps it.
class VEXCurveEquation {
public:
  explicit VEXCurveEquation(const VEXCurve&);
  const VEXMathFunctionX* GetCoordinate(std::size_t axis) const { return _coordinates[axis].get(); }

private:
  std::array<std::unique_ptr<VEXMathFunctionX>, 3> _coordinates;
};
