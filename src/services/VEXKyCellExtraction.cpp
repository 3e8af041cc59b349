/*
 * Lists the cells of highest dimension in each domain of a body, and builds a separate body from
 * one such cell.
 */
#include "VEXKyCellExtraction.h"

#include "VEXKyTopologyServices.h"
#include "VEXTopExtract.h"

std::vector<VEXCell*> VEXKyGetPieces(const VEXBody* body) {
  std::vector<VEXCell*> pieces;
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    for (int dimension = 2; dimension >= 0; --dimension)
      if (const std::unique_ptr<VEXCellHashTable> cells(body->GetDomain(i)->GetCells(dimension)); cells) {
        // The table is deleted at the end of this pass; the list keeps bare cell pointers that it
        // does not own.
        for (VEXCell* cell = cells->Next(nullptr); cell; cell = cells->Next(cell))
          pieces.push_back(cell);
        break;
      }
  return pieces;
}

VEXBody* VEXKyExtractPiece(VEXGeoFactory* factory, VEXTopData* data, VEXCell* cell) {
  if (cell->GetDimension() == 0) {
    VEXBody* body = nullptr;
    return CreateBodyFromCell(factory, cell, 0, body, data) ? body : nullptr;
  }
  VEXTopExtract extract(factory, data, cell, 0);
  return extract.Run() == 1 ? extract.GetResult() : nullptr;
}
