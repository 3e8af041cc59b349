#pragma once

#include <memory>

#include "VEXTopOperator.h"

/// Base of the checks of how two surfaces meet: a derived one makes a checker of surfaces and has it run here. The
/// readings are those of VEXKyBorderReadings; all getters answer S_OK and leave alone what was not measured.
class VEXKySurfCCKOper : public VEXTopOperator {
public:
  VEXKySurfCCKOper(VEXGeoFactory*, VEXTopData*);
  ~VEXKySurfCCKOper() override;

  virtual HRESULT SetTypeOfEvaluation(int type); // 8 more asks for the overlaps
  virtual HRESULT SetNumberOfPoints(int number); // 5, 15, 30 or 45, any other counts as 5; of 45 the extremes are exact

  virtual HRESULT GetGap(int i, double& gap);
  virtual HRESULT GetGapPoint1(int i, double* xyz);
  virtual HRESULT GetGapPoint2(int i, double* xyz);
  virtual HRESULT GetMinGap(double& gap);
  virtual HRESULT GetMaxGap(double& gap);
  virtual HRESULT GetMinGapPoint1(double* xyz);
  virtual HRESULT GetMinGapPoint2(double* xyz);
  virtual HRESULT GetMaxGapPoint1(double* xyz);
  virtual HRESULT GetMaxGapPoint2(double* xyz);

  // Flag 0: the angle, 1: the one between 0 and 90.
  virtual HRESULT GetAngle(int i, double& angle, unsigned char flag);
  virtual HRESULT GetAnglePoint1(int i, double* xyz);
  virtual HRESULT GetAnglePoint2(int i, double* xyz, unsigned char flag);
  virtual HRESULT GetMinAngle(double& angle, unsigned char flag);
  virtual HRESULT GetMaxAngle(double& angle, unsigned char flag);
  virtual HRESULT GetMinAnglePoint1(double* xyz);
  virtual HRESULT GetMinAnglePoint2(double* xyz, unsigned char flag);
  virtual HRESULT GetMaxAnglePoint1(double* xyz);
  virtual HRESULT GetMaxAnglePoint2(double* xyz, unsigned char flag);

  virtual HRESULT GetCurvature(int i, double& curvature);
  virtual HRESULT GetCurvaturePoint1(int i, double* xyz);
  virtual HRESULT GetCurvaturePoint2(int i, double* xyz);
  virtual HRESULT GetMinCurvature(double& curvature);
  virtual HRESULT GetMaxCurvature(double& curvature);
  virtual HRESULT GetMinCurvaturePoint1(double* xyz);
  virtual HRESULT GetMinCurvaturePoint2(double* xyz);
  virtual HRESULT GetMaxCurvaturePoint1(double* xyz);
  virtual HRESULT GetMaxCurvaturePoint2(double* xyz);

  virtual HRESULT GetConvexity(int i, unsigned char& convexity); // 1 where both sides bend alike
  virtual HRESULT GetCurvatureCombAngle(int i, double& angle, unsigned char flag);
  virtual HRESULT GetCurvatureCombPoint1(int i, double* xyz);
  virtual HRESULT GetCurvatureCombPoint2(int i, double* xyz, unsigned char flag);
  virtual HRESULT GetMinCurvatureCombAngle(double& angle, unsigned char flag);
  virtual HRESULT GetMaxCurvatureCombAngle(double& angle, unsigned char flag);
  virtual HRESULT GetMinCurvatureCombPoint1(double* xyz);
  virtual HRESULT GetMinCurvatureCombPoint2(double* xyz, unsigned char flag);
  virtual HRESULT GetMaxCurvatureCombPoint1(double* xyz);
  virtual HRESULT GetMaxCurvatureCombPoint2(double* xyz, unsigned char flag);

  virtual HRESULT GetOverlap(int i, unsigned char& overlap);
  virtual HRESULT SetNeighborsTolerance(double); // E_NOTIMPL here
  virtual const char* GetClassNameW();

protected:
  /// Runs a checker of surfaces, which stays the caller's, and keeps its readings. E_FAIL without result, for any other
  /// operator too.
  virtual HRESULT RunOperator(VEXHDKOperator* checker);
  HRESULT AddOperator(VEXHDKOperator* checker); // of a further part: the worst of all counts
  void ForgetReadings();

private:
  struct Readings;
  std::unique_ptr<Readings> _readings;
};
