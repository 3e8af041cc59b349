/*
 * Reads and writes NURBS curves, curves on surfaces and surfaces directly in their kernel splines.
 * The knot vectors are cached beside the spline and read again once the change count has moved, so
 * whatever writes into a spline in place has to call Change() afterwards. Replacing a whole spline
 * also settles the hidden margins of space curves and surfaces: they are forgotten when the new
 * spline is back on the limits from before the margins were added.
 */
#include "VEXNurbs.h"

#include "VEXKernel.h"
#include "VEXMargins.h"
#include "VEXSplineCut.h"

namespace {

// The casts in these three helpers are unchecked, so an object of these classes must hold a
// B-spline of the matching kind at all times. A Set that is given another kind of kernel object
// would break every method below.
const Geom_BSplineCurve& Spline(const VEXNurbsCurve& c) {
  return *static_cast<const Geom_BSplineCurve*>(c.GetKernel().Get());
}
const Geom2d_BSplineCurve& Spline(const VEXPNurbs& c) {
  return *static_cast<const Geom2d_BSplineCurve*>(c.GetKernel().Get());
}
const Geom_BSplineSurface& Spline(const VEXNurbsSurface& s) {
  return *static_cast<const Geom_BSplineSurface*>(s.GetKernel().Get());
}

// Control points count from 1, as in the kernel: of four, 1 to 4 pass, while 0 and 5 throw before
// the kernel is touched.
void Check(int i, int number) {
  if (i < 1 || i > number)
    throw VEXError("There is no such control point");
}

/// The knots of a curve, read again when it has changed.
template <class Curve>
const VEXKnotVector* Known(const Curve& curve, std::optional<VEXKnotVector>& knots, std::uint64_t& at,
                           std::uint64_t now, int extrapolation) {
  // The first call finds no knots and reads them whatever the count says.
  if (!knots || at != now) {
    knots = VEXKnotsOf(Spline(curve).Degree(), Spline(curve).Knots(), Spline(curve).Multiplicities());
    at = now;
  }
  // Set on each call, not only after reading, because SetExtrapolated and CopyMargins alter the
  // flags without moving the change count. The value is 1 for a hidden margin at the start, 2 at
  // the end and 3 for both. The pointer returned leads into the cache, so a later call can change
  // what it shows.
  knots->SetExtrapolation(extrapolation);
  return &*knots;
}

} // namespace

const VEXKnotVector* VEXNurbsCurve::GetKnotVector() const {
  return Known(*this, _knots, _knotsAt, VEXGeometry::GetChangeCount(), GetFlag(0));
}
int VEXNurbsCurve::IsRational() const { return Spline(*this).IsRational(); }

void VEXNurbsCurve::GetOneControlPoint(int i, VEXMathPoint& point) const {
  Check(i, Spline(*this).NbPoles());
  point = VEXFromKernel(Spline(*this).Pole(i));
}

void VEXNurbsCurve::SetOneControlPoint(int i, const VEXMathPoint& point) {
  Check(i, Spline(*this).NbPoles());
  static_cast<Geom_BSplineCurve*>(GetKernel().Get())->SetPole(i, VEXToPole(point));
  Change();
}

double VEXNurbsCurve::GetOneWeight(int i) const {
  Check(i, Spline(*this).NbPoles());
  return Spline(*this).Weight(i);
}

void VEXNurbsCurve::Set(const VEXKnotVector& knots, int rational, const VEXMathSetOfPoints& points,
                        const double* weights, int) {
  // The new spline is built completely before the curve is touched, so a throw while building
  // leaves the old one in place. Weights are passed on only for a rational curve.
  const std::vector<VEXMathPoint> poles(points.GetPointArray(), points.GetPointArray() + points.GetNumberOfPoints());
  Set(VEXKernelRef(VEXMakeKernelNurbs(knots, poles, rational ? weights : nullptr).get()));
}

