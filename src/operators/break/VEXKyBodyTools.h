#pragma once

#include "VEXKyCloneManager.h"
#include "VEXXHContext.h"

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

inline void AddDomains(const VEXBody* from, VEXBody* to) {
  for (int i = 1; from && i <= from->GetNumberOfDomains(); ++i)
    to->AddDomain(from->GetDomain(i));
}

/// The body that a function answers, or null when it fails.
template <class F> VEXBody* TryToMake(F make) {
  VEXBody* made = nullptr;
  VEXXHContext::Run([&] { made = make(); });
  return made;
}

/// On geometry of its own. The journal leads from each cell to its copy.
inline VEXBody* CopyBody(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* body) {
  VEXKyCloneManager copies(factory, data, 1);
  copies.Add(body);
  copies.Run();
  return dynamic_cast<VEXBody*>(copies.ReadImage(body));
}
