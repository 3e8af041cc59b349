#pragma once

#include <optional>
#include <vector>

struct VEXFitted; // VEXSplineApproximation.h

// Curves near a row of points, of any number of coordinates.

/// What a curve does at a point.
struct VEXPassing {
  bool isHeld = false;                        // it runs through the point itself
  std::optional<std::vector<double>> tangent; // a unit vector
  std::optional<std::vector<double>> bend;    // towards the centre, one over the radius long
};

struct VEXPointRow {
  int dimension;
  std::vector<double> points;            // one after the other
  std::vector<VEXPassing> passings = {}; // for each point, or none at all
  std::vector<double> ways = {};         // from each point to the next; without them their distances count

  int CountPoints() const { return static_cast<int>(points.size()) / dimension; }
  std::vector<double> GetPoint(int i) const; // from 0
  bool HasLength() const;                    // two of them are apart
};

struct VEXFollowing {
  int degree = 5;
  int mostArcs = 1;
  double tolerance = 0.001;
  double spread = 1;   // parameters rise as this power of the distances: 1 by length, 0 evenly
  int corrections = 3; // how often they are moved to the feet of the points
};

/// Parameters from 0 to 1 for the points.
std::vector<double> VEXSpreadParameters(const VEXPointRow&, double spread = 1);

/// A curve from 0 to 1, from the first point to the last: with as few arcs as hold the tolerance, else the best one.
VEXFitted VEXFollowPoints(const VEXPointRow&, const VEXFollowing&);
