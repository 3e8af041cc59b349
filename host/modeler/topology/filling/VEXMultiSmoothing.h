#pragma once

#include <limits>
#include <vector>

#include "VEXPointRow.h"
#include "VEXTopOperator.h"

class VEXMathSetOfPointsND;

/// How parameters are spread over points: 0 evenly, 1 by the distances, 2 by their roots.
using VEXCbgSmoothingParamType = int;

/// A body with a wire near each set of points. Sets and points count from 1.
class VEXMultiSmoothing : public VEXTopOperator {
public:
  VEXMultiSmoothing(VEXGeoFactory*, VEXTopData*, int n, const VEXMathSetOfPointsND* sets);
  void SetDegree(int degree) { _how.degree = degree, _upTo = false; }
  void SetMaxDegree(int degree) { _how.degree = degree, _upTo = true; } // the least that holds the tolerance
  void SetMaxArcs(int arcs) { _how.mostArcs = arcs; }                   // unless set, as many as hold the tolerance
  void SetTolerance(int set, double tolerance);
  void SetToleranceMode(int /*set*/, int) {} // it always limits the distance from the points
  void SetPointConstraint(int set, int point) { At(set, point).isHeld = true; }
  void SetImposed(int set, int point) { At(set, point).isHeld = true; }
  void SetTangent(int set, int point, const VEXMathVector*,
                  double weight = 1); // null: free; its direction is met, whatever the weight
  void SetCurvature(int set, int point, double radius, const VEXMathVector& direction); // 0: straight
  void SetParameterization(VEXCbgSmoothingParamType, double factor = 1);
  void SetIterations(int n) { _how.corrections = std::max(0, n); }
  int Run() override;

private:
  VEXPassing& At(int set, int point);

  std::vector<VEXPointRow> _rows;
  std::vector<double> _tolerances;
  VEXFollowing _how{.mostArcs = std::numeric_limits<int>::max()};
  bool _upTo = false;
};

VEXMultiSmoothing* VEXCbtCreateMultiSmoothing(VEXGeoFactory*, VEXTopData*, int n, VEXMathSetOfPointsND* sets, int = 0);
