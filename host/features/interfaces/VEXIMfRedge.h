#pragma once

#include "VEXClass.h"

/// A tag on features that stand for an edge of another one.
class VEXIMfRedge : public VEXClass<VEXIMfRedge, VEXBaseUnknown> {};
using VEXIMfRedge_var = VEXVar<VEXIMfRedge>;
