#pragma once

#include "VEXTopOperator.h"

/// Wires of the borders of a domain, or of the whole body without one, on its own edges: of all free ones with mode 0,
/// of those that hang together with an edge with mode 1, of those that continue it smoothly with mode 2. From an edge
/// between faces it goes on along such edges.
class VEXTopBoundary : public VEXTopOperator {
public:
  VEXTopBoundary(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXDomain*, VEXCell*, int mode);
  int Run() override;

protected:
  void Report(VEXHDKJournalList*) override;

private:
  VEXBody_var _body;
  VEXDomain_var _domain;
  VEXVar<VEXEdge> _edge;
  int _mode;
};

VEXTopBoundary* VEXCreateTopBoundary(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXDomain*, VEXCell*, int mode);
