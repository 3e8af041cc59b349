/*
 * Turns cells into kernel shapes and kernel histories into journal entries. A cell keeps its shape
 * and a mark of the change count for which it was written; VEXShape brings the shape up to date
 * when the count has moved on, borders before what they bound. Domains and bodies are put together
 * anew on each call from the shapes of their cells. VEXReportHistory goes the other way and finds
 * the result cells that the kernel made from input cells.
 */
#include "VEXKernelBridge.h"

#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_CurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_TFace.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Line.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Solid.hxx>

#include <algorithm>
#include <set>

#include "VEXCellHistory.h"
#include "VEXEdgeParts.h"

namespace {

// The tolerance written into shapes made here; steps that approximate a curve use 1e-5 instead.
constexpr double precision = 1e-7;

// From cells to shapes.

/// The exact curve in space of a p-curve that runs along an isoparametric line, with its parameters; null otherwise.
Handle(Geom_Curve) IsoCurve(const Handle(Geom2d_Curve) & on, const Handle(Geom_Surface) & surface) {
  const auto line = Handle(Geom2d_Line)::DownCast(on);
  // Other curves and surfaces give null, and the caller then has a curve approximated.
  if (!line || !surface->IsKind(STANDARD_TYPE(Geom_BSplineSurface)))
    return {};
  const gp_Dir2d d = line->Direction();
  const gp_Pnt2d p = line->Location();
  const bool alongV = std::abs(d.X()) < 1e-12, alongU = std::abs(d.Y()) < 1e-12;
  if (!alongU && !alongV)
    return {};
  const Handle(Geom_BSplineCurve) iso =
      Handle(Geom_BSplineCurve)::DownCast(alongV ? surface->UIso(p.X()) : surface->VIso(p.Y()));
  if (!iso)
    return {};
  const double origin = alongV ? p.Y() : p.X(), first = iso->FirstParameter(), last = iso->LastParameter();
  const bool backwards = (alongV ? d.Y() : d.X()) < 0;
  // Reversing and shifting do no harm to the surface, because the isoparametric curve is a new
  // object.
  if (backwards)
    iso->Reverse(); // t becomes first + last - t
  TColStd_Array1OfReal knots = iso->Knots();
  // Makes the parameter that of the line, which counts from its location. Backwards with knots
  // from 0 to 10 and origin 3, the point at 1 has 9 after reversing and 9 + 3 - 10 = 2 now, just
  // as the line reaches 3 - 2 = 1 at t = 2.
  for (double& knot : knots)
    knot += backwards ? origin - first - last : -origin;
  iso->SetKnots(knots);
  return Handle(Geom_Curve)(iso);
}

// Moves the vertices to where the curve now ends. A vertex whose tolerance still covers that point
// stays as it is, and one without a shape is left out.
void FollowVertices(const TopoDS_Edge& edge, const VEXEdge& cell) {
  BRep_Builder builder;
  VEXCrvParam start, end;
  cell.GetParams(start, end);
  const VEXEdgeCurve* curve = cell.GetCurve();
  for (const auto& [vertex, param] : {std::pair(cell.GetStartVertex(), start), std::pair(cell.GetEndVertex(), end)})
    if (vertex->GetShape().Get()) {
      const TopoDS_Vertex shape = TopoDS::Vertex(VEXShapeOf(vertex->GetShape(), TopAbs_VERTEX));
      const gp_Pnt point = VEXToKernel(curve->EvalPoint(param));
      if (point.Distance(BRep_Tool::Pnt(shape)) > BRep_Tool::Tolerance(shape))
        builder.UpdateVertex(shape, point, std::max(precision, BRep_Tool::Tolerance(edge)));
    }
}

/// The shape of an edge ends in the vertices that the cell has now.
void ExchangeVertices(TopoDS_Edge edge, const VEXEdge& cell) {
  // The shape runs with rising parameter whatever the sense of the cell, so a reversed edge has
  // its end vertex at the low side.
  const bool along = cell.GetSense() > 0;
  const VEXVertex *atLow = along ? cell.GetStartVertex() : cell.GetEndVertex(),
                  *atHigh = along ? cell.GetEndVertex() : cell.GetStartVertex();
  TopoDS_Vertex first, last;
  TopExp::Vertices(edge, first, last);
  // A new edge has no vertices. Without the test for null, its missing vertex would equal a cell
  // vertex that has no shape yet, and none would be added.
  if (!first.IsNull() && first.TShape().get() == atLow->GetShape().Get() &&
      last.TShape().get() == atHigh->GetShape().Get())
    return;
  // Collected first, because removing vertices while iterating over them would upset the iterator.
  std::vector<TopoDS_Shape> former;
  for (TopoDS_Iterator vertex(edge); vertex.More(); vertex.Next())
    former.push_back(vertex.Value());
  // The kernel freezes a shape once it is part of another, and would refuse to change the vertices
  // of an edge that lies in a wire.
  edge.Free(true);
  BRep_Builder builder;
  for (const TopoDS_Shape& vertex : former)
    builder.Remove(edge, vertex);
  builder.Add(edge, VEXShape(atLow).Oriented(TopAbs_FORWARD));
  builder.Add(edge, VEXShape(atHigh).Oriented(TopAbs_REVERSED));
}

/// Edges that were made by hand cost no kernel call until a shape is needed.
void NeedShape(const VEXEdge& cell) {
  if (cell.GetShape().Get())
    return;
  TopoDS_Edge made;
  BRep_Builder().MakeEdge(made);
  auto& edge = const_cast<VEXEdge&>(cell);
  edge.SetShape(VEXKernelRef(made.TShape().get()));
  // Marks the empty edge as not yet written, so that Follow fills it in.
  edge.ShapeSeen() = 0;
  if (VEXGeoFactory* home = cell.GetHome())
    home->Adopt(&edge, made.TShape().get());
}

/// Writes the curves that an edge has on surfaces into its shape, and answers these surfaces.
std::vector<const VEXSurface*> FollowOnSurfaces(const TopoDS_Edge& edge, const VEXEdge& cell, double low, double high) {
  const VEXEdgeCurve* curve = cell.GetCurve();
  std::vector<const VEXSurface*> carried;
  // A surface may have two curves of the edge, as at a seam, but is listed once.
  for (VEXCurve* member = curve->GetNext(); member; member = curve->GetNext(member))
    if (const auto* on = dynamic_cast<VEXPCurve*>(member);
        on && !std::count(carried.begin(), carried.end(), on->GetSurface()))
      carried.push_back(on->GetSurface());
  if (carried.empty())
    return carried;
  // Former curves on surfaces go first, since the edge may have left some of these surfaces.
  // Removing moves the iterator on, hence no Next in that case.
  BRep_ListOfCurveRepresentation& all = Handle(BRep_TEdge)::DownCast(edge.TShape())->ChangeCurves();
  for (BRep_ListIteratorOfListOfCurveRepresentation it(all); it.More();)
    if (it.Value()->IsCurveOnSurface())
      all.Remove(it);
    else
      it.Next();
  BRep_Builder builder;
  for (const VEXSurface* on : carried) {
    const Handle(Geom_Surface) surface = VEXKernelSurface(on);
    const VEXPCurve *forwards = cell.FindCurve(on, true), *backwards = cell.FindCurve(on, false);
    // Two different curves for the two directions mean a seam, which the kernel stores as a pair
    // on one surface.
    if (forwards == backwards)
      builder.UpdateEdge(edge, VEXKernelCurve2d(forwards), surface, TopLoc_Location(), precision);
    else
      builder.UpdateEdge(edge, VEXKernelCurve2d(forwards), VEXKernelCurve2d(backwards), surface, TopLoc_Location(),
                         precision);
    builder.Range(edge, surface, TopLoc_Location(), low, high);
  }
  return carried;
}

/// Writes the curves of an edge, as they are now, into its shape.
void Follow(const VEXEdge& cell) {
  // The shape must exist before anything is compared. An edge without a curve keeps the empty one.
  NeedShape(cell);
  const VEXEdgeCurve* curve = cell.GetCurve();
  const std::uint64_t now = cell.GetChangeCount();
  if (!curve || cell.ShapeSeen() == now)
    return;
  // Set before the work starts: fetching the vertices below follows all edges that use them, this
  // one included, and the mark ends that circle.
  cell.ShapeSeen() = now;
  const TopoDS_Edge edge = TopoDS::Edge(VEXShapeOf(cell.GetShape(), TopAbs_EDGE));
  ExchangeVertices(edge, cell);
  BRep_Builder builder;
  const auto [low, high] = VEXRangeOf(&cell);
  const std::vector<const VEXSurface*> carried = FollowOnSurfaces(edge, cell, low, high);
  // A degenerated edge has no curve in space, so its curves on surfaces are all there is to write.
  if (BRep_Tool::Degenerated(edge))
    return;
  builder.SameRange(edge, true);
  // From exact to approximate: the edge's own curve in space, an isoparametric curve of the
  // surface, and last a curve computed from the one on the surface.
  if (const Handle(Geom_Curve) space = VEXKernelCurve(curve)) {
    builder.UpdateEdge(edge, space, precision);
  } else if (const Handle(Geom_Curve) iso = IsoCurve(VEXKernelCurve2d(curve), VEXKernelSurface(carried[0]))) {
    builder.UpdateEdge(edge, iso, precision);
  } else {
    // The former curve is taken away because BuildCurve3d does nothing for an edge that still has
    // one.
    builder.UpdateEdge(edge, Handle(Geom_Curve)(), precision);
    builder.SameParameter(edge, true);
    if (!BRepLib::BuildCurve3d(edge, 1e-5))
      throw VEXError("The curve of an edge could not follow its surface");
  }
  builder.Range(edge, low, high);
  // Several independent curves may differ in how they run through their parameters. The flag is
  // cleared because the kernel skips edges that claim to agree already. A single curve on a
  // surface with a space curve derived from it needs none of this.
  if (carried.size() > 1 || (carried.size() == 1 && VEXKernelCurve(curve))) {
    builder.SameParameter(edge, false);
    BRepLib::SameParameter(edge, 1e-5);
  }
  // Comes last, as the step before may have raised the tolerance of the edge, which the vertices
  // take over.
  FollowVertices(edge, cell);
}

/// Whether a shape is made of just the parts that domains list.
template <class Domains> bool HasParts(const TopoDS_Shape& shape, TopAbs_ShapeEnum kind, const Domains& domains) {
  // Compares the addresses of the shared data, sorted, so order and orientation play no part but
  // repetition does: a seam must appear twice on both sides.
  std::vector<const void*> had, has;
  for (TopExp_Explorer part(shape, kind); part.More(); part.Next())
    had.push_back(part.Current().TShape().get());
  for (const VEXDomain* domain : domains)
    for (int i = 1; i <= domain->GetNumberOfCells(); ++i)
      has.push_back(domain->GetCell(i)->GetShape().Get());
  std::sort(had.begin(), had.end());
  std::sort(has.begin(), has.end());
  return had == has;
}

/// The cell goes on with another shape.
void Exchange(const VEXCell& cell, const TopoDS_Shape& shape) {
  // The home factory is told as well, so that it can connect the new shape with this cell.
  auto& changed = const_cast<VEXCell&>(cell);
  changed.SetShape(VEXKernelRef(shape.TShape().get()));
  if (VEXGeoFactory* home = cell.GetHome())
    home->Adopt(&changed, shape.TShape().get());
}

void Follow(const VEXFace& cell) {
  // The borders are followed even if the face itself has not changed, for they have counts of
  // their own. It also gives each edge the shape that the comparison of parts below needs.
  for (const auto& border : cell.GetBorders())
    Follow(static_cast<const VEXEdge&>(*border.cell));
  const std::uint64_t now = cell.GetChangeCount();
  if (cell.ShapeSeen() == now)
    return;
  cell.ShapeSeen() = now;
  TopoDS_Face face = TopoDS::Face(VEXShapeOf(cell.GetShape(), TopAbs_FACE));
  std::vector<VEXLoop*> loops;
  for (int i = 1; i <= cell.GetNumberOfDomains(); ++i)
    loops.push_back(cell.GetDomain(i));
  // With other edges a new face is built from the surface and the loops. With the same ones the
  // shape keeps its identity and at most its surface is exchanged, so whatever refers to it
  // remains valid.
  if (!HasParts(face, TopAbs_EDGE, loops)) {
    face = TopoDS_Face();
    BRep_Builder().MakeFace(face, VEXKernelSurface(cell.GetSurface()), precision);
    for (const VEXLoop* loop : loops)
      BRep_Builder().Add(face, VEXShape(loop));
    Exchange(cell, face);
    return;
  }
  const Handle(Geom_Surface) surface = VEXKernelSurface(cell.GetSurface());
  if (Handle(BRep_TFace)::DownCast(face.TShape())->Surface() != surface)
    BRep_Builder().UpdateFace(face, surface, TopLoc_Location(), precision);
  // A triangulation stored in the face belongs to the former geometry.
  BRepTools::Clean(face);
}

/// A solid whose shells list other faces than before gets a new shape.
void Follow(const VEXVolume& cell) {
  for (const auto& face : cell.GetBorders())
    Follow(static_cast<const VEXFace&>(*face.cell));
  const std::uint64_t now = cell.GetChangeCount();
  if (cell.ShapeSeen() == now)
    return;
  cell.ShapeSeen() = now;
  // Faces that changed within the same shells need nothing here, since the solid refers to their
  // shapes. A face that got a new shape makes the comparison fail.
  if (HasParts(VEXShapeOf(cell.GetShape(), TopAbs_SOLID), TopAbs_FACE, cell.GetShells()))
    return;
  TopoDS_Solid solid;
  BRep_Builder().MakeSolid(solid);
  for (const VEXDomain* shell : cell.GetShells())
    BRep_Builder().Add(solid, VEXShape(shell));
  Exchange(cell, solid);
}

TopAbs_Orientation Turn(int orientation) { return orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD; }

} // namespace

