#include "VEXStandInPlanes.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <GeomProjLib.hxx>
#include <Geom_BSplineSurface.hxx>
#include <ShapeBuild_ReShape.hxx>
#include <ShapeUpgrade_ShapeDivideContinuity.hxx>
#include <TColStd_Array1OfReal.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <gp_Quaternion.hxx>

#include <ranges>

#include "VEXFlatFaces.h"
#include "VEXKernelBridge.h"

// A spline with two poles each way is spanned by its four corners, so testing these tells whether
// it is flat.
Handle(Geom_Plane) VEXStandInPlanes::Find(const Handle(Geom_Surface) & surface) {
  if (const auto plane = Handle(Geom_Plane)::DownCast(surface); !plane.IsNull())
    return plane;
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface);
  if (spline.IsNull() || spline->NbUPoles() != 2 || spline->NbVPoles() != 2)
    return {};
  // The poles are taken around the sheet, not row by row, so that neighbours in the array are
  // neighbours on its outline.
  const gp_Pnt corners[] = {spline->Pole(1, 1), spline->Pole(2, 1), spline->Pole(2, 2), spline->Pole(1, 2)};
  // The normal is the cross product of the diagonals. For a unit square these are (1, 1, 0) and
  // (-1, 1, 0), which gives (0, 0, 2): the same side as along u crossed with along v, so a face
  // put on the plane keeps its sides. It vanishes if all corners are on one line.
  const gp_Vec normal = gp_Vec(corners[0], corners[2]).Crossed(gp_Vec(corners[1], corners[3]));
  if (normal.Magnitude() <= gp::Resolution())
    return {};
  const gp_Pln plane(corners[0], gp_Dir(normal));
  for (int i = 0; i < 4; ++i) {
    const gp_Pnt &corner = corners[i], &next = corners[(i + 1) % 4], &last = corners[(i + 2) % 4];
    // Besides lying in the plane, the corners have to turn the same way all around. A sheet with a
    // corner bent inwards or with crossing sides would cover its plane differently from its
    // outline, so it gets no plane.
    if (plane.Distance(corner) > Precision::Confusion() ||
        gp_Vec(corner, next).Crossed(gp_Vec(next, last)).Dot(normal) <= 0)
      return {};
  }
  return new Geom_Plane(plane);
}

namespace {

gp_Vec GetNormal(const Adaptor3d_Surface& surface, double u, double v) { // of any length
  gp_Pnt point;
  gp_Vec alongU, alongV;
  surface.D1(u, v, point, alongU, alongV);
  // The length is kept on purpose: IsCreased reads from it how fast the parameters run.
  return alongU.Crossed(alongV);
}

/// Whether a face bends sharply, or its parameters change their pace. Knots alone don't tell: round outlines have them
/// without either.
bool IsCreased(const TopoDS_Face& face) {
  // Takes the places where the surface may be less than C1 and compares the normals just before
  // and just after them.
  const BRepAdaptor_Surface surface(face);
  const int alongU = surface.NbUIntervals(GeomAbs_C1), alongV = surface.NbVIntervals(GeomAbs_C1);
  // The sum is what counts here. A face beyond it is taken as smooth and stays whole.
  if (alongU + alongV > 100) // to part it would take seconds
    return false;
  TColStd_Array1OfReal us(1, alongU + 1), vs(1, alongV + 1);
  surface.UIntervals(us, GeomAbs_C1);
  surface.VIntervals(vs, GeomAbs_C1);
  const double aside = 5e-7, uAside = aside * (us.Last() - us.First()), vAside = aside * (vs.Last() - vs.First());
  // The product counts the pieces: 20 by 6 intervals pass the test above with 26, but would make
  // 120 pieces. Such a face is parted for a sharp bend, not for its pace.
  const bool isGrid = alongU * alongV > 100; // to part it for its pace alone would take seconds, too
  const auto bends = [&](double uBefore, double vBefore, double uAfter, double vAfter) {
    const gp_Vec before = GetNormal(surface, uBefore, vBefore), after = GetNormal(surface, uAfter, vAfter);
    const auto [shorter, longer] = std::minmax({before.Magnitude(), after.Magnitude()});
    // The cross product over both lengths is the sine of the angle, so the bend has to exceed
    // about 0.6 degrees. A pace changes if one normal is more than one and a half times as long as
    // the other, as with lengths 1 and 1.6.
    return before.Crossed(after).Magnitude() > 0.01 * shorter * longer || (!isGrid && longer > 1.5 * shorter);
  };
  // Three lines each way are probed, since a crease may fade out along its length. The loops leave
  // out the first and last limit, which have a neighbour on one side only.
  for (const double ratio : {0.1, 0.5, 0.9}) {
    const double u = std::lerp(us.First(), us.Last(), ratio), v = std::lerp(vs.First(), vs.Last(), ratio);
    for (int i = 2; i <= alongU; ++i)
      if (bends(us(i) - uAside, v, us(i) + uAside, v))
        return true;
    for (int i = 2; i <= alongV; ++i)
      if (bends(u, vs(i) - vAside, u, vs(i) + vAside))
        return true;
  }
  return false;
}

} // namespace

