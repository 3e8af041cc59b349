/*
 * Wraps a kernel curve: keeps its present limits, makes parameters that know their arc, and
 * evaluates points and derivatives. Evaluation goes through Eval, where PutOnEnd first brings the
 * number into the range or throws, and then through the virtual Evaluate, which asks the kernel.
 * Limits are stored in _part only once they have been set; until then the whole range counts, as
 * GetWhole gives it.
 */
#include "VEXCurve.h"

#include <BndLib_Add3dCurve.hxx>
#include <Geom_Curve.hxx>

#include "VEXClosedSplines.h"
#include "VEXEndless.h"
#include "VEXKernel.h"
#include "VEXKernelBox.h"

namespace {
constexpr double roundingError = 1e-9; // of the range
} // namespace

unsigned VEXCurve::NextMark() {
  static unsigned last = 0;
  return ++last;
}

VEXCurve::VEXCurve(const VEXKernelRef& kernelCurve) { SetKernel(kernelCurve); }

void VEXCurve::SetKernel(const VEXKernelRef& kernel) {
  _kernel = kernel;
  // The old limits are numbers on the former kernel curve and mean nothing on the new one.
  _part.reset();
  if (VEXGeoFactory* home = GetHome())
    home->Adopt(this, kernel.Get(), GetSupport());
  Change();
}

unsigned VEXCurve::GetTypeCode() const { return TypeCode; }

void VEXCurve::GetWhole(double& low, double& high) const {
  std::tie(low, high) = VEXRangeWithin(*static_cast<const Geom_Curve*>(_kernel.Get()), GetModelSize());
}

void VEXCurve::GetLimits(VEXCrvLimits& limits) const {
  if (!_part)
    return GetMaxLimits(limits);
  limits = VEXCrvLimits(CreateParam(_part->first), CreateParam(_part->second));
}

void VEXCurve::GetMaxLimits(VEXCrvLimits& limits) const {
  double low, high;
  GetWhole(low, high);
  limits = VEXCrvLimits(CreateParam(low), CreateParam(high));
}

void VEXCurve::GetLimits(int arc, VEXCrvLimits& limits) const {
  const VEXKnotVector* knots = GetKnotVector();
  if (!knots)
    return GetMaxLimits(limits);
  // Both ends carry this arc's number, so the high end still belongs to this arc although the next
  // one begins at the same knot.
  limits = VEXCrvLimits({knots->GetKnot(arc), arc, _mark}, {knots->GetKnot(arc + 1), arc, _mark});
}

int VEXCurve::SetLimits(const VEXCrvLimits& limits) {
  double low, high;
  limits.GetExtremities(low, high);
  // Limits that are not valid or have no length change nothing, and 0 tells the caller so.
  if (limits.GetStatus() != 0 || low == high)
    return 0;
  const double first = PutOnEnd(std::min(low, high)), last = PutOnEnd(std::max(low, high));
  // On a closed curve over 0 to 10 that is not periodic, limits 8 to 12 come here as 8 and 2,
  // since PutOnEnd wraps 12. A periodic curve keeps 12 and passes.
  if (last <= first)
    throw VEXError("The limits of a curve cannot run over its end");
  _part = {first, last};
  return 1;
}

VEXCrvParam VEXCurve::CreateParam(double t) const {
  const VEXKnotVector* knots = GetKnotVector();
  if (!knots)
    return {t, 1, _mark};
  const std::vector<double>& at = knots->GetKnots();
  const double near = roundingError * (at.back() - at.front());
  // The search begins a little below t, so that a knot just under t is found as well as one just
  // over it. With knots from 0 to 10 the margin is 1e-8, and 5.000000004 becomes 5. This comes
  // before Split, which then chooses the arc from the exact knot.
  const auto knot = std::lower_bound(at.begin(), at.end(), t - near);
  if (knot != at.end() && std::abs(*knot - t) <= near)
    t = *knot;
  int arc;
  double local;
  knots->Split(t, arc, local);
  return {t, arc, _mark};
}

double VEXCurve::PutOnEnd(double t) const {
  double low, high;
  GetWhole(low, high);
  const double error = roundingError * (high - low);
  if (t >= low - error && t <= high + error)
    return std::clamp(t, low, high);
  // The kernel evaluates a periodic curve at any finite number, so t stays as it is and keeps its
  // turn.
  if (std::isfinite(t) && IsPeriodic())
    return t;
  // Whether the curve closes is asked of the reference curve's kernel, which for an edge curve is
  // that of its first member.
  const VEXCurve* evaluated = const_cast<VEXCurve*>(this)->GetReferenceCurve();
  if (!std::isfinite(t) || !VEXEndsAtStart(static_cast<const Standard_Transient*>(evaluated->GetKernel().Get())))
    throw VEXError("A curve cannot be evaluated beyond its ends");
  // Over 0 to 10, 23 becomes 3 and -1 becomes 9.
  return t - (high - low) * std::floor((t - low) / (high - low)); // a closed one begins anew there
}

bool VEXCurve::IsPeriodic() const { return static_cast<const Geom_Curve*>(_kernel.Get())->IsPeriodic(); }

void VEXCurve::Eval(const VEXCrvParam& param, VEXCrvEvalCommand command, VEXCrvEvalResult& result) const {
  Evaluate(PutOnEnd(param.GetParam()), command, result);
}

void VEXCurve::Eval(const VEXCrvLimits& limits, int n, VEXCrvEvalCommand command, VEXCrvEvalResult* results) const {
  VEXCrvParam param;
  for (int i = 0; i < n; ++i) {
    // Five points fall at the ratios 0, 0.25, 0.5, 0.75 and 1. A single one is taken at ratio 0,
    // which also avoids dividing by zero.
    param.SetParam(n > 1 ? i / (n - 1.0) : 0, limits);
    Eval(param, command, results[i]);
  }
}

VEXMathPoint VEXCurve::EvalPoint(const VEXCrvParam& param) const {
  VEXCrvEvalResult result;
  Eval(param, ::EvalPoint, result);
  return result.point;
}

VEXMathVector VEXCurve::EvalFirstDeriv(const VEXCrvParam& param) const {
  VEXCrvEvalResult result;
  Eval(param, EvalUpToFirstDerivative, result);
  return result.first;
}

void VEXCurve::Evaluate(double t, VEXCrvEvalCommand command, VEXCrvEvalResult& result) const {
  const auto* curve = static_cast<const Geom_Curve*>(_kernel.Get());
  VEXGuard([&] {
    gp_Pnt p;
    gp_Vec d1, d2;
    // The commands are bit sets, 1, 3 and 7, so the highest bit has to be tested first: 7 contains
    // the bit of the first derivative too.
    if (command & 4)
      curve->D2(t, p, d1, d2);
    else if (command & 2)
      curve->D1(t, p, d1);
    else
      curve->D0(t, p);
    // Derivatives that were not asked for come out as null vectors, since gp_Vec starts as zero.
    result = {VEXFromKernel(p), VEXFromKernel(d1), VEXFromKernel(d2)};
  });
}

void VEXCurve::GetBoundingBox(VEXMathBox& box) const {
  VEXCrvLimits limits;
  GetLimits(limits);
  GetBoundingBox(limits, box);
}

void VEXCurve::GetBoundingBox(const VEXCrvLimits& limits, VEXMathBox& box) const {
  VEXGuard([&] {
    Bnd_Box kernelBox;
    BndLib_Add3dCurve::Add(*VEXAdaptor(this, limits), 0, kernelBox);
    box = VEXFromKernel(kernelBox);
  });
}
