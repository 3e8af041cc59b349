#pragma once

#include "VEXKyConnectionOper.h"
#include "VEXTemporary.h"

/// Finds the free borders of one body that run along a face of another, be it in its middle or just beside it.
class VEXKySurfBorderProjectionConnectionOper : public VEXKyConnectionOper {
public:
  VEXKySurfBorderProjectionConnectionOper(VEXBody* ofBorders, VEXBody* other)
      : VEXKyConnectionOper(ofBorders, other, nullptr) {}
  VEXKySurfBorderProjectionConnectionOper(VEXCell* cell1, VEXCell* cell2) // finds nothing: it needs bodies
      : VEXKyConnectionOper(cell1, cell2, nullptr) {}

  void SetToleranceMode(int mode) { _mode = static_cast<unsigned char>(mode); } // only 1, as unless set, finds anything
  void SetNeighborsTolerance(double tolerance) { _tolerance = tolerance; }      // 0.3 unless set

  void Run() override;
  VEXUnicodeString GetClassNameW() override { return "VEXKySurfBorderProjectionConnectionOper"; }
  /// The first border with the face that it meets when one of both is null, else those after them. 0 when there are
  /// none; after the last both become null. On request also what the border projects to, or the border beside it, and
  /// the face that it is of.
  unsigned char GetNextPairOfEdgeAndFace(VEXEdge*& border, VEXFace*&, VEXEdge** projected = nullptr,
                                         VEXFace** ofBorder = nullptr) const;

private:
  struct Found {
    VEXEdge* border;
    VEXFace* face;
    VEXEdge* projected;
    VEXFace* ofBorder;
  };
  bool AreNear() const;
  void Project(VEXEdge* border);
  void CompareWithBorder(VEXEdge* border, VEXEdge* other);
  void Compare(const Found&);

  std::vector<Found> _found;
  std::vector<VEXTemporary<VEXBody>> _projections;
  double _tolerance = 0.3;
  unsigned char _mode = 1;
};
