/*
 * Enters the transaction as soon as it is built; each turn passes the feature its direction, 0
 * back or 1 forth.
 */
#include "VEXKyFeatURTransaction.h"

#include "VEXIKyUndoRedoFeature.h"

VEXKyFeatURTransaction::VEXKyFeatURTransaction(VEXBaseUnknown* feature, int data)
    : VEXClass(VEXISpecObject_var(feature)), _data(data) {
  Register();
}

void VEXKyFeatURTransaction::Ask(int direction) const {
  if (const VEXIKyUndoRedoFeature_var changes(_feature); changes)
    changes->UndoRedo(direction, _data);
}