void VEXNurbsCurve::Set(const VEXKernelRef& spline) {
  // The new kernel curve has to be in place first, since GetMaxLimits below is to tell the range
  // of the new spline, while the initial limits come from the margins.
  SetKernel(spline);
  if (!VEXHidesMargins(this))
    return;
  VEXCrvLimits initial, whole;
  GetInitialLimits(initial);
  GetMaxLimits(whole);
  double low, high, from, to;
  initial.GetExtremities(low, high);
  whole.GetExtremities(from, to);
  const double near = 1e-9 * (high - low);
  // A shorter range counts as well. With initial limits 0 to 10 the slack is 1e-8: a spline from 0
  // to 10 or from 2 to 8 drops the margins, one from -1 to 10 keeps them.
  if (from >= low - near && to <= high + near) // it was cut back
    CopyMargins({});
}

const VEXKnotVector* VEXPNurbs::GetKnotVector() const {
  // Asks for the curve's own count, not the one of VEXPCurve, which also moves with the surface:
  // the knots in (u, v) do not depend on it.
  return Known(*this, _knots, _knotsAt, VEXGeometry::GetChangeCount(), GetFlag(0));
}
int VEXPNurbs::IsRational() const { return Spline(*this).IsRational(); }

void VEXPNurbs::GetOneControlPoint(int i, VEXSurParam& param) const {
  Check(i, Spline(*this).NbPoles());
  const gp_Pnt2d uv = Spline(*this).Pole(i);
  param = GetSurface()->CreateParam(uv.X(), uv.Y());
}

void VEXPNurbs::SetOneControlPoint(int i, const VEXSurParam& param) {
  Check(i, Spline(*this).NbPoles());
  static_cast<Geom2d_BSplineCurve*>(GetKernel().Get())
      ->SetPole(i, gp_Pnt2d(VEXFinite(param.GetU()), VEXFinite(param.GetV())));
  Change();
}

double VEXPNurbs::GetOneWeight(int i) const {
  Check(i, Spline(*this).NbPoles());
  return Spline(*this).Weight(i);
}

void VEXPNurbs::Set(const VEXKnotVector& knots, int rational, const double* uv, const double* weights,
                    VEXSurface* surface, int) {
  Set(VEXKernelRef(VEXMakeKernelNurbs2d(knots, uv, rational ? weights : nullptr).get()));
  // SetSurface does nothing for null or for the present surface, so a null here leaves the curve
  // on the surface it has.
  SetSurface(surface);
}

void VEXPNurbs::Set(const VEXKernelRef& spline) { SetKernel(spline); }

void VEXNurbsSurface::ReadKnots() const {
  // Both directions are read together, so _u and one count stand for _v as well.
  if (!_u || _knotsAt != GetChangeCount()) {
    const Geom_BSplineSurface& spline = Spline(*this);
    _u = VEXKnotsOf(spline.UDegree(), spline.UKnots(), spline.UMultiplicities());
    _v = VEXKnotsOf(spline.VDegree(), spline.VKnots(), spline.VMultiplicities());
    _knotsAt = GetChangeCount();
  }
  _u->SetExtrapolation(GetFlag(0));
  // Sides 2 and 3 are low and high v, hence the 2 here.
  _v->SetExtrapolation(GetFlag(2));
}

const VEXKnotVector* VEXNurbsSurface::GetKnotVectorU() const { return ReadKnots(), &*_u; }
const VEXKnotVector* VEXNurbsSurface::GetKnotVectorV() const { return ReadKnots(), &*_v; }
int VEXNurbsSurface::IsRational() const { return Spline(*this).IsURational() || Spline(*this).IsVRational(); }

void VEXNurbsSurface::GetOneControlPoint(int i, int j, VEXMathPoint& point) const {
  Check(i, Spline(*this).NbUPoles());
  Check(j, Spline(*this).NbVPoles());
  point = VEXFromKernel(Spline(*this).Pole(i, j));
}

void VEXNurbsSurface::SetOneControlPoint(int i, int j, const VEXMathPoint& point) {
  Check(i, Spline(*this).NbUPoles());
  Check(j, Spline(*this).NbVPoles());
  static_cast<Geom_BSplineSurface*>(GetKernel().Get())->SetPole(i, j, VEXToPole(point));
  Change();
}

