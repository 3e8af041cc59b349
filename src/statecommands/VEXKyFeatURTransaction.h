#pragma once

#include "VEXKyFeatureRecord.h"

/// Makes a change undoable that only the feature itself can take back: it is asked to, with the number that the command
/// gave.
class VEXKyFeatURTransaction : public VEXClass<VEXKyFeatURTransaction, VEXKyFeatureRecord, VEXSpecModification> {
public:
  VEXKyFeatURTransaction(VEXBaseUnknown* feature, int data);

protected:
  void GoBack() override { Ask(0); }
  void GoForth() override { Ask(1); }

private:
  void Ask(int direction) const;
  int _data;
};
