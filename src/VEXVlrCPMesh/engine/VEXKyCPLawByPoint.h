#pragma once

#include "VEXKyCPLaw.h"

/// The law of a single mesh: the move dies away towards the rows and columns that bound the selection.
class VEXKyCPLawByPoint : public VEXKyCPLaw {
public:
  using VEXKyCPLaw::VEXKyCPLaw;
  HRESULT Compute() override;

private:
  void WeighFrom(const VEXKyCPLine& hand, int place, const VEXKyCPMarks&, const Choice&, bool isCrossFixed);
};
