/*
 * Builds kernel edges from modeler curves and makes edges meet in shared vertices.
 * VEXMakeEdgeShape asks the corners for a vertex at each end, so edges made with the same corners
 * join where their ends fall within the tolerance. An edge on a surface also gets a curve in
 * space, exact where possible and fitted otherwise. VEXJoinEnds does the joining afterwards, for
 * edges that already have vertices of their own, and records each replacement in the history.
 */
#include "VEXEdgeShapes.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepLib.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_Line.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include "VEXExactSpline.h"
#include "VEXKernelBridge.h"
#include "VEXSplineApproximation.h"

namespace {

/// The curve in space of an edge on a surface. On splines by hand: the kernel would need a hundred times as long where
/// there are many poles.
void AddCurveInSpace(const TopoDS_Edge& edge, const VEXPCurve& on, double low, double high) {
  const Handle(Geom2d_Curve) curve = VEXKernelCurve2d(&on);
  const Handle(Geom_Surface) surface = VEXKernelSurface(on.GetSurface());
  if (!surface->IsKind(STANDARD_TYPE(Geom_BSplineSurface))) {
    BRepLib::BuildCurve3d(edge, 1e-5);
    return;
  }
  Handle(Geom_BSplineCurve) space;
  if (curve->IsKind(STANDARD_TYPE(Geom2d_Line)))
    space = VEXExactSpline(curve, low, high, surface);
  // Reached with no spline when the curve is not a line in the parameters, or when the exact way
  // gave nothing; then points are fitted.
  if (space.IsNull()) {
    const GeomAdaptor_Surface place(surface); // it keeps the patch that it met last
    const auto pointAt = [&](double t) {
      const gp_Pnt2d at = curve->Value(t);
      return place.Value(at.X(), at.Y());
    };
    // The source is set up from the curve in the parameter plane, which supplies the breaks;
    // dimension, values and distance are then redirected to points in space.
    VEXFitSource source = VEXFitSourceOf(Handle(Adaptor2d_Curve2d)(new Geom2dAdaptor_Curve(curve, low, high)), nullptr);
    source.dimension = 3;
    source.eval = [&](double t, int) {
      const gp_Pnt point = pointAt(t);
      return std::vector{point.X(), point.Y(), point.Z()};
    };
    source.distance = [&](double t, const std::vector<double>& fitted) {
      return pointAt(t).Distance(gp_Pnt(fitted[0], fitted[1], fitted[2]));
    };
    const std::vector<VEXFitBreak>& breaks = source.breaks;
    // Few breaks are filled up with eight steps each: breaks at 0 and 1 give 0, 0.125 and so on up
    // to 1, nine parameters. The last step takes the break itself, free of rounding.
    const int parts = breaks.size() > 8 ? 1 : 8;
    std::vector<double> at = {low};
    for (std::size_t i = 1; i < breaks.size(); ++i)
      for (int k = 1; k <= parts; ++k)
        at.push_back(k == parts ? breaks[i].at : breaks[i - 1].at + (breaks[i].at - breaks[i - 1].at) * k / parts);
    space = VEXMakeSpline(VEXPassThrough(source, at, 1e-6));
  }
  BRep_Builder().UpdateEdge(edge, space, 1e-5);
}

} // namespace

void VEXCorners::Add(const VEXVertex* vertex) { _vertices.push_back(TopoDS::Vertex(VEXShape(vertex))); }

// The first known vertex within reach is taken, not the nearest, so the order of adding counts. It
// keeps its place, and its tolerance grows to cover the new point.
TopoDS_Vertex VEXCorners::At(const VEXMathPoint& point) {
  for (const TopoDS_Vertex& known : _vertices)
    if (VEXFromKernel(BRep_Tool::Pnt(known)).DistanceTo(point) <= _tolerance) {
      BRep_Builder().UpdateVertex(known, VEXFromKernel(BRep_Tool::Pnt(known)).DistanceTo(point) + 1e-7);
      return known;
    }
  TopoDS_Vertex made;
  BRep_Builder().MakeVertex(made, VEXToKernel(point), 1e-7);
  return _vertices.emplace_back(made);
}

TopoDS_Edge VEXMakeEdgeShape(const VEXCurve* curve, double low, double high, VEXCorners& corners) {
  // The high end is looked up after the low one is stored, so a closed curve gets the same vertex
  // at both ends.
  const TopoDS_Vertex atLow = corners.At(curve->EvalPoint({low, 0, 0})),
                      atHigh = corners.At(curve->EvalPoint({high, 0, 0}));
  // The corners are evaluated on the curve itself but the edge is built on its reference curve
  // with the same low and high, so both must share one parameter.
  const VEXCurve* evaluated = const_cast<VEXCurve*>(curve)->GetReferenceCurve();
  TopoDS_Edge edge;
  if (const auto* on = dynamic_cast<const VEXPCurve*>(evaluated)) {
    BRepBuilderAPI_MakeEdge made(VEXKernelCurve2d(on), VEXKernelSurface(on->GetSurface()), atLow, atHigh, low, high);
    if (!made.IsDone())
      throw VEXError("No edge can be made on this curve");
    edge = made.Edge();
    // The edge made so far has only its curve on the surface.
    AddCurveInSpace(edge, *on, low, high);
  } else {
    BRepBuilderAPI_MakeEdge made(VEXKernelCurve(evaluated), atLow, atHigh, low, high);
    if (!made.IsDone() || BRep_Tool::Degenerated(made.Edge())) // without length
      throw VEXError("No edge can be made on this curve");
    edge = made.Edge();
  }
  return edge;
}

// Copies the members of the curve, in their order, to the cell known for this shape. Does nothing
// if the curve is no edge curve or the shape has no cell yet.
void VEXKeepMembers(VEXGeoFactory* factory, const VEXCurve* curve, const TopoDS_Edge& shape) {
  const auto* several = dynamic_cast<const VEXEdgeCurve*>(curve);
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
      const TopoDS_Vertex vertex = TopoDS::Vertex(end.Current().Oriented(TopAbs_FORWARD));
      const gp_Pnt point = BRep_Tool::Pnt(vertex);
      // Ends are measured against the first vertex of each cluster, so closeness does not chain:
      // with a tolerance of 0.1 and ends at 0, 0.08 and 0.16, the second joins the first and the
      // third starts a new corner.
      const auto near = std::find_if(corners.begin(), corners.end(), [&](const TopoDS_Vertex& other) {
        return BRep_Tool::Pnt(other).Distance(point) <= tolerance;
      });
      if (near == corners.end()) {
        corners.push_back(vertex);
      } else if (!near->IsSame(vertex) && !reshape.IsRecorded(vertex)) {
        TopoDS_Vertex shared = *near;
        // This handle shares its vertex with the entry in corners, so the wider tolerance holds
        // wherever that vertex is used.
        builder.UpdateVertex(shared, BRep_Tool::Pnt(shared).Distance(point) + 1e-7);
        reshape.Replace(vertex, shared);
        changes->AddModified(vertex, shared);
      }
    }
  for (const TopoDS_Shape& edge : edges) {
    const TopoDS_Shape now = reshape.Apply(edge);
    if (!now.IsSame(edge))
      changes->AddModified(edge, now);
    builder.Add(all, now);
  }
}
