#pragma once

#include <functional>
#include <map>
#include <string>

#include "VEXISpecObject.h"
#include "VEXMetaClass.h"
#include "VEXUnicodeString.h"

class VEXCommand;
class VEXSpecObject;

/// What features of a type are and do. A type is a class descriptor too, so an interface is given to it as to any
/// class.
class VEXStartUp {
public:
  static VEXStartUp& Declare(const char* type, const char* catalogue, const char* superType = "VEXSpecObject");
  static VEXStartUp* Find(const VEXUnicodeString& type); // null for an unknown one
  static bool IsCatalogue(const VEXUnicodeString& name); // whether some start-up stands in it

  struct AttributeKind {
    int kind;    // 23 a feature, 25 a list
    int quality; // 1 an input
  };
  VEXStartUp& Attribute(const char* name, int kind, int quality);
  VEXStartUp& Build(std::function<void(VEXSpecObject&)>); // sets the body; a VEXError leaves the former state
  /// The feature into whose geometry the build writes, so that what stands on it comes afterwards.
  VEXStartUp& Moves(std::function<VEXISpecObject_var(VEXSpecObject&)>);
  VEXStartUp& CreationCommand(std::function<VEXCommand*()>);

  VEXMetaClass* GetMetaObject() const { return _meta; }
  const std::string& GetCatalogue() const { return _catalogue; }
  std::map<std::string, AttributeKind> GetAttributes() const;  // those of the super types too
  const std::function<void(VEXSpecObject&)>& GetBuild() const; // its own or the nearest super type's
  const std::function<VEXISpecObject_var(VEXSpecObject&)>& GetMoves() const { return _moves; }
  const std::function<VEXCommand*()>& GetCreationCommand() const { return _creation; }
  const VEXISpecObject_var& GetPrototype(); // the feature that all others of the type refer to

private:
  VEXStartUp(const char* type, const char* catalogue, const char* superType);
  const VEXStartUp* GetSuper() const;

  VEXMetaClass* _meta;
  std::string _catalogue;
  std::map<std::string, AttributeKind> _attributes;
  std::function<void(VEXSpecObject&)> _build;
  std::function<VEXISpecObject_var(VEXSpecObject&)> _moves;
  std::function<VEXCommand*()> _creation;
  VEXISpecObject_var _prototype;
};
