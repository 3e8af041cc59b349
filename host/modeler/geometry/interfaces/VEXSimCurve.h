#pragma once

#include "VEXEdgeCurve.h"
