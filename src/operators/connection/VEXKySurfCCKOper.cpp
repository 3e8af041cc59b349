/*
 * Base for operators that compare surfaces along a border: it runs a checker, keeps the readings
 * and answers from them. The setters only store settings, which the next RunOperator uses.
 * RunOperator replaces the readings, while AddOperator joins new ones to those already there. Each
 * getter forwards to the readings and returns S_OK whatever they hold, so success has to be judged
 * by the answer of the run and not by that of a getter.
 */
#include "VEXKySurfCCKOper.h"

#include "VEXKyBorderReadings.h"
#include "VEXXHContext.h"

// Holds the settings beside the results, so a copy carries both. The using-declarations make the
// named members public here, which lets the operator call them whatever access the base class
// gives; a new getter for such a member needs its own line.
struct VEXKySurfCCKOper::Readings : VEXKyBorderReadings {
  // No setter below touches isExact, so it stays true for each measurement.
  Settings settings{.isExact = true};

  using VEXKyBorderReadings::ForgetReadings;
  using VEXKyBorderReadings::GetConvexity;
  using VEXKyBorderReadings::GetCurvatureCombAngle;
  using VEXKyBorderReadings::GetCurvatureCombPoint1;
  using VEXKyBorderReadings::GetCurvatureCombPoint2;
  using VEXKyBorderReadings::GetMaxCurvatureCombAngle;
  using VEXKyBorderReadings::GetMaxCurvatureCombPoint1;
  using VEXKyBorderReadings::GetMaxCurvatureCombPoint2;
  using VEXKyBorderReadings::GetMinCurvatureCombAngle;
  using VEXKyBorderReadings::GetMinCurvatureCombPoint1;
  using VEXKyBorderReadings::GetMinCurvatureCombPoint2;
  using VEXKyBorderReadings::Join;
  using VEXKyBorderReadings::Measure;
};

VEXKySurfCCKOper::VEXKySurfCCKOper(VEXGeoFactory* factory, VEXTopData* data)
    : VEXTopOperator(factory, data), _readings(std::make_unique<Readings>()) {}
// Defined here because the unique_ptr can delete Readings only where that type is complete.
VEXKySurfCCKOper::~VEXKySurfCCKOper() = default;

// The value is stored unchecked and does not alter readings already taken; they need a new run.
HRESULT VEXKySurfCCKOper::SetTypeOfEvaluation(int type) {
  _readings->settings.evaluation = type;
  return S_OK;
}
HRESULT VEXKySurfCCKOper::SetNumberOfPoints(int number) {
  _readings->settings.numberOfPoints = number;
  return S_OK;
}
// The base has no use for a tolerance. A derived class that has one must override this, or its
// callers get E_NOTIMPL.
HRESULT VEXKySurfCCKOper::SetNeighborsTolerance(double) { return E_NOTIMPL; }
const char* VEXKySurfCCKOper::GetClassNameW() { return "VEXKySurfCCKOper"; }

// The settings survive this, as they belong to Readings and not to the base class that does the
// forgetting.
void VEXKySurfCCKOper::ForgetReadings() { _readings->ForgetReadings(); }

HRESULT VEXKySurfCCKOper::RunOperator(VEXHDKOperator* checker) {
  // Comes before the checker is looked at, so after E_FAIL no readings of an earlier run remain.
  ForgetReadings();
  // A null checker, or one without this interface, gives null here and ends in E_FAIL.
  auto* ofSurfaces = dynamic_cast<VEXConnectCheckerInterfaceOfSurfaces*>(checker);
  bool isMeasured = false;
  if (ofSurfaces)
    VEXXHContext::Run([&] {
      // Without a factory the default tolerance supplies the resolution.
      const VEXTolerance& tolerance = GetFactory() ? GetFactory()->GetToleranceObject() : VEXGetDefaultTolerance();
      isMeasured = _readings->Measure(*ofSurfaces, _readings->settings, tolerance.GetResolution());
    });
  return isMeasured ? S_OK : E_FAIL;
}

HRESULT VEXKySurfCCKOper::AddOperator(VEXHDKOperator* checker) {
  // The copy has to be made first, because RunOperator forgets what was read before.
  const Readings before = *_readings;
  const HRESULT answer = RunOperator(checker);
  // A part that fails costs nothing already gained: if two parts were measured and the third
  // fails, the readings of the two are put back and the caller still gets the failure.
  if (SUCCEEDED(answer))
    _readings->Join(before);
  else
    *_readings = before;
  return answer;
}

// Readings

