/*
 * Joins the modeler's own curves and surfaces to the objects of the Open CASCADE kernel. VEXWrap
 * goes one way: it looks up the object that the factory keeps for a kernel object, or makes one of
 * the fitting class and registers it. VEXKernelCurve, VEXKernelSurface and the adaptors go the
 * other way, for kernel algorithms that need the bare geometry. The makers of splines check poles
 * and weights first, then build the kernel object inside VEXGuard.
 */
#include "VEXKernel.h"

#include <Adaptor3d_CurveOnSurface.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_Circle.hxx>
#include <Geom2d_Line.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SurfaceOfRevolution.hxx>

#include "VEXBasisSurface.h"
#include "VEXClosedSplines.h"
#include "VEXEdgeCurve.h"
#include "VEXLine.h"
#include "VEXPlane.h"
#include "VEXSplineCut.h"

// Uses the counter inside the kernel object itself, the same one that Open CASCADE handles use, so
// both kinds of reference can share an object. The const is cast away because counting changes it.
VEXKernelRef::VEXKernelRef(const Standard_Transient* object) : _object(const_cast<Standard_Transient*>(object)) {
  if (_object)
    _object->IncrementRefCounter();
}

// The argument is already a counted copy, so after the swap its destructor releases the old
// object. Assigning a reference to itself works for the same reason.
VEXKernelRef& VEXKernelRef::operator=(VEXKernelRef other) noexcept {
  std::swap(_object, other._object);
  return *this;
}

VEXKernelRef::~VEXKernelRef() {
  if (_object && _object->DecrementRefCounter() == 0)
    _object->Delete();
}

namespace {

const VEXCurve* Evaluated(const VEXCurve* curve) { // an edge curve evaluates like its first member
  return const_cast<VEXCurve*>(curve)->GetReferenceCurve();
}

Handle(GeomAdaptor_Surface) SurfaceAdaptor(const VEXSurface* surface) {
  VEXSurLimits limits;
  surface->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  // The limits come as low u, low v, high u, high v, but the adaptor wants both u first and then
  // both v.
  return new GeomAdaptor_Surface(VEXKernelSurface(surface), uLow, uHigh, vLow, vHigh);
}

// No weights at all is allowed and means a spline that is not rational. NaN fails the comparison
// with 0 and infinity fails isfinite. The array must hold as many values as number says.
void CheckWeights(const double* weights, int number) {
  if (weights && !std::all_of(weights, weights + number, [](double w) { return w > 0 && std::isfinite(w); }))
    throw VEXError("The weights of a NURBS object must be positive");
}

void CheckPoles(int number, const VEXKnotVector& knots) {
  if (number != knots.GetNumberOfVertices())
    throw VEXError("The control points do not fit the knots");
}

void CheckFinite(std::initializer_list<double> coordinates) {
  if (!std::all_of(coordinates.begin(), coordinates.end(), [](double x) { return std::isfinite(x); }))
    throw VEXError("A control point has a coordinate that is no number");
}

// Kernel arrays are indexed from 1 here, like the knots of VEXKnotVector. The arrays must already
// have the size of the knot vector.
template <class Real, class Integer> void Fill(const VEXKnotVector& from, Real& knots, Integer& multiplicities) {
  for (int i = 1; i <= from.GetNumberOfKnots(); ++i) {
    knots(i) = from.GetKnot(i);
    multiplicities(i) = from.GetKnotMultiplicity(i);
  }
}

/// The object that stands for a kernel object already, or a new one that from now on does.
template <class T, class Make>
VEXVar<T> FindOrMake(VEXGeoFactory* factory, const Standard_Transient* kernel, const VEXSurface* on, Make make) {
  // The surface belongs to the key: one 2D curve used on two surfaces gives two objects. The cast
  // relies on the kernel object having been registered as the same kind T.
  if (VEXGeometry* known = factory->FindByKernel(kernel, on))
    return static_cast<T*>(known);
  const auto made = VEXVar<T>::Take(make());
  // Registering is what makes the next call with this kernel object return the same one.
  factory->Adopt(made, kernel, on);
  return made;
}

} // namespace

gp_Pnt VEXToPole(const VEXMathPoint& point) {
  CheckFinite({point.x, point.y, point.z});
  return VEXToKernel(point);
}

// DownCast yields a null handle if the kernel object is of another type, as for a curve in the
// parameters of a surface, which holds a Geom2d_Curve.
Handle(Geom_Curve) VEXKernelCurve(const VEXCurve* curve) {
  return Handle(Geom_Curve)::DownCast(Handle(Standard_Transient)(Evaluated(curve)->GetKernel().Get()));
}

