#pragma once

#include <array>

#include "VEXMathFunctionX.h"
#include "VEXMathPoint.h"

/// The squared distance between a point and a curve that is given by its three coordinates as functions. These aren't
/// owned; one that is missing counts as nothing.
class VEXKyEquationDistancePtCrv : public VEXMathFunctionX {
public:
  VEXKyEquationDistancePtCrv(const VEXMathPoint& point, const VEXMathFunctionX* x, const VEXMathFunctionX* y,
                             const VEXMathFunctionX* z)
      : _point{point.x, point.y, point.z}, _curve{x, y, z} {}

  const char* IsA() const override { return "VEXKyEquationDistancePtCrv"; }
  int IsOption(unsigned options) const override;
  using VEXMathFunctionX::Eval; // several values at once
  VEXMathInterval Eval(const VEXMathInterval&) const override;
  double Eval(double t) const override;
  VEXMathInterval EvalFirstDeriv(const VEXMathInterval&) const override;
  double EvalFirstDeriv(double t) const override;
  VEXMathInterval EvalSecondDeriv(const VEXMathInterval&) const override;
  double EvalSecondDeriv(double t) const override;
  double EvalThirdDeriv(double t) const override;
  VEXMathFunctionX* Duplicate() const override { return new VEXKyEquationDistancePtCrv(*this); }

private:
  /// A term is made from a coordinate of the point and the function for it.
  template <class Number, class Term> Number Sum(Number sum, Term term) const {
    for (std::size_t i = 0; i < 3; ++i)
      if (_curve[i])
        sum = sum + term(_point[i], *_curve[i]);
    return sum;
  }

  std::array<double, 3> _point;
  std::array<const VEXMathFunctionX*, 3> _curve;
};
