#pragma once

#include "VEXBRepAccess.h"
