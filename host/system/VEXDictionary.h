#pragma once

#include "VEXFillDictionary.h"

/// Who answers which interface.
namespace VEXDictionary {

/// The face of the object for this interface: itself or a part of it, without a reference; null without answer.
VEXBaseUnknown* Answer(VEXBaseUnknown& object, const VEXMetaClass* interface);

} // namespace VEXDictionary
