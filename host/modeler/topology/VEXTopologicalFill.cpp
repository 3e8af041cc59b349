/*
 * Spans a face over a contour of wires, meeting their edges and touching the supports of borders
 * marked as tangent. Run makes one constraint of each edge, lets BRepOffsetAPI_MakeFilling build
 * the face and turns it into a body with its history. SetContinuity has to come before Run to have
 * an effect, and GetPoint needs the result of Run.
 */
#include "VEXTopologicalFill.h"

#include <BRepOffsetAPI_MakeFilling.hxx>
#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include "VEXEdgeShapes.h"
#include "VEXKernelBridge.h"
#include "VEXSearch.h"
#include "VEXWholeSkin.h"

namespace {

struct Constraint {
  TopoDS_Edge edge;
  TopoDS_Face support; // null: only met
};

/// The curve of an edge on the surface that it is to touch, or null.
VEXPCurve* FindCurveOnSupport(const VEXEdge* edge, const VEXBody* support) {
  // A curve that is defined on a surface already names what it touches, so the support is not
  // asked.
  if (auto* own = dynamic_cast<VEXPCurve*>(edge->GetCurve()->GetReferenceCurve()))
    return own;
  VEXListPtrVEXCell faces;
  if (support)
    support->GetAllCells(faces, 2);
  // The first face whose surface knows the curve wins. With none, the edge is only met, even if
  // its border is marked as tangent.
  for (const VEXCell* face : faces)
    if (VEXPCurve* on = edge->GetCurve()->GetCurveOn(static_cast<const VEXFace*>(face)->GetSurface()))
      return on;
  return nullptr;
}

struct Filling {
  TopoDS_Shape face;
  double deviation;
};

Filling Fill(BRepOffsetAPI_MakeFilling& filling, const std::vector<Constraint>& constraints, const VEXVertex* through) {
  // C0 asks for position only, G1 for a common tangent plane with the support as well.
  for (const auto& [edge, support] : constraints)
    support.IsNull() ? filling.Add(edge, GeomAbs_C0) : filling.Add(edge, support, GeomAbs_G1);
  if (through)
    filling.Add(VEXToKernel(through->GetMathPoint()));
  filling.Build();
  if (!filling.IsDone())
    throw VEXError("No surface fills this contour");
  return {filling.Shape(), filling.G0Error()};
}

} // namespace

VEXTopologicalFill::VEXTopologicalFill(VEXGeoFactory* factory, VEXTopData* data, int n, VEXBody** wires,
                                       VEXBody** supports)
    : VEXTopOperator(factory, data) {
  // Null wires are dropped, and border numbers count what remains: of A, null, B, border 2 is B.
  for (int i = 0; i < n; ++i)
    if (wires[i])
      _borders.push_back({wires[i], supports ? supports[i] : nullptr});
}

void VEXTopologicalFill::SetContinuity(int border, int continuity) {
  if (border < 1 || border > static_cast<int>(_borders.size()))
    throw VEXError("There is no such border");
  // Values above 1 ask for no more than tangency.
  _borders[static_cast<std::size_t>(border - 1)].isTangent = continuity > 0;
}

int VEXTopologicalFill::Run() {
  _made = {};
  SetResult(nullptr);
  VEXGuard([&] {
    VEXCorners corners(10 * GetFactory()->GetResolution()); // picked edges need not end quite where the next begins
    std::vector<Constraint> constraints;
    std::vector<VEXCell*> from;
    for (const Border& border : _borders) {
      VEXListPtrVEXCell edges;
      border.wire->GetAllCells(edges, 1);
      for (VEXCell* cell : edges) {
        const auto* edge = static_cast<VEXEdge*>(cell);
        VEXCrvParam start, end;
        edge->GetParams(start, end);
        VEXPCurve* on = border.isTangent ? FindCurveOnSupport(edge, border.support) : nullptr;
        VEXCrvParam limits[] = {std::min(start, end), std::max(start, end)};
        if (on)
          for (VEXCrvParam& limit : limits)
            edge->GetCurve()->GetParamOn(on, limit, limit);
        // Ordered again, because the curve on the support may run the other way: limits 0 and 2
        // could map to 5 and 3.
        const auto [low, high] = std::minmax({limits[0].GetParam(), limits[1].GetParam()});
        Constraint constraint{VEXMakeEdgeShape(on ? static_cast<const VEXCurve*>(on) : edge->GetCurve(), low, high, corners), {}};
        // The support is the bare surface without the borders of its face; the edge lies on it
        // because it was made from the curve on that same surface.
        if (on)
          BRep_Builder().MakeFace(constraint.support, VEXKernelSurface(on->GetSurface()), 1e-7);
        constraints.push_back(constraint);
        from.push_back(cell);
      }
    }
    BRepOffsetAPI_MakeFilling usual;
    Filling made = Fill(usual, constraints, _through);
    // A filling object keeps its constraints and result, so the second attempt uses a new one. It
    // replaces the first only if it deviates less; the better one stands even above the
    // resolution.
    if (made.deviation > GetFactory()->GetResolution()) {
      BRepOffsetAPI_MakeFilling finer(3, 15, 1, false, 1e-5, GetFactory()->GetResolution(), 0.01, 0.1, 8, 30);
      if (const Filling other = Fill(finer, constraints, _through); other.deviation < made.deviation)
        made = other;
    }
    SetResult(VEXBodyOf(GetFactory(), made.face));
    VEXNoteSpannedFace(_made, from, Result());
  });
  return 0;
}

// Moves the vertex's own point to the nearest place on the surface of the first face, regardless
// of that face's borders. Without a result, or with a point that is not Cartesian, nothing
// changes.
void VEXTopologicalFill::GetPoint(VEXVertex* vertex) const {
  auto* point = vertex ? dynamic_cast<VEXCartesianPoint*>(vertex->GetPoint()) : nullptr;
  VEXListPtrVEXCell faces;
  if (Result())
    Result()->GetAllCells(faces, 2);
  if (!point || faces.Size() == 0)
    return;
  const VEXMathPoint foot = VEXSearch(static_cast<VEXFace*>(faces[1])->GetSurface()).Find(point->GetMathPoint()).point;
  point->SetCoord(foot.x, foot.y, foot.z);
}

VEXTopologicalFill* VEXCreateTopologicalFill(VEXGeoFactory* factory, VEXTopData* data, int n, VEXBody** wires,
                                             VEXBody** supports) {
  return new VEXTopologicalFill(factory, data, n, wires, supports);
}
