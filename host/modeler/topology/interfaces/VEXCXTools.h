#pragma once

#include "VEXTopMeasures.h"
