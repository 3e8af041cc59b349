/*
 * Rebuilds a shape from the top down, with locations and the move worked into new geometry. Copy
 * hands each part to Build, which goes through the children and notes every finished part in
 * _copies, so a part met again gives the same copy. Surfaces and 3D curves go through Place, which
 * has a memory of its own, so faces and the curves of their edges meet on one surface. A move that
 * scales takes another way: CopyScaled lets the kernel transform the whole and only fills _copies.
 */
#include "VEXShapeCopier.h"

#include <BRepBuilderAPI_Transform.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_GCurve.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dConvert.hxx>
#include <Geom2d_BezierCurve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <GeomConvert.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include <algorithm>
#include <functional>

#include "VEXBasisSurface.h"

namespace {

Handle(Geom_Surface) Unwrap(const Handle(Geom_Surface) & surface) {
  const Handle(Geom_Surface) basis = VEXBasisOf(surface);
  // The basis alone would lose the limits, so a trimmed surface of revolution stays trimmed.
  if (basis->IsKind(STANDARD_TYPE(Geom_SurfaceOfRevolution)))
    return surface; // its limits tell how far it is turned
  if (basis->IsKind(STANDARD_TYPE(Geom_BezierSurface)))
    return GeomConvert::SurfaceToBSplineSurface(basis);
  return basis;
}

Handle(Geom_Curve) Unwrap(Handle(Geom_Curve) curve) {
  // Trims may be nested, so they are taken off until none is left. The limits are not lost: an
  // edge keeps its own range.
  while (const auto trimmed = Handle(Geom_TrimmedCurve)::DownCast(curve))
    curve = trimmed->BasisCurve();
  if (curve->IsKind(STANDARD_TYPE(Geom_BezierCurve)))
    return GeomConvert::CurveToBSplineCurve(curve);
  return curve;
}

Handle(Geom2d_Curve) Unwrap(Handle(Geom2d_Curve) curve) {
  while (const auto trimmed = Handle(Geom2d_TrimmedCurve)::DownCast(curve))
    curve = trimmed->BasisCurve();
  if (curve->IsKind(STANDARD_TYPE(Geom2d_BezierCurve)))
    return Geom2dConvert::CurveToBSplineCurve(curve);
  return curve;
}

/// Of the two sides of a seam, a part of the surface that took its place may have only one.
bool LiesOver(const Geom_Surface& surface, const gp_Pnt2d& at) {
  double uLow, uHigh, vLow, vHigh;
  surface.Bounds(uLow, uHigh, vLow, vHigh);
  const auto isWithin = [](double t, double low, double high) {
    // The margin grows with the surface: one from 0 to 10 takes parameters from -0.00001 to
    // 10.00001.
    const double near = 1e-6 * (high - low);
    return t >= low - near && t <= high + near;
  };
  return (surface.IsUPeriodic() || isWithin(at.X(), uLow, uHigh)) &&
         (surface.IsVPeriodic() || isWithin(at.Y(), vLow, vHigh));
}

} // namespace

// To be called before Copy: BuildEdge asks for these places while it builds, and an edge once
// built is not built again.
void VEXShapeCopier::KeepCurvesOnFaces(const TopoDS_Shape& shape) {
  for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
    TopLoc_Location at;
    const Handle(Geom_Surface) surface = BRep_Tool::Surface(TopoDS::Face(face.Current()), at);
    _placesOfFaces.insert({surface, at});
    _surfacesOfFaces.insert(surface.get());
  }
}

/// A line may also run on a surface that has no face at all.
bool VEXShapeCopier::IsNeeded(const Handle(Geom_Surface) & surface, const TopLoc_Location& at) const {
  // Refused is only a surface that has faces, but none at this place. If no faces were noted,
  // everything is needed.
  return !_surfacesOfFaces.contains(surface.get()) || _placesOfFaces.contains({surface, at});
}

