#include <algorithm>
#include <set>

#include "VEXHybDisconnect.h"
#include "VEXKyBodyTools.h"
#include "VEXKyBreakServices.h"
#include "VEXKyGlobalBreakOperImpl.h"
#include "VEXKyMaxDistanceComp.h"
#include "VEXKyRelimitationReport.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUntakenBodies.h"
#include "VEXTopCrvToNurbsCrvOperator.h"
#include "VEXTouchingGroups.h"
#include "VEXXHContext.h"

namespace {

using Cells = std::set<const VEXCell*>;

/// Whether a cut runs along this border, or a point of it lies there.
bool IsCut(const VEXCell* border, const VEXListPtrVEXCell& cuts, double near) {
  const auto* vertex = dynamic_cast<const VEXVertex*>(border);
  return std::any_of(cuts.begin(), cuts.end(), [&](const VEXCell* cut) {
    return cut == border ||
           (vertex && static_cast<const VEXVertex*>(cut)->GetMathPoint().DistanceTo(vertex->GetMathPoint()) <= near);
  });
}

/// Cells that hang together across borders that are not cut, in the order of the body.
std::vector<Cells> FindConnected(const VEXBody* body, const VEXListPtrVEXCell& cuts, double near) {
  const int dimension = body->GetDimension();
  return VEXTouchingGroups<Cells>(GetCells(body, dimension), [&](const VEXCell* cell, auto add) {
    for (const VEXCellIterator::Entry& border : cell->GetBorders())
      if (border.cell->GetDimension() == dimension - 1 && !IsCut(border.cell, cuts, near))
        add(border.cell);
  });
}

void AddPart(const VEXDomain* domain, const Cells& cells, VEXBody* to) {
  VEXDomain* part = nullptr;
  for (int i = 1; i <= domain->GetNumberOfCells(); ++i) {
    VEXCell* cell = domain->GetCell(i);
    if (!cells.contains(cell))
      continue;
    if (!part)
      part = to->CreateDomain(domain->GetDimension());
    part->AddCell(cell, 1, domain->GetCellOrientation(i));
  }
  if (part)
    to->AddDomain(part);
}

/// What lies beyond the last cut of a wire that grew.
void DropGrownEnds(const VEXWire& wire, const bool (&grown)[2], std::vector<Cells>& groups) {
  VEXVertex* ends[2];
  wire.GetExtremities(ends[0], ends[1]);
  for (const int k : {0, 1}) {
    VEXListPtrVEXCell edges;
    if (grown[k] && ends[k])
      ends[k]->GetUsers(nullptr, edges);
    std::erase_if(groups, [&](const Cells& group) {
      return std::any_of(edges.begin(), edges.end(), [&](const VEXCell* edge) { return group.contains(edge); });
    });
  }
}

/// The pieces are copies, of what was not cut as well.
void ForgetKept(VEXHDKJournalList& history) {
  VEXHDKJournal* order = history.Next();
  while (order) {
    VEXHDKJournal* next = history.Next(order);
    if (const auto* item = dynamic_cast<VEXHDKJournalItem*>(order); item && item->GetType() == VEXHDKJournal::Keeping)
      history.Deactivate(order);
    order = next;
  }
}

} // namespace

