/*
 * Intersects two bodies that were first moved to the origin and shrunk together, then brings the
 * section back to where the bodies really are. The constructor drives it: one transform is taken
 * from the second body, small copies are cut, and the inverse transform returns the section. The
 * returned edges then get parameter curves on the surfaces of the large bodies, since those from
 * the cut refer to the small copies. Three histories, of shrinking, cutting and returning, are
 * chained in that order, so that a cell given by the caller leads to the final edge. Counting gaps
 * stands apart and works on any section.
 */
#include "VEXSmallSection.h"

#include <BRepAlgoAPI_Section.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <GeomLib.hxx>
#include <GeomProjLib.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Surface.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <gp_GTrsf2d.hxx>

#include <vector>

#include "VEXError.h"

namespace {

// A map keeps a shape once even if several parents share it, so an edge between two faces comes
// once. Its indices start at 1.
std::vector<TopoDS_Shape> Parts(const TopoDS_Shape& shape, TopAbs_ShapeEnum kind) {
  TopTools_IndexedMapOfShape parts;
  TopExp::MapShapes(shape, kind, parts);
  std::vector<TopoDS_Shape> all;
  for (int i = 1; i <= parts.Extent(); ++i)
    all.push_back(parts(i));
  return all;
}

/// Edges that only one face has.
void AddFreeBorders(const TopoDS_Shape& shape, TopoDS_Compound& all) {
  // A face is listed as often as it uses an edge. The seam of a closed cylinder thus has two
  // entries, both of the same face, and does not count as a free border.
  TopTools_IndexedDataMapOfShapeListOfShape users;
  TopExp::MapShapesAndAncestors(shape, TopAbs_EDGE, TopAbs_FACE, users);
  for (int i = 1; i <= users.Extent(); ++i)
    if (users(i).Extent() == 1)
      BRep_Builder().Add(all, users.FindKey(i));
}

/// Onto the origin, with a diagonal of this size.
gp_Trsf MakeSmall(const TopoDS_Shape& body, double size) {
  // The product applies the move first, then the scale about the origin. A box from (100, 0, 0) to
  // (103, 4, 0) has its centre at (101.5, 2, 0) and a diagonal of 5; for a size of 0.5 the centre
  // goes to the origin and lengths shrink to about a tenth.
  Bnd_Box box;
  BRepBndLib::Add(body, box);
  const gp_Pnt low = box.CornerMin(), high = box.CornerMax();
  gp_Trsf move, scale;
  move.SetTranslation(gp_Pnt((low.XYZ() + high.XYZ()) / 2), gp_Pnt());
  scale.SetScale(gp_Pnt(), size / low.Distance(high));
  return scale * move;
}

/// A body made small, and which surface each of its faces had.
struct SmallBody {
  // The surface of the small face is the key by which LayOn recognises it; the other is the
  // surface at full size.
  struct Pair {
    Handle(Geom_Surface) surface, whole;
  };
  // The geometry is copied, so the caller's body keeps its own. Both bodies write into the same
  // history, and the section is later linked to it.
  SmallBody(const TopoDS_Shape& whole, const gp_Trsf& change, BRepTools_History& history)
      : transform(whole, change, true) {
    for (const TopAbs_ShapeEnum kind : {TopAbs_FACE, TopAbs_EDGE, TopAbs_VERTEX})
      for (const TopoDS_Shape& part : Parts(whole, kind)) {
        const TopoDS_Shape& made = transform.ModifiedShape(part);
        history.AddModified(part, made);
        if (kind == TopAbs_FACE)
          surfaces.push_back({BRep_Tool::Surface(TopoDS::Face(made)), BRep_Tool::Surface(TopoDS::Face(part))});
      }
  }
  BRepBuilderAPI_Transform transform;
  std::vector<Pair> surfaces;
};

/// Lays an edge, which is at its place again, on the surface of a body that its small one lies on.
void LayOn(const SmallBody& body, const TopoDS_Edge& small, const TopoDS_Edge& edge, const gp_Trsf& back) {
  // Goes through the curves of the small edge, and for those on a known small surface adds a
  // matching one on the large surface to the edge at its place.
  double low, high;
  const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, low, high);
  for (const Handle(BRep_CurveRepresentation) & carried : Handle(BRep_TEdge)::DownCast(small.TShape())->Curves())
    for (const SmallBody::Pair& pair : body.surfaces) {
      // Surfaces are compared by identity, not by shape. The curve in space is passed over here
      // too, as it lies on no surface.
      if (!carried->IsCurveOnSurface() || carried->Surface() != pair.surface)
        continue;
      // Scaling moves the poles of a spline but leaves its knots, so its small parameter curve can
      // be reused once u and v are converted. On a plane shrunk to a tenth, (0.2, 0.1) becomes (2,
      // 1). For other curves the parameter itself may stretch, so the curve is projected anew.
      const bool keepsParameter = curve->IsKind(STANDARD_TYPE(Geom_BSplineCurve)); // those of lines are lengths
      const Handle(Geom2d_Curve) on =
          keepsParameter ? GeomLib::GTransform(carried->PCurve(), pair.surface->ParametricTransformation(back))
                         : GeomProjLib::Curve2d(curve, low, high, pair.whole);
      if (!on.IsNull())
        BRep_Builder().UpdateEdge(edge, on, pair.whole, TopLoc_Location(), BRep_Tool::Tolerance(edge));
      // Several faces may lie on one surface; the first match is enough.
      break;
    }
  // Comes after the curves were added, so that they get the same range as the curve in space.
  BRep_Builder().Range(edge, low, high);
}

} // namespace

