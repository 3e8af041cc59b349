#pragma once

#include "VEXNotification.h"

/// The hand turned to the frame in which features are selected.
class VEXPHKUIFrameSelNotification : public VEXClass<VEXPHKUIFrameSelNotification, VEXNotification> {};
