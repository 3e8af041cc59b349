/*
 * Finds out which input bodies have a cell among the first objects of the deletions in the
 * journal. Without a journal or such objects the values stay empty.
 */
#include "VEXKyProjectionReport.h"

#include <algorithm>
#include <unordered_set>

#include "VEXKyJournalServices.h"

HRESULT VEXKyProjectionReport::ComputeReport() {
  _values.RemoveAll();
  if (!_data.GetJournal())
    return E_FAIL;
  VEXListPtrVEXGeometry origins;
  VEXKyJournalServices().GetObjects(_data.GetJournal(), VEXKyFirstObjects, origins, VEXHDKJournal::Deletion);
  const std::unordered_set<const VEXGeometry*> used(origins.begin(), origins.end());
  if (used.empty())
    return E_FAIL;
  for (const VEXBody* cutting : _inputs) {
    VEXListPtrVEXCell cells;
    if (cutting)
      cutting->GetAllCells(cells);
    // A null input has no cells and gets false, so the values keep the order and number of the
    // inputs.
    _values.Append(std::any_of(cells.begin(), cells.end(), [&](const VEXCell* cell) { return used.contains(cell); }));
  }
  return E_FAIL;
}
