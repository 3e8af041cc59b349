#pragma once

#include "VEXTopExtract.h"
