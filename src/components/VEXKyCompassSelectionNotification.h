#pragma once

#include "VEXNotification.h"

/// The direction is to be chosen with the compass.
class VEXKyCompassSelectionNotification : public VEXClass<VEXKyCompassSelectionNotification, VEXNotification> {};