void VEXShapeCopier::CopyScaled(const TopoDS_Shape& shape) {
  // The last argument asks for copied geometry, so the result shares none with the original.
  BRepBuilderAPI_Transform scaled(shape, _move, true);
  const std::function<void(const TopoDS_Shape&)> note = [&](const TopoDS_Shape& from) {
    // Parts are noted under their full location and without orientation, just as Build and Find
    // look for them.
    const TopoDS_Shape key = from.Oriented(TopAbs_FORWARD);
    if (_copies.IsBound(key))
      return;
    _copies.Bind(key, scaled.ModifiedShape(key).Oriented(TopAbs_FORWARD));
    for (TopoDS_Iterator part(from, false, true); part.More(); part.Next())
      note(part.Value());
  };
  note(shape);
}

TopoDS_Shape VEXShapeCopier::Copy(const TopoDS_Shape& shape) {
  // The size of the factor counts, not its sign: a mirroring has -1 and takes the common way,
  // while 2 or 0.5 is left to the kernel. If the shape is already known, it is not transformed
  // again.
  if (!shape.IsNull() && std::abs(std::abs(_move.ScaleFactor()) - 1) > 1e-12 && Find(shape).IsNull())
    CopyScaled(shape); // parameters of lines and planes scale too
  return shape.IsNull() ? shape : Build(shape).Oriented(shape.Orientation());
}

TopoDS_Shape VEXShapeCopier::Find(const TopoDS_Shape& shape) const {
  const TopoDS_Shape key = shape.Oriented(TopAbs_FORWARD);
  return _copies.IsBound(key) ? _copies.Find(key) : TopoDS_Shape();
}

TopoDS_Shape VEXShapeCopier::Build(const TopoDS_Shape& located) {
  const TopoDS_Shape key = located.Oriented(TopAbs_FORWARD);
  // This keeps shared parts shared: an edge between two faces is built for the first one and found
  // for the second.
  if (_copies.IsBound(key))
    return _copies.Find(key);
  TopoDS_Shape copy;
  switch (key.ShapeType()) {
  case TopAbs_VERTEX:
    copy = BuildVertex(key);
    break;
  case TopAbs_EDGE:
    copy = BuildEdge(key);
    break;
  case TopAbs_FACE:
    copy = BuildFace(key);
    break;
  default: {
    BRep_Builder builder;
    copy = key.EmptyCopied();
    // The iterator below gives each part the location of its parent, so the copy must have none,
    // or it would count twice.
    copy.Location(TopLoc_Location());
    // The builder adds parts only to a shape that is free.
    copy.Free(true);
    for (TopoDS_Iterator part(key, false, true); part.More(); part.Next())
      builder.Add(copy, Copy(part.Value()));
    copy.Closed(key.Closed());
  }
  }
  _copies.Bind(key, copy);
  return copy;
}

TopoDS_Shape VEXShapeCopier::BuildVertex(const TopoDS_Shape& from) {
  const TopoDS_Vertex vertex = TopoDS::Vertex(from);
  TopoDS_Vertex copy;
  // The point is read with the location of the vertex worked in, so only the move is left to
  // apply. The tolerance stays, as this way does not scale.
  BRep_Builder().MakeVertex(copy, BRep_Tool::Pnt(vertex).Transformed(_move), BRep_Tool::Tolerance(vertex));
  return copy;
}

