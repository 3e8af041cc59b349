#pragma once

#include "VEXBrpNode.h"
