#pragma once

#include <optional>

#include "VEXKyCPURTransaction.h"
#include "VEXKyFeatureRecord.h"
#include "VEXKyUndoRedoType.h"

/// Makes the creation, deletion or modification of a constraint undoable: it leaves its block and enters one again, or
/// its control points are written back.
class VEXKyCstURTransaction : public VEXClass<VEXKyCstURTransaction, VEXKyFeatureRecord, VEXSpecModification> {
public:
  VEXKyCstURTransaction(const VEXISpecObject_var& constraint, VEXKyUndoRedoType);

protected:
  void GoBack() override;
  void GoForth() override;

private:
  void BackupGeometry(VEXKyUndoRedo side); // once
  void BuildBlocTree() const;
  void RemoveBlocTree() const;

  VEXKyUndoRedoType _type;
  std::optional<VEXKyGridBackUp> _sides[2];
};
