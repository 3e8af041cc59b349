/*
 * Gives one edge of a skin new control points and builds its face again, working on a copy so that
 * the skin is not written to. Run first has Isolate extract the border of the face into a body of
 * its own, then has Reshape move the edge's curve and pull its two neighbours along, and last has
 * Rebuild span a new face over the border and the remaining loops. Pieces passes the edges found
 * in the isolated body from one step to the next. It also maps their curves back to the skin's
 * edges, which Report later needs for the journal.
 */
#include "VEXKyCPEdgeOper.h"

#include <map>
#include <memory>

#include "VEXCrvDegreeModification.h"
#include "VEXFaceBoundaryIntersectionChecker.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPOper.h"
#include "VEXKyCloneManager.h"
#include "VEXKyErrorManager.h"
#include "VEXKyGeomFilter.h"
#include "VEXKyOwnResult.h"
#include "VEXKySegmentationOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMsgCatalog.h"
#include "VEXTopBoundary.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

namespace {

// Answers null for no body, no cell, or more than one, so callers handle an ambiguous input like a
// missing one. The list counts from 1.
template <class Cell> Cell* GetOnly(const VEXBody* body, int dimension) {
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells, dimension);
  return cells.Size() == 1 ? dynamic_cast<Cell*>(cells[1]) : nullptr;
}

/// The first curve that an edge really runs on.
VEXCurve* GetLeafCurve(const VEXEdge* edge) {
  // Null is a valid argument, which lets callers pass on a failed FindImage or GetOnly unchecked.
  if (!edge || !edge->GetCurve())
    return nullptr;
  VEXEdgeCurveIterator leaves(edge->GetCurve());
  leaves.SetLeafScan(1);
  return leaves.Next();
}

// Knots, weights and the rational flag are read from the curve and handed back unchanged, so only
// the points differ. The grid therefore needs one row for each control point that the curve has
// now.
void Write(VEXCurve* curve, const VEXMathGridOfPoints& grid) {
  const VEXKyCPNetData data(curve);
  VEXKyCPServices::ModifyGeometry(curve, grid, data.u.get(), nullptr, data.rational, data.weights.get(), 1, 1);
}

VEXTemporary<VEXCurve> CopyOnto(VEXSurface* surface, VEXPCurve* curve) {
  VEXKyCloneManager copies(surface->GetContainer(), nullptr, 1);
  copies.Add(curve);
  copies.Run();
  VEXTemporary<VEXCurve> copy(static_cast<VEXCurve*>(copies.ReadImage(curve)), 1);
  // The curve keeps its own parameters and only its carrier changes, so the given surface must be
  // parametrised like the one that the curve came from.
  static_cast<VEXPCurve*>(static_cast<VEXCurve*>(copy))->SetSurface(surface);
  return copy;
}

/// An edge may use a part of its curve: what that part becomes when the whole curve gets these control points.
VEXMathGridOfPoints TakePartOf(VEXEdge* edge, const VEXMathGridOfPoints& grid) {
  VEXCurve* curve = GetLeafCurve(edge);
  VEXCrvParam start, end;
  VEXCrvLimits whole;
  // A grid with another number of points than the curve can't be cut along it, and goes back as it
  // came.
  if (!VEXKyCPNetData(curve).Fits(grid) || !GetLimitsOfEdge(edge, curve, start, end))
    return grid;
  curve->GetMaxLimits(whole);
  // The limits of an edge may run downwards along its curve, so they are put in order first.
  const VEXCrvLimits used(std::min(start, end), std::max(start, end));
  // The tolerance grows with the parameter range: for a small length of 0.001 and a curve from 0
  // to 10 it is 0.01, and an edge from 0.005 to 10 still counts as the whole curve.
  const double least =
      VEXGetDefaultTolerance().GetSmallLength() * (whole.GetHigh().GetParam() - whole.GetLow().GetParam());
  if (used.GetLow().GetParam() <= whole.GetLow().GetParam() + least &&
      used.GetHigh().GetParam() >= whole.GetHigh().GetParam() - least)
    return grid;
  // The new points go into a temporary NURBS copy, as the curve of the edge itself must not
  // change. Converting that copy a second time within the used limits gives the control points of
  // the part.
  const VEXTemporary<VEXCurve> reshaped(VEXFrFNurbsMultiForm(nullptr, curve).ConvertToNurbsCurve(), 1);
  Write(reshaped, grid);
  const VEXTemporary<VEXCurve> part(VEXFrFNurbsMultiForm(nullptr, reshaped, &used).ConvertToNurbsCurve(), 1);
  VEXMathGridOfPoints own;
  return SUCCEEDED(VEXKyCPServices::DecodeGeometryGrid(part, own)) ? own : grid;
}

