#pragma once

#include "VEXFillDictionary.h"
#include "VEXISpecObject.h"

/// Has a feature drawn again after its control points moved.
class VEXIKyCPMeshRefreshFactory : public VEXClass<VEXIKyCPMeshRefreshFactory, VEXBaseUnknown> {
public:
  virtual HRESULT RefreshVisu(const VEXISpecObject_var&) = 0;
};
using VEXIKyCPMeshRefreshFactory_var = VEXVar<VEXIKyCPMeshRefreshFactory>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyCPMeshRefreshFactory : public VEXTIE<VEXIKyCPMeshRefreshFactory, Class> {
public:
  using VEXTIE<VEXIKyCPMeshRefreshFactory, Class>::VEXTIE;
  HRESULT RefreshVisu(const VEXISpecObject_var& feature) override { return this->Self()->RefreshVisu(feature); }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKyCPMeshRefreshFactory(object); }
};
