/*
 * Cuts an edge into pieces at given curve parameters, and swaps one cell for others in the domains
 * that list it. Cutting reads the edge's parameter range, makes a vertex for each cut and an edge
 * between neighbouring bounds, then hands the curves of the whole edge to each piece. Cutting
 * leaves the domains alone: the pieces take the old edge's place only when they are passed on to
 * the swap.
 */
#include "VEXEdgeParts.h"

#include <algorithm>

#include "VEXCurvesInSpace.h"
#include "VEXKernel.h"

VEXEdgeRange VEXRangeOf(const VEXEdge* edge) {
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  // Start and end may come in either order: 5 and 2 give low 2 and high 5.
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  return {low, high};
}

VEXCurve_var VEXLineOf(const VEXEdge* edge, VEXCurve* curve) {
  auto* line = dynamic_cast<VEXPLine*>(curve);
  const auto [low, high] = VEXRangeOf(edge);
  if (!line || line->EndWith(edge, low, high))
    return curve;
  // The new line gets a 2D curve of its own, so setting its ends does not touch the curve of the
  // line it came from.
  const Handle(Geom2d_Curve) own = Handle(Geom2d_Curve)::DownCast(VEXKernelCurve2d(line)->Copy());
  const VEXPCurve_var made = VEXWrap(edge->GetHome(), own, line->GetSurface());
  static_cast<VEXPLine*>(static_cast<VEXPCurve*>(made))->EndWith(edge, low, high);
  VEXCurvesInSpace::Copy(line, made);
  return made;
}

namespace {

/// A piece has the curves of the whole edge.
void TakeCurves(VEXEdge* piece, const VEXEdge* whole) {
  VEXListPtrVEXCurve members;
  std::vector<VEXCurve_var> kept; // until the piece holds them
  std::vector<const VEXCurve*> backwards;
  const VEXEdgeCurve* curve = whole->GetCurve();
  for (VEXCurve* member = curve->GetNext(); member; member = curve->GetNext(member)) {
    members.Append(kept.emplace_back(VEXLineOf(piece, member)));
    if (whole->IsPassedBackwards(member))
      backwards.push_back(kept.back());
  }
  piece->SetMembers(members, std::move(backwards));
}

} // namespace

std::vector<VEXEdge_var> VEXPartEdge(VEXGeoFactory* factory, const VEXEdge* edge, const std::vector<double>& at) {
  const auto [low, high] = VEXRangeOf(edge);
  // A range of 0 to 10 with cuts at 3 and 7 gives the bounds 0, 3, 7, 10 and so three pieces.
  // Without cuts there is one piece between the old vertices.
  std::vector<double> bounds = {low};
  bounds.insert(bounds.end(), at.begin(), at.end());
  bounds.push_back(high);
  const bool along = edge->GetSense() > 0;
  // Corners follow the curve as the bounds do, so an edge of negative sense begins with its end
  // vertex.
  std::vector<VEXVertex_var> corners = {along ? edge->GetStartVertex() : edge->GetEndVertex()};
  for (std::size_t i = 0; i < at.size(); ++i) {
    corners.push_back(VEXVertex_var::Take(new VEXVertex));
    factory->Adopt(corners.back());
  }
  corners.emplace_back(along ? edge->GetEndVertex() : edge->GetStartVertex());
  std::vector<VEXEdge_var> pieces;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    pieces.push_back(
        VEXEdge_var::Take(new VEXEdge(corners[i], corners[i + 1], bounds[i], bounds[i + 1], edge->GetSense())));
    factory->Adopt(pieces.back());
    pieces.back()->SetTolerance(edge->GetTolerance());
    TakeCurves(pieces.back(), edge);
  }
  return pieces;
}

void VEXPutInPlaceOf(VEXCell* old, const std::vector<VEXCell_var>& parts) {
  // Held because the domains let go of the old cell below while it is still compared with.
  const VEXCell_var kept(old);
  // Walks a copy, since taking cells out and adding them can change the cell's own list of
  // domains.
  for (VEXDomain* domain : std::vector(old->GetDomains())) {
    std::vector<std::pair<VEXCell_var, short>> cells;
    for (int i = 1; i <= domain->GetNumberOfCells(); ++i) {
      VEXCell* cell = domain->GetCell(i);
      const short orientation = domain->GetCellOrientation(i);
      // Where the old cell is passed backwards the parts are too: a, old, b with parts p, q
      // becomes a, q, p, b. Each part takes over the orientation.
      if (cell != old)
        cells.emplace_back(cell, orientation);
      else if (orientation > 0)
        for (const VEXCell_var& part : parts)
          cells.emplace_back(part, orientation);
      else
        for (auto part = parts.rbegin(); part != parts.rend(); ++part)
          cells.emplace_back(*part, orientation);
    }
    // The domain is emptied and filled anew to keep the order of its cells; the list above holds
    // them meanwhile.
    while (domain->GetNumberOfCells() > 0)
      domain->RemoveCell(domain->GetCell(1));
    for (const auto& [cell, orientation] : cells)
      domain->AddCell(cell, 1, orientation);
  }
}
