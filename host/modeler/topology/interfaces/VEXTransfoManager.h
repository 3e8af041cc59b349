#pragma once

#include "VEXCloneManager.h"
