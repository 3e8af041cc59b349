/*
 * Takes an object out of a selection, given only the tag interface it carries.
 */
#pragma once

#include "VEXClass.h"
#include "VEXIAnalysedObject.h"

/// The objects that analyses show.
class VEXIAnalysisSelection : public VEXClass<VEXIAnalysisSelection, VEXBaseUnknown> {
public:
  virtual void Remove(VEXIAnalysedObject*) = 0;
};
using VEXIAnalysisSelection_var = VEXVar<VEXIAnalysisSelection>;
