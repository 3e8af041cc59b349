#pragma once

#include "VEXKyNotification.h"

// What a point that is moved by hand tells its father. The class says all; the father asks the sender for the rest.

class VEXKyBeginPointTranslatorModification // a move begins
    : public VEXClass<VEXKyBeginPointTranslatorModification, VEXKyNotification> {};
class VEXKyPointTranslatorModification // the point moved
    : public VEXClass<VEXKyPointTranslatorModification, VEXKyNotification> {};
class VEXKyEndPointTranslatorModification // a move ended
    : public VEXClass<VEXKyEndPointTranslatorModification, VEXKyNotification> {};
class VEXKySelectPointTranslator // the point was clicked
    : public VEXClass<VEXKySelectPointTranslator, VEXKyNotification> {};
class VEXKyPreactivatePointTranslator // the mouse came onto the point's handle
    : public VEXClass<VEXKyPreactivatePointTranslator, VEXKyNotification> {};
class VEXKyEndPreactivatePointTranslator // the mouse left it
    : public VEXClass<VEXKyEndPreactivatePointTranslator, VEXKyNotification> {};
class VEXKyContextualMenuNotification // an item of the point's menu was chosen
    : public VEXClass<VEXKyContextualMenuNotification, VEXKyNotification> {};
class VEXKySnapNotification // a move ended on a target
    : public VEXClass<VEXKySnapNotification, VEXKyNotification> {};
class VEXKyContextualDestructionNotification // "delete" was chosen in the point's menu
    : public VEXClass<VEXKyContextualDestructionNotification, VEXKyNotification> {};
class VEXKyResetReferenceNotification // relative moves count from here on anew
    : public VEXClass<VEXKyResetReferenceNotification, VEXKyNotification> {};
class VEXKyStepModifiedNotification // the steps were changed in the editor
    : public VEXClass<VEXKyStepModifiedNotification, VEXKyNotification> {};
