#pragma once

#include "VEXEdge.h"
#include "VEXFace.h"

/// Two borders that run side by side over part of their length. It only names what it is given.
class VEXKyPairOfCurves {
public:
  VEXKyPairOfCurves(VEXCurve* curve1, VEXCurve* curve2); // null is allowed; in their present limits
  VEXKyPairOfCurves(const VEXKyPairOfCurves&) = default;
  VEXKyPairOfCurves& operator=(const VEXKyPairOfCurves&) = default;
  virtual ~VEXKyPairOfCurves() = default;

  VEXCurve* GetCurve1() const { return _sides[0].curve; }
  VEXCurve* GetCurve2() const { return _sides[1].curve; }
  void SetCurve1(VEXCurve* curve) { _sides[0].curve = curve; }
  void SetCurve2(VEXCurve* curve) { _sides[1].curve = curve; }
  VEXSurface* GetSurface1() const { return _sides[0].surface; }
  VEXSurface* GetSurface2() const { return _sides[1].surface; }
  void SetSurface1(VEXSurface* surface) { _sides[0].surface = surface; }
  void SetSurface2(VEXSurface* surface) { _sides[1].surface = surface; }

  // The common part; it may run from the higher parameter to the lower.
  void GetStartLimitCurve1(VEXCrvParam& start) const { start = _sides[0].start; }
  void GetEndLimitCurve1(VEXCrvParam& end) const { end = _sides[0].end; }
  void GetStartLimitCurve2(VEXCrvParam& start) const { start = _sides[1].start; }
  void GetEndLimitCurve2(VEXCrvParam& end) const { end = _sides[1].end; }
  void SetStartLimitCurve1(const VEXCrvParam& start) { _sides[0].start = start; }
  void SetEndLimitCurve1(const VEXCrvParam& end) { _sides[0].end = end; }
  void SetStartLimitCurve2(const VEXCrvParam& start) { _sides[1].start = start; }
  void SetEndLimitCurve2(const VEXCrvParam& end) { _sides[1].end = end; }

  // Only edge and face together tell the orientations, and only once the curve of that side is known.
  void GetEdge1(VEXEdge*& edge) const { edge = _sides[0].edge; }
  void GetEdge2(VEXEdge*& edge) const { edge = _sides[1].edge; }
  void SetEdge1(VEXEdge* edge) { _sides[0].edge = edge; }
  void SetEdge2(VEXEdge* edge) { _sides[1].edge = edge; }
  void GetEdgeAndFace1(VEXEdge*& edge, VEXFace*& face) const { edge = _sides[0].edge, face = _sides[0].face; }
  void GetEdgeAndFace2(VEXEdge*& edge, VEXFace*& face) const { edge = _sides[1].edge, face = _sides[1].face; }
  void SetEdgeAndFace1(VEXEdge* edge, VEXFace* face) { _sides[0].SetEdgeAndFace(edge, face); }
  void SetEdgeAndFace2(VEXEdge* edge, VEXFace* face) { _sides[1].SetEdgeAndFace(edge, face); }

  /// Each 1 or -1. The orientation of the material, times surface normal × derivative of the curve, points into the
  /// face.
  void GetOrientationCrv1(short& orientation) const { orientation = _sides[0].material; }
  void GetOrientationCrv2(short& orientation) const { orientation = _sides[1].material; }
  void GetOrientationMat1(short& orientation) const { orientation = _sides[0].material; }
  void GetOrientationMat2(short& orientation) const { orientation = _sides[1].material; }
  void SetOrientationMat2(short orientation) { _sides[1].material = orientation; } // of a curve inside a face
  void GetOrientationSurf1Face1(short& orientation) const { orientation = _sides[0].faceOnSurface; }
  void GetOrientationSurf2Face2(short& orientation) const { orientation = _sides[1].faceOnSurface; }

  /// As far as they are within it the curves run together: give more than the widest gap that counts.
  void GetNeighborsTolerance(double& tolerance) const { tolerance = _tolerance; }
  void SetNeighborsTolerance(double tolerance) { _tolerance = tolerance, _isToleranceSet = true; }

  /// One curve for the common part, with the points at its ends.
  void GetMergedCurve(VEXEdgeCurve*& merged) const { merged = _merged; }
  void GetVerticesPointsOnEdgeCurve(VEXPointOnEdgeCurve*& start, VEXPointOnEdgeCurve*& end) const {
    start = _ends[0], end = _ends[1];
  }
  void SetMergedCurve(VEXEdgeCurve* merged, double tolerance) { _merged = merged, _tolerance = tolerance; }
  /// Makes it anew, once a tolerance was set; the old one is forgotten, not removed. Level 2 goes by curve 1. Levels 0
  /// and 1 compare what either curve finds and take the shorter; when neither covers the other, level 1 takes that of
  /// curve 2 and level 0 none. 1 made.
  int UpdateMergedCurve(short level);
  /// Takes the merged curve and its points out of the factory.
  void RemoveMergedCurve();

  /// The same curves with the same common part, in whatever order.
  int IsEqualTo(const VEXKyPairOfCurves*) const;

private:
  struct Side {
    VEXCurve* curve = nullptr;
    VEXCrvParam start, end;
    VEXSurface* surface = nullptr;
    VEXEdge* edge = nullptr;
    VEXFace* face = nullptr;
    short material = 1, faceOnSurface = 1;

    explicit Side(VEXCurve*);
    void SetEdgeAndFace(VEXEdge*, VEXFace*);
    bool IsSameAs(const Side&) const;
  };
  Side _sides[2];
  double _tolerance = 0.3;
  bool _isToleranceSet = false;
  VEXEdgeCurve* _merged = nullptr;
  VEXPointOnEdgeCurve* _ends[2] = {};
};
using VEXListPtrVEXKyPairOfCurves = VEXListPtr<VEXKyPairOfCurves>;
