#pragma once

#include "VEXClass.h"
#include "VEXISpecAttrKey.h"
#include "VEXISpecObject.h"

/// The attributes of a feature: its inputs.
class VEXISpecAttrAccess : public VEXClass<VEXISpecAttrAccess, VEXBaseUnknown> {
public:
  virtual VEXISpecAttrKey* GetKey(const VEXUnicodeString& name) = 0; // null: no such attribute
  virtual VEXISpecAttrKey* NextKey(VEXISpecAttrKey* after) = 0;      // null: the first
  virtual void SetSpecObject(VEXISpecAttrKey*, const VEXISpecObject_var&, int position = 0, bool = false,
                             int = 0) = 0; // in a list 0 appends
  virtual VEXISpecObject_var GetSpecObject(VEXISpecAttrKey*, int position = 1) = 0;
  virtual int GetListSize(VEXISpecAttrKey*) = 0;
  virtual int GetQuality(VEXISpecAttrKey*) = 0; // 1 input
  virtual VEXListValVEXBaseUnknown_var*
  GetPointingObjects(const char* interfaceName) = 0; // a new list of features that have this one as attribute
};
using VEXISpecAttrAccess_var = VEXVar<VEXISpecAttrAccess>;
