#pragma once

#include "VEXClass.h"

/// Static objects of it tell the host which class answers which interface. A creator gets the instance (of the class,
/// or of the extension) and answers with one reference: a new adapter or the instance itself, which is also what no
/// creator means.
struct VEXFillDictionary {
  using Creator = VEXBaseUnknown* (*)(VEXBaseUnknown* instance);
  using NamedCreator = VEXBaseUnknown* (*)(void* definition);

  VEXFillDictionary(VEXMetaClass* cls, VEXMetaClass* interface, Creator = nullptr);
  VEXFillDictionary(const GUID& id, VEXMetaClass* interface);
  VEXFillDictionary(const char* className, NamedCreator);
};

/// Base of adapters that answer an interface by forwarding each operation to their instance.
template <class Interface, class Class> class VEXTIE : public Interface {
public:
  explicit VEXTIE(VEXBaseUnknown* instance) : _instance(instance) {}
  VEXMetaClass* GetMetaObject() const override { return _instance->GetMetaObject(); }
  const char* IsA() const override { return _instance->IsA(); }
  int IsAKindOf(const char* name) const override { return _instance->IsAKindOf(name); }

protected:
  Class* Self() const { return static_cast<Class*>(_instance); }

private:
  VEXBaseUnknown* _instance; // its whole, or another part of it
};

/// Two ways to make an object by the name of its class: the named creator, else the class's VEXICreateInstance, else
/// CreateItself. The library name is not needed; the definition reaches the named creator.
HRESULT VEXInstantiateComponent(const char* className, const GUID& interfaceId, void** out);
VEXBaseUnknown* VEXCreateExternalObject(const char* library, const char* className, void* definition = nullptr);

/// Is this binding made? For lists of what a library has registered.
int VEXIsBound(const char* className, const char* interfaceName);
