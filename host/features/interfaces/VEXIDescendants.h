/*
 * Reads and changes the ordered children of one feature, addressed by position or by the child
 * itself.
 */
#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// The children of a feature, from 1.
class VEXIDescendants : public VEXClass<VEXIDescendants, VEXBaseUnknown> {
public:
  virtual int GetNumberOfChildren() = 0;
  virtual int GetPosition(const VEXISpecObject_var&) = 0;
  virtual VEXISpecObject_var GetChild(int position) = 0;
  virtual void SetPosition(const VEXISpecObject_var&, int position) = 0;
  virtual void Append(const VEXISpecObject_var&) = 0;
  virtual void Remove(const VEXISpecObject_var&) = 0;
  // The interface is named by text, so the compiler does not catch a misspelt one.
  virtual void GetChildren(const char* interfaceName, VEXListValVEXISpecObject_var&) = 0;
};
using VEXIDescendants_var = VEXVar<VEXIDescendants>;
