/*
 * Decides which object answers an interface, and makes objects by the name of their class. The
 * VEXFillDictionary constructors enter bindings, aliases and creators in one shared dictionary.
 * Answer looks up the way for a class and an interface, then fetches or makes the extension and
 * the adapter that the binding asks for. Extensions of data and their adapters become parts of the
 * object asked, while a code extension is one object shared by all. No reference is added to an
 * answer here; QueryInterface does that.
 */
#include "VEXDictionary.h"

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

#include "VEXICreateInstance.h"
#include "VEXObjectRecord.h"

namespace {

struct Binding {
  const VEXMetaClass* interface;
  const VEXMetaClass* extension; // null: the class answers by itself
  VEXFillDictionary::Creator create;
};

/// How a class answers an interface: not at all, as it is, or by a binding.
struct Way {
  bool itself = false;
  const Binding* binding = nullptr;
};

struct Dictionary {
  // A deque leaves its elements in place when one is added at the end. This is needed because
  // known ways point to bindings and adapters are filed under a binding's address. The keys only
  // view the names, whose text must last as long.
  std::unordered_map<std::string_view, std::deque<Binding>> ofClass; // by the name of the class or the extended class
  std::map<std::string, VEXFillDictionary::NamedCreator, std::less<>> creators;
  std::unordered_map<const VEXMetaClass*, VEXBaseUnknown*> codeExtensions;  // one object for each class
  std::map<std::pair<const VEXMetaClass*, const VEXMetaClass*>, Way> known; // until the next binding
};

/// Never destroyed: objects are asked until the last static one is gone.
Dictionary& TheDictionary() {
  static Dictionary& dictionary = *new Dictionary;
  return dictionary;
}

// Looks under this one name, without base classes; of several bindings for an interface the first
// entered wins.
const Binding* FindBinding(const char* className, const VEXMetaClass* interface) {
  const auto found = TheDictionary().ofClass.find(className);
  if (found != TheDictionary().ofClass.end())
    for (const Binding& binding : found->second)
      if (binding.interface == interface)
        return &binding;
  return nullptr;
}

Way FindWay(const VEXMetaClass* cls, const VEXMetaClass* interface) {
  if (interface == VEXBaseUnknown::MetaObject()) // also of classes whose descriptor names no base
    return {.itself = true};
  // From the class up through its bases, so the nearest answer wins: a binding of the class itself
  // hides one of its base for the same interface.
  for (const VEXMetaClass* meta = cls; meta; meta = meta->GetBase()) {
    if (meta == interface)
      return {.itself = true};
    const Binding* binding = FindBinding(meta->GetName(), interface);
    // A binding without an extension does not count where the descriptor is of the kind NameOnly;
    // the search then goes on with the base.
    if (binding && (binding->extension || meta->GetKind() != VEXClassKind::NameOnly))
      return {.binding = binding};
  }
  return {};
}

const Way& KnownWay(const VEXMetaClass* cls, const VEXMetaClass* interface) {
  auto& known = TheDictionary().known;
  auto place = known.find({cls, interface});
  // A failed search is remembered as well, as a way with neither answer set.
  if (place == known.end())
    place = known.emplace(std::pair(cls, interface), FindWay(cls, interface)).first;
  return place->second;
}

/// The one object of a code extension; it is nobody's part.
VEXBaseUnknown* CodeExtension(const VEXMetaClass* extension) {
  VEXBaseUnknown*& object = TheDictionary().codeExtensions[extension];
  if (!object && extension->GetCreator())
    object = extension->GetCreator()();
  return object;
}

/// The extension object of this instance, made at the first question.
VEXBaseUnknown* DataExtension(VEXBaseUnknown& whole, const VEXMetaClass* extension) {
  if (const auto* part = VEXObjectRecord::FindPart(whole, extension))
    return part->object;
  VEXBaseUnknown* made = extension->GetCreator() ? extension->GetCreator()() : nullptr;
  // Only a success is recorded; after a null the next question tries again.
  if (made)
    VEXObjectRecord::AddPart(whole, {.key = extension, .object = made, .isAdapter = false});
  return made;
}

/// What the binding's creator makes of the instance; it runs once for each.
VEXBaseUnknown* Adapter(VEXBaseUnknown& whole, VEXBaseUnknown* instance, const Binding& binding) {
  if (!binding.create)
    return instance;
  if (const auto* part = VEXObjectRecord::FindPart(whole, &binding))
    return part->object;
  VEXBaseUnknown* made = binding.create(instance);
  // The creator may hand back the instance or a part of the same whole. Its extra reference is
  // returned, as the caller of Answer adds its own, and it must not become a part of itself.
  if (made && made->GetImpl() == instance->GetImpl())
    made->Release(); // the instance itself, with a reference
  else if (made)
    VEXObjectRecord::AddPart(whole, {.key = &binding, .object = made, .isAdapter = true});
  return made;
}

// Tries three sources in turn: a creator entered under the name, a factory bound to the class
// through an extension, and the creator in the descriptor. Only the first receives the definition.
// A factory that fails does not end the search.
VEXBaseUnknown* MakeByName(const char* className, void* definition) {
  const auto creator = TheDictionary().creators.find(className);
  if (creator != TheDictionary().creators.end())
    return creator->second(definition);
  if (const Binding* binding = FindBinding(className, VEXICreateInstance::MetaObject());
      binding && binding->extension) {
    VEXBaseUnknown* extension = CodeExtension(binding->extension);
    auto* factory = extension ? dynamic_cast<VEXICreateInstance*>(Adapter(*extension, extension, *binding)) : nullptr;
    void* made = nullptr;
    if (factory && SUCCEEDED(factory->CreateInstance(&made)))
      return static_cast<VEXBaseUnknown*>(made);
  }
  const VEXMetaClass* meta = VEXMetaClass::Find(className);
  return meta && meta->GetCreator() ? meta->GetCreator()() : nullptr;
}

} // namespace

