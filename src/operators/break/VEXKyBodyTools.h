#pragma once

#include "VEXKyCloneManager.h"

// What every operator on bodies needs.

inline VEXListPtrVEXCell GetCells(const VEXBody* body, int dimension) {
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, dimension);
  return cells;
}

/// On geometry of its own. The journal leads from each cell to its copy.
inline VEXBody* CopyBody(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body) {
  VEXKyCloneManager copies(factory, data, 1);
  copies.Add(body);
  copies.Run();
  return dynamic_cast<VEXBody*>(copies.ReadImage(body));
}