/// One end of the reshaped edge, where a neighbour has to follow.
struct End {
  VEXCurve* neighbour = nullptr;
  VEXMathGridOfPoints grid; // of the neighbour
  // Both count from 1, and -1 stands for none. Rows of a grid count from 0, hence the "- 1"
  // wherever one is used as a row.
  int ownPole = -1, pole = -1;
  VEXMathVector move;
};

/// Along the surface's first direction 1, along the second 2, else 0.
int FindDirection(const VEXPNurbs& curve, int pole, VEXMathVector move) {
  VEXSurParam at;
  VEXMathVector directions[2];
  curve.GetOneControlPoint(pole, at);
  // The surface directions are taken where the control point lies, because they may turn from one
  // place of the surface to another.
  curve.GetSurface()->EvalFirstDeriv(at, directions[0], directions[1]);
  move.Normalize();
  // The absolute value lets a move against a direction count as along it. A move 10 degrees off
  // has a cosine of about 0.985 and leaves 0.015 to compare with the tolerance. The second
  // direction is tried first and wins if both match.
  for (const int direction : {2, 1})
    if (1 - std::abs(directions[direction - 1].Normalize() * move) <= VEXGetDefaultTolerance().GetAngularTolerance())
      return direction;
  return 0;
}

/// The end goes all the way, the rest of the curve ever less.
void Deform(const End& end, int direction) {
  const auto store = VEXKyCPParameters_var::Take(VEXCreateKyCPParameters());
  const auto selection = VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection);
  selection->SetNumberOfPoints(end.grid.GetNbRows(), end.grid.GetNbColumns());
  selection->SetSelected(-1, -1, 1);
  VEXMathVector way = end.move;
  way.Normalize();
  // Looked up by direction: 0 gives -1, 1 gives 0 and 2 gives 2, so the index can't be computed by
  // subtracting one.
  constexpr short indices[] = {-1, 0, 2};
  constexpr int compassPlaneButton = 3;
  store->SetManipulationDirection(&way, indices[direction]);
  store->SetParameter(VEXKyCPDiffusionLawId, VEXKyCPLinearLaw);
  store->SetParameter(VEXKyCPSupportId, compassPlaneButton);
  // Only a neighbour that is a curve on a surface has a surface to give to the engine.
  if (const auto* onSurface = dynamic_cast<VEXPNurbs*>(end.neighbour))
    store->SetGeometry(1, onSurface->GetSurface());
  store->SetSelection(1, selection);
  const std::unique_ptr<VEXKyCPOper> engine(VEXCreateKyCPOper(store));
  engine->SetGrid(1, end.grid);
  // A curve's grid has a single column, so the column is 0 and the row alone picks the control
  // point.
  engine->SetMove(1, end.pole - 1, 0, direction, end.move);
  VEXMathGridOfPoints moved;
  // The neighbour is written only when the engine has both run and given its grid; otherwise it
  // keeps its shape.
  if (SUCCEEDED(engine->Run()) && SUCCEEDED(engine->GetGrid(1, moved)))
    Write(end.neighbour, moved);
}