// The creased faces are divided in a compound of their own, and what came of them is then applied
// to the whole shape.
TopoDS_Shape VEXStandInPlanes::PartAtCreases(const TopoDS_Shape& shape, BRepTools_History& history) {
  TopoDS_Compound creased;
  BRep_Builder builder;
  builder.MakeCompound(creased);
  TopTools_IndexedMapOfShape faces;
  TopExp::MapShapes(shape, TopAbs_FACE, faces);
  for (int i = 1; i <= faces.Extent(); ++i)
    if (IsCreased(TopoDS::Face(faces(i))))
      builder.Add(creased, faces(i));
  if (creased.NbChildren() == 0)
    return shape;
  ShapeUpgrade_ShapeDivideContinuity division(creased);
  division.SetBoundaryCriterion(GeomAbs_C0); // borders stay whole
  division.SetPCurveCriterion(GeomAbs_C0);
  division.Perform();
  const TopoDS_Shape parts = division.Result();
  for (TopExp_Explorer edge(parts, TopAbs_EDGE); edge.More(); edge.Next()) // it forgets this
    if (BRep_Tool::SameParameter(TopoDS::Edge(edge.Current())))
      builder.SameRange(TopoDS::Edge(edge.Current()), true);
  // Nothing has been noted yet, neither in the list nor in the history, so the shape can still be
  // given back untouched.
  if (!BRepCheck_Analyzer(parts).IsValid()) // as happens to trimmed faces
    return shape;
  const Handle(ShapeBuild_ReShape) context = division.GetContext();
  // Every part remembers the surface of its whole face. As the parameters are the same, Return can
  // hand over curves without projecting them.
  for (TopoDS_Iterator whole(creased); whole.More(); whole.Next())
    for (TopExp_Explorer part(context->Apply(whole.Value()), TopAbs_FACE); part.More(); part.Next())
      _planes.push_back(
          {BRep_Tool::Surface(TopoDS::Face(part.Current())), BRep_Tool::Surface(TopoDS::Face(whole.Value())), 0, true});
  // Applied to the whole shape, so that faces next to a parted one take up its changed borders
  // too.
  const TopoDS_Shape parted = context->Apply(shape);
  history.Merge(context->History());
  return parted;
}

// Puts new faces on planes but keeps their borders, so neighbours go on sharing edges with them.
// The edges get no parameter curves here, as the kernel can do without them on planes.
TopoDS_Shape VEXStandInPlanes::ReplaceSheets(const TopoDS_Shape& shape, BRepTools_History& history) {
  const Handle(BRepTools_ReShape) change = new BRepTools_ReShape;
  TopTools_IndexedMapOfShape faces;
  TopExp::MapShapes(shape, TopAbs_FACE, faces);
  const std::size_t before = _planes.size();
  for (int i = 1; i <= faces.Extent(); ++i) {
    // The iterator below would pass the orientation of a reversed face on to its borders, so the
    // face is turned forward first.
    const TopoDS_Face face = TopoDS::Face(faces(i).Oriented(TopAbs_FORWARD));
    TopLoc_Location location;
    const Handle(Geom_Surface) sheet = BRep_Tool::Surface(face, location);
    // A face with a location is left alone: its sheet is given before that location is applied.
    // The next test also skips faces that are planes already.
    const Handle(Geom_Plane) plane = location.IsIdentity() ? Find(sheet) : nullptr;
    if (plane.IsNull() || plane == sheet)
      continue;
    TopoDS_Face flat;
    BRep_Builder().MakeFace(flat, plane, BRep_Tool::Tolerance(face));
    for (TopoDS_Iterator border(face); border.More(); border.Next())
      BRep_Builder().Add(flat, border.Value());
    change->Replace(face, flat);
    _planes.push_back({BRep_Tool::Surface(flat), sheet});
  }
  // The list may hold entries from earlier steps, so its growth is what counts, not whether it is
  // empty.
  if (_planes.size() == before)
    return shape;
  const TopoDS_Shape replaced = change->Apply(shape);
  history.Merge(change->History());
  return replaced;
}

