#pragma once

#include "VEXModelNotifications.h"

/// A dress-up property of a displayed object has changed.
class VEXKyModifyDressUpProp : public VEXClass<VEXKyModifyDressUpProp, VEXModify> {
public:
  VEXKyModifyDressUpProp(VEXBaseUnknown* object, int dressUpKind)
      : VEXClass(object, VEXBaseUnknown::ClassId(), 1), _dressUpKind(dressUpKind) {}

  int GetDressUpName() const { return _dressUpKind; } // its kind
  VEXKyModifyDressUpProp* Clone() const override { return new VEXKyModifyDressUpProp(*this); }

private:
  int _dressUpKind;
};