/// Nothing when the cut leaves the body in as many parts as it had.
VEXListPtrVEXBody VEXKyGlobalBreakOperImpl::Disconnect(VEXBody* body, VEXBody* cut, const Growth& growth) {
  if (cut->GetNumberOfDomains() == 0)
    return {};
  const Temporary cuttings = NewBody();
  for (const VEXBody* cutting : _cuttings)
    AddDomains(cutting, cuttings);
  auto history = std::make_unique<VEXHDKJournalList>();
  VEXBody* fragments = TryToMake([&] {
    const std::unique_ptr<VEXHybDisconnect> parting(VEXCreateTopDisconnect(_factory, &_context, body, cuttings, cut));
    parting->SetQueryMode(0);
    parting->Run();
    return parting->GetResult(history.get());
  });
  if (!fragments)
    return {};
  const double near = _factory->GetResolution();
  std::vector<Cells> groups = FindConnected(fragments, GetCells(cut, body->GetDimension() - 1), near);
  const bool isDivided = groups.size() > FindConnected(body, {}, near).size();
  if (growth.body)
    if (const auto* wire = dynamic_cast<const VEXWire*>(fragments->GetDomain(growth.domain)))
      DropGrownEnds(*wire, growth.ends, groups);
  if (!isDivided || groups.empty()) {
    _factory->Remove(fragments, 1);
    return {};
  }
  ForgetKept(*history);
  _context.GetJournal()->InsertJournal(history.release());
  const Temporary held = Hold(fragments);
  VEXKyUntakenBodies pieces;
  for (const Cells& group : groups) {
    const Temporary piece = NewBody();
    for (int i = 1; i <= fragments->GetNumberOfDomains(); ++i)
      AddPart(fragments->GetDomain(i), group, piece);
    if (_deassembles != 1)
      pieces.Add(CopyBody(_factory, &_context, piece));
    else
      for (VEXBody* cell : TakeApart(piece, 0))
        pieces.Add(cell);
  }
  return pieces.Take();
}

/// The pieces on new geometry. Those that can't have any are only in the report, and lose their record.
void VEXKyGlobalBreakOperImpl::Relimit(VEXListPtrVEXBody& pieces, const VEXBody* body, VEXKyReportStack* reports,
                                       VEXListPtrVEXPieceToKeep* records) {
  const VEXListPtrVEXBody before = pieces;
  VEXListPtrVEXBody left; // as they are
  pieces.RemoveAll();
  for (VEXBody* piece : before)
    if (VEXBody* made = Relimit(piece)) {
      pieces.Append(made);
      _factory->Remove(piece, 1, _context.GetJournal());
    } else {
      left.Append(piece);
      if (records) {
        delete (*records)[pieces.Size() + 1];
        records->RemovePosition(pieces.Size() + 1);
      }
    }
  if (left.Size() == 0)
    return;
  Note(NotRelimited);
  if (reports)
    AddRelimitationReport(*reports, body, left);
  else
    for (VEXBody* piece : left)
      _factory->Remove(piece, 1, _context.GetJournal());
}

/// Null when it has more than one cell, or no geometry can end with it.
VEXBody* VEXKyGlobalBreakOperImpl::Relimit(const VEXBody* piece) {
  const Temporary prepared = Hold(PrepareRelimitation(piece));
  VEXListPtrVEXBody one, made;
  one.Append(prepared);
  if (prepared)
    VEXKyBreakServices::RelimitBodiesGeometry(_factory, &_context, one, _orderU, _orderV, made, _measures,
                                              _ofRelimitation.distance, _ofRelimitation.place, _keepsOrders, nullptr);
  return made[1];
}

namespace {

/// Of the surface of a line of constant parameter.
struct Fineness {
  int degree = 6, segments = 1;
};

Fineness FinenessAlong(const VEXPCurve* line) {
  VEXSurLimits limits;
  line->GetSurface()->GetLimits(limits);
  double lowU, lowV, highU, highV;
  limits.GetExtremities(lowU, lowV, highU, highV);
  const bool isLongerInU = highU - lowU >= highV - lowV;
  const VEXKnotVector* knots =
      isLongerInU ? line->GetSurface()->GetKnotVectorU() : line->GetSurface()->GetKnotVectorV();
  return knots ? Fineness{knots->GetDegree(), knots->GetNumberOfArcs()} : Fineness();
}

} // namespace

