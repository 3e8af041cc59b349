/*
 * Answers questions about how faces, edges, vertices, curves and surfaces of a body are connected.
 * Results are gathered in small local containers and handed out as arrays with a count, or as a
 * single pointer that is null when nothing fits. The fixed limits cut long answers short without
 * reporting it. FacesAt is the shared step for finding the faces round an edge, both for direct
 * queries and for telling internal edges from borders.
 */
#include <array>
#include <memory>
#include <vector>

#include "VEXISpecObject.h"
#include "VEXKyArray.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

// Callers keep room for as many answers as these.
constexpr std::size_t mostBoundaries = 30, mostFaces = 2, mostInternalEdges = 10;

namespace {

template <class Cell> std::vector<Cell*> OnlyOf(const VEXListPtrVEXCell& cells) {
  std::vector<Cell*> some;
  for (VEXCell* cell : cells)
    if (auto* wanted = dynamic_cast<Cell*>(cell))
      some.push_back(wanted);
  return some;
}

std::vector<VEXEdge*> BoundariesOf(const VEXFace* face) {
  std::vector<VEXEdge*> edges;
  for (const VEXCellIterator::Entry& border : face->GetBorders())
    if (auto* edge = dynamic_cast<VEXEdge*>(border.cell); edge && edges.size() < mostBoundaries)
      edges.push_back(edge);
  return edges;
}

/// The faces of a body round an edge, or the first of them. Asked for each edge while the hand moves.
template <std::size_t most> struct FacesAt {
  // Entries from number onwards are not initialised, so read the array through begin and end.
  std::array<VEXFace*, most> faces;
  std::size_t number = 0;

  FacesAt(const VEXEdge* edge, const VEXBody* body) {
    for (const VEXDomain* loop : edge->GetDomains()) {
      VEXCell* owner = loop->GetOwner();
      // A face that meets the edge twice, as along a seam, is counted once. The test for dimension
      // 2 is what permits the static_cast below.
      if (number < most && owner && owner->GetDimension() == 2 && std::find(begin(), end(), owner) == end() &&
          owner->BelongsTo(body))
        faces[number++] = static_cast<VEXFace*>(owner);
    }
  }
  VEXFace* const* begin() const { return faces.data(); }
  VEXFace* const* end() const { return faces.data() + number; }
};

template <class T> void AppendOnce(std::vector<T*>& list, T* entry) {
  if (entry && std::find(list.begin(), list.end(), entry) == list.end())
    list.push_back(entry);
}

} // namespace

VEXEdge** GetFaceBoundaries(VEXFace* face, int& count) {
  return VEXKyNewArray(face ? BoundariesOf(face) : std::vector<VEXEdge*>(), count);
}

// Count is cleared first because the null path does not reach VEXKyNewArray.
VEXFace** GetFaces(VEXEdge* edge, VEXBody* body, int& count) {
  count = 0;
  return edge && body ? VEXKyNewArray(FacesAt<mostFaces>(edge, body), count) : nullptr;
}

// Without a vertex or body the list keeps its old contents; otherwise they are replaced.
void GetEdges(VEXVertex* vertex, VEXBody* body, VEXListPtrVEXEdge& edges) {
  if (!vertex || !body)
    return;
  VEXListPtrVEXCell users;
  vertex->GetUsers(body, users);
  edges.RemoveAll();
  for (VEXEdge* edge : OnlyOf<VEXEdge>(users))
    edges.Append(edge);
}

// Looks at the first domain only. An edge is internal when exactly two faces of the body meet
// there, and asking for up to 3 is what shows it: with room for 2, an edge shared by three faces
// would also report 2. Each such edge is reached from both its faces, hence AppendOnce.
VEXEdge** GetInternalEdges(VEXBody* body, int& count) {
  std::vector<VEXEdge*> internal;
  const VEXDomain* first = body ? body->GetDomain(1) : nullptr;
  for (int i = 1; first && i <= first->GetNumberOfCells() && internal.size() < mostInternalEdges; ++i)
    if (const auto* face = dynamic_cast<VEXFace*>(first->GetCell(i)))
      for (VEXEdge* edge : BoundariesOf(face))
        if (internal.size() < mostInternalEdges && FacesAt<3>(edge, body).number == 2)
          AppendOnce(internal, edge);
  return VEXKyNewArray(internal, count);
}

