#pragma once

#include "VEXKyDlgObjectName.h"
#include "VEXKyNotification.h"

/// A further analysis was switched: which one, and by the value whether it is on now.
class VEXKyBaseDialogNotification : public VEXClass<VEXKyBaseDialogNotification, VEXKyNotification> {
public:
  void GetDlgObjectName(VEXKyDlgObjectName& name) const { name = _name; }
  void SetDlgObjectName(VEXKyDlgObjectName name) { _name = name; }

private:
  VEXKyDlgObjectName _name = 0;
};
