/*
 * Traces a line of constant parameter from a start face over the support. BuildCurve calls
 * Propagate, which makes the piece on one face, looks for its free ends and calls itself for the
 * next face at each of them. _visited and _pieces carry the state through the recursion: a face in
 * _visited is not entered again, which bounds the depth, and an end where another piece ends is
 * not followed. Afterwards the pieces are joined and removed, and above level 10 the joined line
 * is laid on the support and reported as a whole.
 */
#include "VEXKyIsoparamWalk.h"

#include "VEXHybAssemble.h"
#include "VEXHybProject.h"
#include "VEXKyBodyTools.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"
#include "VEXTopologicalOperator.h"

namespace {

/// The edges of the support at the end of a piece, which lies on the border of this face.
VEXListPtrVEXEdge FindEdgesAt(const VEXVertex* end, VEXFace* face, const VEXBody* support) {
  const VEXTemporary<VEXBody> alone(support->GetHome()->CreateBody(1, "Unknown"));
  VEXDomain* shell = alone->CreateDomain(2);
  shell->AddCell(face);
  alone->AddDomain(shell);
  VEXListPtrVEXCell carriers, users;
  end->GetSupportCells(alone, carriers);
  VEXListPtrVEXEdge edges;
  const auto add = [&edges](VEXCell* found) {
    if (auto* edge = dynamic_cast<VEXEdge*>(found); edge && !edges.Locate(edge))
      edges.Append(edge);
  };
  for (VEXCell* carrier : carriers) {
    add(carrier);
    // At a corner of the support the carrier is a vertex, which add passes over, so its edges are
    // fetched from the whole support, those of other faces included.
    if (carrier->GetDimension() == 0)
      carrier->GetUsers(support, users);
    for (VEXCell* user : users)
      add(user);
    users.RemoveAll();
  }
  return edges;
}

/// Of a surface without end only what the face takes up.
VEXSurLimits GetExtent(const VEXFace* face) {
  VEXSurLimits whole, own;
  face->GetSurface()->GetLimits(whole);
  face->GetLimits(own);
  const double endless = face->GetHome()->GetInfinite();
  const auto isEndless = [endless](double low, double high) { return high - low >= endless; };
  double low[2], high[2], ownLow[2], ownHigh[2];
  whole.GetExtremities(low[0], low[1], high[0], high[1]);
  own.GetExtremities(ownLow[0], ownLow[1], ownHigh[0], ownHigh[1]);
  // Each direction is decided alone. With an infinite of 1000, a surface over U -1000 to 1000 and
  // V 0 to 10, and a face over U 5 to 20 and V 2 to 8, U becomes 5 to 20 while V stays 0 to 10.
  for (const int i : {0, 1})
    if (isEndless(low[i], high[i]))
      low[i] = ownLow[i], high[i] = ownHigh[i];
  return {face->GetSurface()->CreateParam(low[0], low[1]), face->GetSurface()->CreateParam(high[0], high[1])};
}

} // namespace

// _directions keeps the address of _silent, so a walk must stay where it was built: in a copy it
// would still point into the first one.
VEXKyIsoparamWalk::VEXKyIsoparamWalk(VEXGeoFactory* factory, VEXTopData* data, VEXBody* support, int level)
    : _factory(factory), _data(data), _silent(data->GetSoftwareConfiguration()), _support(support), _level(level),
      _directions(factory, &_silent, level) {}

HRESULT VEXKyIsoparamWalk::BuildCurve(VEXFace* start, double u, double v, const VEXMathVector& direction,
                                      bool isTransverse, VEXBody*& result) {
  _start = start;
  _visited.Append(start);
  Propagate(start, u, v, direction, isTransverse);
  result = AssemblePieces();
  // Up to level 10 each piece was reported when it was made, so the assembled line is final here.
  if (!result || _level <= 10)
    return _status;
  result = LayOnSupport(result);
  // ReportCreations fails without a journal, so it is asked only when there is one; otherwise a
  // good line would come back as a failure.
  _status = _data->GetJournal() ? ReportCreations(result) : S_OK;
  return _status;
}

void VEXKyIsoparamWalk::Propagate(VEXFace* face, double u, double v, const VEXMathVector& direction,
                                  bool isTransverse) {
  _status = E_FAIL;
  VEXBody* piece = BuildCurveOnFace(face, u, v, direction, isTransverse);
  if (!piece)
    return;
  const VEXMathPoint from = face->GetSurface()->EvalPoint(face->GetSurface()->CreateParam(u, v));
  if (_chain) {
    if (_pieces.empty())
      _chain->Start(piece, from);
    else
      _chain->Add(piece);
  }
  // Stored before the ends are followed, so that deeper calls find the ends of this piece taken,
  // but after the chain has asked whether it is the first.
  _pieces.emplace_back(piece);
  if (_level >= 14)
    MarkTouchedFaces(face, piece);
  for (VEXVertex* end : FindEnds(piece, from)) {
    // Asked anew for each end: following the first may have led round a ring of faces to the
    // second, and the piece that ends there then stops the line.
    VEXFace* next = IsFree(end, piece) ? FindNextFace(end, face) : nullptr;
    if (!next)
      continue;
    _visited.Append(next);
    VEXKyIsoparamDirections::Place place;
    // Each end starts from the direction of this piece; a shared variable would carry the change
    // made at the first end into the second.
    VEXMathVector onward = direction;
    if (_directions.TransferDirection(end, next, piece, place, onward) == S_OK)
      Propagate(next, place.u, place.v, onward, IsTransverseOn(next));
  }
}

