#pragma once

#include <vector>

#include "VEXEdge.h"

/// Points along an edge, kept with it until it changes. They answer most questions about two borders, long before their
/// curves have to be searched.
class VEXKyEdgePoints {
public:
  static const VEXKyEdgePoints& Of(const VEXEdge*);
  explicit VEXKyEdgePoints(const VEXEdge*);

  double GetLength() const { return _length; }
  /// Whether both edges have the same course, whichever way they run: each point has its like within the tolerance.
  bool IsAlike(const VEXKyEdgePoints&, double tolerance) const;
  /// No more of this edge than this length lies within the tolerance of the other.
  double GetMostBeside(const VEXKyEdgePoints&, double tolerance) const;

private:
  struct Piece { // lies within a ball
    VEXMathPoint centre;
    double radius, length;
  };
  std::vector<VEXMathPoint> _points;
  std::vector<Piece> _pieces;
  VEXMathBox _box; // of all balls
  double _length = 0;
};
