#pragma once

#include "VEXClass.h"

/// A tag on features that stand for an edge between faces of another one.
class VEXIMfFedge : public VEXClass<VEXIMfFedge, VEXBaseUnknown> {};
using VEXIMfFedge_var = VEXVar<VEXIMfFedge>;