Handle(Geom2d_Curve) VEXKernelCurve2d(const VEXCurve* curve) {
  return Handle(Geom2d_Curve)::DownCast(Handle(Standard_Transient)(Evaluated(curve)->GetKernel().Get()));
}

Handle(Geom_Surface) VEXKernelSurface(const VEXSurface* surface) {
  return Handle(Geom_Surface)::DownCast(Handle(Standard_Transient)(surface->GetKernel().Get()));
}

// Spans the greatest limits of the curve rather than its present ones.
Handle(Adaptor3d_Curve) VEXAdaptor(const VEXCurve* curve) {
  VEXCrvLimits whole;
  Evaluated(curve)->GetMaxLimits(whole);
  return VEXAdaptor(curve, whole);
}

Handle(Adaptor3d_Curve) VEXAdaptor(const VEXCurve* curve, const VEXCrvLimits& limits) {
  double low, high;
  limits.GetExtremities(low, high);
  // Adaptors need rising limits, so a reversed range is turned round and its direction is lost.
  if (low > high)
    std::swap(low, high);
  const VEXCurve* evaluated = Evaluated(curve);
  // This test has to come first, because a curve on a surface has no 3D kernel curve. It is
  // evaluated through its 2D curve and the surface, within the present limits of that surface.
  if (const auto* on = dynamic_cast<const VEXPCurve*>(evaluated))
    return new Adaptor3d_CurveOnSurface(new Geom2dAdaptor_Curve(VEXRunOn(VEXKernelCurve2d(on), low, high), low, high),
                                        SurfaceAdaptor(on->GetSurface()));
  return new GeomAdaptor_Curve(VEXRunOn(VEXKernelCurve(evaluated), low, high), low, high);
}

Handle(Adaptor3d_Surface) VEXAdaptor(const VEXSurface* surface) { return SurfaceAdaptor(surface); }

// The class follows from the type of the kernel curve, with plain VEXCurve for types without a
// class of their own. A spline goes through VEXOpen only when it is first wrapped, since a known
// one is returned before that.
VEXCurve_var VEXWrap(VEXGeoFactory* factory, const Handle(Geom_Curve) & curve) {
  return FindOrMake<VEXCurve>(factory, curve.get(), nullptr, [&]() -> VEXCurve* {
    const VEXKernelRef kernel(curve.get());
    if (const auto spline = Handle(Geom_BSplineCurve)::DownCast(curve)) {
      VEXOpen(spline);
      return new VEXNurbsCurve(kernel);
    }
    if (curve->IsKind(STANDARD_TYPE(Geom_Line)))
      return new VEXLine(kernel);
    if (curve->IsKind(STANDARD_TYPE(Geom_Circle)))
      return new VEXCircle(kernel);
    return new VEXCurve(kernel);
  });
}

VEXSurface_var VEXWrap(VEXGeoFactory* factory, const Handle(Geom_Surface) & surface) {
  return FindOrMake<VEXSurface>(factory, surface.get(), nullptr, [&]() -> VEXSurface* {
    const VEXKernelRef kernel(surface.get());
    if (const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface)) {
      VEXOpen(spline);
      return new VEXNurbsSurface(kernel);
    }
    if (surface->IsKind(STANDARD_TYPE(Geom_Plane)))
      return new VEXPlane(kernel);
    // Here the basis is tested, not the surface itself as for a plane, so a revolution is also
    // recognised where VEXBasisOf has to reach through another surface to find it.
    if (VEXBasisOf(surface)->IsKind(STANDARD_TYPE(Geom_SurfaceOfRevolution)))
      return new VEXRevolution(kernel);
    return new VEXSurface(kernel);
  });
}

// The surface is handed to the new object and to the lookup alike, because u and v mean nothing
// without it.
VEXPCurve_var VEXWrap(VEXGeoFactory* factory, const Handle(Geom2d_Curve) & curve, VEXSurface* surface) {
  return FindOrMake<VEXPCurve>(factory, curve.get(), surface, [&]() -> VEXPCurve* {
    const VEXKernelRef kernel(curve.get());
    if (const auto spline = Handle(Geom2d_BSplineCurve)::DownCast(curve)) {
      VEXOpen(spline);
      return new VEXPNurbs(kernel, surface);
    }
    if (curve->IsKind(STANDARD_TYPE(Geom2d_Line)))
      return new VEXPLine(kernel, surface);
    if (curve->IsKind(STANDARD_TYPE(Geom2d_Circle)))
      return new VEXPCircle(kernel, surface);
    return new VEXPCurve(kernel, surface);
  });
}

