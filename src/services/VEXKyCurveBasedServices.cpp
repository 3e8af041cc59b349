/*
 * Answers geometric questions about features made of points and wires: their geometry and support,
 * distances and intersections, and the way between points, lengths, ratios and curve parameters. A
 * global ratio counts along a whole wire; it is first turned into an edge with a local ratio, and
 * that into a parameter on the curve of the edge. Points given by coordinates are made into small
 * bodies so that the topological operators can work with them, and such helper bodies are held as
 * temporaries. Errors raised by the operators come out as result codes or null pointers.
 */
#include "VEXKyCurveBasedServices.h"

#include <memory>

#include "VEXDistanceMin.h"
#include "VEXHybIntersect.h"
#include "VEXIPHKExtractSolide.h"
#include "VEXISpecObject.h"
#include "VEXKyCPServices.h"
#include "VEXKyEdgeLengths.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyTry.h"
#include "VEXTopCreation.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

VEXVertex* FirstVertexOf(const VEXBody* body) {
  VEXListPtrVEXCell vertices;
  if (body)
    body->GetAllCells(vertices, 0);
  return static_cast<VEXVertex*>(vertices[1]);
}

} // namespace

// Features

HRESULT GetGeometryFromSpec(const VEXISpecObject_var& feature, VEXGeometry*& geometry, unsigned char deextrapolate,
                            unsigned char flag) {
  // The pointer has to come in as null, so that geometry the caller already holds is not
  // overwritten.
  if (!feature || geometry)
    return E_INVALIDARG;
  if (deextrapolate) {
    const VEXGeometry* found = nullptr;
    const HRESULT result = VEXKyCPServices::GetDeextrapolatedGeometry(feature, found, flag);
    if (SUCCEEDED(result))
      geometry = const_cast<VEXGeometry*>(found);
    return result;
  }
  VEXBody_var body;
  if (const HRESULT result = GetBodyFromSpec(feature, body); FAILED(result))
    return result;
  VEXListPtrVEXCell cells;
  // Faces are looked for first and edges only if there are none, so a surface is not mistaken for
  // its borders.
  body->GetAllCells(cells, 2);
  if (!cells.Size())
    body->GetAllCells(cells, 1);
  // With several faces or edges no single geometry stands for the feature. This still counts as
  // success, so callers have to test the pointer too.
  if (cells.Size() != 1)
    return S_OK;
  geometry = cells[1]->GetGeometry();
  // An edge curve groups other curves, possibly nested. Scanning the leaves gives the first one
  // that is not itself such a group.
  if (auto* edgeCurve = dynamic_cast<VEXEdgeCurve*>(geometry)) {
    VEXEdgeCurveIterator leaves(edgeCurve);
    leaves.SetLeafScan(1);
    geometry = leaves.Next();
  }
  return S_OK;
}

unsigned char IsLyingOn(const VEXISpecObject_var& feature) {
  VEXBody_var body;
  VEXListPtrVEXCell edges;
  if (SUCCEEDED(GetBodyFromSpec(feature, body)) && body)
    body->GetAllCells(edges, 1);
  // Only the first edge is looked at, and of its edge curve only the first curve. The feature
  // counts as lying on a surface if that is a curve in the parameters of one.
  const auto* edge = edges.Size() ? dynamic_cast<VEXEdge*>(edges[1]) : nullptr;
  const VEXEdgeCurve* curve = edge ? edge->GetCurve() : nullptr;
  return curve && dynamic_cast<VEXPCurve*>(curve->GetNext());
}

HRESULT GetSupport(const VEXISpecObject_var& feature, VEXISpecObject_var& support) {
  // A feature that does not lie on a surface is replaced by a null handle, so it ends in E_FAIL
  // with the support cleared, just like one that is no extract.
  const VEXIPHKExtractSolide_var extract(IsLyingOn(feature) ? feature : VEXISpecObject_var());
  support = extract ? extract->GetInputElement() : VEXISpecObject_var();
  return extract ? S_OK : E_FAIL;
}

// Wires

HRESULT GetBodyFromMathPoint(const VEXMathPoint& point, VEXBody_var& body, const VEXGeoFactory_var& factory) {
  if (!factory)
    return E_FAIL;
  // The body made here is new. The callers in this file wrap it in a temporary of their own
  // context.
  return VEXKyTry([&] {
    const VEXKyTopologicalContext context;
    const std::unique_ptr<VEXTopVertex> vertex(VEXCreateTopVertex(factory, context, factory->CreatePoint(point)));
    vertex->Run();
    body = vertex->GetResult();
    return true;
  });
}

