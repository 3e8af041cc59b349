/*
 * Answers questions about a surface by asking its kernel object: limits, points, derivatives,
 * normals, equality and bounding box. Ranges pass through Bounds, which makes endless ones finite,
 * and single evaluations first pull parameters back from rounding errors. SetKernel exchanges the
 * kernel object behind the same address and keeps the curves lying on the surface in step with it.
 */
#include "VEXSurface.h"

#include <BndLib_AddSurface.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "VEXExactSpline.h"
#include "VEXKernel.h"
#include "VEXKernelBox.h"
#include "VEXSmoothBounds.h"
#include "VEXSurfaceExtremes.h"
#include "VEXSurfaceGrid.h"

namespace {

/// On the bounds for a rounding error beyond them.
double PutOnBound(double t, double low, double high) {
  // On a range from 0 to 1, 1.0000000005 becomes 1, while 1.1 is returned unchanged.
  const double error = 1e-9 * (high - low);
  return t < low && t >= low - error ? low : t > high && t <= high + error ? high : t;
}

const Geom_Surface& KernelOf(const VEXSurface& surface) {
  return *static_cast<const Geom_Surface*>(surface.GetKernel().Get());
}

// The kernel gives huge values for endless directions, as along a cylinder; these are cut to the
// model size on either side of 0.
void Bounds(const VEXSurface& surface, double bounds[4]) { // u low, u high, v low, v high
  KernelOf(surface).Bounds(bounds[0], bounds[1], bounds[2], bounds[3]);
  const double modelSize = surface.GetModelSize();
  for (int i = 0; i < 4; ++i)
    bounds[i] = std::clamp(bounds[i], -modelSize, modelSize);
}

// Parameters farther outside stay there, so this does not confine an evaluation to the limits.
VEXSurParam Inside(const VEXSurface& surface, const VEXSurParam& p) {
  double b[4];
  Bounds(surface, b);
  return {p.GetPatchU(), PutOnBound(p.GetU(), b[0], b[1]), p.GetPatchV(), PutOnBound(p.GetV(), b[2], b[3])};
}

} // namespace

VEXSurface::VEXSurface(const VEXKernelRef& kernelSurface) : _kernel(kernelSurface) {}

namespace {

/// A surface that was cut back or prolonged has its points where they were.
bool KeepsParameters(const VEXKernelRef& from, const VEXKernelRef& to, const double a[4], const double b[4]) {
  // Only the range common to both can be compared. If there is none, the parameters count as not
  // kept.
  const double u[] = {std::max(a[0], b[0]), std::min(a[1], b[1])}, v[] = {std::max(a[2], b[2]), std::min(a[3], b[3])};
  const auto surface = [](const VEXKernelRef& kernel) {
    return Handle(Geom_Surface)::DownCast(Handle(Standard_Transient)(kernel.Get()));
  };
  return u[0] < u[1] && v[0] < v[1] && VEXKeepsParameters(surface(from), surface(to), u, v, 1e-6);
}

} // namespace

// Unlike EvalPoint, this passes the parameters on without putting them on the bounds.
void VEXSurface::EvalGrid(const std::vector<double>& u, const std::vector<double>& v, VEXMathGridOfPoints* points,
                          VEXMathGridOfVectors* normals) const {
  VEXEvalGrid(VEXKernelSurface(this), u, v, points, normals);
}

void VEXSurface::SetKernel(const VEXKernelRef& kernel) {
  double from[4], to[4];
  // The old kernel and its bounds must be taken before the exchange, as the comparison below needs
  // both states.
  const VEXKernelRef old = _kernel;
  Bounds(*this, from);
  _kernel = kernel;
  if (VEXGeoFactory* home = GetHome())
    home->Adopt(this, kernel.Get());
  Bounds(*this, to);
  // Curves on the surface are rescaled only if the range changed and the points moved with it.
  // Going from 0..1 to 0..2 by prolonging leaves them alone; stretching the same shape over 0..2
  // moves a curve's u = 0.5 to 1.
  if (!std::equal(from, from + 4, to) && !KeepsParameters(old, kernel, from, to))
    for (VEXPCurve* curve : _curvesOn)
      curve->Rescale(from, to);
  Change();
}