// The setters only store their input, and checks wait until Run, so they may be called in any
// order before it.
class VEXKyCPEdgeOperImpl : public VEXKyOwnResult<VEXKyCPEdgeOper> {
public:
  using VEXKyOwnResult::VEXKyOwnResult;
  HRESULT SetEdge(VEXBody* edge) override { return _edge = edge, S_OK; }
  HRESULT SetSkin(VEXBody* skin) override { return _skin = skin, S_OK; }
  HRESULT SetReferenceEdge(VEXBody* edge) override { return _reference = edge, S_OK; }
  HRESULT SetControlPoints(const VEXMathGridOfPoints& grid) override { return _grid = grid, S_OK; }
  int Run() override;

protected:
  void Report(VEXHDKJournalList*) override;

private:
  struct Pieces { // of the border around the edge, free of the skin
    VEXEdge *edge = nullptr, *before = nullptr, *after = nullptr;
    // The key is the leaf curve of an edge in the isolated body, because the rebuilt face gets new
    // edges but is made from these curves.
    std::map<const VEXCurve*, VEXCell*> origins; // edges of the skin
    const VEXFace* face = nullptr;
  };
  VEXBody* Isolate(Pieces&) const;
  VEXEdge* FindImage(const VEXCell* edge, const VEXBody* in, VEXTopData*) const;
  void FindPieces(VEXEdge* edge, VEXBody* isolated, VEXTopData*, Pieces&) const;
  void Reshape(VEXBody* isolated, const Pieces&) const;
  bool FindEnds(VEXBody* isolated, const Pieces&, const VEXMathGridOfPoints&, End (&ends)[2]) const;
  VEXBody* Rebuild(const VEXBody* isolated, const Pieces&) const;
  static bool HasOrigin(const Pieces&, const VEXLoop*);
  static bool CrossesItself(VEXBody*);
  double GetResolution() const { return GetFactory() ? GetFactory()->GetResolution() : 0.001; }

  VEXBody_var _edge, _skin, _reference;
  VEXMathGridOfPoints _grid;
  // Taken over from a run that gave a result. The curves serve as addresses to look up and are not
  // read through this map.
  std::map<const VEXCurve*, VEXCell*> _origins;
};

int VEXKyCPEdgeOperImpl::Run() {
  DropResult();
  Pieces pieces;
  VEXBody* body = nullptr;
  // The body is assigned only if Isolate returns, so after an error it is still null.
  VEXXHContext::Run([&] { body = Isolate(pieces); });
  const VEXTemporary<VEXBody> isolated(body, 1);
  // Without the edge and both neighbours there is nothing that Reshape could join, so the run ends
  // before anything is changed.
  if (!pieces.edge || !pieces.before || !pieces.after)
    return 0;
  // Reshape reports nothing back. Where it leaves early, the border is still rebuilt in the shape
  // it has by then.
  VEXXHContext::Run([&] { Reshape(isolated, pieces); });
  VEXTemporary<VEXBody> rebuilt(Rebuild(isolated, pieces), 1);
  if (!GetOnly<VEXFace>(rebuilt, 2) || CrossesItself(rebuilt)) // a hole that lies outside is another face
    return 0;
  _origins = pieces.origins;
  // Keep takes the body out of the temporary, which would otherwise remove it at the end of Run.
  SetResult(rebuilt.Keep());
  return 1;
}

