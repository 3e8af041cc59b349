/*
 * Gives cells the kernel shapes they stand for and reports what a kernel algorithm did to them. A
 * request for a cell's shape compares its change count with the one last written; if they differ,
 * Write refills the same TShape and asks for the shapes of the borders in turn, from volume down
 * to vertex. As the TShape stays the same, the factory can lead from a shape back to its cell,
 * which VEXReportHistory needs to turn history into journal orders. Domains get a new container at
 * each request, around the shared shapes of their cells.
 */
#include "VEXKernelBridge.h"

#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_TFace.hxx>
#include <BRep_TVertex.hxx>
#include <BRep_Tool.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Solid.hxx>

#include <algorithm>
#include <array>
#include <set>

#include "VEXCellHistory.h"
#include "VEXCurvesInSpace.h"
#include "VEXEdgeParts.h"
#include "VEXPartTolerance.h"

namespace {

// From cells to shapes.

constexpr TopAbs_ShapeEnum kinds[] = {TopAbs_VERTEX, TopAbs_EDGE, TopAbs_FACE, TopAbs_SOLID};

/// Cells that were made by hand cost no kernel call until a shape is needed.
TopoDS_Shape NeedShape(const VEXCell& cell) {
  // The dimension is the index, so 2 gives TopAbs_FACE; it must lie between 0 and 3.
  const TopAbs_ShapeEnum kind = kinds[cell.GetDimension()];
  if (cell.GetShape().Get())
    return VEXShapeOf(cell.GetShape(), kind);
  TopoDS_Shape made;
  if (kind == TopAbs_VERTEX)
    made.TShape(new BRep_TVertex);
  else if (kind == TopAbs_EDGE)
    made.TShape(new BRep_TEdge);
  else if (kind == TopAbs_FACE)
    made.TShape(new BRep_TFace);
  else
    made.TShape(new TopoDS_TSolid);
  auto& changed = const_cast<VEXCell&>(cell);
  changed.SetShape(VEXKernelRef(made.TShape().get()));
  // The new shape is still empty; 0 says that no state of the cell has been written into it.
  changed.ShapeSeen() = 0;
  // From here on VEXKnownCell finds this cell by its TShape, also when an algorithm hands the
  // shape back.
  if (VEXGeoFactory* home = cell.GetHome())
    home->Adopt(&changed, made.TShape().get());
  return VEXShapeOf(cell.GetShape(), kind);
}

// The copy shares its TShape with the caller's shape, so the parts vanish there too. They are
// gathered first because removal would upset a running iterator, and the shape is set free because
// the kernel refuses to change a frozen one.
void RemoveParts(TopoDS_Shape shape) {
  std::vector<TopoDS_Shape> parts;
  for (TopoDS_Iterator part(shape, false, false); part.More(); part.Next())
    parts.push_back(part.Value());
  shape.Free(true);
  for (const TopoDS_Shape& part : parts)
    BRep_Builder().Remove(shape, part);
}

/// The vertex reaches the ends of its edges, unless they lie elsewhere.
void Write(const VEXVertex& cell, const TopoDS_Shape& shape) {
  // The tolerance is first set outright and then only raised, so the order of the edges does not
  // matter.
  const auto vertex = Handle(BRep_TVertex)::DownCast(shape.TShape());
  const VEXMathPoint point = cell.GetMathPoint();
  vertex->Pnt(VEXToKernel(point));
  vertex->Tolerance(cell.GetTolerance());
  vertex->Modified(true);
  for (const VEXCell* user : cell.GetUserCells()) {
    const auto* edge = static_cast<const VEXEdge*>(user);
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    // A closed edge is tested at both ends. A gap within the resolution widens the tolerance to
    // just above it; a larger one is left alone, since there the curve does not end at this
    // vertex.
    for (const auto& [other, param] : {std::pair(edge->GetStartVertex(), start), std::pair(edge->GetEndVertex(), end)})
      if (other == &cell && edge->GetCurve())
        if (const double gap = edge->GetCurve()->EvalPoint(param).DistanceTo(point);
            gap <= VEXToleranceOf(&cell).GetResolution())
          vertex->UpdateTolerance(gap + 1e-9);
    // Only an edge whose shape is up to date has a tolerance worth reading. One that is written
    // later raises its vertices itself, at the end of its own Write.
    if (edge->GetShape().Get() && edge->ShapeSeen() == edge->GetChangeCount())
      vertex->UpdateTolerance(BRep_Tool::Tolerance(TopoDS::Edge(VEXShapeOf(edge->GetShape(), TopAbs_EDGE))));
  }
}

/// The tip of a cone, say.
bool IsPinched(const VEXEdge& cell, double low, double high) {
  // A pinched edge starts and ends at one vertex, has no kernel curve in space and stays at that
  // point throughout.
  const VEXEdgeCurve* curve = cell.GetCurve();
  if (cell.GetStartVertex() != cell.GetEndVertex() || !VEXKernelCurve(curve).IsNull())
    return false;
  const VEXMathPoint point = cell.GetStartVertex()->GetMathPoint();
  // Five samples stand for the whole range: from 0 to 2 they lie at 0, 0.42, 1, 1.66 and 2. The
  // uneven ones expose a loop that merely returns to its vertex halfway.
  return std::ranges::all_of(std::array{0.0, 0.21, 0.5, 0.83, 1.0}, [&](double ratio) {
    return curve->EvalPoint({low + ratio * (high - low), 0, 0}).DistanceTo(point) <=
           VEXToleranceOf(&cell).GetResolution();
  });
}

/// Answers on how many surfaces an edge has curves.
std::size_t WriteCurvesOnSurfaces(const VEXEdge& cell, const TopoDS_Edge& edge, double low, double high) {
  const VEXEdgeCurve* curve = cell.GetCurve();
  BRep_Builder builder;
  std::set<const VEXSurface*> carried;
  for (VEXCurve* member = curve->GetNext(); member; member = curve->GetNext(member)) {
    // Members that are no curves on a surface are passed over, and a surface is handled once even
    // if two members lie on it, as on a seam.
    const auto* one = dynamic_cast<VEXPCurve*>(member);
    if (!one || !carried.insert(one->GetSurface()).second)
      continue;
    const Handle(Geom_Surface) surface = VEXKernelSurface(one->GetSurface());
    const VEXPCurve *forwards = cell.FindCurve(one->GetSurface(), true),
                    *backwards = cell.FindCurve(one->GetSurface(), false);
    // Off a seam both directions give the same curve. On a seam the kernel wants both in one call,
    // the one for the forward edge first.
    if (forwards == backwards)
      builder.UpdateEdge(edge, VEXKernelCurve2d(forwards), surface, TopLoc_Location(), cell.GetTolerance());
    else
      builder.UpdateEdge(edge, VEXKernelCurve2d(forwards), VEXKernelCurve2d(backwards), surface, TopLoc_Location(),
                         cell.GetTolerance());
    builder.Range(edge, surface, TopLoc_Location(), low, high);
  }
  return carried.size();
}

// Rebuilds the edge in its old TShape: ends first, then curves on surfaces, then the curve in
// space, then range and tolerances. Without a curve it throws before anything is changed.
void Write(const VEXEdge& cell, const TopoDS_Shape& shape) {
  const VEXEdgeCurve* curve = cell.GetCurve();
  if (!curve)
    throw VEXError("This edge has no curve");
  const TopoDS_Edge edge = TopoDS::Edge(shape);
  const auto written = Handle(BRep_TEdge)::DownCast(edge.TShape());
  RemoveParts(edge);
  // Adding a curve leaves those on other surfaces in place, so old ones have to go first.
  written->ChangeCurves().Clear();
  // Set directly because the builder's updates can only raise a tolerance, never lower it.
  written->Tolerance(cell.GetTolerance());
  written->SameRange(true);
  written->SameParameter(true);
  BRep_Builder builder;
  const bool along = cell.GetSense() > 0;
  // The kernel's forward vertex belongs at the low parameter. With sense 1 that is the start
  // vertex, with sense -1 the end vertex.
  const VEXVertex* ends[] = {cell.GetStartVertex(), cell.GetEndVertex()};
  // A second handle on the same TShape, as Add needs one that is not const.
  TopoDS_Shape whole = edge;
  builder.Add(whole, VEXShape(ends[along ? 0 : 1]).Oriented(TopAbs_FORWARD));
  builder.Add(whole, VEXShape(ends[along ? 1 : 0]).Oriented(TopAbs_REVERSED));

  const auto [low, high] = VEXRangeOf(&cell);
  const std::size_t surfaces = WriteCurvesOnSurfaces(cell, edge, low, high);
  const bool isPinched = IsPinched(cell, low, high);
  written->Degenerated(isPinched);
  const Handle(Geom_Curve) space = VEXKernelCurve(curve);
  if (isPinched) {
    builder.UpdateEdge(edge, Handle(Geom_Curve)(), cell.GetTolerance()); // without it the kernel finds it faulty
  } else if (!space.IsNull()) {
    builder.UpdateEdge(edge, space, cell.GetTolerance());
  } else {
    // With curves on surfaces only, one in space is derived from the first member, and its
    // distance from that member becomes the tolerance.
    const auto run = VEXCurvesInSpace::Find(static_cast<VEXPCurve*>(curve->GetNext()), low, high);
    builder.UpdateEdge(edge, run.curve, run.distance);
  }
  // This reaches just the curves that the edge already has, so it must come after they are added.
  builder.Range(edge, low, high);
  // Counts the curves that were given independently: two surfaces without a curve in space make 2
  // and need matching, one surface alone makes 1 and does not. The flag is cleared because the
  // kernel skips edges that carry it.
  if (!isPinched && surfaces + !space.IsNull() > 1) {
    builder.SameParameter(edge, false);
    BRepLib::SameParameter(edge, std::max(1e-5, cell.GetTolerance()));
  }
  // A vertex must be at least as tolerant as its edges. The value is read from the edge again
  // because matching the curves may have raised it.
  for (const VEXVertex* end : ends)
    builder.UpdateVertex(TopoDS::Vertex(VEXShapeOf(end->GetShape(), TopAbs_VERTEX)), BRep_Tool::Tolerance(edge));
}

/// Whether a face has the borders of its surface, which spares the kernel to look for them.
bool IsWhole(const VEXFace& cell) {
  if (cell.GetNumberOfDomains() != 1)
    return false;
  VEXSurLimits limits;
  cell.GetSurface()->GetLimits(limits);
  double low[2], high[2];
  limits.GetExtremities(low[0], low[1], high[0], high[1]);
  // Both ends must lie on the same bound. With limits 0 to 1 in both directions, (0,0) to (1,0)
  // passes through v = 0, while the diagonal (0,0) to (1,1) fails. The margin scales with the
  // width of the limits.
  const auto isOnBound = [&](const VEXSurParam& a, const VEXSurParam& b) {
    const double from[] = {a.GetU(), a.GetV()}, to[] = {b.GetU(), b.GetV()};
    for (const int i : {0, 1})
      for (const double bound : {low[i], high[i]})
        if (std::max(std::abs(from[i] - bound), std::abs(to[i] - bound)) <= 1e-9 * (high[i] - low[i]))
          return true;
    return false;
  };
  // Only straight lines count, as their two ends vouch for all points between; any other border
  // makes the answer no.
  return std::ranges::all_of(cell.GetBorders(), [&](const VEXCellIterator::Entry& border) {
    VEXCrvParam start, end;
    VEXSurParam from, to;
    const auto* on = dynamic_cast<VEXPLine*>(static_cast<VEXEdge*>(border.cell)->GetPCurve(&cell, 0, &start, &end));
    if (!on)
      return false;
    on->EvalParam(start, from);
    on->EvalParam(end, to);
    return isOnBound(from, to);
  });
}

void Write(const VEXFace& cell, const TopoDS_Shape& shape) {
  const TopoDS_Face face = TopoDS::Face(shape);
  // A triangulation belongs to the old surface and would otherwise outlive it.
  BRepTools::Clean(face);
  RemoveParts(face);
  const auto written = Handle(BRep_TFace)::DownCast(face.TShape());
  written->Surface(VEXKernelSurface(cell.GetSurface()));
  // Cells carry shapes without location, so the surface is used where it lies.
  written->Location(TopLoc_Location());
  written->Tolerance(cell.GetTolerance());
  written->NaturalRestriction(IsWhole(cell));
  TopoDS_Shape whole = face;
  for (int i = 1; i <= cell.GetNumberOfDomains(); ++i) { // orientations in a loop count against the face's sense
    const TopoDS_Shape loop = VEXShape(cell.GetDomain(i));
    BRep_Builder().Add(whole, VEXSenseOf(&cell) < 0 ? loop.Reversed() : loop);
  }
}

// The solid is a copy of the handle, but its TShape is that of the cell, so the shells end up
// there.
void Write(const VEXVolume& cell, TopoDS_Shape solid) {
  RemoveParts(solid);
  for (const VEXDomain* shell : cell.GetShells())
    BRep_Builder().Add(solid, VEXShape(shell));
}

// Zero counts as forward.
TopAbs_Orientation Turn(int orientation) { return orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD; }

} // namespace

