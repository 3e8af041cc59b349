#pragma once

#include "VEXFillDictionary.h"

class VEXCell;
class VEXSO;

/// A picked element that knows what carries it.
class VEXIKySupportSelection : public VEXClass<VEXIKySupportSelection, VEXBaseUnknown> {
public:
  virtual HRESULT GetAllSupports(VEXSO*&) = 0;
  virtual HRESULT GetCorrespondingSupports(VEXCell*, VEXSO*&) = 0;
};
using VEXIKySupportSelection_var = VEXVar<VEXIKySupportSelection>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKySupportSelection : public VEXTIE<VEXIKySupportSelection, Class> {
public:
  using VEXTIE<VEXIKySupportSelection, Class>::VEXTIE;
  HRESULT GetAllSupports(VEXSO*& supports) override { return this->Self()->GetAllSupports(supports); }
  HRESULT GetCorrespondingSupports(VEXCell* cell, VEXSO*& supports) override {
    return this->Self()->GetCorrespondingSupports(cell, supports);
  }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKySupportSelection(object); }
};
