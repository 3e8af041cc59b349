/*
 * Converts surfaces and edge curves to NURBS form, and reads control points, orders, arcs and
 * curvature from geometry. Conversions run a fitting operator, take its result and remove the
 * operator through a scope guard on every way out. Control points are copied into newly allocated
 * grids that the caller receives as plain pointers. Curves that live in the parameters of a
 * surface are treated apart from curves in space throughout, because their control points are
 * pairs of parameters.
 */
#include <memory>

#include "VEXCrvFittingToNupbsArc.h"
#include "VEXCrvFittingToNurbsCrv.h"
#include "VEXKyCurvatureFunctional.h"
#include "VEXKyTopologyServices.h"
#include "VEXMathGridOfPoints.h"
#include "VEXScopeExit.h"
#include "VEXSurFittingToNurbsSur.h"
#include "VEXXHContext.h"

// Conversion

int CastSurfIntoNurbsSurf(VEXSurface& surface, VEXGeoFactory* factory, double tolerance, VEXSurface** result) {
  // A tolerance finer than the factory's resolution is raised to it.
  if (factory)
    tolerance = std::max(tolerance, factory->GetResolution());
  VEXSurFittingToNurbsSur* fitting = CreateSurFittingToNurbsSur(factory, &surface, tolerance, 0, 0);
  const VEXScopeExit done([&] { Remove(fitting); });
  *result = fitting ? fitting->GetSurface() : nullptr;
  // The status is 1 only for a NURBS surface, so result may hold another kind of surface while 0
  // is returned.
  return dynamic_cast<VEXNurbsSurface*>(*result) != nullptr;
}

int CastSurfIntoNurbsSurf(VEXSurface& surface, VEXGeoFactory* factory, VEXSurface** result) {
  *result = nullptr;
  return factory ? CastSurfIntoNurbsSurf(surface, factory, factory->GetResolution(), result) : 0;
}

namespace {

VEXCurve* FitOneArc(VEXGeoFactory* factory, VEXCurve* curve, const VEXCrvLimits& limits, double tolerance, bool inSpace,
                    int maxDegree) {
  // The fit has three dimensions in space and two in the parameters of a surface.
  VEXCrvFittingToNupbsArc* fitting =
      VEXPGMCreateCrvFittingToNupbsArc(factory, curve, limits, inSpace ? 3 : 2, tolerance, maxDegree, 1);
  const VEXScopeExit done([&] { Remove(fitting); });
  fitting->Run();
  return fitting->GetDeviation() <= tolerance ? fitting->GetCurve() : nullptr; // the best one may not be good enough
}

/// The surface that an edge lies on when its curve is nothing but one curve there.
VEXSurface* OnlySurfaceUnder(const VEXEdgeCurve* curve) {
  // GetNext without an argument gives the first curve; a second one after it, or a first one that
  // is not on a surface, gives null.
  const auto* only = dynamic_cast<const VEXPCurve*>(curve->GetNext());
  return only && !curve->GetNext(only) ? only->GetSurface() : nullptr;
}

} // namespace

// Null means that the cell is not a bounded edge, that the fit failed or missed the tolerance in
// one arc, or that no single surface was there to carry a curve in parameters.
VEXCurve* ConvertCurveIntoNurbsCurve(VEXCell_var cell, VEXGeoFactory* factory, double tolerance, unsigned char inSpace,
                                     unsigned char oneArc, int maxDegree) {
  auto* edge = dynamic_cast<VEXEdge*>(static_cast<VEXCell*>(cell));
  VEXEdgeCurve* curve = edge ? edge->GetCurve() : nullptr;
  if (!factory || !curve || !edge->GetStartVertex() || !edge->GetEndVertex())
    return nullptr;
  tolerance = std::max(tolerance, factory->GetResolution());
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  VEXCurve* result = nullptr;
  VEXXHContext::Run([&] {
    if (oneArc) {
      result = FitOneArc(factory, curve, VEXCrvLimits(start, end, 1), tolerance, inSpace,
                         std::min(maxDegree, VEXKyHighestDegree));
      return;
    }
    // The whole curve is fitted here and cut to the edge afterwards, whereas the one-arc fit takes
    // the limits from the outset.
    VEXCrvFittingToNurbsCrv* fitting = CreateCrvFittingToNurbsCrv(factory, curve, tolerance, 0, 1);
    const VEXScopeExit done([&] { Remove(fitting); });
    if (inSpace)
      fitting->Set3DMode();
    fitting->SetOption(0);
    fitting->Run();
    const std::unique_ptr<VEXMathNurbsMultiForm> form(fitting->GetNurbs());
    if (!form)
      return;
    // The fitted curve has its own parameters, which may run the other way, so the edge's ends are
    // translated and sorted before the cut. The braces matter: this form of std::minmax returns
    // values, while the two-argument form returns references that could outlive temporaries.
    const auto [low, high] = std::minmax({fitting->GetCorrespondingParam(start), fitting->GetCorrespondingParam(end)});
    form->Restrict(low, high);
    if (inSpace)
      result = factory->CreateNurbsCurve(form.get());
    else if (VEXSurface* under = OnlySurfaceUnder(curve))
      result = factory->CreatePNurbs(form.get(), under);
  });
  return result;
}

