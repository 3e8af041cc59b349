/*
 * Dresses a function of (u, v) up as an Open CASCADE surface, so that code that takes an adaptor
 * can use it. Value asks the function anew at each call, while the ranges and their breaks tell
 * where smooth pieces begin and end. Derivatives aren't overridden here, so a fitter has to get by
 * with values.
 */
#pragma once

#include <Adaptor3d_Surface.hxx>

#include <functional>
#include <vector>

#include "VEXSplineApproximation.h"

/// A surface that is given by its points, to be fitted.
class VEXPointSurface : public Adaptor3d_Surface {
public:
  using Points = std::function<gp_Pnt(double u, double v)>;
  struct Range {
    double low, high;
    std::vector<VEXFitBreak> breaks = {}; // where it is less than smooth; in any order, others are left out
  };

  VEXPointSurface(Points points, Range u, Range v) : _points(std::move(points)), _u(std::move(u)), _v(std::move(v)) {}

  double FirstUParameter() const override { return _u.low; }
  double LastUParameter() const override { return _u.high; }
  double FirstVParameter() const override { return _v.low; }
  double LastVParameter() const override { return _v.high; }
  // One less than the bounds, by the same rule as UIntervals, so the two agree for one shape.
  int NbUIntervals(GeomAbs_Shape shape) const override { return static_cast<int>(BoundsOf(_u, shape).size()) - 1; }
  int NbVIntervals(GeomAbs_Shape shape) const override { return static_cast<int>(BoundsOf(_v, shape).size()) - 1; }
  void UIntervals(TColStd_Array1OfReal& bounds, GeomAbs_Shape shape) const override;
  void VIntervals(TColStd_Array1OfReal& bounds, GeomAbs_Shape shape) const override;
  gp_Pnt Value(double u, double v) const override { return _points(u, v); }

private:
  static std::vector<double> BoundsOf(const Range&, GeomAbs_Shape);

  Points _points;
  Range _u, _v;
};