// An end is a vertex with a single edge: of two edges A-B and B-C, these are A and C. An edge
// closed on itself also has a vertex with one user, but ends nowhere. An end close to a free
// border of either body is where the section may stop; the others are counted.
int VEXSmallSection::CountGaps(const TopoDS_Shape& section, const TopoDS_Shape& first, const TopoDS_Shape& second,
                               double near) {
  TopTools_IndexedDataMapOfShapeListOfShape users;
  TopExp::MapShapesAndUniqueAncestors(section, TopAbs_VERTEX, TopAbs_EDGE, users);
  std::vector<TopoDS_Shape> ends;
  for (int i = 1; i <= users.Extent(); ++i)
    if (users(i).Extent() == 1 && !BRep_Tool::IsClosed(users(i).First()))
      ends.push_back(users.FindKey(i));
  if (ends.empty())
    return 0;
  TopoDS_Compound borders;
  BRep_Builder().MakeCompound(borders);
  AddFreeBorders(first, borders);
  AddFreeBorders(second, borders);
  // The tolerance of the vertex is added to the allowed distance. An end whose distance can't be
  // found counts as a gap.
  return static_cast<int>(std::ranges::count_if(ends, [&](const TopoDS_Shape& end) {
    const BRepExtrema_DistShapeShape distance(end, borders);
    return !distance.IsDone() || distance.Value() > near + BRep_Tool::Tolerance(TopoDS::Vertex(end));
  }));
}

VEXSmallSection::VEXSmallSection(const TopoDS_Shape& first, const TopoDS_Shape& second, double size) {
  // Both bodies get the transform of the second one, otherwise they would no longer lie to each
  // other as before.
  const gp_Trsf change = MakeSmall(second, size), back = change.Inverted();
  BRepTools_History made, returned;
  SmallBody one(first, change, made), other(second, change, made);
  // Building is put off, as the options below must be set before it.
  BRepAlgoAPI_Section section(one.transform.Shape(), other.transform.Shape(), false);
  section.Approximation(true);
  section.ComputePCurveOn1(true);
  section.ComputePCurveOn2(true);
  section.Build();
  if (!section.IsDone() || section.HasErrors())
    throw VEXError("These bodies cannot be intersected");
  BRepBuilderAPI_Transform transform(section.Shape(), back, true);
  for (const TopoDS_Shape& edge : Parts(section.Shape(), TopAbs_EDGE)) {
    // The history is noted under the small edge, which is what the section's own history leads to.
    const TopoDS_Edge atPlace = TopoDS::Edge(transform.ModifiedShape(edge));
    for (const SmallBody* body : {&one, &other})
      LayOn(*body, TopoDS::Edge(edge), atPlace, back);
    returned.AddModified(edge, atPlace);
  }
  for (const TopoDS_Shape& vertex : Parts(section.Shape(), TopAbs_VERTEX))
    returned.AddModified(vertex, transform.ModifiedShape(vertex));
  _shape = transform.Shape();
  // Each merge continues the chain from the results of the one before: given cell, small cell,
  // section edge, edge at its place. In another order the links would not meet.
  _history->Merge(made);
  _history->Merge(section.History());
  _history->Merge(returned);
}
