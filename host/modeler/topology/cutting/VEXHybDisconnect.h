#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

/// Cuts a body where another one lies on it: shells along its edges, wires at its vertices. One body with every
/// fragment: faces share nothing along the cut, a wire stays one wire.
class VEXHybDisconnect : public VEXTopOperator {
public:
  VEXHybDisconnect(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, VEXBody* cut)
      : VEXTopOperator(factory, data), _body(body), _cut(cut) {}
  void SetQueryMode(int) {} // the result is always whole
  int Run() override;

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  VEXBody_var _body, _cut;
  VEXCellHistory _made;
};

/// The cuttings are what the cut was made from.
VEXHybDisconnect* VEXCreateTopDisconnect(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody* cuttings, VEXBody* cut);
