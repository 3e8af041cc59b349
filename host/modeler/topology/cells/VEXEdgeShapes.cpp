/*
 * Builds kernel edges on curves and makes ends that touch share a vertex. New edges get this from
 * a pool of corners that is asked for a vertex at each end, so the pool must know the existing
 * vertices and joined ends before the edges are made. Edges that exist already are joined
 * afterwards by replacing vertices, and each replacement is written to a history.
 */
#include "VEXEdgeShapes.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include "VEXClosedSplines.h"
#include "VEXCurvesInSpace.h"
#include "VEXKernelBridge.h"

void VEXCorners::Add(const VEXVertex* vertex) {
  const TopoDS_Vertex known = TopoDS::Vertex(VEXShape(vertex));
  _vertices.emplace_back(VEXFromKernel(BRep_Tool::Pnt(known)), known);
}

// Enters the corner's vertex a second time under the place of the end, so a later search at that
// end finds it. An end within the tolerance needs no entry, as the search reaches the corner
// anyway.
void VEXCorners::Add(const VEXMathPoint& end, const VEXMathPoint& corner) {
  if (end.DistanceTo(corner) > _tolerance)
    _vertices.emplace_back(end, At(corner));
}

TopoDS_Vertex VEXCorners::At(const VEXMathPoint& point) {
  for (const auto& [place, known] : _vertices)
    if (place.DistanceTo(point) <= _tolerance) {
      // The distance counts from the vertex itself, not from the place where it was met: an end
      // joined to a corner 0.5 away raises the vertex tolerance to 0.5 + 1e-7, so that the vertex
      // covers the end.
      BRep_Builder().UpdateVertex(known, VEXFromKernel(BRep_Tool::Pnt(known)).DistanceTo(point) + 1e-7);
      return known;
    }
  TopoDS_Vertex made;
  BRep_Builder().MakeVertex(made, VEXToKernel(point), 1e-7);
  return _vertices.emplace_back(point, made).second;
}

TopoDS_Edge VEXMakeEdgeShape(const VEXCurve* curve, double low, double high, VEXCorners& corners) {
  // On a closed curve both ends meet at one point and get the same vertex.
  const TopoDS_Vertex atLow = corners.At(curve->EvalPoint({low, 0, 0})),
                      atHigh = corners.At(curve->EvalPoint({high, 0, 0}));
  const VEXCurve* evaluated = const_cast<VEXCurve*>(curve)->GetReferenceCurve();
  TopoDS_Edge edge;
  if (const auto* on = dynamic_cast<const VEXPCurve*>(evaluated)) {
    BRepBuilderAPI_MakeEdge made(VEXRunOn(VEXKernelCurve2d(on), low, high), VEXKernelSurface(on->GetSurface()), atLow,
                                 atHigh, low, high);
    if (!made.IsDone())
      throw VEXError("No edge can be made on this curve");
    edge = made.Edge();
    // An edge made from a 2D curve and a surface has no curve in space yet. It is added with its
    // distance as tolerance, and the range is set afterwards so that it holds for both curves.
    const auto space = VEXCurvesInSpace::Find(on, low, high);
    BRep_Builder().UpdateEdge(edge, space.curve, space.distance);
    BRep_Builder().Range(edge, low, high);
  } else {
    BRepBuilderAPI_MakeEdge made(VEXRunOn(VEXKernelCurve(evaluated), low, high), atLow, atHigh, low, high);
    if (!made.IsDone() || BRep_Tool::Degenerated(made.Edge())) // without length
      throw VEXError("No edge can be made on this curve");
    edge = made.Edge();
  }
  return edge;
}

void VEXKeepMembers(VEXGeoFactory* factory, const VEXCurve* curve, const TopoDS_Edge& shape) {
  const auto* several = dynamic_cast<const VEXEdgeCurve*>(curve);
  // Null if the factory knows no cell for this shape; then nothing is kept.
  auto* edge = static_cast<VEXEdge*>(VEXKnownCell(factory, shape));
  if (!several || !edge)
    return;
  VEXListPtrVEXCurve members;
  for (VEXCurve* member = several->GetNext(); member; member = several->GetNext(member))
    members.Append(member);
  edge->SetMembers(members);
}

void VEXJoinEnds(const std::vector<TopoDS_Shape>& edges, double tolerance, TopoDS_Compound& all,
                 const Handle(BRepTools_History) & changes) {
  BRep_Builder builder;
  std::vector<TopoDS_Vertex> corners;
  BRepTools_ReShape reshape;
  for (const TopoDS_Shape& edge : edges)
    for (TopExp_Explorer end(edge, TopAbs_VERTEX); end.More(); end.Next()) {
      // Stripped of its orientation, so a vertex that ends one edge and starts another is recorded
      // alike.
      const TopoDS_Vertex vertex = TopoDS::Vertex(end.Current().Oriented(TopAbs_FORWARD));
      const gp_Pnt point = BRep_Tool::Pnt(vertex);
      const auto near = std::find_if(corners.begin(), corners.end(), [&](const TopoDS_Vertex& other) {
        return BRep_Tool::Pnt(other).Distance(point) <= tolerance;
      });
      if (near == corners.end()) {
        // The first vertex at a place stays and later ones give way to it. With a tolerance of
        // 0.01, an end 0.004 away is replaced and the kept vertex grows to 0.004 + 1e-7.
        corners.push_back(vertex);
      } else if (!near->IsSame(vertex) && !reshape.IsRecorded(vertex)) {
        TopoDS_Vertex shared = *near;
        builder.UpdateVertex(shared, BRep_Tool::Pnt(shared).Distance(point) + 1e-7);
        reshape.Replace(vertex, shared);
        changes->AddModified(vertex, shared);
      }
    }
  // Applied only when all replacements are recorded, so an edge that loses both its vertices is
  // rebuilt once.
  for (const TopoDS_Shape& edge : edges) {
    const TopoDS_Shape now = reshape.Apply(edge);
    if (!now.IsSame(edge))
      changes->AddModified(edge, now);
    builder.Add(all, now);
  }
}
