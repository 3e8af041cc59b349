#pragma once

#include "VEXClass.h"
#include "VEXUnicodeString.h"

/// Data that others keep with a feature.
class VEXIOsmExtendable : public VEXClass<VEXIOsmExtendable, VEXBaseUnknown> {
public:
  /// An interface of the data of this type, "`Type`@`Catalogue`", which are made when they are first asked for. They
  /// are a feature without a place in the document, whose father is this one. Null: there is no such type or interface.
  virtual VEXBaseUnknown* GetExtension(const VEXUnicodeString& lateType, const char* interfaceName) = 0;
};
using VEXIOsmExtendable_var = VEXVar<VEXIOsmExtendable>;
