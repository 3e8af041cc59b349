#pragma once

#include "VEXIPqxParm.h"
