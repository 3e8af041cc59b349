#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"
#include "VEXMathPoint.h"

class VEXBody;
class VEXDocument;

/// Makes features without history: geometry that nothing rebuilds. Asked of the container of a part.
class VEXIKyDatumFactory : public VEXClass<VEXIKyDatumFactory, VEXBaseUnknown> {
public:
  virtual void SetDocument(VEXDocument*) = 0; // null: that of the container
  virtual VEXIContainer_var GetContainer() = 0;
  virtual VEXISpecObject_var CreatePoint(const VEXMathPoint&) = 0;
  virtual VEXISpecObject_var CreateDatum(const VEXUnicodeString& name, VEXBody*, int, int) = 0; // null possible
  virtual VEXISpecObject_var CreateDatum(const VEXUnicodeString& name,
                                         const VEXISpecObject_var& from) = 0; // of a copy of its body
  virtual HRESULT UpdateDatum(const VEXISpecObject_var&, VEXBody*, int, int undoRedoContext,
                              unsigned char& flag) = 0; // without a body: it was written in place
  virtual HRESULT UpdateDatum(const VEXISpecObject_var& datum, const VEXISpecObject_var& from, int, int) = 0;
  virtual HRESULT Delete(const VEXISpecObject_var&) = 0;
};
using VEXIKyDatumFactory_var = VEXVar<VEXIKyDatumFactory>;
