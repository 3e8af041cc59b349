#pragma once

#include "VEXString.h"

/// 0 when the variable exists, empty or not. A value that is asked for is a copy, for free(). Asked anew each time.
int VEXGetEnvValue(const char* name, char** value);
const char* VEXGetEnv(const char* name); // null when it does not exist

VEXString VEXMakePath(const VEXString& folder, const VEXString& name);
/// The first folder of the list that holds the file, joined with its name; empty when none does. Folders are separated
/// as in the system's own path variable, or by ";".
VEXString VEXFindPath(const VEXString& name, const char* folders);
