#pragma once

#include <memory>

#include "VEXTopConcatenation.h"

/// Makes one cell of several: of the edges of a wire, or of two neighbouring faces of a shell, which may be deformed a
/// little for it. Everything but a smooth merge within the threshold is refused.
class VEXKyConcatenationOper {
public:
  /// The faces to merge are the first two cells; without them the first two of the shell.
  VEXKyConcatenationOper(VEXGeoFactory*, VEXBody*, const VEXListPtrVEXCell& cells, double threshold,
                         VEXHDKJournalList*);
  VEXKyConcatenationOper(const VEXKyConcatenationOper&) = delete;
  VEXKyConcatenationOper& operator=(const VEXKyConcatenationOper&) = delete;

  /// The smallest threshold that allows the merge. 0 found, 1 there is nothing to merge, else it can't be done.
  int ComputeThresholdValue(double& threshold);
  int Run();                                      // 0 merged, -1 failed, else why two faces don't go together
  VEXBody* GetResult() { return _result; }        // the caller's
  int GetDeformation(double& deformation) const { // of the merge
    deformation = _deformation;
    return 0;
  }

private:
  void Merge(VEXTopConcatenation&);

  VEXHDKJournalList* _journal;
  std::unique_ptr<VEXTopConcatenateSurOperator> _faces;
  std::unique_ptr<VEXTopConcatenateCrvOperator> _edges;
  VEXBody_var _result;
  double _deformation = 0;
};
