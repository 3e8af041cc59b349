/*
 * Computes D = the sum over x, y and z of (f(t) - p)², with its derivatives, at one parameter or
 * over a stretch of parameters. Each evaluating method hands Sum the term for a single coordinate,
 * and Sum adds those terms up, skipping null functions. The factor 2 that comes from deriving a
 * square is taken out of the term and applied to the finished sum.
 */
#include "VEXKyEquationDistancePtCrv.h"

#include <algorithm>

namespace {

constexpr unsigned UpToFirst = VEXMathFunctionX::Value | VEXMathFunctionX::FirstDerivative;
constexpr unsigned UpToSecond = UpToFirst | VEXMathFunctionX::SecondDerivative;

// The members start at 0, so second has a defined value even when UpToFirst doesn't ask for it.
struct Local { // of one coordinate
  double value = 0, first = 0, second = 0;
  Local(const VEXMathFunctionX& f, double t, unsigned options) { f.Eval(t, options, value, first, second); }
};

struct Stretch {
  VEXMathInterval value{0, 0}, first{0, 0}, second{0, 0};
  Stretch(const VEXMathFunctionX& f, const VEXMathInterval& part, unsigned options) {
    f.Eval(part, options, value, first, second);
  }
};

} // namespace

/// A derivative needs those below it, of the coordinates.
int VEXKyEquationDistancePtCrv::IsOption(unsigned options) const {
  // The seven lowest bits; a request with a higher bit is refused before the coordinates are
  // asked.
  constexpr unsigned all = 127;
  if (options & ~all)
    return 0;
  unsigned needed = options;
  if (options & SecondDerivative)
    needed |= FirstDerivative;
  if (options & SecondDerivatives)
    needed |= Values | FirstDerivatives;
  else if (options & FirstDerivatives)
    needed |= Values;
  return std::all_of(_curve.begin(), _curve.end(), [needed](const VEXMathFunctionX* coordinate) {
    return coordinate && coordinate->IsOption(needed);
  });
}

double VEXKyEquationDistancePtCrv::Eval(double t) const {
  return Sum(0.0, [t](double p, const VEXMathFunctionX& f) {
    const double off = f.Eval(t) - p;
    return off * off;
  });
}

double VEXKyEquationDistancePtCrv::EvalFirstDeriv(double t) const {
  return 2 * Sum(0.0, [t](double p, const VEXMathFunctionX& f) {
           const Local at(f, t, UpToFirst);
           return (at.value - p) * at.first;
         });
}

// By the product rule. With the single coordinate f = t², p = 1 and t = 2 the term is (4 - 1) * 2
// + 4 * 4 = 22, so the result is 44.
double VEXKyEquationDistancePtCrv::EvalSecondDeriv(double t) const {
  return 2 * Sum(0.0, [t](double p, const VEXMathFunctionX& f) {
           const Local at(f, t, UpToSecond);
           return (at.value - p) * at.second + at.first * at.first;
         });
}

double VEXKyEquationDistancePtCrv::EvalThirdDeriv(double t) const {
  // The third derivative of the coordinate needs a call of its own, as Local stops at the second.
  // For f = t², p = 1, t = 2 the term is 3 * 0 + 3 * 4 * 2 = 24, so the result is 48.
  return 2 * Sum(0.0, [t](double p, const VEXMathFunctionX& f) {
           const Local at(f, t, UpToSecond);
           return (at.value - p) * f.EvalThirdDeriv(t) + 3 * at.first * at.second;
         });
}

VEXMathInterval VEXKyEquationDistancePtCrv::Eval(const VEXMathInterval& part) const {
  if (std::find(_curve.begin(), _curve.end(), nullptr) != _curve.end())
    return {0, 0};
  // Squared rather than multiplied by itself: a product of intervals takes its factors as
  // independent, so [-1, 2] times itself would reach down to -2.
  return Sum(VEXMathInterval(0, 0), [&](double p, const VEXMathFunctionX& f) { return (f.Eval(part) - p).Square(); });
}

VEXMathInterval VEXKyEquationDistancePtCrv::EvalFirstDeriv(const VEXMathInterval& part) const {
  return 2 * Sum(VEXMathInterval(0, 0), [&](double p, const VEXMathFunctionX& f) {
           const Stretch on(f, part, VEXMathFunctionX::Values | VEXMathFunctionX::FirstDerivatives);
           return (on.value - p) * on.first;
         });
}

VEXMathInterval VEXKyEquationDistancePtCrv::EvalSecondDeriv(const VEXMathInterval& part) const {
  return 2 * Sum(VEXMathInterval(0, 0), [&](double p, const VEXMathFunctionX& f) {
           const Stretch on(f, part,
                            VEXMathFunctionX::Values | VEXMathFunctionX::FirstDerivatives |
                                VEXMathFunctionX::SecondDerivatives);
           return on.first.Square() + (on.value - p) * on.second;
         });
}
