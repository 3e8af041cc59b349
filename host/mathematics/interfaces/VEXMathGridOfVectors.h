#pragma once

#include "VEXMathGridOfPoints.h"
