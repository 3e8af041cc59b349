#pragma once

#include "VEXPoint.h"
