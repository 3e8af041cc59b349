/*
 * Collects geometry, copies it in one run, then reports the copied cells of the added bodies;
 * images can be read once Run is done.
 */
#include "VEXKyCloneManager.h"

VEXKyCloneManager::VEXKyCloneManager(VEXGeoFactory* factory, VEXTopData* data, VEXCloneManagerType type)
    : _copies(factory, type, data ? data->GetSoftwareConfiguration() : nullptr), _data(data) {}

void VEXKyCloneManager::Add(const VEXGeometry* source) {
  auto* added = const_cast<VEXGeometry*>(source);
  _copies.Add(added);
  if (auto* body = dynamic_cast<VEXBody*>(added))
    _bodies.Append(body);
}

void VEXKyCloneManager::Run() {
  _copies.Run();
  // Without a context or a journal the copies are still made, just not reported.
  VEXHDKJournalList* journal = _data ? _data->GetJournal() : nullptr;
  if (!journal)
    return;
  for (const VEXBody* body : _bodies) {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells);
    for (VEXCell* cell : cells)
      if (VEXGeometry* image = _copies.ReadImage(cell))
        journal->ReportCreation(cell, image);
  }
}

VEXGeometry* VEXKyCloneManager::ReadImage(const VEXGeometry* source) const { return _copies.ReadImage(source); }
