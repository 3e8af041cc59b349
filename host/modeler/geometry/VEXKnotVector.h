#pragma once

#include <vector>

#include "VEXTolerance.h"

/// Degree, distinct knots and their multiplicities. Knots and vertices count from 1.
class VEXKnotVector {
public:
  explicit VEXKnotVector(int degree) : VEXKnotVector(degree, 0, 1) {} // one arc on [0, 1]
  /// Simple inner knots, evenly spaced: a polyline of n points is (1, 0, n - 1).
  VEXKnotVector(int degree, int periodic, int arcs, double first = 0, double last = 1, int = 0);
  VEXKnotVector(int degree, std::vector<double> knots, std::vector<int> multiplicities);
  VEXKnotVector(const VEXKnotVector&, double scale, double offset = 0, const VEXTolerance& = VEXGetDefaultTolerance());

  int GetDegree() const { return _degree; }
  int GetNumberOfKnots() const { return static_cast<int>(_knots.size()); }
  int GetNumberOfArcs() const { return GetNumberOfKnots() - 1; }
  int GetNumberOfVertices() const; // control points
  int GetExtrapolation() const {
    return _extrapolation;
  } // 1: hidden margin before the start, 2: beyond the end, 3: both
  void SetExtrapolation(int flag) { _extrapolation = flag; }

  double GetKnot(int i) const;                            // VEXError past the last
  int GetKnotMultiplicity(int i) const;                   // likewise
  double ParameterAssociatedToVertexRank(int rank) const; // the mean of the knots that the vertex sees
  void Split(double global, int& arc, double& local) const;

  const std::vector<double>& GetKnots() const { return _knots; }
  friend bool operator==(const VEXKnotVector& a, const VEXKnotVector& b) {
    return a._degree == b._degree && a._knots == b._knots && a._multiplicities == b._multiplicities;
  }

private:
  void Check(int i) const;

  int _degree;
  std::vector<double> _knots;
  std::vector<int> _multiplicities;
  int _extrapolation = 0;
};
