#pragma once

#include <vector>

#include "VEXBody.h"

/// The cells of one kind that a body has; null has none.
template <class Cell> std::vector<Cell*> All(const VEXBody* body) {
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells);
  std::vector<Cell*> found;
  for (VEXCell* cell : cells)
    if (auto* one = dynamic_cast<Cell*>(cell))
      found.push_back(one);
  return found;
}
