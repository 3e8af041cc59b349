#pragma once

#include "VEXFacePosition.h"
