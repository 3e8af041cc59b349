#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// The wires of a section with as few edges as they can have: those that go on smoothly become one, which has their
/// shape. The result is the section itself where there is nothing to join.
class VEXTopMostContinuousGeoInWireOperator : public VEXTopOperator {
public:
  VEXTopMostContinuousGeoInWireOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* section)
      : VEXTopOperator(factory, data), _section(section) {}
  int Run() override;

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  VEXBody_var _section;
  VEXCellHistory _made;
};

/// Of the section of two bodies.
VEXTopMostContinuousGeoInWireOperator* VEXPGMCreateTopMostContinuousGeoInWireOperator(VEXGeoFactory*, VEXTopData*,
                                                                                      VEXBody* section, VEXBody* first,
                                                                                      VEXBody* second);