// Vertices and volumes have no sense of their own and answer 1, which leaves products with it
// unchanged.
short VEXSenseOf(const VEXCell* cell) {
  short sense = 1;
  if (const auto* edge = dynamic_cast<const VEXEdge*>(cell))
    sense = edge->GetSense();
  else if (const auto* face = dynamic_cast<const VEXFace*>(cell))
    face->GetSurface(&sense);
  return sense;
}

// Wraps the TShape without writing to it, so after a change of the cell the result can lag behind;
// VEXShape brings it up to date.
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

TopoDS_Shape VEXShape(const VEXCell* cell) {
  return VEXGuard([&]() -> TopoDS_Shape {
    const TopoDS_Shape shape = NeedShape(*cell);
    const std::uint64_t now = cell->GetChangeCount();
    // Equal counts mean that the shape already shows the cell as it is now.
    if (cell->ShapeSeen() == now)
      return shape;
    if (const auto* edge = dynamic_cast<const VEXEdge*>(cell))
      Write(*edge, shape);
    else if (const auto* face = dynamic_cast<const VEXFace*>(cell))
      Write(*face, shape);
    else if (const auto* volume = dynamic_cast<const VEXVolume*>(cell))
      Write(*volume, shape);
    else
      Write(static_cast<const VEXVertex&>(*cell), shape);
    cell->ShapeSeen() = now; // only now: what can't be written throws again the next time
    return shape;
  });
}

