/*
 * Names a cell by its kind and its rank among the cells of its dimension, in the body that a climb
 * through its domains and user cells meets first.
 */
#include "VEXHDKName.h"

#include "VEXBody.h"

namespace {

const VEXBody* FindBody(const VEXCell& cell) {
  for (const VEXDomain* domain : cell.GetDomains())
    if (!domain->GetBodies().empty())
      return domain->GetBodies().front();
  for (const VEXCell* user : cell.GetUserCells())
    if (const VEXBody* body = FindBody(*user))
      return body;
  return nullptr;
}

} // namespace

VEXString VEXHDKName::GetText(int) const {
  if (!_cell)
    return {};
  static constexpr const char* kinds[] = {"Vertex", "Edge", "Face", "Volume"};
  // Indexes kinds as well, so 2 gives Face.
  const int dimension = _cell->GetDimension();
  VEXListPtrVEXCell cells;
  if (const VEXBody* body = FindBody(*_cell))
    body->GetAllCells(cells, dimension);
  return (kinds[dimension] + std::to_string(cells.Locate(_cell))).c_str();
}
