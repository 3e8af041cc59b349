/*
 * Puts one feature in the place of another within a named attribute; the caller gives both of
 * them.
 */
#pragma once

#include "VEXISpecObject.h"

/// Exchanges what a feature refers to.
class VEXIReplace : public VEXClass<VEXIReplace, VEXBaseUnknown> {
public:
  virtual void Replace(const VEXUnicodeString& attribute, const VEXISpecObject_var& old,
                       const VEXISpecObject_var& by) = 0;
};
using VEXIReplace_var = VEXVar<VEXIReplace>;
