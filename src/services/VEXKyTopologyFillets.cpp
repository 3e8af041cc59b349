/*
 * Locates the ends of a modified curve or edge on a reference curve, and picks out the ribbon
 * faces of an approximated fillet. For the limits, both ends are projected onto the reference; if
 * that is closed, the pair is then shifted to span the part beside the modified curve. For the
 * ribbon, the faces recorded under the fillet are filtered by their parents and by the support
 * faces, and the remaining faces feed the counts of faces, orders, arcs and domains.
 */
#include <cmath>
#include <functional>
#include <memory>

#include "VEXBRepAccess.h"
#include "VEXBrpNode.h"
#include "VEXDistanceMin.h"
#include "VEXIKyApproximation.h"
#include "VEXIKySoftwareConfigLevel.h"
#include "VEXIKyTopoFillet.h"
#include "VEXIMfBRep.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopoFilletServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

// Limits

namespace {

// Projects a point on a curve by minimum distance, over the whole curve when no limits are given.
// The parameter is assigned after the solver has run, so read it only on success.
HRESULT FindOn(VEXGeoFactory* factory, VEXCurve* curve, const VEXMathPoint& point, const VEXCrvLimits* within,
               VEXCrvParam& param) {
  const VEXKyTopologicalContext context;
  const bool done = VEXXHContext::Run([&] {
    const std::unique_ptr<VEXDistanceMinPtCrv> distance(
        VEXCreateDistanceMin(factory, context.GetSoftwareConfiguration(), VEXWhere(point), curve, 1));
    if (within)
      distance->SetLimits(*within);
    distance->Run();
    param = distance->GetParam();
  });
  return done ? S_OK : E_FAIL;
}

using Way = std::function<VEXMathPoint(double ratio)>;

// The lambda copies the curve's pointer and not the curve, so the curve must outlive the way.
Way WayAlong(const VEXCurve* curve, const VEXCrvParam& from, const VEXCrvParam& to) {
  return [=](double ratio) {
    VEXCrvParam at;
    at.SetParam(ratio, from, to);
    return curve->EvalPoint(at);
  };
}

/// Two places on a closed curve leave open which of its parts lies between them: it is the one beside the way.
void FollowAround(VEXGeoFactory* factory, const Way& way, VEXCurve* ring, const VEXCrvLimits* within,
                  VEXCrvParam& start, VEXCrvParam& end) {
  VEXCrvLimits limits;
  ring->GetLimits(limits);
  if (within)
    limits = *within;
  const double low = limits.GetLow().GetParam(), round = limits.GetHigh().GetParam() - low;
  // Ends further apart than the resolution mean an open curve, where the two projected parameters
  // already settle the part.
  if (ring->EvalPoint(limits.GetLow()).DistanceTo(ring->EvalPoint(limits.GetHigh())) > factory->GetResolution())
    return;
  // Eight samples keep each move on the ring well under half a turn while the way runs beside it,
  // and the unwrapping below depends on that.
  constexpr int steps = 8;
  double at = start.GetParam();
  for (int i = 1; i <= steps; ++i) {
    VEXCrvParam next;
    if (FAILED(FindOn(factory, ring, way(double(i) / steps), within, next)))
      return;
    // Adds the whole turns that bring the new parameter nearest the previous one. With a turn of
    // 10, a step from 9.5 to a projected 0.2 gives 0.2 + 10 * round(0.93) = 10.2, so the count
    // runs on past the closing point.
    at = next.GetParam() + round * std::round((at - next.GetParam()) / round);
  }
  double from = start.GetParam();
  // Moves both values by the same whole turns so that the lower one falls in the first turn. With
  // low 0 and a turn of 10, 1 and -2 become 11 and 8. The 1e-9 keeps a value a hair below low from
  // gaining a full turn.
  const double turns = round * std::floor((std::min(from, at) - low) / round + 1e-9);
  from -= turns, at -= turns;
  if (!ring->IsPeriodic() && std::abs(at - from) > 0.999 * round) { // it ends with its turn: that is all of it
    start = at > from ? limits.GetLow() : limits.GetHigh();
    end = at > from ? limits.GetHigh() : limits.GetLow();
    return;
  }
  // Both parameters are evaluated before either is handed over, so a failure there leaves the
  // projected pair in place.
  VEXXHContext::Run([&] { // not where a part of a curve closes
    const VEXCrvParam first = ring->CreateParam(from), last = ring->CreateParam(at);
    ring->EvalPoint(first);
    ring->EvalPoint(last);
    start = first, end = last;
  });
}

/// The edge that a feature stands for, if it is one alone.
VEXEdge* EdgeOf(const VEXISpecObject_var& feature) {
  VEXListValVEXCell_var cells;
  const VEXIMfBRep_var reference(feature);
  if (reference)
    VEXXHContext::Run([&] { reference->GetCells(VEXISpecObject_var(), cells); });
  return cells.Size() == 1 ? dynamic_cast<VEXEdge*>(static_cast<VEXCell*>(cells[1])) : nullptr;
}

} // namespace

