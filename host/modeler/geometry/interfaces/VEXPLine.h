#pragma once

#include "VEXPCurve.h"
