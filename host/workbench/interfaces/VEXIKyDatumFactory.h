#pragma once

#include "VEXBody.h"
#include "VEXIContainer.h"
#include "VEXISpecObject.h"

class VEXDocument;

/// Makes and changes features without history.
class VEXIKyDatumFactory : public VEXClass<VEXIKyDatumFactory, VEXBaseUnknown> {
public:
  virtual void SetDocument(VEXDocument*) = 0; // null: the one that was asked for the factory
  virtual VEXIContainer_var GetContainer() = 0;
  virtual VEXISpecObject_var CreatePoint(const VEXMathPoint&) = 0;
  virtual VEXISpecObject_var CreateDatum(const VEXUnicodeString& name, VEXBody*, int = 0, int = 0) = 0; // null possible
  virtual VEXISpecObject_var CreateDatum(const VEXUnicodeString& name, const VEXISpecObject_var& like) = 0;
  /// Flag: 1 when the datum has changed.
  virtual HRESULT UpdateDatum(const VEXISpecObject_var&, VEXBody*, int, int undoRedoContext, unsigned char& flag) = 0;
  virtual HRESULT UpdateDatum(const VEXISpecObject_var&, const VEXISpecObject_var& from, int = 0, int = 0) = 0;
  virtual HRESULT Delete(const VEXISpecObject_var&) = 0;
};
using VEXIKyDatumFactory_var = VEXVar<VEXIKyDatumFactory>;
