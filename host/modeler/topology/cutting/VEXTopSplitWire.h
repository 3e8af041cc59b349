#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// Which part of a body stays.
using VEXHybSelectionMode = int;

/// Cuts a wire at a point and keeps one side. Null when nothing lies there.
class VEXTopSplitWire : public VEXTopOperator {
public:
  /// Mode 1 keeps the side where the parameters of the cut edge's curve are higher, every other the lower one.
  VEXTopSplitWire(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* point, VEXHybSelectionMode mode)
      : VEXTopOperator(factory, data), _wire(wire), _point(point), _mode(mode) {}
  int Run() override; // VEXError when the point misses the wire

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  VEXBody_var _wire, _point;
  VEXHybSelectionMode _mode;
  VEXCellHistory _made;
};

VEXTopSplitWire* VEXCreateTopSplitWire(VEXGeoFactory*, VEXTopData*, VEXBody* wire, VEXBody* point, VEXHybSelectionMode);
