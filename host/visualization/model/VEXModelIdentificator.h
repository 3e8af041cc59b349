#pragma once

#include "VEXBaseUnknown.h"

/// The object of the model that a rep stands for. It holds no reference, since the object often keeps the rep.
class VEXModelIdentificator {
public:
  VEXModelIdentificator(VEXBaseUnknown* object = nullptr) : _object(object) {}
  VEXBaseUnknown* GetObject() const { return _object; } // null possible

private:
  VEXBaseUnknown* _object;
};
