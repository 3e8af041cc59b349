#pragma once

#include "VEXKyConnectionOper.h"

/// Finds whether a wire reaches a surface with one of its ends, whichever of both comes first. It hands out every edge
/// and face that are near each other.
class VEXKySurCrvConnectionOper : public VEXKyConnectionOper {
public:
  VEXKySurCrvConnectionOper(VEXBody* body1, VEXBody* body2) : VEXKyConnectionOper(body1, body2, nullptr) {}
  VEXKySurCrvConnectionOper(VEXCell* cell1, VEXCell* cell2) : VEXKyConnectionOper(cell1, cell2, nullptr) {}

  void SetNeighborsTolerance(double tolerance) { _tolerance = tolerance; } // 0.3 unless set

  void Run() override;
  VEXUnicodeString GetClassNameW() override { return "VEXKySurCrvConnectionOper"; }
  /// The first face and edge when one of both is null, else those after them. 0 when there are none; after the last both
  /// become null.
  int GetNextPair(VEXFace*&, VEXEdge*&) const;

private:
  void Collect(const VEXListPtrVEXCell& faces, const VEXListPtrVEXCell& edges, bool areFacesFirst);
  bool Reaches(const VEXFace*, const VEXEdge*) const;

  std::vector<std::pair<VEXFace*, VEXEdge*>> _found;
  double _tolerance = 0.3;
};
