#pragma once

#include "VEXClass.h"

/// An object whose type exists only as a name, put together while the program runs. It answers what the extensions of
/// that name answer.
class VEXObject : public VEXClass<VEXObject, VEXBaseUnknown> {
public:
  explicit VEXObject(const char* type) : _type(VEXMetaClass::OfName(type)) {}
  VEXMetaClass* GetMetaObject() const override { return _type; }
  const char* IsA() const override { return _type->GetName(); }
  int IsAKindOf(const char* name) const override { return _type->IsAKindOf(name); }

private:
  VEXMetaClass* _type;
};
