#pragma once

#include "VEXFillDictionary.h"

class VEX3DRep;
class VEXBody;

/// Makes what shows a body segment by segment.
class VEXIKy3DRepFactory : public VEXClass<VEXIKy3DRepFactory, VEXBaseUnknown> {
public:
  virtual HRESULT Create3DRepOnBody(VEX3DRep*&, const VEXBody*, int, int, unsigned char, unsigned char) = 0;
};
using VEXIKy3DRepFactory_var = VEXVar<VEXIKy3DRepFactory>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKy3DRepFactory : public VEXTIE<VEXIKy3DRepFactory, Class> {
public:
  using VEXTIE<VEXIKy3DRepFactory, Class>::VEXTIE;
  HRESULT Create3DRepOnBody(VEX3DRep*& rep, const VEXBody* body, int a, int b, unsigned char flagA,
                            unsigned char flagB) override {
    return this->Self()->Create3DRepOnBody(rep, body, a, b, flagA, flagB);
  }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKy3DRepFactory(object); }
};
