#pragma once

#include <memory>

#include "VEXKyConnectionOper.h"
#include "VEXKyFoundPairs.h"
#include "VEXKyMirroredBorder.h"
#include "VEXKyOneBorderOper.h"

/// Finds the borders of two surfaces that run along each other, those that are meant to as well.
class VEXKySurfConnectionOper : public VEXKyConnectionOper {
public:
  using VEXKyConnectionOper::VEXKyConnectionOper;
  ~VEXKySurfConnectionOper() override;

  /// 0: borders belong together by the size of their surfaces, their direction and how far they face each other. Else,
  /// as unless set, by the tolerance.
  void SetToleranceMode(int mode) { _mode = mode; }
  void SetNeighborsTolerance(double tolerance) { _tolerance = tolerance; } // 0.3 unless set
  void SetComputationLevel(VEXKyPtsToCrvDistOper::ComputationLevel level) { _level = level; }
  void SetIgnoreFreeEdgeMode(const unsigned char& mode) {
    _ignoresShortEdges = mode == 1;
  } // shorter than the tolerance
  void SetConnectCheckerOption() { _isForBlend = false; }
  /// A blend may join what a check would not. In mode 0 a nearer connection replaces those of the faces before.
  void SetMatchBlendOption() { _isForBlend = true; }
  void SetPairOfNeighboringCells(VEXCell* edge1, VEXCell* edge2) { _neighbors[0] = edge1, _neighbors[1] = edge2; }
  /// Of the first cell alone, with a border given as neighbouring cell: does it meet its image in this plane?
  void SetMirrorPlane(VEXPlane* plane) { _plane = plane; }

  void Run() override; // throws VEXFrFOpeInputError for a mirrored border that runs along no parameter line
  VEXUnicodeString GetClassNameW() override { return "VEXKySurfConnectionOper"; }
  /// Null asks for the first pair, a pair for the next one. 0 when there is none.
  int GetNextPairOfCurves(VEXKyPairOfCurves*& pair) const;
  double GetMeanAngle();                                        // degrees, at the last pair; 180 before there was one
  void GetBorder(VEXPLine*& border) const { border = _border; } // that was last mirrored

private:
  using Pairs = VEXKyFoundPairs<VEXKyPairOfCurves>;
  bool AreNear();
  bool MeetsItsImage();
  VEXPLine* FindMirroredBorder();
  void CompareFaces(VEXFace*, VEXFace*, const VEXListPtrVEXCell ends[2]);
  Pairs::List CompareEdges(const VEXListPtrVEXBaseUnknown&, VEXFace*, const VEXListPtrVEXBaseUnknown&, VEXFace*);
  void DropShortEdges(VEXListPtrVEXBaseUnknown&) const;
  bool BelongTogether(VEXKyPairOfCurves&, const VEXFace*, const VEXFace*);

  Pairs _pairs;
  VEXKyPtsToCrvDistOper::ComputationLevel _level = VEXKyPtsToCrvDistOper::Distances;
  double _meanAngle = 180, _leastMeanDistance = VEXMathInfinite, _tolerance = 0.3;
  int _mode = 1;
  bool _isForBlend = false, _ignoresShortEdges = false;
  VEXCell* _neighbors[2] = {};
  VEXPlane* _plane = nullptr;
  VEXPLine* _border = nullptr;
  std::unique_ptr<VEXTemporary<VEXPLine>> _ownBorder;
};
