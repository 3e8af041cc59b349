#pragma once

#include <optional>
#include <vector>

#include "VEXBody.h"
#include "VEXKyCurvatureParameters.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXRawColl.h"
#include "VEXSoftwareConfiguration.h"

/// Relative to the first curve of an analysis.
enum VEXKyCurvatureRunWayDef : int { VEXKyCurvatureForward = 1, VEXKyCurvatureBackward = -1 };

/// At level 2 positions are told along the whole wire.
extern VEXSoftwareModification ModifCurvatureComputation;

/// Curvature or radius along a curve, or along its projection onto a plane, in samples that are evenly spaced in
/// parameter. Each has a base point on the curve and an end point, which lies its value away from the centre of
/// curvature. Its sign tells on which side that is, starting with 1; only with the sign do values compare.
///
/// Where the curve changes sides one more sample stands, without length. Its radius would be endless: among radii its
/// sign is 0. Where the curve has no direction there is no sample, nor any on a curve shorter than the length
/// tolerance: its bends are rounding errors.
class VEXKyCurvatureFunctional {
public:
  VEXKyCurvatureFunctional(VEXCurve*, const VEXCrvLimits&, const VEXKyCurvatureParameters&,
                           const VEXMathPlane* = nullptr);
  void SetCurve(VEXCurve*, const VEXCrvLimits&, const VEXKyCurvatureParameters&, const VEXMathPlane* = nullptr);
  void SetCurveRunWay(const VEXKyCurvatureRunWayDef& way) { _runWay = way; } // backward: from the high limit
  void SetWireBody(VEXBody* wire, long edges);                               // that the curve is a part of
  void SetProjectionPlane(const VEXMathPlane*);                              // null: none
  void SetSoftwareConfiguration(VEXSoftwareConfiguration*);

  /// Within a wire signs go on from one curve to the next: positive values stand on the same side. A side is the cross
  /// product of the way along the run and a tooth. Given is that of positive values at the end of the curve before,
  /// null at the start of the wire. True: the signs of the last analysis are the wrong way round now.
  bool GoOnFrom(const VEXMathVector& positiveSide);
  VEXMathVector GetPositiveSideAtEnd() const; // a straight curve has none and passes on what it was given

  /// In quick mode, samples that bend more than the minimum curvature or closer than the maximum radius get the quick
  /// colour, all others 0.
  void ComputeAnalysis(VEXMathSetOfPointsND& base, VEXMathSetOfPointsND& end, VEXMathSetOfLongs& signs);
  void ComputeAnalysis(VEXMathSetOfPointsND& base, VEXMathSetOfPointsND& end, VEXMathSetOfLongs& signs,
                       const VEXKyCurvatureParameters&, VEXRawCollint* colours = nullptr);
  void ComputeAnalysis(VEXMathSetOfPointsND& base, VEXMathSetOfPointsND& end, VEXMathSetOfLongs& signs,
                       const VEXKyCurvatureParameters&, int, VEXRawCollint* colours);
  /// At one parameter; 0 where there is no value. Index: the last sample up to there, from 0 in the direction of the
  /// run.
  int GetResult(double parameter, const VEXKyCurvatureParameters&, VEXMathPoint& point, VEXMathPoint& end,
                double& value, long& index, int, unsigned char) const;

  // Of the last analysis, an entry for each sample. Lengths and ratios are measured when they are asked for.
  void GetMinMaxExtremums(double& minimum, double& maximum) const; // signed
  double GetGreatestLength() const { return _greatestLength; }     // 0 when all are endless
  const VEXRawColldouble& GetCurvAbscissaDiscret() const;
  const VEXRawColldouble& GetlistGlobalRatio() const; // empty without a wire of several edges
  const VEXRawColldouble& GetParamDiscret() const;
  /// The samples put in where the curve changes sides, from 0, each with its ratio along the wire, else with its length
  /// along the run or, counted along it from the low limit, its parameter.
  void GetParticulars(VEXRawCollint& samples, VEXRawColldouble& values) const;

  void GetExtremityParam(double& low, double& high) const { _limits.GetExtremities(low, high); }
  const VEXCrvLimits& GetCrvLimits() const { return _limits; }
  VEXCurve* GetCurve() const { return _curve; }
  const VEXMathPlane* GetPlane() const { return _plane ? &*_plane : nullptr; }
  double GetCurvLength() const;
  int TestCurve(VEXCurve* curve) const { return _curve == curve; }

private:
  struct Sample {
    double parameter = 0, curvature = 0;
    bool hasDirection = false, isTurn = false;
    VEXMathPoint point;
    VEXMathVector tangent, away;                             // unit vectors; away of a straight sample is null
    VEXMathVector GetSide() const { return tangent ^ away; } // seen from the running tangent
    double GetValue(bool radius) const;
    VEXMathPoint GetEnd(bool radius) const { return point + away * GetValue(radius); }
  };
  Sample Evaluate(double parameter) const;
  void Discretize(int number);
  const VEXTolerance& GetTolerance() const; // of its part
  bool IsAllButAPoint() const;
  int GetFirstSign() const;
  std::optional<Sample> FindTurn(Sample before, Sample after) const;
  double MeasureRatio(const VEXMathPoint&) const;
  double MeasureRatioAtEnd(const Sample&) const;

  VEXCurve_var _curve;
  VEXCrvLimits _limits;
  VEXKyCurvatureParameters _settings;
  std::optional<VEXMathPlane> _plane;
  VEXMathVector _normal; // of the plane
  VEXKyCurvatureRunWayDef _runWay = VEXKyCurvatureForward;
  VEXBody_var _wire;
  VEXVar<VEXSoftwareConfiguration> _configuration;

  std::vector<Sample> _samples;
  VEXMathVector _positiveSideBefore;
  int _lastSign = 1;
  unsigned _flags = 0;
  double _minimum = 0, _maximum = 0, _greatestLength = 0;
  mutable VEXRawColldouble _abscissas, _ratios, _parameters; // empty until they are asked for
};
