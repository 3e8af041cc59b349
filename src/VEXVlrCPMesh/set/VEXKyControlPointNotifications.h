#pragma once

#include "VEXKyNotifications.h"

// What the editing of control points tells the command that owns it.

class VEXKyBeginControlPointModification // control points are about to move
    : public VEXKyLightNotification<VEXKyBeginControlPointModification> {};
class VEXKyControlPointModification // they moved
    : public VEXKyLightNotification<VEXKyControlPointModification> {};
class VEXKyEndControlPointModification // the move ended
    : public VEXKyLightNotification<VEXKyEndControlPointModification> {};
class VEXKyOKCpNotification // the dialog was left with OK
    : public VEXKyLightNotification<VEXKyOKCpNotification> {};
class VEXKyCANCELCpNotification // or with Cancel
    : public VEXKyLightNotification<VEXKyCANCELCpNotification> {};
class VEXKyDialogToRefreshNotification // for other libraries: what the dialog shows is out of date
    : public VEXKyLightNotification<VEXKyDialogToRefreshNotification> {};
class VEXKyParametersModifiedModification // for other libraries: the parameters were changed
    : public VEXKyLightNotification<VEXKyParametersModifiedModification> {};

/// Asks the set of control points for an operation that runs once, by its VEXKyCPParameterId.
class CPMeshOneShotModificationNotification : public VEXClass<CPMeshOneShotModificationNotification, VEXNotification> {
public:
  explicit CPMeshOneShotModificationNotification(int operation) : _operation(operation) {}
  int GetOperation() const { return _operation; }

private:
  int _operation;
};

/// The symmetry plane shall be found by itself.
class VEXKyCPAutoSymmetryNotification : public VEXClass<VEXKyCPAutoSymmetryNotification, VEXKyNotification> {};