/// A copy of a piece of one cell. An edge comes on a spline in space, which along a line of constant parameter is no
/// finer than the surface where that will do.
VEXBody* VEXKyGlobalBreakOperImpl::PrepareRelimitation(const VEXBody* piece) {
  const VEXListPtrVEXCell cells = GetCells(piece, piece->GetDimension());
  if (piece->GetNumberOfDomains() != 1 || cells.Size() != 1 || piece->GetDimension() < 1)
    return nullptr;
  Temporary copy = Hold(CopyBody(_factory, &_context, piece));
  auto* edge = dynamic_cast<VEXEdge*>(GetCells(copy, piece->GetDimension())[1]);
  if (!edge || dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(edge)))
    return copy.Keep();
  const auto convert = [&](const std::optional<Fineness>& most) {
    return TryToMake([&] {
      const std::unique_ptr<VEXTopCrvToNurbsCrvOperator> conversion(
          VEXCreateTopCrvToNurbsCrvOperator(_factory, &_context, copy, edge));
      conversion->Set3DMode(1);
      if (most) {
        conversion->SetMaxDegree(most->degree);
        conversion->SetMaxSegments(most->segments);
        conversion->SetTolerance(0.001);
      }
      conversion->Run();
      return conversion->GetResult();
    });
  };
  const auto* line = IsAKindOfIsopar(edge) ? dynamic_cast<VEXPCurve*>(GetFirstCurve(edge)) : nullptr;
  VEXBody* inSpace = line ? convert(FinenessAlong(line)) : nullptr;
  if (!inSpace)
    inSpace = convert(std::nullopt);
  return inSpace ? inSpace : copy.Keep();
}

void VEXKyGlobalBreakOperImpl::AddRelimitationReport(VEXKyReportStack& reports, const VEXBody* body,
                                                     const VEXListPtrVEXBody& left) {
  const auto report = VEXVar<VEXKyRelimitationReport>::Take(new VEXKyRelimitationReport);
  report->SetInputs(body);
  report->SetRelimitInputs(left);
  report->SetData(GetTopData(), _factory);
  report->HandOutAll();
  report->ComputeReport();
  reports.Add(report);
}

namespace {

/// The geometry of those cells that come so near to a box, each once.
VEXListPtrVEXGeometry GeometryNear(const VEXListPtrVEXCell& cells, const VEXMathBox& box, double near) {
  const auto isNear = [&](const VEXCell* cell) {
    VEXMathBox own;
    if (!cell->IsInfinite())
      cell->GetBoundingBox(own);
    return cell->IsInfinite() || own.IsIntersecting(box, near);
  };
  VEXListPtrVEXGeometry geometry;
  for (const VEXCell* cell : cells)
    if (VEXGeometry* carrier = cell->GetGeometry(); carrier && !geometry.Locate(carrier) && isNear(cell))
      geometry.Append(carrier);
  return geometry;
}

} // namespace

/// How far pieces lie from the geometry of all faces of the body, or of its edges.
void VEXKyGlobalBreakOperImpl::MeasureDeviation(const VEXBody* body, const VEXListPtrVEXBody& pieces) {
  double diagonal = 100;
  VEXXHContext::Run([&] {
    VEXMathBox box;
    body->GetBoundingBox(box);
    diagonal = box.GetDiagonal();
  });
  VEXListPtrVEXCell cells = GetCells(body, 2);
  const VEXKyQualityOptions quality = cells.Size() == 0 ? VEXKyFinestQuality
                                      : diagonal > 1000 ? VEXKyCoarseQuality
                                                        : VEXKyFineQuality;
  if (cells.Size() == 0)
    cells = GetCells(body, 1);
  for (VEXBody* piece : pieces)
    VEXXHContext::Run([&] {
      VEXMathBox box;
      piece->GetBoundingBox(box);
      VEXKyMaxDistanceComp comparison(nullptr, piece);
      comparison.SetNearEnough(_greatest.distance);
      // Seldom is a piece farther off than this, and to look for feet on all faces of a large body takes long.
      for (const double near : {1.0, VEXMathInfinite}) {
        comparison.SetInitialSurface(GeometryNear(cells, box, near));
        comparison.Run(quality);
        if (comparison.HasMeasured() && comparison.GetMaxDistance() <= near)
          break;
      }
      if (comparison.HasMeasured() && comparison.GetMaxDistance() > _greatest.distance)
        _greatest = {comparison.GetMaxDistance(), comparison.GetMaxDistancePoint()};
    });
}
