#pragma once

#include <Geom2d_BSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <math_Matrix.hxx>

#include <functional>
#include <vector>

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

/// A spline in any number of coordinates: points, parameters of a surface, or whole rows of control points. A rational
/// one has its weight as last coordinate, and the others multiplied by it.
struct VEXSpline {
  VEXSplineKnots knots;
  int dimension;
  std::vector<double> poles; // one after the other
};

VEXSpline VEXReadSpline(const Handle(Geom_BSplineCurve) &);
VEXSpline VEXReadSpline(const Handle(Geom2d_BSplineCurve) &);
Handle(Geom_BSplineCurve) VEXMakeSpline(const VEXSpline&);
Handle(Geom2d_BSplineCurve) VEXMakeSpline2d(const VEXSpline&);

/// The surface after a change of all its lines in one direction.
Handle(Geom_BSplineSurface)
    VEXChangeLines(const Handle(Geom_BSplineSurface) &, bool alongU, const std::function<void(VEXSpline&)>& change);
