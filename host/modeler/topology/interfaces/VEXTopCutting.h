#pragma once

#include "VEXTopologicalOperator.h"
