/*
 * Evaluates curves that are given in the parameters (u, v) of a surface, by putting the kernel
 * curve through the kernel surface. Curve and surface are tied both ways: the curve holds its
 * surface, and the surface lists the curves on it from their construction to their destruction. A
 * curve in a container also counts as a use of its surface, and a move to another surface has to
 * carry over both the entry and the use.
 */
#include "VEXPCurve.h"

#include <BndLib_Add2dCurve.hxx>
#include <Bnd_Box2d.hxx>
#include <Geom2dConvert.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom2d_Line.hxx>
#include <Geom2d_TrimmedCurve.hxx>

#include "VEXEndless.h"
#include "VEXKernel.h"

VEXPCurve::VEXPCurve(const VEXKernelRef& kernelCurve, VEXSurface* surface) : _surface(surface) {
  SetKernel(kernelCurve);
  double low, high;
  // Needs the surface and the kernel curve, so it comes after both are set.
  VEXPCurve::GetWhole(low, high);
  _part = {low, high}; // also when the surface changes
  _surface->_curvesOn.push_back(this);
}

// The list holds plain pointers; without this the surface would keep one to a destroyed curve.
VEXPCurve::~VEXPCurve() { std::erase(_surface->_curvesOn, this); }

unsigned VEXPCurve::GetTypeCode() const {
  return dynamic_cast<const VEXPLine*>(this)     ? VEXPLine::TypeCode
         : dynamic_cast<const VEXPCircle*>(this) ? VEXPCircle::TypeCode
                                                 : TypeCode;
}

namespace {

/// Where an endless line in (u, v) runs over its surface or next to it, at most a width beside.
std::pair<double, double> StretchOver(const Geom_Surface& surface, const Geom2d_Line& line, double modelSize) {
  double uLow, uHigh, vLow, vHigh, low = -VEXMathInfinite, high = VEXMathInfinite;
  surface.Bounds(uLow, uHigh, vLow, vHigh);
  const auto clip = [&](double at, double step, double first, double last) {
    // An endless surface has huge bounds, so they are cut to the model size before a width is
    // taken from them.
    first = std::max(first, -modelSize);
    last = std::min(last, modelSize);
    if (std::abs(step) < 1e-12)
      return;
    const double width = last - first;
    // For u from 0 to 10 and a line at 2 with step 1, the width is 10 and the stretch runs from
    // -12 to 18. A negative step swaps the two, hence minmax.
    const auto [a, b] = std::minmax({(first - width - at) / step, (last + width - at) / step});
    low = std::max(low, a);
    high = std::min(high, b);
  };
  clip(line.Location().X(), line.Direction().X(), uLow, uHigh);
  clip(line.Location().Y(), line.Direction().Y(), vLow, vHigh);
  // A line that passes far beside the surface has no stretch common to both directions and gets
  // the model size both ways.
  return low < high ? std::pair(low, high) : std::pair(-modelSize, modelSize);
}

} // namespace

void VEXPCurve::GetWhole(double& low, double& high) const {
  const auto* curve = static_cast<const Geom2d_Curve*>(GetKernel().Get());
  const double modelSize = _surface->GetModelSize();
  if (const auto* line = dynamic_cast<const Geom2d_Line*>(curve))
    std::tie(low, high) = StretchOver(static_cast<const Geom_Surface&>(*_surface->GetKernel().Get()), *line, modelSize);
  else
    std::tie(low, high) = VEXRangeWithin(*curve, modelSize);
}

bool VEXPCurve::IsPeriodic() const { return static_cast<const Geom2d_Curve*>(GetKernel().Get())->IsPeriodic(); }

void VEXPCurve::Enter() { _surface->AddUse(); }

void VEXPCurve::Leave(int mode, VEXHDKJournalList* journal) { _surface->RemoveUse(mode, journal); }

void VEXPCurve::SetSurface(VEXSurface* surface) {
  if (!surface || surface == _surface)
    return;
  // Kept because _surface is overwritten before the old surface loses its entry and its use.
  const VEXSurface_var old = _surface;
  std::erase(old->_curvesOn, this);
  _surface = surface;
  surface->_curvesOn.push_back(this);
  // Only a curve in a container has added a use through Enter, so only then is there one to move.
  if (GetContainer()) {
    surface->AddUse();
    old->RemoveUse();
  }
  if (VEXGeoFactory* home = GetHome())
    home->Adopt(this, GetKernel().Get(), surface);
  Change();
}

std::uint64_t VEXPCurve::GetChangeCount() const {
  // A change of the surface moves the curve in space too: with counts 5 for the curve and 8 for
  // the surface the answer is 8.
  return std::max(VEXCurve::GetChangeCount(), _surface->GetChangeCount());
}

