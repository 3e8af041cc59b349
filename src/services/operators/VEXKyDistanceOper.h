#pragma once

#include <memory>
#include <vector>

#include "VEXGeoFactory.h"
#include "VEXMathSetOfPointsND.h"

/// The smallest distance of each point to some curves and surfaces, computed at creation. Positions run from 0.
class VEXKyDistanceOper {
public:
  /// Points nearer to each other than twice the tolerance are searched from one another on surfaces. Where only greater
  /// distances matter, that one is near enough: such a point may have a nearer place on another surface.
  VEXKyDistanceOper(VEXGeoFactory*, VEXListPtrVEXGeometry&, VEXMathSetOfPointsND* points, double tolerance,
                    double nearEnough = 0);
  VEXKyDistanceOper(const VEXKyDistanceOper&) = delete;
  VEXKyDistanceOper& operator=(const VEXKyDistanceOper&) = delete;

  double GetDistance(int i) const { return _distances[static_cast<std::size_t>(i)]; } // -1: none
  double GetDistanceMin() const { return GetDistance(_min); }
  double GetDistanceMax() const { return GetDistance(_max); }
  int GetIndexMin() const { return _min; }
  int GetIndexMax() const { return _max; }
  VEXMathPoint GetPointMin() const { return GetPoint(*_points, _min); }
  VEXMathPoint GetPointMax() const { return GetPoint(*_points, _max); }
  VEXMathPoint GetProjectionPoint(int i) const { return GetPoint(_projections ? *_projections : *_points, i); }
  VEXMathSetOfPointsND* GetProjectionPoints() const { return _projections.get(); } // null when nothing was measured

private:
  static VEXMathPoint GetPoint(const VEXMathSetOfPointsND&, int i);
  void Run(const VEXListPtrVEXGeometry&);
  void MeasureAlone(VEXGeometry*);
  void MeasureNearest(const VEXListPtrVEXGeometry&);
  void Measure(VEXGeometry*, const std::vector<int>& asking);
  bool Measure(VEXGeometry*, VEXMathSetOfPointsND& points, std::vector<double>& distances,
               VEXMathSetOfPointsND& projections) const;
  bool MeasureEach(VEXGeometry*, const VEXMathSetOfPointsND& points, std::vector<double>& distances,
                   VEXMathSetOfPointsND& projections) const;
  void FindExtremes();

  VEXGeoFactory* _factory;
  VEXMathSetOfPointsND* _points;
  double _tolerance, _nearEnough;
  std::vector<double> _distances;
  std::unique_ptr<VEXMathSetOfPointsND> _projections;
  int _min = 0, _max = 0;
};