// Keeps the order of first appearance and skips null edges: edges A-B and B-C give A, B, C.
VEXVertex** GetVertices(VEXEdge** edges, int number, int& count) {
  std::vector<VEXVertex*> vertices;
  for (int i = 0; edges && i < number; ++i)
    if (edges[i]) {
      AppendOnce(vertices, edges[i]->GetStartVertex());
      AppendOnce(vertices, edges[i]->GetEndVertex());
    }
  return VEXKyNewArray(vertices, count);
}

VEXVertex* GetClosestVertex(VEXEdge* edge, const VEXMathPoint& point) {
  VEXVertex* start = edge ? edge->GetStartVertex() : nullptr;
  VEXVertex* end = edge ? edge->GetEndVertex() : nullptr;
  if (!start || !end)
    return nullptr;
  // At equal distances the end vertex is returned.
  return start->GetMathPoint().DistanceTo(point) < end->GetMathPoint().DistanceTo(point) ? start : end;
}

// End 0 means the start vertex of the first cell, and any other value the end vertex of the last.
VEXVertex* GetExtremity(VEXWire* wire, int end) {
  const auto* edge = wire ? dynamic_cast<VEXEdge*>(wire->GetCell(end == 0 ? 1 : wire->GetNumberOfCells())) : nullptr;
  return !edge ? nullptr : end == 0 ? edge->GetStartVertex() : edge->GetEndVertex();
}

VEXMathPoint GetExtremityPosition(VEXEdge* edge, int end) {
  VEXCurve* curve = GetFirstCurve(edge);
  VEXCrvParam start, last;
  if (!curve || !curve->GetContainer() || !GetLimitsOfEdge(edge, curve, start, last))
    return {};
  return curve->EvalPoint(end == 0 ? start : last);
}

// A lone curve is returned without checking that it lies on the surface. With several, the surface
// is compared by IsEqualTo and not by pointer, the last match wins, and no match gives null.
VEXCurve* GetRefCurve(VEXEdge* edge, VEXSurface* surface) {
  int count = 0;
  const std::unique_ptr<VEXCurve*[]> curves(GetCurves(edge, count));
  if (count == 0)
    return nullptr;
  if (!surface || count == 1)
    return edge->GetCurve()->GetReferenceCurve();
  VEXCurve* found = nullptr;
  for (int i = 0; i < count; ++i)
    if (auto* on = dynamic_cast<VEXPCurve*>(curves[i]->GetReferenceCurve()); on && on->GetSurface()->IsEqualTo(surface))
      found = on;
  return found;
}

VEXCurve* GetRefCurve(VEXISpecObject_var feature) {
  std::unique_ptr<VEXListValVEXBaseUnknown_var> cells;
  VEXXHContext::Run([&] { cells.reset(feature ? feature->GetObjects(VEXCell::ClassName()) : nullptr); });
  const VEXVar<VEXEdge> edge(cells ? (*cells)[1] : VEXBaseUnknown_var());
  return edge && edge->GetCurve() ? edge->GetCurve()->GetReferenceCurve() : nullptr;
}

VEXPoint* GetPointFromBody(VEXBody* body) {
  const VEXDomain* first = body ? body->GetDomain(1) : nullptr;
  const auto* vertex = first ? dynamic_cast<VEXVertex*>(first->GetCell(1)) : nullptr;
  return vertex ? vertex->GetPoint() : nullptr;
}

namespace {

VEXSurface* SurfaceUnder(const VEXEdge* edge) {
  VEXEdgeCurveIterator leaves(edge->GetCurve());
  leaves.SetLeafScan(1);
  leaves.SetTargetType(VEXPCurve::TypeCode);
  const auto* on = static_cast<const VEXPCurve*>(leaves.Next());
  return on ? on->GetSurface() : nullptr;
}

} // namespace

// Within a domain the first face settles the surface and overrides one found under an earlier
// edge. The break leaves the inner loop only, so a later domain with a surface replaces the
// result.
VEXSurface* GetSurfaceFromBody(VEXBody* body) {
  VEXSurface* found = nullptr;
  for (int i = 1; body && i <= body->GetNumberOfDomains(); ++i) {
    const VEXDomain* domain = body->GetDomain(i);
    for (int k = 1; k <= domain->GetNumberOfCells(); ++k) {
      if (const auto* face = dynamic_cast<VEXFace*>(domain->GetCell(k))) {
        found = face->GetSurface();
        break;
      }
      if (const auto* edge = dynamic_cast<VEXEdge*>(domain->GetCell(k)))
        if (VEXSurface* under = SurfaceUnder(edge))
          found = under;
    }
  }
  return found;
}
