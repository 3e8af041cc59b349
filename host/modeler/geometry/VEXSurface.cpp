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
#include "VEXSurfaceExtremes.h"
#include "VEXSurfaceGrid.h"

namespace {

/// On the bounds for a rounding error beyond them.
double PutOnBound(double t, double low, double high) {
  const double error = 1e-9 * (high - low);
  return t < low && t >= low - error ? low : t > high && t <= high + error ? high : t;
}

const Geom_Surface& KernelOf(const VEXSurface& surface) {
  return *static_cast<const Geom_Surface*>(surface.GetKernel().Get());
}

void Bounds(const VEXSurface& surface, double bounds[4]) { // u low, u high, v low, v high
  KernelOf(surface).Bounds(bounds[0], bounds[1], bounds[2], bounds[3]);
  const double modelSize = surface.GetModelSize();
  for (int i = 0; i < 4; ++i)
    bounds[i] = std::clamp(bounds[i], -modelSize, modelSize);
}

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
  const double u[] = {std::max(a[0], b[0]), std::min(a[1], b[1])}, v[] = {std::max(a[2], b[2]), std::min(a[3], b[3])};
  const auto surface = [](const VEXKernelRef& kernel) {
    return Handle(Geom_Surface)::DownCast(Handle(Standard_Transient)(kernel.Get()));
  };
  return u[0] < u[1] && v[0] < v[1] && VEXKeepsParameters(surface(from), surface(to), u, v, 1e-6);
}

} // namespace

void VEXSurface::EvalGrid(const std::vector<double>& u, const std::vector<double>& v, VEXMathGridOfPoints* points,
                          VEXMathGridOfVectors* normals) const {
  VEXEvalGrid(VEXKernelSurface(this), u, v, points, normals);
}

void VEXSurface::SetKernel(const VEXKernelRef& kernel) {
  double from[4], to[4];
  const VEXKernelRef old = _kernel;
  Bounds(*this, from);
  _kernel = kernel;
  if (VEXGeoFactory* home = GetHome())
    home->Adopt(this, kernel.Get());
  Bounds(*this, to);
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
  return TypeCode;
}

void VEXSurface::GetLimits(VEXSurLimits& limits) const {
  double b[4];
  Bounds(*this, b);
  limits = VEXSurLimits(CreateParam(b[0], b[2]), CreateParam(b[1], b[3]));
}

VEXSurParam VEXSurface::CreateParam(double u, double v) const {
  const auto place = [](const VEXKnotVector* knots, double& t) {
    if (!knots)
      return 1;
    const double near = 1e-9 * (knots->GetKnots().back() - knots->GetKnots().front());
    const auto knot = std::lower_bound(knots->GetKnots().begin(), knots->GetKnots().end(), t - near);
    if (knot != knots->GetKnots().end() && std::abs(*knot - t) <= near)
      t = *knot;
    int patch;
    double local;
    knots->Split(t, patch, local);
    return patch;
  };
  const int patchU = place(GetKnotVectorU(), u), patchV = place(GetKnotVectorV(), v);
  return {patchU, u, patchV, v};
}

void VEXSurface::GetLimits(const VEXSurParam& param, VEXSurLimits& limits) const {
  const VEXKnotVector *u = GetKnotVectorU(), *v = GetKnotVectorV();
  if (!u || !v)
    return GetLimits(limits);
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
  if (across.SquareNorm() == 0)
    return 0;
  normal = across;
  return 1;
}

int VEXSurface::IsEqualTo(const VEXSurface* other) const {
  if (!other || this == other)
    return other != nullptr;
  if (KernelOf(*this).DynamicType() != KernelOf(*other).DynamicType())
    return 0;
  double mine[4], its[4];
  Bounds(*this, mine);
  Bounds(*other, its);
  constexpr int n = 7;
  for (int i = 0; i < 4; ++i)
    if (std::abs(mine[i] - its[i]) > 1e-9 * (1 + std::abs(mine[i])))
      return 0;
  const double reach = mine[1] - mine[0] > 1e5 ? 1000 / GetModelSize() : 1; // an endless one near its middle
  for (int i = 0; i <= n; ++i)
    for (int j = 0; j <= n; ++j) {
      const double u = mine[0] + (mine[1] - mine[0]) * (0.5 + reach * (double(i) / n - 0.5));
      const double v = mine[2] + (mine[3] - mine[2]) * (0.5 + reach * (double(j) / n - 0.5));
      if (EvalPoint({0, u, 0, v}).DistanceTo(other->EvalPoint({0, u, 0, v})) > 1e-6)
        return 0;
    }
  return 1;
}

void VEXSurface::GetBoundingBox(VEXMathBox& box) const {
  VEXGuard([&] {
    Bnd_Box kernelBox;
    double b[4];
    Bounds(*this, b);
    const GeomAdaptor_Surface surface(VEXKernelSurface(this), b[0], b[1], b[2], b[3]);
    if (!VEXAddExtremes(surface, kernelBox))
      BndLib_AddSurface::Add(surface, 0, kernelBox);
    box = VEXFromKernel(kernelBox, VEXOffsetOf(VEXKernelSurface(this)));
  });
}