VEXKnotVector VEXKnotsOf(int degree, const TColStd_Array1OfReal& knots, const TColStd_Array1OfInteger& multiplicities) {
  return {degree, std::vector<double>(knots.begin(), knots.end()),
          std::vector<int>(multiplicities.begin(), multiplicities.end())};
}

Handle(Geom_BSplineCurve)
    VEXMakeKernelNurbs(const VEXKnotVector& from, const std::vector<VEXMathPoint>& points, const double* given) {
  const int n = static_cast<int>(points.size());
  // A spline that is not periodic has as many poles as the sum of its multiplicities less degree
  // less 1. Degree 3 with multiplicities 4, 1, 4 needs 9 - 3 - 1 = 5.
  CheckPoles(n, from);
  CheckWeights(given, n);
  TColgp_Array1OfPnt poles(1, n);
  TColStd_Array1OfReal knots(1, from.GetNumberOfKnots()), weights(1, n);
  TColStd_Array1OfInteger multiplicities(1, from.GetNumberOfKnots());
  Fill(from, knots, multiplicities);
  for (int i = 1; i <= n; ++i) {
    poles(i) = VEXToPole(points[static_cast<std::size_t>(i - 1)]);
    weights(i) = given ? given[i - 1] : 1;
  }
  return VEXGuard([&] {
    // The constructor without weights is chosen if none were given; the ones filled in above are
    // then unused.
    return given ? new Geom_BSplineCurve(poles, weights, knots, multiplicities, from.GetDegree())
                 : new Geom_BSplineCurve(poles, knots, multiplicities, from.GetDegree());
  });
}

// No count comes with the arrays: uv must hold two numbers for each vertex of the knot vector, and
// given, unless null, one.
Handle(Geom2d_BSplineCurve) VEXMakeKernelNurbs2d(const VEXKnotVector& from, const double* uv, const double* given) {
  const int n = from.GetNumberOfVertices();
  CheckWeights(given, n);
  TColgp_Array1OfPnt2d poles(1, n);
  TColStd_Array1OfReal knots(1, from.GetNumberOfKnots()), weights(1, n);
  TColStd_Array1OfInteger multiplicities(1, from.GetNumberOfKnots());
  Fill(from, knots, multiplicities);
  for (int i = 1; i <= n; ++i) {
    // Pole 3 reads uv[4] and uv[5].
    CheckFinite({uv[2 * i - 2], uv[2 * i - 1]});
    poles(i) = gp_Pnt2d(uv[2 * i - 2], uv[2 * i - 1]);
    weights(i) = given ? given[i - 1] : 1;
  }
  return VEXGuard([&] {
    return given ? new Geom2d_BSplineCurve(poles, weights, knots, multiplicities, from.GetDegree())
                 : new Geom2d_BSplineCurve(poles, knots, multiplicities, from.GetDegree());
  });
}

Handle(Geom_BSplineSurface) VEXMakeKernelNurbs(const VEXKnotVector& u, const VEXKnotVector& v,
                                               const VEXMathGridOfPoints& points, const double* given) {
  const int nu = points.GetNbRows(), nv = points.GetNbColumns();
  CheckPoles(nu, u);
  CheckPoles(nv, v);
  CheckWeights(given, nu * nv);
  TColgp_Array2OfPnt poles(1, nu, 1, nv);
  TColStd_Array2OfReal weights(1, nu, 1, nv);
  TColStd_Array1OfReal uKnots(1, u.GetNumberOfKnots()), vKnots(1, v.GetNumberOfKnots());
  TColStd_Array1OfInteger uTimes(1, u.GetNumberOfKnots()), vTimes(1, v.GetNumberOfKnots());
  Fill(u, uKnots, uTimes);
  Fill(v, vKnots, vTimes);
  for (int i = 1; i <= nu; ++i)
    for (int j = 1; j <= nv; ++j) {
      // Rows of the grid run along u and columns along v; the grid counts from 0, the kernel from
      // 1.
      poles(i, j) = VEXToPole(points(i - 1, j - 1));
      // In the flat list of weights u runs fastest. With nu = 4, the weight for i = 2, j = 3 is
      // given[2 * 4 + 1] = given[9].
      weights(i, j) = given ? given[(j - 1) * nu + i - 1] : 1;
    }
  return VEXGuard([&] {
    return given ? new Geom_BSplineSurface(poles, weights, uKnots, vKnots, uTimes, vTimes, u.GetDegree(), v.GetDegree())
                 : new Geom_BSplineSurface(poles, uKnots, vKnots, uTimes, vTimes, u.GetDegree(), v.GetDegree());
  });
}
