/*
 * Defines the notifications that pass between the light command, its tool and its panels. The
 * classes are empty: the type says what happened, and whoever receives one asks the sender for the
 * values. The command does not hand on what it hears from below, but sends its father objects of
 * its own.
 */
#pragma once

#include "VEXKyNotifications.h"

// What the command tells its father.

class VEXKyLightSourceModifyNotification : public VEXClass<VEXKyLightSourceModifyNotification, VEXNotification> {};
// Sent when the tool reports the end of a change of direction.
class VEXKyLightSourceEndModifyNotification : public VEXClass<VEXKyLightSourceEndModifyNotification, VEXNotification> {
};
// Sent on OK as well as on closing the window of the mode panel.
class VEXKyLightSourceExitNotification : public VEXClass<VEXKyLightSourceExitNotification, VEXNotification> {};

// What the direction tool tells its father.

class VEXKyLightSourceModifyDirectionNotification
    : public VEXClass<VEXKyLightSourceModifyDirectionNotification, VEXNotification> {};
class VEXKyLightSourceEndModifyDirectionNotification
    : public VEXClass<VEXKyLightSourceEndModifyDirectionNotification, VEXNotification> {};
class VEXKyLightSourceModifyViewAxisNotification
    : public VEXClass<VEXKyLightSourceModifyViewAxisNotification, VEXNotification> {}; // never sent
class VEXKyLightSourceParametersNotification
    : public VEXClass<VEXKyLightSourceParametersNotification, VEXNotification> {}; // the panel of colours is wanted

// What the panels tell.

class VEXKyAmbientModified : public VEXKyLightNotification<VEXKyAmbientModified> {};
// Told by a slider, as an intensity; its RGB counterpart below stands for three typed parts.
class VEXKyDiffuseModified : public VEXKyLightNotification<VEXKyDiffuseModified> {};
class VEXKySpecularModified : public VEXKyLightNotification<VEXKySpecularModified> {};
class VEXKyAmbientRGBModified : public VEXKyLightNotification<VEXKyAmbientRGBModified> {};
class VEXKyDiffuseRGBModified : public VEXKyLightNotification<VEXKyDiffuseRGBModified> {};
class VEXKySpecularRGBModified : public VEXKyLightNotification<VEXKySpecularRGBModified> {};
class VEXKyAddSavedDirectionNotif : public VEXKyLightNotification<VEXKyAddSavedDirectionNotif> {};
class VEXKySetSavedDirectionNotif : public VEXKyLightNotification<VEXKySetSavedDirectionNotif> {};
// Sent for typed coordinates, turns and quick orientations alike.
class VEXKyModifFromDialogNotification : public VEXKyLightNotification<VEXKyModifFromDialogNotification> {};
// Only the step has changed, not the direction.
class VEXKyModifyStepValueNotification : public VEXKyLightNotification<VEXKyModifyStepValueNotification> {};
// Sent by the mode panel when the user picks the other button.
class VEXKyLightSourceModeNotification : public VEXKyLightNotification<VEXKyLightSourceModeNotification> {};

// What the manipulator tells.

class VEXKyDirectionModified : public VEXKyLightNotification<VEXKyDirectionModified> {};
class VEXKyDirectionEndModified : public VEXKyLightNotification<VEXKyDirectionEndModified> {};
class VEXKyManipulationModeModifyNotif : public VEXKyLightNotification<VEXKyManipulationModeModifyNotif> {};
