#pragma once

#include "VEXBody.h"
#include "VEXDistanceMin.h"
#include "VEXKyCCKResults.h"

/// Measures how well two curves meet: from each sample of one to its projection on the other, the target. When both run
/// along surfaces it also compares the normals and the curvatures across the border. What it is given stays the
/// caller's and is used by every run.
class VEXKyPtsToCrvDistOper {
public:
  enum ComputationLevel : int { Distances = 0, Gaps = 1, Overlaps = 2 }; // each with those before it

  /// Null is allowed for everything but the target and the samples. Orientations are 1 or -1.
  VEXKyPtsToCrvDistOper(VEXGeoFactory*, VEXCurve* target, VEXMathSetOfPointsND* samples, VEXCurve* sampled,
                        VEXSetOfCrvParams* sampledParams, VEXSurface* targetSurface, VEXSurface* sampledSurface,
                        short targetOrientation, short sampledOrientation, VEXEdge* targetEdge, VEXEdge* sampledEdge,
                        VEXFace* targetFace, VEXFace* sampledFace);
  VEXKyPtsToCrvDistOper(const VEXKyPtsToCrvDistOper&) = delete;
  VEXKyPtsToCrvDistOper& operator=(const VEXKyPtsToCrvDistOper&) = delete;
  virtual ~VEXKyPtsToCrvDistOper() = default;

  void SetDistOperParams(VEXCurve* target, VEXMathSetOfPointsND* samples, VEXCurve* sampled,
                         VEXSetOfCrvParams* sampledParams, VEXSurface* targetSurface, VEXSurface* sampledSurface,
                         short targetOrientation, short sampledOrientation, VEXEdge* targetEdge, VEXEdge* sampledEdge,
                         VEXFace* targetFace, VEXFace* sampledFace);
  void SetComputationLevel(ComputationLevel level) { _level = level; }
  void SetIterativeAlgo(int iterative) { _iterative = iterative; } // each search starts from the last projection
  void SetMergedCurve(VEXEdgeCurve* merged) { _merged = merged; }  // of both curves: it tells the projections

  int Run(); // 1 done, 0 failed
  VEXKyCCKResults* GetResults() { return &_results; }
  /// Why there are no angles: 1 the sampled surface is singular there, 2 the target's.
  int GetErrorCode() const { return _errorCode; }

private:
  struct Side {
    VEXCurve* curve;
    VEXSurface* surface;
    short orientation;
    VEXEdge* edge;
    VEXFace* face;
  };
  struct Foot { // of a sample on the target
    VEXCrvParam param;
    VEXMathPoint point;
    double distance = 0;
  };
  struct Border; // where a sample meets the target: both surfaces there

  int Measure();
  void Retarget(); // after a change of the curves
  int GetRelativeSurfaceOrientation();
  VEXMathPoint GetSample(int i) const;
  bool Search(const VEXMathPoint&, const VEXCrvParam* start, Foot&);
  bool FollowMergedCurve(int i, Foot&) const;
  bool ComputeDistance(int i, const VEXCrvParam* previous, Foot&);
  bool GetBorder(int i, const Foot&, Border&) const;
  bool GetRegularBorder(int i, const Foot&, Border&);
  bool GetNeighbour(int i, Border&); // of a singular sample
  double ComputeAngle(const Border&, VEXMathVector& normal) const;
  double ComputeCurvature(const Border&, double size, VEXMathVector& normal) const;
  int ComputeOverlap(int i, const Foot&, const Border&) const;
  int DoesPointProjectOnFace(const VEXMathPoint&, const Side&, const VEXMathVector& along, double bound) const;
  double GetSurfaceMaximumSize() const;
  const VEXTolerance& GetTolerance() const;

  VEXGeoFactory* _factory;
  Side _target, _sampled;
  VEXMathSetOfPointsND* _samples;
  VEXSetOfCrvParams* _params;
  VEXEdgeCurve* _merged = nullptr;
  std::unique_ptr<VEXDistanceMinPtCrv> _nearest;
  int _relativeOrientation = 1; // 1: the oriented curves run against each other
  ComputationLevel _level = Overlaps;
  int _iterative = 0, _errorCode = 0;
  VEXKyCCKResults _results;
};