// Projects both ends even if the first fails, and returns the first failure. Start may exceed end,
// as the order follows the curve.
HRESULT ComputeInitialLimits(VEXGeoFactory* factory, VEXCurve* curve, VEXCurve* reference, VEXCrvParam& start,
                             VEXCrvParam& end) {
  if (!factory || !curve || !reference)
    return E_FAIL;
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  const HRESULT atStart = FindOn(factory, reference, curve->EvalPoint(limits.GetLow()), nullptr, start);
  const HRESULT atEnd = FindOn(factory, reference, curve->EvalPoint(limits.GetHigh()), nullptr, end);
  if (SUCCEEDED(atStart) && SUCCEEDED(atEnd))
    FollowAround(factory, WayAlong(curve, limits.GetLow(), limits.GetHigh()), reference, nullptr, start, end);
  return FAILED(atStart) ? atStart : atEnd;
}

// Each feature must stand for a single edge. The face, if given, decides which curve of the
// reference edge is used, and referenceCurve may already be set when E_FAIL is returned.
HRESULT ComputeInitialLimits(VEXGeoFactory* factory, const VEXISpecObject_var& modified,
                             const VEXISpecObject_var& reference, VEXFace* face, VEXCurve*& referenceCurve,
                             VEXCrvParam& start, VEXCrvParam& end) {
  referenceCurve = nullptr;
  if (!factory)
    return E_FAIL;
  VEXEdge* referenceEdge = EdgeOf(reference);
  if (referenceEdge)
    referenceCurve = GetRefCurve(referenceEdge, face ? face->GetSurface() : nullptr);
  const VEXEdge* edge = EdgeOf(modified);
  VEXCrvParam from, to;
  if (!referenceEdge || !referenceCurve || !edge || !GetLimitsOfEdge(referenceEdge, referenceCurve, from, to))
    return E_FAIL;
  // Sorted because from may exceed to; the projections then stay on the reference edge instead of
  // its whole curve.
  const VEXCrvLimits working(std::min(from, to), std::max(from, to));
  const HRESULT atStart = FindOn(factory, referenceCurve, edge->GetStartVertex()->GetMathPoint(), &working, start);
  const HRESULT atEnd = FindOn(factory, referenceCurve, edge->GetEndVertex()->GetMathPoint(), &working, end);
  edge->GetParams(from, to);
  if (SUCCEEDED(atStart) && SUCCEEDED(atEnd))
    FollowAround(factory, WayAlong(edge->GetCurve(), from, to), referenceCurve, &working, start, end);
  return FAILED(atStart) ? atStart : atEnd;
}

// Ribbons

namespace {

/// An approximation on its own names the faces of the ribbon; one of this type leaves that to the fillet.
constexpr int byFillet = 3;

void AppendFaces(const VEXBody* body, VEXListPtrVEXCell& faces) {
  VEXListPtrVEXCell some;
  if (body)
    body->GetAllCells(some, 2);
  faces.Append(some);
}

/// The faces that an edge fillet rounds off, from the edges it was asked for.
VEXListPtrVEXCell SupportsOfEdgeFillet(VEXIKyTopoFillet* fillet, const VEXISpecObject_var& feature, int level) {
  constexpr int edgesList = 7, firstLevel = 6;
  VEXListPtrVEXCell faces;
  const VEXBody* body = FindBodyInSpec(feature);
  VEXGeoFactory* factory = body ? body->GetContainer() : nullptr;
  // An empty list here means that the caller drops no face on account of a support.
  if (level < firstLevel || !factory)
    return faces;
  VEXListValVEXISpecObject_var edges;
  fillet->GetInputList(edgesList, edges);
  const VEXKyTopologicalContext context;
  VEXTopData* data = context;
  VEXListPtrVEXBody side1, side2, bodies;
  VEXKyTopoFilletServices::GetAllListsForEdgeFillet(edges, factory, data, side1, side2, bodies);
  bodies.Append(side1);
  bodies.Append(side2);
  // Faces must be collected before their body is removed, since they are read from it.
  for (VEXBody* one : bodies) {
    AppendFaces(one, faces);
    factory->Remove(one); // the faces are those of the support
  }
  return faces;
}

VEXCell* FaceOf(VEXBrpNode* node) {
  VEXCell* cell = node ? VEXMfGNServices::GetFirstCell(node) : nullptr;
  return dynamic_cast<VEXFace*>(cell);
}

} // namespace