VEXBody* VEXKyCPEdgeOperImpl::Isolate(Pieces& pieces) const {
  auto* edge = GetOnly<VEXEdge>(_edge, 1);
  VEXDomain* domain = nullptr;
  // The search stops at the first domain that has the edge. An edge in none, or a missing skin,
  // leaves the domain null and the list of faces empty.
  for (int i = 1; edge && _skin && !domain && i <= _skin->GetNumberOfDomains(); ++i)
    if (edge->BelongsTo(_skin->GetDomain(i)))
      domain = _skin->GetDomain(i);
  const std::vector<VEXCell*> faces = domain ? domain->Collect(2) : std::vector<VEXCell*>();
  if (faces.size() != 1) // of several one would be left
    return nullptr;
  pieces.face = static_cast<VEXFace*>(faces[0]);
  // The operators below share this journal through the data, and FindImage follows it from an edge
  // of the skin across each copy. It has to be there until FindPieces is done.
  VEXHDKJournalList journal;
  VEXTopData data(const_cast<VEXKyCPEdgeOperImpl*>(this)->GetTopData()->GetSoftwareConfiguration(), &journal);
  VEXBody* copied = nullptr; // an edge that another face shares runs on the surface of that as well
  CreateBodyFromCell(GetFactory(), faces[0], 1, copied, &data);
  const VEXTemporary<VEXBody> copy(copied, 1);
  // The boundary operator works on the copy and so needs the edge's image there, not the edge of
  // the skin.
  VEXEdge* own = FindImage(edge, copy, &data);
  if (!own)
    return nullptr;
  const std::unique_ptr<VEXTopBoundary> boundary(
      VEXCreateTopBoundary(GetFactory(), &data, copy, copy->GetDomain(1), own, 1));
  boundary->Run();
  const VEXTemporary<VEXBody> border(boundary->GetResult());
  if (!border)
    return nullptr;
  VEXKySegmentationOper segmentation(GetFactory(), nullptr, border, 1, 0, 0, 0.001, 0, 0, 0, &data, 0);
  segmentation.SetIsolateMode(1);
  segmentation.Run();
  VEXBody* isolated = segmentation.GetResult();
  // The pieces are looked up here because the journal ends with this method.
  if (isolated)
    FindPieces(edge, isolated, &data, pieces);
  return isolated;
}

/// What an edge of the skin has become in a body; null unless it is a single one.
VEXEdge* VEXKyCPEdgeOperImpl::FindImage(const VEXCell* edge, const VEXBody* in, VEXTopData* data) const {
  VEXListPtrVEXGeometry images;
  VEXKyGeomFilter(GetFactory(), data).GetCorrespondingGeometry(edge, images);
  VEXEdge* found = nullptr;
  // The journal also knows images in the bodies made on the way, so only those that belong to the
  // wanted body count. An edge that was split in two there gives null.
  for (VEXGeometry* image : images)
    if (auto* one = dynamic_cast<VEXEdge*>(image); one && one->BelongsTo(in)) {
      if (found)
        return nullptr;
      found = one;
    }
  return found;
}

void VEXKyCPEdgeOperImpl::FindPieces(VEXEdge* edge, VEXBody* isolated, VEXTopData* data, Pieces& pieces) const {
  const VEXEdge *before = pieces.face->GetPreviousEdge(edge), *after = pieces.face->GetNextEdge(edge);
  // A closed edge that forms a loop alone is its own neighbour and is refused, which leaves the
  // pieces empty and makes Run answer 0. In a loop of two edges both neighbours are the same edge,
  // and that is allowed.
  if (!before || !after || before == edge || after == edge)
    return;
  pieces.edge = FindImage(edge, isolated, data);
  pieces.before = FindImage(before, isolated, data), pieces.after = FindImage(after, isolated, data);
  // Borders without an image in the isolated body, such as those of loops that were not isolated,
  // get no entry. HasOrigin relies on this to tell the loops apart.
  for (const VEXCellIterator::Entry& border : pieces.face->GetBorders())
    if (const VEXCurve* curve = GetLeafCurve(FindImage(border.cell, isolated, data)))
      pieces.origins[curve] = border.cell;
}

