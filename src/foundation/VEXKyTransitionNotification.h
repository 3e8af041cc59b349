#pragma once

#include "VEXKyNotification.h"

/// Asks a state command to move on; the value is the number of the wanted state.
class VEXKyTransitionNotification : public VEXClass<VEXKyTransitionNotification, VEXKyNotification> {};