// Control points

namespace {

// The surface counts control points from 1 and the grid from 0, so in a 4 by 3 net the last point
// (4, 3) goes to (3, 2).
VEXMathGridOfPoints* GridOf(const VEXNurbsSurface* surface) {
  const int nbU = surface->GetKnotVectorU()->GetNumberOfVertices();
  const int nbV = surface->GetKnotVectorV()->GetNumberOfVertices();
  auto* grid = new VEXMathGridOfPoints(nbU, nbV);
  for (int i = 1; i <= nbU; ++i)
    for (int j = 1; j <= nbV; ++j)
      surface->GetOneControlPoint(i, j, (*grid)(i - 1, j - 1));
  return grid;
}

VEXMathGridOfPoints* GridOf(const VEXNurbsCurve* curve) {
  const int number = curve->GetKnotVector()->GetNumberOfVertices();
  auto* grid = new VEXMathGridOfPoints(number, 1);
  for (int i = 1; i <= number; ++i)
    curve->GetOneControlPoint(i, (*grid)(i - 1, 0));
  return grid;
}

// Fills two arrays in step: params gets the control points as surface parameters, and the grid
// gets their images on the surface. Those images are not the control points of a curve in space.
// Both allocations pass to the caller.
VEXMathGridOfPoints* GridOf(const VEXPNurbs* curve, VEXSurParam*& params) {
  const int number = curve->GetKnotVector()->GetNumberOfVertices();
  auto* grid = new VEXMathGridOfPoints(number, 1);
  params = new VEXSurParam[static_cast<std::size_t>(number)];
  for (int i = 0; i < number; ++i) {
    curve->GetOneControlPoint(i + 1, params[i]);
    if (curve->GetSurface())
      (*grid)(i, 0) = curve->GetSurface()->EvalPoint(params[i]);
  }
  return grid;
}

// A single arc has as many control points as its order; otherwise the order is the degree plus
// one.
int OrderOf(const VEXKnotVector* knots) {
  return knots->GetNumberOfArcs() == 1 ? knots->GetNumberOfVertices() : knots->GetDegree() + 1;
}

} // namespace

// Params is set only for a curve on a surface and is null in the other cases.
VEXMathGridOfPoints* GetControlPoints(VEXGeometry* geometry, VEXSurParam*& params) {
  params = nullptr;
  if (const auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry))
    return GridOf(surface);
  if (const auto* curve = dynamic_cast<VEXNurbsCurve*>(geometry))
    return GridOf(curve);
  const auto* onSurface = dynamic_cast<VEXPNurbs*>(geometry);
  return onSurface ? GridOf(onSurface, params) : nullptr;
}

// A curve gives one column, so nbV is 1. Curves on a surface are not read here: they return null
// with isSurface 0 and the counts untouched.
VEXMathGridOfPoints* ReadControlPoints(VEXGeometry* geometry, int& nbU, int& nbV, unsigned char& isSurface) {
  if (!geometry)
    return nullptr;
  const auto* surface = dynamic_cast<VEXNurbsSurface*>(geometry);
  const auto* curve = dynamic_cast<VEXNurbsCurve*>(geometry);
  isSurface = surface != nullptr;
  VEXMathGridOfPoints* grid = surface ? GridOf(surface) : curve ? GridOf(curve) : nullptr;
  if (grid) {
    nbU = grid->GetNbRows();
    nbV = grid->GetNbColumns();
  }
  return grid;
}

