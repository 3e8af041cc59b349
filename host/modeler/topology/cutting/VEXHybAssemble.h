#pragma once

#include "VEXTopOperator.h"

/// Joins bodies where their borders touch: one domain for each connected part, cells in the order of the inputs.
/// Doubled edges are dropped; what cannot be joined stays as it is.
class VEXHybAssemble : public VEXTopOperator {
public:
  VEXHybAssemble(VEXGeoFactory*, VEXTopData*, const VEXListPtrVEXBody&);
  void SetTolerance(double tolerance) { _tolerance = tolerance; }
  void SetSuppressMode(int mode) { _suppress = mode; } // 1 drops doubled faces too
  void SetSimplifyMode(int mode) { _simplify = mode; } // 1 rejoins parts of one curve or surface
  int Run() override;

protected:
  void Report(VEXHDKJournalList*) override;

private:
  std::vector<VEXBody_var> _bodies;
  double _tolerance;
  int _suppress = 0, _simplify = 0;
  struct History;
  std::shared_ptr<History> _history;
};

VEXHybAssemble* VEXCreateTopAssemble(VEXGeoFactory*, VEXTopData*, VEXListPtrVEXBody&);
