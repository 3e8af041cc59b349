#pragma once

#include "VEXClass.h"

/// A way to bring a component up to date that another library supplies. Only its handle is passed on.
class VEXIKyRefresh : public VEXClass<VEXIKyRefresh, VEXBaseUnknown> {};
using VEXIKyRefresh_var = VEXVar<VEXIKyRefresh>;
