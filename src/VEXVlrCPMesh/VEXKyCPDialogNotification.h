#pragma once

#include "VEXKyNotification.h"

/// Something was chosen in the panel of control points. Its name is the VEXKyCPParameterId that changed. The panel uses
/// one object for all: where an event has no value, that of the event before stays in it.
class VEXKyCPDialogNotification : public VEXClass<VEXKyCPDialogNotification, VEXKyNotification> {
public:
  void SetDlgObjectName(int id) { _objectName = id; }
  int GetDlgObjectName() const { return _objectName; }

private:
  int _objectName = 0;
};
