#pragma once

#include "VEXKyNotifications.h"

// What the handles of a tangency tell their father. The class says all; the father asks the sender for the rest. A
// value that is typed comes without begin and end.

// The angle
class VEXKyAnglePreActivateNotif : public VEXKyLightNotification<VEXKyAnglePreActivateNotif> {}; // under the mouse
class VEXKyAngleBeginManipNotif : public VEXKyLightNotification<VEXKyAngleBeginManipNotif> {};
class VEXKyAngleManipNotif : public VEXKyLightNotification<VEXKyAngleManipNotif> {};
class VEXKyAngleEndManipNotif : public VEXKyLightNotification<VEXKyAngleEndManipNotif> {};
class VEXKyAngleModeNotif : public VEXKyLightNotification<VEXKyAngleModeNotif> {};

// The tension
class VEXKyTensionPreActivateNotif : public VEXKyLightNotification<VEXKyTensionPreActivateNotif> {};
class VEXKyTensionBeginManipNotif : public VEXKyLightNotification<VEXKyTensionBeginManipNotif> {};
class VEXKyTensionManipNotif : public VEXKyLightNotification<VEXKyTensionManipNotif> {};
class VEXKyTensionEndManipNotif : public VEXKyLightNotification<VEXKyTensionEndManipNotif> {};
class VEXKyTensionModeNotif : public VEXKyLightNotification<VEXKyTensionModeNotif> {};
class VEXKyInvertNotif : public VEXKyLightNotification<VEXKyInvertNotif> {}; // it points the other way now
