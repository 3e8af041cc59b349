#pragma once

#include "VEXTessellate.h"
