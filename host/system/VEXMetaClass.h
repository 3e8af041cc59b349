#pragma once

#include <string>
#include <typeinfo>

#include "VEXGuid.h"

class VEXBaseUnknown;

enum class VEXClassKind { Implementation = 1, DataExtension = 2, CodeExtension = 3, Interface = 4, NameOnly = 5 };

/// The descriptor of a class or an interface: one per name, for the life of the process. Names keep their address.
class VEXMetaClass {
public:
  using Creator = VEXBaseUnknown* (*)();

  const char* GetName() const { return _name.c_str(); }
  const GUID& GetId() const { return _id; }
  VEXMetaClass* GetBase() const { return _base; }
  VEXClassKind GetKind() const { return _kind; }
  const char* GetExtendedClass() const { return _extended.c_str(); } // empty: it extends nothing
  Creator GetCreator() const { return _create; }                     // null: it cannot make its own objects
  int IsAKindOf(const char* name) const;                             // its own name or one up the chain

  static VEXMetaClass* Find(const char* name);
  static VEXMetaClass* Find(const GUID& id);
  /// Of a type without a class, which has nothing but extensions. It stays apart from a class of the same name.
  static VEXMetaClass* OfName(const char* type);

  struct Description {
    const char* name;
    GUID id;
    VEXMetaClass* base = nullptr;
    VEXClassKind kind = VEXClassKind::Implementation;
    const char* extended = "";
    Creator create = nullptr;
    const std::type_info* type = nullptr; // of the C++ class; null when only the name is known
  };
  /// A further identifier under which the class is found.
  static void Alias(const GUID& id, VEXMetaClass*);
  /// The first call of a name makes the descriptor, later ones get it. Another class of the same name is a fatal error:
  /// one would be taken for the other.
  static VEXMetaClass* Retrieve(const Description&);

private:
  explicit VEXMetaClass(const Description&);

  std::string _name;
  GUID _id;
  VEXMetaClass* _base;
  VEXClassKind _kind;
  std::string _extended;
  Creator _create;
  const std::type_info* _type;
};

/// Kind 1 implementation, 2 data extension, 3 code extension; "VEXNull" in any case of letters extends nothing. Library
/// and size are only accepted.
VEXMetaClass* fct_RetrieveMetaObject(const char* name, int kind, VEXMetaClass* base, const char* extended,
                                     const char* library, int size, VEXBaseUnknown* (*createItself)() = nullptr);
VEXMetaClass* fct_RetrieveMetaObject(const GUID&, const char* name, VEXMetaClass* base); // of an interface