// Tells whether a cell runs with its geometry or against it. Vertices and volumes have no such
// sense and count as 1.
short VEXSenseOf(const VEXCell* cell) {
  short sense = 1;
  if (const auto* edge = dynamic_cast<const VEXEdge*>(cell))
    sense = edge->GetSense();
  else if (const auto* face = dynamic_cast<const VEXFace*>(cell))
    face->GetSurface(&sense);
  return sense;
}

// Wraps the stored data without copying it: changes made through the answer reach every shape that
// shares it. The orientation is forward, and callers apply their own.
TopoDS_Shape VEXShapeOf(const VEXKernelRef& ref, TopAbs_ShapeEnum kind) {
  TopoDS_Shape shape;
  switch (kind) {
  case TopAbs_VERTEX:
    shape = TopoDS_Vertex();
    break;
  case TopAbs_EDGE:
    shape = TopoDS_Edge();
    break;
  case TopAbs_FACE:
    shape = TopoDS_Face();
    break;
  default:
    break;
  }
  shape.TShape(Handle(TopoDS_TShape)(static_cast<TopoDS_TShape*>(ref.Get())));
  shape.Orientation(TopAbs_FORWARD);
  return shape;
}

// The answer is forward, along the geometry; the sense of the cell is not in it and must be
// applied by whoever builds something from it.
TopoDS_Shape VEXShape(const VEXCell* cell) {
  return VEXGuard([&]() -> TopoDS_Shape {
    if (const auto* face = dynamic_cast<const VEXFace*>(cell)) {
      Follow(*face);
      return VEXShapeOf(cell->GetShape(), TopAbs_FACE);
    }
    if (const auto* edge = dynamic_cast<const VEXEdge*>(cell)) {
      Follow(*edge);
      return VEXShapeOf(cell->GetShape(), TopAbs_EDGE);
    }
    if (const auto* volume = dynamic_cast<const VEXVolume*>(cell)) {
      Follow(*volume);
      return VEXShapeOf(cell->GetShape(), TopAbs_SOLID);
    }
    const auto* vertex = static_cast<const VEXVertex*>(cell);
    if (!vertex->GetShape().Get()) { // vertices cost no kernel call until one is needed
      TopoDS_Vertex made;
      BRep_Builder().MakeVertex(made, VEXToKernel(vertex->GetMathPoint()), precision);
      const_cast<VEXVertex*>(vertex)->SetShape(VEXKernelRef(made.TShape().get()));
      if (VEXGeoFactory* home = vertex->GetHome())
        home->Adopt(const_cast<VEXVertex*>(vertex), made.TShape().get());
    }
    // A vertex takes its place from the edges that use it, so these go first. One without edges is
    // placed by its own point instead.
    for (const VEXCell* edge : vertex->GetUserCells())
      Follow(static_cast<const VEXEdge&>(*edge));
    const TopoDS_Vertex shape = TopoDS::Vertex(VEXShapeOf(vertex->GetShape(), TopAbs_VERTEX));
    if (vertex->GetUserCells().empty())
      BRep_Builder().UpdateVertex(shape, VEXToKernel(vertex->GetMathPoint()), precision);
    return shape;
  });
}