/// Before level 15 the direction was carried on across the line.
bool VEXKyIsoparamWalk::IsTransverseOn(VEXFace* face) const {
  // True when both sides agree. At level 15 a listed face is transverse and an unlisted one is
  // not; at level 14 it is the other way round, so the unlisted face is transverse.
  return (_transverseCells.Locate(face) != 0) == (_level >= 15);
}

VEXBody* VEXKyIsoparamWalk::BuildCurveOnFace(VEXFace* face, double u, double v, const VEXMathVector& direction,
                                             bool isTransverse) {
  short sense = 1;
  VEXSurface* surface = face->GetSurface(&sense);
  if (!surface || !_support)
    return nullptr;
  const VEXSurParam at = surface->CreateParam(u, v);
  VEXMathVector dU, dV;
  surface->EvalFirstDeriv(at, dU, dV);
  if (_level >= 8) {
    dU.Normalize();
    dV.Normalize();
  }
  const bool isMismatched =
      _level >= 21 && _support->GetNumberOfDomains() > 0 && _support->GetDomain(1)->GetCellOrientation(1) != sense;
  const auto run = _directions.ChooseRun(direction, dU, dV, isTransverse, isMismatched);
  const VEXSurLimits limits = GetExtent(face);
  const VEXSurParam &low = limits.GetLow(), &high = limits.GetHigh();
  // The line spans the whole extent and is cut to the face later. At (3, 4) with U 0 to 10 and V 0
  // to 5, a run along U goes from (0, 4) to (10, 4), a run along V from (3, 0) to (3, 5);
  // reversing swaps the two ends.
  VEXSurParam start = run.isAlongU ? surface->CreateParam(low.GetU(), at.GetV())
                                   : surface->CreateParam(at.GetU(), low.GetV()),
              end = run.isAlongU ? surface->CreateParam(high.GetU(), at.GetV())
                                 : surface->CreateParam(at.GetU(), high.GetV());
  if (run.isReversed)
    std::swap(start, end);
  VEXBody* piece = nullptr;
  VEXXHContext::Run([&] {
    const VEXTemporary<VEXPLine> line(_factory->CreatePLine(surface, start, end));
    piece = LayCurveOnFace(line, face);
  });
  if (piece && _level <= 10)
    ReportCreations(piece);
  return piece;
}

/// What of a line over the whole surface lies in the face.
VEXBody* VEXKyIsoparamWalk::LayCurveOnFace(VEXPLine* line, VEXFace* face) {
  VEXCurve* curve = line;
  VEXCrvLimits limits;
  line->GetLimits(limits);
  short forward = 1;
  const std::unique_ptr<VEXTopWire> whole(VEXCreateTopWire(_factory, &_silent, 1, &curve, &limits, &forward));
  whole->SetFreezeMode(0);
  whole->Run();
  const VEXTemporary<VEXBody> wire(whole->GetResult());
  const std::unique_ptr<VEXHybProject> pose(VEXCreateTopPoseSur(_factory, &_silent, wire, _support));
  pose->SetCoveredFaces(face);
  pose->Run();
  return pose->GetResult();
}

/// In the order in which the line goes on from them: first from the wire through the point that it came by.
std::vector<VEXVertex*> VEXKyIsoparamWalk::FindEnds(const VEXBody* piece, const VEXMathPoint& from) {
  std::vector<VEXDomain*> wires;
  const int count = _level <= 1 ? std::min(piece->GetNumberOfDomains(), 1) : piece->GetNumberOfDomains();
  for (int i = 1; i <= count; ++i)
    wires.push_back(piece->GetDomain(i));
  if (_level >= 6 && count > 1) {
    const auto through = std::find_if(wires.begin(), wires.end(), [&](const VEXDomain* wire) {
      return VEXKyIsoparamChain::GetDistance(wire, from) <= _factory->GetResolution();
    });
    // With wires A, B, C and the point on C the order becomes C, A, B: the others keep theirs.
    if (through != wires.end())
      std::rotate(wires.begin(), through, through + 1);
  }
  std::vector<VEXVertex*> ends;
  for (VEXDomain* wire : wires) {
    VEXVertex *start = nullptr, *end = nullptr;
    static_cast<VEXWire*>(wire)->GetExtremities(start, end);
    // A wire without both extremities gives nothing to follow but still counts as success.
    if (start && end)
      ends.insert(ends.end(), {start, end});
    _status = S_OK;
  }
  return ends;
}

