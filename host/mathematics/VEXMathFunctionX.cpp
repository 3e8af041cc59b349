/*
 * Supplies derivatives, interval bounds and a minimum search to a function that gives just its
 * value at a point. Derivatives are difference quotients built on one another, and bounds over an
 * interval follow from the value at its middle and bounds on the next derivative. Minimize samples
 * the range, then Search discards or halves parts with these bounds and Finish refines what is
 * left. The bounds are unlimited until a subclass overrides an interval method, so the defaults
 * alone discard nothing.
 */
#include "VEXMathFunctionX.h"

#include <cmath>
#include <limits>
#include <string_view>

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();

// Central difference; the step grows with t, 1e-5 at 0 and 1e-3 at 99, so that rounding does not
// swallow it.
template <class F> double Slope(F f, double t) {
  const double step = 1e-5 * (1 + std::abs(t));
  return (f(t + step) - f(t - step)) / (2 * step);
}

/// The values about a middle whose slope is bounded; nothing is known when the slope is not.
VEXMathInterval AroundMiddle(double middle, const VEXMathInterval& slopes, double half) {
  // By the mean value theorem: slopes in [-1, 3] over a half width of 0.5 move the value by at
  // most 1.5.
  const double reach = std::max(std::abs(slopes.GetLow()), std::abs(slopes.GetHigh())) * half;
  // An unlimited slope times a half width of 0 is not a number, and this test catches that too.
  return std::isfinite(reach) ? VEXMathInterval(middle - reach, middle + reach) : VEXMathInterval(-infinity, infinity);
}

struct Candidate {
  double t, value;
};

/// Newton steps towards a zero of the first derivative, halving where they leave the part.
Candidate Finish(const VEXMathFunctionX& f, double low, double high) {
  double t = (low + high) / 2;
  for (int step = 0; step < 50 && high - low > 1e-14 * (1 + std::abs(t)); ++step) {
    const double slope = f.EvalFirstDeriv(t), bend = f.EvalSecondDeriv(t);
    if (slope == 0)
      break;
    (slope > 0 ? high : low) = t;
    // Without an upward bend a Newton step may lead to a maximum, so a value outside the part
    // forces halving.
    const double newton = bend > 0 ? t - slope / bend : low - 1;
    const double next = newton > low && newton < high ? newton : (low + high) / 2;
    if (std::abs(next - t) <= 1e-15 * (1 + std::abs(t)))
      break;
    t = next;
  }
  return {t, f.Eval(t)};
}

/// Halves the part as long as it may hold the least value; its ends stay candidates.
void Search(const VEXMathFunctionX& f, double low, double high, double smallest, double& bound,
            std::vector<Candidate>& found) {
  const VEXMathInterval part(low, high);
  if (f.Eval(part).GetLow() > bound)
    return;
  const auto keep = [&](const Candidate& candidate) {
    bound = std::min(bound, candidate.value);
    found.push_back(candidate);
  };
  const VEXMathInterval slopes = f.EvalFirstDeriv(part);
  // A slope of one sign puts the part's least value at an end, so no halving is needed.
  if (slopes.GetLow() > 0 || slopes.GetHigh() < 0) {
    const double end = slopes.GetLow() > 0 ? low : high;
    keep({end, f.Eval(end)});
  } else if (high - low <= smallest) {
    keep(Finish(f, low, high));
  } else {
    const double middle = (low + high) / 2;
    // The left half may lower the bound, which then lets the right half be discarded sooner.
    Search(f, low, middle, smallest, bound, found);
    Search(f, middle, high, smallest, bound, found);
  }
}

} // namespace

int VEXMathFunctionX::IsAKindOf(const char* className) const {
  return className && (std::string_view(className) == IsA() || std::string_view(className) == "VEXMathFunctionX");
}

int VEXMathFunctionX::IsOption(unsigned options) const {
  return (options & ~(Value | FirstDerivative | SecondDerivative | Values | FirstDerivatives | SecondDerivatives)) == 0;
}

VEXMathInterval VEXMathFunctionX::Eval(const VEXMathInterval& part) const {
  return AroundMiddle(Eval((part.GetLow() + part.GetHigh()) / 2), EvalFirstDeriv(part), part.GetWidth() / 2);
}

void VEXMathFunctionX::Eval(double t, unsigned options, double& value, double& first, double& second) const {
  if (options & Value)
    value = Eval(t);
  if (options & FirstDerivative)
    first = EvalFirstDeriv(t);
  if (options & SecondDerivative)
    second = EvalSecondDeriv(t);
}

VEXMathInterval VEXMathFunctionX::EvalFirstDeriv(const VEXMathInterval& part) const {
  return AroundMiddle(EvalFirstDeriv((part.GetLow() + part.GetHigh()) / 2), EvalSecondDeriv(part), part.GetWidth() / 2);
}

double VEXMathFunctionX::EvalFirstDeriv(double t) const {
  return Slope([this](double s) { return Eval(s); }, t);
}

VEXMathInterval VEXMathFunctionX::EvalSecondDeriv(const VEXMathInterval&) const { return {-infinity, infinity}; }

// Calls EvalFirstDeriv twice, hence Eval four times when that is not overridden; the third
// derivative then takes eight.
double VEXMathFunctionX::EvalSecondDeriv(double t) const {
  return Slope([this](double s) { return EvalFirstDeriv(s); }, t);
}

double VEXMathFunctionX::EvalThirdDeriv(double t) const {
  return Slope([this](double s) { return EvalSecondDeriv(s); }, t);
}

void VEXMathFunctionX::Eval(const VEXMathInterval& part, unsigned options, VEXMathInterval& value,
                            VEXMathInterval& first, VEXMathInterval& second) const {
  if (options & Values)
    value = Eval(part);
  if (options & FirstDerivatives)
    first = EvalFirstDeriv(part);
  if (options & SecondDerivatives)
    second = EvalSecondDeriv(part);
}

int VEXMathFunctionX::Minimize(double a, double b, const void*, VEXSoftwareConfiguration*,
                               std::vector<double>& solutions) const {
  solutions.clear();
  const double low = std::min(a, b), high = std::max(a, b);
  constexpr int samples = 32;
  double least = infinity, greatest = -infinity;
  for (int i = 0; i < samples; ++i) {
    const double value = Eval(low + (high - low) * i / (samples - 1));
    least = std::min(least, value);
    greatest = std::max(greatest, value);
  }
  // Equal a and b end here as well, since the samples agree.
  if (greatest - least <= 1e-9 * std::max(std::abs(greatest), std::abs(least)))
    return 2;

  std::vector<Candidate> found = {{low, Eval(low)}, {high, Eval(high)}};
  // A sampled value is really taken, so the bound does not start below the least value.
  double bound = std::min({least, found[0].value, found[1].value});
  // Ten halvings get below a thousandth of the range, as 2^10 is 1024.
  Search(*this, low, high, (high - low) / 1000, bound, found);
  std::sort(found.begin(), found.end(), [](const Candidate& p, const Candidate& q) { return p.value < q.value; });
  const double same = found.front().value + 1e-9 * std::max(std::abs(greatest), std::abs(least));
  for (const Candidate& candidate : found) {
    // Neighbouring parts may find the same minimum twice; within 0.02 on a range of 10, the better
    // one, sorted first, stays.
    const bool known = std::any_of(solutions.begin(), solutions.end(),
                                   [&](double t) { return std::abs(t - candidate.t) <= 2e-3 * (high - low); });
    if (candidate.value <= same && !known)
      solutions.push_back(candidate.t);
  }
  return 0;
}
