#pragma once

#include "VEXTopCreation.h"
