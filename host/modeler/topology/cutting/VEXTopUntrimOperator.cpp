/*
 * Makes one face or edge that covers the whole underlying surface or curve of the given cells. Run
 * takes the faces of the body if it has some, and its edges only otherwise. All cells must share
 * their geometry; if not, _error becomes 1 and the result stays null. Where the geometry is
 * practically endless, the range of the given cells is used instead and _incomplete is set. With a
 * single face and a list of cells, only the loops that these cells belong to are removed.
 */
#include "VEXTopUntrimOperator.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRep_Builder.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXEdgeShapes.h"
#include "VEXKernelBridge.h"
#include "VEXNaturalRange.h"
#include "VEXNurbs.h"
#include "VEXPartTolerance.h"

namespace {

struct Range {
  double low, high;
};

/// The range of a surface without the margins that it hides, and in an endless direction that of some faces.
void FindRange(VEXSurface* surface, const VEXListPtrVEXCell& faces, Range& u, Range& v, bool& isEndless) {
  VEXSurLimits limits;
  surface->GetLimits(limits);
  // One extrapolated side is enough to go back to the initial limits in both directions.
  if (const auto* nurbs = dynamic_cast<VEXNurbsSurface*>(surface))
    for (int side = 0; side < 4; ++side)
      if (nurbs->IsExtrapolated(side)) {
        nurbs->GetInitialLimits(limits);
        break;
      }
  limits.GetExtremities(u.low, v.low, u.high, v.high);
  // Slightly below the model size, so that rounding does not hide an endless side: for a size of
  // 1000000 it is 999999.999. One end that reaches so far makes the direction endless.
  const double far = VEXToleranceOf(surface).GetModelSize() * (1 - 1e-9);
  const bool endless[] = {std::max(-u.low, u.high) >= far, std::max(-v.low, v.high) >= far};
  isEndless = endless[0] || endless[1];
  // Turned inside out, so that the first face sets both ends.
  Range boxes[] = {{VEXMathInfinite, -VEXMathInfinite}, {VEXMathInfinite, -VEXMathInfinite}};
  for (const VEXCell* face : faces) {
    static_cast<const VEXFace*>(face)->GetLimits(limits);
    double low[2], high[2];
    limits.GetExtremities(low[0], low[1], high[0], high[1]);
    for (int i = 0; i < 2; ++i)
      boxes[i] = {std::min(boxes[i].low, low[i]), std::max(boxes[i].high, high[i])};
  }
  // A cylinder can be endless along its axis only; its other direction then keeps the full range.
  if (endless[0])
    u = boxes[0];
  if (endless[1])
    v = boxes[1];
}

} // namespace

/// The loops of a face that none of the cells belongs to.
std::vector<VEXLoop*> VEXTopUntrimOperator::GetKeptLoops(const VEXFace* face) const {
  std::vector<VEXLoop*> kept;
  for (int i = 1; i <= face->GetNumberOfDomains(); ++i) {
    VEXLoop* loop = face->GetDomain(i);
    // Null entries in the list match no loop.
    if (std::none_of(_cells.begin(), _cells.end(),
                     [loop](const VEXCell* cell) { return cell && cell->BelongsTo(loop); }))
      kept.push_back(loop);
  }
  return kept;
}

void VEXTopUntrimOperator::UntrimFaces(const VEXListPtrVEXCell& faces) {
  auto* first = static_cast<VEXFace*>(faces[1]);
  short sense = 1;
  VEXSurface* surface = first->GetSurface(&sense);
  for (const VEXCell* face : faces)
    if (!surface->IsEqualTo(static_cast<const VEXFace*>(face)->GetSurface())) {
      _error = 1;
      return;
    }
  // For several faces, or without cells to remove, all loops go.
  const std::vector<VEXLoop*> kept =
      _cells.Size() > 0 && faces.Size() == 1 ? GetKeptLoops(first) : std::vector<VEXLoop*>();
  const bool isOutlineKept =
      std::any_of(kept.begin(), kept.end(), [](const VEXLoop* loop) { return loop->GetLocation() == 1; });
  VEXGuard([&] {
    TopoDS_Face face;
    // A kept outline bounds the face itself, so the face starts from the bare surface, without a
    // rectangle of edges. Otherwise the rectangle is the new outline, and the kept loops are holes
    // in it.
    if (isOutlineKept) {
      BRep_Builder().MakeFace(face, VEXKernelSurface(surface), 1e-7);
    } else {
      Range u, v;
      FindRange(surface, faces, u, v, _incomplete);
      BRepBuilderAPI_MakeFace made(VEXKernelSurface(surface), u.low, u.high, v.low, v.high, 1e-7);
      if (!made.IsDone())
        throw VEXError("The whole surface cannot be made a face");
      face = made.Face();
    }
    for (const VEXLoop* loop : kept)
      BRep_Builder().Add(face, VEXShape(loop));
    short orientation = 1; // as the first face stands in its shell
    for (int i = 1; i <= _body->GetNumberOfDomains(); ++i)
      if (const short here = _body->GetDomain(i)->GetCellOrientation(first); here != 0)
        orientation = here;
    // Both signs count: a face that stands reversed in its shell (-1) on a surface of sense -1
    // gives 1 and is made forward.
    SetResult(VEXBodyOf(GetFactory(), face.Oriented(orientation * sense < 0 ? TopAbs_REVERSED : TopAbs_FORWARD)));
    VEXCell* made = VEXKnownCell(GetFactory(), face);
    // Several faces may end in the same new one; each gets its own note.
    for (VEXCell* from : faces)
      _made.Note(VEXHDKJournal::Modification, from, made);
    _made.NoteBorders({made});
  });
}

