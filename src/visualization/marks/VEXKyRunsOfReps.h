#pragma once

#include <vector>

#include "VEX3DBagRep.h"

/// The children of a bag, many reps side by side that have areas around them. Only few are under the mouse: a pick asks
/// the sphere around a run of them before it asks each, and where some lie right under the mouse, the areas of the
/// others don't count.
class VEXKyRunsOfReps {
public:
  void Forget() { _runs.clear(); } // children have come, gone or moved
  /// For a pick: draws those that may be hit. Children follow each other in rows of that length. Where all lead to the
  /// same thing, one right under the mouse is enough.
  void Draw(const VEX3DBagRep&, int lengthOfRow, VEXRender&, bool oneIsEnough = false);

private:
  struct Run {
    int first, end;
    VEX3DBoundingSphere around;
  };
  std::vector<int> FindRightUnder(const VEX3DBagRep&, const std::vector<const Run*>&, VEXRender&,
                                  bool oneIsEnough) const;
  void Measure(const VEX3DBagRep&, int lengthOfRow);

  std::vector<Run> _runs; // none: to be measured
  std::vector<VEXMathPointf> _centres;
  float _aimedAt = 0; // how near counts as right under the mouse, in millimetres
};
