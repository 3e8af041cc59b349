/*
 * Prepares what the finders of connections work on: the resolution of the geometry, the cells to
 * search on each side, and the choice among candidate sub-cells. Two bodies take precedence over
 * two cells; with neither pair complete the search lists are empty.
 */
#include "VEXKyConnectionOper.h"

#include "VEXXHContext.h"

namespace {
double GetResolution(const VEXGeometry* geometry) {
  const VEXGeoFactory* factory = geometry ? geometry->GetContainer() : nullptr;
  return factory ? factory->GetToleranceObject().GetResolution() : 0.001;
}
} // namespace

VEXKyConnectionOper::VEXKyConnectionOper(VEXBody* body1, VEXBody* body2, VEXTopData* data)
    : _bodies{body1, body2}, _data(data) {
  // When the resolution can't be read both bodies are dropped, so GetSearched returns empty lists.
  if (!VEXXHContext::Run([&] { _resolution = GetResolution(body1); }))
    _bodies[0] = _bodies[1] = nullptr;
}

VEXKyConnectionOper::VEXKyConnectionOper(VEXCell* cell1, VEXCell* cell2, VEXTopData* data)
    : _resolution(GetResolution(cell1)), _cells{cell1, cell2}, _data(data) {}

void VEXKyConnectionOper::FilterSubCells(VEXListPtrVEXBaseUnknown* candidates1, VEXListPtrVEXBaseUnknown* candidates2,
                                         VEXListPtrVEXBaseUnknown* kept1, VEXListPtrVEXBaseUnknown* kept2) const {
  if (!candidates1 || !candidates2 || !kept1 || !kept2)
    return;
  const auto have = [&](VEXBaseUnknown* first, VEXBaseUnknown* second) {
    return first && second && candidates1->Locate(first) && candidates2->Locate(second);
  };
  // An imposed common cell that is missing from either list leaves nothing. Corresponding cells
  // count only if each is in its own list; if not, all candidates stay.
  if (_common || have(_corresponding[0], _corresponding[1])) {
    VEXBaseUnknown *first = _common ? _common : _corresponding[0], *second = _common ? _common : _corresponding[1];
    if (have(first, second)) {
      kept1->Append(first);
      kept2->Append(second);
    }
    return;
  }
  kept1->Append(*candidates1);
  kept2->Append(*candidates2);
}

VEXListPtrVEXCell VEXKyConnectionOper::GetSearched(int side, int dimension) const {
  VEXListPtrVEXCell cells;
  if (HasBodies())
    _bodies[side]->GetAllCells(cells, dimension);
  else if (HasCells() && _cells[side]->GetDimension() == dimension)
    cells.Append(_cells[side]);
  return cells;
}
