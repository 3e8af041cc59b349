#pragma once

#include "VEXKyNotification.h"

// An item of a drop menu was chosen: the value is its number in its list, from 1, the data the index of the piece under
// the mouse when the menu was opened, from 0, or -1.

class VEXKyMAManipDropNotification // first list
    : public VEXClass<VEXKyMAManipDropNotification, VEXKyNotification, VEXBaseUnknown> {};

class VEXKyMAManipNotification // second list
    : public VEXClass<VEXKyMAManipNotification, VEXKyNotification, VEXBaseUnknown> {};
