/*
 * Picks the edges whose curves cut a surface, joins them into tangent chains, finds a point of a
 * face beside an edge and measures how far a new edge strays from its chain. Lists count from one,
 * and the curves and cutting edges of the selection stay parallel, so that one place leads to
 * both. Chaining comes after the selection and clears the places that it uses; the deviation is
 * then measured against the edges of a chain.
 */
#include <algorithm>
#include <cmath>
#include <memory>

#include "VEXKyFaceCut.h"
#include "VEXKyMaxDistanceComp.h"
#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

bool RunsAlongBorder(VEXEdge* edge, VEXPCurve* curve) {
  VEXCurve* member = curve;
  VEXCrvParam start, end;
  // The limits may come in falling order on a reversed edge. Where none are found the answer is
  // false, and the curve stays among the cuts.
  return GetLimitsOfEdge(edge, member, start, end) &&
         RunsAlongSurfaceBorder(curve, VEXCrvLimits(std::min(start, end), std::max(start, end)));
}

} // namespace

unsigned char VEXKyBreakServices::IsSurfaceBreakable(VEXGeoFactory*, const VEXListPtrVEXCell& edges,
                                                     VEXListPtrVEXPCurve& curves, VEXRawCollint& places,
                                                     VEXListPtrVEXCell& cuttingEdges, const VEXSurface* surface) {
  // Only this list is emptied. Places and edges are appended to, so they must come in empty for
  // the three to match.
  curves.RemoveAll();
  if (edges.Size() < 4)
    return 1;
  for (int i = 1; i <= edges.Size(); ++i) {
    auto* edge = dynamic_cast<VEXEdge*>(edges[i]);
    int count = 0;
    const std::unique_ptr<VEXCurve*[]> leaves(edge ? GetCurves(edge, count) : nullptr);
    for (int k = 0; k < count; ++k)
      if (auto* curve = dynamic_cast<VEXPCurve*>(leaves[k]); curve && (!surface || curve->GetSurface() == surface)) {
        if (!RunsAlongBorder(edge, curve)) {
          curves.Append(curve);
          places.Append(i);
          cuttingEdges.Append(edge);
        }
        // The first curve that fits decides for the edge, even if it runs along a border, so an
        // edge is listed once at most.
        break;
      }
  }
  return 1;
}

void VEXKyBreakServices::GetConnectedEdges(VEXEdge_var start, const VEXBody* body,
                                           const VEXListPtrVEXCell& cuttingEdges, VEXListPtrVEXPCurve& curves,
                                           VEXListPtrVEXPCurve& chainCurves, VEXListPtrVEXCell*& chainEdges,
                                           int numberOfEdges, unsigned char& hasCorner) {
  constexpr double halfADegree = 0.008726646259971648;
  VEXListPtrVEXCell visited;
  // The first edge isn't looked up, so it must be one of the cutting edges: its place is used as
  // an index below.
  visited.Append(start);
  bool isTangent = true;
  // On a closed chain the walk from the end vertex visits every edge, and the one from the start
  // vertex then finds nothing left.
  for (VEXVertex* end : {start->GetEndVertex(), start->GetStartVertex()}) // the first edge may lie in the middle
    for (VEXEdge *edge = start, *next = nullptr; edge && end; edge = next) {
      VEXListPtrVEXCell users;
      end->GetUsers(body, users);
      const auto found = std::find_if(users.begin(), users.end(), [&](VEXCell* user) {
        return cuttingEdges.Locate(user) && !visited.Locate(user);
      });
      next = found == users.end() ? nullptr : static_cast<VEXEdge*>(*found);
      if (!next)
        break;
      visited.Append(next);
      isTangent &= edge->GetContinuity(next, end, halfADegree) == 2;
      end = next->GetStartVertex() == end ? next->GetEndVertex() : next->GetStartVertex();
    }
  if (!isTangent && numberOfEdges == 4) {
    // The curves stay in their list here, since the caller still needs them to cut out the face.
    hasCorner = 1;
    return;
  }
  for (VEXCell* edge : visited) {
    const int place = cuttingEdges.Locate(edge);
    if (isTangent && curves[place])
      chainCurves.Append(curves[place]);
    // Clearing the place instead of removing it keeps the later curves level with their edges.
    curves[place] = nullptr;
  }
  if (isTangent && chainEdges)
    chainEdges->Append(visited);
}

