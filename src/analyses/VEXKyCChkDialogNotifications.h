#pragma once

#include "VEXNotification.h"

// What the panels of the connection checks tell their commands.

/// Another quantity is checked.
class VEXKyAnalTypeNotif : public VEXClass<VEXKyAnalTypeNotif, VEXNotification> {};
/// Elements count as neighbours up to another distance.
class VEXKyMaxGapNotif : public VEXClass<VEXKyMaxGapNotif, VEXNotification> {};
/// A threshold or a colour has changed.
class VEXKyQuickAnalysisModifyNotification : public VEXClass<VEXKyQuickAnalysisModifyNotification, VEXNotification> {};
// Sent by the commands themselves
class VEXKyCCKDiscretizationNotif : public VEXClass<VEXKyCCKDiscretizationNotif, VEXNotification> {};
class VEXKyCCKDisplayNotif : public VEXClass<VEXKyCCKDisplayNotif, VEXNotification> {};
