/*
 * Reads cells, their geometry and places on them from a body. The functions that take a body
 * accept null and then answer null, zero or an empty list.
 */
#include "VEXKyElementCells.h"

#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

VEXCell* VEXKyFirstCell(const VEXBody* body) {
  const VEXDomain* first = body ? body->GetDomain(1) : nullptr;
  return first ? first->GetCell(1) : nullptr;
}

int VEXKyCountCells(const VEXBody* body) {
  int count = 0;
  for (int i = 1; body && i <= body->GetNumberOfDomains(); ++i)
    count += body->GetDomain(i)->GetNumberOfCells();
  return count;
}

// Tries dimension 2, then 1, and stops at the first that yields cells, so faces and edges are
// never mixed and vertices never listed.
VEXListPtrVEXCell VEXKyFacesOrEdges(const VEXBody* body) {
  VEXListPtrVEXCell cells;
  for (int dimension = 2; body && dimension > 0 && !cells.Size(); --dimension)
    body->GetAllCells(cells, dimension);
  return cells;
}

VEXGeometry* VEXKyCarrierOf(const VEXCell* cell) {
  if (const auto* face = dynamic_cast<const VEXFace*>(cell))
    return face->GetSurface();
  return GetFirstCurve(const_cast<VEXEdge*>(dynamic_cast<const VEXEdge*>(cell)));
}

VEXSurLimits VEXKyLimitsOfFace(const VEXFace* face) {
  VEXSurLimits limits;
  // A failure of the host and a bad status both lead to the limits of the whole surface.
  if (!VEXXHContext::Run([&] { face->GetLimits(limits); }) || limits.GetStatus() != 0)
    face->GetSurface()->GetLimits(limits);
  return limits;
}

std::optional<VEXMathPoint> VEXKyPlaceOn(VEXCell* cell, double ratio) {
  std::optional<VEXMathPoint> place;
  VEXXHContext::Run([&] {
    if (const auto* face = dynamic_cast<VEXFace*>(cell); face && face->GetSurface()) {
      VEXSurParam at;
      at.SetParam(ratio, ratio, VEXKyLimitsOfFace(face));
      place = face->GetSurface()->EvalPoint(at);
    } else if (auto* edge = dynamic_cast<VEXEdge*>(cell)) {
      VEXCurve* curve = GetFirstCurve(edge);
      VEXCrvParam start, end;
      // The ratio divides the parameter range, not the length: from 2 to 10, a ratio of 0.25 gives
      // 4.
      if (curve && GetLimitsOfEdge(edge, curve, start, end))
        place = curve->EvalPoint(curve->CreateParam(start.GetParam() + ratio * (end.GetParam() - start.GetParam())));
    }
  });
  return place;
}
