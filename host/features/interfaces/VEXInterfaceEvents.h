#pragma once

#include "VEXClass.h"

/// Publishes the events that VEXISpecEvents names.
class VEXInterfaceEvents : public VEXClass<VEXInterfaceEvents, VEXBaseUnknown> {};
using VEXInterfaceEvents_var = VEXVar<VEXInterfaceEvents>;
