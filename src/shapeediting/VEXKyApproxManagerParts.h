#pragma once

// What the sources of the manager work with.

#include "VEXKy3DPixelImage.h"
#include "VEXKyApproxManagerVisu.h"
#include "VEXKyContinuityModification.h"
#include "VEXKyDegreeModification.h"
#include "VEXKyMaxDistanceComp.h"
