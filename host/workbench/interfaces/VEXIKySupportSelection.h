#pragma once

#include "VEXClass.h"

class VEXCell;
class VEXSO;

/// A picked element that knows what carries it.
class VEXIKySupportSelection : public VEXClass<VEXIKySupportSelection, VEXBaseUnknown> {
public:
  virtual HRESULT GetAllSupports(VEXSO*&) = 0;
  virtual HRESULT GetCorrespondingSupports(VEXCell*, VEXSO*&) = 0;
};
using VEXIKySupportSelection_var = VEXVar<VEXIKySupportSelection>;