TopoDS_Shape VEXShape(const VEXDomain* domain) {
  return VEXGuard([&]() -> TopoDS_Shape {
    BRep_Builder builder;
    TopoDS_Shape all;
    if (domain->GetDimension() == 1) {
      TopoDS_Wire wire;
      builder.MakeWire(wire);
      all = wire;
    } else if (domain->GetDimension() == 2) {
      TopoDS_Shell shell;
      builder.MakeShell(shell);
      all = shell;
    } else {
      TopoDS_Compound compound;
      builder.MakeCompound(compound);
      all = compound;
    }
    for (int i = 1; i <= domain->GetNumberOfCells(); ++i) {
      const VEXCell* cell = domain->GetCell(i);
      // The shape follows the geometry, so the orientation in the domain is multiplied by the
      // sense: a reversed edge used in reverse gives -1 * -1 = 1 and is added forward.
      builder.Add(all, VEXShape(cell).Oriented(Turn(domain->GetCellOrientation(i) * VEXSenseOf(cell))));
    }
    return all;
  });
}

TopoDS_Shape VEXShape(const VEXBody* body) {
  // A single domain is given bare, as a wire or a shell; a compound is made for several, and an
  // empty one for none.
  if (body->GetNumberOfDomains() == 1)
    return VEXShape(body->GetDomain(1));
  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeCompound(all);
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    builder.Add(all, VEXShape(body->GetDomain(i)));
  return all;
}

