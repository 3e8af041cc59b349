#pragma once

#include <Geom_BSplineSurface.hxx>

#include <array>
#include <vector>

#include "VEXNumberPair.h"
#include "VEXSide.h"
#include "VEXSpline.h"

/// The derivatives of a surface at a place: so often by u, so often by v. The first one is the point itself.
using VEXSurfaceJet = std::array<std::array<gp_Vec, 4>, 4>;

/// Reads a side of a spline surface at many places: arc by arc it is kept as polynomials, which take a small part of
/// the time that the surface does.
class VEXSideReader {
public:
  VEXSideReader(const Geom_BSplineSurface&, const VEXSide&, int order); // of the derivatives that can be read
  VEXSurfaceJet Eval(double at, int order) const;                       // the first ones always

private:
  /// A point times its weight, and the weight.
  struct Weighted {
    VEXNumberPair xy, zw;
    Weighted operator*(double factor) const { return {xy * factor, zw * factor}; }
    Weighted operator+(const Weighted& other) const { return {xy + other.xy, zw + other.zw}; }
  };
  template <int derivatives> static void EvalTerms(const Weighted* terms, int degree, double t, Weighted* values);
  std::vector<Weighted> ReadLines(const Geom_BSplineSurface&, bool isHigh) const;
  void AddTerms(const VEXSplineKnots& along, const std::vector<Weighted>& lines);

  bool _isAlongU, _isRational;
  int _lines, _degree;
  std::vector<double> _knots;
  std::vector<Weighted> _terms; // for each arc, for each derivative across, by powers from its middle on
};
