#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// Makes a wire longer at one end, with new edges that go on straight: in space, or in the parameters of the faces of a
/// support, where they end at its border at the latest. Null when the limit is never met.
class VEXTopExtrapolWireOpe : public VEXTopOperator {
public:
  VEXTopExtrapolWireOpe(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* support)
      : VEXTopOperator(factory, data), _wire(wire), _support(support) {}
  void SetMode(int) {} // every kind leaves along the tangent
  void SetLimit(VEXVertex* end, double length) { _end = end, _length = length, _limit = nullptr; }
  void SetLimit(VEXVertex* end, VEXBody* limit) { _end = end, _limit = limit; }
  int Run() override;

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  VEXBody_var _wire, _support, _limit;
  VEXVertex_var _end;
  double _length = 0;
  VEXCellHistory _made;
};

VEXTopExtrapolWireOpe* VEXCreateTopExtrapolWireOpe(VEXGeoFactory*, VEXTopData*, VEXBody* wire, VEXBody* support);
