#pragma once

#include "VEXTryConfusionCrvCrv.h"
