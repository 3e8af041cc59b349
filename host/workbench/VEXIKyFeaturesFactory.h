#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

class VEXCell;
class VEXDocument;

/// Makes and arranges features. Asked of the container of a part.
class VEXIKyFeaturesFactory : public VEXClass<VEXIKyFeaturesFactory, VEXBaseUnknown> {
public:
  virtual void SetDocument(VEXDocument*) = 0;
  virtual VEXISpecObject_var CreateBRepFeature(VEXCell*, const VEXISpecObject_var& support) = 0; // null possible
  virtual HRESULT Insert(const VEXISpecObject_var&, int, VEXISpecObject_var& inserted) = 0; // after the current object
  virtual HRESULT Delete(const VEXISpecObject_var&) = 0;
  virtual void Update(const VEXISpecObject_var&) = 0;
};
using VEXIKyFeaturesFactory_var = VEXVar<VEXIKyFeaturesFactory>;
