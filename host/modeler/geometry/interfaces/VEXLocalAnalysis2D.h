#pragma once

#include "VEXLocalAnalysis.h"
