#pragma once

#include "VEXMathSetOfPointsND.h"
#include "VEXRepPath.h"

class VEX3DBagRep;
class VEXViewer;

/// The outline of a closed polygon, over the scene of the current viewer as long as this lives. It is never hit.
class VEXKyTrapRep {
public:
  explicit VEXKyTrapRep(const VEXMathSetOfPointsND* corners); // they are read now; null shows nothing
  VEXKyTrapRep(const VEXKyTrapRep&) = delete;
  VEXKyTrapRep& operator=(const VEXKyTrapRep&) = delete;
  ~VEXKyTrapRep();

private:
  void DrawPlaneRep(const VEXMathSetOfPointsND& corners);

  VEXViewer* _viewer = nullptr; // it may close before
  VEX3DBagRep* _edges = nullptr;
  VEXVar<VEXPickPath> _overlay;
};
