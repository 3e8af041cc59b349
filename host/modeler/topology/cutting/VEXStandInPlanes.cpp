#include "VEXStandInPlanes.h"

#include <BRepBuilderAPI_Transform.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <GeomProjLib.hxx>
#include <Geom_BSplineSurface.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <gp_Quaternion.hxx>

#include "VEXFlatFaces.h"
#include "VEXKernelBridge.h"

Handle(Geom_Plane) VEXStandInPlanes::Find(const Handle(Geom_Surface) & surface) {
  if (const auto plane = Handle(Geom_Plane)::DownCast(surface); !plane.IsNull())
    return plane;
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface);
  if (spline.IsNull() || spline->NbUPoles() != 2 || spline->NbVPoles() != 2)
    return {};
  const gp_Pnt corners[] = {spline->Pole(1, 1), spline->Pole(2, 1), spline->Pole(2, 2), spline->Pole(1, 2)};
  const gp_Vec normal = gp_Vec(corners[0], corners[2]).Crossed(gp_Vec(corners[1], corners[3]));
  if (normal.Magnitude() <= gp::Resolution())
    return {};
  const gp_Pln plane(corners[0], gp_Dir(normal));
  for (int i = 0; i < 4; ++i) {
    const gp_Pnt &corner = corners[i], &next = corners[(i + 1) % 4], &last = corners[(i + 2) % 4];
    if (plane.Distance(corner) > Precision::Confusion() ||
        gp_Vec(corner, next).Crossed(gp_Vec(next, last)).Dot(normal) <= 0)
      return {};
  }
  return new Geom_Plane(plane);
}

TopoDS_Shape VEXStandInPlanes::ReplaceSheets(const TopoDS_Shape& shape, BRepTools_History& history) {
  const Handle(BRepTools_ReShape) change = new BRepTools_ReShape;
  TopTools_IndexedMapOfShape faces;
  TopExp::MapShapes(shape, TopAbs_FACE, faces);
  const std::size_t before = _planes.size();
  for (int i = 1; i <= faces.Extent(); ++i) {
    const TopoDS_Face face = TopoDS::Face(faces(i).Oriented(TopAbs_FORWARD));
    TopLoc_Location location;
    const Handle(Geom_Surface) sheet = BRep_Tool::Surface(face, location);
    const Handle(Geom_Plane) plane = location.IsIdentity() ? Find(sheet) : nullptr;
    if (plane.IsNull() || plane == sheet)
      continue;
    TopoDS_Face flat;
    BRep_Builder().MakeFace(flat, plane, BRep_Tool::Tolerance(face));
    for (TopoDS_Iterator border(face); border.More(); border.Next())
      BRep_Builder().Add(flat, border.Value());
    change->Replace(face, flat);
    _planes.push_back({plane, sheet});
  }
  if (_planes.size() == before)
    return shape;
  const TopoDS_Shape replaced = change->Apply(shape);
  history.Merge(change->History());
  return replaced;
}

namespace {

/// The least that brings one plane onto another one.
gp_Trsf MoveOnto(const VEXMathPlane& from, const VEXMathPlane& to) {
  const VEXMathPoint origin = from.GetOrigin();
  VEXMathVector normal = to.GetNormal();
  if (normal * from.GetNormal() < 0)
    normal = -normal;
  gp_Trsf turn, move;
  turn.SetRotation(gp_Quaternion(VEXToKernel(VEXMathVector(from.GetNormal())), VEXToKernel(normal)));
  const gp_Pnt pivot = VEXToKernel(origin);
  move.SetTranslation(gp_Vec(pivot.Transformed(turn), VEXToKernel(to.Project(origin))));
  return move * turn;
}

bool StandsAlone(const VEXFace& face, const VEXBody* body) {
  return std::ranges::all_of(face.GetBorders(), [body](const VEXCellIterator::Entry& border) {
    VEXListPtrVEXCell users;
    border.cell->GetUsers(body, users);
    return users.Size() == 1;
  });
}

} // namespace

TopoDS_Shape VEXStandInPlanes::LayOnFaces(const TopoDS_Shape& planes, const VEXBody* ofPlanes, const VEXBody* cut,
                                          double near, BRepTools_History& history) {
  const VEXFlatFaces flat(cut);
  const Handle(BRepTools_ReShape) change = new BRepTools_ReShape;
  const std::size_t before = _planes.size();
  VEXListPtrVEXCell faces;
  ofPlanes->GetAllCells(faces, 2);
  for (const VEXCell* cell : faces) {
    const auto& face = static_cast<const VEXFace&>(*cell);
    const auto* own = dynamic_cast<const VEXPlane*>(face.GetSurface());
    const auto other = own ? flat.Find(own->GetMathPlane(), near) : std::nullopt;
    if (!other || !StandsAlone(face, ofPlanes))
      continue;
    const TopoDS_Shape shape = VEXShape(&face);
    const TopoDS_Face moved =
        TopoDS::Face(BRepBuilderAPI_Transform(shape, MoveOnto(own->GetMathPlane(), other->plane), true).Shape());
    change->Replace(shape, moved);
    _planes.push_back(
        {Handle(Geom_Plane)::DownCast(BRep_Tool::Surface(moved)), VEXKernelSurface(own), other->distance});
  }
  if (_planes.size() == before)
    return planes;
  const TopoDS_Shape replaced = change->Apply(planes);
  history.Merge(change->History());
  return replaced;
}

void VEXStandInPlanes::Return(const TopoDS_Edge& edge) const {
  double low, high;
  const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, low, high);
  for (const StandIn& one : _planes) {
    const auto& carried = Handle(BRep_TEdge)::DownCast(edge.TShape())->Curves();
    if (std::none_of(carried.begin(), carried.end(),
                     [&](const auto& on) { return on->IsCurveOnSurface() && on->Surface() == one.plane; }))
      continue;
    const double tolerance = std::max(BRep_Tool::Tolerance(edge), one.distance);
    BRep_Builder().UpdateEdge(edge, Handle(Geom2d_Curve)(), one.plane, TopLoc_Location(), tolerance);
    if (const Handle(Geom2d_Curve) on = GeomProjLib::Curve2d(curve, low, high, one.replaced); !on.IsNull())
      BRep_Builder().UpdateEdge(edge, on, one.replaced, TopLoc_Location(), tolerance);
    BRep_Builder().Range(edge, low, high);
  }
}
