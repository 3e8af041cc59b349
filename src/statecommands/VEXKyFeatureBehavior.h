#pragma once

#include <vector>

#include "VEXISpecObject.h"
#include "VEXRawColl.h"

/// Knows the types of the workbench's features, and which of their inputs may be replaced by what.
class VEXKyFeatureBehavior {
public:
  VEXKyFeatureBehavior();

  /// The identifiers of the interfaces, as pointers to GUIDs, of which a new element needs one. A type without such
  /// inputs empties the list; an unknown type or attribute leaves it as it is.
  void GetReplacableIID(const VEXUnicodeString& type, const VEXUnicodeString& attribute,
                        VEXRawCollPV& interfaces) const;
  /// Whether the feature is of one of the types, or of the late ones, which have an editor.
  bool Knows(const VEXISpecObject_var&) const;

private:
  struct Attribute {
    VEXUnicodeString name;
    VEXRawCollPV interfaces;
  };
  struct Type {
    VEXUnicodeString name;
    std::vector<Attribute> attributes;
  };
  void AddShapes();
  void AddRelations();
  void AddAnalyses();
  const Type* Find(const VEXUnicodeString& type) const;

  std::vector<Type> _types;
};