namespace {

/// The least that brings one plane onto another one.
gp_Trsf MoveOnto(const VEXMathPlane& from, const VEXMathPlane& to) {
  // The turn goes about the world's origin and so carries the plane's origin along; the move then
  // takes it to its projection on the target. From z = 0 to z = 0.001 with its normal downwards,
  // the normal is flipped, nothing turns, and the shift is (0, 0, 0.001).
  const VEXMathPoint origin = from.GetOrigin();
  VEXMathVector normal = to.GetNormal();
  // A plane has no preferred side here. Without the flip, opposite normals would turn the face
  // over.
  if (normal * from.GetNormal() < 0)
    normal = -normal;
  gp_Trsf turn, move;
  turn.SetRotation(gp_Quaternion(VEXToKernel(VEXMathVector(from.GetNormal())), VEXToKernel(normal)));
  const gp_Pnt pivot = VEXToKernel(origin);
  move.SetTranslation(gp_Vec(pivot.Transformed(turn), VEXToKernel(to.Project(origin))));
  return move * turn;
}

/// Whether a surface runs together in a point of the plane, but for balls: beside that the kernel gets lost.
bool MeetsPole(const VEXMathPlane& plane, const VEXBody* cut, double near) {
  // Where a surface runs together, as at the tip of a cone, its face has a degenerated edge, whose
  // vertex is the pole.
  const auto isPole = [&](const TopoDS_Edge& border) {
    if (!BRep_Tool::Degenerated(border))
      return false;
    const VEXMathPoint pole = VEXFromKernel(BRep_Tool::Pnt(TopExp::FirstVertex(border)));
    return plane.Project(pole).DistanceTo(pole) <= near;
  };
  for (TopExp_Explorer face(VEXShape(cut), TopAbs_FACE); face.More(); face.Next())
    if (BRepAdaptor_Surface(TopoDS::Face(face.Current()), false).GetType() != GeomAbs_Sphere)
      for (TopExp_Explorer border(face.Current(), TopAbs_EDGE); border.More(); border.Next())
        if (isPole(TopoDS::Edge(border.Current())))
          return true;
  return false;
}

/// How far to move a plane along its normal: the kernel loses whole outlines where it runs exactly through a corner,
/// and the longest one where it runs through both ends of a border that bows a little out of it.
double FindWayAside(const VEXMathPlane& plane, const VEXBody* cut) {
  // Gives a signed distance, or 0 if the plane is to stay. Ordinary corners set a first choice,
  // borders along the plane override it, and a slightly bowed border decides at once.
  constexpr double near = 1e-5, aside = 2e-7, fartherAside = 5e-5;
  if (MeetsPole(plane, cut, near))
    return 0;
  const auto heightOf = [&](const VEXMathPoint& point) { return (point - plane.GetOrigin()) * plane.GetNormal(); };
  double way = 0;
  VEXListPtrVEXCell edges;
  cut->GetAllCells(edges, 1);
  for (const VEXCell* cell : edges) {
    const auto& edge = static_cast<const VEXEdge&>(*cell);
    const VEXMathPoint start = edge.GetStartVertex()->GetMathPoint(), end = edge.GetEndVertex()->GetMathPoint();
    const double heights[] = {heightOf(start), heightOf(end)};
    // The plane goes away from the corner: one at 3e-6 above it gives -2e-7, so that the corner is
    // then 3.2e-6 above. The first such corner decides, unless a border does below.
    for (const double height : heights)
      if (std::abs(height) <= near && way == 0)
        way = height > 0 ? -aside : aside;
    if (std::abs(heights[0]) > near || std::abs(heights[1]) > near)
      continue;
    VEXListPtrVEXCell faces;
    edge.GetUsers(cut, faces);
    // Just borders of a single face matter from here on; between two faces there is no outer side.
    if (faces.Size() != 1)
      continue;
    VEXMathPoint onBorder, inside;
    edge.GetCentre(onBorder);
    faces[1]->GetCentre(inside);
    const double bow = heightOf(onBorder), toFace = heightOf(inside) < 0 ? -1 : 1;
    // The whole border seems to lie in the plane, so this steps towards the face to cross it
    // instead of running along its rim.
    if (std::abs(bow) <= near)
      way = toFace * aside;
    else if (bow * toFace < 0 && std::abs(bow) < start.DistanceTo(end) / 30)
      return toFace * fartherAside;
  }
  return way;
}

/// Where a plane is to lie while it cuts a body: on a flat face that it hardly misses, else perhaps a little aside.
std::optional<VEXFlatFaces::Nearest> FindPlace(const VEXMathPlane& plane, const VEXFlatFaces& flat, const VEXBody* cut,
                                               double near) {
  // A near face comes first; stepping aside is tried if there is none. The distance returned is
  // without sign, since it serves as a tolerance later.
  if (const auto face = flat.Find(plane, near))
    return face;
  const double way = FindWayAside(plane, cut);
  if (way == 0)
    return {};
  return VEXFlatFaces::Nearest{{plane.GetOrigin() + way * plane.GetNormal(), plane.GetNormal()}, std::abs(way)};
}

// A face that shares a border can't be moved by itself without tearing its neighbour off.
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
    // Anything but a plane gives null here and is skipped below, before it is used.
    const auto* own = dynamic_cast<const VEXPlane*>(face.GetSurface());
    const auto other = own ? FindPlace(own->GetMathPlane(), flat, cut, near) : std::nullopt;
    if (!other || !StandsAlone(face, ofPlanes))
      continue;
    const TopoDS_Shape shape = VEXShape(&face);
    BRepBuilderAPI_Transform move(shape, MoveOnto(own->GetMathPlane(), other->plane), true);
    const TopoDS_Face moved = TopoDS::Face(move.Shape());
    // Replacing the face notes nothing about its borders, so they are noted by hand. The explorer
    // meets a vertex once for each edge at it, hence the test for an earlier entry.
    for (const TopAbs_ShapeEnum kind : {TopAbs_EDGE, TopAbs_VERTEX})
      for (TopExp_Explorer border(shape, kind); border.More(); border.Next())
        if (history.Modified(border.Current()).IsEmpty())
          history.AddModified(border.Current(), move.ModifiedShape(border.Current()));
    change->Replace(shape, moved);
    // The distance is kept because Return has to widen tolerances by it: the cut lies on the moved
    // plane, not on the one it goes back to.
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
  // If a plane replaced a part of a creased face, the list holds the part first and the plane
  // second. Backwards, the edge goes from the plane to the part and then to the whole face;
  // forwards it would stop at the part.
  for (const StandIn& one : std::views::reverse(_planes)) { // a plane may stand in for a part
    const auto& carried = Handle(BRep_TEdge)::DownCast(edge.TShape())->Curves();
    const auto own = std::find_if(carried.begin(), carried.end(), [&](const auto& on) {
      return on->IsCurveOnSurface() && on->Surface() == one.surface;
    });
    if (own == carried.end())
      continue;
    // The new curve has to be ready before the old one is removed below, as it may be that very
    // curve.
    const Handle(Geom2d_Curve) on =
        one.isPart ? (*own)->PCurve() : GeomProjLib::Curve2d(curve, low, high, one.replaced);
    const double tolerance = std::max(BRep_Tool::Tolerance(edge), one.distance);
    BRep_Builder().UpdateEdge(edge, Handle(Geom2d_Curve)(), one.surface, TopLoc_Location(), tolerance);
    if (!on.IsNull())
      BRep_Builder().UpdateEdge(edge, on, one.replaced, TopLoc_Location(), tolerance);
    BRep_Builder().Range(edge, low, high);
  }
}

void VEXStandInPlanes::Return(const TopoDS_Face& face) const {
  const auto one = std::ranges::find(_planes, BRep_Tool::Surface(face), &StandIn::surface);
  if (one == _planes.end())
    return;
  for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next())
    Return(TopoDS::Edge(edge.Current()));
  BRep_Builder().UpdateFace(face, one->replaced, TopLoc_Location(),
                            std::max(BRep_Tool::Tolerance(face), one->distance));
}
