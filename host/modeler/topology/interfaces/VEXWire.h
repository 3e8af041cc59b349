#pragma once

#include "VEXBody.h"
