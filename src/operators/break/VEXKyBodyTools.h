#pragma once

#include "VEXKyCloneManager.h"

// What every operator on bodies needs.

inline VEXListPtrVEXCell GetCells(const VEXBody* body, int dimension) {
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, dimension);
  return cells;
}

inline int DimensionOf(const VEXBody* body) {
  const VEXDomain* first = body ? body->GetDomain(1) : nullptr;
  return first ? first->GetDimension() : 0;
}

/// On geometry of its own. The journal leads from each cell to its copy.
inline VEXBody* CopyBody(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body) {
  VEXKyCloneManager copies(factory, data, 1);
  copies.Add(body);
  copies.Run();
  return dynamic_cast<VEXBody*>(copies.ReadImage(body));
}
