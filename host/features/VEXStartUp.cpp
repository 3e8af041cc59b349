/*
 * Keeps one descriptor for each type name, made on first declaration and filled by setters that
 * return the object itself, so calls can be chained. Lookups by name share the same map.
 * Inheritance goes through the meta class: the base's name is looked up here again, so attributes
 * and the build body come from super types that were declared themselves.
 */
#include "VEXStartUp.h"

#include <algorithm>
#include <memory>

#include "VEXSpecObject.h"

namespace {
std::map<std::string, std::unique_ptr<VEXStartUp>, std::less<>>& AllStartUps() {
  // Allocated and never deleted, so descriptors stay valid while other static objects are
  // destroyed at exit.
  static auto& all = *new std::map<std::string, std::unique_ptr<VEXStartUp>, std::less<>>;
  return all;
}
} // namespace

VEXStartUp::VEXStartUp(const char* type, const char* catalogue, const char* superType) : _catalogue(catalogue) {
  VEXMetaClass* base = VEXMetaClass::Find(superType);
  // A super type not known at this moment becomes the root feature class, so super types must be
  // declared before their sub types.
  if (!base)
    base = VEXSpecObject::MetaObject();
  _meta = VEXMetaClass::Retrieve({.name = type, .id = VEXGuidOfName(type), .base = base});
}

VEXStartUp& VEXStartUp::Declare(const char* type, const char* catalogue, const char* superType) {
  // A second declaration of a name yields the first descriptor; its catalogue and super type
  // arguments are then ignored.
  std::unique_ptr<VEXStartUp>& declared = AllStartUps()[type];
  if (!declared)
    declared.reset(new VEXStartUp(type, catalogue, superType));
  return *declared;
}

VEXStartUp* VEXStartUp::Find(const VEXUnicodeString& type) {
  const auto found = AllStartUps().find(type.ConvertToChar());
  return found == AllStartUps().end() ? nullptr : found->second.get();
}

bool VEXStartUp::IsCatalogue(const VEXUnicodeString& name) {
  return std::any_of(AllStartUps().begin(), AllStartUps().end(),
                     [&](const auto& one) { return name == one.second->GetCatalogue().c_str(); });
}

const VEXStartUp* VEXStartUp::GetSuper() const {
  return _meta->GetBase() ? Find(_meta->GetBase()->GetName()) : nullptr;
}

VEXStartUp& VEXStartUp::Attribute(const char* name, int kind, int quality) {
  _attributes[name] = {kind, quality};
  return *this;
}

VEXStartUp& VEXStartUp::Build(std::function<void(VEXSpecObject&)> build) {
  _build = std::move(build);
  return *this;
}

VEXStartUp& VEXStartUp::Moves(std::function<VEXISpecObject_var(VEXSpecObject&)> moves) {
  _moves = std::move(moves);
  return *this;
}

VEXStartUp& VEXStartUp::CreationCommand(std::function<VEXCommand*()> creation) {
  _creation = std::move(creation);
  return *this;
}

std::map<std::string, VEXStartUp::AttributeKind> VEXStartUp::GetAttributes() const {
  std::map<std::string, AttributeKind> all = _attributes;
  // merge leaves keys that already exist, so a type's own kind and quality win over those
  // inherited under the same name.
  if (const VEXStartUp* super = GetSuper())
    all.merge(super->GetAttributes());
  return all;
}

const std::function<void(VEXSpecObject&)>& VEXStartUp::GetBuild() const {
  const VEXStartUp* super = GetSuper();
  // The function returned may be empty when no type up the chain has set one.
  return _build || !super ? _build : super->GetBuild();
}

const VEXISpecObject_var& VEXStartUp::GetPrototype() {
  if (!_prototype)
    _prototype = VEXISpecObject_var::Take(new VEXSpecObject(*this));
  return _prototype;
}
