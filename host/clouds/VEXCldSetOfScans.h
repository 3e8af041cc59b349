/*
 * Groups scans into one cell that answers with their points, in the order in which they were
 * added. It reads the scans anew at each question and keeps no copy of the coordinates.
 */
#pragma once

#include "VEXCldScan.h"

/// Scans that belong together, in order.
class VEXCldSetOfScans : public VEXClass<VEXCldSetOfScans, VEXCldCell> {
public:
  static constexpr unsigned TypeCode = 0x0D222005;
  void AddScan(VEXCldScan*); // twice counts once
  const std::vector<VEXCldScan_var>& GetScans() const { return _scans; }

  std::vector<Run> GetRuns() const override { return GetRunsOf(_scans); }
  // The greatest count among the set and its scans, so a scan that is inverted or gets a point
  // also makes the set count as changed, though nobody tells the set.
  std::uint64_t GetChangeCount() const override { return GetChangeCountWith(_scans); }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  std::vector<VEXCldScan_var> _scans;
};
using VEXCldSetOfScans_var = VEXVar<VEXCldSetOfScans>;
