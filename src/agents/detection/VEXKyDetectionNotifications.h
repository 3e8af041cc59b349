#pragma once

#include "VEXKyNotifications.h"

// What happens while elements are detected under the mouse. Senders keep one of each and send it again and again.

class VEXKyDetectActivateNotif : public VEXKyLightNotification<VEXKyDetectActivateNotif> {};
class VEXKyDetectPreactivateNotif : public VEXKyLightNotification<VEXKyDetectPreactivateNotif> {};
class VEXKyDetectEndPreactivateNotif : public VEXKyLightNotification<VEXKyDetectEndPreactivateNotif> {};
class VEXKyMoveOnBackgroundNotif : public VEXKyLightNotification<VEXKyMoveOnBackgroundNotif> {};
class VEXKyMoveOverElementNotif : public VEXKyLightNotification<VEXKyMoveOverElementNotif> {};
class VEXKyPositionModifyNotif : public VEXKyLightNotification<VEXKyPositionModifyNotif> {};
/// A picked wire may lie on several supports: the command has to ask which.
class VEXKyRaiseAmbiguityRequestNotif : public VEXKyLightNotification<VEXKyRaiseAmbiguityRequestNotif> {};
class VEXKyItemSelectedNotif : public VEXClass<VEXKyItemSelectedNotif, VEXKyNotification> {};
