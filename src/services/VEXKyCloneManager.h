#pragma once

#include "VEXBody.h"
#include "VEXCloneManager.h"
#include "VEXTopData.h"

/// Copies bodies and geometry for a computation, and reports each copied cell in the journal of its context.
class VEXKyCloneManager {
public:
  VEXKyCloneManager(VEXGeoFactory*, VEXTopData*, VEXCloneManagerType); // the context may be null; it is not copied
  void Add(const VEXGeometry*);
  void Run();                                       // VEXError when something cannot be copied
  VEXGeometry* ReadImage(const VEXGeometry*) const; // null for what was not added

private:
  VEXCloneManager _copies;
  VEXTopData* _data;
  VEXListPtrVEXBody _bodies;
};
