#pragma once

#include <Geom2d_BSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <math_Matrix.hxx>

#include <functional>
#include <vector>

// Least squares on given knots, for values of any number of coordinates: points, parameters of a surface, whole rows of
// control points.

/// Degree, distinct knots and how often each counts.
struct VEXSplineKnots {
  int degree;
  std::vector<double> at;
  std::vector<int> times;

  int CountPoles() const;
  int CountArcs() const { return static_cast<int>(at.size()) - 1; }
  std::vector<double> GetFlat() const; // each as often as it counts
  TColStd_Array1OfReal GetKnots() const;
  TColStd_Array1OfInteger GetTimes() const;
};

/// What each control point counts at a parameter.
class VEXSplineBasis {
public:
  explicit VEXSplineBasis(const VEXSplineKnots&);
  /// `degree + 1` weights, from the control point `first` on; or the weights in a derivative. On a knot the arc above
  /// is meant, at the end the last one.
  std::vector<double> GetWeights(double at, int& first, int derivative = 0);
  std::vector<double> Eval(const std::vector<double>& poles, int dimension, double at, int derivative = 0);

private:
  TColStd_Array1OfReal _flat;
  int _order;
  math_Matrix _weights;
};

/// A value, or a derivative, that the fit takes exactly.
struct VEXHeldValue {
  double at;
  int derivative;
  std::vector<double> value;
};

/// Where a function is asked so that a fit on these knots is good everywhere: more often in an arc than its degree
/// needs.
std::vector<double> VEXFitParameters(const VEXSplineKnots&);

/// The control points, one after the other, that come nearest to the values at rising parameters.
std::vector<double> VEXFitPoles(const VEXSplineKnots&, int dimension, const std::vector<double>& at,
                                const std::vector<double>& values, const std::vector<VEXHeldValue>& held = {});
