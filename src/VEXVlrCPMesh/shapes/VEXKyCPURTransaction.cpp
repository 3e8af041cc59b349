/*
 * Holds a feature's control points before and after a change and writes one of the two back on
 * undo or redo. Both sides are filled by BackupGeometry, and Turn uses a bit of the state so that
 * the same step doesn't run twice in a row.
 */
#include "VEXKyCPURTransaction.h"

#include "VEXIKy3DCurve.h"
#include "VEXSpecObjServices.h"

VEXKyCPURTransaction::VEXKyCPURTransaction(const VEXISpecObject_var& feature, const VEXMathGridOfPoints& grid,
                                           const VEXKnotVector* u, const VEXKnotVector* v, unsigned char rational,
                                           const double* weights)
    : _feature(feature) {
  if (!feature)
    return;
  BackupGeometry(VEXKyUndoSide, grid, u, v, rational, weights);
  if (VEXSpecTransaction* transaction = VEXSpecObjServices::GetCurrentTransaction(feature)) {
    transaction->Register(this);
    _isRegistered = true;
  }
}

HRESULT VEXKyCPURTransaction::SetRedoData(const VEXMathGridOfPoints& grid, const VEXKnotVector* u,
                                          const VEXKnotVector* v, unsigned char rational, const double* weights) {
  return BackupGeometry(VEXKyRedoSide, grid, u, v, rational, weights);
}

HRESULT VEXKyCPURTransaction::BackupGeometry(VEXKyUndoRedo side, const VEXMathGridOfPoints& grid,
                                             const VEXKnotVector* u, const VEXKnotVector* v, unsigned char rational,
                                             const double* weights) {
  // The first backup of a side stays, and a later one is ignored but still answers S_OK.
  if ((side != VEXKyUndoSide && side != VEXKyRedoSide) || _sides[side])
    return S_OK;
  _sides[side].emplace();
  // The grid has to come first, since SetData takes the number of weights from its size.
  _sides[side]->SetGrid(grid, _feature);
  _sides[side]->SetData(u, v, rational, weights);
  return S_OK;
}

HRESULT VEXKyCPURTransaction::UpdateGeometry(VEXKyUndoRedo side) {
  auto& state = _sides[side == VEXKyUndoSide ? VEXKyUndoSide : VEXKyRedoSide];
  if (!state)
    return E_FAIL;
  if (!VEXIKy3DCurve_var(_feature)) // it has records of its own
    state->Refresh();
  return S_OK;
}

void VEXKyCPURTransaction::Turn(VEXKyUndoRedo side, VEXOsmSetOfVEXISpecObject** features) {
  // At first the bit is 0, so a redo returns here and an undo goes on and sets it. A second undo
  // then finds it set and returns.
  if (!_feature || (_state & undone) == (side == VEXKyUndoSide ? undone : 0))
    return;
  UpdateGeometry(side);
  _state ^= undone;
  if (features && *features)
    (*features)->Add(_feature);
}

void VEXKyCPURTransaction::mRefuse(VEXOsmSetOfVEXISpecObject** features) { Turn(VEXKyUndoSide, features); }
void VEXKyCPURTransaction::mRedo(int, VEXOsmSetOfVEXISpecObject** features) { Turn(VEXKyRedoSide, features); }
