#pragma once

#include "VEXBody.h"
#include "VEXClass.h"
#include "VEXISpecObject.h"

class VEXNamingReference;

/// A cell of a feature as people pick it. There is one access for each cell; it lasts over updates.
class VEXIBRepAccess : public VEXClass<VEXIBRepAccess, VEXBaseUnknown> {
public:
  virtual VEXBody* GetBody() = 0;         // with a reference
  virtual VEXCell* GetSelectedCell() = 0; // with a reference
  virtual void GetCells(VEXListPtrVEXCell&, int dimension = -1) = 0;
  virtual int GetDimension() = 0;
  virtual int IsUsable() = 0;
  virtual VEXISpecObject_var GetFeature() = 0; // whose body holds the cell
  virtual VEXISpecObject_var
  GetSelectedFeature() = 0; // the same when the cell is all it has of that dimension, else null
  virtual VEXISpecObject_var GetFallbackFeature(int n) = 0; // 1 and 2: its first and second input
  virtual VEXNamingReference* GetNamingReference() = 0;     // no reference added
  virtual void GetAccessesRelativeTo(const VEXISpecObject_var&, int flag, VEXListValVEXBaseUnknown_var&) = 0;
};
using VEXIBRepAccess_var = VEXVar<VEXIBRepAccess>;
