#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// A match constraint: it keeps the border of one element on another. Elements answer VEXIMfBRep; what is not set
/// leaves its argument alone. Continuities are bits: 1 point, 2 tangency, 4 curvature, 8 one more.
class VEXIKyCstMatch : public VEXClass<VEXIKyCstMatch, VEXBaseUnknown> {
public:
  virtual void GetBloc(VEXBaseUnknown_var&) = 0;
  virtual void GetFirstElement(VEXBaseUnknown_var&) = 0;
  virtual void GetSecondElement(VEXBaseUnknown_var&) = 0;
  virtual HRESULT GetSourceSide(int&) = 0; // 1: the first element is modified, else the second
  virtual void GetSourceSupport(VEXBaseUnknown_var&) = 0;
  virtual void GetAlternativeTarget(VEXBaseUnknown_var&, int selector) = 0;
  virtual void GetTargetSupport(VEXBaseUnknown_var&, int target) = 0;
  virtual void GetPlaneTarget(unsigned char&) = 0;
  virtual void GetFirstExtraElement(VEXBaseUnknown_var&) = 0;
  virtual void GetSecondExtraElement(VEXBaseUnknown_var&) = 0;
  virtual void GetSecondContinuity(int&) = 0;
  virtual void GetFirstContinuity(int&) = 0;
  virtual void GetPartly(int&) = 0;
  virtual void GetPartlyParameters(double& first, double& second) = 0;
  virtual void GetBasicSurface(unsigned char&) = 0;
  virtual void AfterApply(int) = 0;
  virtual void GetTargetElementFlag(int&) = 0;
  virtual void GetGapMode(int&) = 0;
  virtual void GetFeatures(VEXListValVEXISpecObject_var&) = 0;
};
using VEXIKyCstMatch_var = VEXVar<VEXIKyCstMatch>;
