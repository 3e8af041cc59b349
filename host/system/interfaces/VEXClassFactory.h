#pragma once

#include "IClassFactory.h"
#include "VEXICreateInstance.h"