/// As far from the middle of the edge as the face reaches on straight lines of its parameters.
HRESULT VEXKyBreakServices::GetPointOnFace(VEXGeoFactory*, VEXTopData*, VEXCell* cell, const VEXBody* body,
                                           VEXMathPoint& point) {
  const auto* edge = dynamic_cast<VEXEdge*>(cell);
  VEXListPtrVEXCell faces;
  if (edge && body)
    edge->GetUsers(body, faces);
  auto* face = dynamic_cast<VEXFace*>(faces[1]);
  VEXCrvParam start, end, middle;
  const VEXPCurve* curve = face ? edge->GetPCurve(face, 0, &start, &end) : nullptr;
  if (!curve)
    return E_FAIL;
  middle.SetParam(0.5, start, end);
  bool isFound = false;
  VEXXHContext::Run([&] {
    VEXSurParam place;
    VEXMathVector2D way;
    curve->EvalParam(middle, place, &way);
    VEXSurLimits box;
    face->GetLimits(box);
    double low[2], high[2];
    box.GetExtremities(low[0], low[1], high[0], high[1]);
    const double size[] = {high[0] - low[0], high[1] - low[1]};
    // Divided by the size of the box, both parameters count alike. In a box of 10 by 2 a curve
    // along the first parameter gives the direction (1, 0); turned by a quarter and with step 0.3,
    // it leads 0.6 along the second.
    const double along[] = {way.x / size[0], way.y / size[1]}, length = std::hypot(along[0], along[1]);
    for (const double step : {0.3, 0.1, 0.03, 0.01, 0.003})
      for (const int side : {1, -1}) {
        const VEXSurParam inside = place + VEXMathVector2D(-side * step * along[1] / length * size[0],
                                                           side * step * along[0] / length * size[1]);
        // Larger steps come first, and each is tried on both sides of the edge. The first point
        // accepted stays, because the loops run on without replacing it.
        if (isFound || VEXTopologicalOperator::CalculatePosition(inside, face) != -1)
          continue;
        point = face->GetSurface()->EvalPoint(inside);
        isFound = true;
      }
  });
  return isFound ? S_OK : E_FAIL;
}

HRESULT VEXKyBreakServices::ComputeEdgeDeviation(VEXGeoFactory* factory, const VEXListPtrVEXCell& edges,
                                                 const VEXRawCollint& places, int place,
                                                 const VEXMathPoint& pointOfNewEdge, VEXEdge* newEdge,
                                                 double& deviation, VEXMathPoint& deviationPoint,
                                                 const VEXRawCollPV& chains) {
  if (!factory || !places.Locate(place))
    return E_FAIL;
  VEXListPtrVEXGeometry initial;
  for (const void* held : chains)
    if (const auto* chain = static_cast<const VEXListPtrVEXCell*>(held);
        initial.Size() == 0 && chain->Locate(edges[place]))
      for (const VEXCell* edge : *chain)
        initial.Append(edge->GetGeometry());
  VEXBody* alone = nullptr;
  CreateBodyFromCell(factory, newEdge, 1, alone);
  const VEXTemporary<VEXBody> body(alone, 1);
  if (!body || initial.Size() == 0)
    return E_FAIL;
  VEXKyMaxDistanceComp distance(nullptr, body);
  distance.SetInitialSurface(initial);
  distance.Run(VEXKyFinestQuality);
  if (!distance.HasMeasured())
    return E_FAIL;
  const double least = factory->GetToleranceObject().GetLengthTolerance();
  if (distance.GetMaxDistance() > deviation || least > deviation) {
    // This goes before the choice of the point, which therefore looks at the new deviation: with a
    // tolerance of 0.001 and a distance of 0.0004 the point of the new edge is taken.
    deviation = distance.GetMaxDistance();
    deviationPoint = least > deviation ? pointOfNewEdge : distance.GetMaxDistancePoint();
  }
  return S_OK;
}