/// Where another piece ends the line came from, or has already gone on: at a corner there may be more faces.
bool VEXKyIsoparamWalk::IsFree(const VEXVertex* end, const VEXBody* piece) const {
  const auto isThere = [&](const VEXVertex* other) {
    return other && other->GetMathPoint().DistanceTo(end->GetMathPoint()) <= _factory->GetResolution();
  };
  // The piece itself is left out, or its own end would be found there and no end would ever be
  // free.
  for (const VEXBody* other : _pieces)
    for (int i = 1; other != piece && i <= other->GetNumberOfDomains(); ++i) {
      VEXVertex *first = nullptr, *last = nullptr;
      static_cast<const VEXWire*>(other->GetDomain(i))->GetExtremities(first, last);
      if (isThere(first) || isThere(last))
        return false;
    }
  return true;
}

/// A line along a border has been on the faces of both sides.
void VEXKyIsoparamWalk::MarkTouchedFaces(const VEXFace* face, const VEXBody* piece) {
  // For an edge shared by A and B, the piece made along it on A marks B too, so the same stretch
  // is not made again from B.
  for (const auto& border : face->GetBorders()) {
    VEXListPtrVEXCell carriers, faces;
    border.cell->GetSupportCells(piece, carriers);
    if (carriers.Size() > 0)
      border.cell->GetUsers(_support, faces);
    for (VEXCell* touched : faces)
      if (!_visited.Locate(static_cast<VEXFace*>(touched)))
        _visited.Append(static_cast<VEXFace*>(touched));
  }
}

VEXFace* VEXKyIsoparamWalk::FindNextFace(const VEXVertex* end, VEXFace* from) const {
  for (const VEXEdge* edge : FindEdgesAt(end, from, _support)) {
    VEXListPtrVEXCell faces;
    edge->GetUsers(_support, faces);
    for (VEXCell* face : faces)
      if (!_visited.Locate(static_cast<VEXFace*>(face)))
        return static_cast<VEXFace*>(face);
    // The result is then null when the faces at the first edge have all been visited, even if a
    // later edge leads to a new one.
    if (_followsFirstEdge)
      break;
  }
  return nullptr;
}

VEXBody* VEXKyIsoparamWalk::AssemblePieces() {
  VEXTopData* data = _level <= 10 ? _data : &_silent;
  VEXBody* assembled = nullptr;
  if (_chain && _pieces.size() > 1) {
    assembled = _chain->MakeBody();
  } else if (!_pieces.empty()) {
    VEXListPtrVEXBody pieces;
    for (VEXBody* piece : _pieces)
      pieces.Append(piece);
    VEXXHContext::Run([&] {
      const std::unique_ptr<VEXHybAssemble> assembly(VEXCreateTopAssemble(_factory, data, pieces));
      if (_level > 0)
        assembly->SetSimplifyMode(1);
      assembly->Run();
      assembled = assembly->GetResult();
    });
  }
  // The pieces are only a step on the way, so they are removed even when the assembly gave
  // nothing.
  VEXTopologicalOperator remove(_factory, data);
  for (VEXBody* piece : _pieces)
    remove.RemoveBody(piece);
  _pieces.clear();
  return assembled;
}

VEXBody* VEXKyIsoparamWalk::LayOnSupport(VEXBody* assembled) {
  VEXBody* laid = TryToMake([&] {
    const std::unique_ptr<VEXHybProject> pose(VEXCreateTopPoseSur(_factory, &_silent, assembled, _support));
    pose->Run();
    return pose->GetResult();
  });
  // The assembled line may be removed only when a different body replaces it, since otherwise it
  // is the result.
  if (!laid || laid == assembled)
    return assembled;
  VEXTopologicalOperator(_factory, &_silent).RemoveBody(assembled);
  return laid;
}

/// Every cell of a line comes from the cells of the support that it lies on, an edge from a face.
HRESULT VEXKyIsoparamWalk::ReportCreations(const VEXBody* line) const {
  VEXHDKJournalList* journal = _data->GetJournal();
  if (!journal)
    return E_FAIL;
  VEXListPtrVEXCell cells;
  line->GetAllCells(cells);
  HRESULT status = E_FAIL;
  for (VEXCell* cell : cells) {
    VEXListPtrVEXCell carriers;
    cell->GetSupportCells(_support, carriers);
    VEXListPtrVEXGeometry from;
    for (VEXCell* carrier : carriers) {
      // An edge that runs along a border edge is reported from a face beside it: the start face if
      // that is one of them, else the first in the list. Vertices keep the carriers they have.
      if (_level >= 11 && cell->GetDimension() == 1 && carrier->GetDimension() == 1) {
        VEXListPtrVEXCell faces;
        carrier->GetUsers(_support, faces);
        carrier = faces.Locate(_start) ? _start : faces[1];
      }
      if (carrier && !from.Locate(carrier))
        from.Append(carrier);
    }
    if (from.Size() == 0)
      continue;
    journal->ReportCreation(from, cell);
    status = S_OK;
  }
  return status;
}
