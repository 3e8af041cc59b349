#pragma once

#include "VEXFillDictionary.h"

class VEXPathElement;

/// A picked element that knows the path of its support.
class VEXIKySupportPathAccess : public VEXClass<VEXIKySupportPathAccess, VEXBaseUnknown> {
public:
  virtual HRESULT GetSupportPath(VEXPathElement*&) = 0;
};
using VEXIKySupportPathAccess_var = VEXVar<VEXIKySupportPathAccess>;

/// Answers the interface on a class with the same operation.
template <class Class> class TIEVEXIKySupportPathAccess : public VEXTIE<VEXIKySupportPathAccess, Class> {
public:
  using VEXTIE<VEXIKySupportPathAccess, Class>::VEXTIE;
  HRESULT GetSupportPath(VEXPathElement*& support) override { return this->Self()->GetSupportPath(support); }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKySupportPathAccess(object); }
};
