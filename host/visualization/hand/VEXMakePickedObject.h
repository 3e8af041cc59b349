#pragma once

#include <vector>

#include "VEXPick.h"

/// Makes paths of objects out of picks: one for the nearest, or a set of all, by the class name. Given by the framework
/// that knows paths; null without it. The result comes with a reference, or is null.
inline VEXBaseUnknown* (*VEXMakePickedObject)(const char* className, const std::vector<VEXPick>&) = nullptr;
