#pragma once

#include "VEXTopCutting.h"
#include "VEXTopOperator.h"

/// Edits of living bodies.
class VEXTopologicalOperator : public VEXTopOperator {
public:
  VEXTopologicalOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body = nullptr) : VEXTopOperator(factory, data), _body(body) {}

  void RemoveBody(VEXBody*);
  void ResetBoxes(VEXBody* = nullptr); // all cells follow their geometry now

  static int CalculatePosition(const VEXSurParam&, VEXFace*, VEXCell** border = nullptr); // -1 inside, 0 on the border, 1 outside

  /// Cuts at the border of a face. Answers the number of parts, in curve order, with a position code for each; the
  /// arrays are new[], the caller's. Where the cell stood, its parts stand.
  int SplitWire(VEXWire*, VEXFace*, VEXCell**& parts, short*& codes);
  int SplitEdge(VEXEdge*, VEXFace*, VEXEdge**& parts, short*& codes, VEXLoop* = nullptr, int = 1);
  /// Cuts a face along edges that lie on it; the parts share nothing along the cut. Answers how many there are.
  int DisconnectFace(VEXFace*, VEXBody* wire);

private:
  VEXBody* _body;
};
