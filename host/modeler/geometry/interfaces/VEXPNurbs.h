#pragma once

#include "VEXNurbs.h"
