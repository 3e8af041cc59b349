#pragma once

#include "VEXCellHistory.h"
#include "VEXTopSplitWire.h"

/// Cuts a shell along a wire that lies on it and keeps one side.
class VEXTopSplitShell : public VEXTopOperator {
public:
  /// Mode 1 keeps what lies left of the wire, seen against the normal, every other what lies right.
  VEXTopSplitShell(VEXGeoFactory*, VEXTopData*, VEXBody* shell, VEXBody* wire, VEXHybSelectionMode, int extrapolate);
  /// VEXError 6051: the wire does not separate anything; 6605: it misses the shell.
  int Run() override;

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  VEXBody_var _shell, _wire;
  VEXHybSelectionMode _mode;
  bool _extrapolates; // a wire that stops short goes on to the border
  VEXCellHistory _made;
};

VEXTopSplitShell* VEXCreateTopSplitShell(VEXGeoFactory*, VEXTopData*, VEXBody* shell, VEXBody* wire,
                                         VEXHybSelectionMode, int extrapolate);