HRESULT GetBodyFromLength(VEXWire* wire, const VEXGeoFactory_var& factory, const VEXVertex_var& start, double length,
                          VEXBody_var& body, VEXTopData* data) {
  if (!wire || !factory || !start)
    return E_FAIL;
  // Stays E_FAIL if the operator ends without a body; if it raises an error, the code of that
  // error is returned instead.
  HRESULT result = E_FAIL;
  VEXXHContext::Run(
      [&] {
        const VEXKyTopologicalContext context(data);
        VEXBodyFromLengthOnWire point(factory, context, wire, start, length, 1, 0);
        if (VEXBody* made = point.GetResult()) {
          body = made;
          result = S_OK;
        }
      },
      [&](const VEXError& error) { result = error.GetReturn(); });
  return result;
}

VEXCurve* GetCurveFromBody(const VEXBody* body, double ratio, VEXCrvParam& param) {
  VEXEdge* edge = nullptr;
  double local = 0;
  // Only the first domain is tested for being a wire. The ratio is then turned into an edge and
  // the ratio on that edge.
  if (!body || !dynamic_cast<VEXWire*>(body->GetDomain(1)) ||
      !VEXPGMStaticGlobalRatio::VEXLocaleFromGR(body, ratio, edge, local))
    return nullptr;
  VEXEdgeCurveIterator leaves(edge->GetCurve());
  leaves.SetLeafScan(1);
  VEXCurve* curve = leaves.Next();
  if (!curve || !VEXXHContext::Run([&] { param = VEXKyGetParamAtRatio(edge, local); }))
    return nullptr;
  // The caller receives a reference of its own and has to release it.
  curve->AddRef();
  return curve;
}

HRESULT GetParamFromWire(const VEXBody_var& body, double ratio, VEXCrvParam& param) {
  VEXEdge* edge = nullptr;
  double local = 0;
  // Unlike GetCurveFromBody this does not ask for a wire and gives no curve, so there is nothing
  // to release.
  if (!body || !VEXPGMStaticGlobalRatio::VEXLocaleFromGR(body, ratio, edge, local))
    return E_FAIL;
  return VEXXHContext::Run([&] { param = VEXKyGetParamAtRatio(edge, local); }) ? S_OK : E_FAIL;
}

HRESULT GetRatioFromMathPoint(const VEXMathPoint& point, VEXWire* wire, VEXVertex* start, VEXGeoFactory* factory,
                              double& ratio, VEXSoftwareConfiguration* configuration) {
  ratio = 0;
  VEXBody_var body;
  if (!wire || FAILED(GetBodyFromMathPoint(point, body, factory)))
    return E_FAIL;
  VEXTopData data(configuration);
  const VEXKyTopologicalContext context(configuration ? &data : nullptr);
  const VEXTemporary<VEXBody> temporary = context.Temporary(body);
  VEXVertex *first = nullptr, *last = nullptr;
  wire->GetExtremities(first, last);
  // A closed wire has no end vertices, and its ratios then count from its first vertex unless the
  // caller names another start.
  const bool isClosed = !first;
  if (!start)
    start = isClosed ? wire->GetVertex(1) : first;
  return VEXKyTry([&] {
    double total = 0;
    for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
      total += static_cast<VEXEdge*>(wire->GetCell(i))->GetLength();
    // The total length is divided by below, so a wire without length fails here.
    if (!start || total <= 0)
      return false;
    VEXLengthFromBodyOnWire length(factory, context, start, FirstVertexOf(body), wire, 1);
    length.Run();
    ratio = length.GetDistance() / total;
    // The distance is signed. On a closed wire of length 100, -30 gives -0.3 and so 0.7. On an
    // open wire the sign only tells the direction, and the ratio is 0.3. A negative distance
    // within the resolution is noise at the start and must not turn into nearly 1.
    if (isClosed && ratio < 0 && -ratio * total > factory->GetResolution())
      ratio += 1; // on from the start, over the first vertex
    ratio = std::abs(ratio);
    return true;
  });
}