// Builds a wire for dimension 1, a shell for 2 and a compound for any other. The container is new
// at each call, but the cells inside keep their TShapes.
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
      // The domain's orientation counts against the cell, the kernel's against the geometry. So -1
      // in the domain and a sense of -1 give 1, which is forward.
      builder.Add(all, VEXShape(cell).Oriented(Turn(domain->GetCellOrientation(i) * VEXSenseOf(cell))));
    }
    return all;
  });
}

// A single domain comes without a compound around it.
TopoDS_Shape VEXShape(const VEXBody* body) {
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
  // Shapes that no cell stands for are dropped, and so are cells outside the result when there is
  // one.
  const auto known = [&](const TopoDS_Shape& shape) -> VEXCell* {
    VEXCell* cell = VEXKnownCell(factory, shape);
    return cell && (!result || cell->BelongsTo(result)) ? cell : nullptr;
  };
  VEXCellHistory made;
  // A cell that several inputs share is reported once.
  std::set<VEXCell*> done;
  // Faces come first, then edges, then vertices; volumes are not reported.
  for (const VEXBody* input : inputs)
    for (int dimension = 2; dimension >= 0; --dimension) {
      VEXListPtrVEXCell cells;
      input->GetAllCells(cells, dimension);
      for (VEXCell* cell : cells) {
        if (!done.insert(cell).second)
          continue;
        const TopoDS_Shape shape = VEXShape(cell);
        // Gathered before anything is noted, because the number decides the kind: one successor
        // makes a modification, two make two orders of division.
        std::vector<VEXCell*> modified;
        for (const TopoDS_Shape& next : history->Modified(shape))
          if (VEXCell* to = known(next); to && to != cell && !std::count(modified.begin(), modified.end(), to))
            modified.push_back(to);
        for (VEXCell* to : modified)
          made.Note(modified.size() > 1 ? VEXHDKJournal::Division : VEXHDKJournal::Modification, cell, to);
        for (const TopoDS_Shape& next : history->Generated(shape))
          if (VEXCell* to = known(next); to && to != cell)
            made.Note(VEXHDKJournal::Creation, cell, to);
        // A cell that is still in the result counts as kept, whatever the history says; deletion
        // needs a removed shape without any known successor.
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
  // Last, when every cell and border has been noted; deletions went to the journal directly and
  // stand before these.
  made.Write(journal);
}
