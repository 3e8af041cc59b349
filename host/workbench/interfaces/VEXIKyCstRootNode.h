#pragma once

#include "VEXClass.h"

/// A tag on features below which constraints stand; a constraint is as active as they are.
class VEXIKyCstRootNode : public VEXClass<VEXIKyCstRootNode, VEXBaseUnknown> {};
using VEXIKyCstRootNode_var = VEXVar<VEXIKyCstRootNode>;
