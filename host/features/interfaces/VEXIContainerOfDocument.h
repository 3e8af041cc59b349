#pragma once

#include "VEXClass.h"

/// The two containers of a document. What it hands out carries a reference.
class VEXIContainerOfDocument : public VEXClass<VEXIContainerOfDocument, VEXBaseUnknown> {
public:
  virtual HRESULT GetFeatureContainer(VEXBaseUnknown*&) = 0;
  virtual HRESULT GetGeometryContainer(VEXBaseUnknown*&) = 0;
};
using VEXIContainerOfDocument_var = VEXVar<VEXIContainerOfDocument>;
