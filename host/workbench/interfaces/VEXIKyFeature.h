#pragma once

#include "VEXClass.h"

/// A tag on features of the workbench's own types.
class VEXIKyFeature : public VEXClass<VEXIKyFeature, VEXBaseUnknown> {};
using VEXIKyFeature_var = VEXVar<VEXIKyFeature>;
