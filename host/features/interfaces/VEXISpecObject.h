#pragma once

#include "VEXClass.h"
#include "VEXIContainer.h"
#include "VEXUnicodeString.h"

/// A feature.
class VEXISpecObject : public VEXClass<VEXISpecObject, VEXBaseUnknown> {
public:
  virtual VEXUnicodeString GetType() = 0;
  virtual VEXIContainer_var GetContainer() = 0;
  virtual VEXISpecObject* GetFather() = 0; // with a reference; null at the top
  virtual int GetUpdateStamp() = 0;
  virtual VEXISpecObject* GetReferenceObject() { return nullptr; } // the prototype of its type, with a reference
  virtual VEXListValVEXBaseUnknown_var*
  GetObjects(const char* className) = 0;              // a new list of what it has of a class, or null
  virtual void Update(VEXBaseUnknown* = nullptr) = 0; // this feature alone; throws
  virtual void Reparent(const char* fromList, const VEXVar<VEXISpecObject>& father, const char* toList) = 0;
  static const char* UPDATE_STAMP_MODIFIED() { return "VEXISpecObject::UPDATE_STAMP_MODIFIED"; }
};
using VEXISpecObject_var = VEXVar<VEXISpecObject>;
using VEXListValVEXISpecObject_var = VEXListVal<VEXISpecObject_var>;
