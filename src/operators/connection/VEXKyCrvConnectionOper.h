#pragma once

#include "VEXKyConnectionOper.h"
#include "VEXKyFoundPairs.h"
#include "VEXKyPairOfVertices.h"

/// Finds where the free ends of two wires, or the ends of two edges, meet.
class VEXKyCrvConnectionOper : public VEXKyConnectionOper {
public:
  VEXKyCrvConnectionOper(VEXBody* body1, VEXBody* body2) : VEXKyConnectionOper(body1, body2, nullptr) {}
  VEXKyCrvConnectionOper(VEXCell* cell1, VEXCell* cell2) : VEXKyConnectionOper(cell1, cell2, nullptr) {}

  /// 1, unless set: the tolerance is a distance. 0: ends may be a tenth of the shorter edge apart. Else they coincide.
  void SetToleranceMode(int mode) { _mode = mode; }
  void SetNeighborsTolerance(double tolerance) { _tolerance = tolerance; } // 0.3 unless set
  void SetPairOfNeighboringCells(VEXCell* vertex1, VEXCell* vertex2) { _neighbors[0] = vertex1, _neighbors[1] = vertex2; }

  void Run() override;
  VEXUnicodeString GetClassNameW() override { return "VEXKyCrvConnectionOper"; }
  /// Null asks for the first pair, a pair for the next one. 0 when there is none.
  int GetNextPairOfVertices(VEXKyPairOfVertices*& pair) const;

private:
  void Compare(VEXEdge* edge1, const VEXListPtrVEXBaseUnknown& vertices1, VEXEdge* edge2,
               const VEXListPtrVEXBaseUnknown& vertices2);
  bool AreNear(const VEXPoint*, const VEXPoint*, const VEXEdge*, const VEXEdge*) const;

  VEXKyFoundPairs<VEXKyPairOfVertices> _pairs;
  double _tolerance = 0.3;
  int _mode = 1;
  VEXCell* _neighbors[2] = {};
};
