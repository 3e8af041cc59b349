/*
 * Edits a B-spline surface held by the form: poles, parameter directions, extent and knots. Work
 * that may change the knots ends in SetKernel, which takes the resulting kernel object and derives
 * both knot vectors from it, so that the cached vectors and the spline agree; an exchange of
 * directions merely swaps the two. The spline is copied when a surface is read and again when one
 * is written, so later pole edits here do not reach either surface.
 */
#include "VEXFrFNurbsBipar.h"

#include "VEXSplineCut.h"
#include "VEXSplines.h"

namespace {

Handle(Geom_BSplineSurface) Spline(const VEXKernelRef& kernel) {
  return Handle(Geom_BSplineSurface)::DownCast(Handle(Standard_Transient)(kernel.Get()));
}

Handle(Geom_BSplineSurface) Copy(const Handle(Geom_BSplineSurface) & spline) {
  return Handle(Geom_BSplineSurface)::DownCast(spline->Copy());
}

void Check(int i, int j, const Handle(Geom_BSplineSurface) & spline) {
  if (i < 1 || j < 1 || i > spline->NbUPoles() || j > spline->NbVPoles())
    throw VEXError("There is no such control point");
}

} // namespace

VEXFrFNurbsBipar::VEXFrFNurbsBipar(VEXSoftwareConfiguration*, VEXNurbsSurface* nurbs, const VEXSurLimits* limits,
                                   const VEXTolerance&)
    : _like(nurbs) {
  SetKernel(VEXKernelRef(Copy(Spline(nurbs->GetKernel())).get()));
  if (!limits || limits->GetStatus() != 0)
    return;
  double u[2], v[2];
  // The corners come as pairs of U and V, while ActiveSplit wants one pair of bounds for each
  // direction.
  limits->GetExtremities(u[0], v[0], u[1], v[1]);
  ActiveSplit(u, v);
}

VEXFrFNurbsBipar::VEXFrFNurbsBipar(const VEXKernelRef& spline, const VEXSurface* like)
    : _like(const_cast<VEXSurface*>(like)) {
  // The spline is taken without a Copy, so the caller should pass one that nothing else edits.
  SetKernel(spline);
}

void VEXFrFNurbsBipar::SetKernel(const VEXKernelRef& kernel) {
  _spline = kernel;
  const Handle(Geom_BSplineSurface) spline = Spline(kernel);
  _u = VEXKnotsOf(spline->UDegree(), spline->UKnots(), spline->UMultiplicities());
  _v = VEXKnotsOf(spline->VDegree(), spline->VKnots(), spline->VMultiplicities());
}

void VEXFrFNurbsBipar::GetOneControlPoint(int i, int j, VEXMathPoint& point) const {
  const Handle(Geom_BSplineSurface) spline = Spline(_spline);
  Check(i, j, spline);
  point = VEXFromKernel(spline->Pole(i, j));
}

void VEXFrFNurbsBipar::SetOneControlPoint(int i, int j, const VEXMathPoint& point) {
  const Handle(Geom_BSplineSurface) spline = Spline(_spline);
  Check(i, j, spline);
  spline->SetPole(i, j, {VEXFinite(point.x), VEXFinite(point.y), VEXFinite(point.z)});
}

void VEXFrFNurbsBipar::ExchangeUV() {
  Spline(_spline)->ExchangeUV();
  std::swap(_u, _v);
}

void VEXFrFNurbsBipar::InvertV() {
  Spline(_spline)->VReverse();
  // Reversal mirrors the inner knots, 0, 1, 4 becoming 0, 3, 4, so both vectors are read anew. The
  // temporary keeps the argument apart from the member that SetKernel assigns to.
  SetKernel(VEXKernelRef(_spline));
}

void VEXFrFNurbsBipar::ActiveSplit(const double u[2], const double v[2]) {
  SetKernel(VEXKernelRef(VEXCut(Spline(_spline), u, v).get()));
}

void VEXFrFNurbsBipar::OptimiseContinuities(double tolerance, int, int) {
  SetKernel(VEXKernelRef(VEXDropKnots(Spline(_spline), tolerance).get()));
}

int VEXFrFNurbsBipar::Explode(const double* knots, int n, int direction, VEXFrFNurbsBipar**& parts) const {
  // Unique pointers own the parts until the array exists, so an exception before that leaves no
  // form behind.
  std::vector<std::unique_ptr<VEXFrFNurbsBipar>> made;
  for (const Handle(Geom_BSplineSurface) & part : VEXCutApart(Spline(_spline), {knots, knots + n}, direction == 1))
    made.push_back(std::make_unique<VEXFrFNurbsBipar>(VEXKernelRef(part.get()), _like));
  parts = new VEXFrFNurbsBipar*[made.size()];
  std::transform(made.begin(), made.end(), parts, [](auto& form) { return form.release(); });
  return n + 1;
}

VEXNurbsSurface* VEXFrFNurbsBipar::ConvertToNurbsSurface(VEXGeoFactory* given, int) const {
  VEXGeoFactory* factory = VEXFactoryFor(given, _like);
  const VEXSurface_var made = VEXWrap(factory, Handle(Geom_Surface)(Copy(Spline(_spline))));
  // The cast relies on VEXWrap giving a VEXNurbsSurface for a B-spline. Hold has the factory take
  // its own reference before made lets go.
  return factory->Hold(static_cast<VEXNurbsSurface*>(static_cast<VEXSurface*>(made)));
}

void VEXFrFNurbsBipar::SetGlobalNurbsSurface(VEXNurbsSurface* surface, int) const {
  surface->Set(VEXKernelRef(Copy(Spline(_spline)).get()));
}
