#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// Makes one wire of two that cross. Where they meet once, a part of a wire lies behind the crossing (+) or before it;
/// where they meet twice, between the crossings (+) or outside.
class VEXTopTrimWire : public VEXTopOperator {
public:
  /// Modes 1 to 4 keep (+, +), (-, +), (+, -), (-, -) of the first and the second wire.
  VEXTopTrimWire(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second, int mode)
      : VEXTopOperator(factory, data), _wires{first, second}, _mode(mode) {}
  int Run() override; // VEXError when they do not meet, or too often

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  std::vector<VEXMathPoint> FindCrossings() const;

  VEXBody_var _wires[2];
  int _mode;
  VEXCellHistory _made;
};

VEXTopTrimWire* VEXCreateTopTrimWire(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody*, int mode);
