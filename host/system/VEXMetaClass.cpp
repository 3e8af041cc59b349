/*
 * Keeps the process-wide registry of class and interface descriptors. Retrieve makes a descriptor
 * at the first call of a name and files it by name and by identifier; both forms of
 * fct_RetrieveMetaObject go through it. Descriptors made by OfName lie in a map of their own,
 * which Find does not search.
 */
#include "VEXMetaClass.h"

#include "VEXFatalError.h"

#include <string>
#include <string_view>
#include <strings.h>
#include <unordered_map>

namespace {

/// Never destroyed: descriptors are asked for until the last static object is gone.
struct Descriptors {
  // The keys are views into each descriptor's own _name, so a descriptor must neither move nor be
  // deleted while its entry stands.
  std::unordered_map<std::string_view, VEXMetaClass*> byName;
  std::unordered_map<GUID, VEXMetaClass*, VEXGuidHash> byId;
  std::unordered_map<std::string_view, VEXMetaClass*> namesOnly;
};

Descriptors& AllDescriptors() {
  static Descriptors& all = *new Descriptors;
  return all;
}

} // namespace

VEXMetaClass::VEXMetaClass(const Description& about)
    : _name(about.name), _id(about.id), _base(about.base), _kind(about.kind), _extended(about.extended),
      _create(about.create), _type(about.type) {}

VEXMetaClass* VEXMetaClass::Retrieve(const Description& about) {
  if (VEXMetaClass* known = Find(about.name)) {
    // A descriptor made without a C++ type takes it from the first caller that brings one; its
    // other fields stay as first set. Only two known and different types are a conflict.
    if (!known->_type)
      known->_type = about.type;
    else if (about.type && *about.type != *known->_type)
      throw VEXFatalError(("two classes are named " + known->_name).c_str(), std::source_location::current());
    return known;
  }
  auto* made = new VEXMetaClass(about);
  AllDescriptors().byName.emplace(made->_name, made);
  AllDescriptors().byId.emplace(made->_id, made);
  return made;
}

VEXMetaClass* VEXMetaClass::OfName(const char* type) {
  auto& known = AllDescriptors().namesOnly;
  const std::string_view name = type ? type : "";
  if (const auto found = known.find(name); found != known.end())
    return found->second;
  const std::string text(name);
  auto* made =
      new VEXMetaClass({.name = text.c_str(), .id = VEXGuidOfName(text.c_str()), .kind = VEXClassKind::NameOnly});
  // The key must view made->_name, because the local text ends with this call.
  return known.emplace(made->_name, made).first->second;
}

// Assignment replaces an earlier entry for the identifier, whereas emplace in Retrieve leaves it
// in place.
void VEXMetaClass::Alias(const GUID& id, VEXMetaClass* meta) { AllDescriptors().byId[id] = meta; }

int VEXMetaClass::IsAKindOf(const char* name) const {
  if (!name)
    return 0;
  for (const VEXMetaClass* meta = this; meta; meta = meta->_base)
    if (meta->_name == name)
      return 1;
  return 0;
}

VEXMetaClass* VEXMetaClass::Find(const char* name) {
  // A null name must not reach find, since a string_view cannot be built from it.
  const auto found = name ? AllDescriptors().byName.find(name) : AllDescriptors().byName.end();
  return found == AllDescriptors().byName.end() ? nullptr : found->second;
}

VEXMetaClass* VEXMetaClass::Find(const GUID& id) {
  const auto found = AllDescriptors().byId.find(id);
  return found == AllDescriptors().byId.end() ? nullptr : found->second;
}

VEXMetaClass* fct_RetrieveMetaObject(const char* name, int kind, VEXMetaClass* base, const char* extended,
                                     const char* /*library*/, int /*size*/, VEXBaseUnknown* (*createItself)()) {
  const bool extends = extended && strcasecmp(extended, "VEXNull") != 0;
  return VEXMetaClass::Retrieve({.name = name,
                                 .id = VEXGuidOfName(name),
                                 .base = base,
                                 .kind = static_cast<VEXClassKind>(kind),
                                 .extended = extends ? extended : "",
                                 .create = createItself});
}

VEXMetaClass* fct_RetrieveMetaObject(const GUID& id, const char* name, VEXMetaClass* base) {
  return VEXMetaClass::Retrieve({.name = name, .id = id, .base = base, .kind = VEXClassKind::Interface});
}