namespace {

/// The domain of a body that comes nearest to a point, when that is near enough, and its cell there.
HRESULT FindNearestDomain(VEXBody* body, const VEXMathPoint& point, double farthest, VEXDomain*& domain,
                          VEXCell** cell) {
  domain = nullptr;
  VEXGeoFactory* factory = body ? body->GetContainer() : nullptr;
  VEXBody_var there;
  if (!factory || FAILED(GetBodyFromMathPoint(point, there, factory)))
    return E_FAIL;
  const VEXKyTopologicalContext context;
  const VEXTemporary<VEXBody> temporary = context.Temporary(there);
  return VEXKyTry([&] {
    const std::unique_ptr<VEXDistanceMinBodyBody> distance(VEXCreateDistanceMinTopo(factory, context, body, there, 1));
    distance->Run();
    VEXCell *carrier = nullptr, *vertex = nullptr;
    // Beyond the allowed distance no cell is asked for, and the null carrier makes the search
    // fail.
    if (distance->GetDistance() <= farthest)
      distance->GetSupportCells(carrier, vertex);
    if (!carrier)
      return false;
    if (cell)
      *cell = carrier;
    // The distance gives only a cell, so the domain is found by asking which one contains it; the
    // first that does ends the loop.
    for (int i = 1; i <= body->GetNumberOfDomains() && !domain; ++i)
      if (carrier->BelongsTo(body->GetDomain(i)))
        domain = body->GetDomain(i);
    return domain != nullptr;
  });
}

/// Of several wires the one nearest to a point, in a body of its own, since ratios count along one wire; else null.
VEXBody* IsolateWireAt(VEXBody* body, const VEXMathPoint& point) {
  VEXDomain* domain = nullptr;
  // Null also means that there was nothing to separate, and the caller then goes on with the body
  // it has. The infinite distance lets the nearest wire count however far away it is.
  if (!body || body->GetNumberOfDomains() < 2 ||
      FAILED(FindNearestDomain(body, point, VEXMathInfinite, domain, nullptr)))
    return nullptr;
  VEXBody* alone = body->GetContainer()->CreateBody();
  alone->AddDomain(domain);
  return alone;
}

} // namespace

HRESULT GetDomainOnWireFromMathPoint(VEXBody* body, const VEXMathPoint& point, VEXDomain*& domain, VEXCell** cell) {
  // With the resolution as the limit, only a point that lies on the body is accepted. The 0 for a
  // missing body or container is not used, as the search fails before it.
  return FindNearestDomain(body, point, body && body->GetContainer() ? body->GetContainer()->GetResolution() : 0,
                           domain, cell);
}

void GetAllExtremities(const VEXBody_var& body, VEXListValVEXMathPoint& points) {
  for (int i = 1; body && i <= body->GetNumberOfDomains(); ++i)
    if (const auto* wire = dynamic_cast<VEXWire*>(body->GetDomain(i))) {
      VEXVertex *start = nullptr, *end = nullptr;
      wire->GetExtremities(start, end);
      // Closed wires add nothing. The others add two points, start before end, so the list can be
      // read in pairs.
      if (start && end) {
        points.Append(start->GetMathPoint());
        points.Append(end->GetMathPoint());
      }
    }
}

void GetAllMiddlePoints(const VEXBody_var& body, VEXListValVEXMathPoint& points) {
  VEXListPtrVEXCell edges;
  if (body)
    body->GetAllCells(edges, 1);
  for (VEXCell* cell : edges) {
    const auto* edge = static_cast<VEXEdge*>(cell);
    if (!edge->GetCurve())
      continue;
    VEXCrvParam start, end, middle;
    edge->GetParams(start, end);
    // Halfway in the parameter, which is not halfway in length on a curve with uneven speed.
    middle.SetParam(0.5, start, end);
    points.Append(edge->GetCurve()->EvalPoint(middle));
  }
}

HRESULT GetMinDistBodyBody(const VEXBody_var& first, const VEXBody_var& second, const VEXGeoFactory_var& factory,
                           double& distance, VEXMathPoint& onFirst, VEXMathPoint& onSecond) {
  if (!first || !second || !factory)
    return E_FAIL;
  return VEXKyTry([&] {
    const std::unique_ptr<VEXDistanceMinBodyBody> between(CreateDistanceMinTopo(factory, first, second, 1));
    // Points are computed only on request, so the mode is set before the run.
    between->SetPointComputationMode(1);
    between->Run();
    distance = between->GetDistance();
    VEXPoint *a = nullptr, *b = nullptr;
    between->GetPoints(a, b);
    // The points are geometry made for this answer and go away with the temporaries, so their
    // coordinates are copied out first.
    const VEXTemporary<VEXPoint> pointA(a), pointB(b);
    if (a && b) {
      onFirst = a->GetMathPoint();
      onSecond = b->GetMathPoint();
    }
    return true;
  });
}