void VEXTopUntrimOperator::UntrimEdges(const VEXListPtrVEXCell& edges) {
  auto* first = static_cast<VEXEdge*>(edges[1]);
  VEXCurve* curve = first->GetCurve()->GetReferenceCurve();
  // Collects the range of all edges together. It starts inside out, and both ends of an edge go
  // into both comparisons, because an edge may run against its curve.
  Range own{VEXMathInfinite, -VEXMathInfinite};
  for (const VEXCell* cell : edges) {
    const auto* edge = static_cast<const VEXEdge*>(cell);
    // The same curve object is required here, not just an equal shape.
    if (edge->GetCurve()->GetReferenceCurve() != curve) {
      _error = 1;
      return;
    }
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    own = {std::min({own.low, start.GetParam(), end.GetParam()}),
           std::max({own.high, start.GetParam(), end.GetParam()})};
  }
  VEXCrvLimits limits;
  curve->GetMaxLimits(limits);
  // Does nothing for null, so both casts below can be tried in turn.
  const auto withoutMargins = [&](const auto* nurbs) {
    if (nurbs && (nurbs->IsExtrapolated(0) || nurbs->IsExtrapolated(1)))
      nurbs->GetInitialLimits(limits);
  };
  withoutMargins(dynamic_cast<VEXNurbsCurve*>(curve));
  withoutMargins(dynamic_cast<VEXPNurbs*>(curve));
  Range whole;
  limits.GetExtremities(whole.low, whole.high);
  if (dynamic_cast<VEXPLine*>(curve)) {
    const auto [low, high] = VEXNaturalRange(curve);
    const double length = high - low, near = 1e-9 * length;
    // With a natural range of 0 to 10, edges from 2 to 5 give 0 to 10. Edges from 8 to 12 pass the
    // seam and give 8 to 18, and from 8 to 21 they keep their own, longer range.
    if (own.low >= low - near && own.high <= high + near)
      whole = {low, high};
    else // on over a seam: from where the edge begins, once round at least
      whole = {own.low, std::max(own.high, own.low + length)};
  }
  // A curve longer than the model size in its parameters is not made whole; the edges' own range
  // stands in.
  _incomplete = whole.high - whole.low > VEXToleranceOf(curve).GetModelSize();
  if (_incomplete)
    whole = own;
  VEXGuard([&] {
    VEXCorners corners(GetFactory()->GetResolution());
    const TopoDS_Edge edge = VEXMakeEdgeShape(curve, whole.low, whole.high, corners);
    // The new edge runs the way of the first one.
    SetResult(VEXBodyOf(GetFactory(), edge.Oriented(first->GetSense() < 0 ? TopAbs_REVERSED : TopAbs_FORWARD)));
    VEXCell* made = VEXKnownCell(GetFactory(), edge);
    for (VEXCell* from : edges)
      _made.Note(VEXHDKJournal::Modification, from, made);
    _made.NoteBorders({made});
  });
}

int VEXTopUntrimOperator::Run() {
  // Everything an earlier run left is reset, since the functions below set the error and the
  // incomplete flag only when they apply. A body without faces and edges leaves a null result and
  // no error.
  _made = {};
  _error = 0;
  _incomplete = false;
  SetResult(nullptr);
  VEXListPtrVEXCell faces, edges;
  _body->GetAllCells(faces, 2);
  _body->GetAllCells(edges, 1);
  if (faces.Size() > 0)
    UntrimFaces(faces);
  else if (edges.Size() > 0)
    UntrimEdges(edges);
  return 0;
}

VEXTopUntrimOperator* VEXPGMCreateTopUntrimOperator(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                    VEXBody* body, VEXListPtrVEXCell& cells,
                                                    VEXHDKJournalList* journal) {
  VEXTopData data(configuration, journal);
  return new VEXTopUntrimOperator(factory, &data, body, cells);
}