unsigned VEXSurface::GetTypeCode() const {
  const Handle(Geom_Surface) surface = VEXKernelSurface(this);
  const struct {
    Handle(Standard_Type) type;
    unsigned code;
  } kinds[] = {
      {STANDARD_TYPE(Geom_CylindricalSurface), 0x060D0004},       {STANDARD_TYPE(Geom_ConicalSurface), 0x06100004},
      {STANDARD_TYPE(Geom_SphericalSurface), 0x06090004},         {STANDARD_TYPE(Geom_ToroidalSurface), 0x060E0004},
      {STANDARD_TYPE(Geom_SurfaceOfLinearExtrusion), 0x06080004}, {STANDARD_TYPE(Geom_OffsetSurface), 0x06120004}};
  for (const auto& kind : kinds)
    if (surface->IsKind(kind.type))
      return kind.code;
  // Kinds outside the table, planes among them, get the general code unless a derived class gives
  // its own.
  return TypeCode;
}

void VEXSurface::GetLimits(VEXSurLimits& limits) const {
  double b[4];
  Bounds(*this, b);
  limits = VEXSurLimits(CreateParam(b[0], b[2]), CreateParam(b[1], b[3]));
}

// Finds the patches of u and v and moves a value that is nearly a knot onto it. Without a knot
// vector the patch is 1.
VEXSurParam VEXSurface::CreateParam(double u, double v) const {
  const auto place = [](const VEXKnotVector* knots, double& t) {
    if (!knots)
      return 1;
    const double near = 1e-9 * (knots->GetKnots().back() - knots->GetKnots().front());
    // Searching from t - near also finds a knot just below t. With knots 0, 1, 2, near is 2e-9, so
    // 0.999999999 and 1.000000001 both become 1 before the patch is chosen.
    const auto knot = std::lower_bound(knots->GetKnots().begin(), knots->GetKnots().end(), t - near);
    if (knot != knots->GetKnots().end() && std::abs(*knot - t) <= near)
      t = *knot;
    int patch;
    double local;
    knots->Split(t, patch, local);
    return patch;
  };
  // Both calls may change u and v, so they must come before the result is built.
  const int patchU = place(GetKnotVectorU(), u), patchV = place(GetKnotVectorV(), v);
  return {patchU, u, patchV, v};
}

void VEXSurface::GetLimits(const VEXSurParam& param, VEXSurLimits& limits) const {
  const VEXKnotVector *u = GetKnotVectorU(), *v = GetKnotVectorV();
  if (!u || !v)
    return GetLimits(limits);
  // Patches count from 1; a parameter without them is placed by its values first. Patch i reaches
  // from knot i to knot i + 1.
  const VEXSurParam placed =
      param.GetPatchU() > 0 && param.GetPatchV() > 0 ? param : CreateParam(param.GetU(), param.GetV());
  const int i = placed.GetPatchU(), j = placed.GetPatchV();
  limits = VEXSurLimits({i, u->GetKnot(i), j, v->GetKnot(j)}, {i, u->GetKnot(i + 1), j, v->GetKnot(j + 1)});
}

VEXMathPoint VEXSurface::EvalPoint(const VEXSurParam& param) const {
  const VEXSurParam p = Inside(*this, param);
  return VEXGuard([&] { return VEXFromKernel(KernelOf(*this).Value(p.GetU(), p.GetV())); });
}

void VEXSurface::EvalFirstDeriv(const VEXSurParam& param, VEXMathVector& du, VEXMathVector& dv) const {
  const VEXSurParam at = Inside(*this, param);
  VEXGuard([&] {
    gp_Pnt p;
    gp_Vec u, v;
    KernelOf(*this).D1(at.GetU(), at.GetV(), p, u, v);
    du = VEXFromKernel(u);
    dv = VEXFromKernel(v);
  });
}