// Curve features

VEXCurve* GetParamFromPt(const VEXISpecObject_var& feature, const VEXMathPoint& point, VEXCrvParam& param,
                         VEXBody*& body, double& ratio, unsigned char forceGlobal) {
  VEXBody* wire = FindBodyInSpec(feature);
  VEXListPtrVEXCell edges;
  if (wire)
    wire->GetAllCells(edges, 1);
  VEXCurve* curve = nullptr;
  // With a single edge the nearest point on its curve is enough. This way leaves the body and the
  // ratio untouched, so a caller who needs them has to force the global one.
  if (edges.Size() == 1 && !forceGlobal) {
    curve = static_cast<VEXEdge*>(edges[1])->GetCurve();
    const bool found = curve && VEXXHContext::Run([&] {
                         const std::unique_ptr<VEXDistanceMinPtCrv> distance(
                             CreateDistanceMin(curve->GetContainer(), point, curve, 0));
                         param = distance->GetParam();
                       });
    return found ? curve : nullptr;
  }
  VEXXHContext::Run([&] {
    const VEXKyTopologicalContext context;
    // Where there are several wires, the ratio found below counts along the isolated one, while
    // the body handed out is the whole one.
    const VEXTemporary<VEXBody> alone = context.Temporary(IsolateWireAt(wire, point));
    const VEXBody* on = alone ? static_cast<VEXBody*>(alone) : wire;
    VEXEdge* edge = nullptr;
    double global = 0, local = 0;
    if (!VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(on, context, point, global) ||
        !VEXPGMStaticGlobalRatio::VEXLocaleFromGR(on, global, edge, local))
      return;
    param = VEXKyGetParamAtRatio(edge, local);
    // Set only after the parameter has been computed, so an error on the way there still gives a
    // null answer.
    curve = edge->GetCurve();
    body = wire;
    ratio = global;
  });
  return curve;
}

namespace {

/// Where two bodies have a single point in common.
bool FindCommonPoint(VEXGeoFactory* factory, VEXBody* first, VEXBody* second, VEXMathPoint& point) {
  return SUCCEEDED(VEXKyTry([&] {
    const VEXKyTopologicalContext context;
    const std::unique_ptr<VEXHybIntersect> intersect(VEXCreateTopIntersect(factory, context, first, second));
    intersect->Run();
    const VEXTemporary<VEXBody> common = context.Temporary(intersect->GetResult());
    // Takes the first domain of the intersection that starts with a vertex. Stretches where the
    // bodies overlap are passed over, and of several common points only the first counts.
    for (int i = 1; common && i <= common->GetNumberOfDomains(); ++i)
      if (const auto* vertex = dynamic_cast<VEXVertex*>(common->GetDomain(i)->GetCell(1))) {
        point = vertex->GetMathPoint();
        return true;
      }
    return false;
  }));
}

} // namespace

HRESULT FindIntersection(VEXGeoFactory* factory, const VEXISpecObject_var& first, const VEXISpecObject_var& second,
                         double& firstRatio, double& secondRatio) {
  firstRatio = secondRatio = 0;
  VEXBody_var a, b;
  VEXMathPoint point;
  if (!factory || FAILED(GetBodyFromSpec(first, a)) || FAILED(GetBodyFromSpec(second, b)) ||
      !FindCommonPoint(factory, a, b, point))
    return E_FAIL;
  const VEXKyTopologicalContext context;
  // S_OK says that a common point was found. The ratios are worked out afterwards, and an error in
  // that does not change the answer.
  VEXXHContext::Run([&] {
    VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(a, context, point, firstRatio);
    VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(b, context, point, secondRatio);
  });
  return S_OK;
}

HRESULT FindIntersection(VEXGeoFactory* factory, const VEXISpecObject_var& first, const VEXISpecObject_var& second,
                         VEXMathPoint& point) {
  VEXBody_var a, b;
  // The conditions run from left to right, so the bodies are there before they are intersected,
  // and the point is written only if there is one.
  return factory && SUCCEEDED(GetBodyFromSpec(first, a)) && SUCCEEDED(GetBodyFromSpec(second, b)) &&
                 FindCommonPoint(factory, a, b, point)
             ? S_OK
             : E_FAIL;
}
