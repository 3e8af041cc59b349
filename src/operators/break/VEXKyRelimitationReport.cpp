/*
 * Keeps the pieces given to SetRelimitInputs and hands them out again through GetRelimitBody,
 * without the plain ones unless HandOutAll was called. The factory from SetData doubles as the
 * mark of ownership: while it is set, assignment and destruction remove the pieces from it.
 */
#include "VEXKyRelimitationReport.h"

namespace {

bool IsPlain(const VEXBody* piece) {
  const VEXDomain* domain = piece->GetNumberOfDomains() == 1 ? piece->GetDomain(1) : nullptr;
  if (!domain || domain->GetDimension() <= 0 || domain->GetNumberOfCells() != 1)
    return false;
  const auto* face = dynamic_cast<const VEXFace*>(domain->GetCell(1));
  const bool hasHole = face && face->GetNumberOfDomains() > 1;
  VEXListPtrVEXCell borders;
  piece->GetAllCells(borders, domain->GetDimension() - 1);
  // Twice the dimension gives the 2 ends of an edge and the 4 sides of a face.
  return !hasHole && borders.Size() == 2 * domain->GetDimension();
}

} // namespace

VEXKyRelimitationReport::VEXKyRelimitationReport(const VEXKyRelimitationReport& other)
    : VEXClass(other), _inputs(other._inputs), _pieces(other._pieces), _handsOutAll(other._handsOutAll),
      _data(other._data) {}

VEXKyRelimitationReport& VEXKyRelimitationReport::operator=(const VEXKyRelimitationReport& other) {
  if (this == &other)
    return *this;
  // The old pieces must go before the list and the factory are overwritten, since both are needed
  // to remove them.
  RemovePieces();
  VEXClass::operator=(other);
  _inputs = other._inputs;
  _pieces = other._pieces;
  _handsOutAll = other._handsOutAll;
  _data = other._data;
  // Both reports now list the same pieces, so this one gives up the factory and they are not
  // removed twice.
  _factory = nullptr;
  return *this;
}

VEXKyRelimitationReport::~VEXKyRelimitationReport() { RemovePieces(); }

void VEXKyRelimitationReport::RemovePieces() {
  if (_factory)
    for (VEXBody* piece : _pieces)
      if (piece)
        _factory->Remove(piece, 1);
  _pieces.RemoveAll();
}

HRESULT VEXKyRelimitationReport::SetInputs(const VEXBody* body) {
  _inputs.Append(const_cast<VEXBody*>(body));
  return S_OK;
}

HRESULT VEXKyRelimitationReport::SetRelimitInputs(const VEXListPtrVEXBody& pieces) {
  _pieces.RemoveAll();
  for (VEXBody* piece : pieces)
    _pieces.Append(piece);
  return S_OK;
}

HRESULT VEXKyRelimitationReport::SetData(const VEXTopData* data, const VEXGeoFactory* factory) {
  _data = data ? *data : VEXTopData();
  _factory = const_cast<VEXGeoFactory*>(factory);
  return S_OK;
}

HRESULT VEXKyRelimitationReport::ComputeReport() {
  _values.RemoveAll();
  // A sole input gets the answer 0, a no; with several inputs no answer is stored.
  if (_inputs.Size() == 1)
    _values.Append(0);
  return E_FAIL;
}

HRESULT VEXKyRelimitationReport::GetRelimitBody(VEXListPtrVEXBody& pieces) const {
  for (VEXBody* piece : _pieces)
    if (piece && (_handsOutAll || !IsPlain(piece)))
      pieces.Append(piece);
  return S_OK;
}