void VEXPCurve::Evaluate(double t, VEXCrvEvalCommand command, VEXCrvEvalResult& result) const {
  const auto* curve = static_cast<const Geom2d_Curve*>(GetKernel().Get());
  const auto* surface = static_cast<const Geom_Surface*>(_surface->GetKernel().Get());
  VEXGuard([&] {
    gp_Pnt2d uv;
    gp_Vec2d c1, c2;
    curve->D2(t, uv, c1, c2);
    gp_Pnt p;
    // A plain point needs no derivatives of the surface; those of the result stay at their
    // defaults.
    if (command == ::EvalPoint) {
      surface->D0(uv.X(), uv.Y(), p);
      result = {VEXFromKernel(p), {}, {}};
      return;
    }
    gp_Vec su, sv, suu, svv, suv;
    surface->D2(uv.X(), uv.Y(), p, su, sv, suu, svv, suv);
    // The chain rule: with c1 = (2, 3) the first derivative is 2 su + 3 sv. The second is 4 suu +
    // 12 suv + 9 svv, plus the part from c2, which is zero for a straight line.
    const gp_Vec first = su * c1.X() + sv * c1.Y();
    const gp_Vec second =
        suu * (c1.X() * c1.X()) + suv * (2 * c1.X() * c1.Y()) + svv * (c1.Y() * c1.Y()) + su * c2.X() + sv * c2.Y();
    result = {VEXFromKernel(p), VEXFromKernel(first), VEXFromKernel(second)};
  });
}

void VEXPCurve::EvalParam(const VEXCrvParam& param, VEXSurParam& on, VEXMathVector2D* derivative) const {
  gp_Pnt2d uv;
  gp_Vec2d d;
  const double t = PutOnEnd(param.GetParam());
  VEXGuard([&] { static_cast<const Geom2d_Curve*>(GetKernel().Get())->D1(t, uv, d); });
  on = _surface->CreateParam(uv.X(), uv.Y());
  // This is the derivative in (u, v), not in space.
  if (derivative)
    *derivative = {d.X(), d.Y()};
}

void VEXPCurve::GetBox(VEXSurLimits& box) const {
  VEXCrvLimits limits;
  GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  VEXGuard([&] {
    Bnd_Box2d kernelBox;
    BndLib_Add2dCurve::Add(VEXKernelCurve2d(this), low, high, 0, kernelBox);
    // Without a gap the box stays as thin as the curve, which GetIsoType relies on.
    kernelBox.SetGap(0);
    double uLow, vLow, uHigh, vHigh;
    kernelBox.Get(uLow, vLow, uHigh, vHigh);
    box = VEXSurLimits(_surface->CreateParam(uLow, vLow), _surface->CreateParam(uHigh, vHigh));
  });
}

int VEXPCurve::GetIsoType() const {
  VEXSurLimits box, whole;
  GetBox(box);
  _surface->GetLimits(whole);
  double u0, v0, u1, v1, U0, V0, U1, V1;
  box.GetExtremities(u0, v0, u1, v1);
  whole.GetExtremities(U0, V0, U1, V1);
  // 1 means constant u, 2 constant v, 3 a curve shrunk to a point, 0 neither. Over a surface with
  // u from 0 to 100, a box up to 1e-7 wide counts as constant.
  return (u1 - u0 <= 1e-9 * (U1 - U0) ? 1 : 0) + (v1 - v0 <= 1e-9 * (V1 - V0) ? 2 : 0);
}

bool VEXPLine::EndWith(const void* edge, double low, double high) {
  const VEXCrvLimits ends({low, 0, 0}, {high, 0, 0});
  VEXCrvLimits present, whole;
  GetLimits(present);
  GetMaxLimits(whole);
  const auto areEqual = [](const VEXCrvLimits& a, const VEXCrvLimits& b) {
    return a.GetLow() == b.GetLow() && a.GetHigh() == b.GetHigh();
  };
  // An edge may set the ends if it set them before or if the line is still whole. Say edge A has
  // set 0 to 5 on a longer line: edge B gets true for exactly 0 to 5, but false for 5 to 9, and
  // the line stays as A left it.
  if (edge == _edge || areEqual(present, whole)) {
    SetLimits(ends);
    _edge = edge;
  }
  return !_edge || areEqual(present, ends) || edge == _edge;
}

void VEXPCurve::Rescale(const double from[4], const double to[4]) {
  // Both arrays hold low u, high u, low v, high v, and no range in `from` may be empty. From 0 to
  // 10 onto 0 to 1, a u of 5 becomes 0.5.
  const auto map = [&](const gp_Pnt2d& p) {
    return gp_Pnt2d(to[0] + (p.X() - from[0]) * (to[1] - to[0]) / (from[1] - from[0]),
                    to[2] + (p.Y() - from[2]) * (to[3] - to[2]) / (from[3] - from[2]));
  };
  VEXCrvLimits limits;
  GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  VEXGuard([&] {
    const Handle(Geom2d_Curve) curve = VEXKernelCurve2d(this);
    // A line would change its parameters; as a spline of degree 1 it keeps them.
    Handle(Geom2d_BSplineCurve) spline = Handle(Geom2d_BSplineCurve)::DownCast(curve);
    // A spline is copied first, so that moving its poles does not alter the kernel curve still in
    // use. Other curves are trimmed to their limits, since an endless line has no spline.
    if (spline)
      spline = Handle(Geom2d_BSplineCurve)::DownCast(spline->Copy());
    else
      spline = Geom2dConvert::CurveToBSplineCurve(new Geom2d_TrimmedCurve(curve, low, high));
    for (int i = 1; i <= spline->NbPoles(); ++i)
      spline->SetPole(i, map(spline->Pole(i)));
    SetKernel(VEXKernelRef(spline.get()));
    _part = {low, high};
  });
}