void VEXKyCPEdgeOperImpl::Reshape(VEXBody* isolated, const Pieces& pieces) const {
  VEXCurve* curve = GetLeafCurve(pieces.edge);
  const VEXKyCPNetData own(curve), wanted(GetLeafCurve(GetOnly<VEXEdge>(_reference, 1)));
  if (!own.u || !wanted.u)
    return;
  // Another degree means another number of control points: a single arc of degree 3 has 4, one of
  // degree 5 has 6. This run then only changes the degree and leaves the given points unused.
  if (own.u->GetDegree() != wanted.u->GetDegree()) {
    delete CreateCrvDegreeModification(GetFactory(), curve, wanted.u->GetDegree(), 0);
    return;
  }
  const VEXMathGridOfPoints grid = TakePartOf(GetOnly<VEXEdge>(_edge, 1), _grid);
  End ends[2];
  // FindEnds only reads, so up to here the border is untouched.
  if (!FindEnds(isolated, pieces, grid, ends))
    return;
  const auto* onSurface = dynamic_cast<VEXPNurbs*>(curve);
  // One end beyond the resolution is enough for both neighbours to be deformed. With a resolution
  // of 0.001, moves of 0.0004 and 0.0008 leave both alone, while 0 and 2 do not.
  if (std::max(ends[0].move.Norm(), ends[1].move.Norm()) > GetResolution()) {
    int directions[2] = {0, 0};
    // Both directions are found before anything is written, as they depend on where the edge's
    // control points lie on the surface.
    for (int i = 0; i < 2; ++i)
      if (onSurface)
        directions[i] = FindDirection(*onSurface, ends[i].ownPole, ends[i].move);
    for (int i = 0; i < 2; ++i) {
      // With a shared neighbour the grid from FindEnds is out of date for the second end, and
      // writing it back would undo the first move.
      VEXKyCPServices::DecodeManipulatedGrid(ends[i].neighbour, ends[i].grid); // one edge may be beside both ends
      Deform(ends[i], directions[i]);
    }
  }
  Write(curve, grid);
  // The curves were changed beneath the topology, so the boxes kept for its cells no longer match
  // them.
  VEXTopologicalOperator(GetFactory(), VEXKyTopologicalContext(), isolated).ResetBoxes();
}

/// Where the neighbours stand against the new control points; false unless both meet the edge at an end of theirs.
bool VEXKyCPEdgeOperImpl::FindEnds(VEXBody* isolated, const Pieces& pieces, const VEXMathGridOfPoints& grid,
                                   End (&ends)[2]) const {
  VEXVertex* const vertices[] = {pieces.edge->GetStartVertex(), pieces.edge->GetEndVertex()};
  const auto find = [&](VEXEdge* edge, int vertex) {
    int pole = -1;
    GetCorrespondingControlPoint(vertices[vertex], edge, isolated, GetResolution(), pole);
    return pole;
  };
  // The edge may run with or against the loop, so the neighbour before it can touch its start or
  // its end. If no control point of it matches the start vertex, it is paired with the end vertex
  // and the one after with the start.
  const int first = find(pieces.before, 0) > 0 ? 0 : 1;
  VEXEdge* const neighbours[] = {pieces.before, pieces.after};
  for (int i = 0; i < 2; ++i) {
    const int vertex = i == 0 ? first : 1 - first;
    End& end = ends[i];
    end.neighbour = GetLeafCurve(neighbours[i]);
    end.pole = find(neighbours[i], vertex);
    end.ownPole = find(pieces.edge, vertex);
    VEXMathPoint from, to;
    if (end.pole < 1 || end.ownPole < 1 || FAILED(VEXKyCPServices::DecodeManipulatedGrid(end.neighbour, end.grid)) ||
        !end.grid.GetPoint(end.pole - 1, 0, from) || !grid.GetPoint(end.ownPole - 1, 0, to))
      return false;
    // Measured from the neighbour's control point and not from the edge's old one, so a small gap
    // between the two closes as well.
    end.move = to - from;
  }
  return true;
}

