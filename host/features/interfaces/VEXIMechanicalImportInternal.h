#pragma once

#include "VEXClass.h"

/// A tag on features that several documents share.
class VEXIMechanicalImportInternal : public VEXClass<VEXIMechanicalImportInternal, VEXBaseUnknown> {};
using VEXIMechanicalImportInternal_var = VEXVar<VEXIMechanicalImportInternal>;