TopoDS_Shape VEXShapeCopier::BuildEdge(const TopoDS_Shape& from) {
  const TopoDS_Edge edge = TopoDS::Edge(from);
  const double tolerance = BRep_Tool::Tolerance(edge);
  BRep_Builder builder;
  TopoDS_Edge copy;
  builder.MakeEdge(copy);
  const BRep_ListOfCurveRepresentation& curves = Handle(BRep_TEdge)::DownCast(edge.TShape())->Curves();
  // An edge with a 3D curve, or a curve on a needed surface, can do without the others. If it has
  // neither, all its curves stay, or the copy would have no geometry.
  const bool hasNeeded = std::any_of(curves.begin(), curves.end(), [&](const auto& carried) {
    return carried->IsCurveOnSurface() ? IsNeeded(carried->Surface(), edge.Location() * carried->Location())
                                       : carried->IsCurve3D() && !carried->Curve3D().IsNull();
  });
  for (const Handle(BRep_CurveRepresentation) & carried : curves) {
    const TopLoc_Location at = edge.Location() * carried->Location();
    if (hasNeeded && carried->IsCurveOnSurface() && !IsNeeded(carried->Surface(), at)) // else it has no other
      continue;
    // The order of the cases matters: a curve on a closed surface also answers yes to
    // IsCurveOnSurface, and its second curve would be lost there.
    if (carried->IsCurve3D()) {
      if (!carried->Curve3D().IsNull())
        builder.UpdateEdge(copy, Place(carried->Curve3D(), at), tolerance);
    } else if (carried->IsCurveOnClosedSurface()) {
      const Handle(Geom_Surface) surface = Place(carried->Surface(), at);
      const Handle(Geom2d_Curve) first = Unwrap(carried->PCurve()), second = Unwrap(carried->PCurve2());
      const auto range = Handle(BRep_GCurve)::DownCast(carried);
      // The middle of the edge decides, since an end may just touch the border of a surface that
      // the line otherwise leaves.
      const double middle = (range->First() + range->Last()) / 2;
      // If a surface over u from 0 to 3 took the place of one with its seam at 0 and 6.28, the
      // curve at 6.28 lies off it and only the first is kept.
      if (!LiesOver(*surface, second->Value(middle)))
        builder.UpdateEdge(copy, first, surface, TopLoc_Location(), tolerance);
      else if (!LiesOver(*surface, first->Value(middle)))
        builder.UpdateEdge(copy, second, surface, TopLoc_Location(), tolerance);
      else
        builder.UpdateEdge(copy, first, second, surface, TopLoc_Location(), tolerance);
    } else if (carried->IsCurveOnSurface()) {
      // Curves in parameters are not moved: the surface moves beneath them and keeps its
      // parameters.
      builder.UpdateEdge(copy, Unwrap(carried->PCurve()), Place(carried->Surface(), at), TopLoc_Location(), tolerance);
    } else {
      // Polygons and notes on continuity between faces are not carried over.
      continue;
    }
    // A range is set on a curve that the edge already has, so this follows UpdateEdge. Place gives
    // the same surface again, which is how the builder finds the curve.
    if (const auto ranged = Handle(BRep_GCurve)::DownCast(carried);
        carried->IsCurve3D() && !carried->Curve3D().IsNull())
      builder.Range(copy, ranged->First(), ranged->Last(), true);
    else if (carried->IsCurveOnSurface())
      builder.Range(copy, Place(carried->Surface(), at), TopLoc_Location(), ranged->First(), ranged->Last());
  }
  // Whether the curves agree in range and parameter is taken over as the old edge states it, not
  // measured anew.
  builder.SameRange(copy, BRep_Tool::SameRange(edge));
  builder.SameParameter(copy, BRep_Tool::SameParameter(edge));
  builder.Degenerated(copy, BRep_Tool::Degenerated(edge));
  for (TopoDS_Iterator vertex(from, false, true); vertex.More(); vertex.Next())
    builder.Add(copy, Copy(vertex.Value()));
  copy.Closed(from.Closed());
  return copy;
}

TopoDS_Shape VEXShapeCopier::BuildFace(const TopoDS_Shape& from) {
  const TopoDS_Face face = TopoDS::Face(from);
  TopLoc_Location at;
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face, at);
  BRep_Builder builder;
  TopoDS_Face copy;
  builder.MakeFace(copy, Place(surface, at), BRep_Tool::Tolerance(face));
  // The edges below ask Place for the same surface and location, so their curves are found on this
  // very face.
  for (TopoDS_Iterator wire(from, false, true); wire.More(); wire.Next())
    builder.Add(copy, Copy(wire.Value()));
  builder.NaturalRestriction(copy, BRep_Tool::NaturalRestriction(face));
  return copy;
}

// Looks up geometry by its handle and location, and makes it at the first question. What Replace
// has put in is found here and handed back as it is.
template <class Kind>
Handle(Kind) VEXShapeCopier::Place(const Handle(Kind) & from, const TopLoc_Location& at, Copies<Kind>& copies) const {
  Handle(Kind)& to = copies[{from, at}];
  if (to.IsNull()) {
    // Read from right to left: first to its location, then the move of the whole copy.
    const gp_Trsf move = _move * at.Transformation();
    to = Unwrap(from);
    if (move.Form() != gp_Identity || (_geometry == Geometry::Copy && to == from))
      to = Handle(Kind)::DownCast(to->Transformed(move));
  }
  return to;
}