// Returns 1 for any geometry, even when all the values stay 0. Orders are filled in for NURBS
// forms only, and a curve leaves the V values at 0.
unsigned char GetGeomParameters(VEXGeometry* geometry, int, int& arcsU, int& arcsV, int& orderU, int& orderV,
                                unsigned char& rational) {
  arcsU = arcsV = orderU = orderV = 0;
  rational = 0;
  if (!geometry)
    return 0;
  if (const auto* surface = dynamic_cast<VEXSurface*>(geometry); surface && surface->GetKnotVectorU()) {
    arcsU = surface->GetKnotVectorU()->GetNumberOfArcs();
    arcsV = surface->GetKnotVectorV()->GetNumberOfArcs();
    if (const auto* nurbs = dynamic_cast<const VEXNurbsSurface*>(surface)) {
      orderU = OrderOf(nurbs->GetKnotVectorU());
      orderV = OrderOf(nurbs->GetKnotVectorV());
      rational = nurbs->IsRational() != 0;
    }
  } else if (const auto* curve = dynamic_cast<VEXCurve*>(geometry); curve && curve->GetKnotVector()) {
    arcsU = curve->GetKnotVector()->GetNumberOfArcs();
    const auto* inSpace = dynamic_cast<const VEXNurbsCurve*>(curve);
    const auto* onSurface = dynamic_cast<const VEXPNurbs*>(curve);
    if (inSpace || onSurface) {
      orderU = curve->GetKnotVector()->GetDegree() + 1;
      rational = (inSpace ? inSpace->IsRational() : onSurface->IsRational()) != 0;
    }
  }
  return 1;
}

// The index counts from 1 and is -1 when there is no match. The edge must use the vertex in this
// body and have a NURBS curve on a surface as its first curve.
void GetCorrespondingControlPoint(VEXVertex* vertex, VEXEdge* edge, VEXBody* body, double tolerance, int& index) {
  index = -1;
  if (!vertex || !edge || !body)
    return;
  VEXListPtrVEXEdge edges;
  GetEdges(vertex, body, edges);
  auto* curve = edges.Locate(edge) ? dynamic_cast<VEXPNurbs*>(GetFirstCurve(edge)) : nullptr;
  if (!curve)
    return;
  VEXCurve* measured = curve;
  VEXCrvParam start, end;
  if (!GetLimitsOfEdge(edge, measured, start, end))
    return;
  VEXSurParam here, first, last;
  curve->EvalParam(vertex == edge->GetStartVertex() ? start : end, here);
  const int number = curve->GetKnotVector()->GetNumberOfVertices();
  curve->GetOneControlPoint(1, first);
  curve->GetOneControlPoint(number, last);
  const auto isHere = [&](const VEXSurParam& point) {
    return std::hypot(here.GetU() - point.GetU(), here.GetV() - point.GetV()) <= tolerance;
  };
  // Only the two end points are compared, and the tolerance applies to surface parameters, not to
  // lengths. With an offset of (0.003, 0.004) the distance is 0.005, so a tolerance of 0.01
  // accepts it. If both ends match, 1 wins.
  index = isHere(first) ? 1 : isHere(last) ? number : -1;
}

// Accepts a body made of one domain with one edge and nothing else; otherwise it returns 0 with
// both extremes at 0.
int GetCurvatures(VEXBody* body, double& minimum, double& maximum) {
  minimum = maximum = 0;
  const VEXDomain* domain = body && body->GetNumberOfDomains() == 1 ? body->GetDomain(1) : nullptr;
  auto* edge = domain && domain->GetNumberOfCells() == 1 ? dynamic_cast<VEXEdge*>(domain->GetCell(1)) : nullptr;
  VEXCurve* curve = GetFirstCurve(edge);
  VEXCrvParam start, end;
  if (!curve || !GetLimitsOfEdge(edge, curve, start, end))
    return 0;
  const VEXCrvLimits limits(std::min(start, end), std::max(start, end));
  const VEXKyCurvatureParameters parameters(130, 1000, 10.0, VEXMathPlane());
  VEXKyCurvatureFunctional curvature(curve, limits, parameters);
  VEXMathSetOfPointsND base(3, 20), ends(3, 20);
  VEXMathSetOfLongs signs(20);
  // Must come before the extremes are asked for; the three sets are filled as a by-product and not
  // used further.
  curvature.ComputeAnalysis(base, ends, signs);
  curvature.GetMinMaxExtremums(minimum, maximum);
  return 1;
}
