#pragma once

#include "VEXParams.h"