void VEXReportHistory(VEXHDKJournalList* journal, VEXGeoFactory* factory, const std::vector<const VEXBody*>& inputs,
                      const VEXBody* result, const Handle(BRepTools_History) & history) {
  if (!journal || history.IsNull())
    return;
  // Shapes without a cell, or with one outside the result, are passed over. Without a result any
  // cell that the factory knows will do.
  const auto known = [&](const TopoDS_Shape& shape) -> VEXCell* {
    VEXCell* cell = VEXKnownCell(factory, shape);
    return cell && (!result || cell->BelongsTo(result)) ? cell : nullptr;
  };
  VEXCellHistory made;
  std::set<VEXCell*> done;
  for (const VEXBody* input : inputs)
    for (int dimension = 2; dimension >= 0; --dimension) {
      VEXListPtrVEXCell cells;
      input->GetAllCells(cells, dimension);
      for (VEXCell* cell : cells) {
        if (!done.insert(cell).second)
          continue;
        // The history is searched by shape, so this must still be the one that the kernel worked
        // on.
        const TopoDS_Shape shape = VEXShape(cell);
        std::vector<VEXCell*> modified;
        for (const TopoDS_Shape& next : history->Modified(shape))
          if (VEXCell* to = known(next); to && to != cell && !std::count(modified.begin(), modified.end(), to))
            modified.push_back(to);
        // One successor is a modification, two or more are a division, noted once for each.
        for (VEXCell* to : modified)
          made.Note(modified.size() > 1 ? VEXHDKJournal::Division : VEXHDKJournal::Modification, cell, to);
        for (const TopoDS_Shape& next : history->Generated(shape))
          if (VEXCell* to = known(next); to && to != cell)
            made.Note(VEXHDKJournal::Creation, cell, to);
        // A cell found in the result was kept, whatever else came of it. Deletion needs all three:
        // not in the result, no known successor, and removed according to the kernel.
        if (result && cell->BelongsTo(result))
          made.Keep(cell);
        else if (modified.empty() && history->IsRemoved(shape)) {
          VEXListPtrVEXGeometry gone;
          gone.Append(cell);
          journal->ReportDeletion(gone);
        }
      }
    }
  for (int i = 1; result && i <= result->GetNumberOfDomains(); ++i) // the kernel passes over some corners
    made.NoteBorders(result->GetDomain(i)->Collect(result->GetDomain(i)->GetDimension()));
  // Everything but the deletions was gathered until now, because the borders can be worked out
  // after all the other cells are noted.
  made.Write(journal);
}
