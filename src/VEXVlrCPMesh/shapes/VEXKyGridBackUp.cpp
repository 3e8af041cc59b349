/*
 * Stores a grid with its knots and weights apart from the feature, and Refresh writes them back
 * and updates the feature.
 */
#include "VEXKyGridBackUp.h"

#include "VEXKyCPNetData.h"
#include "VEXKyDocumentServices.h"

VEXKyGridBackUp::VEXKyGridBackUp() : _factory(VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr))) {}

void VEXKyGridBackUp::SetGrid(const VEXMathGridOfPoints& grid, const VEXISpecObject_var& feature) {
  _grid = grid;
  _feature = feature;
}

void VEXKyGridBackUp::SetData(const VEXKnotVector* u, const VEXKnotVector* v, unsigned char rational,
                              const double* weights) {
  // Emptied first, so that a null argument clears that part instead of leaving the former one.
  CleanData();
  if (u)
    _knotsU.emplace(*u, 1.0, 0.0);
  if (v)
    _knotsV.emplace(*v, 1.0, 0.0);
  _rational = rational;
  // One weight for each point: a grid of 4 by 3 reads 12 values from the array.
  if (weights)
    _weights.assign(weights, weights + _grid.GetNbRows() * _grid.GetNbColumns());
}

void VEXKyGridBackUp::GetGrid(VEXMathGridOfPoints& grid) const { grid = _grid; }
HRESULT VEXKyGridBackUp::GetDatum(VEXISpecObject_var& feature) const { return feature = _feature, S_OK; }

// The pointers lead into this object and end with the next SetData or CleanData.
void VEXKyGridBackUp::GetData(VEXKnotVector*& u, VEXKnotVector*& v, unsigned char& rational, double*& weights) {
  u = _knotsU ? &*_knotsU : nullptr;
  v = _knotsV ? &*_knotsV : nullptr;
  rational = _rational;
  weights = _weights.empty() ? nullptr : _weights.data();
}

void VEXKyGridBackUp::CleanData() {
  _knotsU.reset();
  _knotsV.reset();
  _weights.clear();
}

void VEXKyGridBackUp::Refresh() {
  // Knots borrowed from the feature go into a copy, so this object still has none and asks the
  // feature afresh next time.
  VEXKyGridBackUp written(*this);
  if (const VEXKyCPNetData own(_feature); !_knotsU && own.Fits(_grid))
    written.SetData(own.u.get(), own.v.get(), own.rational, own.weights.get());
  VEXKnotVector *u, *v;
  double* weights;
  unsigned char rational;
  written.GetData(u, v, rational, weights);
  // The feature is updated only after its geometry was written.
  if (FAILED(VEXKyCPServices::ModifyGeometry(_feature, _grid, u, v, rational, weights, 1, 0)))
    return;
  unsigned char changed = 0;
  if (_feature && _factory)
    _factory->UpdateDatum(_feature, nullptr, 0, _undoRedoContext, changed);
}

VEXKyBackUp* VEXKyGridBackUp::Duplicate() const {
  auto* copy = new VEXKyGridBackUp;
  copy->SetGrid(_grid, _feature);
  return copy;
}

void VEXKyGridBackUp::Copy(const VEXKyBackUp* other) {
  const auto* same = dynamic_cast<const VEXKyGridBackUp*>(other);
  // The name check also keeps out derived classes that call themselves something else.
  if (same && same->ClassName() == ClassName())
    SetGrid(same->_grid, same->_feature);
}
