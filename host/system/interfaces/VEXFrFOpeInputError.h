#pragma once

#include "VEXInputError.h"
