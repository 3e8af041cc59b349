#pragma once

#include "VEXUnicodeString.h"

/// How wide a text is seen, in pixels; with size 0 as labels usually are.
double VEXGetTextWidth(const VEXUnicodeString&, float size = 0);
