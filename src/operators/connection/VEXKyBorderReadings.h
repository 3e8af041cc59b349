#pragma once

#include <vector>

#include "VEXConnectCheckerInterfaceOfSurfaces.h"

class VEXKyPairOfCurves;

/// What a checker of surfaces measures along a border: at each sample, from 0, and at the extremes. Lengths are those
/// of the model, angles in degrees, curvature deviations from 0 to 2; what only comes from rounding reads 0. Point 1
/// lies on the first side; point 2 of a gap on the second, else at the tip of a line as long as the value. Flag 0 asks
/// for the angle, 1 for the one between 0 and 90 that the lines enclose. What was not measured is left as it was.
class VEXKyBorderReadings {
public:
  void GetGap(int i, double& gap) const { _gap.At(i).GetValue(gap); }
  void GetGapPoint1(int i, double* xyz) const { _gap.At(i).GetPoint(xyz); }
  void GetGapPoint2(int i, double* xyz) const { _gap.At(i).GetTip(xyz); }
  void GetMinGap(double& gap) const { _gap.min.GetValue(gap); }
  void GetMaxGap(double& gap) const { _gap.max.GetValue(gap); }
  void GetMinGapPoint1(double* xyz) const { _gap.min.GetPoint(xyz); }
  void GetMinGapPoint2(double* xyz) const { _gap.min.GetTip(xyz); }
  void GetMaxGapPoint1(double* xyz) const { _gap.max.GetPoint(xyz); }
  void GetMaxGapPoint2(double* xyz) const { _gap.max.GetTip(xyz); }

  void GetAngle(int i, double& angle, unsigned char flag = 0) const { _angle.At(i).GetValue(angle, flag); }
  void GetAnglePoint1(int i, double* xyz) const { _angle.At(i).GetPoint(xyz); }
  void GetAnglePoint2(int i, double* xyz, unsigned char flag = 0) const { _angle.At(i).GetTip(xyz, flag); }
  void GetMinAngle(double& angle, unsigned char flag = 0) const { _angle.min.GetValue(angle, flag); }
  void GetMaxAngle(double& angle, unsigned char flag = 0) const { _angle.max.GetValue(angle, flag); }
  void GetMinAnglePoint1(double* xyz) const { _angle.min.GetPoint(xyz); }
  void GetMinAnglePoint2(double* xyz, unsigned char flag = 0) const { _angle.min.GetTip(xyz, flag); }
  void GetMaxAnglePoint1(double* xyz) const { _angle.max.GetPoint(xyz); }
  void GetMaxAnglePoint2(double* xyz, unsigned char flag = 0) const { _angle.max.GetTip(xyz, flag); }

  void GetCurvature(int i, double& curvature) const { _curvature.At(i).GetValue(curvature); }
  void GetCurvaturePoint1(int i, double* xyz) const { _curvature.At(i).GetPoint(xyz); }
  void GetCurvaturePoint2(int i, double* xyz) const { _curvature.At(i).GetTip(xyz); }
  void GetMinCurvature(double& curvature) const { _curvature.min.GetValue(curvature); }
  void GetMaxCurvature(double& curvature) const { _curvature.max.GetValue(curvature); }
  void GetMinCurvaturePoint1(double* xyz) const { _curvature.min.GetPoint(xyz); }
  void GetMinCurvaturePoint2(double* xyz) const { _curvature.min.GetTip(xyz); }
  void GetMaxCurvaturePoint1(double* xyz) const { _curvature.max.GetPoint(xyz); }
  void GetMaxCurvaturePoint2(double* xyz) const { _curvature.max.GetTip(xyz); }

  /// 1 where both sides lie on the same side of the border; only when the evaluation asked for it, by 8.
  void GetOverlap(int i, unsigned char& overlap) const { GetFlag(_overlaps, i, overlap); }

protected:
  // For those that measure it: the angle between the curvatures of both sides, and 1 where both bend alike.
  void GetCurvatureCombAngle(int i, double& angle, unsigned char flag) const { _comb.At(i).GetValue(angle, flag); }
  void GetCurvatureCombPoint1(int i, double* xyz) const { _comb.At(i).GetPoint(xyz); }
  void GetCurvatureCombPoint2(int i, double* xyz, unsigned char flag) const { _comb.At(i).GetTip(xyz, flag); }
  void GetMinCurvatureCombAngle(double& angle, unsigned char flag) const { _comb.min.GetValue(angle, flag); }
  void GetMaxCurvatureCombAngle(double& angle, unsigned char flag) const { _comb.max.GetValue(angle, flag); }
  void GetMinCurvatureCombPoint1(double* xyz) const { _comb.min.GetPoint(xyz); }
  void GetMinCurvatureCombPoint2(double* xyz, unsigned char flag) const { _comb.min.GetTip(xyz, flag); }
  void GetMaxCurvatureCombPoint1(double* xyz) const { _comb.max.GetPoint(xyz); }
  void GetMaxCurvatureCombPoint2(double* xyz, unsigned char flag) const { _comb.max.GetTip(xyz, flag); }
  void GetConvexity(int i, unsigned char& convexity) const { GetFlag(_convexities, i, convexity); }

  struct Settings {
    int numberOfPoints = 0, evaluation = 0;
    bool isExact = false;     // of 45 points the extremes are searched between them too
    bool needsLimits = false; // of both faces
  };
  /// Measures a pair along its merged curve, of which these are the curves on either surface. False when it can't be
  /// done; throws a VEXError.
  bool Measure(const VEXKyPairOfCurves&, VEXCurve* on1, VEXCurve* on2, VEXSoftwareConfiguration*, const Settings&);
  /// Runs a checker and reads it. False when that measured nothing; throws a VEXError.
  bool Measure(VEXConnectCheckerInterfaceOfSurfaces&, const Settings&, double resolution);
  void ForgetReadings() { *this = VEXKyBorderReadings(); }
  void ForgetSamples();                     // but not the extremes
  void Join(const VEXKyBorderReadings&);    // of another part: its extremes, and its samples if it has the wider gap
  bool HasGapAbove(double tolerance) const; // at a sample

private:
  struct Place {
    double value = 0, folded = 0;
    VEXMathPoint point;
    VEXMathVector vector;
    bool isMeasured = true;

    void GetValue(double& value, unsigned char flag = 0) const;
    void GetPoint(double* xyz) const;
    void GetTip(double* xyz, unsigned char flag = 0) const;
  };
  struct Quantity {
    std::vector<Place> samples;
    Place min, max;

    const Place& At(int i) const;
    void SetSamples(int number, const double* values, const double* points, const double* vectors);
    void SetExtremes(double least, double most, const VEXMathPoint points[2], const VEXMathVector vectors[2]);
    void Clean(double unit, double least); // values below the least one become 0
    void JoinExtremes(const Quantity&);
  };
  void ReadExtremes(const VEXConnectCheckerInterfaceOfSurfaces&);
  static void GetFlag(const std::vector<unsigned char>&, int i, unsigned char& flag);

  Quantity _gap, _angle, _curvature, _comb;
  std::vector<unsigned char> _overlaps, _convexities;
};
