#pragma once

#include "VEXISpecObject.h"
#include "VEXSO.h"

// What was picked or used a while ago may have been removed since.
bool VEXKyIsFeatureStillThere(const VEXISpecObject_var&);
bool VEXKyIsStillThere(VEXPathElement*);           // whether a path leads anywhere
VEXSO_var VEXKyWhatIsStillThere(const VEXSO_var&); // a new set; null when it would be empty
