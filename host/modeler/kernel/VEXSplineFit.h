#pragma once

#include <functional>

#include "VEXSpline.h"

// Least squares on given knots, for values of any number of coordinates.

/// The control points, from the end inwards, that give an end its value and these derivatives.
std::vector<std::vector<double>> VEXEndPoles(const VEXSplineKnots&, bool atEnd,
                                             const std::vector<std::vector<double>>& derivatives);

/// For a rational spline: of a point and its derivatives those of the point times its weight, and the weight's own
/// behind.
void VEXTakeWeightsIn(std::vector<std::vector<double>>& derivatives, const std::vector<double>& weights);

/// A value, or a derivative, that the fit takes exactly.
struct VEXHeldValue {
  double at;
  int derivative;
  std::vector<double> value;
};

/// What a function and so many of its derivatives are at both ends, as far as the control points can hold them.
std::vector<VEXHeldValue> VEXHoldEnds(const VEXSplineKnots&, int derivatives,
                                      const std::function<std::vector<double>(double at, int derivative)>&);

/// Where a function is asked so that a fit on these knots is good everywhere: more often in an arc than its degree
/// needs.
std::vector<double> VEXFitParameters(const VEXSplineKnots&);

/// The control points, one after the other, that come nearest to the values at rising parameters. Each value counts as
/// much as its weight; without weights all count the same.
std::vector<double> VEXFitPoles(const VEXSplineKnots&, int dimension, const std::vector<double>& at,
                                const std::vector<double>& values, const std::vector<VEXHeldValue>& held = {},
                                const std::vector<double>& weights = {});
