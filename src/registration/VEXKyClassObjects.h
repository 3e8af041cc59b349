/*
 * Gives three services a class object each. The shared template does the work: it takes the
 * derived class as its own argument and reads from it `Name` and the size for the meta object, so
 * the derived classes add just that name. `CreateInstance` makes a new service and leaves it to
 * the service whether it has the wanted interface.
 */
#pragma once

#include "IClassFactory.h"
#include "VEXKyCPMeshRefreshFactoryImpl.h"
#include "VEXKyInteractiveFactoryImpl.h"
#include "VEXKyUnitManagementServicesImpl.h"

/// Makes instances of a service for who knows only the identifier of its class.
template <class Self, class Service> class VEXKyClassObject : public VEXBaseUnknown {
public:
  static const char* ClassName() { return MetaObject()->GetName(); }
  static VEXMetaClass* MetaObject() {
    // Made on the first call and then kept; as a static of a template it exists once per class
    // object, not once for all three.
    static VEXMetaClass* const meta =
        fct_RetrieveMetaObject(Self::Name, 1, nullptr, "VexNull", "VorlineResources", sizeof(Self));
    return meta;
  }
  VEXMetaClass* GetMetaObject() const override { return MetaObject(); }
  const char* IsA() const override { return ClassName(); }
  int IsAKindOf(const char* name) const override { return MetaObject()->IsAKindOf(name); }

  virtual HRESULT CreateInstance(VEXBaseUnknown* outer, const GUID& interfaceId, void** out) {
    // The service cannot be part of an outer object, so a non-null `outer` is refused before
    // anything is made.
    if (outer)
      return CLASS_E_NOAGGREGATION;
    return VEXBaseUnknown_var::Take(new Service)->QueryInterface(interfaceId, out);
  }
  virtual HRESULT LockServer(int) { return S_OK; }
};

class ClassObjectVEXKyUnitManagementServicesImpl
    : public VEXKyClassObject<ClassObjectVEXKyUnitManagementServicesImpl, VEXKyUnitManagementServicesImpl> {
public:
  // The base template reads this without being a friend, so it must stay public and be called
  // `Name`.
  static constexpr const char* Name = "ClassObjectVEXKyUnitManagementServicesImpl";
};
VEXBaseUnknown* CreateTIEIClassFactoryClassObjectVEXKyUnitManagementServicesImpl(VEXBaseUnknown*);

class ClassObjectVEXKyInteractiveFactoryImpl
    : public VEXKyClassObject<ClassObjectVEXKyInteractiveFactoryImpl, VEXKyInteractiveFactoryImpl> {
public:
  static constexpr const char* Name = "ClassObjectVEXKyInteractiveFactoryImpl";
};
VEXBaseUnknown* CreateTIEIClassFactoryClassObjectVEXKyInteractiveFactoryImpl(VEXBaseUnknown*);

class ClassObjectVEXKyCPMeshRefreshFactoryImpl
    : public VEXKyClassObject<ClassObjectVEXKyCPMeshRefreshFactoryImpl, VEXKyCPMeshRefreshFactoryImpl> {
public:
  static constexpr const char* Name = "ClassObjectVEXKyCPMeshRefreshFactoryImpl";
};
VEXBaseUnknown* CreateTIEIClassFactoryClassObjectVEXKyCPMeshRefreshFactoryImpl(VEXBaseUnknown*);

/// The door through which the host asks for a class object; E_NOTIMPL for a class that is not handed out here.
extern "C" HRESULT VEXDllGetClassObject(const GUID& classId, const GUID& interfaceId, void** out);
