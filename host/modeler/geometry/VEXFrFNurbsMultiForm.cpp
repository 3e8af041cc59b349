/*
 * Cuts, extends, splits and copies a NURBS curve, in space or in surface parameters, through one
 * body of code for both kinds. With finds the kind of the kernel spline and calls a generic lambda
 * on it; the result goes back through SetKernel, which also refreshes the cached knots.
 * ParametricExtend reads its bounds from those knots, so a new spline must not be assigned to the
 * member directly. Curves read or written are copied, so the form shares no spline with them.
 */
#include "VEXFrFNurbsMultiForm.h"

#include "VEXSplineCut.h"
#include "VEXSplineExtension.h"
#include "VEXSplines.h"

namespace {

/// Calls with the kernel spline, whichever of the two kinds it is.
template <class F> auto With(const VEXKernelRef& spline, F use) {
  // This handle keeps the spline alive while use runs, which matters when use replaces the member,
  // as ParametricExtend does. The return type is deduced, so use must give the same type for both
  // kinds; hence the lambdas wrap their splines in VEXKernelRef.
  const Handle(Standard_Transient) kernel = spline.Get();
  if (const auto inSpace = Handle(Geom_BSplineCurve)::DownCast(kernel))
    return use(inSpace);
  if (const auto onSurface = Handle(Geom2d_BSplineCurve)::DownCast(kernel))
    return use(onSurface);
  throw VEXError("Only a NURBS curve can be taken apart into its control points");
}

} // namespace

VEXFrFNurbsMultiForm::VEXFrFNurbsMultiForm(VEXSoftwareConfiguration*, VEXCurve* nurbs, const VEXCrvLimits* limits,
                                           const VEXTolerance&)
    : _like(nurbs->GetReferenceCurve()) {
  SetKernel(With(_like->GetKernel(), [](const auto& spline) { return VEXKernelRef(spline->Copy().get()); }));
  if (limits && limits->GetStatus() == 0)
    Restrict(limits->GetLow().GetParam(), limits->GetHigh().GetParam());
}

VEXFrFNurbsMultiForm::VEXFrFNurbsMultiForm(const VEXKernelRef& spline, const VEXCurve* like)
    : _like(const_cast<VEXCurve*>(like)) {
  SetKernel(spline);
}

void VEXFrFNurbsMultiForm::SetKernel(const VEXKernelRef& kernel) {
  _spline = kernel;
  _knots = With(kernel, [](const auto& spline) {
    return VEXKnotsOf(spline->Degree(), spline->Knots(), spline->Multiplicities());
  });
}

void VEXFrFNurbsMultiForm::Restrict(double low, double high) {
  SetKernel(With(_spline, [&](const auto& spline) { return VEXKernelRef(VEXCut(spline, low, high).get()); }));
}

int VEXFrFNurbsMultiForm::ParametricExtend(int arc, double to) {
  const double low = _knots.GetKnots().front(), high = _knots.GetKnots().back();
  // With knots 0, 1, 3 there are two arcs: arc 2 to 5 extends the high end, arc 1 to -1 the low
  // end, and arc 2 to 2.5 is refused because it lies inside. A curve of one arc can grow at either
  // end.
  const bool atLow = arc == 1 && to < low, atHigh = arc == _knots.GetNumberOfArcs() && to > high;
  // Infinity would pass the comparisons above, so it is refused here.
  if (!std::isfinite(to) || !(atLow || atHigh))
    return 1;
  return With(_spline, [&](const auto& spline) {
    // The extension works on data read out of the spline, so a refusal below leaves the form
    // untouched.
    VEXSpline extended = VEXReadSpline(spline);
    constexpr bool isInSpace = std::is_same_v<std::decay_t<decltype(*spline)>, Geom_BSplineCurve>;
    VEXExtend(extended, atLow ? to : low, atHigh ? to : high);
    // The dimension is passed on only when it exceeds the coordinates of the kind: in space 4
    // gives 4 and 3 gives 0, on a surface 3 gives 3 and 2 gives 0.
    if (!VEXIsSound(extended, extended.dimension > (isInSpace ? 3 : 2) ? extended.dimension : 0))
      return 1;
    if constexpr (isInSpace)
      SetKernel(VEXKernelRef(VEXMakeSpline(extended).get()));
    else
      SetKernel(VEXKernelRef(VEXMakeSpline2d(extended).get()));
    return 0;
  });
}

int VEXFrFNurbsMultiForm::Explode(const double* knots, int n, VEXFrFNurbsMultiForm**& parts) const {
  auto made = With(_spline, [&](const auto& spline) {
    std::vector<std::unique_ptr<VEXFrFNurbsMultiForm>> forms;
    for (const auto& part : VEXCutApart(spline, {knots, knots + n}))
      forms.push_back(std::make_unique<VEXFrFNurbsMultiForm>(VEXKernelRef(part.get()), _like));
    return forms;
  });
  parts = new VEXFrFNurbsMultiForm*[made.size()];
  std::transform(made.begin(), made.end(), parts, [](auto& form) { return form.release(); });
  return n + 1;
}

VEXCurve* VEXFrFNurbsMultiForm::ConvertToNurbsCurve(VEXGeoFactory* given) const {
  VEXGeoFactory* factory = VEXFactoryFor(given, _like);
  const VEXKernelRef copy = With(_spline, [](const auto& spline) { return VEXKernelRef(spline->Copy().get()); });
  return factory->Hold<VEXCurve>(VEXWrapSpline(factory, copy, _like));
}

void VEXFrFNurbsMultiForm::SetGlobalNurbsCurve(VEXCurve* target, int) const {
  VEXCurve* curve = target->GetReferenceCurve();
  With(_spline, [&](const auto& spline) {
    using Kind = std::conditional_t<std::is_same_v<std::decay_t<decltype(*spline)>, Geom_BSplineCurve>, VEXNurbsCurve,
                                    VEXPNurbs>;
    // A target of the other kind gives null here and throws before anything has been written.
    auto* written = dynamic_cast<Kind*>(curve);
    if (!written)
      throw VEXError("A NURBS curve can only be written into one of its kind");
    written->Set(VEXKernelRef(spline->Copy().get()));
  });
}
