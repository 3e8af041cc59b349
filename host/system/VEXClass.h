#pragma once

#include <string>
#include <type_traits>
#include <typeinfo>

#include "VEXBaseUnknown.h"

namespace vex_class {

/// "Outer::Inner", without anonymous namespaces.
std::string NameOf(const std::type_info&);

// What a class declares itself, as against what it inherits.
template <class Self, class Base> constexpr bool HasOwnId() {
  if constexpr (!requires { Self::Id; })
    return false;
  else if constexpr (requires { Base::Id; })
    return &Self::Id != &Base::Id;
  else
    return true;
}
template <class Self, class Base> constexpr bool ExtendsData() {
  if constexpr (!requires { Self::Extends; })
    return false;
  else if constexpr (requires { Base::Extends; })
    return &Self::Extends != &Base::Extends;
  else
    return true;
}
template <class Self, class Base> constexpr bool ExtendsCode() {
  if constexpr (!requires { Self::CodeExtends; })
    return false;
  else if constexpr (requires { Base::CodeExtends; })
    return &Self::CodeExtends != &Base::CodeExtends;
  else
    return true;
}

} // namespace vex_class

/// Writes what every class of the object model needs: `class Self : public VEXClass<Self, Base>`. Declared is the base
/// that the descriptor names, where it differs from the C++ one.
///
/// A class may declare `static constexpr GUID Id`, a published identifier, and `static constexpr const char* Extends`
/// or `CodeExtends`, the class that it extends.
template <class Self, class Base, class Declared = Base> class VEXClass : public Base {
public:
  using Base::Base;

  static const char* ClassName() { return MetaObject()->GetName(); }
  /// Each library keeps its own pointer to the one descriptor: one that they share would be searched by its name, for
  /// every class, when a library is loaded.
  [[gnu::visibility("hidden")]] static VEXMetaClass* MetaObject() {
    static VEXMetaClass* const meta = Describe(vex_class::NameOf(typeid(Self)));
    return meta;
  }
  static const GUID& ClassId() { return MetaObject()->GetId(); }
  static VEXBaseUnknown* CreateItself() { // extensions alone are made by the dictionary
    if constexpr ((vex_class::ExtendsData<Self, Base>() || vex_class::ExtendsCode<Self, Base>()) &&
                  std::is_default_constructible_v<Self>)
      return new Self;
    else
      return nullptr;
  }

  VEXMetaClass* GetMetaObject() const override { return static_cast<void>(&_known), MetaObject(); }
  const char* IsA() const override { return ClassName(); }
  int IsAKindOf(const char* name) const override { return MetaObject()->IsAKindOf(name); }

private:
  /// From load on, before anybody uses the class: it may be searched by name.
  [[gnu::visibility("hidden")]] static VEXMetaClass* const _known;

  static VEXMetaClass* Describe(const std::string& name) {
    VEXMetaClass::Description about{.name = name.c_str(), .id = VEXGuidOfName(name.c_str())};
    about.base = Declared::MetaObject();
    about.create = &Self::CreateItself;
    about.type = &typeid(Self);
    if constexpr (vex_class::HasOwnId<Self, Base>())
      about.id = Self::Id;
    if constexpr (vex_class::ExtendsData<Self, Base>()) {
      about.kind = VEXClassKind::DataExtension;
      about.extended = Self::Extends;
    } else if constexpr (vex_class::ExtendsCode<Self, Base>()) {
      about.kind = VEXClassKind::CodeExtension;
      about.extended = Self::CodeExtends;
    }
    return VEXMetaClass::Retrieve(about);
  }
};

template <class Self, class Base, class Declared>
VEXMetaClass* const VEXClass<Self, Base, Declared>::_known = MetaObject();
