#pragma once

#include "VEXPathElement.h"

/// The way to a feature without what was picked of it to characterise it: an axis, an end or a plane. The given path
/// stays as it is, since a selection may hold it.
VEXPathElement_var VEXKyWithoutCharacteristics(VEXPathElement*);
