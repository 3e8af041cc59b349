/*
 * Turns a class identifier into a class object and lets that object answer `IClassFactory`.
 * `VEXDllGetClassObject` looks the identifier up in `classes`, makes a new class object and asks
 * it for the interface; the ties made by the three creators pass `CreateInstance` and `LockServer`
 * on to the object they stand for.
 */
#include "VEXKyClassObjects.h"

#include "VEXFillDictionary.h"

namespace {

template <class ClassObject> class TIEIClassFactory : public VEXTIE<IClassFactory, ClassObject> {
public:
  using VEXTIE<IClassFactory, ClassObject>::VEXTIE;
  HRESULT CreateInstance(VEXBaseUnknown* outer, const GUID& interfaceId, void** out) override {
    return this->Self()->CreateInstance(outer, interfaceId, out);
  }
  HRESULT LockServer(int lock) override { return this->Self()->LockServer(lock); }
};

// A plain function for each class, so that the table can hold its address in `make`.
template <class ClassObject> VEXBaseUnknown* Make() { return new ClassObject; }

struct HandedOut {
  GUID classId;
  VEXBaseUnknown* (*make)();
};
const HandedOut classes[] = {
    {VEXGuid("{B4912455-81DD-4117-8DA3-237EA8EE0DE8}"), Make<ClassObjectVEXKyInteractiveFactoryImpl>},
    {VEXGuid("{601DA5D3-915B-433D-9D5D-4BDC56BA052C}"), Make<ClassObjectVEXKyUnitManagementServicesImpl>},
    {VEXGuid("{BEA13C8E-F527-4FC1-BA48-0B1EEF821399}"), Make<ClassObjectVEXKyCPMeshRefreshFactoryImpl>},
};

} // namespace

VEXBaseUnknown* CreateTIEIClassFactoryClassObjectVEXKyInteractiveFactoryImpl(VEXBaseUnknown* object) {
  return new TIEIClassFactory<ClassObjectVEXKyInteractiveFactoryImpl>(object);
}

VEXBaseUnknown* CreateTIEIClassFactoryClassObjectVEXKyCPMeshRefreshFactoryImpl(VEXBaseUnknown* object) {
  return new TIEIClassFactory<ClassObjectVEXKyCPMeshRefreshFactoryImpl>(object);
}

VEXBaseUnknown* CreateTIEIClassFactoryClassObjectVEXKyUnitManagementServicesImpl(VEXBaseUnknown* object) {
  return new TIEIClassFactory<ClassObjectVEXKyUnitManagementServicesImpl>(object);
}

HRESULT VEXDllGetClassObject(const GUID& classId, const GUID& interfaceId, void** out) {
  // The first match decides, and its result is returned even when the object lacks the interface;
  // the last line is reached only for an identifier that is not listed.
  for (const HandedOut& known : classes)
    if (known.classId == classId)
      return VEXBaseUnknown_var::Take(known.make())->QueryInterface(interfaceId, out);
  return E_NOTIMPL;
}