double VEXNurbsSurface::GetOneWeight(int i, int j) const {
  Check(i, Spline(*this).NbUPoles());
  Check(j, Spline(*this).NbVPoles());
  return Spline(*this).Weight(i, j);
}

void VEXNurbsSurface::Set(const VEXKnotVector& u, const VEXKnotVector& v, int rational,
                          const VEXMathGridOfPoints& points, const double* weights, int) {
  Set(VEXKernelRef(VEXMakeKernelNurbs(u, v, points, rational ? weights : nullptr).get()));
}

namespace {

/// Is a surface with hidden margins written anew on the limits that it had without them?
bool IsCutBack(const VEXNurbsSurface& surface, const VEXKnotVector& u, const VEXKnotVector& v) {
  if (!VEXHidesMargins(&surface))
    return false;
  VEXSurLimits initial;
  surface.GetInitialLimits(initial);
  double uLow, vLow, uHigh, vHigh;
  initial.GetExtremities(uLow, vLow, uHigh, vHigh);
  // Unlike for a curve, both ends must meet the initial limits, in both directions. With initial
  // limits 0 to 10, knots from 0 to 10 pass within 1e-8, and knots from 2 to 8 do not.
  const auto runs = [](const VEXKnotVector& knots, double low, double high) {
    const double near = 1e-9 * (high - low);
    return std::abs(knots.GetKnots().front() - low) <= near && std::abs(knots.GetKnots().back() - high) <= near;
  };
  return runs(u, uLow, uHigh) && runs(v, vLow, vHigh);
}

} // namespace

// Takes one of three ways: poles written in place, a cut back to the initial limits before the
// exchange, or a plain exchange of the spline.
void VEXNurbsSurface::Set(const VEXKernelRef& spline) {
  const auto* made = static_cast<const Geom_BSplineSurface*>(spline.Get());
  const VEXKnotVector u = VEXKnotsOf(made->UDegree(), made->UKnots(), made->UMultiplicities());
  const VEXKnotVector v = VEXKnotsOf(made->VDegree(), made->VKnots(), made->VMultiplicities());
  const bool rational = made->IsURational() || made->IsVRational();
  // On the same knots the poles are written into the living surface: faces keep it.
  auto* living = static_cast<Geom_BSplineSurface*>(GetKernel().Get());
  // Only poles are copied, so both surfaces must be without weights, which would otherwise be
  // lost. Equal knot vectors also mean equal numbers of poles, so each index fits. Hidden margins
  // stay as they are.
  if (*GetKnotVectorU() == u && *GetKnotVectorV() == v && !rational && !IsRational()) {
    for (int i = 1; i <= made->NbUPoles(); ++i)
      for (int j = 1; j <= made->NbVPoles(); ++j)
        living->SetPole(i, j, made->Pole(i, j));
    Change();
    return;
  }
  if (IsCutBack(*this, u, v)) { // as it was first, so that the curves on it stay where they are
    const double rangeU[] = {u.GetKnots().front(), u.GetKnots().back()};
    const double rangeV[] = {v.GetKnots().front(), v.GetKnots().back()};
    const Handle(Geom_BSplineSurface) whole = living;
    // The old shape is first put back on the new range as a step of its own, and only then does
    // the new spline replace it. The margins are cleared in between, as the cut surface no longer
    // has them.
    SetKernel(VEXKernelRef(VEXCut(whole, rangeU, rangeV).get()));
    CopyMargins({});
  }
  SetKernel(spline);
}

// Acts only if both objects are of the same one of the three kinds; for a mixed pair, another kind
// or null it does nothing.
void VEXCopyMargins(const VEXGeometry* from, VEXGeometry* to) {
  const auto copy = [&]<class Kind>(const Kind* source) {
    if (auto* target = dynamic_cast<Kind*>(to); source && target)
      target->CopyMargins(*source);
  };
  copy(dynamic_cast<const VEXNurbsSurface*>(from));
  copy(dynamic_cast<const VEXNurbsCurve*>(from));
  copy(dynamic_cast<const VEXPNurbs*>(from));
}
