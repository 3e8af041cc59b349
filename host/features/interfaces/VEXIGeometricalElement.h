#pragma once

#include "VEXBody.h"
#include "VEXClass.h"
#include "VEXISpecObject.h"

/// A feature with a body.
class VEXIGeometricalElement : public VEXClass<VEXIGeometricalElement, VEXBaseUnknown> {
public:
  virtual VEXBody* GetBody() = 0;                   // no reference added
  virtual VEXBaseUnknown_var GetResultObject() = 0; // what is displayed
  virtual void SetBody(VEXBody*, const VEXHDKJournalList* = nullptr) = 0;
  virtual void GeometryChanged() = 0; // announces what was written in place
  virtual void GetDependents(VEXListValVEXISpecObject_var&) = 0;
  virtual HRESULT BuildDeactivated() = 0;
  virtual HRESULT InsertInPart() = 0;
  static VEXISpecObject_var FindOwner(const VEXBody*); // the feature that has this body, or null
};
using VEXIGeometricalElement_var = VEXVar<VEXIGeometricalElement>;