int VEXSurface::EvalNormal(const VEXSurParam& param, VEXMathDirection& normal) const {
  VEXMathVector du, dv;
  EvalFirstDeriv(param, du, dv);
  const VEXMathVector across = VEXUnitNormal(du, dv);
  // Where the derivatives vanish or are parallel, as at the pole of a sphere, there is no normal
  // and the argument keeps its value.
  if (across.SquareNorm() == 0)
    return 0;
  normal = across;
  return 1;
}

namespace {

/// Where two surfaces over one range are compared: in each arc of both, as a difference may reach no farther.
std::vector<double> PlacesInArcs(const VEXSurface* a, const VEXSurface* b, bool alongU) {
  std::vector<double> bounds;
  for (const VEXSurface* one : {a, b}) {
    double range[4];
    Bounds(*one, range);
    const GeomAdaptor_Surface surface(VEXKernelSurface(one), range[0], range[1], range[2], range[3]);
    TColStd_Array1OfReal own(1, (alongU ? surface.NbUIntervals(GeomAbs_CN) : surface.NbVIntervals(GeomAbs_CN)) + 1);
    alongU ? surface.UIntervals(own, GeomAbs_CN) : surface.VIntervals(own, GeomAbs_CN);
    bounds.insert(bounds.end(), own.begin(), own.end());
  }
  std::sort(bounds.begin(), bounds.end());
  const double near = 1e-9 * (bounds.back() - bounds.front());
  // Bounds that both surfaces share appear twice, perhaps with a rounding error between them; one
  // of each is kept.
  bounds.erase(std::unique(bounds.begin(), bounds.end(), [near](double p, double q) { return q - p <= near; }),
               bounds.end());
  constexpr int least = 7;
  const int arcs = static_cast<int>(bounds.size()) - 1;
  // Few arcs are divided more finely: one arc by 7, two by 4, three by 3, and four or more by at
  // least 2.
  std::vector<double> places = VEXDivideArcs(bounds, std::max(2, (least + arcs - 1) / arcs));
  if (const double size = a->GetModelSize(); bounds.back() - bounds.front() > size) // an endless one near its middle
    for (double& at : places)
      at *= 1000 / size;
  return places;
}

} // namespace

int VEXSurface::IsEqualTo(const VEXSurface* other) const {
  if (!other || this == other)
    return other != nullptr;
  if (KernelOf(*this).DynamicType() != KernelOf(*other).DynamicType())
    return 0;
  double mine[4], its[4];
  Bounds(*this, mine);
  Bounds(*other, its);
  // The tolerance grows with the bound: about 1e-9 near 0, about 1e-6 at 1000.
  for (int i = 0; i < 4; ++i)
    if (std::abs(mine[i] - its[i]) > 1e-9 * (1 + std::abs(mine[i])))
      return 0;
  return VEXGuard([&] {
    const std::vector<double> us = PlacesInArcs(this, other, true), vs = PlacesInArcs(this, other, false);
    VEXMathGridOfPoints own, others;
    // Goes row by row, so that the first difference ends the comparison without evaluating the
    // rest.
    for (const double u : us) {
      EvalGrid({u}, vs, &own, nullptr);
      other->EvalGrid({u}, vs, &others, nullptr);
      for (int j = 0; j < static_cast<int>(vs.size()); ++j)
        if (own(0, j).DistanceTo(others(0, j)) > 1e-6)
          return 0;
    }
    return 1;
  });
}

void VEXSurface::GetBoundingBox(VEXMathBox& box) const {
  VEXGuard([&] {
    Bnd_Box kernelBox;
    double b[4];
    Bounds(*this, b);
    const GeomAdaptor_Surface surface(VEXKernelSurface(this), b[0], b[1], b[2], b[3]);
    // The kernel's general method is used only where the extremes cannot be found directly.
    if (!VEXAddExtremes(surface, kernelBox))
      BndLib_AddSurface::Add(surface, 0, kernelBox);
    box = VEXFromKernel(kernelBox, VEXOffsetOf(VEXKernelSurface(this)));
  });
}
