#pragma once

#include "VEXClass.h"

/// A tag on features that stand for a free border of another one.
class VEXIMfBorderRedge : public VEXClass<VEXIMfBorderRedge, VEXBaseUnknown> {};
using VEXIMfBorderRedge_var = VEXVar<VEXIMfBorderRedge>;
