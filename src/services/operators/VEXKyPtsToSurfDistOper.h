#pragma once

#include "VEXDistanceMin.h"
#include "VEXMathSetOfPointsND.h"

/// Projects points on a surface, once and for all at creation. The arrays and sets stay the caller's.
class VEXKyPtsToSurfDistOper {
public:
  /// Writes a distance for each point, -1 where there is none, and its projection, which may be left out (null). A
  /// selection has a bit for each point, 32 in an entry: then only chosen points that have distance -1 are measured. A
  /// point within twice the tolerance of the last one, or any point when it is 0, is searched from there.
  VEXKyPtsToSurfDistOper(VEXGeoFactory*, VEXSurface*, VEXMathSetOfPointsND* points, double* distances,
                         VEXMathSetOfPointsND* projections, int* selection, double tolerance);

  // Not for use when no point was measured.
  double GetDistanceMin() const { return _distances[_min]; }
  double GetDistanceMax() const { return _distances[_max]; }
  VEXMathPoint GetPointMin() const { return GetPoint(_min); }
  VEXMathPoint GetPointMax() const { return GetPoint(_max); }

private:
  VEXMathPoint GetPoint(int i) const;
  bool IsWanted(int i) const;
  void Run();
  void Store(int i, double distance, const VEXMathPoint& projection);

  VEXGeoFactory* _factory;
  VEXSurface* _surface;
  const VEXMathSetOfPointsND* _points;
  double _reuse; // the squared distance between points up to which the last projection is a start
  double* _distances;
  VEXMathSetOfPointsND* _projections;
  const int* _selection;
  int _min = -1, _max = -1;
};
