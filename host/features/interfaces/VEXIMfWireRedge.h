#pragma once

#include "VEXClass.h"

/// A tag on features that stand for an edge of a wire.
class VEXIMfWireRedge : public VEXClass<VEXIMfWireRedge, VEXBaseUnknown> {};
using VEXIMfWireRedge_var = VEXVar<VEXIMfWireRedge>;