/// On the surface that all borders lie on, with the other loops of the face as they are.
VEXBody* VEXKyCPEdgeOperImpl::Rebuild(const VEXBody* isolated, const Pieces& pieces) const {
  VEXListPtrVEXCell edges;
  isolated->GetAllCells(edges, 1);
  std::vector<VEXPCurve*> curves;
  std::vector<VEXCrvLimits> limits;
  for (VEXCell* cell : edges) {
    auto* edge = static_cast<VEXEdge*>(cell);
    VEXCurve* curve = GetLeafCurve(edge);
    auto* onSurface = dynamic_cast<VEXPCurve*>(curve);
    VEXCrvParam start, end;
    // The new face has one surface, so a border that is no curve on a surface, or lies on another
    // one than the first, ends the attempt.
    if (!onSurface || (!curves.empty() && onSurface->GetSurface() != curves[0]->GetSurface()) ||
        !GetLimitsOfEdge(edge, curve, start, end))
      return nullptr;
    curves.push_back(onSurface);
    limits.emplace_back(std::min(start, end), std::max(start, end));
  }
  if (curves.empty())
    return nullptr;
  // The list of curves holds bare pointers to these copies, so they must last until the skin
  // operator has run.
  std::vector<VEXTemporary<VEXCurve>> copies; // on the surface that the border was isolated on
  // Loops with an origin are in the isolated border already, and adding them here would give their
  // edges twice.
  for (int i = 1; i <= pieces.face->GetNumberOfDomains(); ++i)
    if (const VEXLoop* loop = pieces.face->GetDomain(i); !HasOrigin(pieces, loop))
      for (int k = 1; k <= loop->GetNumberOfCells(); ++k) {
        VEXCrvParam start, end;
        // An edge between two faces has a curve on each, so face and orientation pick the one that
        // belongs here.
        VEXPCurve* own =
            static_cast<VEXEdge*>(loop->GetCell(k))->GetPCurve(pieces.face, loop->GetCellOrientation(k), &start, &end);
        copies.push_back(CopyOnto(curves[0]->GetSurface(), own));
        curves.push_back(static_cast<VEXPCurve*>(static_cast<VEXCurve*>(copies.back())));
        limits.emplace_back(std::min(start, end), std::max(start, end));
      }
  std::vector<short> senses(curves.size(), 1); // the skin finds its own way round
  VEXBody* made = nullptr;
  VEXXHContext::Run(
      [&] {
        const VEXKyTopologicalContext context;
        const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(GetFactory(), context, curves[0]->GetSurface(),
                                                                static_cast<int>(curves.size()), curves.data(),
                                                                limits.data(), senses.data()));
        skin->Run();
        made = skin->GetResult();
      },
      [](const VEXError&) {
        // The body stays null after an error, so Run answers 0 and the user gets this message. The
        // manager is not deleted here but removes itself later.
        const VEXUnicodeString text =
            VEXMsgCatalog::BuildMessage("VEXKyCmdCP", "VEXKyCPEdgeOperImpl.StandardFaceError.Message");
        (new VEXKyErrorManager(text, MessageType::Error))->RequestDelayedDestruction();
      });
  return made;
}

bool VEXKyCPEdgeOperImpl::HasOrigin(const Pieces& pieces, const VEXLoop* loop) {
  // The orientation is 0 for a cell that the loop doesn't have, so a single isolated border in the
  // loop is enough.
  return std::any_of(pieces.origins.begin(), pieces.origins.end(),
                     [&](const auto& origin) { return loop->GetCellOrientation(origin.second) != 0; });
}

bool VEXKyCPEdgeOperImpl::CrossesItself(VEXBody* body) {
  const std::unique_ptr<VEXFaceBoundaryIntersectionChecker> checker(VEXCreateFaceBoundaryIntersectionChecker(body));
  // Only a check that ran through and answered 1 counts as a crossing.
  return VEXXHContext::Run([&] { checker->Run(); }) && checker->GetLogicalResult() == 1;
}

void VEXKyCPEdgeOperImpl::Report(VEXHDKJournalList* journal) {
  // The origin is null for a skin of several faces, and then nothing is reported.
  auto *face = GetOnly<VEXFace>(Result(), 2), *origin = GetOnly<VEXFace>(_skin, 2);
  if (!journal || !face || !origin)
    return;
  journal->ReportCreation(origin, face);
  VEXListPtrVEXCell edges;
  Result()->GetAllCells(edges, 1);
  for (VEXCell* edge : edges)
    if (const auto known = _origins.find(GetLeafCurve(static_cast<VEXEdge*>(edge))); known != _origins.end())
      journal->ReportCreation(known->second, edge);
}

} // namespace

VEXKyCPEdgeOper* VEXCreateKyCPEdgeOper(VEXGeoFactory* factory, VEXTopData* data) {
  return new VEXKyCPEdgeOperImpl(factory, data);
}
