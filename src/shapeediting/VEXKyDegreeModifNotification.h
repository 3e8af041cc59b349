#pragma once

#include "VEXKyNotifications.h"

/// Another order was chosen in the tags of a curve or surface.
class VEXKyDegreeModifNotification : public VEXKyLightNotification<VEXKyDegreeModifNotification> {};
