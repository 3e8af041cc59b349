#pragma once

#include "VEXIMfBRep.h"
#include "VEXSpecObject.h"

/// The feature behind a handle to any of its interfaces; null when there is none.
template <class Handle> VEXSpecObject* VEXFeatureOf(const Handle& element) {
  return element ? dynamic_cast<VEXSpecObject*>(element->GetImpl()) : nullptr;
}

/// The feature that an element belongs to: cells lead to the one that has them, which may be gone.
inline VEXSpecObject* VEXOwnerOf(const VEXBaseUnknown_var& element) {
  const VEXIMfBRep_var cells(element);
  return VEXFeatureOf(cells ? cells->GetFeature() : VEXISpecObject_var(element));
}
