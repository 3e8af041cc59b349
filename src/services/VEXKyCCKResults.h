#pragma once

#include <memory>

#include "VEXMathSetOfPointsND.h"
#include "VEXRawColl.h"

/// What the check of a connection between two curves found, sample by sample of the first. An index is that of a
/// sample, from 0. All lists and sets stay the record's.
class VEXKyCCKResults {
public:
  VEXKyCCKResults();
  VEXKyCCKResults(const VEXKyCCKResults&) = delete;
  VEXKyCCKResults& operator=(const VEXKyCCKResults&) = delete;
  virtual ~VEXKyCCKResults();

  void AddDACResults(double distance, double angle, double curvature);
  void AddDACVectors(VEXMathVector* gap, VEXMathVector* normal, VEXMathVector* curvature); // taken over; null: none
  void AddProjectedPoint(double* xyz);
  void AddOverlappingResult(int overlaps) { _overlaps->Append(overlaps); }
  void SetIndexDistanceMin(int i) { _distance.min = i; }
  void SetIndexDistanceMax(int i) { _distance.max = i; }
  void SetIndexAngleMin(int i) { _angle.min = i; }
  void SetIndexAngleMax(int i) { _angle.max = i; }
  void SetIndexCurvatureMin(int i) { _curvature.min = i; }
  void SetIndexCurvatureMax(int i) { _curvature.max = i; }
  void Reset(); // the indices stay

  // 0 when there is no such sample. Angles in degrees, gaps of curvature in percent.
  double GetDistanceMin() const { return GetResult(_distance.min, 0); }
  double GetDistanceMax() const { return GetResult(_distance.max, 0); }
  double GetAngleMin() const { return GetResult(_angle.min, 1); }
  double GetAngleMax() const { return GetResult(_angle.max, 1); }
  double GetCurvatureMin() const { return GetResult(_curvature.min, 2); }
  double GetCurvatureMax() const { return GetResult(_curvature.max, 2); }
  int GetIndexDistanceMin() const { return _distance.min; }
  int GetIndexDistanceMax() const { return _distance.max; }
  int GetIndexAngleMin() const { return _angle.min; }
  int GetIndexAngleMax() const { return _angle.max; }
  int GetIndexCurvatureMin() const { return _curvature.min; }
  int GetIndexCurvatureMax() const { return _curvature.max; }

  VEXMathSetOfPointsND* GetDACArray() const { return _results.get(); } // (distance, angle, curvature) of each sample
  VEXMathSetOfPointsND* GetProjectedSetOfPoints() const { return _projected.get(); } // on the second curve
  VEXRawCollint* GetOverlappingResult() const { return _overlaps.get(); } // 1 where the elements overlap; may be empty
  VEXListPtrVEXMathVector* GetListOfGapVectors() { return &_gaps; }       // from sample to projection
  VEXListPtrVEXMathVector* GetListOfNormalVectors() { return &_normals; }
  VEXListPtrVEXMathVector* GetListOfCurvatureVectors() { return &_curvatures; }

private:
  struct Indices {
    int min = 0, max = 0;
  };
  double GetResult(int i, int coordinate) const;

  VEXListPtrVEXMathVector _gaps, _normals, _curvatures; // owned
  Indices _distance, _angle, _curvature;
  std::unique_ptr<VEXMathSetOfPointsND> _projected, _results;
  std::unique_ptr<VEXRawCollint> _overlaps;
};
