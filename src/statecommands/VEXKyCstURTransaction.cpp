/*
 * Undoes and redoes one change to a constraint. For creation and deletion the two directions
 * mirror each other: the constraint is taken out of its block or put into a new one. A
 * modification swaps control points between two backups, the undo side filled by the constructor
 * and the redo side by the first GoBack, so GoForth relies on GoBack having run.
 */
#include "VEXKyCstURTransaction.h"

#include "VEXIKyCst.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFreeFormBloc.h"
#include "VEXKyCPNetData.h"
#include "VEXKyDocumentServices.h"

// For a modification it must be built before the points change, as it takes the undo side at once.
// A null constraint is neither backed up nor registered.
VEXKyCstURTransaction::VEXKyCstURTransaction(const VEXISpecObject_var& constraint, VEXKyUndoRedoType type)
    : VEXClass(constraint), _type(type) {
  if (!constraint)
    return;
  BackupGeometry(VEXKyUndoSide);
  Register();
}

void VEXKyCstURTransaction::GoBack() {
  if (_type == VEXKyCreation)
    return RemoveBlocTree();
  if (_type == VEXKyDeletion)
    return BuildBlocTree();
  BackupGeometry(VEXKyRedoSide);
  _sides[VEXKyUndoSide]->Refresh();
}

void VEXKyCstURTransaction::GoForth() {
  if (_type == VEXKyCreation)
    return BuildBlocTree();
  if (_type == VEXKyDeletion)
    return RemoveBlocTree();
  _sides[VEXKyRedoSide]->Refresh();
}

// A filled side is kept, so repeated undoing does not replace the first backup.
void VEXKyCstURTransaction::BackupGeometry(VEXKyUndoRedo side) {
  if (_sides[side])
    return;
  VEXMathGridOfPoints grid;
  VEXKyCPServices::DecodeSpecGrid(_feature, grid, 1, 1);
  const VEXKyCPNetData data(_feature);
  _sides[side].emplace();
  _sides[side]->SetGrid(grid, _feature);
  _sides[side]->SetData(data.u.get(), data.v.get(), data.rational, data.weights.get());
}

void VEXKyCstURTransaction::BuildBlocTree() const {
  constexpr int match = 20;
  const auto factory = VEXIKyCstFactory_var::Take(GetKyConstraintsFactory(GetDocumentFromSpec(_feature)));
  if (!factory)
    return;
  const VEXICst_var constraint(_feature);
  const auto element = [&](int i) { return VEXBaseUnknown_var(constraint ? constraint->GetElement(i) : nullptr); };
  // A feature that is no VEXICst gets the type 20 and three null elements.
  const VEXBaseUnknown_var bloc =
      factory->CreateBloc(constraint ? constraint->GetCstType() : match, element(1), element(2), element(3));
  if (bloc)
    factory->AttachToBloc(_feature, bloc);
}

void VEXKyCstURTransaction::RemoveBlocTree() const {
  const VEXIKyCst_var member(_feature);
  if (!member)
    return;
  if (const VEXIKyFreeFormBloc_var bloc(member->GetBloc()); bloc)
    bloc->RemoveConstraint(VEXICst_var(_feature), 1);
  // Also done when there was no block to leave.
  member->SetBloc({});
}
