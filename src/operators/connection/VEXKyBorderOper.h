#pragma once

#include "VEXKyBorderReadings.h"
#include "VEXKyCheckSettings.h"
#include "VEXKyPairOfCurves.h"

/// Everything about how two borders meet along their common part. Both need their edge and face. Of 45 points the
/// extremes are exact.
class VEXKyBorderOper : public VEXKyBorderReadings, public VEXKyBorderCheckSettings<VEXSoftwareConfiguration_var> {
public:
  explicit VEXKyBorderOper(VEXKyPairOfCurves* pair) : _pair(pair) {}
  VEXKyBorderOper(const VEXKyBorderOper&) = delete;
  VEXKyBorderOper& operator=(const VEXKyBorderOper&) = delete;
  virtual ~VEXKyBorderOper() = default;

  VEXKyPairOfCurves* GetPairOfCurves() const { return _pair; }

  /// 1 measured, 0 where the borders are nowhere as near as the tolerance of the pair. Only the stretch where they are
  /// is measured: to read a gap, give the pair more than its width.
  int Run();
  int GetExecStatus() const { return _status; }

  // The angle between the curvatures of both sides; it is never folded, whatever the flag.
  void GetCurvatureCombAngle(int i, double& angle, unsigned char = 0) const {
    VEXKyBorderReadings::GetCurvatureCombAngle(i, angle, 0);
  }
  void GetCurvatureCombPoint2(int i, double* xyz, unsigned char = 0) const {
    VEXKyBorderReadings::GetCurvatureCombPoint2(i, xyz, 0);
  }
  void GetMinCurvatureCombAngle(double& angle, unsigned char = 0) const {
    VEXKyBorderReadings::GetMinCurvatureCombAngle(angle, 0);
  }
  void GetMaxCurvatureCombAngle(double& angle, unsigned char = 0) const {
    VEXKyBorderReadings::GetMaxCurvatureCombAngle(angle, 0);
  }
  void GetMinCurvatureCombPoint2(double* xyz, unsigned char = 0) const {
    VEXKyBorderReadings::GetMinCurvatureCombPoint2(xyz, 0);
  }
  void GetMaxCurvatureCombPoint2(double* xyz, unsigned char = 0) const {
    VEXKyBorderReadings::GetMaxCurvatureCombPoint2(xyz, 0);
  }
  using VEXKyBorderReadings::GetConvexity; // 1 where both sides bend alike
  using VEXKyBorderReadings::GetCurvatureCombPoint1;
  using VEXKyBorderReadings::GetMaxCurvatureCombPoint1;
  using VEXKyBorderReadings::GetMinCurvatureCombPoint1;

private:
  VEXKyPairOfCurves* _pair;
  int _status = 0;
};
using VEXListPtrVEXKyBorderOper = VEXListPtr<VEXKyBorderOper>;
