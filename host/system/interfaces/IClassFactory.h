#pragma once

#include "VEXClass.h"

/// What a class object answers: it makes instances of its class.
class IClassFactory : public VEXClass<IClassFactory, VEXBaseUnknown> {
public:
  static constexpr GUID Id = VEXGuid("{00000001-0000-0000-C000-000000000046}");
  virtual HRESULT CreateInstance(VEXBaseUnknown* outer, const GUID& interfaceId, void** out) = 0;
  virtual HRESULT LockServer(int lock) = 0;
};
