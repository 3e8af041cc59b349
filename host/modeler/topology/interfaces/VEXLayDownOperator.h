#pragma once

#include "VEXHybIntersect.h"
