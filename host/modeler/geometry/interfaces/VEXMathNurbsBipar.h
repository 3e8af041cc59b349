#pragma once

#include "VEXFrFNurbsBipar.h"
