#pragma once

#include "VEXClass.h"

/// A tag on what an analysis shows.
class VEXIAnalysedObject : public VEXClass<VEXIAnalysedObject, VEXBaseUnknown> {};
using VEXIAnalysedObject_var = VEXVar<VEXIAnalysedObject>;
