#pragma once

#include "VEXPlane.h"
