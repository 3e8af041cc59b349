#pragma once

#include <memory>

#include "VEXKyBorderReadings.h"
#include "VEXKyCheckSettings.h"
#include "VEXKyPairOfCurves.h"
#include "VEXKyPtsToCrvDistOper.h"

/// Measures how two borders meet along their common part. At level 0 it samples one of them and looks for the nearest
/// points of the other; at levels 1 and 2 the host's checker of surfaces runs along the merged curve of both. Each way
/// has its own answers; those of the other stay what they were.
class VEXKyOneBorderOper : public VEXKyBorderReadings, public VEXKyBorderCheckSettings<VEXSoftwareConfiguration*> {
public:
  explicit VEXKyOneBorderOper(VEXKyPairOfCurves* pair) : _pair(pair) {}
  VEXKyOneBorderOper(const VEXKyOneBorderOper&) = delete;
  VEXKyOneBorderOper& operator=(const VEXKyOneBorderOper&) = delete;
  virtual ~VEXKyOneBorderOper() = default;

  void SetPairOfCurves(VEXKyPairOfCurves* pair) { _pair = pair ? pair : _pair; }
  VEXKyPairOfCurves* GetPairOfCurves() const { return _pair; }
  HRESULT SetLevelModifCCKOpe(short level) { // 0 unless set; a configuration overrides it
    _level = level;
    return S_OK;
  }
  HRESULT GetLevelModifCCKOpe(short& level) const {
    level = _level;
    return S_OK;
  }
  void SetComputationLevel(VEXKyPtsToCrvDistOper::ComputationLevel level) { _computationLevel = level; }

  int Run(); // 1 measured
  int GetExecStatus() const { return _status; }

  // Of level 0
  int GetErrorCode() const { return _errorCode; } // of the distances, after a run that failed
  VEXMathSetOfPointsND* GetSetOfPoints() const { return _samples.get(); }
  VEXSetOfCrvParams* GetSetOfParams() const { return _params.get(); }
  VEXKyCCKResults* GetResults() const { return _distances ? _distances->GetResults() : nullptr; }
  double GetMeanDistance() const { return GetMean(0); } // -1 when there is none, likewise for the next
  double GetMeanAngle() const { return GetMean(1); }
  double GetMeanBorderDirectionDifference() const; // degrees
  double GetOverlappingRate() const;               // how much of either border lies along the other, the larger part
  // Of the extremes: three numbers each, on the sampled border and on the other.
  void GetDistanceMinLocation(double* onFirst, double* onSecond) const;
  void GetDistanceMaxLocation(double* onFirst, double* onSecond) const;
  void GetAngleMinLocation(double* onFirst, double* onSecond) const;
  void GetAngleMaxLocation(double* onFirst, double* onSecond) const;
  void GetCurvatureMinLocation(double* onFirst, double* onSecond) const;
  void GetCurvatureMaxLocation(double* onFirst, double* onSecond) const;

private:
  bool TakeCurvesOnSurfaces();
  int RunChecker(bool isMerged);
  int MeasureDistances(bool isMerged);
  bool Sample(bool isMerged);
  bool HasProjections() const; // of every sample
  double GetMean(int coordinate) const;
  void GetLocation(int (VEXKyCCKResults::*index)() const, double* onFirst, double* onSecond) const;

  VEXKyPairOfCurves* _pair;
  VEXKyPtsToCrvDistOper::ComputationLevel _computationLevel = VEXKyPtsToCrvDistOper::Overlaps;
  short _level = 0;

  int _status = 0, _errorCode = 0;
  bool _isSampled = false; // the last run measured distances
  VEXCurve *_sampled = nullptr, *_target = nullptr;
  std::unique_ptr<VEXMathSetOfPointsND> _samples;
  std::unique_ptr<VEXSetOfCrvParams> _params;
  std::unique_ptr<VEXKyPtsToCrvDistOper> _distances;
};
using VEXListPtrVEXKyOneBorderOper = VEXListPtr<VEXKyOneBorderOper>;
