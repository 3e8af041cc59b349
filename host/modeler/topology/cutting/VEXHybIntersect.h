#pragma once

#include "VEXBodyContacts.h"
#include "VEXTopOperator.h"

/// What two bodies have in common: points, wires, and faces where two of them coincide; a domain for each connected
/// part. A solid counts by its faces. Null when they miss by more than the resolution.
class VEXHybIntersect : public VEXTopOperator {
public:
  VEXHybIntersect(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second)
      : VEXTopOperator(factory, data), _first(first), _second(second) {}
  void SetBoundaryResultMode(int mode) { _ends = mode; } // 1: an overlap of curves is given by its end points
  int Run() override;

protected:
  void Report(VEXHDKJournalList*) override;

private:
  bool MeetInPoints();
  VEXPoint* MakePoint(const VEXBodyContact&) const;

  VEXBody_var _first, _second;
  int _ends = 0;
  std::shared_ptr<void> _history;
  std::vector<std::pair<VEXCell_var, VEXVertex_var>> _made; // by hand: from which cell
};

VEXHybIntersect* VEXCreateTopIntersect(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXBody*);
