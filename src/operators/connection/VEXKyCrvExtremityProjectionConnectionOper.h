#pragma once

#include "VEXKyConnectionOper.h"

/// Finds the free ends of the wires of one body that touch an edge of another, be it in its middle.
class VEXKyCrvExtremityProjectionConnectionOper : public VEXKyConnectionOper {
public:
  VEXKyCrvExtremityProjectionConnectionOper(VEXBody* ofEnds, VEXBody* other)
      : VEXKyConnectionOper(ofEnds, other, nullptr) {}
  VEXKyCrvExtremityProjectionConnectionOper(VEXCell* cell1, VEXCell* cell2) // finds nothing: it needs bodies
      : VEXKyConnectionOper(cell1, cell2, nullptr) {}

  void SetNeighborsTolerance(double tolerance) { _tolerance = tolerance; } // 0.3 unless set
  void SetToleranceMode(int mode) { _mode = mode; } // other than 1: only what the boxes of the wires don't rule out

  void Run() override;
  VEXUnicodeString GetClassNameW() override { return "VEXKyCrvExtremityProjectionConnectionOper"; }
  /// The first end with its edge when one of both is null, else those after them. 0 when there are none.
  unsigned char GetNextPairOfVertexAndEdge(VEXVertex*&, VEXEdge*&) const;

private:
  bool AreNear() const;

  std::vector<std::pair<VEXVertex*, VEXEdge*>> _found;
  double _tolerance = 0.3;
  int _mode = 1;
};
