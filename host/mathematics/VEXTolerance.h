#pragma once

#include <cmath>

/// When two things count as the same, in a part of a given scale; lengths grow with the scale.
class VEXTolerance {
public:
  explicit VEXTolerance(double scale = 1) : _scale(scale) {}

  /// Two points nearer than this are one; also the default tolerance of fits. Kind 1: radians, 2: curvature.
  double GetResolution(int kind = 0) const { return kind == 1 ? 0.001 : kind == 2 ? 1e-6 / _scale : 0.001 * _scale; }
  double GetLengthTolerance() const { return 0.001 * _scale; } // a point lies on its support, ends are chained
  double GetSmallLength() const { return 1e-6 * _scale; }      // the shortest direction or derivative
  double GetSquaredLengthTolerance() const { return 1e-12 * _scale * _scale; } // null vectors, by squared length
  double GetComparisonTolerance() const { return 1e-10; }                      // whether two measured values differ
  double GetParametricTolerance() const { return 1e-6; }                       // equal parameters, ratios along a wire
  double GetAngularTolerance() const { return 1e-6; }
  double GetIntersectionTolerance() const { return 1e-6; }
  double GetModelSize() const { return 1e6 * _scale; } // largest coordinate; lines and planes end there
  double GetScaleFactor() const { return _scale; }

  double GetRelativeOffset() const { return 1000; }
  double GetRelativeFactor() const { return 1e-9; }
  int AreEqual(double a, double b) const { // for coordinates
    return std::abs(a - b) < (std::abs(a) + GetRelativeOffset()) * GetRelativeFactor();
  }

  int IsErroneous() const { return _erroneous; } // callers then throw a VEXToleranceError
  void SetErroneous(int erroneous) { _erroneous = erroneous != 0; }

private:
  double _scale;
  bool _erroneous = false;
};

const VEXTolerance& VEXGetDefaultTolerance();
