#pragma once

#include <optional>
#include <vector>

#include "VEXBody.h"
#include "VEXMathPlane.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXMultiSmoothing.h"

/// What the points of a new curve are to it.
enum VEXKyCurveCreationType : int { VEXKyControlPoints = 0, VEXKyThroughPoints = 1, VEXKyNearPoints = 2 };

/// Makes an edge of points, with tangents and curvatures where they are given. Points and their vectors count from 1.
/// With control points a curvature vector is the second derivative; else it leads to the centre, as long as the radius.
class VEXKyCrvCreationOper {
public:
  VEXKyCrvCreationOper(VEXGeoFactory*, VEXTopData*);
  VEXKyCrvCreationOper(const VEXKyCrvCreationOper&) = delete;
  VEXKyCrvCreationOper& operator=(const VEXKyCrvCreationOper&) = delete;
  virtual ~VEXKyCrvCreationOper() = default;

  void SetCreationType(VEXKyCurveCreationType type) { _type = type; }
  void GetCreationType(VEXKyCurveCreationType& type) const { type = _type; }
  void SetPoints(const VEXMathSetOfPointsND&); // forgets all vectors, and deviations when their number changes
  void GetPoints(VEXMathSetOfPointsND&) const;

  void SetTangentVector(int point, const VEXMathVector& tangent) { Set(_tangents, point, tangent); }
  void SetCurvatureVector(int point, const VEXMathVector& curvature) { Set(_curvatures, point, curvature); }
  void SetTangentVectors(const VEXMathVector* onePerPoint);
  void SetCurvatureVectors(const VEXMathVector* onePerPoint);
  void GetTangentVector(int point, VEXMathVector&) const;
  void GetCurvatureVector(int point, VEXMathVector&) const; // only where there is a tangent, too

  // Near points
  void SetOrder(int order) { _order = order, _maxOrder = 0; }
  void GetOrder(int& order) const { order = _order; }
  void SetMaxOrder(int order) { _maxOrder = order; } // for control points too; 0: none
  void SetMaxNumberOfArcs(int);                      // imposed points decide it alone
  void GetMaxNumberOfArcs(int& arcs) const { arcs = _maxArcs; }
  void SetMaxDeviation(double deviation) { _maxDeviation = deviation; }
  void GetMaxDeviation(double& deviation) const { deviation = _maxDeviation; }
  void SetDeviations(const double* onePerPoint); // an inner point with 0 is imposed; the others can raise the maximum
  void SetNumberOfIterations(int iterations) { _iterations = iterations; }
  void SetParameterizationType(VEXCbgSmoothingParamType type) { _parameterization = type; }

  // Kept for the command
  void SetClosureMode(unsigned char mode) { _closure = mode; }
  void GetClosureMode(unsigned char& mode) const { mode = _closure; }
  void SetSymmetryMode(unsigned char mode) { _symmetry = mode; }
  void GetSymmetryMode(unsigned char& mode) const { mode = _symmetry; }
  void SetSymmetryPlane(const VEXMathPlane& plane) { _symmetryPlane = plane; }
  void GetSymmetryPlane(VEXMathPlane&) const;

  void Run();
  VEXBody* GetResult() const { return _result; } // the caller's; null where no curve could be made

private:
  using Vectors = std::vector<std::optional<VEXMathVector>>;
  static void Set(Vectors&, int point, const VEXMathVector&);
  static const VEXMathVector* Get(const Vectors&, std::size_t i); // null: none

  int CountPoints() const { return _points ? _points->GetNumberOfPoints() : 0; }
  VEXBody* MakeEdge(VEXCurve*) const;
  VEXBody* TakeAsControlPoints(int level) const;
  VEXBody* GoThroughPoints() const;
  VEXBody* StayNearPoints();
  VEXBody* SmoothNearPoints(int level);

  VEXGeoFactory_var _factory;
  VEXTopData* _data;
  VEXKyCurveCreationType _type = VEXKyControlPoints;
  std::optional<VEXMathSetOfPointsND> _points;
  Vectors _tangents, _curvatures; // one each per point
  int _order = 6, _maxOrder = 16, _maxArcs = 2, _iterations = 1;
  double _maxDeviation;
  std::vector<int> _imposed; // points, from 1
  VEXCbgSmoothingParamType _parameterization = 1;
  unsigned char _closure = 0, _symmetry = 0;
  std::optional<VEXMathPlane> _symmetryPlane;
  VEXBody_var _result;
};