HRESULT VEXKySurfCCKOper::GetGap(int i, double& gap) {
  _readings->GetGap(i, gap);
  return S_OK;
}
// The caller provides the array, which must have room for the coordinates of a point.
HRESULT VEXKySurfCCKOper::GetGapPoint1(int i, double* xyz) {
  _readings->GetGapPoint1(i, xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetGapPoint2(int i, double* xyz) {
  _readings->GetGapPoint2(i, xyz);
  return S_OK;
}
// An extreme value and its two points are fetched by separate calls. They belong together only if
// no run or added part comes in between.
HRESULT VEXKySurfCCKOper::GetMinGap(double& gap) {
  _readings->GetMinGap(gap);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxGap(double& gap) {
  _readings->GetMaxGap(gap);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinGapPoint1(double* xyz) {
  _readings->GetMinGapPoint1(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinGapPoint2(double* xyz) {
  _readings->GetMinGapPoint2(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxGapPoint1(double* xyz) {
  _readings->GetMaxGapPoint1(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxGapPoint2(double* xyz) {
  _readings->GetMaxGapPoint2(xyz);
  return S_OK;
}
// The flag goes through unchanged. The getters for the angle and for the second point take it, the
// one for the first point does not; pass the same flag to both to get an angle with its own point.
HRESULT VEXKySurfCCKOper::GetAngle(int i, double& angle, unsigned char flag) {
  _readings->GetAngle(i, angle, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetAnglePoint1(int i, double* xyz) {
  _readings->GetAnglePoint1(i, xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetAnglePoint2(int i, double* xyz, unsigned char flag) {
  _readings->GetAnglePoint2(i, xyz, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinAngle(double& angle, unsigned char flag) {
  _readings->GetMinAngle(angle, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxAngle(double& angle, unsigned char flag) {
  _readings->GetMaxAngle(angle, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinAnglePoint1(double* xyz) {
  _readings->GetMinAnglePoint1(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinAnglePoint2(double* xyz, unsigned char flag) {
  _readings->GetMinAnglePoint2(xyz, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxAnglePoint1(double* xyz) {
  _readings->GetMaxAnglePoint1(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxAnglePoint2(double* xyz, unsigned char flag) {
  _readings->GetMaxAnglePoint2(xyz, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetCurvature(int i, double& curvature) {
  _readings->GetCurvature(i, curvature);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetCurvaturePoint1(int i, double* xyz) {
  _readings->GetCurvaturePoint1(i, xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetCurvaturePoint2(int i, double* xyz) {
  _readings->GetCurvaturePoint2(i, xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinCurvature(double& curvature) {
  _readings->GetMinCurvature(curvature);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxCurvature(double& curvature) {
  _readings->GetMaxCurvature(curvature);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinCurvaturePoint1(double* xyz) {
  _readings->GetMinCurvaturePoint1(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinCurvaturePoint2(double* xyz) {
  _readings->GetMinCurvaturePoint2(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxCurvaturePoint1(double* xyz) {
  _readings->GetMaxCurvaturePoint1(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxCurvaturePoint2(double* xyz) {
  _readings->GetMaxCurvaturePoint2(xyz);
  return S_OK;
}
// Convexity is read by index alone; there is no smallest or largest one to ask for.
HRESULT VEXKySurfCCKOper::GetConvexity(int i, unsigned char& convexity) {
  _readings->GetConvexity(i, convexity);
  return S_OK;
}
// The comb getters follow the pattern of the angles: a flag for the angle and the second point,
// none for the first.
HRESULT VEXKySurfCCKOper::GetCurvatureCombAngle(int i, double& angle, unsigned char flag) {
  _readings->GetCurvatureCombAngle(i, angle, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetCurvatureCombPoint1(int i, double* xyz) {
  _readings->GetCurvatureCombPoint1(i, xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetCurvatureCombPoint2(int i, double* xyz, unsigned char flag) {
  _readings->GetCurvatureCombPoint2(i, xyz, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinCurvatureCombAngle(double& angle, unsigned char flag) {
  _readings->GetMinCurvatureCombAngle(angle, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxCurvatureCombAngle(double& angle, unsigned char flag) {
  _readings->GetMaxCurvatureCombAngle(angle, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinCurvatureCombPoint1(double* xyz) {
  _readings->GetMinCurvatureCombPoint1(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMinCurvatureCombPoint2(double* xyz, unsigned char flag) {
  _readings->GetMinCurvatureCombPoint2(xyz, flag);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxCurvatureCombPoint1(double* xyz) {
  _readings->GetMaxCurvatureCombPoint1(xyz);
  return S_OK;
}
HRESULT VEXKySurfCCKOper::GetMaxCurvatureCombPoint2(double* xyz, unsigned char flag) {
  _readings->GetMaxCurvatureCombPoint2(xyz, flag);
  return S_OK;
}
// Needs no using-declaration in Readings, as the base class already gives access to it, like the
// gaps, angles and curvatures.
HRESULT VEXKySurfCCKOper::GetOverlap(int i, unsigned char& overlap) {
  _readings->GetOverlap(i, overlap);
  return S_OK;
}
