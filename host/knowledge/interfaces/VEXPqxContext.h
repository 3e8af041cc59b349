#pragma once

#include "VEXPqxNumbersDisplay.h"
