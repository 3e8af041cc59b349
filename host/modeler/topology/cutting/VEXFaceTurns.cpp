/*
 * Finds by how many whole periods an edge's curve in the parameter plane must move to lie inside a
 * face, and makes the moved copy. The constructor stores the periods and the face's parameter
 * bounds; FindShift tries the turns that fit into these bounds, and Shift applies the one found.
 */
#include "VEXFaceTurns.h"

#include <BRepClass_FaceClassifier.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Curve.hxx>
#include <Geom_Surface.hxx>
#include <Precision.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include <cmath>

VEXFaceTurns::VEXFaceTurns(const TopoDS_Face& face) : _face(face) {
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  if (surface->IsUPeriodic())
    _periods[0] = surface->UPeriod();
  if (surface->IsVPeriodic())
    _periods[1] = surface->VPeriod();
  if (_periods[0] > 0 || _periods[1] > 0)
    BRepTools::UVBounds(face, _low[0], _high[0], _low[1], _high[1]);
}

std::optional<gp_Vec2d> VEXFaceTurns::FindShift(const TopoDS_Edge& edge) const {
  if (_periods[0] == 0 && _periods[1] == 0)
    return {};
  double start, end;
  const Handle(Geom2d_Curve) curve = BRep_Tool::CurveOnSurface(edge, _face, start, end);
  // Shift uses this curve unchecked, so it is meant for edges for which a shift was found here.
  if (curve.IsNull())
    return {};
  const gp_Pnt2d middle = curve->Value((start + end) / 2);
  if (IsInside(middle))
    return gp_Vec2d();
  int first[2] = {}, last[2] = {};
  for (const int k : {0, 1})
    if (_periods[k] > 0) {
      // The whole turns that bring the middle between the bounds. With a period of 6.283, bounds
      // 6.5 to 9 and the middle at 1, both ends come to 1 and the middle moves to 7.283. A
      // direction without a period keeps the single turn 0.
      first[k] = static_cast<int>(std::ceil((_low[k] - middle.Coord(k + 1)) / _periods[k]));
      last[k] = static_cast<int>(std::floor((_high[k] - middle.Coord(k + 1)) / _periods[k]));
    }
  for (int i = first[0]; i <= last[0]; ++i)
    for (int j = first[1]; j <= last[1]; ++j)
      if (const gp_Vec2d shift(i * _periods[0], j * _periods[1]); IsInside(middle.Translated(shift)))
        return shift;
  return {};
}

TopoDS_Edge VEXFaceTurns::Shift(const TopoDS_Edge& edge, const gp_Vec2d& shift) const {
  double start, end;
  const Handle(Geom2d_Curve) curve = BRep_Tool::CurveOnSurface(edge, _face, start, end);
  const TopoDS_Edge shifted = TopoDS::Edge(edge.EmptyCopied());
  // This handle shares its TShape with the copy, so vertices added to it are the copy's.
  TopoDS_Shape filled = shifted;
  for (TopoDS_Iterator vertex(edge); vertex.More(); vertex.Next())
    BRep_Builder().Add(filled, vertex.Value());
  BRep_Builder().UpdateEdge(shifted, Handle(Geom2d_Curve)::DownCast(curve->Translated(shift)), _face,
                            BRep_Tool::Tolerance(edge));
  BRep_Builder().Range(shifted, _face, start, end);
  return shifted;
}

bool VEXFaceTurns::IsInside(const gp_Pnt2d& place) const {
  // A place on the border is not inside.
  return BRepClass_FaceClassifier(_face, place, Precision::PConfusion()).State() == TopAbs_IN;
}
