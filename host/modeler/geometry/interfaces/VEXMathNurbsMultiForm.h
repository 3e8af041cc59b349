#pragma once

#include "VEXFrFNurbsMultiForm.h"
