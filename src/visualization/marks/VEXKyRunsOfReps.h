#pragma once

#include <vector>

#include "VEX3DBagRep.h"

/// The children of a bag, many reps side by side with an area around each. A pick asks the sphere around a run of them
/// before it asks each, and where some lie right under the mouse, the areas of the others don't count.
class VEXKyRunsOfReps {
public:
  void Forget() { _runs.clear(); } // children have come, gone or moved

  struct Found {
    std::vector<int> children; // that may be hit
    bool isAimedAt;            // they lie right under the mouse
  };
  /// For a pick. Children follow each other in rows of that length.
  Found FindUnderMouse(const VEX3DBagRep&, int lengthOfRow, VEXRender&);

private:
  struct Run {
    int first, end;
    VEX3DBoundingSphere around;
  };
  void Measure(const VEX3DBagRep&, int lengthOfRow);

  std::vector<Run> _runs; // none: to be measured
  std::vector<VEXMathPointf> _centres;
  float _aimedAt = 0; // how near counts as right under the mouse, in millimetres
};
