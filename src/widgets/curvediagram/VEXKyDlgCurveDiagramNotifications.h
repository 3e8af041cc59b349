#pragma once

#include "VEXNotification.h"

/// For the diagram's users among themselves; the diagram sends none of these.
class VEXKyDlgCurveDiagramNotifications : public VEXClass<VEXKyDlgCurveDiagramNotifications, VEXNotification> {};
class VEXKyEnd2DNotification : public VEXClass<VEXKyEnd2DNotification, VEXNotification> {};
