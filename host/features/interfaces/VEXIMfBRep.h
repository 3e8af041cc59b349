#pragma once

#include "VEXBody.h"
#include "VEXClass.h"
#include "VEXISpecObject.h"

/// A feature that stands for cells of another one. Cells are those of the present model: none, one or several.
class VEXIMfBRep : public VEXClass<VEXIMfBRep, VEXBaseUnknown> {
public:
  virtual void GetCells(const VEXISpecObject_var& context, VEXListValVEXCell_var&) = 0;
  virtual void GetDecodedAccesses(const VEXISpecObject_var& context, VEXListValVEXBaseUnknown_var&) = 0;
  virtual VEXISpecObject_var GetFeature() = 0; // the feature that carries the cells, as the next two
  virtual VEXISpecObject_var GetDesignatedFeature() = 0;
  virtual VEXISpecObject_var GetSupport() = 0;
  virtual VEXBody* GetBody() = 0; // with a reference
  virtual int GetDimension() = 0;
  virtual void GetEdges(VEXListPtrVEXEdge&) = 0;
  virtual void GetFaces(VEXListPtrVEXFace&) = 0;
};
using VEXIMfBRep_var = VEXVar<VEXIMfBRep>;