HRESULT GetTopoFilletRibbonFaces(const VEXISpecObject_var& feature, VEXListPtrVEXCell& faces) {
  faces.RemoveAll();
  const VEXIKyApproximation_var approximation(feature);
  if (!approximation || approximation->IsApproximation(VEXISpecObject_var()) != 1)
    return S_OK;
  const VEXIKySoftwareConfigLevel_var configuration(feature);
  const VEXISpecObject_var input = approximation->GetInput();
  const int type = approximation->GetApproximationType();
  // For type 3 the scope of the input fillet is scanned, otherwise that of the approximation
  // itself.
  const VEXISpecObject_var fillet = type == byFillet ? input : feature;

  VEXListPtrVEXCell supports;
  VEXListValVEXISpecObject_var first, second;
  if (const VEXIKyTopoFillet_var operation{input}) {
    if (operation->GetKind() == 1) {
      supports = SupportsOfEdgeFillet(operation, fillet, configuration ? configuration->GetLevel() : 0);
    } else {
      operation->GetInputList(1, first);
      operation->GetInputList(2, second);
      for (const auto* list : {&first, &second})
        for (const VEXISpecObject_var& support : *list)
          AppendFaces(FindBodyInSpec(support), supports);
    }
  }
  const bool betweenLists = first.Size() && second.Size();
  const VEXBrpScope* scope = fillet ? VEXMfGNServices::GetScope(fillet, nullptr, 0) : nullptr;
  for (int i = 1; scope && i <= scope->GetNbNodes(); ++i) {
    VEXBrpNode* node = scope->GetNode(i);
    VEXCell* face = FaceOf(node);
    if (!face)
      continue;
    VEXListPtrVEXBrpNode parents, children;
    VEXMfGNServices::GetParents(node, parents);
    VEXCell* parent = parents.Size() == 1 ? VEXMfGNServices::GetFirstCell(parents[1]) : nullptr;
    // Drops the supports themselves and faces whose single parent is a support, such as what is
    // left of a trimmed one. Between two lists a ribbon face must have two parents or more, so
    // fewer rule it out.
    if ((parents.Size() <= 1 && betweenLists) || supports.Locate(face) || (parent && supports.Locate(parent)))
      continue;
    if (type != byFillet) {
      faces.Append(face);
      continue;
    }
    // The scanned nodes belong to the input fillet here, so the approximated faces are found among
    // their children.
    VEXMfGNServices::GetChildrens(node, children);
    for (VEXBrpNode* child : children)
      if (VEXCell* made = FaceOf(child))
        faces.Append(made);
  }
  return S_OK;
}

// Orders and arcs are only raised, so the caller must give them starting values. numberOfDomains
// is written only when factory, data and feature are all present.
HRESULT ComputeOutputResultParameter(VEXGeoFactory* factory, VEXTopData* data, VEXBody*, int& numberOfFaces,
                                     int& orderU, int& orderV, int& arcsU, int& arcsV, int& numberOfDomains,
                                     const VEXISpecObject_var& feature) {
  VEXListPtrVEXCell faces;
  if (feature)
    GetTopoFilletRibbonFaces(feature, faces);
  numberOfFaces = faces.Size();
  // With one arc the order equals the number of control points, so 6 points give order 6. Order
  // and arcs are maximised separately and may come from different faces.
  const auto grow = [](const VEXKnotVector* knots, int& order, int& arcs) {
    if (!knots)
      return;
    arcs = std::max(arcs, knots->GetNumberOfArcs());
    order = std::max(order, knots->GetNumberOfArcs() == 1 ? knots->GetNumberOfVertices() : knots->GetDegree() + 1);
  };
  for (const VEXCell* face : faces)
    if (const auto* surface = dynamic_cast<VEXSurface*>(face->GetGeometry())) {
      grow(surface->GetKnotVectorU(), orderU, arcsU);
      grow(surface->GetKnotVectorV(), orderV, arcsV);
    }
  if (!factory || !data || !feature)
    return S_OK;
  VEXListPtrVEXBody bodies;
  for (VEXCell* face : faces) {
    VEXBody* body = nullptr;
    if (CreateBodyFromCell(factory, face, 0, body, data))
      bodies.Append(body);
  }
  // Built just to count the domains left once the faces are joined, then removed along with the
  // face bodies.
  VEXBody* assembly = nullptr;
  GetAssembledBody(factory, data, bodies, assembly, 1, 0.001);
  numberOfDomains = assembly ? assembly->GetNumberOfDomains() : 0;
  factory->Remove(assembly, 1);
  for (VEXBody* body : bodies)
    factory->Remove(body, 1);
  return S_OK;
}
