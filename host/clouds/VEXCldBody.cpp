/*
 * Keeps the cells of a cloud and their uses in step with the container. While the body is in one,
 * each cell in either list has one use from it: Enter gives them, Leave takes them back, and
 * AddCell and Keep add the use of a cell that comes later. Questions about points go to the cells
 * or to the tree of the cloud.
 */
#include "VEXCldBody.h"

#include <algorithm>

#include "VEXCldSetOfScans.h"
#include "VEXCldTree.h"

void VEXCldBody::AddCell(VEXCldCell* cell) {
  if (!cell || std::count(_cells.begin(), _cells.end(), cell))
    return;
  _cells.emplace_back(cell);
  // The new use comes before the old one is taken away below. A cell that moves over from _made
  // would otherwise be without a use for a moment.
  if (GetContainer())
    cell->AddUse();
  if (std::erase(_made, cell) && GetContainer())
    cell->RemoveUse();
  Change();
}

void VEXCldBody::Keep(VEXCldCell* cell) {
  _made.emplace_back(cell);
  if (GetContainer())
    cell->AddUse();
}

void VEXCldBody::Close() {
  for (VEXCldCell* cell : _cells)
    cell->Close();
}

void VEXCldBody::GetCells(VEXListPtrVEXCldCell& cells, int kind, int) const {
  cells.RemoveAll();
  // A set that is asked for itself is given whole; its scans are looked at only if it isn't, so no
  // scan comes beside its own set.
  const auto isAsked = [kind](const VEXCldCell* cell) { return cell->IsATypeOf(static_cast<unsigned>(kind)) != 0; };
  for (VEXCldCell* cell : _cells)
    if (isAsked(cell))
      cells.Append(cell);
    else if (const auto* set = dynamic_cast<const VEXCldSetOfScans*>(cell))
      for (VEXCldScan* scan : set->GetScans())
        if (isAsked(scan))
          cells.Append(scan);
}

int VEXCldBody::ProjectPoint(const VEXMathPoint& point, VEXMathPoint& nearest, void*, int, double) const {
  const std::vector<VEXMathPoint> found = VEXCldTree::Of(this).FindNearest(point, 1);
  if (!found.empty())
    nearest = found[0];
  return found.empty() ? 0 : 1;
}

void VEXCldBody::Enter() {
  for (const auto* cells : {&_cells, &_made})
    for (VEXCldCell* cell : *cells)
      cell->AddUse();
}

void VEXCldBody::Leave(int mode, VEXHDKJournalList* journal) {
  for (const auto* cells : {&_cells, &_made})
    for (VEXCldCell* cell : *cells)
      cell->RemoveUse(mode, journal);
}
