#include "VEXCldSetOfScans.h"

#include <algorithm>

void VEXCldSetOfScans::AddScan(VEXCldScan* scan) {
  if (!scan || std::count(_scans.begin(), _scans.end(), scan))
    return;
  _scans.emplace_back(scan);
  if (GetContainer())
    scan->AddUse();
  Change();
}

std::vector<VEXCldSetOfScans::Run> VEXCldSetOfScans::GetRuns() const {
  std::vector<Run> runs;
  for (const VEXCldScan* scan : _scans)
    for (const Run& run : scan->GetRuns())
      runs.push_back(run);
  return runs;
}

std::uint64_t VEXCldSetOfScans::GetChangeCount() const {
  std::uint64_t count = VEXGeometry::GetChangeCount();
  for (const VEXCldScan* scan : _scans)
    count = std::max(count, scan->GetChangeCount());
  return count;
}

void VEXCldSetOfScans::Enter() {
  for (VEXCldScan* scan : _scans)
    scan->AddUse();
}

void VEXCldSetOfScans::Leave(int mode, VEXHDKJournalList* journal) {
  for (VEXCldScan* scan : _scans)
    scan->RemoveUse(mode, journal);
}
