#pragma once

#include "VEXSoftwareConfiguration.h"
