#pragma once

#include "VEXBody.h"
#include "VEXISpecObject.h"

/// A picked face.
class VEXIRSur : public VEXClass<VEXIRSur, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetFeature() = 0;
  virtual VEXBody* GetBody() = 0;                // with a reference
  virtual void GetFaces(VEXListPtrVEXFace&) = 0; // several when it was cut since
};
using VEXIRSur_var = VEXVar<VEXIRSur>;
