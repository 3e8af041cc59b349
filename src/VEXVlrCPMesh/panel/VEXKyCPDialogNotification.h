#pragma once

#include "VEXKyDlgObjectName.h"
#include "VEXKyNotification.h"

/// Something was chosen in the panel of control points. Its name is the VEXKyCPParameterId that changed. The panel uses
/// one object for all: where an event has no value, that of the event before stays in it.
class VEXKyCPDialogNotification : public VEXClass<VEXKyCPDialogNotification, VEXKyNotification> {
public:
  void SetDlgObjectName(VEXKyDlgObjectName id) { _objectName = id; }
  VEXKyDlgObjectName GetDlgObjectName() const { return _objectName; }

private:
  VEXKyDlgObjectName _objectName = 0;
};