VEXBaseUnknown* VEXDictionary::Answer(VEXBaseUnknown& object, const VEXMetaClass* interface) {
  if (!interface)
    return nullptr;
  // A copy, because a binding entered while a creator runs clears the table in which the way is
  // kept.
  const Way way = KnownWay(object.GetMetaObject(), interface);
  if (way.itself)
    return &object;
  if (!way.binding)
    return nullptr;
  const VEXMetaClass* extension = way.binding->extension;
  if (!extension)
    return Adapter(object, &object, *way.binding);
  if (extension->GetKind() == VEXClassKind::CodeExtension) {
    VEXBaseUnknown* shared = CodeExtension(extension);
    // The adapter becomes a part of the shared extension, not of the object asked, so its count
    // and identity are those of the extension.
    return shared ? Adapter(*shared, shared, *way.binding) : nullptr;
  }
  VEXBaseUnknown* part = DataExtension(object, extension);
  return part ? Adapter(object, part, *way.binding) : nullptr;
}

VEXFillDictionary::VEXFillDictionary(VEXMetaClass* cls, VEXMetaClass* interface, Creator create) {
  if (!cls || !interface)
    return;
  // A class that extends another is filed under the name of the extended one, since that is the
  // class whose objects are asked. If X extends Y, the binding stands under Y with X as its
  // extension.
  const bool extends = *cls->GetExtendedClass() != '\0';
  const char* answering = extends ? cls->GetExtendedClass() : cls->GetName();
  TheDictionary().ofClass[answering].push_back({interface, extends ? cls : nullptr, create});
  // Remembered ways may be out of date now, above all those that found no answer.
  TheDictionary().known.clear();
}

VEXFillDictionary::VEXFillDictionary(const GUID& id, VEXMetaClass* interface) {
  if (interface && !(interface->GetId() == id))
    VEXMetaClass::Alias(id, interface);
}

VEXFillDictionary::VEXFillDictionary(const char* className, NamedCreator create) {
  // A later creator for the same name replaces the earlier one.
  TheDictionary().creators[className] = create;
}

HRESULT VEXInstantiateComponent(const char* className, const GUID& interfaceId, void** out) {
  if (!className || !out)
    return E_INVALIDARG;
  *out = nullptr;
  // The handle holds the new object during the query. E_FAIL means that nothing was made;
  // otherwise the result is that of the query.
  const auto object = VEXBaseUnknown_var::Take(MakeByName(className, nullptr));
  return object ? object->QueryInterface(interfaceId, out) : E_FAIL;
}

VEXBaseUnknown* VEXCreateExternalObject(const char* /*library*/, const char* className, void* definition) {
  return className ? MakeByName(className, definition) : nullptr;
}

// Tells only of bindings entered under this very name. An interface that the class inherits, or
// that a base class is bound to, gives 0 here although a query may answer it.
int VEXIsBound(const char* className, const char* interfaceName) {
  const VEXMetaClass* interface = VEXMetaClass::Find(interfaceName);
  return className && interface && FindBinding(className, interface);
}
