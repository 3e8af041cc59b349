#pragma once

#include "VEXMathPoint.h"

/// Fits an offset to a view that is stretched by a ratio: it keeps what lies along two directions of the screen, up and
/// right, and shrinks the first of them by the ratio. With the flag the second one grows by it.
void StrechCorrection(float* offset, float ratio, const VEXMathDirectionf& first, const VEXMathDirectionf& second,
                      int flag);
void StrechCorrection(float& x, float& y, float& z, float ratio, const VEXMathDirectionf& first,
                      const VEXMathDirectionf& second, int flag);
void StrechCorrection(VEXMathPoint& offset, float ratio, const VEXMathDirectionf& first,
                      const VEXMathDirectionf& second, int flag);
