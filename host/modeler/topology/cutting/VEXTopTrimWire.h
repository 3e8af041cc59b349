#pragma once

#include "VEXTopOperator.h"
#include "VEXWirePath.h"

/// Makes one wire of two that cross. Where they meet once, a part of a wire lies behind the crossing (+) or before it;
/// where they meet twice, between the crossings (+) or outside. Over a common stretch they meet where it begins, and it
/// comes into the new wire once.
class VEXTopTrimWire : public VEXTopOperator {
public:
  /// Modes 1 to 4 keep (+, +), (-, +), (+, -), (-, -) of the first and the second wire.
  VEXTopTrimWire(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second, int mode)
      : VEXTopOperator(factory, data), _wires{first, second}, _mode(mode) {}
  int Run() override; // VEXError when they do not meet, or too often

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  struct Meeting {
    std::vector<VEXMathPoint> points; // one or two
    bool isStretch;                   // between them
  };
  Meeting Meet() const;
  bool IsPlus(int wire) const { return wire == 0 ? _mode == 1 || _mode == 3 : _mode == 1 || _mode == 2; }
  VEXWirePath::Steps Keep(int wire, const std::vector<VEXMathPoint>& crossings) const;
  bool KeepsStretch(int wire, const Meeting&) const;
  VEXWirePath::Steps KeepBesidesStretch(const Meeting&) const;

  VEXBody_var _wires[2];
  int _mode;
  VEXCellHistory _made;
};

VEXTopTrimWire* VEXCreateTopTrimWire(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody*, int mode);
