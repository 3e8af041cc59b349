/*
 * Passes the uses of a set on to its scans, so that they enter and leave the container with it.
 */
#include "VEXCldSetOfScans.h"

#include <algorithm>

void VEXCldSetOfScans::AddScan(VEXCldScan* scan) {
  if (!scan || std::count(_scans.begin(), _scans.end(), scan))
    return;
  _scans.emplace_back(scan);
  // A scan added earlier than this gets its use from Enter.
  if (GetContainer())
    scan->AddUse();
  Change();
}

void VEXCldSetOfScans::Enter() {
  for (VEXCldScan* scan : _scans)
    scan->AddUse();
}

void VEXCldSetOfScans::Leave(int mode, VEXHDKJournalList* journal) {
  for (VEXCldScan* scan : _scans)
    scan->RemoveUse(mode, journal);
}
