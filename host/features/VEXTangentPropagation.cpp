/*
 * Grows a selection of edges or faces across smooth borders and copies the result into a body.
 * Collect floods outwards from the start cells, asking AreSmooth at each border it meets; Extract
 * then makes one body per cell and joins them.
 */
#include "VEXTangentPropagation.h"

#include <algorithm>
#include <cmath>

#include "VEXError.h"
#include "VEXHybAssemble.h"
#include "VEXSmoothness.h"
#include "VEXTopExtract.h"

bool VEXTangentPropagation::AreSmooth(const VEXCell* cell, const VEXCell* other, const VEXCell* border) {
  if (const auto* edge = dynamic_cast<const VEXEdge*>(cell))
    return VEXGoesOnSmoothly(edge, dynamic_cast<const VEXEdge*>(other), dynamic_cast<const VEXVertex*>(border));
  const auto* face = dynamic_cast<const VEXFace*>(cell);
  const auto* edge = dynamic_cast<const VEXEdge*>(border);
  if (!face || !edge)
    return false;
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  // Faces are compared at one point only, halfway along the edge's parameters: limits 2 and 6 give
  // 4.
  const VEXCrvParam middle = edge->GetCurve()->CreateParam((start.GetParam() + end.GetParam()) / 2);
  return std::abs(face->GetAngle(dynamic_cast<const VEXFace*>(other), edge, middle)) < VEXSmoothAngle;
}

std::vector<VEXCell*> VEXTangentPropagation::Collect(const std::vector<VEXCell*>& start, const VEXBody* body) {
  std::vector<VEXCell*> cells = start;
  // The list grows while it is walked, so neighbours just added are expanded in their turn. An
  // index is used because push_back may invalidate iterators.
  for (std::size_t i = 0; i < cells.size(); ++i)
    for (const VEXCellIterator::Entry& border : cells[i]->GetBorders()) {
      VEXListPtrVEXCell neighbours;
      border.cell->GetUsers(body, neighbours);
      // The search through what is already collected keeps each neighbour from being added twice
      // and lets the loop end on closed shapes.
      for (VEXCell* neighbour : neighbours)
        if (std::find(cells.begin(), cells.end(), neighbour) == cells.end() &&
            AreSmooth(cells[i], neighbour, border.cell))
          cells.push_back(neighbour);
    }
  // Cells are only ever appended, so an equal size means that nothing was found; an empty start
  // throws as well.
  if (cells.size() == start.size())
    throw VEXError("Nothing continues the element smoothly.");
  return cells;
}

VEXBody* VEXTangentPropagation::Extract(VEXGeoFactory& factory, const std::vector<VEXCell*>& cells,
                                        VEXHDKJournalList& journal) {
  VEXTopData data(nullptr, &journal);
  VEXListPtrVEXBody pieces;
  for (VEXCell* cell : cells) {
    VEXTopExtract extract(&factory, &data, cell, 0);
    extract.Run();
    pieces.Append(extract.GetResult());
  }
  // A single piece needs no joining and is itself the result, so it must not be removed. The list
  // counts from 1.
  if (pieces.Size() == 1)
    return pieces[1];
  VEXHybAssemble assemble(&factory, &data, pieces);
  assemble.Run();
  // The pieces were only input to the assembly and are removed from the factory once it has run.
  for (VEXBody* piece : pieces)
    factory.Remove(piece, 1);
  return assemble.GetResult();
}
