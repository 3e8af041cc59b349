#pragma once

#include "VEXBody.h"
#include "VEXIKyIsoparamCurve.h"
#include "VEXIKyPoint.h"
#include "VEXIPHKDirection.h"
#include "VEXIPqxParm.h"

class VEXDocument;

/// Makes the workbench's features.
class VEXIKyFeaturesFactory : public VEXClass<VEXIKyFeaturesFactory, VEXBaseUnknown> {
public:
  virtual void SetDocument(VEXDocument*) = 0; // null: the one that was asked for the factory
  virtual VEXISpecObject_var CreateBRepFeature(VEXCell*, const VEXISpecObject_var& support) = 0; // null possible
  virtual HRESULT Insert(const VEXISpecObject_var&, int, VEXISpecObject_var& out) = 0; // after the current object
  virtual HRESULT Delete(const VEXISpecObject_var&) = 0;
  virtual void Update(const VEXISpecObject_var&) = 0;
  // The new features are not built yet.
  virtual VEXIKyPoint_var CreateCartesianPoint() = 0;
  virtual VEXIKyPoint_var CreatePointOnCurve(const VEXISpecObject_var& curve, double ratio) = 0;
  virtual VEXIKyPoint_var CreatePointOnSurface() = 0;
  virtual VEXIKyIsoparamCurve_var CreateIsoparamCurve() = 0;
  virtual VEXIPHKDirection_var CreateDirection() = 0;
  virtual VEXIPqxParm_var CreateReal(double) = 0;
  virtual VEXISpecObject_var Create3DCurve(const VEXListValVEXISpecObject_var& points) = 0; // answers VEXIKy3DCurve
};
using VEXIKyFeaturesFactory_var = VEXVar<VEXIKyFeaturesFactory>;
