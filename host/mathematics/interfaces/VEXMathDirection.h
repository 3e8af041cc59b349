#pragma once

#include "VEXMathVector.h"
